#include "PartKernel/brep/QORMfTopoServices.h"

#include <array>
#include <cmath>
#include <cstring>

#include "NumKit/QORMathPoint.h"
#include "PartFacets/interfaces/QORIPrtContainer.h"
#include "PartKernel/errors/mf_assert.h"
#include "PartKernel/interfaces/QORIGeometricalElement.h"
#include "geometry/QORBody.h"
#include "geometry/QORCircle.h"
#include "geometry/QORCone.h"
#include "geometry/QORCylinder.h"
#include "geometry/QORDomain.h"
#include "geometry/QOREdge.h"
#include "geometry/QORFace.h"
#include "geometry/QORLine.h"
#include "geometry/QORPlane.h"
#include "geometry/QORRevolutionSurface.h"
#include "geometry/QORSphere.h"
#include "geometry/QORTabulatedCylinder.h"
#include "geometry/QORTorus.h"
#include "geometry/QORVertex.h"

using namespace ElementType;

namespace {
constexpr QORMfBRepAccessElementType countedTypes[] = {Face, BorderEdge, WireEdge,  BorderVertex,
                                                       Edge, Vertex,     WireVertex};

int IsOf(int dimension, const QORCell_var& cell) { return cell->GetDimension() == dimension; }

template <class Cell>
void AddOnce(QORListValQORBaseUnknown_var& cells, const Cell& cell) {
  cells.AppendOnce(cell);
}
}  // namespace

// --- What a cell is ---

int QORMfTopoServices::IsABorderCell(const QORCell_var& cell, const QORBody_var& body) {
  MfAssert(cell, "!!Cell");
  MfAssert(body, "!!body");
  int count = cell->bounded(body).Size();
  return count ? count == 1 : IsOf(0, cell);
}

int QORMfTopoServices::IsABorderEdge(const QORCell_var& edge, const QORBody_var& body) {
  MfAssert(edge, "!!edge");
  MfAssert(body, "!!body");
  return IsOf(1, edge) && IsABorderCell(edge, body);
}

int QORMfTopoServices::IsABorderVertex(const QORCell_var& vertex, const QORBody_var& body) {
  MfAssert(vertex, "!!vertex");
  MfAssert(body, "!!body");
  return IsOf(0, vertex) && IsABorderCell(vertex, body);
}

int QORMfTopoServices::IsAWireEdge(const QORCell_var& edge, const QORBody_var& body) {
  MfAssert(edge, "!!edge");
  MfAssert(body, "!!body");
  return !edge->bounded(body).Size();
}

int QORMfTopoServices::IsAWireVertex(const QORCell_var& vertex, const QORBody_var& body) {
  MfAssert(vertex, "!!vertex");
  MfAssert(body, "!!body");
  for (const QORBoundedCell& use : vertex->bounded(body))
    if (!IsAWireEdge(use.cell, body)) return 0;
  return 1;
}

QORMfBRepAccessElementType QORMfTopoServices::GetBRepAccessElementType(const QORCell_var& cell,
                                                                       const QORBody_var& body) {
  MfAssert(cell, "!!cell");
  MfAssert(body, "!!body");
  switch (cell->GetDimension()) {
    case 0:
      return IsABorderVertex(cell, body) ? BorderVertex : IsAWireVertex(cell, body) ? WireVertex : Vertex;
    case 1:
      return IsAWireEdge(cell, body) ? WireEdge : IsABorderEdge(cell, body) ? BorderEdge : Edge;
    case 2:
      return Face;
    default:
      return NoElement;
  }
}

int QORMfTopoServices::IsAGNCell(const QORCell_var& cell, const QORBody_var& body, QORMfBRepAccessElementType& type) {
  type = GetBRepAccessElementType(cell, body);
  return type == Face || type == BorderEdge || type == BorderVertex || type == WireEdge;
}

int QORMfTopoServices::GetBodyGNCells(const QORBody_var& body, int mode, Cells& cells, QORRawCollint& types,
                                      QORRawCollint& counts, QORRawCollint& isGN, int& nbGN) {
  enum { Named = 1, AllButVolumes = 2 };

  MfAssert(body, "!!body");
  std::array<int, NoElement + 1> ofType{};
  int listed = 0;
  for (const QORCell_var& cell : body->cells(-1)) {
    if (mode != Named && mode != AllButVolumes) qor::Raise(new QORMfErrInternalError("inlavlid mode"));
    QORMfBRepAccessElementType type = NoElement;
    int isNamed = IsAGNCell(cell, body, type);
    if (!isNamed && (mode == Named || type == NoElement)) continue;
    cells.Append(cell);
    types.Append(type);
    isGN.Append(isNamed);
    nbGN += isNamed;
    ++ofType[std::size_t(type)];
    ++listed;
  }
  for (QORMfBRepAccessElementType type : countedTypes) counts.Append(ofType[std::size_t(type)]);
  return listed;
}

int QORMfTopoServices::GetBodyGNCells(const QORBody_var& body, Cells& cells, QORRawCollint& types,
                                      QORRawCollint& counts) {
  QORRawCollint isGN;
  int nbGN = 0;
  return GetBodyGNCells(body, 1, cells, types, counts, isGN, nbGN);
}

// --- Geometry ---

QORGeometry_var QORMfTopoServices::GetCellGeometry(const QORCell_var& cell) {
  MfAssert(cell, "!!Cell");
  QORGeometry_var geometry = cell->geometry();
  QORSurface_var surface = geometry, underlying = surface ? surface->underlying() : nullptr;
  return underlying ? QORGeometry_var(underlying) : geometry;
}

QORGeometry_var QORMfTopoServices::GetBodyGeometry(const QORBody_var& body, int unique, int dimension) {
  QORDomain_var first = dimension == -1 && body->GetNbDomains() ? body->domain(1) : nullptr;
  QORCellTable cells = first             ? first->cells(first->GetLowDimension())
                       : dimension == -1 ? QORCellTable()
                                         : body->cells(dimension);
  bool isThere = unique ? cells.Size() == 1 : cells.Size() > 0;
  return isThere ? GetCellGeometry(cells.Next()) : nullptr;
}

QORGeometry_var QORMfTopoServices::GetBodyGeometry(const QORBody_var& body, int dimension) {
  return GetBodyGeometry(body, 0, dimension);
}

template <class I>
static bool Is(const QORGeometry_var& geometry) {
  return bool(qor::Var<I>(geometry));
}

struct NamedType {
  const char* name;
  bool (*matches)(const QORGeometry_var&);
};

static constexpr NamedType surfaceTypes[] = {{"QORPlane", Is<QORPlane>},
                                             {"QORCylinder", Is<QORCylinder>},
                                             {"QORCone", Is<QORCone>},
                                             {"QORTorus", Is<QORTorus>},
                                             {"QORRevolutionSurface", Is<QORRevolutionSurface>},
                                             {"QORTabulatedCylinder", Is<QORTabulatedCylinder>},
                                             {"QORSphere", Is<QORSphere>},
                                             {"QORSurface", Is<QORSurface>}},
                           curveTypes[] = {
                               {"QORLine", Is<QORLine>}, {"QORCircle", Is<QORCircle>}, {"QORCurve", Is<QORCurve>}};

template <std::size_t Count>
static const NamedType* Find(const NamedType (&types)[Count], const char* name) {
  for (const NamedType& type : types)
    if (!std::strcmp(type.name, name)) return &type;
  return nullptr;
}

template <std::size_t Count>
static int Matches(const NamedType (&types)[Count], const char* name, const QORCell_var& cell) {
  const NamedType* type = Find(types, name);
  QORGeometry_var geometry = QORMfTopoServices::GetCellGeometry(cell);
  return type && geometry && type->matches(geometry);
}

int QORMfTopoServices::IsAValidFace(const QORFace_var& face, const char* typeName) {
  MfAssert(face, "face != NULL_var");
  return Matches(surfaceTypes, typeName, face);
}

int QORMfTopoServices::IsAValidEdge(const QOREdge_var& edge, const char* typeName) {
  MfAssert(edge, "edge != NULL_var");
  return Matches(curveTypes, typeName, edge);
}

int QORMfTopoServices::IsAValidCell(const QORCell_var& cell, const char* typeName) {
  if (Find(surfaceTypes, typeName)) return QORFace_var(cell) && IsAValidFace(cell, typeName);
  if (Find(curveTypes, typeName)) return QOREdge_var(cell) && IsAValidEdge(cell, typeName);
  return !std::strcmp(typeName, "QORPoint") && QORVertex_var(cell);
}

// A face without end has its centre somewhere at the edge of the model: those coordinates count as 0.
void QORMfTopoServices::EstimateCenter(const QORCell_var& cell, QORMathPoint& center) {
  constexpr double FarAway = 49999.99;
  if (QORFace_var face = cell) center = face->centre();
  auto near = [](double coordinate) { return std::fabs(coordinate) >= FarAway ? 0 : coordinate; };
  center = QORMathPoint(near(center.GetX()), near(center.GetY()), near(center.GetZ()));
}

// --- Edges and faces ---

QORMfSharpnessType QORMfTopoServices::GetSharpness(const QOREdge_var& edge, const QORFace_var& face1,
                                                   const QORFace_var& face2) {
  MfAssert(edge, "!!edge");
  MfAssert(face1, "!!face1");
  MfAssert(face2, "!!face2");
  return edge->sharpness(face1, face2) == 1;
}

QORMfSharpnessType QORMfTopoServices::GetSharpness(const QOREdge_var& edge, const QORBody_var& body) {
  MfAssert(edge, "!!edge");
  MfAssert(body, "!!body");
  QORMfSharpnessType sharpness = Sharpness::Undetermined;
  Flush(qor::Guard([&] {
    Cells faces = GetBoundedCells({edge}, body);
    if (faces.Size() >= 2) sharpness = GetSharpness(edge, QORFace_var(faces[1]), QORFace_var(faces[2]));
  }));
  return sharpness;
}

int QORMfTopoServices::GetFaceOrientation(const QORFace_var& face, const QORBody_var& body) {
  MfAssert(face, "!!face");
  MfAssert(body, "!!body");
  int orientation = 0;
  Flush(qor::Guard([&] {
    QORListVal<QORBoundedCell> volumes = face->bounded(body);
    if (volumes.Size() == 1 && volumes[1].side != QORBoundedCell::BothSides)
      orientation = -face->orientation() * volumes[1].side;
  }));
  return orientation;
}

QORVertex_var QORMfTopoServices::GetVertex(const QOREdge_var& edge, int which) {
  QORVertex_var vertex = which == 1 || which == 2 ? edge->vertex(which) : nullptr;
  MfAssert(vertex, "result!=NULL");
  return vertex;
}

// --- Domains ---

void QORMfTopoServices::GetDomain(const QORCell_var& cell, const QORBody_var& body, Cells& domains) {
  MfAssert(cell, "!!cell");
  MfAssert(body, "!!body");
  for (int i = 1; i <= body->GetNbDomains(); ++i)
    if (QORDomain_var domain = body->domain(i); domain->contains(cell)) domains.Append(domain);
}

// The value that all domains have in common that hold one of the cells; without list, all domains count.
static short CommonDimension(const QORBody_var& body, const QORListValQORBaseUnknown_var* cells,
                             short (QORDomain::*dimension)()) {
  MfAssert(body, "!!body");
  constexpr short None = -1;
  short common = None;
  for (int i = 1; i <= body->GetNbDomains(); ++i) {
    QORDomain_var domain = body->domain(i);
    auto isInside = [&](const QORCell_var& cell) { return domain->contains(cell); };
    if (cells && std::none_of(cells->begin(), cells->end(), isInside)) continue;
    short own = ((*domain.operator->()).*dimension)();
    if (common != None && common != own) return None;
    common = own;
  }
  return common;
}

static const QORCell_var& Given(const QORCell_var& cell, const QORBody_var& body) {
  MfAssert(body, "!!body");
  MfAssert(cell, "!!cell");
  return cell;
}

short QORMfTopoServices::GetLowDimension(const QORBody_var& body) {
  return CommonDimension(body, nullptr, &QORDomain::GetLowDimension);
}

short QORMfTopoServices::GetLowDimension(const QORBody_var& body, const Cells& cells) {
  return CommonDimension(body, &cells, &QORDomain::GetLowDimension);
}

short QORMfTopoServices::GetLowDimension(const QORCell_var& cell, const QORBody_var& body) {
  return GetLowDimension(body, {Given(cell, body)});
}

short QORMfTopoServices::GetHighDimension(const QORBody_var& body) {
  return CommonDimension(body, nullptr, &QORDomain::GetHighDimension);
}

short QORMfTopoServices::GetHighDimension(const QORBody_var& body, const Cells& cells) {
  return CommonDimension(body, &cells, &QORDomain::GetHighDimension);
}

short QORMfTopoServices::GetHighDimension(const QORCell_var& cell, const QORBody_var& body) {
  return GetHighDimension(body, {Given(cell, body)});
}

bool QORMfTopoServices::IsAValidDimResult(const QORBaseUnknown_var& object, int dimension) {
  bool isValid = false;
  Flush(qor::Guard([&] {
    QORIGeometricalElement_var element = object;
    QORBody_var body = element ? element->GetBodyResult() : nullptr;
    isValid = body && GetLowDimension(body) == dimension;
  }));
  return isValid;
}

// --- Neighbours ---

QORCell_var QORMfTopoServices::GetCellIntersection(const QORCell_var& cell1, const QORCell_var& cell2) {
  QORListValQORCell_var others = cell2->boundary();
  for (const QORCell_var& cell : cell1->boundary())
    if (others.Locate(cell)) return cell;
  return nullptr;
}

QOREdge_var QORMfTopoServices::GetCommonEdge(const QORFace_var& face1, const QORFace_var& face2,
                                             const QORIPrtContainer_var&) {
  return GetCellIntersection(face1, face2);
}

QORListPtrQORCell QORMfTopoServices::GetCommonNeighbors(QORListPtrQORCell cells) {
  std::vector<QORListValQORCell_var> boundaries;
  for (QORCell* cell : cells) boundaries.push_back(cell->boundary());
  QORListValQORCell_var common;
  for (auto& boundary : boundaries)
    for (const QORCell_var& cell : boundary) {
      auto holdsIt = [&](auto& other) { return &other != &boundary && other.Locate(cell); };
      if (!common.Locate(cell) && std::ranges::any_of(boundaries, holdsIt)) common.Append(cell);
    }
  QORListPtrQORCell counted;
  for (const QORCell_var& cell : common) {
    cell->AddRef();
    counted.Append(cell);
  }
  return counted;
}

QORListValQORBaseUnknown_var QORMfTopoServices::GetBoundaryCells(const Cells& cells) {
  Cells boundary;
  for (QORCell_var cell : cells)
    for (const QORCell_var& other : cell->boundary()) AddOnce(boundary, other);
  return boundary;
}

QORListValQORBaseUnknown_var QORMfTopoServices::GetBoundedCells(const Cells& cells, const QORBody_var& body) {
  Cells bounded;
  for (QORCell_var cell : cells)
    for (const QORBoundedCell& use : cell->bounded(body)) AddOnce(bounded, use.cell);
  return bounded;
}
