#include "neighbours/sketch/place/follow_wall.h"

#include <cmath>
#include <cstdlib>
#include <map>
#include <optional>
#include <set>

#include "PartKernel/brep/QORMfBRepServices.h"
#include "PartKernel/import/links/copied_faces.h"
#include "PartKernel/interfaces/QORIBRepAccess.h"
#include "PartKernel/interfaces/QORIGeometricalElement.h"
#include "PartKernel/interfaces/QORIMfBRep.h"
#include "PartKernel/interfaces/QORIShapeFeatureProperties.h"
#include "features/QORIDescendants.h"
#include "features/QORINamingContext.h"
#include "features/stored_values.h"
#include "knowledge/outside/QORI2DAxis.h"
#include "knowledge/outside/QORI2DGeomReport.h"
#include "knowledge/outside/QORISketch.h"
#include "naming/QORBrpAnalyseImpact.h"
#include "naming/QORBrpScope.h"
#include "naming/label_feature.h"
#include "neighbours/catalog.h"
#include "neighbours/shapes/keep_faces.h"
#include "neighbours/sketch/feature/elements.h"
#include "neighbours/sketch/place/Footing.h"
#include "neighbours/sketch/place/keep_place.h"
#include "neighbours/sketch/place/motion_of_drawing.h"
#include "neighbours/sketch/place/position.h"
#include "system/at_load.h"
#include "system/errors.h"

namespace neighbours {
using qor::naming::Label;

// Of an axis the ends of the line from which its wall was drawn, when it was built last. Of a copied wall these and the
// direction of that line in space, when it was copied; of a copied solid those of all its walls.
static constexpr const char *KnownLine = "WallLine", *KnownWalls = "Walls";

namespace {
// The line from which a wall was drawn.
struct WallLine {
  Drawn seen;           // in the plane that faces of the shape count from
  QORMathVector along;  // in space
};

using Numbers = std::vector<double>;
constexpr std::size_t NumbersOfCopy = 7;

// The face itself, or the only wall beside the edge that it was made from, such as a chamfer.
const Label* WallIn(const Label* face) {
  if (!face) return nullptr;
  const Label *source = face->parts.size() == 1 ? face->parts.front() : nullptr, *wall = nullptr;
  if (face->kind == Label::Node && source && source->kind == Label::Node && source->parts.empty()) return face;
  for (const Label* part : face->parts) {
    const Label* found = WallIn(part);
    if (found && wall) return nullptr;
    if (found) wall = found;
  }
  return wall;
}

QORISpecObject_var FindElement(const QORISpecObject_var& sketch, const std::string& name) {
  for (const QORISpecObject_var& element : qor::ChildrenOf(sketch, QORI2DGeomReport::ClassName()))
    if (QORI2DGeomReport_var(element)->GetReportName() == name) return element;
  return nullptr;
}

WallLine SeeLine(const QORISpecObject_var& shape, const QORISpecObject_var& sketch, const Drawn& drawn) {
  const QORMathPlane drawing = PlaneOfAxis(AxisOf(sketch)), faces = PlaneOfFaces(shape);
  auto inSpace = [&](const QORMathPoint2D& end) { return drawing.EvalPoint(end.GetX(), end.GetY()); };
  WallLine line{{Drawn::Line}, inSpace(drawn.At(1)) - inSpace(drawn.At(0))};
  line.along.Normalize();
  for (int end : {0, 1}) {
    const QORMathVector way = inSpace(drawn.At(end)) - faces.GetOrigin();
    line.seen.numbers.push_back(way * faces.GetFirstDirection());
    line.seen.numbers.push_back(way * faces.GetSecondDirection());
  }
  return line;
}

// Copies know their walls by the short names of both, the wall and its line.
template <class Name>
QORUnicodeString NameOf(const Label* wall, Name&& name) {
  return QORUnicodeString(name(*wall) + ' ' + name(*wall->parts.front()));
}

void AppendCopy(Numbers& numbers, const WallLine& line, const QORMathTransformation& place) {
  const QORMathVector along = place * line.along;
  numbers.insert(numbers.end(), line.seen.numbers.begin(), line.seen.numbers.end());
  numbers.insert(numbers.end(), {along.GetX(), along.GetY(), along.GetZ()});
}

// Of the wall that has this name there; a copied face has none.
std::optional<WallLine> ReadCopy(const QORISpecObject_var& copy, const QORUnicodeString& wall = {}) {
  if (!copy) return {};
  const QORISpecAttribute_var walls = copy->GetAttribute(KnownWalls);
  int position = 0;
  while (walls && position < walls->Size() && !(walls->GetString(position + 1) == wall)) ++position;
  const Numbers known = qor::ReadNumbers(copy->GetAttribute(KnownLine));
  if (known.size() < (std::size_t(position) + 1) * NumbersOfCopy) return {};
  const auto at = known.begin() + position * long(NumbersOfCopy);
  return WallLine{{Drawn::Line, {at, at + 4}}, {at[4], at[5], at[6]}};
}

// Nothing when it is none, round, or made by a revolution.
std::optional<WallLine> LineOf(const Label* face, const QORINamingContext_var& context) {
  const Label* wall = WallIn(face);
  if (!wall) return {};
  const QORISpecObject_var shape = QORMfFindSpecObject(wall->tag, context),
                           sketch = QORMfFindSpecObject(wall->parts.front()->tag, context);
  if (shape == sketch) return ReadCopy(shape, NameOf(wall, [](auto& node) { return node.name; }));
  const QORIShapeFeatureProperties_var kind = shape;
  const bool isDrawnStraight = kind && !kind->HasAnAxis() && QORISketch_var(sketch);
  if (!isDrawnStraight || !shape->GetAttribute(SteadyFaces)->GetInteger()) return {};
  const QORISpecObject_var element = FindElement(sketch, wall->parts.front()->name);
  const Drawn drawn = element ? ReadDrawn(element) : Drawn();
  return drawn.shape == Drawn::Line ? std::optional(SeeLine(shape, sketch, drawn)) : std::nullopt;
}

// Of the face that an axis stands on.
std::optional<WallLine> LineBelow(const QORISpecObject_var& support) {
  const QORIMfBRep_var selection = support;
  const QORISpecObject_var label = selection ? selection->GetLabel() : nullptr;
  if (auto line = LineOf(qor::naming::ReadLabelFeature(label), label ? label->GetFeatContainer() : nullptr))
    return line;
  return ReadCopy(selection ? selection->GetSupport() : support);
}

QORMathVector2D Along(const Drawn& line) { return line.Along() / line.At(0).DistanceTo(line.At(1)); }

// Faces count from where the origin is seen on them, so what stands there only goes along across the wall. Along it, it
// keeps its distance to an end that stays; when both move, each counts as much as the other one moves. So it goes with
// the whole wall, and stays where it is while that gets longer on both sides.
double WayAlong(const Drawn& before, const Drawn& now) {
  const QORMathVector2D along = Along(now), formerly = Along(before);
  double ways[2], moved[2];
  for (int end : {0, 1}) {
    const QORMathPoint2D from = before.At(end), to = now.At(end);
    ways[end] = (to - QORMathPoint2D()) * along - (from - QORMathPoint2D()) * formerly;
    moved[end] = std::abs((to - from) * (along + formerly));
  }
  const double sum = moved[0] + moved[1];
  return sum > 0 ? (ways[0] * moved[1] + ways[1] * moved[0]) / sum : ways[0];
}

void WriteCopy(const QORISpecObject_var& copy, const Numbers& numbers) {
  qor::WriteNumbers(copy->AddAttribute(KnownLine, tk_list, tk_double, sp_NEUTRAL), numbers);
}

// Nothing when the feature is no shape that was drawn.
std::optional<int> TurnsOfShape(int number, const QORINamingContext_var& context) {
  const QORISpecObject_var shape = QORMfFindSpecObject(number, context);
  const QORISpecAttribute_var profile = shape ? shape->GetAttribute("Profile") : nullptr;
  const QORISketch_var sketch = profile ? profile->GetSpecObject() : nullptr;
  return sketch ? std::optional(TurnsOf(sketch)) : std::nullopt;
}

// Of the first shape that has part in the face.
int TurnsBelow(const Label* face, const QORINamingContext_var& context) {
  for (const int number : face ? Tags(face) : std::vector<int>())
    if (const auto turns = TurnsOfShape(number, context)) return *turns;
  return 0;
}

// Walls that another sketch draws from now on take nothing along.
void KeepOutline(const QORISpecObject_var& copy, const Label* wall) {
  const QORISpecAttribute_var outline = copy->AddAttribute("Outline", tk_integer, sp_NEUTRAL);
  const int before = outline->GetInteger(), now = wall ? wall->parts.front()->tag : 0;
  if (before == now) return;
  outline->SetInteger(now);
  if (!before) return;  // nothing is drawn there yet, or an earlier version copied it
  for (const QORISpecAttribute_var& support : qor::LinksTo(copy, QORI2DAxis::ClassName(), "GenerElts"))
    ForgetWall(support->GetOwner());
}

// Another part has a copy of the face, which does not tell where that comes from. It changes only when it is copied
// again, so nobody has to open the source for this.
void KeepFace(const QORISpecObject_var& copy, const QORIBRepAccess_var& face, const QORMathTransformation& place) {
  Numbers numbers;
  Flush(qor::Guard([&] {
    const QORISpecObject_var shape = face->GetSelectingFeature();
    if (!shape || !face->IsBRepElementType(ElementType::Face)) return;
    const Label* label = qor::naming::Parse(face->GetExtendedLabel().ToUtf8());
    const QORISpecAttribute_var turns = copy->AddAttribute("Turns", tk_integer, sp_NEUTRAL);
    const int before = turns->GetInteger(), now = TurnsBelow(label, shape->GetFeatContainer());
    FollowCopiedFace(copy, face, place, before ^ now);
    turns->SetInteger(now);
    KeepOutline(copy, WallIn(label));
    const auto line = LineOf(label, shape->GetFeatContainer());
    if (line) AppendCopy(numbers, *line, place);
  }));
  WriteCopy(copy, numbers);
}

using TurnCounts = std::map<int, int>;  // of all shapes in a source, by their numbers

TurnCounts TurnsIn(const QORISpecObject_var& source) {
  std::set<int> features;
  for (const QORBrpObject* node : QORIGeometricalElement_var(source)->GetScope()->Nodes())
    for (const QORBrpObject* origin : node->Origins())
      for (const int feature : Tags(origin->Name())) features.insert(feature);
  TurnCounts all;
  for (const int feature : features)
    if (const auto turns = TurnsOfShape(feature, source->GetFeatContainer())) all[feature] = *turns;
  return all;
}

// Nodes of a copied solid begin with the number that their feature has in the source. Of these, the first shape; or 0.
int ShapeAbroad(const Label* face, const TurnCounts& shapes) {
  if (!face) return 0;
  const int feature = face->kind == Label::Node ? std::atoi(face->name.c_str()) : 0;
  if (shapes.contains(feature)) return feature;
  for (const Label* part : face->parts)
    if (const int found = ShapeAbroad(part, shapes)) return found;
  return 0;
}

// Who stands on a shape that was turned since the last copy goes along.
void FollowTurned(const QORISpecObject_var& copy, const TurnCounts& before, const TurnCounts& now) {
  QORListPtrQORISpecObject users;
  QORBrpAnalyseImpact(copy, users);
  for (QORISpecObject* owned : users) {
    const QORISpecObject_var user = qor::Take(owned), sketch = user->GetFather();
    const QORISpecObject_var axis = QORISketch_var(sketch) ? AxisOf(sketch) : nullptr;
    if (!axis || !(axis->GetAttribute("GenerElts")->GetSpecObject() == user)) continue;
    const int shape = ShapeAbroad(qor::naming::ReadLabelFeature(QORIMfBRep_var(user)->GetLabel()), now);
    const int turns = before.contains(shape) ? before.at(shape) ^ now.at(shape) : 0;
    if (turns) FollowCopiedSolid(axis, copy, turns);
  }
}

void KeepTurns(const QORISpecObject_var& copy, const QORISpecObject_var& source) {
  const QORISpecAttribute_var known = copy->AddAttribute("ShapeTurns", tk_list, tk_integer, sp_NEUTRAL);
  TurnCounts before;
  for (int i = 1; i < known->Size(); i += 2) before[known->GetInteger(i)] = known->GetInteger(i + 1);
  const TurnCounts now = TurnsIn(source);
  if (now == before) return;  // mostly
  FollowTurned(copy, before, now);
  known->ClearValue();
  for (const auto& [feature, made] : now)
    for (const int number : {feature, made}) known->SetInteger(number, known->Size() + 1);
}

// So does one that builds on a copy of the solid, whose walls tell their names in the source.
void KeepLines(const QORISpecObject_var& copy, const QORISpecObject_var& source, const QORMathTransformation& place) {
  const QORIGeometricalElement_var solid = source;
  if (source->GetFeatContainer() == copy->GetFeatContainer() || !solid->GetScope()) return;
  Flush(qor::Guard([&] { KeepTurns(copy, source); }));
  std::set<const Label*> walls;
  for (const QORBrpObject* node : solid->GetScope()->Nodes())
    for (const QORBrpObject* origin : node->Origins())
      if (const Label* wall = WallIn(origin->Name())) walls.insert(wall);
  Numbers numbers;
  QORISpecAttribute_var names = copy->AddAttribute(KnownWalls, tk_list, tk_string, sp_NEUTRAL);
  names->ClearValue();
  for (const Label* wall : walls)
    Flush(qor::Guard([&] {
      const auto line = LineOf(wall, source->GetFeatContainer());
      if (!line) return;
      AppendCopy(numbers, *line, place);
      names->SetString(NameOf(wall, [](auto& node) { return qor::naming::NameAbroad(node.tag, node.name); }),
                       names->Size() + 1);
    }));
  WriteCopy(copy, numbers);
}
}  // namespace

void ForgetWall(const QORISpecObject_var& axis) { axis->GetAttribute(KnownLine)->ClearValue(); }

void FollowWall(const QORISpecObject_var& axis) {
  const auto line = LineBelow(axis->GetAttribute("GenerElts")->GetSpecObject());
  if (!line) return;
  QORISpecAttribute_var known = axis->GetAttribute(KnownLine);
  const Drawn before{Drawn::Line, qor::ReadNumbers(known)}, &now = line->seen;
  if (before.numbers == now.numbers) return;
  if (before.numbers.size() == now.numbers.size()) {
    const QORMathTransformation fromSpace = SupportFrame(axis).Inverse();
    const Footing footing(SketchAround(axis), fromSpace * FrameOfAxis(axis));
    const Footing::Shape from{{before}, Along(before)}, to{{now}, Along(now)};
    const double way = footing.Follow(0, fromSpace * line->along, from, to, WayAlong(before, now));
    PullAxis(axis, QORMathTransformation(way * line->along));
  }
  qor::WriteNumbers(known, now.numbers);
}

QOR_AT_LOAD {
  GetFaceCopied() = KeepFace;
  GetSolidCopied() = KeepLines;
};
}  // namespace neighbours
