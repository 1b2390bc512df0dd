// OBJ as text: points and the polygons between them. Normals, textures and materials are passed over.
#include <cstdlib>
#include <cstring>

#include "CellImport/facets/FacetedFile.h"
#include "CellImport/facets/readers.h"

// Corners are numbers from 1, each up to a slash. False for a face with another one, also with a relative one below 0:
// it is left out.
static bool AddFace(FacetedFile& file, const std::string& line) {
  QORNavStringInput words(line.c_str());
  std::vector<int> corners;
  int known = int(file.mapping.GetPointList().size());
  for (const char* word; words.Read(word);) {
    long number = std::strtol(word, nullptr, 10);
    if (number < 1 || number > known) return false;
    corners.push_back(int(number) - 1);
  }
  file.mapping.AddPolygon(FacetedFile::Green, int(corners.size()), corners.data(), nullptr, 1);
  return true;
}

static bool AddVertex(FacetedFile& file, const std::string& line) {
  QORNavStringInput words(line.c_str());
  FacetedFile::Numbers numbers;
  for (double& number : numbers)
    if (!words.Read(number)) return Complain(" ERROR : Cannot read vertex data\n");
  if (!FacetedFile::IsSound(numbers)) return Complain(" ERROR : Cannot read vertex data\n");
  file.mapping.AddPoint(numbers.data(), 0);
  return true;
}

static bool IsObj(QORNavFileInput& input) {
  for (const char* start : {"#", "O", "G", "MTLLIB", "USEMTL", "V", "S", "F"})
    if (input.ReadTokenUpCase(start)) return true;
  return false;
}

static void TellLeftOut(const char* path, int count) {
  Complain(" --- WARNING : %d faces left out: their corner numbers are relative or unknown\n", count);
  TellNotWhole(path, "FacesLeftOut", count);
}

static bool ReadObj(FacetedFile& file, const char* path) {
  if (!IsObj(file.input)) return Complain(" --- ERROR : Cannot read file in ASCII mode\nBinary mode not supported\n");
  file.Rewind();
  file.mapping.StartFacetList();
  int leftOut = 0;
  while (!file.input.IsEof()) {
    std::string line = file.input.ReadRestOfLine();
    QORNavStringInput start(line.c_str());
    auto rest = [&](const char* keyword) { return line.substr(line.find_first_not_of(" \t") + std::strlen(keyword)); };
    // "vn", "vt" and "vp" are no points.
    bool isOther = start.ReadTokenUpCase("VN") || start.ReadTokenUpCase("VT") || start.ReadTokenUpCase("VP") ||
                   start.ReadTokenUpCase("MTLLIB") || start.ReadTokenUpCase("USEMTL");
    if (isOther) continue;
    if (start.ReadTokenUpCase("V") && !AddVertex(file, rest("v"))) return false;
    if (start.ReadTokenUpCase("F") && !AddFace(file, rest("f"))) ++leftOut;
  }
  if (leftOut) TellLeftOut(path, leftOut);
  return file.Finish();
}

QOR3DRep* QORNavReadOBJ(const char* path, int flags, double unit) {
  return ReadFacets(path, flags, unit, ReadObj, path);
}
