#include "scene/manipulators/QOR2DManipulatorAgent.h"

#include "features/QORISpecObject.h"
#include "scene/QOR2DCustomRep.h"
#include "scene/QOR2DIndication.h"
#include "scene/QOR3DMarkerGP.h"
#include "scene/QORIEditMove2D.h"
#include "scene/manipulators/QOR2DVisuHandle.h"

QOR_REGISTER(QOR2DVisuHandle, Implementation, "Visualization")
QOR_REGISTER(QOR2DManipulatorAgent, Implementation, "Visualization")

// Who shows the object makes its representation anew with each step: the handle goes by the object.
QOR2DVisuHandle::QOR2DVisuHandle(QORCommand* father, const QORString& name, int, int, QORRep* taken, int, QORCommand*)
    : QORManipulator(father, name) {
  if (!taken) square = qor::Take<QOR2DRep>(new QOR2DCustomRep);
  AttachTo(taken ? taken->GetModelIdentificator().GetObject() : static_cast<QORBaseUnknown*>(square));
}

QOR2DVisuHandle::~QOR2DVisuHandle() { ShowIn(nullptr); }

void QOR2DVisuHandle::SetPosition(const QORMathAxis2D& given) {
  position = given;
  auto* drawn = static_cast<QOR2DCustomRep*>(square.Get());
  if (!drawn) return;
  QORMathPoint2Df at(position.GetOrigin());
  drawn->RemoveAllGP();
  drawn->AddGP(qor::Take<QORGraphicPrimitive>(new QOR3DMarkerGP(QORMathPointf(at.x, at.y, 0), QOR3DMarkerGP::Square)));
}

void QOR2DVisuHandle::ShowIn(QOR2DViewpoint* given) {
  if (viewpoint && square) viewpoint->RemoveRep(square);
  viewpoint = given;
  if (viewpoint && square) viewpoint->AddRep(square);
}

// ---- the agent

QOR2DManipulatorAgent::QOR2DManipulatorAgent(QORBaseUnknown* given)
    : QORCommand(nullptr, "QOR2DManipulatorAgent"), moved(given) {}

void QOR2DManipulatorAgent::Set1DAxis(const QORMathPoint2D& origin, const QORMathDirection2D& direction) {
  double x, y;
  direction.GetCoord(x, y);
  axis = QORMathAxis2D(origin, {x, y}, {-y, x});
}

void QOR2DManipulatorAgent::Set2DBounds(const QORMathPoint2D& maximum, const QORMathPoint2D& minimum) {
  corners[0] = maximum;
  corners[1] = minimum;
}

void QOR2DManipulatorAgent::Add1DScaleHandle(QOR2DVisuHandle* handle) {
  bool isFirst = std::ranges::none_of(grips, [](auto& grip) { return grip.kind == ScaleFromMaximum; });
  Add(handle, isFirst ? ScaleFromMaximum : ScaleFromMinimum);
}

void QOR2DManipulatorAgent::Add(QOR2DVisuHandle* handle, int kind) {
  grips.push_back({handle, kind});
  auto* which = reinterpret_cast<void*>(long(kind));
  AddAnalyseNotificationCB(handle, QORManipulator::GetQORBeginManipulate(), &QOR2DManipulatorAgent::Begin, which);
  AddAnalyseNotificationCB(handle, QORManipulator::GetQORManipulate(), &QOR2DManipulatorAgent::Move, which);
  AddAnalyseNotificationCB(handle, QORManipulator::GetQOREndManipulate(), &QOR2DManipulatorAgent::End, which);
}

void QOR2DManipulatorAgent::UpdateManipulators() {
  for (auto& [handle, kind] : grips) {
    QORMathPoint2D at = kind == Translation ? axis.GetOrigin() : corners[kind];
    handle->SetPosition(QORMathAxis2D(motion * at, {1, 0}, {0, 1}));
  }
}

void QOR2DManipulatorAgent::ShowIn(QOR2DViewpoint* plane) {
  for (auto& grip : grips) grip.handle->ShowIn(plane);
}

// ---- drags

static QORMathPoint2D PlaceOf(QORCommand* handle, QORNotification* notification) {
  QORBaseUnknown_var told = qor::Take(handle->SendCommandSpecificObject(QOR2DIndication::ClassName(), notification));
  const QORMathPoint2Df& at = static_cast<QOR2DIndication*>(told.Get())->GetPosition();
  return {at.x, at.y};
}

void QOR2DManipulatorAgent::Begin(QORCommand* handle, QORNotification* notification, void*) {
  start = PlaceOf(handle, notification);
}

QORMathTransformation2D QOR2DManipulatorAgent::MotionTo(const QORMathPoint2D& place, int kind) const {
  if (kind == Translation) return QORMathTransformation2D(place - start);
  const QORMathPoint2D &held = corners[kind], &fixed = corners[1 - kind];
  QORMathVector2D along = 1 * axis.GetFirstDirection();
  double before = (held - fixed) * along, ratio = before ? 1 + (place - start) * along / before : 1;
  // All in one point could never be stretched again.
  return std::abs(ratio) < 1e-3 ? motion : QORMathTransformation2D(ratio, fixed, QORMathTransfoScaling);
}

void QOR2DManipulatorAgent::Move(QORCommand* handle, QORNotification* notification, void* grip) {
  QORIEditMove2D_var mover = moved;
  if (!mover) return;
  motion = MotionTo(PlaceOf(handle, notification), int(reinterpret_cast<long>(grip)));
  std::exchange(moving, true) ? mover->Move(motion) : mover->BeginMove(motion);
  UpdateManipulators();
}

// A click has moved nothing.
void QOR2DManipulatorAgent::End(QORCommand*, QORNotification*, void*) {
  if (!std::exchange(moving, false)) return;
  axis.SetOrigin(motion * axis.GetOrigin());
  for (QORMathPoint2D& corner : corners) corner = motion * corner;
  QORMathTransformation2D whole = std::exchange(motion, {});
  if (QORIEditMove2D_var mover = moved) mover->EndMove(whole);
}
