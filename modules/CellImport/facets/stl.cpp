// STL, as text and as bytes. Only the first solid is read.
#include <algorithm>
#include <bit>
#include <span>

#include "CellImport/facets/FacetedFile.h"
#include "CellImport/facets/readers.h"

enum class StlKind { Text, Empty, Bytes };

static StlKind FindKind(FacetedFile& file) {
  if (!file.input.ReadTokenUpCase("SOLID")) return StlKind::Bytes;
  file.input.SkipLine();
  if (file.input.ReadTokenUpCase("ENDSOLID")) return StlKind::Empty;
  return file.input.ReadTokenUpCase("FACET") && file.input.ReadTokenUpCase("NORMAL") ? StlKind::Text : StlKind::Bytes;
}

// The solid ends where something else than another facet follows.
static bool ReadStlText(FacetedFile& file, int& count) {
  QORNavFileInput& input = file.input;
  for (FacetedFile::Numbers normal, corners[3];;) {
    if (!file.ReadNormal(normal)) return Complain(" --- ERROR : Cannot read normal coordinates. (%d)\n", count);
    if (!ReadLoop(file, corners, count)) return false;
    ++count;
    file.AddFacet(FacetedFile::Green, corners, normal);
    if (!input.ReadTokenUpCase("ENDFACET")) {
      Complain(" --- ERROR : Cannot read endfacet. (%d)\n", count);
      return true;
    }
    if (input.ReadTokenUpCase("ENDSOLID")) return true;
    if (input.ReadTokenUpCase("FACET") && input.ReadTokenUpCase("NORMAL")) continue;
    Complain(" --- ERROR : Cannot read facet normal keyword. (%d)\n", count);
    return true;
  }
}

static FacetedFile::Numbers ReadFloats(const unsigned char* bytes) {
  FacetedFile::Numbers numbers;
  for (double& number : numbers) {
    std::uint32_t bits = 0;
    for (int i = 3; i >= 0; --i) bits = bits << 8 | bytes[i];
    number = std::bit_cast<float>(bits);
    bytes += 4;
  }
  return numbers;
}

static bool ReadStlBytes(FacetedFile& file, int& count) {
  constexpr std::size_t headerSize = 80, countSize = 4, recordSize = 50;
  char header[headerSize + 1] = {};
  unsigned char record[recordSize], told[countSize];
  file.Rewind();
  if (std::fread(header, 1, headerSize, file.GetStream()) < headerSize)
    return Complain(" --- ERROR : Cannot read Header of binary STL file. (%d)\n", 0);
  std::printf(" STL Binary File Information : %s\n", header);
  if (std::fread(told, 1, countSize, file.GetStream()) < countSize)
    return Complain(" --- ERROR : Cannot read number of Facets. (%d)\n", int(headerSize));
  while (std::fread(record, 1, recordSize, file.GetStream()) == recordSize) {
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
  bool isEmpty = std::ranges::all_of(std::span(told).first(countSize), [](unsigned char byte) { return !byte; });
  return count || isEmpty;
}

QOR3DRep* QORNavReadSTL(const char* path, int flags, double unit) {
  return ReadFacets(path, flags, unit, [](FacetedFile& file) {
    int count = 0;
    StlKind kind = FindKind(file);
    if (kind == StlKind::Text && !ReadStlText(file, count)) return false;
    if (kind == StlKind::Bytes && !ReadStlBytes(file, count)) return false;
    if (!count) Complain(" --- No triangle defined for this solid\n");
    return file.Finish();
  });
}
