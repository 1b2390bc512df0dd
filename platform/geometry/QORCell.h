#pragma once
#include "geometry/QORGeometry.h"
QOR_DECLARE(QORBody)
QOR_DECLARE(QORDomain)
QOR_DECLARE(QORCell)

// A cell that another one bounds in a body.
struct QORBoundedCell;

// A vertex, edge, face or volume. The same cell is one object, from whichever body, list or neighbour it is reached.
class QORCell : public virtual QORGeometry {
  QOR_INTERFACE(QORCell, QORGeometry, "35645055-d821-4777-81fe-fcdd4479e934", "QORTopologicalObjects")

  virtual short GetDimension() = 0;              // 0 vertex, 1 edge, 2 face, 3 volume
  virtual QORGeometry_var geometry() = 0;        // macro point, edge curve, surface; empty for a volume
  virtual QORListValQORCell_var boundary() = 0;  // the cells that bound it, each once
  // One entry for each use: an edge that begins and ends in a vertex is listed twice there. Raises
  // QORTopObjInternalError when the body does not hold this cell.
  virtual QORListVal<QORBoundedCell> bounded(const QORBody_var& body) = 0;
  virtual QORListValQORDomain_var boundingDomains() = 0;  // shells of a volume, wires of a face, vertices of an edge
};
QOR_HANDLE(QORCell)

struct QORBoundedCell {
  QORCell_var cell;
  // For a volume: -1 when its material lies behind the face's normal, 1 when in front, 2 when on both or unknown.
  // For a face: 1 when its border runs along the edge, -1 against it. For an edge: 1 at its start, -1 at its end.
  short side;
  static constexpr short BothSides = 2;
};
