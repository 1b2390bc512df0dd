#include "scene/manipulators/compass.h"

#include <numbers>

#include "commands/frame/QORFrmEditor.h"
#include "features/QORISpecObject.h"
#include "features/records/Session.h"
#include "products/QORIMovable.h"
#include "products/QORIUIComponent.h"
#include "products/QORPrdDragNotification.h"
#include "scene/QOR3DMarkerGP.h"
#include "scene/QOR3DViewpoint.h"
#include "scene/QORIAsmSelectMove3D.h"
#include "scene/QORISelectMoveSelector.h"
#include "scene/render/QORRender.h"
#include "scene/viewers/QORViewer.h"
#include "system/at_load.h"

QOR_REGISTER(QORGliderPreactivate, Implementation, "Visualization")
QOR_REGISTER(QORGliderEndPreactivate, Implementation, "Visualization")
QOR_REGISTER(QORCompassGlider, Implementation, "Visualization")
// The editor has it as an extension, so it goes with the editor.
QOR_REGISTER(QORCompass, DataExtension, "Visualization", "QORFrmEditor")
QOR_ANSWERS(QORCompass, QORI3DCompass)
QOR_ANSWERS(QORCompass, QORI3DCompassPilot)
QOR_ANSWERS(QORCompass, QORI3DMoveConfiguration)

// ---- the picture

// It lies before the scene, wherever it stands, and its size is the same at any zoom.
class QORCompassRep : public QOR3DRep {
  QOR_CLASS(QORCompassRep, QOR3DRep)
  static constexpr bool CreatedByName = false;

  explicit QORCompassRep(QORCompass& compass) : compass(compass) {}

  void Draw(QORRender& render) override;

  bool IsBeforeAll() const override { return true; }

 private:
  static constexpr float Size = 36, Margin = 56;  // pixels
  QORCompass& compass;
};
QOR_REGISTER(QORCompassRep, Implementation, "Visualization")

void QORCompassRep::Draw(QORRender& render) {
  qor::View view = render.GetViewpoint().GetView(render.GetWidth(), render.GetHeight());
  QORMathAxis place = compass.GetPosition();
  float depth = view.perspective ? 1 : -1e4f;
  QORMathPointf seen((render.GetWidth() / 2 - Margin) / view.scale, (render.GetHeight() / 2 - Margin) / view.scale, 1);
  if (!compass.IsInDefaultState()) seen = view.ToEye(QORMathPointf(place.GetOrigin()));
  if (view.perspective && seen.z <= 0) return;
  float shrink = view.perspective ? depth / seen.z : 1;
  QORMathPointf origin = view.eye + (depth * view.sight + shrink * seen.x * view.right + shrink * seen.y * view.up);
  float size = Size * render.GetPixelFromModelRatio(origin);
  const QORMathVectorf axes[] = {size * QORMathVectorf(place.GetFirstDirection()),
                                 size * QORMathVectorf(place.GetSecondDirection()),
                                 size * QORMathVectorf(place.GetThirdDirection())};
  static constexpr int colors[3][3] = {{220, 40, 40}, {40, 170, 40}, {50, 90, 230}};
  QORGraphicAttributeSet set = render.GetCurrentAttribute();
  for (int i = 0; i < 3; ++i) {
    const QORMathVectorf &along = axes[i], &u = axes[(i + 1) % 3], &v = axes[(i + 2) % 3];
    set.SetColorRGBA(colors[i][0], colors[i][1], colors[i][2]);
    set.SetThickness(2);
    render.SetCurrentAttribute(set);
    render.SetSubElement(QORCompassGlider::Arrows + i);
    const QORMathPointf arrow[] = {origin, origin + along, origin + 0.8f * along + 0.08f * u,
                                   origin + 0.8f * along - 0.08f * u, origin + along};
    render.DrawPolyline(arrow);
    if (std::abs(along * view.sight) < 0.15f * size) continue;  // seen from the side, the rest would cover the arrows
    render.SetSubElement(QORCompassGlider::Corners + i);
    const QORMathPointf corner[] = {origin + 0.35f * u, origin + 0.35f * u + 0.35f * v, origin + 0.35f * v};
    render.DrawPolyline(corner);
    render.SetSubElement(QORCompassGlider::Arcs + i);
    std::vector<QORMathPointf> arc;
    for (int step = 2; step <= 8; ++step) {
      float angle = float(step) * std::numbers::pi_v<float> / 20;
      arc.push_back(origin + (0.75f * std::cos(angle) * u + 0.75f * std::sin(angle) * v));
    }
    render.DrawPolyline(arc);
  }
  render.SetSubElement(QORCompassGlider::Knob);
  set.SetColor(QORColormap::Highlight);
  render.SetCurrentAttribute(set);
  render.DrawMarker(origin, QOR3DMarkerGP::Disc);
}

// ---- the compass

QORCompass::QORCompass() : rep(new QORCompassRep(*this)) {
  auto* editor = dynamic_cast<QORFrmEditor*>(GetImpl());
  glider = new QORCompassGlider(*this, editor);
  glider->AttachTo(rep);
  if (editor) AddCallback(this, editor, QORFrmEditor::UIACTIVEOBJECT_CHANGECOMPLETED, &QORCompass::OnWorkElsewhere);
}

// What it stands on may not be for this place: in a product components move, in a part its elements.
void QORCompass::OnWorkElsewhere(const char*, void*, QORNotification*, void*, long) {
  if (!moved.empty()) Reset();
}

// An assembly has a say before its product.
static QORISelectMove3D_var MoverOf(const QORBaseUnknown_var& object) {
  if (QORIAsmSelectMove3D_var assembly = object) return static_cast<QORISelectMove3D*>(assembly.Get());
  return object;
}

// Commands, updates and undo move the object without it, or delete it. Nobody tells of all that, so it looks when
// somebody asks where it stands.
void QORCompass::Follow() {
  const std::uint64_t& now = features::Session::Get().changes;
  if (moved.empty() || isDragged || changes == now) return;
  changes = now;
  auto isGone = [](const QORBaseUnknown* object) { return object->IsNull(); };  // a handle cannot tell it from none
  if (isGone(moved[0])) return Reset();
  std::erase_if(moved, isGone);
  if (QORISelectMove3D_var mover = MoverOf(moved[0])) mover->Init(qor::Unknown(this));
  changes = now;
}

int QORCompass::IsInDefaultState() {
  Follow();
  return atHome;
}

QORMathAxis QORCompass::GetPosition() {
  Follow();
  return position;
}

QORCompass::~QORCompass() {
  rep->LeaveParents();
  rep->Release();
  delete glider;
}

void QORCompass::SetPosition(const QORMathAxis& given) {
  position = given;
  atHome = 0;
  rep->Touch();
}

void QORCompass::Reset() {
  for (const QORBaseUnknown_var& object : std::exchange(moved, {}))
    if (QORISelectMove3D_var mover = MoverOf(object)) mover->End();
  path = nullptr;
  isDragged = false;
  position = {};
  atHome = 1;
  rep->Touch();
}

// Of an assembly within the one that is worked in, what is picked in the picture moves as a whole; its components move
// alone when they are chosen themselves. Whoever works in a part moves what is in it, not the component around it.
static QORBaseUnknown_var FindComponent(QORPathElement path, QORPathElement workedIn) {
  path.InitToLeafElement();
  QORBaseUnknown_var nearest;
  for (bool isChosen = true; QORBaseUnknown* step = path.NextFatherElement(); isChosen = false) {
    if (!isChosen && workedIn.FindElement(step)) break;
    if (QORBaseUnknown_var object = step; QORIAsmSelectMove3D_var(object)) {
      if (isChosen || QORIUIComponent_var(object)) return object;
      if (!nearest) nearest = object;
    }
  }
  return nearest;
}

// The selector of the picked path chooses what moves, else the object nearest the leaf that can.
QORBaseUnknown_var QORCompass::FindMovable(QORPathElement* given) {
  QORBaseUnknown* chosen = nullptr;
  if (QORISelectMoveSelector_var selector = qor::Take(given->Search(QORISelectMoveSelector::ClassId())); selector)
    selector->SelectMove(given, chosen);
  auto* editor = dynamic_cast<QORFrmEditor*>(GetImpl());
  QORPathElement searched = chosen ? QORPathElement(chosen) : *given;
  QORPathElement workedIn = editor ? editor->GetUIActiveObject() : QORPathElement();
  QORBaseUnknown_var found = FindComponent(searched, workedIn);
  if (!found) {
    found = qor::Take(searched.Search(QORISelectMove3D::ClassId()));
    if (workedIn.FindElement(found)) return nullptr;
  }
  QORIProduct_var product = found;
  return product && !product->FatherOf() ? nullptr : found;  // all else stands in that
}

int QORCompass::PutOn(QORPathElement* given) {
  Reset();
  QORBaseUnknown_var found = given ? FindMovable(given) : nullptr;
  QORISelectMove3D_var mover = MoverOf(found);
  if (!mover) return 0;
  moved = {found};
  path = given;
  SetPosition({});
  mover->Init(qor::Unknown(this));
  changes = features::Session::Get().changes;
  return 1;
}

// Elements of a part carry each other: those would move twice.
int QORCompass::TakeAlong(QORPathElement* given) {
  QORBaseUnknown_var found = FindMovable(given);
  if (moved.empty() || !QORIProduct_var(found) || !QORIProduct_var(moved[0])) return 0;
  if (!std::ranges::count(moved, found)) moved.push_back(found);
  return 1;
}

void QORCompass::PutOn(const qor::Picked& at) {
  if (PutOn(at.path) || !at.path) return;
  QORMathVector normal = at.normal, along = std::abs(normal.GetX()) < 0.9 ? QORMathI : QORMathJ;
  QORMathVector second = normal ^ along;
  SetPosition(QORMathAxis(at.point, second ^ normal, second, normal));
}

// Where an object cannot go, the compass and the others do not go either. One that stands by itself goes anywhere, but
// the one in the corner of the viewer stays.
int QORCompass::Ask(int (QORISelectMove3D::*step)(QORMathTransformation&), const QORMathTransformation& motion) {
  if (moved.empty() && atHome) return E_FAIL;
  QORMathTransformation achieved = isRefused ? QORMathTransformation() : motion;
  int status = S_OK;
  for (const QORBaseUnknown_var& object : moved)
    if (QORISelectMove3D_var mover = MoverOf(object)) status = std::min(status, (mover->*step)(achieved));
  if (status >= 0 && !isRefused) SetPosition(achieved * start);
  return status;
}

int QORCompass::BeginMove(const QORMathTransformation& motion) {
  start = GetPosition();
  isDragged = true;
  isRefused = false;
  for (const QORIAsmSelectMove3D_var assembly : moved)
    if (assembly) assembly->Init(qor::Unknown(this));  // what is fixed may have changed since the last drag
  if (!moved.empty()) SetPosition(start);
  int status = Ask(&QORISelectMove3D::BeginMove, motion);
  isRefused = status < 0;
  return status;
}

int QORCompass::Move(const QORMathTransformation& motion) { return Ask(&QORISelectMove3D::Move, motion); }

int QORCompass::EndMove(const QORMathTransformation& motion) {
  int status = Ask(&QORISelectMove3D::EndMove, motion);
  isDragged = false;
  changes = features::Session::Get().changes;
  return status;
}

// ---- the mouse on it

QORCompassGlider::QORCompassGlider(QORCompass& compass, QORFrmEditor* editor)
    : QOR3DManipulator(nullptr, "Compass"), compass(compass) {
  if (editor) home = &editor->GetCommands();
}

template <class N>
static void Publish(QORCommand* glider, const qor::Picked& at) {
  N notification(at.path, 0);
  GetDefaultCallbackManager(glider)->DispatchCallbacks(N::ClassName(), &notification);
}

void QORCompassGlider::Enter(const qor::Picked& at) { Publish<QORGliderPreactivate>(this, at); }

void QORCompassGlider::Leave(const qor::Picked& at) { Publish<QORGliderEndPreactivate>(this, at); }

void QORCompassGlider::Begin(const qor::Picked& at) {
  compass.SetShiftState(at.modifier == QORInteractiveNotification::Add && !compass.MovesSeveral());
  compass.SetDuplicateMode(at.modifier == QORInteractiveNotification::Toggle);
  handle = at.reps ? at.reps->GetSubElement() : 0;
  QORMathAxis place = compass.GetPosition();
  const QORMathDirection axes[] = {place.GetFirstDirection(), place.GetSecondDirection(), place.GetThirdDirection()};
  const QORMathDirection& axis = axes[(handle + 2) % 3];
  SetPosition(place);
  if (handle < Corners)
    SetTranslationDirection(axis);
  else if (handle < Arcs)
    SetTranslationPlane(QORMathPlane(place.GetOrigin(), axis));
  else
    SetRotationLine(QORMathLine(place.GetOrigin(), axis));
  whole = {};
  QOR3DManipulator::Begin(at);
  if (handle != Knob) compass.BeginMove(whole);
}

void QORCompassGlider::Move(const QORMathTransformation& step) {
  if (handle == Knob) return;
  whole = step * whole;
  compass.Move(whole);
  QOR3DManipulator::Move(step);
}

// The knob lets go of the object, and takes the one under the mouse.
void QORCompassGlider::End(const qor::Picked& at) {
  if (handle != Knob) {
    compass.EndMove(whole);
  } else if (QORViewer* viewer = at.viewpoint ? at.viewpoint->GetViewer() : nullptr) {
    compass.GetRep()->SetPickMode(1);
    qor::Picked below = viewer->Pick(at.x, at.y);
    compass.GetRep()->SetPickMode(0);
    compass.PutOn(below);
  }
  QOR3DManipulator::End(at);
}

// ---- products, moved freely

class QORPrdSelectMove : public qor::Answers<qor::Object, QORISelectMove3D> {
  QOR_CLASS(QORPrdSelectMove, QORBaseUnknown)

  int Init(QORBaseUnknown* configuration) override {
    QORMathTransformation place = Movable()->WorldPlace();
    if (QORI3DMoveConfiguration_var compass(configuration); compass) compass->SetAxisSystem(place * QORMathAxis());
    return S_OK;
  }

  int End() override { return S_OK; }

  int BeginMove(QORMathTransformation& motion) override {
    start = Movable()->WorldPlace();
    isMoving = true;
    qor::TellDrag<QORPrdBeginDragNotification>(GetImpl());
    return Move(motion);
  }

  int Move(QORMathTransformation& motion) override { return Movable()->PutAt(motion * start, nullptr, 1); }

  // Nothing moves when the drag never began.
  int EndMove(QORMathTransformation& motion) override {
    if (!std::exchange(isMoving, false)) return S_OK;
    int status = Move(motion);
    qor::TellDrag<QORPrdEndDragNotification>(GetImpl());
    return status;
  }

 private:
  QORIMovable_var Movable() const { return GetImpl(); }

  QORMathTransformation start;
  bool isMoving = false;
};
QOR_REGISTER(QORPrdSelectMove, DataExtension, "Visualization", "ASMPRODUCT")
QOR_ANSWERS(QORPrdSelectMove, QORISelectMove3D)

QOR_AT_LOAD {
  QORFrmEditor::SetCompassMaker([](QORFrmEditor* editor) { return QORI3DCompass_var(editor).Get(); });
  PrdSetUIComponentTest(qor::IsUIComponent);
};
