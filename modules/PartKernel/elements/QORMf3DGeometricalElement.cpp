#include "PartKernel/elements/QORMf3DGeometricalElement.h"

#include <memory>

#include "NumKit/QORMathBox.h"
#include "NumKit/QORMathDirection.h"
#include "NumKit/QORMathTransformation.h"
#include "PartKernel/brep/QORMfTopoServices.h"
#include "PartKernel/catalog/FeatureNames.h"
#include "PartKernel/elements/QORMf3DGeomEltProperties.h"
#include "features/stored_values.h"
#include "geometry/QORBody.h"
#include "geometry/QORDomain.h"
#include "geometry/QOREdge.h"
#include "geometry/QORPlane.h"
#include "geometry/QORVertex.h"
#include "geometry/operators/QORCurveToCanonic.h"

QOR_REGISTER(QORMf3DGeometricalElement, DataExtension, "RidadudovaZavuzaz", "GeometricalElement3D")
QOR_ANSWERS(QORMf3DGeometricalElement, QORISpecObject)
QOR_ANSWERS(QORMf3DGeometricalElement, LifeCycleObject)
QOR_ANSWERS(QORMf3DGeometricalElement, QORIGeometricalElement)
QOR_ANSWERS(QORMf3DGeometricalElement, QORIMove)
QOR_ANSWERS(QORMf3DGeometricalElement, QORI3DGeometricalElement)

QOR_REGISTER(QORMf3DGeomEltProperties, DataExtension, "RidadudovaZavuzaz", "GeometricalElement3D")
QOR_ANSWERS(QORMf3DGeomEltProperties, QORIMechanicalActivity)

int QORMf3DGeometricalElement::IsUpToDate(QORIDomain_var) { return QORMfGeometricalElement::IsUpToDate(nullptr); }

// --- Where it is ---

void QORMf3DGeometricalElement::GetCharacteristicPoints(QORMathPoint& centre, QORMathPoint& low, QORMathPoint& high) {
  QORISpecObject_var self = GetImpl();
  QORListValQORBaseUnknown_var results = qor::ResultsOf(self, QORGeometry::ClassName());
  if (!results.Size()) return;
  double x[2], y[2], z[2];
  QORGeometry_var(results[1])->box().GetExtremities(x[0], x[1], y[0], y[1], z[0], z[1]);
  low = QORMathPoint(x[0], y[0], z[0]);
  high = QORMathPoint(x[1], y[1], z[1]);
  centre = (low + high) / 2;
  centre.Dump();
}

void QORMf3DGeometricalElement::GetCharacteristicDirections(QORMathDirection& first, QORMathDirection& second,
                                                            QORMathDirection& third) {
  first = QORMathDirection(1, 0, 0);
  second = QORMathDirection(0, 1, 0);
  third = QORMathDirection(0, 0, 1);
}

void QORMf3DGeometricalElement::Move(const QORMathTransformation& move) {
  QORMfGeometricalElement::Move(move);
  SetPositioningMatrix(move);
}

static constexpr const char* PositioningMatrix = "PositioningMatrix";

int QORMf3DGeometricalElement::HasPositioningData() const {
  QORISpecAttribute_var stored = GetAttribute(PositioningMatrix);
  return stored && stored->TestValue();
}

QORMathTransformation QORMf3DGeometricalElement::GetPositioningMatrix() const {
  return qor::ReadTransformation(GetAttribute(PositioningMatrix));
}

void QORMf3DGeometricalElement::SetPositioningMatrix(const QORMathTransformation& move) {
  QORMathTransformation all = move * GetPositioningMatrix();
  qor::WriteTransformation(AddAttribute(PositioningMatrix, tk_list, tk_double, sp_NEUTRAL), all);
}

// --- Masters and slaves ---

// The first attribute through which a feature gives this one out, and whose owner is of the type, if any is named.
static QORISpecAttribute_var OutputOf(const QORISpecObject_var& feature, const char* type = nullptr) {
  for (const QORISpecAttribute_var& link : qor::LinksTo(feature, QORIMechanicalFeature::ClassName()))
    if (link->GetQuality() == sp_OUT && (!type || link->GetOwner()->IsSubTypeOf(type))) return link;
  return nullptr;
}

int QORMf3DGeometricalElement::IsSlave() const { return bool(OutputOf(GetImpl())); }

QORISpecObject_var QORMf3DGeometricalElement::IsSlaveTo() const {
  QORISpecAttribute_var output = OutputOf(GetImpl());
  return output ? output->GetOwner() : nullptr;
}

// --- What it presents itself as ---

static QORBody_var BodyOf(QORBaseUnknown* feature) {
  QORIGeometricalElement_var element = feature;
  return element ? element->GetBodyResult() : nullptr;
}

template <class I>
static int IsOnlyCell(QORBaseUnknown* feature, int dimension) {
  QORBody_var body = BodyOf(feature);
  return body && qor::Var<I>(QORMfTopoServices::GetBodyGeometry(body, 1, dimension));
}

// Also an edge that is straight without being a line, such as a flat spline.
static int IsStraight(const QOREdge_var& edge) {
  constexpr std::string_view Line = "QORMathLine";
  QOREdgeCurve_var curve = edge->curve();
  if (!curve) return 0;
  if (curve->mathClass() == Line) return 1;
  QORVertex_var start = edge->vertex(1), end = edge->vertex(2);
  if (!start || !end || !curve->factory()) return 0;
  std::unique_ptr<QORCurveToCanonic> conversion(
      CreateCurveToCanonic(curve->factory(), curve, start->geometry(), end->geometry()));
  QORCurve_var canonical = conversion ? conversion->GetResult() : nullptr;
  if (!canonical) return 0;
  int isLine = canonical->mathClass() == Line;
  canonical->remove();
  return isLine;
}

static int IsLine(QORBaseUnknown* feature) {
  QORBody_var body = BodyOf(feature);
  if (!body || body->GetNbDomains() != 1 || body->domain(1)->cellCount() != 1) return 0;
  QORCellTable edges = body->cells(1);
  return edges.Size() == 1 && IsStraight(edges.Next());
}

// The dictionary knows the conditions by these names.
#define QOR_ANSWERS_WHEN(I, NAME, CONDITION)                              \
  extern "C" int NAME(QORBaseUnknown* feature, const GUID* interfaceId) { \
    return *interfaceId == I::ClassId() && (CONDITION);                   \
  }                                                                       \
  QOR_ANSWERS_IF(QORMf3DGeometricalElement, I, NAME)

QOR_ANSWERS_WHEN(QORIMfTriDimResult, QORMf3DGeometricalElementTriDimResultPreCond,
                 QORMfTopoServices::IsAValidDimResult(feature, 3))
QOR_ANSWERS_WHEN(QORIMfBiDimResult, QORMf3DGeometricalElementBiDimResultPreCond,
                 QORMfTopoServices::IsAValidDimResult(feature, 2))
QOR_ANSWERS_WHEN(QORIMfMonoDimResult, QORMf3DGeometricalElementMonoDimResultPreCond,
                 QORMfTopoServices::IsAValidDimResult(feature, 1))
QOR_ANSWERS_WHEN(QORIMfZeroDimResult, QORMf3DGeometricalElementZeroDimResultPreCond,
                 QORMfTopoServices::IsAValidDimResult(feature, 0))
QOR_ANSWERS_WHEN(QORIMfPlane, QORMf3DGeometricalElementPlanePreCond, IsOnlyCell<QORPlane>(feature, 2))
QOR_ANSWERS_WHEN(QORIMfPoint, QORMf3DGeometricalElementPointPreCond, IsOnlyCell<QORPoint>(feature, 0))
QOR_ANSWERS_WHEN(QORIMfLine, QORMf3DGeometricalElementLinePreCond, IsLine(feature))
QOR_ANSWERS_WHEN(QORISlaveGeometry, QORMf3DGeometricalElementSlaveGeometryPreCond, bool(OutputOf(feature, MfGeom3D)))
