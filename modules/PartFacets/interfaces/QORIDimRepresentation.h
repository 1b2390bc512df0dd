#pragma once
// One record of a solution.
#include "NumKit/QORMathPlane.h"
#include "system/component.h"
#include "system/text.h"

QOR_DECLARE(QORIContainer)
QOR_DECLARE(QORIDimCst)
class QORDimMath;

class QORIDimRepresentation : public QORBaseUnknown {
  QOR_INTERFACE(QORIDimRepresentation, QORBaseUnknown, "81df1997-a27b-1020-8679-08006909900e", "MecModInterfaces")
  virtual QORIDimCst_var GetDimCst() = 0;
  virtual int GetElements(QORIContainer_var container, QORBaseUnknown_var& element1, QORBaseUnknown_var& element2,
                          QORBaseUnknown_var& element3) = 0;
  virtual QORUnicodeString GetCstMode() = 0;
  virtual int GetCstType() = 0;
  virtual int ReadStatus() = 0;
  virtual QORMathPlane GetPlane() = 0;
  virtual int GetRealValue(int unused, double& value) = 0;
  virtual int GetElementList(int unused, QORListValQORBaseUnknown_var& elements) = 0;
  virtual QORDimMath& GetDimMath(int unused, QORDimMath& math) = 0;
  virtual int IsVolatile() = 0;
  virtual void ReservedRepresentationOperation(int argument) = 0;
  virtual int IsPersistent() = 0;
  virtual int ReservedRepresentationQuery(int argument) = 0;
};
QOR_HANDLE(QORIDimRepresentation)
