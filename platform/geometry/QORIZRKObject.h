#pragma once
// Whatever a geometry container holds: points, curves, surfaces, bodies and their cells.
#include <iosfwd>

#include "system/component.h"
#include "system/lists.h"
QOR_DECLARE(QORIZRKObject)
QOR_DECLARE(QORGeoFactory)

// Features and selections answer the interfaces below too, so only what makes out a point, a line or a plane is left
// to the implementing class; everything else has an answer here.
class QORIZRKObject : public QORBaseUnknown {
  QOR_INTERFACE(QORIZRKObject, QORBaseUnknown, "0da7157f-119f-4555-a43c-051fc3857576", "QORGeometricObjects")

  virtual int tag() { return 0; }  // above 0 and never reused in its container; 0 outside of any

  virtual QORGeoFactory_var factory();             // the container, empty outside of any
  virtual int isA(int type);                       // 1 when the object is of the numbered kind, see qor::RunsRoundAxis
  virtual QORListValQORIZRKObject_var children();  // what it is built on

  virtual int check() { return 0; }  // number of errors

  virtual void dump(std::ostream&);   // one line with tag, kind and values
  virtual void remove(int mode = 0);  // takes it out of its container: handles on it read as empty from then on
  // Operations that are called by number. Implementers that refuse some of them answer from a table.
  virtual int genericOperation(int position);
};
QOR_HANDLE(QORIZRKObject)

namespace qor {
inline constexpr int RunsRoundAxis = 0x060a0004;  // surfaces whose first parameter is an angle about an axis
}
