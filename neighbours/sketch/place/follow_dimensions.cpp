#include "neighbours/sketch/place/follow_dimensions.h"
#include "neighbours/sketch/feature/elements.h"

#include <algorithm>
#include <cmath>
#include <optional>
#include <set>
#include <string>

#include "NumKit/QORMathConstants.h"
#include "PartKernel/brep/QORMfBRepServices.h"
#include "PartKernel/interfaces/QORIMfBRep.h"
#include "PartKernel/interfaces/QORIShapeFeatureProperties.h"
#include "features/QORIDescendants.h"
#include "geometry/QORPlane.h"
#include "knowledge/outside/QORI2DConstraint.h"
#include "knowledge/outside/QORI2DGeomReport.h"
#include "knowledge/outside/QORI2DImportedGeometry.h"
#include "knowledge/outside/QORISketch.h"
#include "naming/QORBrpAnalyseImpact.h"
#include "naming/label_feature.h"
#include "neighbours/build_step.h"
#include "neighbours/catalog.h"
#include "neighbours/shapes/keep_faces.h"
#include "neighbours/sketch/feature/Profile.h"
#include "neighbours/sketch/feature/QORSktConstraint.h"
#include "neighbours/sketch/feature/Reference.h"
#include "neighbours/sketch/feature/projection.h"
#include "neighbours/sketch/feature/settle_sketch.h"
#include "neighbours/sketch/place/Footing.h"
#include "neighbours/sketch/place/keep_place.h"
#include "neighbours/sketch/place/motion_of_drawing.h"
#include "neighbours/sketch/place/position.h"
#include "neighbours/sketch/place/shape_below.h"
#include "neighbours/sketch/settling/Whole.h"
#include "system/errors.h"

namespace neighbours {
namespace {
// The drawing is one rigid thing here, and the dimensions to what was brought in pull at it.
class Pull {
 public:
  Pull(const QORISpecObject_var& sketch, const QORMathTransformation& frame,
       const std::optional<QORMathTransformation>& former);

  QORMathTransformation FindMotion();  // within the plane

 private:
  struct Found {
    Whole::Way way;
    bool holds;
  };

  Found Follow(const Picture& seen, bool mayTurn = false, double turn = 0);
  std::optional<Whole::Way> FollowTurning();
  Whole::Way Find();

  Picture there, before;  // where people put the drawing, and where it came from
  std::set<int> moving;
  const bool isLed;  // from a former frame, not put where people point
  const QORMathPoint2D middle;
  double size = 1;
};

Pull::Pull(const QORISpecObject_var& sketch, const QORMathTransformation& frame,
           const std::optional<QORMathTransformation>& former)
    : isLed(former), middle(MiddleOfDrawing(sketch)) {
  const std::vector<BroughtIn> sources = SeeSources(sketch, frame * QORMathPlane());
  const QORMathPoint place(middle.GetX(), middle.GetY(), 0);
  const QORMathVector way = former ? frame.Inverse() * (*former * place) - place : QORMathVector();
  for (const QORISpecObject_var& child : qor::ChildrenOf(sketch, QORI2DConstraint::ClassName())) {
    const Constraint constraint = ReadConstraint(child);
    if (!constraint.relation || constraint.relation->Fixes() || !constraint.isActive || !constraint.drives) continue;
    std::array<Drawn, 3> seen;
    std::array<bool, 3> moves{};
    for (std::size_t i = 0; i < 3; ++i) {
      auto source = std::ranges::find(sources, constraint.elements[i], &BroughtIn::element);
      moves[i] = source == sources.end();
      seen[i] = moves[i] ? ReadDrawn(constraint.elements[i]) : Drawn{ShapeOf(source->numbers), source->numbers};
    }
    if (!std::ranges::count(moves, false) || !constraint.relation->Suits(seen[0], seen[1], seen[2])) continue;
    Picture::Condition dimension{constraint.relation, {-1, -1, -1}, constraint.GetValue()};
    for (std::size_t i = 0; i < 3; ++i) {
      if (!seen[i]) continue;
      dimension.elements[i] = there.Add(seen[i]);
      before.Add(moves[i] ? Shifted(seen[i], {way.GetX(), way.GetY()}) : seen[i]);
      if (moves[i]) moving.insert(dimension.elements[i]);
      for (double number : seen[i].numbers) size = std::max(size, std::abs(number));
    }
    there.conditions.push_back(dimension);
  }
}

// On the sides where people put the drawing, or else where it came from: what is held from two sides keeps its place
// between. It only turns when it has to.
Whole::Way Pull::Find() {
  if (there.conditions.empty()) return {};
  const Found nearest = Follow(isLed ? before : there);
  if (nearest.holds) return nearest.way;
  if (const Found other = Follow(isLed ? there : before); other.holds) return other.way;
  return FollowTurning().value_or(nearest.way);
}

QORMathTransformation Pull::FindMotion() {
  const Whole::Way way = Find();
  const double c = std::cos(way.turn), s = std::sin(way.turn);
  const QORMathVector arm(middle.GetX(), middle.GetY(), 0);
  const QORMath3x3Matrix turned(QORMathVector(c, s, 0), QORMathVector(-s, c, 0), QORMathK);
  return {turned, QORMathVector(way.x, way.y, 0) + arm - turned * arm};
}

// A little, as on a face with slanted edges, or to the nearer side where edges run across those of the last face.
std::optional<Whole::Way> Pull::FollowTurning() {
  std::optional<Whole::Way> nearest;
  auto lengthOf = [](const Whole::Way& way) { return std::hypot(way.x, way.y); };
  for (double turn : {0., QORPIBY2, -QORPIBY2}) {
    const auto [way, holds] = Follow(there, true, turn);
    if (!holds || std::abs(way.turn - turn) >= QORPIBY2 / 2) continue;
    if (!turn) return way;
    if (!nearest || lengthOf(way) < lengthOf(*nearest) - Joined) nearest = way;
  }
  return nearest;
}

// On the sides that the other picture shows, when the drawing has turned so far there.
Pull::Found Pull::Follow(const Picture& seen, bool mayTurn, double turn) {
  Picture picture = seen;
  picture.conditions = there.conditions;
  Whole(picture, moving, middle, size).Place({0, 0, turn});
  for (Picture::Condition& condition : picture.conditions) condition.side = picture.NearerSide(condition);
  picture.numbers = there.numbers;
  Whole whole(picture, moving, middle, size);
  const double off = whole.Go({0, 0, turn}, mayTurn);
  return {whole.GetWay(), off < Joined};
}
}  // namespace

void FollowDimensions(const QORISpecObject_var& sketch, const std::optional<QORMathTransformation>& former) {
  QORISpecObject_var axis = AxisOf(sketch);
  Flush(qor::Guard([&] {  // what is lost is told when the sketch is built
    QORMathTransformation frame = FrameOfAxis(axis);
    Pull pull(sketch, frame, former);
    PullAxis(axis, frame * pull.FindMotion() * frame.Inverse());
  }));
}

static QORMathTransformation InSpace(const QORMathTransformation& motion, const QORISpecObject_var& sketch) {
  const QORMathTransformation frame = FrameOfAxis(AxisOf(sketch));
  return frame * motion * frame.Inverse();
}

static QORISpecObject_var FaceBelow(const QORISpecObject_var& sketch) {
  return AxisOf(sketch)->GetAttribute("GenerElts")->GetSpecObject();
}

static QORListValQORISpecObject_var SketchesOn(const QORISpecObject_var& shape) {
  QORListValQORISpecObject_var sketches;
  QORListPtrQORISpecObject users;
  QORBrpAnalyseImpact(shape, users);
  for (QORISpecObject* owned : users) {
    const QORISpecObject_var user = qor::Take(owned), father = user->GetFather();
    if (QORISketch_var(father) && FaceBelow(father) == user) sketches.Append(father);
  }
  return sketches;
}

// The same drawings, which end with that of now, without all other elements.
template <class Wanted>
static Drawings Only(Wanted isWanted, const QORISpecObject_var& sketch, const Drawings& drawings) {
  Drawings some(drawings.size());
  for (const QORISpecObject_var& element : qor::ChildrenOf(sketch, QORI2DGeomReport::ClassName())) {
    if (!isWanted(element)) continue;
    const auto place = std::ranges::find(drawings.back(), ReadDrawn(element).numbers, &Drawn::numbers);
    for (std::size_t i = 0; place != drawings.back().end() && i < drawings.size(); ++i)
      some[i].push_back(drawings[i][std::size_t(place - drawings.back().begin())]);
  }
  return some;
}

// What the end of a shape on which a sketch stands was drawn from; nothing where it stands on another face. A drawing
// of several figures gives a shape several ends, such as those of two studs. These are told apart by the walls around
// them: the names of the elements from which those were drawn.
static Drawings FigureBelow(const QORISpecObject_var& standing, const QORISpecObject_var& shape,
                            const QORISpecObject_var& sketch, const Drawings& drawings) {
  using qor::naming::Label;
  const QORIMfBRep_var face = FaceBelow(standing);
  const Label* label = face ? qor::naming::ReadLabelFeature(face->GetLabel()) : nullptr;
  const bool isPiece = label && label->kind == Label::Piece;
  const Label* end = isPiece ? label->parts.front() : label;
  const int number = QORMfGetDiezele(shape), drawing = QORMfGetDiezele(sketch);
  if (!end || end->kind != Label::Node || end->tag != number || !end->parts.empty()) return {};
  if (!isPiece) return drawings;
  std::set<std::string> names;
  qor::naming::WithFathers(label, number, [&](const Label* element) {
    if (element->tag == drawing) names.insert(element->name);
    return element;
  });
  auto isAround = [&](auto& element) {
    return names.contains(QORI2DGeomReport_var(element)->GetReportName().Characters());
  };
  return Only(isAround, sketch, drawings);
}

// The ends of a revolution have the plane of its drawing, turned with them; those of a prism are parallel to it.
static QORMathTransformation CarriedToEnd(const QORMathTransformation& motion, const QORISpecObject_var& shape,
                                          const QORISpecObject_var& face) {
  const QORPlane_var plane = QORIShapeFeatureProperties_var(shape)->HasAnAxis() ? PlaneOf(face) : nullptr;
  if (!plane) return motion;
  const QORMathTransformation toEnd = FrameOf(plane->GetMathPlane()) * FrameOf(PlaneOfFaces(shape)).Inverse();
  return toEnd * motion * toEnd.Inverse();
}

static void Carry(const QORISpecObject_var& standing, const QORMathTransformation& motion) {
  TakeAwaitingAlong(standing, motion);
  PullAxis(AxisOf(standing), motion);
}

// The figure of the end on which a sketch stands is held from outside: the sketch remembers how that lay. One that
// leans in passing, as its sides get their values one after the other, has not gone anywhere.
static QORMathTransformation MotionOn(const QORISpecObject_var& standing, const QORPlane_var& end,
                                      const QORISpecObject_var& shape, const Drawings& figure) {
  const std::vector<Drawn>&before = figure.front(), &now = figure.back();
  const QORISpecObject_var sketch = shape->GetAttribute("Profile")->GetSpecObject();
  const QORMathTransformation faces = FrameOfAxis(AxisOf(sketch)).Inverse() * FrameOf(PlaneOfFaces(shape));
  const Footing footing(standing, faces * FrameOf(end->GetMathPlane()).Inverse() * FrameOfAxis(AxisOf(standing)));
  const std::optional<double> way = KeepsUpright(before, now) ? std::nullopt : std::optional(0.);
  QORMathVector motion;
  int number = 0;
  for (const QORMathVector2D& axis : AxesOf(before)) {
    const QORMathVector along(axis.GetX(), axis.GetY(), 0);
    motion = motion + footing.Follow(number++, along, {before, axis}, {now, axis}, way) * along;
  }
  return QORMathTransformation(motion);
}

// What stands on an end goes with the figure of that end, here as far as this is beyond the whole drawing. Walls are
// followed by those who stand on them.
static void TakeEndsAlong(const QORISpecObject_var& sketch, const QORISpecObject_var& shape, const Drawings& drawings,
                          bool isPlaced) {
  const QORIShapeFeatureProperties_var kind = shape;
  if (!kind || !shape->GetAttribute(SteadyFaces)->GetInteger()) return;
  const QORMathTransformation whole = MotionOf(drawings);
  for (const QORISpecObject_var& standing : SketchesOn(shape)) {
    const Drawings figure = FigureBelow(standing, shape, sketch, drawings);
    if (figure.empty() || figure.back().empty()) continue;
    Flush(qor::Guard([&] {  // what is lost is told when it is built
      const QORPlane_var end = PlaneOf(FaceBelow(standing));
      const bool remembers = isPlaced && end && !Turns(whole) && !Turns(MotionOf(figure));
      const QORMathTransformation within =
          remembers ? whole.Inverse() * MotionOn(standing, end, shape, figure) : MotionWithin(drawings, figure);
      if (!IsStill(within)) Carry(standing, CarriedToEnd(InSpace(within, sketch), shape, FaceBelow(standing)));
    }));
  }
}

// The carrier is about to turn, with what stands on its shapes. Dimensions to other ones could not hold askew: who has
// them is only shifted.
static void KeepDirections(const QORISpecObject_var& carrier, const QORMathTransformation& turn,
                           const QORISpecObject_var& sketch) {
  for (const QORISpecAttribute_var& profile : qor::LinksTo(sketch, QORISpecObject::ClassName(), "Profile"))
    for (const QORISpecObject_var& standing : SketchesOn(profile->GetOwner()))
      Flush(qor::Guard([&] {  // what is lost is told when it is built
        const QORMathTransformation motion = CarriedToEnd(turn, profile->GetOwner(), FaceBelow(standing));
        const QORMathVector normal = FrameOfAxis(AxisOf(standing)).GetMatrix().GetThirdColumn();
        if ((motion * normal - normal).Norm() > 1e-6) return;  // its face turns to another side
        if (!IsTiedBeside(carrier, standing)) return KeepDirections(carrier, turn, standing);
        const QORMathPoint place = PlaceOfDrawing(standing);
        Carry(standing, motion.Inverse() * QORMathTransformation(motion * place - place));
      }));
}

// A direction along which it measures does not count.
template <class Kind>
static bool HasChosen(Kind isOfKind, const Constraint& constraint) {
  for (int i = 0; constraint.relation && i < constraint.relation->chosen; ++i)
    if (auto& element = constraint.elements[std::size_t(i)]; element && isOfKind(element)) return true;
  return false;
}

static bool IsTiedToAxis(const QORISpecObject_var& sketch) {
  return std::ranges::any_of(qor::ChildrenOf(sketch, QORI2DConstraint::ClassName()),
                             [](auto& child) { return HasChosen(IsPartOfAxis, ReadConstraint(child)); });
}

// Whether its axis or geometry from outside tells the place of the drawing, by more than a direction.
static bool IsPlaced(const QORISpecObject_var& sketch) {
  auto isOutside = [](auto& element) { return IsPartOfAxis(element) || QORI2DImportedGeometry_var(element); };
  return std::ranges::any_of(qor::ChildrenOf(sketch, QORI2DConstraint::ClassName()), [&](auto& child) {
    const Constraint constraint = ReadConstraint(child);
    return constraint.drives && HasChosen(isOutside, constraint) && !constraint.relation->Has(Relation::Directs);
  });
}

static void Shift(const QORISpecObject_var& element, const QORMathVector2D& way) {
  const Numbers reference = Reference::Of(element);
  WriteDrawn(element, Shifted(ReadDrawn(element), way).numbers);
  Reference::Remember(element, Shifted({ShapeOf(reference), reference}, way).numbers);
  element->SetUpToDate(1);
}

void TakeAxisAlong(const QORISpecObject_var& sketch, const Drawings& settled) {
  const auto profiles = qor::LinksTo(sketch, QORISpecObject::ClassName(), "Profile");
  if (settled.empty() || !profiles.Size()) return;
  // One that is free may lie anywhere, and only the reference tells how far it went.
  const bool isPlaced = IsPlaced(sketch);
  const Drawings drawings = isPlaced ? Drawings{settled.front(), settled.back()} : settled;
  const Drawings outlines = Only(IsInProfile, sketch, drawings);  // points and axes bound no solid, and may stay
  for (const QORISpecAttribute_var& profile : profiles) TakeEndsAlong(sketch, profile->GetOwner(), outlines, isPlaced);
  const QORMathTransformation motion = MotionOf(outlines);
  if (IsStill(motion)) return;
  const QORISpecObject_var axis = AxisOf(sketch);
  const QORMathTransformation inSpace = InSpace(motion, sketch);
  if (Turns(motion)) KeepDirections(sketch, inSpace, sketch);
  TakeAwaitingAlong(sketch, inSpace);
  const bool wentAsOne = IsStill(motion.Inverse() * MotionOf(drawings));
  if (Turns(motion) || !wentAsOne || IsTiedToAxis(sketch)) return MoveFaces(sketch, motion);
  const QORMathVector2D back(-motion.GetVector().GetX(), -motion.GetVector().GetY());
  for (const QORISpecObject_var& element : qor::DescendantsOf(sketch))
    if (!IsPartOfAxis(element) && ReadDrawn(element)) Shift(element, back);
  Reference::RememberOrigin(sketch, Shifted({Drawn::Point, Reference::OriginOf(sketch)}, back).numbers);
  PullAxis(axis, inSpace);
  axis->Build();
  axis->SetUpToDate(1);
}
}  // namespace neighbours
