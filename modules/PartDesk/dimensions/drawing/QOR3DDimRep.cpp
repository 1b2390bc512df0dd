#include "PartDesk/dimensions/drawing/QOR3DDimRep.h"

#include <cmath>

#include "PartDesk/dimensions/drawing/drag_command.h"
#include "PartDesk/dimensions/drawing/failure_report.h"
#include "PartDesk/dimensions/drawing/model_changes.h"
#include "PartDesk/dimensions/placing/QORCstDimOffsets.h"
#include "PartDesk/dimensions/placing/QORCstDimType.h"
#include "PartDesk/dimensions/placing/dimension_log.h"
#include "PartFacets/interfaces/QORIDimElementExtension.h"
#include "PartFacets/interfaces/QORIDimFilter.h"
#include "PartFacets/interfaces/QORIDimProvider.h"
#include "PartPrefs/settings/QORVisuCstSettings.h"
#include "features/QORIContainer.h"
#include "features/QORIModelEvents.h"
#include "features/QORISpecObject.h"
#include "features/journal/Journal.h"
#include "features/notices/notices.h"
#include "features/records/catalogs.h"
#include "scene/QOR3DViewpoint.h"
#include "scene/QORGraphicPrimitive.h"
#include "scene/QORI3DGeoVisu.h"
#include "scene/manipulators/QOR3DManipulator.h"
#include "scene/representations/QORColormap.h"
#include "scene/viewers/QORViewer.h"
#include "system/errors.h"

QOR_REGISTER(QOR3DDimRep, Implementation, "RidadudovaZavuzazUI", "QORNull")

QORCstDimRep* QORCstDimRep::Build(const QORIDimCst_var& constraint, int mode) {
  return new QOR3DDimRep(constraint, mode);
}

QOR3DDimRep::QOR3DDimRep(const QORIDimCst_var& constraint, int mode) : constraint(constraint), mode(mode) {
  qor::GetDimensionManipulator();
  Rebuild();
}

QOR3DDimRep::~QOR3DDimRep() {
  qor::GetDimensionManipulator()->DetachFrom(this);
  Clear();
}

// ---- building

static bool PassesFilter(const QORIDimCst_var& constraint) {
  QORISpecObject_var feature = constraint;
  QORIDimProvider_var provider = feature ? feature->GetFeatContainer() : nullptr;
  QORIDimFilter_var filter = provider ? provider->GetFilterObject() : nullptr;
  return !filter || filter->IsShown(constraint);
}

void QOR3DDimRep::Clear() {
  line.reset();
  for (QORGraphicPrimitive* primitive : extensions) primitive->Release();
  extensions.clear();
}

// An error leaves the dimension empty until the next change.
void QOR3DDimRep::Rebuild() {
  Clear();
  QORRep::Touch();
  size = 0;
  auto former = std::move(cache);
  cache = std::make_unique<QORCstDimCache>(constraint);
  if (former && IsBatch()) cache->KeepFlagsOf(*former);
  if (!cache->GetStyle()) return;
  const char* step = "dim_type";
  QORError* error = qor::Guard([&] {
    QORCstDimType* type = cache->GetType();
    if (mode & Filtered && !PassesFilter(constraint)) return;
    step = "positionning";
    type->EvaluatePosition(*cache);
    if (mode & Draggable && type->IsManipulable(constraint)) qor::GetDimensionManipulator()->AttachTo(this);
    step = "dimension_line";
    std::unique_ptr<QORDim_LineGP> made(type->Callout(*cache));
    step = "bounding sphere";
    Surround(*made);
    step = "element_extension";
    AddExtensions();
    line = std::move(made);
  });
  if (!error) return;
  qor::ReportDimensionFailure(step, *error, *cache);
  Flush(error);
}

void QOR3DDimRep::Surround(const QORDim_LineGP& drawn) {
  constexpr float point = 1e-5f, textPixels = 20, leastSize = 20, tooLarge = 50000, tooFar = 100000;
  const QORDimMath& geometry = cache->GetGeometry();
  QOR3DBoundingSphere sphere(QORMathPointf(geometry.centre), point);
  if (!drawn.GetBoundingSphere().IsEmpty()) sphere += drawn.GetBoundingSphere();
  for (const QORMathPoint& spanned :
       {geometry.firstPoint, geometry.secondPoint, geometry.firstLineEnd, geometry.secondLineEnd})
    sphere += QOR3DBoundingSphere(QORMathPointf(spanned), point);
  sphere += QOR3DBoundingSphere(QORMathPointf(geometry.callout), point, textPixels);
  const QORMathPointf& centre = sphere.GetCenter();
  size = std::max(sphere.GetRadius(), leastSize);  // marks have no size of their own
  if (size > tooLarge || std::max({std::abs(centre.x), std::abs(centre.y), std::abs(centre.z)}) > tooFar)
    sphere.SetInfinite();
  SetBoundingElement(sphere);
}

// The sphere reaches far beyond the lines: with it, who wants to see all would see that small.
QORMathBox QOR3DDimRep::Measure() const {
  QORMathBox box;
  if (!line || GetBoundingElement().IsInfinite()) return box;
  for (const QORDim_LineGP::Entry& entry : line->GetEntries()) box.AddInside(entry.primitive->GetBox());
  for (const QORGraphicPrimitive* extension : extensions) box.AddInside(extension->GetBox());
  return box;
}

void QOR3DDimRep::AddExtensions() {
  auto& elements = cache->GetElements();
  for (std::size_t i = 0; i < elements.size(); ++i) {
    QORIDimElementExtension_var extension = elements[i];
    int count = 0;
    std::unique_ptr<QORGraphicPrimitive*[]> made(
        extension ? extension->GetExtensionPrimitives(cache->GetGeometry(), int(i), count) : nullptr);
    for (int k = 0; k < count; ++k) extensions.push_back(made[std::size_t(k)]);
  }
}

// ---- changes

int QOR3DDimRep::OnModelChange(const QORNotification& notice) {
  auto* about = dynamic_cast<const QORModelEntityNotification*>(&notice);
  if (about && about->GetObject()->IsEqual(constraint)) Rebuild();
  return 1;
}

// Dimensions that are only in memory have nobody who would pass the notice on.
void QOR3DDimRep::Touch() {
  QORIModelEvents_var events = constraint;
  if (!events) return Rebuild();
  QORModify change(constraint->GetImpl(), QORModify::ClassId());
  events->Dispatch(change);
}

// ---- drags

static std::optional<QORMathVector> FindSight(const QORMathTransformation& place) {
  QORViewer* viewer = QORViewer::GetCurrentViewer();
  const QOR3DViewpoint* viewpoint = viewer ? viewer->GetMain3DViewpoint() : nullptr;
  if (!viewpoint) return std::nullopt;
  QORMathVector sight;
  viewpoint->GetSightDirection().GetValue(sight);
  return place.Inverse() * sight;
}

// Icons face the viewer wherever they are, all else moves in the plane that it is drawn in.
static QORMathVector FindDragNormal(QORCstDimCache& cache, const QORMathTransformation& place) {
  std::optional<QORMathVector> sight = cache.GetType()->HasIconicLook() ? FindSight(place) : std::nullopt;
  return sight ? *sight : cache.GetGeometry().axis;
}

// In a plane that is seen from the side, a few pixels lead far out. There a dimension goes at most three times as far
// as the mouse, also above the horizon, where the mouse points at the plane behind the viewer.
static QORMathPoint KeepNear(const QORMathPoint& from, const QORMathPoint& to, const QORMathDirection& normal,
                             const QORMathTransformation& place) {
  constexpr double most = 3;
  std::optional<QORMathVector> sight = FindSight(place);
  double slant = sight ? std::abs(normal * *sight) : 1;
  if (most * slant >= 1) return to;
  const QOR3DViewpoint& viewpoint = *QORViewer::GetCurrentViewer()->GetMain3DViewpoint();
  QORMathPoint eye;
  viewpoint.GetOrigin().GetValue(eye);
  bool isParallel = viewpoint.GetProjectionType() == QOR3DViewpoint::Parallel;
  QORMathVector ray = isParallel ? *sight : to - place.Inverse() * eye;
  if (ray.Norm() < QORSqrtEpsg) return from;
  slant = std::min(slant, std::abs(normal * QORMathDirection(ray)));
  double stretch = std::copysign(most * slant, ray * *sight);
  QORMathDirection away = ray - (ray * normal) * normal;
  return to - (1 - stretch) * ((to - from) * away) * away;
}

void QOR3DDimRep::PlaceManipulator(QOR3DManipulator& manipulator) {
  const QORDimMath& geometry = cache->GetGeometry();
  QORMathPoint at = line ? line->GetDragPoint(draggedPart, *cache, geometry.callout) : geometry.callout;
  manipulator.SetPosition(place * QORMathAxis(at, QORMathI, QORMathJ, QORMathK));
  manipulator.SetTranslationPlane(place * QORMathPlane(at, FindDragNormal(*cache, place)));
}

void QOR3DDimRep::BeginDrag(QOR3DManipulator& manipulator) {
  PlaceManipulator(manipulator);
  grabbed = place.Inverse() * manipulator.GetPosition().GetOrigin();
  hasMoved = false;
  qor::BeginDimensionDrag();
}

void QOR3DDimRep::OnManipulate(QOR3DManipulator& manipulator) {
  hasMoved = true;
  Drag(place.Inverse() * manipulator.GetPosition());
}

// Also by a command that places a new dimension, and tells that itself.
void QOR3DDimRep::Drag(const QORMathAxis& position) {
  QORError* error = qor::Guard([&] {
    QORCstDimOffsets offsets(cache->GetStyle());
    cache->GetType()->GetExactPosition(*cache);
    QORMathPoint from = grabbed.value_or(cache->GetGeometry().centre);
    QORMathPoint point = KeepNear(from, position.GetOrigin(), FindDragNormal(*cache, place), place);
    features::Journal::OfUpdate isToldAtEnd;
    cache->GetType()->ComputeCacheDrag(*cache, point, offsets, draggedPart);
    offsets.Save(cache->GetStyle());
    Touch();
  });
  if (!error) return;
  qor::ReportDimensionFailure("Dragging", *error, *cache);
  Flush(error);
}

// A click, on the dimension or on what it covers, leaves nothing to tell.
void QOR3DDimRep::EndDrag(const QORMathAxis&) {
  grabbed.reset();
  qor::EndDimensionDrag();
  if (!hasMoved) return;
  bool isWhole = !cache->GetType()->HasIconicLook() && !(draggedPart & QORDim_LineGP::TextPart);
  if (isWhole) return qor::LogDimensionPlace(constraint);
  if (auto* record = features::FeatureOf(constraint))  // no script moves a text alone, or an icon
    features::Journal::Get().Tell(*record, features::Journal::Changed);
}

// ---- drawing

// A dimension is as large as what it belongs to.
static float SizeOfFather(const QORIDimCst_var& constraint) {
  QORISpecObject_var feature = constraint;
  QORI3DGeoVisu_var display = feature ? feature->GetFather() : nullptr;
  auto* around = display ? dynamic_cast<QOR3DRep*>(display->GiveRep()) : nullptr;
  return around && !around->GetBoundingElement().IsInfinite() ? around->GetBoundingElement().GetRadius() : 0;
}

// Dimensions that a person looks at from the side, or from far away, would only be lines in the way.
bool QOR3DDimRep::IsSeen(const QORRender& render) const {
  constexpr float leastMillimetres = 5;
  if (!render.Get3DViewpoint()) return true;
  QORMathVector sight;
  render.GetViewHere().sight.GetValue(sight);
  double angle = std::abs(cache->GetGeometry().axis * QORMathDirection(sight));
  double fromSide = std::asin(std::min(angle, 1.)) * QORRadianToDegree;
  if (!cache->GetType()->HasIconicLook() && fromSide < QORVisuCstSettings::GetVisuCstSettings()->GetAngle())
    return false;
  float least = leastMillimetres * render.GetMMFromModelRatio(GetBoundingElement().GetCenter());
  return size >= least || SizeOfFather(constraint) >= least;
}

void QOR3DDimRep::Draw(QORRender& render, int path) {
  if (!line || !render.IsDrawable(std::as_const(*this).GetGraphicAttributeSet(), GetBoundingElement()) ||
      !IsSeen(render))
    return;
  QORError* error = qor::Guard([&] {
    QORGraphicAttributeSet look = std::as_const(*this).GetGraphicAttributeSet();
    int red, green, blue;
    if (cache->GetColor(red, green, blue))
      look.SetColorRGBA(red, green, blue);
    else
      look.SetColor(QORColormap::InactivePart);
    render.SetCurrentAttribute(look);
    line->Draw(render, path);
    render.SetCurrentAttribute(look);
    if (path || extensions.empty()) return;
    constexpr int dashed = 3;
    QORGraphicAttributeSet beyond;  // unlike the curve itself, also for the mouse
    beyond.SetLineType(dashed);
    beyond.SetPickMode(1);
    render.SetCurrentAttribute(beyond);
    for (QORGraphicPrimitive* primitive : extensions) primitive->Draw(render);
    render.SetCurrentAttribute(look);
  });
  if (!error) return;
  qor::ReportDimensionFailure("InternalDraw", *error, *cache);
  Flush(error);
}
