#include "PartDesk/dimensions/drawing/QORGPFactory.h"

#include "PartDesk/dimensions/drawing/QORD3DynamicIconGP.h"
#include "PartDesk/dimensions/drawing/dynamic_primitives.h"
#include "PartDesk/dimensions/providing/QORDimIconConstraint.h"
#include "PartPrefs/settings/QORVisuCstSettings.h"
#include "scene/QOR3DAnnotationTextGP.h"
#include "scene/QOR3DLineGP.h"
#include "scene/QOR3DMarkerGP.h"

static constexpr int AboveTheMiddle = 1;  // where a text stands to its point

QORGraphicPrimitive* QORGPFactory::Line(const QORMathPoint& from, const QORMathPoint& to) {
  return new QOR3DLineGP(QORMathPointf(from), QORMathPointf(to));
}

QORGraphicPrimitive* QORGPFactory::Marker(const QORMathPoint& at, int symbol) {
  return new QOR3DMarkerGP(QORMathPointf(at), symbol);
}

QORGraphicPrimitive* QORGPFactory::ConcentricMarker(const QORMathPoint& at) { return Marker(at, QOR3DMarkerGP::Rings); }

QORGraphicPrimitive* QORGPFactory::Annotation(const QORMathPoint& at, const QORUnicodeString& text) {
  return new QOR3DAnnotationTextGP(QORMathPointf(at), text, AboveTheMiddle, 0, 1);
}

QORGraphicPrimitive* QORGPFactory::UnborderdedAnnotation(const QORMathPoint& at, const QORUnicodeString& text) {
  return new QOR3DAnnotationTextGP(QORMathPointf(at), text, AboveTheMiddle);
}

QORGraphicPrimitive* QORGPFactory::PerpendicularCorner(const QORMathDirection& a, const QORMathDirection& b,
                                                       const QORMathPoint& at) {
  return new DimCornerGP(QORMathDirectionf(a), QORMathDirectionf(b), QORMathPointf(at));
}

QORGraphicPrimitive* QORGPFactory::Tangency(const QORMathPoint& at, const QORMathDirection& direction) {
  return Parallel(at, at, direction);
}

QORGraphicPrimitive* QORGPFactory::Parallel(const QORMathPoint& from, const QORMathPoint& to,
                                            const QORMathDirection& direction) {
  auto* settings = QORVisuCstSettings::GetVisuCstSettings();
  return new DimTicksGP(QORMathPointf(from), QORMathPointf(to), QORMathDirectionf(direction),
                        float(settings->GetDemilongtang()), float(settings->GetDemihauttang()));
}

// --- Icons ---

QORD3DynamicIconGP* QORGPFactory::Icon(const QORMathPoint& at, const QORString& name,
                                       const QORGPIconAttributes& attributes, int dx, int dy) {
  auto* icon = new QORD3DynamicIconGP(QORMathPointf(at), attributes.Get(name), dx, dy);
  PostFiltering(*icon, name, attributes);
  return icon;
}

QORD3DynamicIconGP* QORGPFactory::Icon(const QORMathPoint& at, const QORString& name, int dx, int dy) {
  return Icon(at, name, QORGPIconAttributes(), dx, dy);
}

QORD3DynamicIconGP* QORGPFactory::Icon(QORDimIconConstraint* entry, const QORString& name,
                                       const QORGPIconAttributes& attributes) {
  if (!entry) return Icon(QORMathO, name, attributes, 0, 0);
  auto* icon = new QORD3DynamicIconGP(entry, attributes.Get(name));
  PostFiltering(*icon, name, attributes);
  return icon;
}

void QORGPFactory::PostFiltering(QORD3DynamicIconGP& icon, const QORString& name,
                                 const QORGPIconAttributes& attributes) {
  if (!(attributes.GetFlags() & QORGPIconAttributes::Highlighted)) return;
  QORGPIconAttributes highlighted = attributes;
  highlighted.SetColor(255, 115, 0);
  icon.SetAlternateImage(highlighted.Get(name));
}
