// The mouse in a viewer. Manipulators take it first, then the indicator of the place, then the running command.
#include "commands/selection/mouse.h"
#include "features/QORISpecObject.h"

#include "commands/clipboard/QORCCPDropTarget.h"
#include "commands/dialogs/engine.h"
#include "commands/history/turn.h"
#include "products/QORIProduct.h"
#include "scene/Picked.h"
#include "scene/QOR2DIndicator.h"
#include "scene/QOR2DViewpoint.h"
#include "scene/QOR3DViewpoint.h"
#include "scene/viewers/Mouse.h"
#include "system/catalogs.h"

static qor::Pointed AsPointed(const qor::Picked& picked) {
  qor::Pointed at;
  at.path = picked.path;
  at.modifier = picked.modifier;
  at.placed = true;
  (picked.path ? picked.point : picked.eye).GetCoord(at.point);
  picked.sight.GetCoord(at.sight);
  return at;
}

// What a command refuses, as when it has that already, leaves the place to a line below that it takes, and a plane to
// what its border crosses.
qor::Picked QORViewer::Pick(float x, float y, int modifier) {
  auto isOfUse = [](const qor::Picked& one) {
    return !one.path || !(one.isBorder ? qor::StateEngine::IsUnsuited : qor::StateEngine::IsOfNoUse)(one.path);
  };
  qor::Picked picked = Pick(x, y, isOfUse);
  if (picked.path && qor::StateEngine::IsUnsuited(picked.path))
    if (qor::Picked below = PickBelow(picked); below.path && !qor::StateEngine::IsUnsuited(below.path)) picked = below;
  picked.modifier = modifier;
  mouse->x = x;
  mouse->y = y;
  mouse->isHere = true;
  return picked;
}

// In the plane of a manipulator nothing but the place counts.
static void MoveIntoPlane(QORViewer& viewer, qor::Picked& picked, QORManipulator* taker) {
  QOR2DViewpoint* plane = taker ? taker->GetViewpoint() : nullptr;
  if (!plane) return;
  int modifier = picked.modifier;
  picked = qor::Meet(viewer, picked.x, picked.y, plane, nullptr);
  picked.modifier = modifier;
}

// An indicator in front takes everything, one behind only empty space.
qor::Weak<QORManipulator> QORViewer::FindTaker(qor::Picked& picked) {
  QOR2DIndicator *front = indicators[Foreground], *back = indicators[Background];
  QORManipulator* own = front ? nullptr : QORManipulator::Find(picked);
  QOR2DIndicator* indicator = front ? front : own || picked.reps ? nullptr : back;
  if (!indicator) return own;
  if (indicator->OnlyNamesSpace()) {
    picked.path = qor::Take(indicator->SendCommandSpecificObject(QORPathElement::ClassName(), nullptr));
    return {};
  }
  MoveIntoPlane(*this, picked, indicator);
  return {indicator};
}

// Who hears of clicks and menus.
static qor::Weak<QORManipulator> ForClicks(const qor::Weak<QORManipulator>& taker) {
  return taker && taker->TakesOnlyDrags() ? nullptr : taker;
}

template <class N>
void QORViewer::TellAbout(const qor::Picked& picked, const qor::Weak<QORManipulator>& taker,
                          void (*otherwise)(const qor::Pointed&)) {
  if (taker) {
    qor::Turn::Get().Input([&] { taker->Tell<N>(picked); });
  } else if (picked.father) {  // who showed the object wants to hear of it
    auto* notification = new N(picked.path, -1);
    notification->SetModifier(picked.modifier);
    qor::Turn::Get().Input([&] { SendNotification(picked.father, notification); });
  } else {
    otherwise(AsPointed(picked));
  }
}

// ---- over objects

void QORViewer::ChangeOver(const qor::Weak<QORManipulator>& taker, const qor::Picked& picked) {
  QORPathElement_var now = picked.path, former = mouse->over.path;
  bool isForOthers = mouse->wasTaken && !mouse->taker;  // whose command ended with the drag
  bool same = !isForOthers && taker.Get() == mouse->taker.Get() && (now && former ? now == former : !now && !former);
  if (!same && preselecting) {
    qor::Weak<QORManipulator> left = mouse->taker;
    bool leaves = former && !ForClicks(left), enters = now && !ForClicks(taker);
    if (left) qor::Turn::Get().Input([&] { left->Leave(mouse->over); });
    if (leaves) qor::LeaveObject(AsPointed(mouse->over), this);
    if (taker) qor::Turn::Get().Input([&] { taker->Enter(picked); });
    if (enters) qor::EnterObject(AsPointed(picked));
  }
  mouse->taker = taker;
  mouse->wasTaken = taker;
  mouse->over = picked;
}

void QORViewer::LeavePointer() {
  mouse->isHere = false;
  if (!mouse->pressed) ChangeOver({}, {});
}

QORMathPoint2Df QORViewer::GetMousePosition() const { return {mouse->x, mouse->y}; }

void QORViewer::MovePointer(float x, float y, int modifier) {
  qor::Picked picked = Pick(x, y, modifier);
  if (mouse->pressed) return Drag(picked);
  qor::Weak<QORManipulator> taker = FindTaker(picked);
  ChangeOver(taker, picked);
  TellAbout<QORMove>(picked, taker, qor::MoveMouse);
}

// ---- from press to release

void QORViewer::PressButton(float x, float y, int modifier) {
  qor::HoldMouse([self = qor::Weak<QORViewer>(this)](qor::LetGo how) {
    if (self) self->LetGo(how);
  });
  mouse->start = Pick(x, y, modifier);
  mouse->pressed = true;
  mouse->moved = false;
  mouse->trapping = false;
  mouse->held = FindTaker(mouse->start);
  qor::Picked held = mouse->start;
  if (!mouse->held && !indicators[Foreground]) TakeWhatIsSeen(held);
  if (!mouse->held) return;
  mouse->wasTaken = true;
  qor::Turn::Get().BeginGesture();
  qor::Turn::Get().Input([&] { mouse->held->Begin(held); });
}

// What leaves clicks to others, such as a dimension, can be dragged from where a click means what it covers.
void QORViewer::TakeWhatIsSeen(qor::Picked& held) {
  qor::Picked seen = Pick(held.x, held.y);
  QORManipulator* own = QORManipulator::Find(seen);
  if (!own || !own->TakesOnlyDrags()) return;
  seen.modifier = held.modifier;
  held = seen;
  mouse->held = own;
  qor::Turn::Get().Input([&] { own->Enter(seen); });  // the mouse came over something else
}

// The first step decides what is dragged: what took the mouse, the object under it, or a trap, which Shift draws also
// over objects. Manipulators are small and taken on purpose, so they follow at once.
void QORViewer::Drag(const qor::Picked& picked) {
  float way = std::abs(picked.x - mouse->start.x) + std::abs(picked.y - mouse->start.y);
  bool first = !mouse->moved && way >= (mouse->held ? 3.f : float(qor::GetDragDistance()));
  mouse->moved |= first;
  if (!mouse->moved) return;
  if (mouse->held) {
    qor::Picked at = picked;
    MoveIntoPlane(*this, at, mouse->held);
    qor::Turn::Get().Input([&] { mouse->held->MoveTo(at); });
    return;
  }
  bool onObject = mouse->start.reps && mouse->start.modifier != QORInteractiveNotification::Add;
  if (first) mouse->trapping = !mouse->start.father && !(onObject && qor::StartDrag(this, AsPointed(mouse->start)));
  if (mouse->trapping) TouchOverlays();
}

std::array<float, 4> QORViewer::GetTrap() const {
  if (!mouse->trapping) return {};
  const qor::Picked& start = mouse->start;
  return {std::min(start.x, mouse->x), std::min(start.y, mouse->y), std::max(start.x, mouse->x),
          std::max(start.y, mouse->y)};
}

// Without a move in between it is a click.
void QORViewer::ReleaseButton(float x, float y, int modifier) {
  if (!std::exchange(mouse->pressed, false)) return;
  qor::FreeMouse();
  qor::Picked picked = mouse->moved ? Pick(x, y, modifier) : mouse->start;
  picked.modifier = modifier;
  if (mouse->trapping) {
    auto paths = PickWithin(GetTrap());
    mouse->trapping = false;
    TouchOverlays();
    return qor::Trap(paths, modifier);
  }
  qor::Weak<QORManipulator> held = std::exchange(mouse->held, {});
  if (mouse->moved) MoveIntoPlane(*this, picked, held);
  if (!mouse->moved) TellAbout<QORActivate>(picked, ForClicks(held), qor::Click);
  if (held) qor::Turn::Get().Input([&] { held->End(picked); });
  qor::Turn::Get().EndGesture();
}

// What the manipulator itself remembers goes back with the mouse, the model by its journal.
void QORViewer::LetGo(qor::LetGo how) {
  mouse->pressed = false;
  if (std::exchange(mouse->trapping, false)) TouchOverlays();
  qor::Weak<QORManipulator> held = std::exchange(mouse->held, {});
  bool back = how == qor::LetGo::PutBack;
  qor::Picked end = back ? mouse->start : Pick(mouse->x, mouse->y, mouse->start.modifier);
  MoveIntoPlane(*this, end, held);
  if (held) qor::Turn::Get().Input([&] { back ? held->GiveUp(end) : held->End(end); });
  back ? qor::Turn::Get().UndoGesture() : qor::Turn::Get().EndGesture();
}

void QORViewer::DoubleClick(float x, float y, int modifier) {
  qor::Picked picked = Pick(x, y, modifier);
  TellAbout<QOREdition>(picked, ForClicks(FindTaker(picked)), qor::DoubleClick);
}

// Also what the running command cannot use has a menu.
void QORViewer::OpenMenu(float x, float y, int modifier) {
  qor::Picked picked = Pick(x, y);
  picked.modifier = modifier;
  mouse->x = x;
  mouse->y = y;
  qor::Weak<QORManipulator> taker = ForClicks(FindTaker(picked));
  if (!taker && !picked.father) return (void)qor::OpenContextualMenu(AsPointed(picked));
  qor::OpenContextualMenuOf([this, self = qor::Weak<QORCommand>(this), taker, picked](auto* notification) {
    notification->SetPath(picked.path);
    notification->SetModifier(picked.modifier);
    if (taker)
      taker->Tell(notification, picked);
    else if (picked.father && self)
      SendNotification(picked.father, notification);
  });
}

// ---- drag and drop

// What lies there decides, or what it hides: over an edge that is the face beside it. When that is what is dragged,
// nothing happens. Whole components go to another place only in the tree.
unsigned QORViewer::AskDropTarget(float x, float y, bool drops, unsigned allowed, unsigned keys) {
  if (qor::IsDragging(QORIProduct::ClassId())) {
    const char* advice = qor::IsDraggedFromElsewhere(this) ? "ComponentFromElsewhere" : "Component";
    if (drops) qor::TellUser(QORMsgCatalog::BuildMessage("QOREditTranslateHeader", advice));
    return QORDropNone;
  }
  unsigned effect = QORDropNone;
  auto ask = [&](const qor::Picked& picked, qor::DragStep step) {
    return effect = qor::AskDropTarget(this, picked.path, step, allowed, keys);
  };
  qor::Picked itself;
  qor::Picked picked = Pick(x, y, [&](const qor::Picked& one) {
    if (one.path && qor::FallsOnItself(*one.path.Get(), keys)) itself = one;
    return ask(one, qor::DragStep::Over) != QORDropNone;
  });
  if (itself.path && effect == QORDropNone) picked = itself;
  if (drops || !picked.path) ask(picked, drops ? qor::DragStep::Drop : qor::DragStep::Over);
  return effect;
}

// The drop target of the editor decides, unless a manipulator takes what is dragged.
unsigned QORViewer::DragOver(float x, float y, unsigned keys, unsigned allowed) {
  qor::Picked picked = Pick(x, y, 0);
  qor::Weak<QORManipulator> taker = FindTaker(picked), former = mouse->dropTaker;
  bool comes = taker.Get() != former.Get();
  if (former && comes) DragLeave();
  mouse->dropTaker = taker;
  mouse->allowed = allowed;
  if (!taker) return AskDropTarget(x, y, false, allowed, keys);
  qor::Turn::Get().Input([&] {
    if (comes) taker->Tell<QORBeginPreDrop>(picked);
    taker->Tell<QORPreDrop>(picked);
  });
  return allowed;
}

void QORViewer::DragLeave() {
  if (qor::Weak<QORManipulator> left = mouse->dropTaker)
    qor::Turn::Get().Input([&] { left->Tell<QOREndPreDrop>(mouse->over); });
  mouse->dropTaker = nullptr;
  mouse->allowed = QORDropNone;
  qor::AskDropTarget(this, nullptr, qor::DragStep::Leave, QORDropNone);
}

unsigned QORViewer::Drop(float x, float y, unsigned keys, unsigned allowed) {
  qor::Picked picked = Pick(x, y, 0);
  qor::Weak<QORManipulator> taker = FindTaker(picked);
  mouse->dropTaker = nullptr;
  mouse->allowed = QORDropNone;
  if (!taker) return AskDropTarget(x, y, true, allowed, keys);
  qor::Turn::Get().Input([&] { taker->Tell<QORDrop>(picked); });
  return allowed;
}

// ---- the view

// About the horizontal of the screen and the vertical of the model, so that what stands upright stays so. Seen upside
// down, the front goes to the right with the mouse, too.
void QORViewer::TurnView(float right, float up) {
  auto* space = dynamic_cast<QOR3DViewpoint*>(main);
  if (!space) return;
  const bool isUpsideDown = space->GetVerticalDirection().z < -1e-3f;
  const QORMathPointf target = space->GetTarget();
  space->Multiply(QOR4x4Matrix((isUpsideDown ? right : -right) * QORMathVectorKf, target) *
                  QOR4x4Matrix(up * space->GetHorizontalDirection(), target));
}

void QORViewer::ShiftView(float right, float up) {
  if (!main) return;
  qor::View view = main->GetView(width, height);
  if (auto* space = dynamic_cast<QOR3DViewpoint*>(main)) {
    float pixel = view.GetPixelSize(space->GetTarget());
    space->Multiply(QOR4x4Matrix(-pixel * right * view.right - pixel * up * view.up));
  } else if (auto* plane = dynamic_cast<QOR2DViewpoint*>(main)) {
    plane->SetCenter({plane->GetCenter().x - right / view.scale, plane->GetCenter().y - up / view.scale});
  }
}

// The place stays where it is in the picture. People turn about what lies in the middle then, as far away as that.
static void ComeNearer(QOR3DViewpoint& space, const QORMathPointf& place, float factor) {
  constexpr float nearest = 1;  // what is much nearer is cut off
  const bool isParallel = space.GetProjectionType() == QOR3DViewpoint::Parallel;
  const QORMathVectorf sight = space.GetSightDirection();
  QORMathVectorf way = place - space.GetOrigin();
  if (!isParallel && factor > 1) factor = std::clamp(way * sight / nearest, 1.f, factor);
  if (isParallel) way = way - way * sight * sight;
  space.BeginModification();
  if (isParallel) space.SetZoom(space.GetZoom() * factor);
  space.SetOrigin(space.GetOrigin() + (1 - 1 / factor) * way);
  space.SetTarget(space.GetOrigin() + (place - space.GetOrigin()) * sight * sight);
  space.EndModification();
}

// To what lies under the mouse, or to the middle. The mouse may point to something else then: what is dragged goes
// along, and what is highlighted is what a click takes.
void QORViewer::ZoomView(float factor) {
  if (!(factor > 0)) return;
  if (auto* plane = dynamic_cast<QOR2DViewpoint*>(main)) plane->SetScale(plane->GetScale() * factor);
  if (auto* space = dynamic_cast<QOR3DViewpoint*>(main)) {
    const qor::Picked picked = Pick(mouse->x, mouse->y);
    const bool isOnObject = picked.path && picked.viewpoint == main;
    ComeNearer(*space, isOnObject ? QORMathPointf(picked.point) : space->GetTarget(), factor);
  }
  if (mouse->allowed && qor::IsDragging())
    DragOver(mouse->x, mouse->y, 0, mouse->allowed);
  else if (mouse->isHere && !mouse->pressed)
    MovePointer(mouse->x, mouse->y);
}
