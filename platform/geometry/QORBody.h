#pragma once
#include "geometry/QORCellTable.h"
#include "geometry/QORGeometry.h"
QOR_DECLARE(QORCell)
QOR_DECLARE(QORDomain)
QOR_DECLARE(QORFace)
QOR_DECLARE(QORBody)

class QORBody : public virtual QORGeometry {
  QOR_INTERFACE(QORBody, QORGeometry, "dd2d1bfb-2085-42be-ad2f-64088d2f9978", "QORTopologicalObjects")

  virtual int GetNbDomains() = 0;
  virtual QORDomain_var domain(int position) = 0;
  // Lists the cells of one dimension, or with -1 all: faces, edges, vertices, volumes, in an order that repeats.
  virtual QORCellTable cells(int dimension) = 0;
  virtual int dimension(int* valid = nullptr) = 0;  // of all its domains; not valid when they differ or are missing
  // Orders the cells by the domain they lie in; ends gets the last position for each domain.
  virtual void regroup(const QORListValQORCell_var& cells, QORListValQORCell_var& ordered, QORRawCollint& ends) = 0;
  // The given cells, then what continues them without a bend: edges over vertices, faces over smooth edges.
  virtual QORListValQORCell_var propagateCells(const QORListValQORCell_var& cells, int = 1, int = 0) = 0;
  virtual QORListValQORFace_var propagateFaces(const QORListValQORFace_var& faces) = 0;  // only the new ones

  // While the body is open:
  virtual void addDomain(const QORDomain_var& domain) = 0;
  virtual void complete() = 0;
  virtual void freeze(int = 0, const char* = "") = 0;  // nothing changes any more; completes an open body
};
QOR_HANDLE(QORBody)
