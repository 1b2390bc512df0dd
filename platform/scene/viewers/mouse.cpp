// The mouse in a viewer. Manipulators take it first, then the indicator of the place, then the running command.
#include "commands/scenarios/mouse.h"

#include "commands/clipboard/QORCCPDropSource.h"
#include "commands/clipboard/QORCCPDropTarget.h"
#include "commands/frame/QORFrmEditor.h"
#include "commands/history/turn.h"
#include "scene/Picked.h"
#include "scene/QOR2DIndicator.h"
#include "scene/QOR2DViewpoint.h"
#include "scene/QOR3DViewpoint.h"
#include "scene/viewers/Mouse.h"

static qor::Pointed AsPointed(const qor::Picked& picked, int modifier = 0) {
  qor::Pointed at;
  at.path = picked.path;
  at.modifier = modifier;
  at.placed = true;
  (picked.path ? picked.point : picked.eye).GetCoord(at.point);
  picked.sight.GetCoord(at.sight);
  return at;
}

// An indicator in front takes everything, one behind only empty space.
QORManipulator* QORViewer::FindTaker(qor::Picked& picked) {
  QOR2DIndicator *front = indicators[Foreground], *back = indicators[Background];
  QORManipulator* own = front ? nullptr : QORManipulator::Find(picked);
  QOR2DIndicator* indicator = front ? front : own || picked.reps ? nullptr : back;
  if (!indicator) return own;
  if (indicator->GetViewpoint()) picked = qor::Meet(*this, picked.x, picked.y, indicator->GetViewpoint(), nullptr);
  return indicator;
}

template <class N>
void QORViewer::TellAbout(const qor::Picked& picked, QORManipulator* taker, void (*otherwise)(const qor::Pointed&),
                          int modifier) {
  if (taker)
    qor::Turn::Get().Input([&] { taker->Tell<N>(picked); });
  else if (picked.father)  // who showed the object wants to hear of it
    qor::Turn::Get().Input([&] { SendNotification(picked.father, new N(picked.path, -1)); });
  else
    otherwise(AsPointed(picked, modifier));
}

void QORViewer::MovePointer(float x, float y) {
  qor::Picked picked = Pick(x, y);
  if (mouse->pressed) {
    mouse->moved |= std::abs(x - mouse->start.x) + std::abs(y - mouse->start.y) > 2;
    if (QORManipulator* held = mouse->held; held && mouse->moved) {
      if (auto* indicator = dynamic_cast<QOR2DIndicator*>(held); indicator && indicator->GetViewpoint())
        picked = qor::Meet(*this, x, y, indicator->GetViewpoint(), nullptr);
      qor::Turn::Get().Input([&] { held->MoveTo(picked); });
    }
    return;
  }
  QORManipulator* taker = FindTaker(picked);
  const QORPathElement_var &now = picked.path, &former = mouse->over.path;
  bool same = taker == mouse->taker.Get() && (now && former ? now == former : !now && !former);
  if (!same && preselecting) {
    if (QORManipulator* left = mouse->taker)
      qor::Turn::Get().Input([&] { left->Leave(mouse->over); });
    else if (former)
      qor::LeaveObject(AsPointed(mouse->over));
    if (taker)
      qor::Turn::Get().Input([&] { taker->Enter(picked); });
    else if (now)
      qor::EnterObject(AsPointed(picked));
  }
  mouse->taker = taker;
  mouse->over = picked;
  TellAbout<QORMove>(picked, taker, qor::MoveMouse);
}

void QORViewer::PressButton(float x, float y) {
  mouse->start = Pick(x, y);
  mouse->pressed = true;
  mouse->moved = false;
  QORManipulator* taker = FindTaker(mouse->start);
  mouse->held = taker;
  if (taker) qor::Turn::Get().Input([&] { taker->Begin(mouse->start); });
}

// Without a move in between it is a click.
void QORViewer::ReleaseButton(float x, float y, int modifier) {
  if (!std::exchange(mouse->pressed, false)) return;
  qor::Picked picked = mouse->moved ? Pick(x, y) : mouse->start;
  QORManipulator* held = mouse->held;
  if (held && mouse->moved)
    if (auto* indicator = dynamic_cast<QOR2DIndicator*>(held); indicator && indicator->GetViewpoint())
      picked = qor::Meet(*this, x, y, indicator->GetViewpoint(), nullptr);
  if (!mouse->moved) TellAbout<QORActivate>(picked, held, qor::Click, modifier);
  if (QORManipulator* still = mouse->held) qor::Turn::Get().Input([&] { still->End(picked); });
  mouse->held = nullptr;
}

void QORViewer::DoubleClick(float x, float y) {
  qor::Picked picked = Pick(x, y);
  TellAbout<QOREdition>(picked, FindTaker(picked), qor::DoubleClick);
}

void QORViewer::OpenMenu(float x, float y) {
  qor::Picked picked = Pick(x, y);
  TellAbout<QORContext>(picked, FindTaker(picked), [](const qor::Pointed& at) { qor::OpenContextualMenu(at); });
}

// ---- drag and drop

// The drop target of the editor decides, unless a manipulator takes what is dragged.
unsigned QORViewer::AskDropTarget(const qor::Picked& picked, DragStep overObject, unsigned keys, unsigned allowed) {
  QORFrmEditor* editor = QORFrmEditor::GetCurrentEditor();
  QORCCPDropTarget* target = editor ? editor->GetDropTarget() : nullptr;
  unsigned effect = QORDropNone;
  if (target) qor::Turn::Get().Input([&] { (target->*overObject)(this, keys, picked.path, allowed, effect); });
  return effect;
}

unsigned QORViewer::DragOver(float x, float y, unsigned keys, unsigned allowed) {
  qor::Picked picked = Pick(x, y);
  QORManipulator *taker = FindTaker(picked), *former = mouse->dropTaker;
  if (taker != former) DragLeave();
  mouse->dropTaker = taker;
  if (!taker) return AskDropTarget(picked, &QORCCPDropTarget::DragOverRep, keys, allowed);
  qor::Turn::Get().Input([&] {
    if (taker != former) taker->Tell<QORBeginPreDrop>(picked);
    taker->Tell<QORPreDrop>(picked);
  });
  return allowed;
}

void QORViewer::DragLeave() {
  if (QORManipulator* left = mouse->dropTaker) qor::Turn::Get().Input([&] { left->Tell<QOREndPreDrop>(mouse->over); });
  mouse->dropTaker = nullptr;
}

unsigned QORViewer::Drop(float x, float y, unsigned keys, unsigned allowed) {
  qor::Picked picked = Pick(x, y);
  QORManipulator* taker = FindTaker(picked);
  mouse->dropTaker = nullptr;
  if (!taker) return AskDropTarget(picked, &QORCCPDropTarget::DropOverRep, keys, allowed);
  qor::Turn::Get().Input([&] { taker->Tell<QORDrop>(picked); });
  return allowed;
}

// ---- the view

void QORViewer::TurnView(float right, float up) {
  auto* space = dynamic_cast<QOR3DViewpoint*>(main);
  if (!space) return;
  QORMathVectorf about = -right * space->GetVerticalDirection() + up * space->GetHorizontalDirection();
  space->Multiply(QOR4x4Matrix(about, space->GetTarget()));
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

void QORViewer::ZoomView(float factor) {
  if (!(factor > 0)) return;
  if (auto* plane = dynamic_cast<QOR2DViewpoint*>(main)) return plane->SetScale(plane->GetScale() * factor);
  auto* space = dynamic_cast<QOR3DViewpoint*>(main);
  if (!space) return;
  if (space->GetProjectionType() == QOR3DViewpoint::Parallel) return space->SetZoom(space->GetZoom() * factor);
  space->SetOrigin(space->GetTarget() + (space->GetOrigin() - space->GetTarget()) / factor);
}
