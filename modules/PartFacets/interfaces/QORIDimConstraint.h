#pragma once
// Dimension with data of its own.
#include "PartFacets/interfaces/QORIDimCst.h"

QOR_DECLARE(QORISpecObject)
class QORDimTempCst;

class QORIDimConstraint : public virtual QORIDimCst {
  QOR_INTERFACE(QORIDimConstraint, QORIDimCst, "87722cb2-8ece-0000-0280-030bf0000000", "MecModInterfaces")
  virtual int SetFlags(int flags) = 0;
  virtual int SetDimMath(const QORDimMath& math) = 0;
  virtual int SetTempCst(const QORDimTempCst& record) = 0;
  virtual int SetValue(double value) = 0;  // in metres or radians
  virtual int SetValues(int count, const QORISpecObject_var* values) = 0;
};
QOR_HANDLE(QORIDimConstraint)
