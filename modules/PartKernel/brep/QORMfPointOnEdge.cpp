#include "PartKernel/brep/QORMfPointOnEdge.h"

#include <memory>

#include "NumKit/QORMathPoint.h"
#include "PartFacets/interfaces/QORIPrtContainer.h"
#include "PartKernel/brep/QORMfBRep.h"
#include "PartKernel/brep/QORMfTopoServices.h"
#include "PartKernel/catalog/FeatureNames.h"
#include "PartKernel/dumps/QORMfBRepDump.h"
#include "PartKernel/errors/QORMfErrUpdate.h"
#include "PartKernel/errors/mf_assert.h"
#include "PartKernel/errors/refused_operations.h"
#include "PartKernel/features/kept_errors.h"
#include "PartKernel/interfaces/QORIMfRedge.h"
#include "PartKernel/selection/QORMfBRepResolve.h"
#include "PartKernel/selection/reference_words.h"
#include "geometry/QORCartesianPoint.h"
#include "geometry/QORDistanceMin.h"
#include "geometry/QOREdge.h"
#include "geometry/QORGeoFactory.h"
#include "geometry/QORMassProperties1D.h"
#include "geometry/QORPointOnCurve.h"
#include "geometry/QORWire.h"
#include "geometry/errors.h"
#include "geometry/operators/StaticGlobalRatio.h"
#include "naming/QORReportErrors.h"

QOR_REGISTER(QORMfPointOnEdge, DataExtension, "RidadudovaZavuzaz", "FeaturePOINTONEDGE")
QOR_ANSWERS(QORMfPointOnEdge, QORISpecObject)
QOR_ANSWERS(QORMfPointOnEdge, LifeCycleObject)
QOR_ANSWERS(QORMfPointOnEdge, QORIMfRestore)
QOR_ANSWERS(QORMfPointOnEdge, QORIMfPointOnEdge)
QOR_ANSWERS(QORMfPointOnEdge, QORPoint)

static constexpr const char* const coordinates[] = {"XptOnEdge", "YptOnEdge", "ZptOnEdge"};

// --- What it stores ---

QORISpecObject_var QORMfPointOnEdge::GetSupport() {
  QORISpecObject_var support = GetAttribute(MaSupport)->GetSpecObject();
  if (!support) MfRefuse("attribute Support not valuated");
  return support;
}

double QORMfPointOnEdge::GetRatio() {
  QORISpecAttribute_var ratio = GetAttribute("Ratio");
  MfAssert(ratio->TestValue(), "acc->TestAttributeValue(MMKey_PointOnEdge_Ratio(acc))");
  return ratio->GetDouble();
}

void QORMfPointOnEdge::SetRatio(double ratio) { GetAttribute("Ratio")->SetDouble(ratio); }

int QORMfPointOnEdge::Init(const QORBaseUnknown_var& support, double ratio) {
  QORISpecObject_var feature = support;
  MfAssert(feature, "!!FeatSupport");
  GetAttribute(MaSupport)->SetSpecObject(feature);
  SetRatio(ratio);
  if (QORMfBRepDump::Debug(MFDebug_BRep)) Dump(0);
  return 0;
}

double QORMfPointOnEdge::GetSupportVersion() {
  QORIMfBRep_var support = GetSupport();
  if (!support) MfRefuse("Edge not found");
  return support->GetBRepVersion();
}

int QORMfPointOnEdge::IsSamePoint(const QORIMfPointOnEdge_var& other) {
  QORIMfBRep_var support = GetSupport();
  return other && support && other->GetRatio() == GetRatio() && support->IsSameBRep(other->GetSupport());
}

QORNamingReference* QORMfPointOnEdge::GetNamingReference() {
  QORUnicodeString ratio;
  ratio.BuildFromNum(GetRatio(), "%g");
  QORIMfBRep_var support = GetSupport();
  QORNamingReference* ofEdge = support ? support->GetNamingReference() : nullptr;
  if (!ofEdge) return nullptr;
  return QORMfBRepResolve::GetBRepSubElemNamingReference(ofEdge, MfLabelPointOnEdgeExtension, "_" + ratio);
}

bool QORMfPointOnEdge::ReadStoredPoint(QORMathPoint& point) {
  double values[3];
  for (int i = 0; i < 3; ++i) {
    QORISpecAttribute_var coordinate = GetAttribute(coordinates[i]);
    if (!coordinate || !coordinate->TestValue()) return false;
    values[i] = coordinate->GetDouble();
  }
  point = QORMathPoint(values[0], values[1], values[2]);
  return true;
}

void QORMfPointOnEdge::StorePoint(const QORMathPoint& point) {
  double values[3];
  point.GetCoord(values);
  for (int i = 0; i < 3; ++i) GetAttribute(coordinates[i])->SetDouble(values[i]);
}

int QORMfPointOnEdge::GetStoredPoint(QORMathPoint& point) {
  return TestExistingUpdateError() && ReadStoredPoint(point);
}

// --- Build ---

// It looks for the edge however the last build ended.
int QORMfPointOnEdge::Build() {
  QORMathPoint point;
  QORError* error = qor::Guard([&] { point = ComputePoint(); });
  if (!error) {
    UnsetUpdateError();
    StorePoint(point);
    return 0;
  }
  bool isLost = error->IsAKindOf(QORReportConnexityError::ClassName()) || error->IsAKindOf(QORMfError::ClassName()) ||
                error->IsAKindOf(QORBasicTopInputError::ClassName());
  if (!isLost) qor::Raise(error);
  auto* stored = new QORMfErrBRepUpdate;
  stored->SetDiagnostic(1, QORMfBRep::MessageOf(error));
  Flush(error);
  UnsetUpdateError();
  KeptErrors::Store(stored, GetImpl());
  return 0;
}

// --- The edge ---

struct QORMfPointOnEdge::SingleEdge {
  QOREdge_var edge;
  int orientation;

  QORCurve_var Curve() const {
    QORCurve_var curve = edge->curve();
    MfAssert(curve, "!!curve");
    return curve;
  }

  // Shares from the first vertex on and along the orientation.
  double Turned(double share) const { return orientation == -1 ? 1 - share : share; }
};

QORMfPointOnEdge::SingleEdge QORMfPointOnEdge::GetSingleEdge() {
  QORIMfRedge_var support = GetSupport();
  if (!support) MfRefuse("Edge not found");
  QORRawCollint orientations;
  QORListValQORBaseUnknown_var cells = support->ListOrientedEdges(orientations);
  if (cells.Size() != orientations.Size()) MfRefuse("Unable to get cells from edge");
  if (!cells.Size()) MfRefuse("Invalid number of curves for edge");
  if (cells.Size() > 1) MfRefuse("Too many curves for edge");
  return {cells[1], orientations[1]};
}

QORBody_var QORMfPointOnEdge::GetSupportBody(WhenLost whenLost) {
  QORIMfBRep_var support = GetSupport();
  if (!support) MfRefuse("Edge not found");
  QORBody_var body = support->GetBody();
  if (!body && whenLost == LastGoodBody) {
    body = support->GetStoredBodyOnError();
    if (!body) QORMfBRep::RaiseLost();
  }
  MfAssert(body, "!!body");
  return body;
}

void QORMfPointOnEdge::FindEdge(double ratio, WhenLost whenLost, QOREdge_var& edge, double& local) {
  if (HasGlobalRatio()) return StaticGlobalRatio::QORLocaleFromGR(GetSupportBody(whenLost), ratio, edge, local);
  SingleEdge single = GetSingleEdge();
  edge = single.edge;
  local = single.Turned(ratio);
}

static QORCrvParam ParameterOn(const QOREdge_var& edge, double local) {
  return {local, edge->parameter(1), edge->parameter(2)};
}

QORMathPoint QORMfPointOnEdge::ComputePoint() {
  if (HasGlobalRatio()) return StaticGlobalRatio::QORMathPointFromGR(GetSupportBody(Refuse), GetRatio());
  SingleEdge single = GetSingleEdge();
  return single.Curve()->point(ParameterOn(single.edge, single.Turned(GetRatio())));
}

double QORMfPointOnEdge::ComputeRatio(const QORMathPoint& point) {
  if (HasGlobalRatio()) {
    if (TestExistingUpdateError()) QORMfBRep::RaiseLost();
    return StaticGlobalRatio::QORGRFromMathPoint(GetSupportBody(Refuse), point);
  }
  SingleEdge single = GetSingleEdge();
  QORCurve_var curve = single.Curve();
  double start = single.edge->parameter(1), end = single.edge->parameter(2);
  QORMassProperties1D lengths(curve);
  double length = lengths.GetLengthFromParams(start, end);
  if (length == 0) MfRefuse("Edge de longueur NULL");
  QORGeoFactory_var factory = GetGeoFactory();
  QORPoint_var place = factory->createPoint(point);
  std::unique_ptr<QORDistanceMin> nearest(QORDynCreateDistanceMin(factory, place, curve, 1));
  nearest->setLimits(2, {start, end});
  double parameter = nearest->curveParameter(2);
  place->remove();
  return single.Turned(lengths.GetLengthFromParams(start, parameter) / length);
}

void QORMfPointOnEdge::GetEdgeAndRatio(QOREdge_var& edge, double& ratio) {
  if (HasGlobalRatio() && TestExistingUpdateError()) QORMfBRep::RaiseLost();
  FindEdge(GetRatio(), Refuse, edge, ratio);
}

void QORMfPointOnEdge::GetEdgeAndRatio(const QORMathPoint& point, QOREdge_var& edge, double& ratio) {
  FindEdge(ComputeRatio(point), Refuse, edge, ratio);
}

void QORMfPointOnEdge::GetWireOrientation(QORWire_var& wire, QOREdge_var& edge, int& orientation) {
  wire = nullptr;
  edge = nullptr;
  orientation = 0;
  QORBody_var body = GetSupportBody(LastGoodBody);
  MfAssert(body->GetNbDomains() == 1, "body->GetNbDomains()==1");
  MfAssert(body->domain(1)->GetLowDimension() == 1, "domain->GetLowDimension()==1");
  wire = body->domain(1);
  double local;
  GetEdgeAndRatio(edge, local);
  if (edge) orientation = wire->orientationOf(edge);
}

void QORMfPointOnEdge::CreatePointOnCurve(QORBaseUnknown_var& pointOnCurve, QORCurve_var& curve, QOREdge_var& edge,
                                          int& orientation) {
  double local;
  FindEdge(GetRatio(), LastGoodBody, edge, local);
  if (!edge) return;
  curve = QORMfTopoServices::GetCellGeometry(edge);
  orientation = edge->orientationOnCurve();
  pointOnCurve = GetGeoFactory()->createPointOnCurve(curve, ParameterOn(edge, local));
}

void QORMfPointOnEdge::GetEdgeOrientation(QOREdge_var& edge, int& orientation) {
  QORIMfRedge_var support = GetSupport();
  if (!support) MfRefuse("Edge not found");
  QORRawCollint orientations;
  QORListValQORBaseUnknown_var cells = support->ListOrientedEdges(orientations);
  QOREdge_var found;
  double local;
  FindEdge(GetRatio(), LastGoodBody, found, local);
  int position = found ? cells.Locate(found) : 0;
  if (!position) return;
  edge = found;
  orientation = orientations[position];
}

QORGeoFactory_var QORMfPointOnEdge::GetGeoFactory() {
  QORIMfBRep_var edge = GetSupport();
  MfAssert(edge, "!!redge");
  QORISpecObject_var support = edge->GetSupport();
  MfAssert(support, "!!RedgeSupport");
  QORIPrtContainer_var container = support->GetFeatContainer();
  QORGeoFactory_var factory = container ? container->GetGeometryContainer() : nullptr;
  MfAssert(factory, "!!GeoFactory");
  return factory;
}

// --- As a point ---

QORMathPoint QORMfPointOnEdge::GetPoint() {
  if (TestExistingUpdateError()) QORMfBRep::RaiseLost();
  QORMathPoint point;
  return ReadStoredPoint(point) ? point : ComputePoint();
}

int QORMfPointOnEdge::genericOperation(int position) {
  return AnswerByPosition("xxx.xxxxxxknknnnnxxxkkfnxxxk", position,
                          {{'k', "Not available for PointOnEdge feature"}, {'f', "Not available on this feature"}});
}
