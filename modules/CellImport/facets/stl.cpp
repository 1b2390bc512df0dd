// STL, as text and as bytes. Only the first solid is read.
#include <bit>
#include <cstdint>

#include "CellImport/facets/FacetedFile.h"
#include "CellImport/facets/readers.h"

enum class StlKind { Text, Empty, Bytes };

static StlKind FindKind(FacetedFile& file) {
  if (!file.input.ReadTokenUpCase("SOLID")) return StlKind::Bytes;
  file.input.SkipLine();
  if (file.input.ReadTokenUpCase("ENDSOLID")) return StlKind::Empty;
  return file.input.ReadTokenUpCase("FACET") && file.input.ReadTokenUpCase("NORMAL") ? StlKind::Text : StlKind::Bytes;
}

// The solid ends where something else than another facet follows. Where nothing does, the file was cut off.
static bool ReadStlText(FacetedFile& file, int& count, bool& isCutOff) {
  QORNavFileInput& input = file.input;
  for (FacetedFile::Numbers normal, corners[3];;) {
    if (!file.ReadNormal(normal)) return Complain(" --- ERROR : Cannot read normal coordinates. (%d)\n", count);
    if (!ReadLoop(file, corners, count)) return false;
    ++count;
    file.AddFacet(FacetedFile::Green, corners, normal);
    if (!input.ReadTokenUpCase("ENDFACET")) {
      Complain(" --- ERROR : Cannot read endfacet. (%d)\n", count);
      break;
    }
    if (input.ReadTokenUpCase("ENDSOLID")) return true;
    if (input.ReadTokenUpCase("FACET") && input.ReadTokenUpCase("NORMAL")) continue;
    Complain(" --- ERROR : Cannot read facet normal keyword. (%d)\n", count);
    break;
  }
  isCutOff = input.IsEof();
  return true;
}

static std::uint32_t ReadNumber(const unsigned char* bytes) {
  std::uint32_t number = 0;
  for (int i = 3; i >= 0; --i) number = number << 8 | bytes[i];
  return number;
}

static FacetedFile::Numbers ReadFloats(const unsigned char* bytes) {
  FacetedFile::Numbers numbers;
  for (double& number : numbers) {
    number = std::bit_cast<float>(ReadNumber(bytes));
    bytes += 4;
  }
  return numbers;
}

// Some programs tell no number of facets, or the largest one.
static bool ReadStlBytes(FacetedFile& file, int& count, bool& isCutOff) {
  constexpr std::size_t headerSize = 80, countSize = 4, recordSize = 50;
  char header[headerSize + 1] = {};
  unsigned char record[recordSize], told[countSize];
  file.Rewind();
  if (std::fread(header, 1, headerSize, file.GetStream()) < headerSize)
    return Complain(" --- ERROR : Cannot read Header of binary STL file. (%d)\n", 0);
  std::printf(" STL Binary File Information : %s\n", header);
  if (std::fread(told, 1, countSize, file.GetStream()) < countSize)
    return Complain(" --- ERROR : Cannot read number of Facets. (%d)\n", int(headerSize));
  std::uint32_t missing = ReadNumber(told);
  if (missing == UINT32_MAX) missing = 0;
  while (std::fread(record, 1, recordSize, file.GetStream()) == recordSize) {
    missing -= missing > 0;
    FacetedFile::Numbers normal = ReadFloats(record), corners[3];
    bool isSound = true;
    for (int i = 0; i < 3; ++i) {
      corners[i] = ReadFloats(record + 12 * (i + 1));
      isSound = isSound && FacetedFile::IsSound(corners[i]);
    }
    if (!isSound) continue;
    if (!FacetedFile::IsSound(normal)) normal = {};
    ++count;
    file.AddFacet(FacetedFile::Green, corners, normal);
  }
  std::printf(" --- Number of Facets : %d\n", count);
  isCutOff = missing > 0;
  return count || !ReadNumber(told);
}

static bool ReadStl(FacetedFile& file, const char* path) {
  int count = 0;
  bool isCutOff = false;
  StlKind kind = FindKind(file);
  if (kind == StlKind::Text && !ReadStlText(file, count, isCutOff)) return false;
  if (kind == StlKind::Bytes && !ReadStlBytes(file, count, isCutOff)) return false;
  if (!count) Complain(" --- No triangle defined for this solid\n");
  if (count && isCutOff) TellNotWhole(path, "EndMissing");
  return file.Finish();
}

QOR3DRep* QORNavReadSTL(const char* path, int flags, double unit) {
  return ReadFacets(path, flags, unit, ReadStl, path);
}
