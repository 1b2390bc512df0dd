// IFF: the faces of a part, each with a colour that the file "colormap.ideas" beside it tells.
#include <filesystem>
#include <map>

#include "CellImport/facets/FacetedFile.h"
#include "CellImport/facets/readers.h"

using ColorMap = std::map<int, RGBAColor>;

static ColorMap ReadColorMap(const char* path) {
  ColorMap colors;
  auto beside = std::filesystem::path(path).parent_path() / "colormap.ideas";
  std::unique_ptr<FILE, int (*)(FILE*)> stream(std::fopen(beside.c_str(), "rb"), std::fclose);
  if (!stream) return colors;
  QORNavFileInput input;
  input.SetFileDescriptor(stream.get());
  auto byte = [](int number) { return static_cast<unsigned char>(number & 255); };
  for (int index, red, green, blue; input.Read(index) && input.Read(red) && input.Read(green) && input.Read(blue);)
    colors.emplace(index, RGBAColor{byte(red), byte(green), byte(blue), 255});
  return colors;
}

static bool ReadFaceHeader(QORNavFileInput& input, const ColorMap& colors, RGBAColor& color) {
  int number, index;
  if (!input.Read(number) || !input.ReadTokenUpCase("COLOR") || !input.Read(index)) return false;
  input.SkipLine();
  if (auto known = colors.find(index); known != colors.end()) color = known->second;
  return true;
}

enum class FaceEnd { Whole, BrokenOff, Wrong };

static FaceEnd ReadFacets(FacetedFile& file, RGBAColor color, int& count) {
  QORNavFileInput& input = file.input;
  auto wrong = [](const char* text) {
    Complain("%s", text);
    return FaceEnd::Wrong;
  };
  while (input.ReadTokenUpCase("FACET")) {
    FacetedFile::Numbers normal, corners[3];
    if (!input.ReadTokenUpCase("NORMAL") || !file.ReadNormal(normal)) return FaceEnd::Wrong;
    if (!input.ReadTokenUpCase("OUTER") || !input.ReadTokenUpCase("LOOP")) return wrong("Error2\n");
    for (auto& corner : corners)
      if (!input.ReadTokenUpCase("VERTEX") || !file.Read(corner)) return wrong("Error3\n");
    if (!input.ReadTokenUpCase("ENDLOOP")) return wrong("Error4\n");
    ++count;
    file.AddFacet(color, corners, normal);
    if (!input.ReadTokenUpCase("ENDFACET")) return FaceEnd::BrokenOff;
  }
  return input.ReadTokenUpCase("END") ? FaceEnd::Whole : FaceEnd::BrokenOff;
}

// Faces that ended before the file breaks off are kept.
static bool ReadIff(FacetedFile& file, const char* path) {
  QORNavFileInput& input = file.input;
  ColorMap colors = ReadColorMap(path);
  if (!input.ReadTokenUpCase("SOLID")) return Complain("ERROR: Not a valid Faceted Part File\n\n");
  input.SkipLine();
  bool hasFaces = input.ReadTokenUpCase("UFACE");
  if (hasFaces) input.SkipLine();
  if (!hasFaces || !input.ReadTokenUpCase("FACE"))
    return input.ReadTokenUpCase("ENDSOLID") || Complain("ERROR: Not a valid Faceted Part File\n\n");
  RGBAColor color = FacetedFile::Green;
  for (int count = 0; ReadFaceHeader(input, colors, color);) {
    file.mapping.StartFacetList();
    FaceEnd end = ReadFacets(file, color, count);
    if (end != FaceEnd::Whole) return end == FaceEnd::BrokenOff;
    if (auto face = file.mapping.EndFacetList(2)) {
      file.mapping.AddChildToCurrentBag(face);
      face->Release();
    }
    input.SkipLine();
    if (input.ReadTokenUpCase("END")) {
      input.SkipLine();
      if (input.ReadTokenUpCase("ENDSOLID")) return true;
    }
    if (input.ReadTokenUpCase("UFACE")) input.SkipLine();
    if (!input.ReadTokenUpCase("FACE")) Complain("Error5 for triangle - %d\n", count);
  }
  return true;
}

QOR3DBagRep* QORNavReadIFF(const char* path, int flags, double unit) {
  return ReadFacets(path, flags, unit, ReadIff, path);
}
