#pragma once
// Point at a ratio along an edge.
#include "system/component.h"

QOR_DECLARE(QORCurve)
QOR_DECLARE(QOREdge)
QOR_DECLARE(QORIMfPointOnEdge)
QOR_DECLARE(QORISpecObject)
QOR_DECLARE(QORWire)
class QORMathPoint;
class QORNamingReference;

class QORIMfPointOnEdge : public QORBaseUnknown {
  QOR_INTERFACE(QORIMfPointOnEdge, QORBaseUnknown, "9b429598-1669-11d2-a1cb-00805fc71400", "RidadudovaZavuzaz")
  virtual QORISpecObject_var GetSupport() = 0;
  virtual double GetRatio() = 0;
  virtual void SetRatio(double ratio) = 0;
  virtual double ComputeRatio(const QORMathPoint& point) = 0;
  virtual QORNamingReference* GetNamingReference() = 0;
  virtual int GetStoredPoint(QORMathPoint& point) = 0;
  virtual int Init(const QORBaseUnknown_var& support, double ratio) = 0;
  virtual int IsSamePoint(const QORIMfPointOnEdge_var& other) = 0;
  virtual void GetEdgeAndRatio(QOREdge_var& edge, double& ratio) = 0;
  virtual void GetEdgeAndRatio(const QORMathPoint& point, QOREdge_var& edge, double& ratio) = 0;
  virtual double GetSupportVersion() = 0;
  virtual void GetWireOrientation(QORWire_var& wire, QOREdge_var& edge, int& orientation) = 0;
  virtual void CreatePointOnCurve(QORBaseUnknown_var& pointOnCurve, QORCurve_var& curve, QOREdge_var& edge,
                                  int& orientation) = 0;
  virtual void GetEdgeOrientation(QOREdge_var& edge, int& orientation) = 0;
};
QOR_HANDLE(QORIMfPointOnEdge)
