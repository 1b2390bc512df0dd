#pragma once
// Read files of facets. The new bag belongs to the caller; it is empty when the file has none, and null when the file
// cannot be read, which the standard error output tells. All coordinates are multiplied by the unit.
#include "scene/QOR3DBagRep.h"

enum FacetFlags { MakeLevels = 0x80, MergePoints = 0x1000 };

QOR3DRep* QORNavReadBYU(const char* path, int flags, double unit);
QOR3DBagRep* QORNavReadIFF(const char* path, int flags, double unit);
QOR3DRep* QORNavReadOBJ(const char* path, int flags, double unit);
QOR3DRep* QORNavReadSLP(const char* path, int flags, double unit, int* color = nullptr);  // in the place of white
QOR3DRep* QORNavReadSTL(const char* path, int flags, double unit);
