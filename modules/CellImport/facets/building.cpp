#include "CellImport/facets/building.h"

#include <algorithm>
#include <vector>

#include "CellImport/facets/QORNavMapping.h"
#include "CellImport/facets/readers.h"
#include "features/QORISpecObject.h"
#include "scene/QOR3DAnnotationTextGP.h"
#include "scene/QOR3DAxisRep.h"
#include "scene/QOR3DCustomRep.h"
#include "scene/QOR3DLineRep.h"
#include "scene/QOR3DPlanarFaceGP.h"
#include "scene/QOR3DPolylineGP.h"
#include "scene/rep_files.h"
#include "system/environment.h"

namespace {
constexpr int Refused = -1;

struct Present {
  QOR3DBagRep_var bag;
  qor::Var<QORSurfacicRep> faces;
  qor::Var<QOR3DCustomRep> texts, lines;
  unsigned faceType = 2;
  std::vector<QOR3DBagRep_var> stack;
} present;

QOR4x4Matrix PlaceFrom(const double* place) {
  constexpr double millimetres = 1000;
  float rows[16] = {};
  for (int row = 0; row < 3; ++row) {
    for (int column = 0; column < 3; ++column) rows[4 * row + column] = float(place[3 * row + column]);
    rows[12 + row] = float(place[9 + row] * millimetres);
  }
  rows[15] = 1;
  return QOR4x4Matrix(rows);
}

QORGraphicAttributeSet SetOf(unsigned type, const int* color = nullptr) {
  QORGraphicAttributeSet set;
  set.SetType(type < 4 ? int(type) : 0);
  if (color) set.SetColorRGBA(color[0], color[1], color[2]);
  return set;
}

template <class Rep>
qor::Var<Rep> AddToBag(Rep* made, unsigned type) {
  qor::Var<Rep> rep = qor::Take(made);
  rep->SetGraphicAttributeSet(SetOf(type));
  if (present.bag) present.bag->AddChild(rep);
  return rep;
}

int StartFaces(unsigned type, float sag) {
  present.faces = AddToBag(new QORSurfacicRep, type);
  present.faceType = type;
  if (sag > 0) present.faces->SetGeomSag(sag);
  return 0;
}

int AddFace(QOR3DFaceGP* made, const int* color) {
  auto face = qor::Take(made);
  if (!present.faces) return Refused;
  QOR3DBoundingSphere known =
      present.faces->GetGPNumber() ? present.faces->GetBoundingElement() : QOR3DBoundingSphere();
  present.faces->AddGeomFace(face, SetOf(present.faceType, color));
  auto own = qor::Take(new QORSurfacicRep);
  own->AddGeomFace(face);
  present.faces->SetBoundingElement(known + own->GetBoundingElement());
  return 0;
}

// From the two farthest of the outermost points, grown by those that lie outside.
QOR3DBoundingSphere SphereAround(const float* coordinates, int count) {
  auto at = [&](int i) { return QORMathPointf(coordinates + 3 * i); };
  if (count < 1) return {QORMathOf, 0};
  int outermost[6] = {};
  for (int axis = 0; axis < 3; ++axis) {
    int &low = outermost[2 * axis], &high = outermost[2 * axis + 1];
    low = high = count - 1;
    for (int i = count - 1; i >= 0; --i) {
      if (coordinates[3 * i + axis] < coordinates[3 * low + axis]) low = i;
      if (coordinates[3 * i + axis] > coordinates[3 * high + axis]) high = i;
    }
  }
  int first = 0, second = 0;
  float widest = -1;
  for (int a : outermost)
    for (int b : outermost)
      if (at(a).DistanceTo(at(b)) > widest) {
        widest = at(a).DistanceTo(at(b));
        first = a;
        second = b;
      }
  QORMathPointf centre = at(first) + (at(second) - at(first)) / 2;
  if (widest * widest < 1e-6f) return {centre, 0};
  float radius = widest / 2;
  for (int i = count - 1; i >= 0; --i) {
    float distance = centre.DistanceTo(at(i));
    if (distance <= radius) continue;
    radius = (distance + radius) / 2;
    centre = at(i) + radius / distance * (centre - at(i));
  }
  return {centre, radius};
}
}  // namespace

// ---- bags

int BeginFGR() {
  present.bag = nullptr;
  present.faces = nullptr;
  present.texts = nullptr;
  present.lines = nullptr;
  return 0;
}

int CreateBagRep() {
  present.bag = qor::Take(new QOR3DBagRep);
  return 0;
}

int SetRootNode(QOR3DBagRep* bag) {
  present.bag = bag;
  return 0;
}

QOR3DBagRep* getBagRepfromSO() { return present.bag; }

int PushBagRepToStack() {
  present.stack.push_back(present.bag);
  return 0;
}

int PopBagRepFromStack() {
  if (present.stack.empty()) return Refused;
  present.bag = present.stack.back();
  present.stack.pop_back();
  return 0;
}

int AddCurrentRepToParent() {
  if (present.stack.empty() || !present.stack.back() || !present.bag) return Refused;
  present.stack.back()->AddChild(present.bag);
  return 0;
}

int SetMatrixOfBagRep(const double place[12]) {
  if (!present.bag) return Refused;
  present.bag->SetMatrix(PlaceFrom(place));
  return 0;
}

// ---- faces

int CreateSurfacicRep(int) { return StartFaces(2, 0); }

int CreateCustomRep(int) { return StartFaces(2, 0); }

int CreateSurfCustomRep() { return StartFaces(2, 0); }

int CreateVolSurfacicRepWithGeomSag(int, float sag) { return StartFaces(3, sag); }

int CreateSurfacicRepWithGeomSag(int, float sag, unsigned type) { return StartFaces(type, sag); }

int Create3DFaceGP(const float* vertices, int vertexFloats, const float* normals, int normalFloats,
                   const int* triangles, int triangleCount, const int* strips, int stripCount, const int* stripLengths,
                   const int* fans, int fanCount, const int* fanLengths, const int* color) {
  return AddFace(new QOR3DFaceGP(vertices, vertexFloats, normals, normalFloats, triangles, triangleCount, strips,
                                 stripCount, stripLengths, fans, fanCount, fanLengths),
                 color);
}

int Create3DPlanarFaceGP(const float* vertices, int vertexFloats, const float* normal, int, const int* triangles,
                         int triangleCount, const int* strips, int stripCount, const int* stripLengths, const int* fans,
                         int fanCount, const int* fanLengths, const int* color) {
  return AddFace(new QOR3DPlanarFaceGP(vertices, vertexFloats, normal, triangles, triangleCount, strips, stripCount,
                                       stripLengths, fans, fanCount, fanLengths),
                 color);
}

int Create3DFaceGPWithStripsAndFansGeneration(const float* vertices, int vertexFloats, const float* normals,
                                              int normalFloats, const int* triangles, int triangleCount,
                                              const int* color, int planar) {
  QORLodGeometry geometry;
  geometry.vertices.assign(vertices, vertices + vertexFloats);
  geometry.normals.assign(normals, normals + normalFloats);
  geometry.triangles.assign(triangles, triangles + 3 * triangleCount);
  geometry.triangleCount = triangleCount;
  int count = 1;
  const float ratio = 0.001f;
  float* sags = nullptr;
  QORLodGeometry* levels = nullptr;
  bool isMade = MakeLods(geometry, &count, &ratio, 0, 0, sags, levels) == 1 && count > 0;
  if (isMade) {
    const QORLodGeometry& g = levels[0];
    auto add = planar ? Create3DPlanarFaceGP : Create3DFaceGP;
    isMade = !add(g.vertices.data(), int(g.vertices.size()), g.normals.data(), int(g.normals.size()),
                  g.triangles.data(), g.triangleCount, g.strips.data(), g.stripCount, g.stripLengths.data(),
                  g.fans.data(), g.fanCount, g.fanLengths.data(), color);
  }
  ClearLods(count, sags, levels);
  return isMade;
}

void CreateLODs() {
  if (present.faces && !QORGetEnvValue("TRELMIMPORTNOLOD")) QORNavMapping::_generateLevelOfDetail(present.faces);
}

// ---- lines, axes and texts

int Create3DCustomRep() {
  present.texts = AddToBag(new QOR3DCustomRep, 2);
  return 0;
}

int CreateWireframeCustomRep() {
  present.lines = AddToBag(new QOR3DCustomRep, 1);
  return 0;
}

int Create3DLineGP(const float* points, int pointCount, int kind, const int* color) {
  constexpr int joined = 1;
  if (!present.lines) return Refused;
  auto line = qor::Take(kind == joined ? new QOR3DPolylineGP(points, pointCount, 1)
                                       : new QOR3DLineGP(points, pointCount, 1, 0));
  QOR3DBoundingSphere known =
      present.lines->GetGPNumber() ? present.lines->GetBoundingElement() : QOR3DBoundingSphere();
  present.lines->AddGP(line, SetOf(2, color));
  present.lines->SetBoundingElement(known + SphereAround(points, pointCount));
  return 0;
}

int Create3DLineRep(const float* data) {
  AddToBag(new QOR3DLineRep(data), 0);
  return 0;
}

int Create3DAxisRep(const float* first, const float* second, const float* third, const float* fourth,
                    const int* color) {
  QOR4x4Matrix place{QORMathVectorf(first), QORMathVectorf(second), QORMathVectorf(third), QORMathPointf(fourth)};
  auto axes = AddToBag(new QOR3DAxisRep(place, 9, 3), 3);
  if (color) axes->SetColorRGBA(color[0], color[1], color[2]);
  return 0;
}

int Create3DAnnotationTextGP(const float position[3], const char* text, unsigned anchor, const float* size, int mode,
                             const int* color) {
  if (!present.texts) return Refused;
  auto made = qor::Take(new QOR3DAnnotationTextGP(
      QORMathPointf(position), text, anchor >= 1 && anchor <= 8 ? int(anchor) : 0, size ? *size : 0, mode));
  present.texts->AddGP(made, SetOf(1, color));
  return 0;
}

// ---- files

int ProcessIFF(const char* path, double unit, const double* place) {
  QOR3DBagRep_var read = qor::Take(QORNavReadIFF(path, MergePoints | MakeLevels, unit));
  if (read && place) read->SetMatrix(PlaceFrom(place));
  if (read && present.bag) present.bag->AddChild(read);
  return 0;
}

int SLPToBagRep(const char* path, double unit, int* color) {
  auto read = qor::Take(QORNavReadSLP(path, MergePoints | MakeLevels, unit, color));
  present.bag = read ? dynamic_cast<QOR3DBagRep*>(read.Get()) : nullptr;
  return !present.bag;
}

int WriteFGR(char* path) { return QORWriteFgr(present.bag, path, 0, nullptr, 0); }

int EndFGR() {
  if (present.bag) present.bag->Destroy();
  present.bag = nullptr;
  return 0;
}
