#pragma once
// Makes the bodies that imports get: copies in the part's own geometry, moved from where the source stands. An empty
// handle means that nothing could be made.
#include "system/component.h"

QOR_DECLARE(QORBody)
QOR_DECLARE(QORGeometry)
QOR_DECLARE(QORIBRepAccess)
QOR_DECLARE(QORINewDuplicate)
class QORMathTransformation;

class QORIMfBodyFactory : public QORBaseUnknown {
  QOR_INTERFACE(QORIMfBodyFactory, QORBaseUnknown, "f1de57b0-ee5f-11d2-bde3-0004ac9617e5", "RidadudovaZavuzaz")
  // Of picked faces, edges or vertices, or of an axis or end that was picked on one.
  virtual QORBody_var CreateBodyFromSubElement(const QORIBRepAccess_var& element,
                                               const QORMathTransformation& transformation) = 0;
  virtual QORBody_var CreateBodyFromGeometry(const QORINewDuplicate_var& geometry,
                                             const QORMathTransformation& transformation) = 0;
  // The geometry is a surface, a curve or a point.
  virtual QORBody_var CreateBodyFromCanonicalGeometry(const QORGeometry_var& geometry,
                                                      const QORMathTransformation& transformation) = 0;
};
QOR_HANDLE(QORIMfBodyFactory)
