#pragma once
// Questions about the cells of a body: what can be selected, what bears a name, what lies beside what. And what comes
// with a geometry: its axis, its centre or apex, its plane, a body of its own.
#include "PartKernel/interfaces/selection_codes.h"
#include "system/component.h"
#include "system/lists.h"

QOR_DECLARE(QORBody)
QOR_DECLARE(QORCell)
QOR_DECLARE(QOREdge)
QOR_DECLARE(QORFace)
QOR_DECLARE(QORGeoFactory)
QOR_DECLARE(QORGeometry)
QOR_DECLARE(QORIPrtContainer)
QOR_DECLARE(QORPoint)
QOR_DECLARE(QORVertex)
class QORMathDirection;
class QORMathLine;
class QORMathPlane;
class QORMathPoint;
class QORMathVector;

class QORMfTopoServices {
 public:
  using Cells = QORListValQORBaseUnknown_var;

  // What a cell is in a body. Faces, border edges, wire edges and border vertices bear names.
  static QORMfBRepAccessElementType GetBRepAccessElementType(const QORCell_var& cell, const QORBody_var& body);
  static int IsAGNCell(const QORCell_var& cell, const QORBody_var& body, QORMfBRepAccessElementType& type);
  static int IsABorderCell(const QORCell_var& cell, const QORBody_var& body);
  static int IsABorderEdge(const QORCell_var& edge, const QORBody_var& body);
  static int IsABorderVertex(const QORCell_var& vertex, const QORBody_var& body);
  static int IsAWireEdge(const QORCell_var& edge, const QORBody_var& body);
  static int IsAWireVertex(const QORCell_var& vertex, const QORBody_var& body);

  // Appends the cells that bear names (mode 1) or all but the volumes (mode 2), with their types, and once the counts
  // of faces, border edges, wire edges, border vertices, inner edges, inner vertices and wire vertices. Answers how
  // many cells it listed, and adds the number of those with names to nbGN.
  static int GetBodyGNCells(const QORBody_var& body, int mode, Cells& cells, QORRawCollint& types,
                            QORRawCollint& counts, QORRawCollint& isGN, int& nbGN);
  static int GetBodyGNCells(const QORBody_var& body, Cells& cells, QORRawCollint& types, QORRawCollint& counts);

  static QORGeometry_var GetCellGeometry(const QORCell_var& cell);
  // Answers for the first cell of a dimension, or the lowest one in the first domain (-1); when unique, for a sole one.
  static QORGeometry_var GetBodyGeometry(const QORBody_var& body, int unique, int dimension);
  static QORGeometry_var GetBodyGeometry(const QORBody_var& body, int dimension);
  // Whether the geometry is of the type named, such as "QORPlane", "QORCurve" or "QORPoint".
  static int IsAValidCell(const QORCell_var& cell, const char* typeName);
  static int IsAValidFace(const QORFace_var& face, const char* typeName);
  static int IsAValidEdge(const QOREdge_var& edge, const char* typeName);
  static void EstimateCenter(const QORCell_var& cell, QORMathPoint& center);  // only of faces

  static QORMfSharpnessType GetSharpness(const QOREdge_var& edge, const QORFace_var& face1, const QORFace_var& face2);
  static QORMfSharpnessType GetSharpness(const QOREdge_var& edge, const QORBody_var& body);
  // 1 when the normal points out of the material, -1 when into it, 0 when that cannot be told.
  static int GetFaceOrientation(const QORFace_var& face, const QORBody_var& body);
  static QORVertex_var GetVertex(const QOREdge_var& edge, int which);  // 1 or 2
  static void GetDomain(const QORCell_var& cell, const QORBody_var& body, Cells& domains);

  // The lowest and highest dimension that all domains have in common, or those that hold the cells; else -1.
  static short GetLowDimension(const QORBody_var& body);
  static short GetLowDimension(const QORBody_var& body, const Cells& cells);
  static short GetLowDimension(const QORCell_var& cell, const QORBody_var& body);
  static short GetHighDimension(const QORBody_var& body);
  static short GetHighDimension(const QORBody_var& body, const Cells& cells);
  static short GetHighDimension(const QORCell_var& cell, const QORBody_var& body);
  static bool IsAValidDimResult(const QORBaseUnknown_var& element, int dimension);

  static QORCell_var GetCellIntersection(const QORCell_var& cell1, const QORCell_var& cell2);  // the first shared one
  static QOREdge_var GetCommonEdge(const QORFace_var& face1, const QORFace_var& face2,
                                   const QORIPrtContainer_var& container);
  // On the boundaries of at least two of the cells; one reference each for the caller.
  static QORListPtrQORCell GetCommonNeighbors(QORListPtrQORCell cells);
  static Cells GetBoundaryCells(const Cells& cells);
  static Cells GetBoundedCells(const Cells& cells, const QORBody_var& body);

  // --- What comes with a geometry (sub_element_geometry.cpp) ---
  // Answer 1 when there is one. Start and end of an axis are written when it is limited.
  static int GetMathAxis(const QORGeometry_var& geometry, int& limited, QORMathPoint& origin,
                         QORMathDirection& direction, QORMathPoint& start, QORMathPoint& end);
  static int GetMathExtremity(const QORGeometry_var& geometry, QORMathPoint& point, QORMathDirection&);
  static int GetMathPlanarSubElem(const QORGeometry_var& geometry, QORMathPlane& plane);
  // The same as a new line, point or plane; empty when there is none.
  static QORGeometry_var CreateAxis(const QORGeoFactory_var& factory, const QORGeometry_var& geometry);
  static QORGeometry_var CreateExtremity(const QORGeoFactory_var& factory, const QORGeometry_var& geometry);
  static QORGeometry_var CreatePlanarSubElem(const QORGeoFactory_var& factory, const QORGeometry_var& geometry);

  static QORMathPoint GetVertexPoint(const QORVertex_var& vertex);
  static QORMathLine GetEdgeLine(const QOREdge_var& edge);
  static QORMathPlane GetPlane(const QORFace_var& face);
  // Normal and derivatives where the point is nearest to the face; answers the orientation of the face there, 0 when
  // the point is too far away.
  static int GetFaceProjection(const QORFace_var& face, const QORPoint_var& point, const QORBody_var& body,
                               const QORGeoFactory_var& factory, QORMathDirection& normal,
                               QORMathVector& firstDerivativeU, QORMathVector& firstDerivativeV);

  // --- Bodies of their own (internal_bodies.cpp) ---
  // On the given cells, which remain those of the source body; all are of one dimension. Without cells: empty.
  static QORBody_var CreateInternalBody(const QORGeoFactory_var& factory, const QORBody_var& source, const Cells& cells,
                                        const QORRawCollint& orientations, int& labelCode);
  static QORBody_var CreateInternalBody(const QORGeoFactory_var& factory, const QORBody_var& source,
                                        const Cells& cells);
  static QORBody_var CreateInternalBody(const QORGeoFactory_var& factory, const QORGeometry_var& geometry);

  static bool IsAxisSystem(const QORBody_var&) { return false; }  // no body counts as one

  static int CreateValidBodyAxisSystem(const QORBody_var&, Cells&, QORBody_var&, QORCell_var&) { return 0; }
};
