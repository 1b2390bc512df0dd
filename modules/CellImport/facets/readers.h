#pragma once
// Read files of facets. The new bag belongs to the caller; it is empty when the file has none, and null when the file
// cannot be read, which the standard error output tells. All coordinates are multiplied by the unit.
#include "ForeignPrefs/mesh_formats.h"
#include "scene/QOR3DBagRep.h"

enum FacetFlags { MakeLevels = 0x80, MergePoints = 0x1000 };

#define MESH_READER(SUFFIX, NAME) QOR3DRep* QORNavRead##NAME(const char* path, int flags, double unit);
MESH_FORMATS(MESH_READER)
#undef MESH_READER

QOR3DBagRep* QORNavReadIFF(const char* path, int flags, double unit);
QOR3DRep* QORNavReadSLP(const char* path, int flags, double unit, int* color);  // in the place of white
