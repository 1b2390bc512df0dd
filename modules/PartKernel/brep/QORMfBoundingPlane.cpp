#include "PartKernel/brep/QORMfBoundingPlane.h"

#include "NumKit/QORMathTransformation1D.h"
#include "NumKit/plane/QORMathBox2D.h"
#include "NumKit/plane/QORMathTransformation2D.h"
#include "PartKernel/catalog/FeatureNames.h"
#include "PartKernel/dumps/QORMfBRepDump.h"
#include "PartKernel/errors/mf_assert.h"
#include "PartKernel/errors/refused_operations.h"
#include "PartKernel/interfaces/QORIShapeFeatureProperties.h"
#include "PartKernel/selection/brep_decoding.h"
#include "PartKernel/selection/face_keywords.h"
#include "geometry/QORBody.h"
#include "geometry/QORDomain.h"
#include "geometry/QOREdge.h"
#include "geometry/QORIOrientation.h"
#include "knowledge/outside/QORI2DAxis.h"
#include "knowledge/outside/QORI2DLine.h"
#include "knowledge/outside/QORISketch.h"

QOR_REGISTER(QORMfBoundingPlane, DataExtension, "RidadudovaZavuzaz", "FeatureBoundingPlane")
QOR_ANSWERS(QORMfBoundingPlane, QORISpecObject)
QOR_ANSWERS(QORMfBoundingPlane, LifeCycleObject)
QOR_ANSWERS(QORMfBoundingPlane, QORIMfRestore)
QOR_ANSWERS(QORMfBoundingPlane, QORIMfBoundingPlane)
QOR_ANSWERS(QORMfBoundingPlane, QORPlane)
QOR_ANSWERS(QORMfBoundingPlane, QORIMove)

static constexpr const char* notOnAPlane = "Not available on a bounding plane";

QORISpecObject_var QORMfBoundingPlane::GetSupport() {
  QORISpecObject_var support = GetAttribute(MaSupport)->GetSpecObject();
  if (!support) MfRefuse("attribute Support not valuated");
  return support;
}

QORUnicodeString QORMfBoundingPlane::GetSide() {
  QORISpecAttribute_var side = GetAttribute("Side");
  MfAssert(side->TestValue(), "acc->TestAttributeValue(MMKey_BoundingPlane_Side(acc))");
  return side->GetString();
}

int QORMfBoundingPlane::Init(const QORBaseUnknown_var& support, const QORUnicodeString& side) {
  QORISpecObject_var feature = support;
  MfAssert(feature, "!!FeatSupport");
  GetAttribute(MaSupport)->SetSpecObject(feature);
  GetAttribute("Side")->SetString(side);
  ChangeMechanicalFather(feature);
  if (QORMfBRepDump::Debug(MFDebug_BRep)) Dump(0);
  return 0;
}

void QORMfBoundingPlane::Move(const QORMathTransformation&) {
  qor::Raise(new QORMfErrImpossibleOperation(notOnAPlane));
}

int QORMfBoundingPlane::genericOperation(int position) {
  constexpr int LastOfPlanes = 98;
  if (position == LastOfPlanes) qor::Raise(new QORMfErrImpossibleOperation(notOnAPlane));
  return AnswerByPosition(
      "xxxxxxxxxxknknnnnxxxkkfnxxxk"
      ".x.xxxx.xxx....xxxx..xx...x.x.x.x.x.x.xnx..xxx.x.x.x.xxxx.x....xnf....",
      position, {{'k', "Not available for BoundingPlane feature"}, {'f', "Not available on this feature"}});
}

// --- The plane ---

QORMathPlane QORMfBoundingPlane::GetMathPlane() {
  QORUnicodeString side = GetSide();
  QORISpecObject_var support = GetSupport();
  if (!QORIShapeFeatureProperties_var(support)) MfRefuse("Invalid support");
  if (support->IsSubTypeOf("Prism")) return ComputePrismPlane(support, side);
  if (support->IsSubTypeOf("Revol")) return ComputeRevolPlane(support, side);
  if (!support->IsSubTypeOf("Sweep")) MfRefuse("Unknown mechanical feature ");
  qor::Raise(new QORMfErrNotYetImplemented("Bounding plane for sweep feature is not available"));
}

// The normal points out of the material.
static QORMathPlane PlaneOfEnd(const QORISpecObject_var& prism, const QORUnicodeString& keyword) {
  QORListValQORBaseUnknown_var faces = QORBRepDecode(prism, keyword);
  if (!faces.Size()) MfRefuse("Top or bottom surface not connected");
  QORPlane_var surface = faces[1];
  if (!surface) MfRefuse("Top or bottom surface is not planar");
  QORMathPlane plane = surface->GetMathPlane();
  QORIOrientation_var orientation = surface;
  if (!orientation) MfRefuse("Plane cannot be oriented");
  if (orientation->GetOrientation(nullptr) != -1) return plane;
  return {plane.GetOrigin(), plane.GetSecondDirection(), plane.GetFirstDirection()};
}

namespace {
struct SketchFrame {
  explicit SketchFrame(const QORISketch_var& sketch) { sketch->GetPosition(origin, h, v); }

  QORMathPoint origin;
  QORMathDirection h{1, 0, 0}, v{0, 1, 0};
};

struct RevolutionAxis {
  explicit RevolutionAxis(const QORISketch_var& sketch) {
    QORI2DLine_var line = sketch->GetRevolutionAxis();
    if (!line) MfRefuse("No axis for revolute feature");
    QORMathDirection2D direction;
    line->GetLine(origin, direction);
    direction.GetCoord(dx, dy);
  }

  // Turns places in the sketch into their distance from the axis and their place along it.
  QORMathTransformation2D ToAxis() const {
    return {QORMathAxis2D(origin, QORMathVector2D(dy, -dx), QORMathVector2D(dx, dy)), QORMathAxis2D()};
  }

  QORMathPoint2D origin;
  double dx = 0, dy = 1;
};
}  // namespace

static QORISketch_var SketchOf(const QORIShapeFeatureProperties_var& shape) {
  QORListValQORISpecObject_var sketches = shape->GiveMeYourFavoriteSketches();
  if (sketches.Size() != 1) MfRefuse("Too few or too many sketches for this feature");
  QORISketch_var sketch = sketches[1];
  if (!sketch) MfRefuse("Invalid sketch");
  return sketch;
}

static QORSurface_var SurfaceOfSketch(const QORISketch_var& sketch) {
  QORISpecObject_var axis = sketch->GetAxis();
  if (!axis) MfRefuse("Planar support not found");
  QORListValQORBaseUnknown_var planes = qor::ResultsOf(axis, QORPlane::ClassName());
  if (planes.Size() != 1) MfRefuse("Too few or too much data for plane support");
  QORSurface_var surface = planes[1];
  if (!surface) MfRefuse("Invalid planar support");
  return surface;
}

static QORMathBox2D BoxOf(const QORPCurve_var& curve, const QORCrvLimits& range) {
  QORSurLimits box = curve->box2D(range);
  return {box.low.u, box.high.u, box.low.v, box.high.v};
}

static QORMathBox2D BoxAfter(const QORMathTransformation2D& motion, const QORPCurve_var& curve,
                             const QORCrvLimits& range) {
  double by[6];
  motion.GetCoef(by);
  QORMathTransformation1D unused;
  QORPCurve_var moved = curve->move(by, unused);
  if (!moved) MfRefuse("Cannot move a p-curve");
  QORMathBox2D box = BoxOf(moved, range);
  moved->remove();
  return box;
}

// The box lies in the plane of the sketch, and is that of the profile after the motion, if there is one.
static QORMathBox2D ComputeProfileBox(const QORISketch_var& sketch, const QORMathTransformation2D* motion) {
  QORListValQORBaseUnknown_var profiles = qor::ResultsOf(sketch, QORBody::ClassName());
  if (!profiles.Size()) MfRefuse("No profile in sketch");
  QORBody_var profile = profiles[1];
  if (!profile) MfRefuse("Invalid profile");
  QORSurface_var surface = SurfaceOfSketch(sketch);
  QORMathBox2D box;
  for (int i = 1; i <= profile->GetNbDomains(); ++i) {
    QORDomain_var domain = profile->domain(i);
    if (domain->GetLowDimension() != 1) continue;
    for (QOREdge_var edge : domain->cells(1)) {
      QORCrvLimits range(edge->parameter(1), edge->parameter(2));
      QOREdgeCurve_var curve = edge->curve();
      for (QORPCurve_var on = curve->nextPCurve(surface, nullptr); on; on = curve->nextPCurve(surface, on))
        box.AddInside(motion ? BoxAfter(*motion, on, range) : BoxOf(on, range));
    }
  }
  return box;
}

[[noreturn]] static void RefuseSide() { MfRefuse("Invalid keyword for bounding plane"); }

QORMathPlane QORMfBoundingPlane::ComputePrismPlane(const QORISpecObject_var& support, const QORUnicodeString& side) {
  if (side == MfKeyAbove) return PlaneOfEnd(support, MfKeyTop);
  if (side == MfKeyBelow) return PlaneOfEnd(support, MfKeyBottom);
  QORISketch_var sketch = SketchOf(support);
  QORMathBox2D box = ComputeProfileBox(sketch, nullptr);
  SketchFrame frame(sketch);
  QORMathPoint2D low = box.GetLow(), high = box.GetHigh();
  auto at = [&](double distance, const QORMathVector& along, int outwards) {
    return QORMathPlane(frame.origin + distance * along, outwards * along);
  };
  if (side == MfKeyFront) return at(low.GetY(), frame.v, -1);
  if (side == MfKeyRear) return at(high.GetY(), frame.v, 1);
  if (side == MfKeyLeft) return at(low.GetX(), frame.h, -1);
  if (side == MfKeyRight) return at(high.GetX(), frame.h, 1);
  RefuseSide();
}

// The radial direction lies in the sketch; the shape reaches as far from the axis on every side.
QORMathPlane QORMfBoundingPlane::ComputeRevolPlane(const QORISpecObject_var& support, const QORUnicodeString& side) {
  QORISketch_var sketch = SketchOf(support);
  RevolutionAxis axis(sketch);
  QORMathTransformation2D toAxis = axis.ToAxis();
  QORMathBox2D box = ComputeProfileBox(sketch, &toAxis);
  SketchFrame frame(sketch);
  QORMathPoint2D low = box.GetLow(), high = box.GetHigh();
  QORMathVector radial = axis.dy * frame.h - axis.dx * frame.v, along = axis.dx * frame.h + axis.dy * frame.v,
                normal = radial ^ along;
  QORMathPoint origin = frame.origin + (axis.origin.GetX() * frame.h + axis.origin.GetY() * frame.v),
               start = origin + low.GetY() * along, end = origin + high.GetY() * along,
               middle = origin + 0.5 * (low.GetY() + high.GetY()) * along;
  double radius = std::max(std::abs(low.GetX()), std::abs(high.GetX()));
  auto around = [&](const QORMathVector& outwards) { return QORMathPlane(middle + radius * outwards, outwards); };
  if (side == MfKeyFront) return around(normal);
  if (side == MfKeyRear) return around(-normal);
  if (side == MfKeyLeft) return around(-radial);
  if (side == MfKeyRight) return around(radial);
  if (side == MfKeyAbove) return {end, along};
  if (side == MfKeyBelow) return {start, -along};
  RefuseSide();
}
