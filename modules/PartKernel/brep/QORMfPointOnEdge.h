#pragma once
// A point at a share of the length of an edge, or of the wire that a selection of several edges gives. It keeps the
// place of its last good build, which is shown once the edge is lost.
//
// Edges of documents of the first version are single ones: there the ratio runs with the orientation of the edge.
#include "PartKernel/elements/QORMfGeom.h"
#include "PartKernel/interfaces/QORIMfPointOnEdge.h"
#include "geometry/QORPoint.h"

QOR_DECLARE(QORBody)
QOR_DECLARE(QORGeoFactory)

class QORMfPointOnEdge : public qor::Answers<QORMfGeom, QORIMfPointOnEdge, QORPoint> {
  QOR_CLASS(QORMfPointOnEdge, QORMfGeom)
  QORISpecObject_var GetSupport() override;
  double GetRatio() override;
  void SetRatio(double ratio) override;
  double ComputeRatio(const QORMathPoint& point) override;
  QORNamingReference* GetNamingReference() override;
  int GetStoredPoint(QORMathPoint& point) override;
  int Init(const QORBaseUnknown_var& support, double ratio) override;
  int IsSamePoint(const QORIMfPointOnEdge_var& other) override;
  void GetEdgeAndRatio(QOREdge_var& edge, double& ratio) override;
  void GetEdgeAndRatio(const QORMathPoint& point, QOREdge_var& edge, double& ratio) override;
  double GetSupportVersion() override;
  void GetWireOrientation(QORWire_var& wire, QOREdge_var& edge, int& orientation) override;
  void CreatePointOnCurve(QORBaseUnknown_var& pointOnCurve, QORCurve_var& curve, QOREdge_var& edge,
                          int& orientation) override;
  void GetEdgeOrientation(QOREdge_var& edge, int& orientation) override;

  int Build() override;

  QORMathPoint GetPoint() override;
  using QORPoint::GetPoint;
  int genericOperation(int position) override;

 private:
  struct SingleEdge;

  // What an edge that is lost may give: nothing, or the wire that was there.
  enum WhenLost { Refuse, LastGoodBody };

  bool HasGlobalRatio() { return GetSupportVersion() >= 3; }

  SingleEdge GetSingleEdge();
  QORBody_var GetSupportBody(WhenLost whenLost);
  void FindEdge(double ratio, WhenLost whenLost, QOREdge_var& edge, double& local);
  QORMathPoint ComputePoint();
  QORGeoFactory_var GetGeoFactory();
  bool ReadStoredPoint(QORMathPoint& point);
  void StorePoint(const QORMathPoint& point);
};
