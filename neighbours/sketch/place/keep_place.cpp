#include "neighbours/sketch/place/keep_place.h"

#include <algorithm>
#include <cmath>
#include <functional>
#include <map>
#include <vector>

#include "NumKit/QORMathBox.h"
#include "NumKit/QORMathPlane.h"
#include "PartKernel/brep/QORMfBRepServices.h"
#include "PartKernel/interfaces/QORIMfBRep.h"
#include "PartKernel/selection/face_keywords.h"
#include "features/QORIDescendants.h"
#include "geometry/QORCell.h"
#include "geometry/QORDistanceMin.h"
#include "geometry/extent.h"
#include "knowledge/outside/QORISketch.h"
#include "naming/QORBrpAnalyseImpact.h"
#include "naming/QORBrpScope.h"
#include "naming/label_feature.h"
#include "neighbours/shapes/lead_from_face.h"
#include "neighbours/shapes/makers.h"
#include "neighbours/sketch/feature/QORSktConstraint.h"
#include "neighbours/sketch/feature/Reference.h"
#include "neighbours/sketch/feature/elements.h"
#include "neighbours/sketch/feature/projection.h"
#include "neighbours/sketch/place/position.h"
#include "neighbours/sketch/place/shape_below.h"
#include "neighbours/sketch/settling/join_ends.h"
#include "system/errors.h"

namespace neighbours {
QORMathTransformation Sideways() { return QORMathTransformation(QORMathPlane(QORMathO, QORMathJ, QORMathK)); }

using qor::naming::Label;

static constexpr const char* TurnsMade = "Turns";

namespace {
// A sketch and what stands on the shapes that are drawn from it.
class Turning {
 public:
  explicit Turning(const QORISpecObject_var& sketch) { Add(sketch); }

  static Turning UsersOf(const QORISpecObject_var& shape) {
    Turning users;
    users.AddUsers(shape);
    return users;
  }

  bool IsTied() const;  // any of them, to geometry that is none of theirs
  bool IsTied(const QORISpecObject_var& sketch) const;
  void Run(const QORMathTransformation& mirror) const;                         // where that carries them
  void RunAlone(const QORMathTransformation& mirror) const;                    // only the sketch itself goes there
  void Rename(const std::function<const Label*(const Label*)>& change) const;  // what was picked on the shapes
  void LeadRims(const std::map<const Label*, const Label*>& faces) const;      // from each of them to another one
  void MoveAwaiting(const QORMathTransformation& motion) const;                // those that still await their place
  void Carry(const QORMathTransformation& motion) const;

 private:
  Turning() = default;
  void Add(const QORISpecObject_var& sketch);
  void AddUsers(const QORISpecObject_var& shape);
  bool Has(const QORISpecObject_var& source) const;

  QORListValQORISpecObject_var sketches, shapes, selections;
};

const Label* LabelOf(const QORIMfBRep_var& selection) {
  return selection ? qor::naming::ReadLabelFeature(selection->GetLabel()) : nullptr;
}

// Whether the face or edge was made by the shape, or from what it made.
bool IsOf(const QORIMfBRep_var& selection, const QORISpecObject_var& shape) {
  auto* label = LabelOf(selection);
  if (!label) return false;
  auto comesFrom = [number = QORMfGetDiezele(shape)](auto* node) {
    return std::ranges::count(qor::naming::Tags(node), number) > 0;
  };
  return label->kind == Label::Node ? comesFrom(label) : std::ranges::any_of(label->parts, comesFrom);
}

void Turning::Add(const QORISpecObject_var& sketch) {
  sketches.Append(sketch);
  for (const QORISpecAttribute_var& profile : qor::LinksTo(sketch, QORISpecObject::ClassName(), "Profile"))
    AddUsers(profile->GetOwner());
}

void Turning::AddUsers(const QORISpecObject_var& shape) {
  shapes.Append(shape);
  QORListPtrQORISpecObject users;
  QORBrpAnalyseImpact(shape, users);
  for (QORISpecObject* owned : users) {
    QORISpecObject_var user = qor::Take(owned), father = user->GetFather();
    if (!QORIMfBRep_var(user)) continue;
    selections.AppendOnce(user);
    bool isSupport = QORISketch_var(father) && AxisOf(father)->GetAttribute("GenerElts")->GetSpecObject() == user;
    if (isSupport && IsOf(user, shape) && !sketches.Locate(father)) Add(father);
  }
}

bool Turning::Has(const QORISpecObject_var& source) const {
  if (!QORIMfBRep_var(source)) return source && sketches.Locate(SketchAround(source));
  return std::ranges::any_of(shapes, [&](const QORISpecObject_var& shape) { return IsOf(source, shape); });
}

bool Turning::IsTied(const QORISpecObject_var& sketch) const {
  return std::ranges::any_of(ListSources(sketch), [&](const QORISpecAttribute_var& link) {
    const QORISpecObject_var source = link->GetSpecObject();
    return IsInPartOf(sketch, source) && !Has(source);
  });
}

bool Turning::IsTied() const {
  return std::ranges::any_of(sketches, [this](const QORISpecObject_var& sketch) { return IsTied(sketch); });
}

void TurnOver(const QORISpecObject_var& sketch, const QORMathTransformation& mirror, int way) {
  QORISpecObject_var axis = AxisOf(sketch);
  auto before = LastFrame(axis);
  if (!before) return;
  TurnAxis(axis, mirror * *before * Sideways());
  axis->GetAttribute(TurnsMade)->SetInteger(TurnsOf(sketch) ^ way);
  const Drawn upright{Drawn::Line, {0, 0, 0, 1}};
  for (const QORISpecObject_var& element : qor::DescendantsOf(sketch)) {
    if (IsPartOfAxis(element) || !ReadDrawn(element)) continue;
    const Numbers reference = Reference::Of(element);
    Mirror(element, upright);
    Reference::Remember(element, Mirrored({ShapeOf(reference), reference}, upright).numbers);
  }
  Reference::RememberOrigin(sketch, Mirrored({Drawn::Point, Reference::OriginOf(sketch)}, upright).numbers);
}

void Turning::Run(const QORMathTransformation& mirror) const {
  for (const QORISpecObject_var& sketch : sketches) TurnOver(sketch, mirror, Turned::WithUsers);
  for (const QORISpecObject_var& shape : shapes)  // one that is dropped tells where its form lies in the sketch
    if (QORISpecAttribute_var place = shape->GetAttribute("_TmpTransfo"); place && place->Size())
      place->SetDouble(-place->GetDouble(1), 1);
  Rename(qor::naming::Mirrored);
}

void Turning::Carry(const QORMathTransformation& motion) const {
  for (const QORISpecObject_var& sketch : sketches)
    if (auto before = LastFrame(AxisOf(sketch))) AwaitPlace(AxisOf(sketch), motion * *before);
}

// The faces that the others stand on count from the sketch.
void Turning::RunAlone(const QORMathTransformation& mirror) const {
  Carry(QORMathTransformation());
  TurnOver(sketches[1], mirror, Turned::Alone);
}

void Turning::Rename(const std::function<const Label*(const Label*)>& change) const {
  for (const QORISpecObject_var& selection : selections)
    if (Has(selection)) QORMfRename(selection, change(LabelOf(selection)));
}

// What lies on none of the faces is an end of the shapes there, or gone.
void Turning::LeadRims(const std::map<const Label*, const Label*>& faces) const {
  const auto lead = [&](auto* label) { return qor::naming::Exchanged(label, faces); };
  for (const QORISpecObject_var& selection : selections)
    if (Has(selection) && lead(LabelOf(selection)) == LabelOf(selection)) QORMfTakeRoundEnd(selection);
  Rename(lead);
}

void Turning::MoveAwaiting(const QORMathTransformation& motion) const {
  for (const QORISpecObject_var& sketch : sketches) MoveAwaitedPlace(AxisOf(sketch), motion);
}

// Halfway between both planes. It carries one onto the other.
QORMathTransformation MirrorBetween(const QORMathTransformation& before, const QORMathTransformation& after) {
  QORMathVector normal = after.GetMatrix().GetThirdColumn(), way = normal - before.GetMatrix().GetThirdColumn();
  double distance = (after.GetVector() - before.GetVector()) * normal / (way * normal);
  return {QORMathO + (before.GetVector() + distance / 2 * way), way};
}
}  // namespace

int TurnsOf(const QORISpecObject_var& sketch) { return AxisOf(sketch)->GetAttribute(TurnsMade)->GetInteger(); }

bool IsTied(const QORISpecObject_var& sketch) { return Turning(sketch).IsTied(); }

bool IsTiedBeside(const QORISpecObject_var& carrier, const QORISpecObject_var& sketch) {
  return Turning(carrier).IsTied(sketch);
}

bool GoesThroughTo(const QORISpecObject_var& sketch, const QORIMfBRep_var& face) {
  auto profiles = qor::LinksTo(sketch, QORISpecObject::ClassName(), "Profile");
  return profiles.Size() && std::ranges::all_of(profiles, [&](const QORISpecAttribute_var& profile) {
           return Reaches(profile->GetOwner(), face);
         });
}

// What stands on a face looks the same to whoever comes round to the other side and drops it there. Only a slot that
// goes through has been seen from there before.
static bool TurnsWithFace(const QORISpecObject_var& sketch) {
  const bool isCopy = !PlaneOf(AxisOf(sketch));
  return isCopy && StandsOnFace(sketch) && !IsCopyOfThrough(sketch->GetFather());
}

Side SideOf(const QORISpecObject_var& sketch, const QORMathTransformation& before, const QORMathTransformation& now) {
  const bool isTied = IsTied(sketch);
  const double alike = isTied ? 0.5 : 1 - QOREpsg;
  const double facing = before.GetMatrix().GetThirdColumn() * now.GetMatrix().GetThirdColumn();
  if (std::abs(facing) < alike) return Side::Other;
  if (facing > 0) return Side::Front;
  return isTied || !TurnsWithFace(sketch) ? Side::Back : Side::Over;
}

Keeping KeepPlace(const QORISpecObject_var& axis, const QORMathTransformation& frame, const QORIMfBRep_var& face,
                  bool isSeen) {
  auto known = LastFrame(axis);
  const Side side = known ? SideOf(SketchAround(axis), *known, frame) : Side::Other;
  if (side == Side::Other || side == Side::Over) return Keeping::Goes;
  QORMathTransformation before = *known;
  Turning turning(SketchAround(axis));
  if (side == Side::Back && isSeen && GoesThroughTo(SketchAround(axis), face)) {
    turning.RunAlone(MirrorBetween(before, frame));
    return Keeping::TurnsAlone;
  }
  if (side == Side::Back) {
    turning.Run(isSeen ? MirrorBetween(before, frame) : frame * Sideways() * before.Inverse());
    return Keeping::TurnsOver;
  }
  if (!isSeen) return Keeping::Goes;
  before = before * QORMathTransformation(QORMathPlane());  // its back is mirrored onto the front of the other
  AwaitPlace(axis, MirrorBetween(before, frame) * before);
  return Keeping::Stays;
}

// A piece of a face meets the shape as the whole one does.
static const Label* NameOfFace(const QORISpecObject_var& support) {
  auto* label = LabelOf(support);
  return label && label->kind == Label::Piece ? label->parts.front() : label;
}

static std::vector<const Label*> FacesIn(const QORMathTransformation& frame, const QORIGeometricalElement_var& solid,
                                         const QORMathPoint2D& middle) {
  const QORMathPoint place = frame * QORMathPoint(middle.GetX(), middle.GetY(), 0);
  std::map<std::pair<double, double>, std::vector<const Label*>> faces;  // by distance
  for (const QORBrpObject* node : solid->GetScope()->Nodes()) {
    const QORCell_var cell = node->GetAssociatedObject(1);
    if (!cell || cell->GetDimension() != 2) continue;
    const QORMathBox extent = qor::ExtentOf(cell, frame);
    if (std::abs(extent.GetStartPoint().GetZ()) + std::abs(extent.GetEndPoint().GetZ()) > MeantAsOne) continue;
    for (const QORBrpObject* part : node->Origins())  // of a face that was merged from several
      faces[{DistanceTo(place, cell), DistanceTo(place, part->GetAssociatedObject(1))}].push_back(part->Name());
  }
  std::vector<const Label*> names;
  for (const auto& [distance, there] : faces) names.insert(names.end(), there.begin(), there.end());
  return names;
}

Ground GroundOf(const QORISpecObject_var& sketch) {
  const QORISpecObject_var axis = AxisOf(sketch);
  Ground ground{LastFrame(axis), {}};
  const QORIGeometricalElement_var solid = SolidBelow(sketch);
  if (const Label* face = NameOfFace(axis->GetAttribute("GenerElts")->GetSpecObject()))
    ground.faces = {face};
  else if (ground.frame && solid && solid->GetScope())
    ground.faces = FacesIn(*ground.frame, solid, MiddleOfDrawing(sketch));
  return ground;
}

void TakeRimsAlong(const QORISpecObject_var& sketch, const Ground& from) {
  if (!from.frame) return;
  const Ground to = GroundOf(sketch);
  const bool isMoved = to.frame && !(to.frame->Inverse() * *from.frame).IsIdentity();
  if (!isMoved) return;
  std::map<const Label*, const Label*> names;
  if (!from.faces.empty() && !to.faces.empty()) {
    const Label* now = to.faces.front();
    names[now] = from.faces.front();
    for (const Label* before : from.faces) names[before] = now;
  }
  Turning(sketch).LeadRims(names);
}

void TakeAwaitingAlong(const QORISpecObject_var& sketch, const QORMathTransformation& motion) {
  Turning(sketch).MoveAwaiting(motion);
}

void MirrorDrawing(const QORISpecObject_var& sketch, const QORMathTransformation& mirror) {
  Turning(sketch).Run(mirror);
}

void MirrorUsers(const QORISpecObject_var& shape, const QORMathTransformation& mirror) {
  Turning::UsersOf(shape).Run(mirror);
}

void CarryUsers(const QORISpecObject_var& shape, const QORMathTransformation& motion) {
  Turning::UsersOf(shape).Carry(motion);
}

void ExchangeEnds(const QORISpecObject_var& prism) {
  auto number = [&](const QORUnicodeString& end) { return std::to_string(QORMfSyntaxeFsur(prism, end)); };
  Turning::UsersOf(prism).Rename([tag = QORMfGetDiezele(prism), top = number(MfKeyTop), bottom = number(MfKeyBottom)](
                                     auto* label) { return qor::naming::WithEndsExchanged(label, tag, top, bottom); });
}
}  // namespace neighbours
