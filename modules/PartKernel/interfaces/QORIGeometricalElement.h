#pragma once
// Naming scope and results of a geometrical element.
#include "PartKernel/interfaces/naming_codes.h"
#include "system/component.h"
#include "system/lists.h"

QOR_DECLARE(QORBody)
QOR_DECLARE(QORGeometry)
QOR_DECLARE(QORISpecObject)
class QORBrpScope;
class QORMathDirection;
class QORMathPoint;
class QORMathTransformation;

class QORIGeometricalElement : public QORBaseUnknown {
  QOR_INTERFACE(QORIGeometricalElement, QORBaseUnknown, "52d0e3e4-1666-11d2-a1cb-00805fc71400", "RidadudovaZavuzaz")
  virtual QORBrpScope* CreateScope(QORListValQORBaseUnknown_var* objects) = 0;
  virtual QORBrpScope* CreateScopeAndNodes(QORListValQORBaseUnknown_var* objects) = 0;
  virtual void DeleteScope() = 0;
  virtual int GetGeometricalType() = 0;  // 0 plain element, 17 solid
  virtual QORBody_var GetBodyResult() = 0;
  virtual QORGeometry_var GetGeometryResult() = 0;
  virtual void GetCharacteristicPoints(QORMathPoint& centre, QORMathPoint& low, QORMathPoint& high) = 0;
  virtual void GetCharacteristicDirections(QORMathDirection& first, QORMathDirection& second,
                                           QORMathDirection& third) = 0;
  virtual void CopyBodyResultOf(const QORISpecObject_var& source, const QORMathTransformation& move,
                                QORMfStoreProcReportNamingType naming) = 0;
  virtual void CopyGeometryResultOf(const QORISpecObject_var& source, const QORMathTransformation& move) = 0;
  virtual QORBrpScope* GetScope() = 0;
  virtual void SetScope(QORBrpScope* scope) = 0;
  // null stands for QORIMfBRep
  virtual QORListValQORISpecObject_var GetBRepFeatures(const char* type) const = 0;
};
QOR_HANDLE(QORIGeometricalElement)
