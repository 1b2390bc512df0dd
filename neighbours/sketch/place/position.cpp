#include "neighbours/sketch/place/position.h"

#include <algorithm>
#include <functional>

#include "NumKit/QORMathBox.h"
#include "PartKernel/brep/QORMfTopoServices.h"
#include "PartKernel/clipboard/moved_rims.h"
#include "PartKernel/interfaces/QORIBRepAccess.h"
#include "PartKernel/interfaces/QORIGeometricalElement.h"
#include "PartKernel/interfaces/QORIMfBRep.h"
#include "PartKernel/interfaces/QORIMfRestore.h"
#include "PartKernel/interfaces/QORIPrtSolidManagement.h"
#include "PartKernel/interfaces/QORIRSur.h"
#include "PartKernel/interfaces/QORIShapeInOutAccess.h"
#include "features/QORIDescendants.h"
#include "features/clipboard/cut_and_paste.h"
#include "features/stored_values.h"
#include "geometry/QORBody.h"
#include "geometry/QORDomain.h"
#include "geometry/QORFace.h"
#include "geometry/QORGeoFactory.h"
#include "geometry/QORIOrientation.h"
#include "geometry/QORPlane.h"
#include "geometry/extent.h"
#include "knowledge/outside/QORI2DAxis.h"
#include "knowledge/outside/QORISketch.h"
#include "naming/QORBrpAnalyseImpact.h"
#include "naming/QORBrpObject.h"
#include "neighbours/build_step.h"
#include "neighbours/shapes/lead_from_face.h"
#include "neighbours/sketch/feature/elements.h"
#include "neighbours/sketch/place/Footing.h"
#include "neighbours/sketch/place/follow_dimensions.h"
#include "neighbours/sketch/place/follow_wall.h"
#include "neighbours/sketch/place/keep_place.h"
#include "system/at_load.h"
#include "system/errors.h"

namespace neighbours {
static constexpr const char *Support = "GenerElts", *Place = "Position";
// How people moved it since it came to lie on its support, seen from there.
static constexpr const char* Displacement = "Displacement";
// On another support the axes run elsewhere, until the next solution shows where all lies there.
static constexpr const char* IsResettled = "IsResettled";
static constexpr int Resettled = 1, TurnedOver = 2, LedFromFace = 4;  // all that is so
// Where in space it is going to be when its support has changed.
static constexpr const char* Awaited = "Awaited";
static constexpr double Tilt = 1e-6;  // less than that is what solving and building leave

void RestoreGeometry(const QORBaseUnknown_var& feature) {
  if (QORGeometry_var(feature)) return;
  if (QORIMfRestore_var loaded = feature) loaded->RestoreDelegatedInterfaces();
}

// A selected face that is gone may still know its plane, but nothing can stand there.
QORPlane_var PlaneOf(const QORBaseUnknown_var& support) {
  RestoreGeometry(support);
  const bool isThere = QORISpecObject_var(support) || QORIRSur_var(support);
  return isThere ? QORPlane_var(support) : nullptr;
}

QORISpecObject_var SketchAround(const QORISpecObject_var& element) {
  QORISpecObject_var father = element->GetFather();
  while (father && !QORISketch_var(father)) father = father->GetFather();
  return father;
}

QORISpecObject_var AxisOf(const QORISpecObject_var& sketch) {
  QORISpecObject_var axis = sketch->GetAttribute("AbsoluteAxis")->GetSpecObject();
  if (!axis || !axis->IsSubTypeOf("SketchSupport")) Refuse("The sketch has no axis system.");
  return axis;
}

QORMathTransformation FrameOf(const QORMathPlane& plane) {
  return {QORMath3x3Matrix(plane.GetFirstDirection(), plane.GetSecondDirection(), plane.GetNormal()),
          plane.GetOrigin() - QORMathO};
}

// The same for a flat face. The third direction points out of the material.
static QORMathTransformation FrameOf(QORMathPlane plane, int orientation) {
  if (orientation < 0) plane.SetDirections(plane.GetSecondDirection(), plane.GetFirstDirection());
  return FrameOf(plane);
}

// The same for a support.
static QORMathTransformation FrameOf(const QORISpecObject_var& support) {
  if (!support) return {};
  QORPlane_var plane;
  UseSelected(
      support, [&] { plane = PlaneOf(support); }, " The sketch needs a new support.");
  if (!plane) Refuse("What it stands on is no plane.");
  QORIOrientation_var face = support;
  return FrameOf(plane->GetMathPlane(), face ? face->GetOrientation(nullptr) : 1);
}

static QORMathTransformation PlaceOf(const QORISpecObject_var& axis) {
  return qor::ReadTransformation(axis->GetAttribute(Place));
}

static void SetPlace(const QORISpecObject_var& axis, const QORMathTransformation& place) {
  qor::WriteTransformation(axis->GetAttribute(Place), place);
}

static QORISpecObject_var SupportOf(const QORISpecObject_var& axis) {
  return axis->GetAttribute(Support)->GetSpecObject();
}

bool StandsOnFace(const QORISpecObject_var& sketch) { return !!QORIOrientation_var(SupportOf(AxisOf(sketch))); }

// A support that was deleted leaves its place unknown, unlike none, which means that the axis is free in space.
QORMathTransformation SupportFrame(const QORISpecObject_var& axis) {
  if (qor::IsLost(axis->GetAttribute(Support))) Refuse("What it stood on is gone. It needs a new support.");
  return FrameOf(SupportOf(axis));
}

QORMathTransformation FrameOfAxis(const QORISpecObject_var& axis) {
  QORISpecAttribute_var awaited = axis->GetAttribute(Awaited);
  return awaited->Size() ? qor::ReadTransformation(awaited) : SupportFrame(axis) * PlaceOf(axis);
}

QORMathPlane PlaneOfAxis(const QORISpecObject_var& axis) { return FrameOfAxis(axis) * QORMathPlane(); }

QORMathTransformation DisplacementOf(const QORISpecObject_var& axis) {
  QORMathTransformation moved = qor::ReadTransformation(axis->GetAttribute(Displacement));
  if ((moved.GetMatrix().GetThirdColumn() - QORMathK).Norm() > Tilt) return {};
  return QORMathTransformation(-moved.GetVector().GetZ() * QORMathK) * moved;
}

void PullAxis(const QORISpecObject_var& axis, const QORMathTransformation& motion) {
  const QORMathTransformation frame = SupportFrame(axis);
  SetPlace(axis, frame.Inverse() * motion * frame * PlaceOf(axis));
}

void MoveAxis(const QORISpecObject_var& axis, const QORMathTransformation& motion) {
  const QORMathTransformation before = PlaceOf(axis);
  PullAxis(axis, motion);
  QORISpecAttribute_var displacement = axis->GetAttribute(Displacement);
  qor::WriteTransformation(displacement, qor::ReadTransformation(displacement) * before.Inverse() * PlaceOf(axis));
}

void MoveAwaitedPlace(const QORISpecObject_var& axis, const QORMathTransformation& motion) {
  if (axis->GetAttribute(Awaited)->Size()) AwaitPlace(axis, motion * FrameOfAxis(axis));
}

QORMathTransformation KeptPlace(const QORMathTransformation& before, const QORMathTransformation& now) {
  QORMathVector normal = now.GetMatrix().GetThirdColumn();
  bool turned = (before.GetMatrix().GetThirdColumn() ^ normal).Norm() > Tilt;
  if (turned) return {};
  QORMathVector rise = (now.GetVector() - before.GetVector()) * normal * normal;
  return now.Inverse() * QORMathTransformation(rise) * before;
}

void StayBehind(const QORISpecObject_var& axis, const QORMathTransformation& before) {
  QORMathTransformation kept = SupportFrame(axis).Inverse() * before;
  if (!kept.IsIdentity()) SetPlace(axis, kept * PlaceOf(axis));
}

// --- On a face ---

namespace {
struct SeenFace {
  QORListValQORBaseUnknown_var cells;  // all in one plane
  int orientation = 0;                 // 1 when the normal of that plane points out of the material, -1 when into it;
                                       // 0 when that is unknown: it is seen as the plane lies
};
}  // namespace

static SeenFace SeePicked(const QORIBRepAccess_var& picked) {
  QORCell_var cell = picked->GetSelectingCell();
  QORIOrientation_var face = picked;
  return cell && face ? SeenFace{{cell}, face->GetOrientation(nullptr)} : SeenFace();
}

static QORISpecObject_var BodyAround(QORISpecObject_var feature) {
  while (feature && !QORIPrtSolidManagement_var(feature)) feature = feature->GetFather();
  return feature;
}

// The one that is drawn from the sketch. While its copy is on the way to another place, it is still in the body.
static QORIShapeInOutAccess_var OwnShape(const QORISpecObject_var& sketch, const QORIBRepAccess_var& picked) {
  const QORISpecObject_var body = BodyAround(picked->GetSelectingFeature());
  for (const QORISpecObject_var& shape : qor::ChildrenOf(body, QORIShapeInOutAccess::ClassName()))
    if (qor::CopyTrail::IsLeaving(shape)) return shape;
  return sketch->GetFather();
}

// As the face was before the sketch's own shape: that may have made it longer or shorter, and moves with the sketch.
static SeenFace SeeBelow(const QORIShapeInOutAccess_var& shape, const QORIBRepAccess_var& picked) {
  SeenFace seen = SeePicked(picked), below{{}, seen.orientation};
  QORISpecAttribute_var input;
  if (shape) shape->GetResultINAttribute(input);
  QORIGeometricalElement_var solid = input ? input->GetSpecObject() : nullptr;
  if (!solid || !solid->GetScope()) return seen;
  for (QORIBRepAccess* owned : picked->ListAncestorAccesses(solid, ReportType::Modification))
    if (QORIBRepAccess_var face = qor::Take(owned))  // it may have been picked as a part of the later face
      below.cells.Append(face->GetBrpObject()->GetAssociatedObject(1));
  return below.cells.Size() ? below : seen;
}

// What is left of a face there.
static SeenFace SeeOn(const QORIMfBRep_var& face, const QORIGeometricalElement_var& solid) {
  SeenFace seen;
  if (!solid) return seen;
  Flush(qor::Guard([&] {
    for (QORCell* owned : face->ListFaces(solid, 0)) seen.cells.Append(qor::Take(owned));
    QORFace_var first = seen.cells.First();
    if (first) seen.orientation = QORMfTopoServices::GetFaceOrientation(first, solid->GetBodyResult());
  }));
  return seen;
}

static SeenFace SeeIn(const QORIMfBRep_var& face, const QORISpecObject_var& body) {
  QORIPrtSolidManagement_var solid = body;
  QORISpecAttribute_var result = solid ? solid->GetResultAttribute() : nullptr;
  return SeeOn(face, result ? result->GetSpecObject() : nullptr);
}

// Of a face in another part only a copy is here, without its solid. It lies in its body as the face did in the solid,
// which tells where the material is. A plane has a body without ends.
static SeenFace SeeCopy(const QORIGeometricalElement_var& element) {
  QORBody_var copy = element ? element->GetBodyResult() : nullptr;
  SeenFace seen;
  if (!copy || copy->box().GetStartPoint().DistanceTo(copy->box().GetEndPoint()) >= copy->factory()->modelSize())
    return seen;
  for (const QORCell_var& cell : copy->cells(2)) seen.cells.Append(cell);
  if (QORFace_var first = seen.cells.Size() ? copy->domain(1)->cell(1, &seen.orientation) : nullptr)
    seen.orientation *= first->orientation();
  return seen;
}

static SeenFace See(const QORISpecObject_var& axis, const QORBaseUnknown_var& support,
                    const QORBaseUnknown_var& picked) {
  QORIBRepAccess_var face = picked;
  if (face && QORIMfBRep_var(support)) return SeeBelow(OwnShape(SketchAround(axis), face), face);
  QORIMfBRep_var selection = support;
  if (!selection) return SeeCopy(support);
  SeenFace seen = SeeIn(selection, BodyAround(axis));
  return seen.cells.Size() ? seen : SeeIn(selection, BodyAround(selection->GetSupport()));
}

// Of a box along the axes, so that rings and angles have one too; as seen from there.
static QORMathVector MiddleIn(const QORMathTransformation& axes, const SeenFace& face) {
  QORMathBox extent;
  for (const QORGeometry_var cell : face.cells) extent.AddInside(qor::ExtentOf(cell, axes));
  const QORMathPoint low = extent.GetStartPoint();
  return low - QORMathO + (extent.GetEndPoint() - low) / 2;
}

static QORMathTransformation FrameOnFace(const SeenFace& face) {
  QORMathPlane plane = QORMfTopoServices::GetPlane(face.cells[1]);
  QORMathVector normal = plane.GetNormal();
  if (face.orientation < 0) normal = -normal;
  QORMathVector up = QORMathK - QORMathK * normal * normal;
  if (up.Norm() < Tilt) up = QORMathJ;  // where it lies flat
  if (!face.orientation) up = plane.GetSecondDirection();
  QORMathDirection v = up - up * normal * normal, h = v ^ normal;
  QORMathTransformation axes(QORMath3x3Matrix(h, v, normal), QORMathVector());
  return axes * QORMathTransformation(MiddleIn(axes, face));
}

static bool IsFace(const QORBaseUnknown_var& support) {
  return QORIOrientation_var(support) || SeeCopy(support).cells.Size();
}

// --- On another support ---

static std::optional<QORMathTransformation> UnlessLost(const std::function<QORMathTransformation()>& find) {
  std::optional<QORMathTransformation> frame;
  Flush(qor::Guard([&] { frame = find(); }));
  return frame;
}

std::optional<QORMathTransformation> LastFrame(const QORISpecObject_var& axis) {
  if (auto frame = UnlessLost([&] { return FrameOfAxis(axis); })) return frame;
  QORPlane_var built = PlaneOf(axis);
  return built ? std::optional(FrameOf(built->GetMathPlane())) : std::nullopt;
}

namespace {
// A sketch comes to a plane or a flat face that has this frame.
struct Arrival {
  QORMathTransformation moved, frame;  // within it, as people would have done that; the axis then lies in that frame

  Arrival(const QORISpecObject_var& axis, const QORMathTransformation& target, const SeenFace& face = {});
};
}  // namespace

// How the axes that ran so before are turned within the frame, as far as they are seen there.
static QORMathTransformation TurnWithin(const QORMathTransformation& frame, const QORMathTransformation& before) {
  QORMathVector h = frame.Inverse() * before.GetMatrix().GetFirstColumn();
  h.SetZ(0);
  h.Normalize();
  return {QORMath3x3Matrix(h, QORMathK ^ h, QORMathK), QORMathVector()};
}

// Whether the drawing touches the face when its axis lies in that place, as seen along the normal of the frame. One
// that is seen at an angle lies where its middle is. A plane has no ends.
static bool IsSeenOn(const SeenFace& face, const QORMathTransformation& frame, const QORISpecObject_var& sketch,
                     const QORMathTransformation& place) {
  QORMathBox extent, seen;
  for (const QORGeometry_var cell : face.cells) extent.AddInside(qor::ExtentOf(cell, frame));
  const QORMathTransformation there = frame.Inverse() * place;
  auto see = [&](double x, double y) {
    const QORMathPoint point = there * QORMathPoint(x, y, 0);
    seen.AddInside(QORMathPoint(point.GetX(), point.GetY(), 0));
  };
  const QORMathPoint2D middle = MiddleOfDrawing(sketch);
  see(middle.GetX(), middle.GetY());
  if ((there.GetMatrix().GetThirdColumn() ^ QORMathK).Norm() < Tilt) {
    const QORMathBox drawn = ExtentOfDrawing(sketch);
    for (double x : {drawn.GetStartPoint().GetX(), drawn.GetEndPoint().GetX()})
      for (double y : {drawn.GetStartPoint().GetY(), drawn.GetEndPoint().GetY()}) see(x, y);
  }
  return extent.IsEmpty() || extent.IsIntersecting(seen, Tilt);
}

// From face to face it stays as far from the middle, unless it would lie beside the new one. On a plane it does not
// matter where in a sketch something is drawn, so from there it comes to the middle; and as planes run as they like,
// the drawing only shifts where they lie alike. One that turns over does so about its own middle.
Arrival::Arrival(const QORISpecObject_var& axis, const QORMathTransformation& target, const SeenFace& face) {
  const QORISpecObject_var sketch = SketchAround(axis);
  const bool isFace = face.cells.Size();
  const QORISpecObject_var from = SupportOf(axis);
  const auto before = from ? LastFrame(axis) : std::nullopt;
  const Side side = before ? SideOf(sketch, *before, target) : Side::Other;
  const QORMathTransformation turnedOver = side == Side::Back ? Sideways() : QORMathTransformation();
  const bool wasOnFace = IsFace(from);
  if (isFace && wasOnFace)
    moved = DisplacementOf(axis);
  else if ((isFace || wasOnFace) && side != Side::Other)
    moved = TurnWithin(target * turnedOver, side == Side::Over ? *before * Sideways() : *before);
  const QORMathPoint2D middle = MiddleOfDrawing(sketch);
  if (side == Side::Over) {
    const QORMathPoint place = moved * QORMathPoint(middle.GetX(), middle.GetY(), 0);
    moved = QORMathTransformation(Sideways() * place - place) * moved;
  }
  if (isFace && (!wasOnFace || !(IsTied(sketch) || IsSeenOn(face, target, sketch, target * turnedOver * moved))))
    moved = QORMathTransformation(moved.GetMatrix(), QORMathVector()) *
            QORMathTransformation(QORMathVector(-middle.GetX(), -middle.GetY(), 0));
  frame = target * turnedOver * moved * turnedOver;
}

// The face itself stays where its shape turns alone, but it counts from the other end then.
static QORMathTransformation HalfTurn(const QORMathVector& middleBefore, const QORMathVector& middleNow) {
  const QORMathTransformation turn(QORMath3x3Matrix(-QORMathI, -QORMathJ, QORMathK), middleNow);
  return turn * QORMathTransformation(-middleBefore);
}

// Places on a copy count from its plane as that lies, to either side of the material. The next copy may lie the other
// way round, as shapes are built from their outline.
void FollowCopiedFace(const QORISpecObject_var& copy, const QORIBRepAccess_var& face,
                      const QORMathTransformation& place, int turns) {
  const SeenFace before = SeeCopy(copy), now = SeePicked(face);
  const QORPlane_var formerPlane = PlaneOf(copy), plane = face;
  if (!before.cells.Size() || !now.cells.Size() || !formerPlane || !plane) return;
  const QORMathTransformation from = FrameOf(formerPlane->GetMathPlane(), before.orientation),
                              to = FrameOf(plane->GetMathPlane(), now.orientation);
  QORMathTransformation turn;
  if (turns & Turned::WithUsers) turn = Sideways();
  if (turns & Turned::Alone) turn = turn * HalfTurn(MiddleIn(from, before), MiddleIn(to, now));
  const QORMathTransformation motion = place * to * turn * from.Inverse();
  for (const QORISpecAttribute_var& support : qor::LinksTo(copy, QORI2DAxis::ClassName(), Support)) {
    const QORISpecObject_var axis = support->GetOwner();
    if (turns & Turned::WithUsers)
      MirrorDrawing(SketchAround(axis), motion);
    else if (turns)
      AwaitPlace(axis, motion * FrameOfAxis(axis));
    if (before.orientation != now.orientation) SetPlace(axis, FrameOf(QORMathPlane(), -1) * PlaceOf(axis));
  }
}

void FollowCopiedSolid(const QORISpecObject_var& axis, const QORISpecObject_var& copy, int turns) {
  const QORPlane_var built = PlaneOf(axis);
  const SeenFace face = SeeOn(SupportOf(axis), copy);
  if (!built || !face.cells.Size()) return;
  const QORMathTransformation before = FrameOf(built->GetMathPlane()),
                              now = FrameOf(QORMfTopoServices::GetPlane(face.cells[1]), face.orientation);
  AwaitPlace(axis, before);
  if (turns & Turned::WithUsers) MirrorDrawing(SketchAround(axis), now * Sideways() * PlaceOf(axis) * before.Inverse());
}

static QORListValQORISpecObject_var ShapesFrom(const QORISpecObject_var& sketch) {
  QORListValQORISpecObject_var shapes;
  for (const QORISpecAttribute_var& profile : qor::LinksTo(sketch, QORISpecObject::ClassName(), "Profile"))
    shapes.Append(profile->GetOwner());
  return shapes;
}

static bool IsBuiltOn(const QORISpecObject_var& shape) {
  QORListPtrQORISpecObject users;
  QORBrpAnalyseImpact(shape, users);
  for (QORISpecObject* owned : users) owned->Release();
  return users.Size();
}

// The prism has come to lead to the other side of its sketch, which lies in that frame. The motion takes it there.
static void TurnUsersRound(const QORISpecObject_var& prism, const QORMathTransformation& frame,
                           const QORMathTransformation& motion) {
  MirrorUsers(prism, frame * QORMathTransformation(QORMathPlane()) * frame.Inverse() * motion);
  ExchangeEnds(prism);
}

// Out of the material pads lead there, and pockets into it, with all that is built on them.
static void LeadFromFace(const QORListValQORISpecObject_var& shapes, const QORISpecObject_var& axis,
                         const std::optional<QORMathTransformation>& before, Keeping keeping) {
  for (const QORISpecObject_var& shape : shapes) {
    QORISpecAttribute_var mark = axis->GetAttribute(IsResettled);
    mark->SetInteger(mark->GetInteger() | LedFromFace);
    if (IsBuiltOn(shape) && before && keeping != Keeping::TurnsAlone) {
      const QORMathTransformation now = FrameOfAxis(axis);
      TurnUsersRound(shape, now, keeping == Keeping::TurnsOver ? QORMathTransformation() : now * before->Inverse());
    }
    LeadFromFace(shape);
  }
}

// Without dimensions to the solid a sketch counts from the middle of its face. But people look at where it lies in
// space when it goes to the other side, or between a face and a plane, which has no middle.
static bool KeepsPlace(const QORISpecObject_var& axis, const QORBaseUnknown_var& support, Side side) {
  if (IsTied(SketchAround(axis))) return true;
  const bool wasOnFace = IsFace(SupportOf(axis)), isOnFace = IsFace(support);
  return SupportOf(axis) && support && (wasOnFace != isOnFace || (isOnFace && side == Side::Back));
}

static void LayAxis(const QORISpecObject_var& axis, const QORBaseUnknown_var& support,
                    const QORMathTransformation& place, const SeenFace& face = {}) {
  auto frame = UnlessLost([&] { return FrameOf(support) * place; });  // copies may not be built yet
  const auto before = LastFrame(axis);
  const QORISpecObject_var sketch = SketchAround(axis);
  const bool isUsed = ShapesFrom(sketch).Size();  // else nobody has picked edges of its shapes
  const Ground ground = isUsed ? GroundOf(sketch) : Ground();
  QORListValQORISpecObject_var leadingAway;  // asked while their body still shows it
  std::vector<std::pair<QORISpecObject_var, double>> mouths;
  if (!StandsOnFace(sketch))
    for (const QORISpecObject_var& shape : ShapesFrom(sketch)) {
      if (LeadsAway(shape)) leadingAway.Append(shape);
      if (const double mouth = MouthOf(shape)) mouths.push_back({shape, mouth});
    }
  // A slot that comes from a plane on the other side of its part stays the same one, too, with all that is on it.
  const bool isThrough = leadingAway.Size() && GoesThroughTo(sketch, support);
  const bool isCopy = !PlaneOf(axis);  // it is still to be moved where people point
  Keeping keeping = Keeping::Goes;
  if (frame && before && KeepsPlace(axis, support, SideOf(sketch, *before, *frame)))
    keeping = KeepPlace(axis, *frame, support, IsSeenOn(face, *frame, sketch, *before) && (!isCopy || IsTied(sketch)));
  const bool isHeld = keeping != Keeping::Goes;
  SetPlace(axis, place);
  if (support)
    axis->GetAttribute(Support)->SetSpecObject(support);
  else
    axis->GetAttribute(Support)->ClearValue();
  ForgetWall(axis);
  Footing::Forget(axis);
  axis->GetAttribute(IsResettled)->SetInteger(keeping == Keeping::TurnsOver ? TurnedOver : Resettled);
  if (isHeld)
    TakeAwaitedPlace(axis);
  else
    axis->GetAttribute(Awaited)->ClearValue();
  if (keeping == Keeping::TurnsAlone)
    for (const QORISpecObject_var& shape : ShapesFrom(sketch)) ExchangeEnds(shape);
  else if (!isThrough || keeping != Keeping::Stays)
    TakeRimsAlong(sketch, ground);
  // On a face that runs another way its former sides mean nothing.
  const bool isAlike = frame && before && SideOf(sketch, *before, *frame) == Side::Front;
  if (!isCopy && (keeping == Keeping::Goes || keeping == Keeping::Stays))
    FollowDimensions(sketch, isAlike ? before : std::nullopt);
  if (!StandsOnFace(sketch)) return;
  LeadFromFace(leadingAway, axis, before, keeping);
  for (const auto& [shape, mouth] : mouths) OpenAtSketch(shape, mouth);
}

void AwaitPlace(const QORISpecObject_var& axis, const QORMathTransformation& frame) {
  qor::WriteTransformation(axis->GetAttribute(Awaited), frame);
}

void TurnAxis(const QORISpecObject_var& axis, const QORMathTransformation& frame) {
  QORISpecAttribute_var displacement = axis->GetAttribute(Displacement);
  qor::WriteTransformation(displacement, Sideways() * qor::ReadTransformation(displacement) * Sideways());
  AwaitPlace(axis, frame);
}

void TakeAwaitedPlace(const QORISpecObject_var& axis) {
  QORISpecAttribute_var awaited = axis->GetAttribute(Awaited);
  if (!awaited->Size()) return;
  QORMathTransformation place = SupportFrame(axis).Inverse() * qor::ReadTransformation(awaited);
  // The shape may have become longer since: its face takes the axis along.
  double rise = PlaceOf(axis).GetVector().GetZ() - place.GetVector().GetZ();
  bool isParallel = (place.GetMatrix().GetThirdColumn() - QORMathK).Norm() < Tilt;
  SetPlace(axis, isParallel ? QORMathTransformation(rise * QORMathK) * place : place);
  awaited->ClearValue();
  ForgetWall(axis);
}

bool TakeResettled(const QORISpecObject_var& axis) {
  QORISpecAttribute_var mark = axis->GetAttribute(IsResettled);
  bool isResettled = mark->GetInteger();
  if (isResettled) mark->SetInteger(0);
  return isResettled;
}

void SupportAxis(const QORISpecObject_var& axis, const QORBaseUnknown_var& support, const QORBaseUnknown_var& picked) {
  QORMathTransformation place, moved;
  const SeenFace face = See(axis, support, picked);
  if (!support) place = FrameOfAxis(axis);
  if (auto own = support ? UnlessLost([&] { return FrameOf(support); }) : std::nullopt) {
    const Arrival arrival(axis, face.cells.Size() ? FrameOnFace(face) : *own, face);
    moved = arrival.moved;
    place = own->Inverse() * arrival.frame;
  }
  qor::WriteTransformation(axis->GetAttribute(Displacement), moved);
  LayAxis(axis, support, place, face);
}

void ExchangeSupport(const QORISpecObject_var& axis, const QORBaseUnknown_var& support,
                     const QORBaseUnknown_var& picked) {
  bool isFace = IsFace(support) || IsFace(SupportOf(axis));
  isFace ? SupportAxis(axis, support, picked) : LayAxis(axis, support, PlaceOf(axis));
}

QORMathTransformation FrameInstead(const QORISpecObject_var& axis, const QORISpecObject_var& plane,
                                   const QORBaseUnknown_var& picked) {
  if (const SeenFace face = picked ? SeePicked(picked) : SeenFace(); picked)
    return Arrival(axis, FrameOnFace(face), face).frame;
  return IsFace(SupportOf(axis)) ? Arrival(axis, FrameOf(plane)).frame : FrameOf(plane) * PlaceOf(axis);
}

// One that moved together with its face stands on the same one.
static bool IsLeaving(const QORISpecObject_var& support) {
  QORIMfBRep_var face = support;
  return face && std::ranges::any_of(face->GetNecessaryFeatures(), qor::CopyTrail::IsLeaving);
}

static QORISpecObject_var AxisBelow(const QORISpecObject_var& shape) {
  QORISpecAttribute_var profile = shape->GetAttribute("Profile");
  QORISketch_var sketch = profile ? profile->GetSpecObject() : nullptr;
  return sketch ? AxisOf(sketch) : nullptr;
}

// The middle of what is drawn there lies in its origin. A sketch that lost its support is where it was last.
static std::optional<QORMathTransformation> FrameOfDrawing(const QORISpecObject_var& axis) {
  const auto frame = axis ? LastFrame(axis) : std::nullopt;
  if (!frame) return {};
  const QORMathPoint2D middle = MiddleOfDrawing(SketchAround(axis));
  return *frame * QORMathTransformation(QORMathVector(middle.GetX(), middle.GetY(), 0));
}

static void TurnUsersOf(const QORISpecObject_var& shape, const QORISpecObject_var& copy) {
  QORISpecObject_var axis = AxisBelow(copy);
  const bool isOtherForm = axis && PlaneOf(axis);  // of a sketch that was there before
  if (isOtherForm) {
    const auto before = FrameOfDrawing(AxisBelow(shape)), now = FrameOfDrawing(axis);
    if (before && now) CarryUsers(shape, *now * before->Inverse());
    return;
  }
  const int mark = axis ? axis->GetAttribute(IsResettled)->GetInteger() : 0;
  if (!(mark & (TurnedOver | LedFromFace)) || !IsBuiltOn(shape)) return;
  const auto before = LastFrame(AxisBelow(shape));
  if (!before) return;
  const QORMathTransformation now = FrameOfAxis(axis), back = before->Inverse();
  if (mark & TurnedOver) MirrorUsers(shape, now * Sideways() * back);
  if (mark & LedFromFace) TurnUsersRound(shape, now, mark & TurnedOver ? QORMathTransformation() : now * back);
}

QOR_AT_LOAD {
  GetLeadRims() = [](const QORISpecObject_var& sketch, const QORISpecObject_var& copy) {
    if (!IsLeaving(SupportOf(AxisOf(sketch)))) TakeRimsAlong(copy, GroundOf(sketch));
  };
  GetTurnUsers() = TurnUsersOf;
};
}  // namespace neighbours
