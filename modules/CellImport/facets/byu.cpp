// BYU: a head of counts, the points two in a line, then the corners of all polygons.
#include <cstdlib>

#include "CellImport/facets/FacetedFile.h"
#include "CellImport/facets/readers.h"

// Each number takes at least a digit and a blank.
static bool CanHold(const FacetedFile& file, long numbers) { return numbers >= 0 && numbers <= file.GetSize(); }

static bool ReadPoints(FacetedFile& file, int count) {
  FacetedFile::Numbers point;
  for (int i = 0; i < count; ++i) {
    if (i % 2 == 0) file.input.SkipLine();
    if (!file.Read(point)) return false;
    file.mapping.AddPoint(point.data(), 0);
  }
  return true;
}

// The last corner of a polygon is written as a negative number.
static bool ReadPolygons(FacetedFile& file, int count, int points) {
  std::vector<int> corners;
  for (int i = 0, number; i < count; ++i) {
    if (!file.input.Read(number) || number == 0 || number > points || number < -points) return false;
    corners.push_back(std::abs(number) - 1);
    if (number > 0) continue;
    file.mapping.AddPolygon(FacetedFile::Green, int(corners.size()), corners.data(), nullptr, 1);
    corners.clear();
  }
  return true;
}

static bool ReadByu(FacetedFile& file) {
  int parts, points, polygons, corners, last, unused;
  file.input.SkipLine();
  file.input.SkipLine();
  for (int* count : {&parts, &points, &polygons, &corners, &last})
    if (!file.input.Read(*count)) return false;
  if (!CanHold(file, 2L * parts) || !CanHold(file, 3L * points) || !CanHold(file, corners)) return false;
  for (int i = 0; i < 2 * parts; ++i)
    if (!file.input.Read(unused)) return false;
  file.mapping.StartFacetList();
  return ReadPoints(file, points) && ReadPolygons(file, corners, points) && file.Finish();
}

QOR3DRep* QORNavReadBYU(const char* path, int flags, double unit) { return ReadFacets(path, flags, unit, ReadByu); }
