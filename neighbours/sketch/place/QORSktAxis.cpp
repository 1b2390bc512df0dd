// The axis system of a sketch: a plane in space and the place of the sketch in it. Its result is the plane on which the
// sketch is drawn.
#include <optional>

#include "NumKit/QORMathAxis.h"
#include "NumKit/QORMathPlane.h"
#include "NumKit/QORMathTransformation.h"
#include "PartFacets/interfaces/QORIPrtContainer.h"
#include "PartFacets/interfaces/QORISlidingSketch.h"
#include "PartKernel/elements/QORMfGeometricalElement.h"
#include "PartKernel/interfaces/QORIAncestry.h"
#include "PartKernel/shapes/result_solid.h"
#include "features/QORIAlias.h"
#include "features/QORIDescendants.h"
#include "geometry/QORGeoFactory.h"
#include "geometry/QORPlane.h"
#include "knowledge/outside/QORI2DAxis.h"
#include "neighbours/build_step.h"
#include "neighbours/sketch/place/follow_wall.h"
#include "neighbours/sketch/place/position.h"
#include "system/errors.h"

class QORSktAxis : public qor::Answers<QORMfGeometricalElement, QORI2DAxis, QORISlidingSketch, QORIAncestry> {
  QOR_CLASS(QORSktAxis, QORMfGeometricalElement)

  QORBaseUnknown_var GetOrigin() override { return Child("2DAxis_Origin"); }

  QORBaseUnknown_var GetHDirection() override { return Child("2DAxis_HDirection"); }

  QORBaseUnknown_var GetVDirection() override { return Child("2DAxis_VDirection"); }

  int Build() override;
  void Move(const QORMathTransformation& motion) override;  // relative to what it stands on

  void BeginSliding() override;

  void EndSliding() override { slides = false; }

  // It moves by itself. That it answers at all tells those who move its support that something hangs on that.
  QORListValQORBaseUnknown_var GetAncestry() const override { return {}; }

 private:
  QORBaseUnknown_var Child(const char* type) const;
  void Slide();

  // While it slides: where the support was when the axis was last placed, unless it is still to be built.
  bool slides = false;
  std::optional<QORMathTransformation> supportFrame;
};
QOR_REGISTER(QORSktAxis, DataExtension, "SketcherInterfaces", "SketchSupport")
QOR_ANSWERS(QORSktAxis, QORISpecObject)
QOR_ANSWERS(QORSktAxis, QORI2DAxis)
QOR_ANSWERS(QORSktAxis, QORISlidingSketch)
QOR_ANSWERS(QORSktAxis, QORIAncestry)

QORBaseUnknown_var QORSktAxis::Child(const char* type) const {
  for (const QORISpecObject_var& child : ListComponents())
    if (child->GetType() == type) return child;
  return nullptr;
}

void QORSktAxis::BeginSliding() {
  slides = true;
  supportFrame.reset();
  Flush(qor::Guard([this] { supportFrame = neighbours::SupportFrame(GetImpl()); }));
}

void QORSktAxis::Slide() {
  if (!slides) return;
  if (supportFrame) neighbours::StayBehind(GetImpl(), *supportFrame);
  supportFrame = neighbours::SupportFrame(GetImpl());
}

void QORSktAxis::Move(const QORMathTransformation& motion) {
  Slide();
  neighbours::MoveAxis(GetImpl(), motion);
}

int QORSktAxis::Build() {
  QORIUpdateError_var sketch = neighbours::SketchAround(GetImpl());  // people know it, not its axis system
  sketch->UnsetUpdateError();
  neighbours::BuildStep(sketch, "The sketch lies on no plane.", [this] {
    neighbours::TakeAwaitedPlace(GetImpl());
    Slide();
    neighbours::FollowWall(GetImpl());
    QORMathPlane plane = neighbours::PlaneOfAxis(GetImpl());
    ClearResult(GetImpl());
    QORGeoFactory_var factory = QORIPrtContainer_var(GetFeatContainer())->GetGeometryContainer();
    QORListValQORBaseUnknown_var results{factory->createPlane(plane)};
    CreateScopeAndNodes(&results);
  });
  return 0;
}
