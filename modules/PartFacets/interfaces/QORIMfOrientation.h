#pragma once
// Orientations of geometry and of cells in their body. Nothing here implements or calls it: it stands for other
// applications, which rely on its identifier and on the number of its operations.
#include "system/component.h"

QOR_DECLARE(QORBody)
QOR_DECLARE(QORDomain)
QOR_DECLARE(QORGeometry)
QOR_DECLARE(QORIZRKObject)
QOR_DECLARE(QORTopology)

class QORIMfOrientation : public QORBaseUnknown {
  QOR_INTERFACE(QORIMfOrientation, QORBaseUnknown, "80c8b5e4-2f4d-0000-0280-020c11000000", "MecModInterfaces")
  virtual int Reserved1(const QORIZRKObject_var& object) = 0;
  virtual int Reserved2(const QORGeometry_var& geometry) = 0;
  virtual int Reserved3(const QORTopology_var& topology, const QORDomain_var& domain) = 0;
  virtual int Reserved4(const QORBody_var& body) = 0;
};
QOR_HANDLE(QORIMfOrientation)
