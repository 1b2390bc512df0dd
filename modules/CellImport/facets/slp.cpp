// SLP: facets with a normal at each corner, and colours that hold until the next one.
#include "CellImport/facets/FacetedFile.h"
#include "CellImport/facets/readers.h"

static bool ReadColor(FacetedFile& file, const int* inPlaceOfWhite, int count, RGBAColor& color) {
  FacetedFile::Numbers shares;
  if (!file.input.ReadTokenUpCase("COLOR")) return true;
  if (!file.Read(shares)) return Complain(" --- ERROR : Cannot read Colour values.. (%d)\n", count);
  auto byte = [](double share) { return static_cast<unsigned char>(long(share * 255) & 255); };
  color = {byte(shares[0]), byte(shares[1]), byte(shares[2]), 255};
  if (inPlaceOfWhite && color == RGBAColor{255, 255, 255, 255}) {
    auto low = [&](int i) { return static_cast<unsigned char>(inPlaceOfWhite[i] & 255); };
    color = {low(0), low(1), low(2), 255};
  }
  return true;
}

static bool ReadSlpFacet(FacetedFile& file, RGBAColor color, int& count) {
  QORNavFileInput& input = file.input;
  if (!input.ReadTokenUpCase("FACET")) return Complain(" --- ERROR : Cannot read Facet tag.. (%d)\n", count);
  FacetedFile::Numbers normals[3], corners[3];
  for (auto& normal : normals) {
    if (!input.ReadTokenUpCase("NORMAL")) return Complain(" --- ERROR : Cannot read Normal tag.. (%d)\n", count);
    if (!file.ReadNormal(normal)) return Complain(" --- ERROR : Cannot read normal coordinates. (%d)\n", count);
  }
  if (!ReadLoop(file, corners, count)) return false;
  ++count;
  int numbers[3];
  for (int i = 0; i < 3; ++i)
    numbers[i] = normals[i] == FacetedFile::Numbers{} ? -1 : file.mapping.AddNormal(normals[i].data(), 0);
  file.AddFacet(color, corners, {}, numbers);
  return true;
}

static bool ReadSlp(FacetedFile& file, const int* inPlaceOfWhite) {
  if (!file.input.ReadTokenUpCase("SOLID")) return Complain(" --- ERROR : Cannot read file \n");
  file.input.SkipLine();
  file.mapping.StartFacetList(QORNavMapping::AsGiven);
  RGBAColor color = FacetedFile::Green;
  int count = 0;
  do {
    if (!ReadColor(file, inPlaceOfWhite, count, color) || !ReadSlpFacet(file, color, count)) return false;
    if (!file.input.ReadTokenUpCase("ENDFACET")) {
      Complain(" --- ERROR : Cannot read endfacet. (%d)\n", count);
      break;
    }
  } while (!file.input.ReadTokenUpCase("ENDSOLID"));
  return file.Finish(3);
}

QOR3DRep* QORNavReadSLP(const char* path, int flags, double unit, int* color) {
  return ReadFacets(path, flags, unit, ReadSlp, color);
}

QOR3DRep* QORNavReadSLP(const char* path, int flags, double unit) { return QORNavReadSLP(path, flags, unit, nullptr); }
