#pragma once
#include "geometry/QORCellTable.h"
#include "geometry/QORGeometry.h"
QOR_DECLARE(QORCell)
QOR_DECLARE(QORDomain)

// A connected group of cells of one dimension: a solid, a sheet of faces, a wire of edges, a vertex.
class QORDomain : public virtual QORGeometry {
  QOR_INTERFACE(QORDomain, QORGeometry, "fb09ccc1-abb7-4e2a-a7bc-20214f6a6ced", "QORTopologicalObjects")

  virtual short GetLowDimension() = 0;
  virtual short GetHighDimension() = 0;
  virtual int cellCount() = 0;
  virtual QORCell_var cell(int position, int* orientation = nullptr) = 0;  // wires list their edges as they connect
  virtual int orientationOf(const QORCell_var& cell) = 0;
  virtual int contains(const QORCell_var& cell) = 0;  // also when the cell bounds one of the domain's
  virtual QORCellTable cells(int dimension) = 0;
  virtual void addCell(const QORCell_var& cell, int orientation) = 0;  // only while its body is open
};
QOR_HANDLE(QORDomain)
