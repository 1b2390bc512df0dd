// Adding, removing and intersecting bodies.
#include <BOPTools_AlgoTools3D.hxx>
#include <BRepAdaptor_Surface.hxx>
#include <BRepAlgoAPI_BooleanOperation.hxx>
#include <BRepBndLib.hxx>
#include <BRepBuilderAPI_MakeVertex.hxx>
#include <BRepCheck_Shell.hxx>
#include <BRepClass3d_SolidClassifier.hxx>
#include <BRepClass_FaceClassifier.hxx>
#include <BRepTools_History.hxx>
#include <BRepTools_ReShape.hxx>
#include <BRep_ListOfCurveRepresentation.hxx>
#include <BRep_Tool.hxx>
#include <Bnd_Box.hxx>
#include <IntTools_Context.hxx>
#include <ShapeBuild_ReShape.hxx>
#include <ShapeUpgrade_ShapeDivideAngle.hxx>
#include <ShapeUpgrade_UnifySameDomain.hxx>
#include <TopExp.hxx>
#include <TopExp_Explorer.hxx>
#include <TopTools_IndexedDataMapOfShapeListOfShape.hxx>
#include <TopTools_MapOfShape.hxx>
#include <TopoDS.hxx>
#include <TopoDS_Compound.hxx>
#include <TopoDS_Iterator.hxx>
#include <array>
#include <optional>
#include <set>
#include <unordered_set>

#include "NumKit/QORMathLine.h"
#include "NumKit/QORMathTransformation.h"
#include "geometry/QORBodyOperations.h"
#include "geometry/QORSphere.h"
#include "geometry/QORTransfoManager.h"
#include "geometry/kernel/kernel.h"
#include "geometry/kernel/original.h"
#include "geometry/kernel/own_surfaces.h"
#include "geometry/kernel/patience.h"
#include "geometry/operators/continuations.h"
#include "geometry/operators/mass.h"
#include "geometry/operators/near_misses.h"
#include "geometry/operators/origins.h"
#include "geometry/operators/reach.h"
#include "geometry/operators/seams.h"
#include "geometry/operators/soundness.h"

namespace qor {
using namespace kernel;

static constexpr BOPAlgo_Operation operations[] = {BOPAlgo_FUSE, BOPAlgo_CUT, BOPAlgo_COMMON};  // as in Combination

namespace {
// What the kernel gets, and what is known of it: the volume of the body it is a part of.
struct Operand {
  explicit Operand(QORZRKBody& body) : Operand(body, body.shape) {}

  Operand(QORZRKBody& body, const TopoDS_Shape& part)
      : shape(part), volume(VolumeOf(body)), solids(body.Table()[3].size()) {}

  // Solids turned inside out reach to infinity. A single one tells by its volume.
  bool MayBeInverted() const { return solids > 1 || !(volume > 0); }

  const TopoDS_Shape shape;
  const double volume;
  const std::size_t solids;
};
}  // namespace

static void Build(BRepAlgoAPI_BooleanOperation& operation, Combination how, const Operand& body, const Operand& tool,
                  double gap) {
  TopTools_ListOfShape bodies, tools;
  bodies.Append(body.shape);
  tools.Append(tool.shape);
  operation.SetArguments(bodies);
  operation.SetTools(tools);
  operation.SetOperation(operations[int(how)]);
  operation.SetCheckInverted(body.MayBeInverted() || tool.MayBeInverted());
  operation.SetFuzzyValue(gap);
  operation.SetNonDestructive(true);  // the cells of the operands stay as they are
  Shielded([&] { operation.Build(); });
}

// What the bodies share and what they do not must add up. Where faces of one touch each other, as those of a boss at a
// wall, the kernel does not find what is shared; but then the result may have lost the whole tool.
static bool IsConfirmed(Combination how, const Operand& body, const Operand& tool, double gap,
                        const TopoDS_Shape& result) {
  auto growth = [](const TopoDS_Shape& from, const TopoDS_Shape& to) { return Growth(from, to, 1e-8); };
  const double change = growth(body.shape, result);
  if (how == Combination::Remove && PartsOf(result, TopAbs_SOLID).size() == body.solids &&
      std::abs(change + growth(TopoDS_Compound(), tool.shape)) <= 1e-6 * tool.volume)
    return true;
  auto rest = MakeAlgorithm<BRepAlgoAPI_BooleanOperation>();
  Build(*rest, how == Combination::Intersect ? Combination::Remove : Combination::Intersect, body, tool, gap);
  if (OutcomeOf(*rest) == Outcome::Failed) return false;
  double expected = -growth(TopoDS_Compound(), rest->Shape());
  if (how == Combination::Add) expected += growth(TopoDS_Compound(), tool.shape);
  return std::abs(change - expected) <= 1e-6 * body.volume;
}

// Solids that only touch along a line make the kernel turn one of them inside out, without any warning.
static bool IsPossible(Combination how, double body, double tool, double result) {
  double slack = 1e-3 * (body + tool);
  auto isBetween = [&](double low, double high) { return result > low - slack && result < high + slack; };
  switch (how) {
    case Combination::Add:
      return isBetween(std::max(body, tool), body + tool);
    case Combination::Remove:
      return isBetween(body - tool, body);
    default:
      return isBetween(0, std::min(body, tool));
  }
}

namespace {
// A result of the kernel and what it came from.
struct Step {
  TopoDS_Shape shape;
  double volume;
  Handle(BRepTools_History) history = new BRepTools_History;
  std::optional<bool> hasContinuations = {};
};

// What lies in a solid, and what beside it. Of a place on a round face the kernel may tell either: how far it is from
// the faces decides. It also errs where the line along which it looks only touches a hole, and the order of the faces
// decides which line that is: a place just beside must lie there, too.
class Space {
 public:
  explicit Space(const TopoDS_Shape& solid) : faces(Together(PartsOf(solid, TopAbs_FACE))), side(solid) {}

  bool Has(TopAbs_State where, const gp_Pnt& place, double leeway) {
    const gp_Vec aside = leeway / 2 * gp_Vec(gp_Dir(1, 2, 3));
    return Lies(where, place, leeway) && !AreWithin(leeway, BRepBuilderAPI_MakeVertex(place).Vertex(), faces) &&
           Lies(where, place.Translated(aside), leeway / 2);
  }

 private:
  bool Lies(TopAbs_State where, const gp_Pnt& place, double leeway) {
    side.Perform(place, leeway);
    return side.State() == where;
  }

  TopoDS_Shape faces;
  BRepClass3d_SolidClassifier side;
};

// Lines and points within faces that bound nothing. The kernel leaves them where a curved face only touches a flat one.
std::vector<TopoDS_Shape> TracesIn(const TopoDS_Shape& shape) {
  std::vector<TopoDS_Shape> traces;
  for (auto& face : PartsOf(shape, TopAbs_FACE))
    for (TopoDS_Iterator part(face); part.More(); part.Next()) {
      TopExp_Explorer border(part.Value(), TopAbs_EDGE);
      while (border.More() && border.Current().Orientation() == TopAbs_INTERNAL) border.Next();
      if (!border.More()) traces.push_back(part.Value());
    }
  return traces;
}

void Remove(const std::vector<TopoDS_Shape>& traces, Step& step) {
  if (traces.empty()) return;
  Handle(BRepTools_ReShape) removal = new BRepTools_ReShape;
  for (auto& trace : traces) removal->Remove(trace);
  step.shape = removal->Apply(step.shape);
  step.history->Merge(removal->History());
}

// Where no face of the result may lie, as seen from the body and from the tool.
std::array<TopAbs_State, 2> WrongStates(Combination how) {
  return {how == Combination::Add ? TopAbs_IN : TopAbs_OUT, how == Combination::Intersect ? TopAbs_OUT : TopAbs_IN};
}

// Faces that nearly meet, or leave a trace, may graze each other. There the kernel may lose a piece of the line in
// which they cross. Then it takes what lies inside the other solid for something that touches it from outside, without
// any warning. What lies no deeper than a gap that was closed does touch it.
bool IsMisplaced(Combination how, const Operand& body, const Operand& tool, double gap,
                 BRepAlgoAPI_BooleanOperation& operation) {
  TopTools_MapOfShape untouched;  // faces with no other edges lie where they did
  for (auto* operand : {&body, &tool}) TopExp::MapShapes(operand->shape, untouched);
  for (auto& edge : operation.SectionEdges()) untouched.Remove(edge);
  Space spaces[] = {Space(body.shape), Space(tool.shape)};
  const auto wrong = WrongStates(how);
  Handle(IntTools_Context) context = new IntTools_Context;
  for (auto& face : PartsOf(operation.Shape(), TopAbs_FACE)) {
    auto edges = PartsOf(face, TopAbs_EDGE);
    gp_Pnt inside;
    gp_Pnt2d parameters;
    if (std::ranges::all_of(edges, [&](auto& edge) { return untouched.Contains(edge); }) ||
        BOPTools_AlgoTools3D::PointInFace(TopoDS::Face(face), inside, parameters, context))
      continue;
    for (int i : {0, 1})
      if (spaces[i].Has(wrong[i], inside, gap + Precision::Confusion())) return true;
  }
  return false;
}

// Whether some place of an even net on the face is as asked.
template <class Question>
bool HasPlace(const TopoDS_Face& face, int steps, Question&& isAsAsked) {
  const BRepAdaptor_Surface surface(face);
  const double u = surface.FirstUParameter(), v = surface.FirstVParameter();
  for (int i = 0; i < steps * steps; ++i) {
    const gp_Pnt2d at(u + (i % steps + 0.5) / steps * (surface.LastUParameter() - u),
                      v + (i / steps + 0.5) / steps * (surface.LastVParameter() - v));
    if (BRepClass_FaceClassifier(face, at, Precision::PConfusion()).State() == TopAbs_IN &&
        isAsAsked(surface.Value(at.X(), at.Y())))
      return true;
  }
  return false;
}

// Whether some place on the tool lies there.
bool Reaches(const TopoDS_Shape& tool, TopAbs_State where, const TopoDS_Shape& body) {
  const auto faces = PartsOf(tool, TopAbs_FACE);
  const int steps = std::clamp(int(std::sqrt(2000. / double(faces.size()))), 2, 12);  // many faces need few places each
  Space space(body);
  return std::ranges::any_of(faces, [&](const TopoDS_Shape& face) {
    return HasPlace(TopoDS::Face(face), steps,
                    [&](const gp_Pnt& place) { return space.Has(where, place, Resolution); });
  });
}

struct RoundFace {
  TopoDS_Face face;
  Bnd_Box room;

  bool Meets(const std::vector<RoundFace>& others) const {
    return std::ranges::any_of(others, [&](auto& other) { return !room.IsOut(other.room); });
  }
};

std::vector<RoundFace> RoundFacesOf(const TopoDS_Shape& shape) {
  std::vector<RoundFace> faces;
  for (auto& part : PartsOf(shape, TopAbs_FACE))
    if (BRepAdaptor_Surface(TopoDS::Face(part), false).GetType() != GeomAbs_Plane) {
      faces.push_back({TopoDS::Face(part), {}});
      BRepBndLib::Add(part, faces.back().room);
    }
  return faces;
}

// Where round faces touch, the kernel may miss that they also cross, and leave them uncut without any warning. Then
// some places on them lie deep within what should have cut them off.
bool IsUncut(Combination how, const Operand& body, const Operand& tool, const TopoDS_Shape& result) {
  constexpr double Deep = 1e-2;
  const std::vector<RoundFace> before[] = {RoundFacesOf(body.shape), RoundFacesOf(tool.shape)};
  if (before[0].empty() || before[1].empty()) return false;
  std::vector<RoundFace> faces = RoundFacesOf(result);
  std::erase_if(faces, [&](auto& one) { return !one.Meets(before[0]) || !one.Meets(before[1]); });
  if (faces.empty()) return false;
  const int steps = std::min(3, int(std::sqrt(2000. / double(faces.size()))));  // many faces must not take long
  Space spaces[] = {Space(body.shape), Space(tool.shape)};
  const auto wrong = WrongStates(how);
  auto isWrong = [&](const gp_Pnt& place) {
    return spaces[0].Has(wrong[0], place, Deep) || spaces[1].Has(wrong[1], place, Deep);
  };
  return std::ranges::any_of(faces, [&](auto& one) { return HasPlace(one.face, steps, isWrong); });
}

// The kernel may take a ball on the end of a bar for a part of that, and leave it out without any warning. Then the
// other one is the whole result, though some place on this one should have changed it.
bool IsOneLeftOut(Combination how, const Operand& body, const Operand& tool, const TopoDS_Shape& result,
                  double growth) {
  auto isNone = [least = std::min(body.volume, tool.volume)](double more) { return std::abs(more) < 1e-9 * least; };
  if (how == Combination::Intersect) return false;
  if (isNone(growth)) return Reaches(tool.shape, how == Combination::Add ? TopAbs_OUT : TopAbs_IN, body.shape);
  // Where the result is much larger than the tool, it would take long to sum up what they differ in.
  return how == Combination::Add && body.volume + growth < 1.001 * tool.volume && isNone(Growth(tool.shape, result)) &&
         Reaches(body.shape, TopAbs_OUT, tool.shape);
}

// Only bodies that nearly meet have a gap. It tells up to where they are joined: 0 leaves them as they were drawn.
Step Combine(Combination how, const Operand& body, const Operand& tool, std::optional<double> gap) {
  const double leeway = gap.value_or(0);
  auto operation = MakeAlgorithm<BRepAlgoAPI_BooleanOperation>();
  Build(*operation, how, body, tool, leeway);
  Outcome outcome = OutcomeOf(*operation);
  if (outcome == Outcome::Failed) RaiseOperator("The bodies could not be combined");
  if (PartsOf(operation->Shape(), TopAbs_VERTEX).empty()) RaiseOperator("Nothing is left of the body");
  double before = body.volume, growth = Growth(body.shape, operation->Shape()), after = before + growth;
  bool areSolids = body.solids && tool.solids;
  bool isRight = outcome == Outcome::Done || (areSolids && IsConfirmed(how, body, tool, leeway, operation->Shape()));
  if (areSolids) Shielded([&] { isRight &= !IsOneLeftOut(how, body, tool, operation->Shape(), growth); });
  if (!isRight || (areSolids && !IsPossible(how, before, tool.volume, after)))
    RaiseOperator("The bodies could not be combined");
  bool isUncut = false;
  if (areSolids) Shielded([&] { isUncut = IsUncut(how, body, tool, operation->Shape()); });
  if (isUncut) RaiseOperator("The bodies could not be combined");
  auto traces = TracesIn(operation->Shape());
  const bool mayGraze = gap.has_value() || !traces.empty();
  bool isMisplaced = false;
  if (areSolids && mayGraze) Shielded([&] { isMisplaced = IsMisplaced(how, body, tool, leeway, *operation); });
  if (isMisplaced) RaiseOperator("Their faces only just cross: move one of them a little, or change its size");
  Step step{operation->Shape(), after};
  step.history->Merge(operation->History());
  Remove(traces, step);
  return step;
}

bool HasClosedSolids(const TopoDS_Shape& shape) {
  for (auto& solid : PartsOf(shape, TopAbs_SOLID))
    for (auto& shell : PartsOf(solid, TopAbs_SHELL))
      if (BRepCheck_Shell(TopoDS::Shell(shell)).Closed() != BRepCheck_NoError) return false;
  return true;
}

// Puts what is found for a face in its place, unless that is null.
void Exchange(Step& step, const std::function<TopoDS_Face(const TopoDS_Face&)>& find) {
  Handle(BRepTools_ReShape) change = new BRepTools_ReShape;
  bool isChanged = false;
  for (auto& face : PartsOf(step.shape, TopAbs_FACE)) {
    const TopoDS_Face found = find(TopoDS::Face(face));
    if (found.IsNull()) continue;
    change->Replace(face, found);
    isChanged = true;
  }
  if (!isChanged) return;
  step.shape = change->Apply(step.shape);
  step.history->Merge(change->History());
}

// Else files would tell one surface for another, and copies would lie elsewhere.
TopoDS_Face WithOwnSurface(const TopoDS_Face& face) {
  return HasOwnSurface(face) ? TopoDS_Face() : PutOn(BRep_Tool::Surface(face), face);
}

// Where parts of round faces of these kinds meet.
std::vector<TopoDS_Shape> EdgesWithin(const std::set<GeomAbs_SurfaceType>& kinds, const TopoDS_Shape& shape) {
  TopTools_IndexedDataMapOfShapeListOfShape facesAt;
  TopExp::MapShapesAndUniqueAncestors(shape, TopAbs_EDGE, TopAbs_FACE, facesAt);
  auto kindOf = [](auto& face) { return BRepAdaptor_Surface(TopoDS::Face(face), false).GetType(); };
  std::vector<TopoDS_Shape> edges;
  for (int i = 1; i <= facesAt.Extent(); ++i)
    if (auto& faces = facesAt(i);
        faces.Extent() == 2 && kindOf(faces.First()) == kindOf(faces.Last()) && kinds.contains(kindOf(faces.First())))
      edges.push_back(facesAt.FindKey(i));
  return edges;
}

// Faces that continue each other become one, but for those between which a kept edge lies. Empty when the kernel spoils
// something on the way, or searches without an end.
std::optional<Step> MergeBut(const std::vector<TopoDS_Shape>& kept, const Step& step, const QORZRKBody& body,
                             const QORZRKBody& tool, double gap, bool& isEndless) {
  // Each face takes the kernel a tenth of a millisecond, unless it never ends.
  const double enough = 0.1 + 0.002 * double(PartsOf(step.shape, TopAbs_FACE).size());
  const Original original(step.shape);
  auto merging = MakeAlgorithm<ShapeUpgrade_UnifySameDomain>(step.shape);
  merging->AllowInternalEdges(false);
  for (auto& edge : kept) merging->KeepShape(edge);
  if (gap > 0) {
    merging->SetLinearTolerance(gap);
    merging->SetAngularTolerance(gap);
  }
  try {
    {
      LessPatience patience(enough);
      Shielded([&] { merging->Build(); });
    }
    Step merged{merging->Shape(), step.volume, merging->History()};
    if (original.HasMovedCurves()) {
      TopTools_MapOfShape old;
      TopExp::MapShapes(step.shape, old);
      Exchange(merged, [&](auto& face) { return old.Contains(face) ? TopoDS_Face() : OnOwnSurface(face); });
      original.RestoreCurves();
    }
    bool isUsed = merged.history->HasModified() && std::abs(Growth(step.shape, merged.shape)) <= 1e-3 * step.volume;
    isUsed = isUsed && HasClosedSolids(merged.shape);
    // Holes of a merged round face may lie a full turn away from its outer border, where they count for nothing.
    if (isUsed) Exchange(merged, WithHolesInside);
    if (isUsed && IsSound(merged.shape, {&body, &tool})) return merged;
  } catch (const Standard_Failure& failure) {
    isEndless = Patience::WasOver(failure);
    original.Restore();
  }
  return {};
}

using Choice = std::function<bool(const TopoDS_Shape& edge)>;

// What cannot be merged stays as it is.
Step Merge(const Step& step, const QORZRKBody& body, const QORZRKBody& tool, double gap = 0,
           const Choice& isKept = {}) {
  if (HasContinuations(step.shape)) {
    std::vector<TopoDS_Shape> kept;
    if (isKept) {
      kept = PartsOf(step.shape, TopAbs_EDGE);
      std::erase_if(kept, std::not_fn(isKept));
    }
    bool isEndless = false;
    if (const auto merged = MergeBut(kept, step, body, tool, gap, isEndless)) return *merged;
    // The kernel spoils a ring whose parts reach all round, and with it what else would have been merged. It searches
    // for ever between the halves of some walls' round tops.
    std::set kinds{GeomAbs_Torus};
    if (isEndless) kinds.insert(GeomAbs_Cylinder);
    if (const auto divisions = EdgesWithin(kinds, step.shape); !divisions.empty()) {
      kept.insert(kept.end(), divisions.begin(), divisions.end());
      if (const auto merged = MergeBut(kept, step, body, tool, gap, isEndless)) return *merged;
    }
  }
  RequireSound(step.shape, {&body, &tool});
  return {step.shape, step.volume};
}

struct Steps {
  Step combination, merging;
};

Steps Join(Combination how, QORZRKBody& body, QORZRKBody& tool, const Reach& reach, std::optional<double> gap) {
  Step combination = Combine(how, Operand(body, reach.Shape()), Operand(tool), gap);
  Exchange(combination, WithOwnSurface);
  bool mayMerge = HasContinuations(combination.shape);
  if (!mayMerge) RequireSound(combination.shape, {&body, &tool});
  reach.PutBack(combination.shape, combination.history);
  // Roundings leave pieces anywhere.
  if (!mayMerge && !reach.IsAll()) mayMerge = HasContinuations(body) && HasContinuations(combination.shape);
  combination.hasContinuations = mayMerge;
  if (!mayMerge) return {combination, {combination.shape, combination.volume}};
  Step merging = Merge(combination, body, tool, gap.value_or(0));
  // Whether the kernel merges them all may depend on their order, which is another one with the whole body.
  if (!reach.IsAll() && HasPartedPlanes(merging.shape)) RaiseOperator("Faces that continue each other stay apart");
  return {combination, merging};
}

// What nearly meets was meant to. Corners far away may tell it, too, so holes count that were closed. The kernel may
// fail to see it so, but what is left then is as it was drawn.
Steps Join(Combination how, QORZRKBody& body, QORZRKBody& tool, const Reach& reach) {
  if (!NearlyMeet(reach.Faces(), tool.shape)) return Join(how, body, tool, reach, std::nullopt);
  Steps steps;
  QORError* error = Guard([&] { steps = Run([&] { return Join(how, body, tool, reach, NearMiss); }); });
  if (!error) return steps;
  if (!reach.IsAll()) Raise(error);  // the kernel may see it so with the whole body
  Flush(error);
  return Join(how, body, tool, reach, 0);
}

// The kernel may also refuse what the tool can reach, or leave the rest no place.
Steps Join(Combination how, QORZRKBody& body, QORZRKBody& tool) {
  const Reach all(body), reach = how == Combination::Intersect ? all : Reach(body, tool.shape);
  if (!reach.IsAll()) {
    Steps steps;
    QORError* error = Guard([&] { steps = Run([&] { return Join(how, body, tool, reach); }); });
    if (!error) return steps;
    Flush(error);
  }
  return Join(how, body, tool, all);
}

// Cells that the merging changed again are told in two items, from the operands to the body in between and on.
void WriteBoth(QORZRKJournalList& journal, const Origins& combined, const QORZRKBody& between, const Origins& merged,
               const QORZRKBody& result) {
  QORZRKJournalList merges;
  merged.Write(merges, result);
  std::unordered_set<const QORBaseUnknown*> goingOn;
  for (auto& item : merges.items)
    for (auto& object : item.before) goingOn.insert(object->GetImpl());
  combined.Write(journal, between, [&](auto& cell) { return result.Holds(&cell) || goingOn.count(cell.GetImpl()); });
  journal.InsertJournal(&merges);
}
}  // namespace

static QORBody_var MergeFaces(const QORGeoFactory_var& factory, const QORBody_var& body, QORZRKJournalList* journal,
                              const Choice& isKept) {
  auto& operand = OperandOf(body);
  return Run([&] {
    Step merging = Merge({operand.shape, VolumeOf(operand)}, operand, operand, 0, isKept);
    if (!merging.history->HasModified()) return body;
    QORBody_var result = MakeResult(factory, merging.shape);
    if (!journal) {
      body->remove();
      return result;
    }
    journal->keep(body);
    Origins merged;
    merged.Ask(*merging.history, operand);
    merged.Write(*journal, OperandOf(result));
    return result;
  });
}

QORBody_var MergeFaces(const QORGeoFactory_var& factory, const QORBody_var& body, QORZRKJournalList* journal) {
  return MergeFaces(factory, body, journal, {});
}

QORBody_var kernel::MergePieces(const QORGeoFactory_var& factory, const QORBody_var& body, const QORBody_var& whole,
                                QORZRKJournalList& journal) {
  auto& before = OperandOf(whole);
  return MergeFaces(factory, body, &journal, [&](auto& edge) {
    auto* cell = before.container->FindCell(edge);
    return cell && before.Holds(cell);
  });
}

double QuickVolumeOf(const QORBody_var& body) {
  return Run([&] { return VolumeOf(OperandOf(body)); });
}

enum class Order { AsGiven, Exchanged };  // in which the kernel gets them

static QORBody_var CombineOnce(const QORGeoFactory_var& factory, Combination how, const QORBody_var& body,
                               const QORBody_var& tool, QORZRKJournalList* given, Order order = Order::AsGiven) {
  auto &first = OperandOf(body), &second = OperandOf(tool);
  return Run([&] {
    auto [combination, merging] =
        order == Order::AsGiven ? Join(how, first, second) : Join(how, second, first, Reach(second));
    auto* journal = JournalOr(given);
    auto make = [&](const Step& step) {
      QORBody_var made = MakeResult(factory, step.shape);
      OperandOf(made).volume = step.volume;
      OperandOf(made).hasContinuations = step.hasContinuations;
      return made;
    };
    if (!journal) return make(merging);

    QORBody_var between = make(combination);
    Origins combined, merged;
    combined.Ask(*combination.history, first);
    combined.Ask(*combination.history, second);
    if (!merging.history->HasModified()) {
      combined.Write(*journal, OperandOf(between));
      return between;
    }
    journal->keep(between);
    merged.Ask(*merging.history, OperandOf(between));
    QORBody_var result = make(merging);
    WriteBoth(*journal, combined, OperandOf(between), merged, OperandOf(result));
    return result;
  });
}

static QORSphere_var SphereOf(const QORBody_var& body) {  // empty when it is no ball
  const QORCellTable faces = body->cells(2);
  return faces.Size() == 1 ? QORSphere_var(faces.begin()[0]->geometry()) : QORSphere_var();
}

static QORBody_var Turned(const QORBody_var& ball, const QORGeoFactory_var& factory, QORZRKJournalList& journal) {
  const QORMathLine axis(SphereOf(ball)->GetAxis().GetOrigin(), QORMathVector(1, 2, 3));
  QORTransfoManager copies(QORMathTransformation(1., axis), factory);
  copies.Add(ball);
  copies.Run();
  for (int dimension : {2, 1, 0})
    for (const QORCell_var& cell : ball->cells(dimension)) copies.WriteReport(&journal, cell, JournalModification);
  QORBody_var turned = copies.ReadImage(ball);
  journal.keep(turned);
  return turned;
}

// The body with the round ones of these faces in so many pieces, which have no seams; the same body when there are
// none.
static QORBody_var Parted(const QORGeoFactory_var& factory, const QORBody_var& body, const TopoDS_Shape& faces,
                          int pieces, QORZRKJournalList& journal) {
  auto& operand = OperandOf(body);
  return Run([&] {
    auto division = MakeAlgorithm<ShapeUpgrade_ShapeDivideAngle>(QOR2PI / pieces, faces);
    bool isDivided = false;
    Shielded([&] { isDivided = division->Perform(); });
    if (!isDivided) return body;
    const TopoDS_Shape shape = division->GetContext()->Apply(operand.shape);
    RequireSound(shape, {&operand});
    QORBody_var parted = MakeResult(factory, shape);
    OperandOf(parted).volume = VolumeOf(operand);
    Origins origins;
    origins.Ask(*division->GetContext()->History(), operand);
    origins.Write(journal, OperandOf(parted));
    return parted;
  });
}

static QORBody_var Quartered(const QORGeoFactory_var& factory, const QORBody_var& body, QORZRKJournalList& journal) {
  QORBody_var quartered = Parted(factory, body, OperandOf(body).shape, 4, journal);
  if (quartered != body) journal.keep(quartered);
  return quartered;
}

// Corners mostly lie in quarters, thirds or sixths round an axis: of elevenths, only the first begins where one may be.
// None may begin within an edge either: what is made there would be in pieces, too, which the kernel cannot merge.
QORBody_var kernel::PartedBeside(const std::vector<TopoDS_Shape>& edges, double width, const QORGeoFactory_var& factory,
                                 const QORBody_var& body, QORZRKJournalList& journal) {
  const TopoDS_Shape all = Together(edges);
  TopTools_MapOfShape corners;
  TopExp::MapShapes(all, corners);
  auto faces = PartsOf(OperandOf(body).shape, TopAbs_FACE);
  std::erase_if(faces, [&](auto& face) {
    return std::ranges::none_of(PartsOf(face, TopAbs_VERTEX), [&](auto& corner) { return corners.Contains(corner); });
  });
  QORBody_var parted = Parted(factory, body, Together(faces), 11, journal);
  if (parted == body) return body;
  auto isOnThem = [&](const TopoDS_Shape& corner) { return AreWithin(Resolution, corner, all); };
  auto isFree = [&](const TopoDS_Shape& border) {
    auto runsBeside = [&](const TopoDS_Shape& edge) {
      return std::ranges::all_of(PartsOf(edge, TopAbs_VERTEX),
                                 [&](auto& end) { return AreWithin(width, end, border); });
    };
    return std::ranges::none_of(PartsOf(border, TopAbs_VERTEX), isOnThem) && std::ranges::none_of(edges, runsBeside);
  };
  // Two faces become one only across all borders that they share.
  TopTools_IndexedDataMapOfShapeListOfShape facesAt;
  TopExp::MapShapesAndUniqueAncestors(OperandOf(parted).shape, TopAbs_EDGE, TopAbs_FACE, facesAt);
  return MergeFaces(factory, parted, &journal, [&](auto& border) {
    const TopTools_ListOfShape& beside = facesAt.FindFromKey(border);
    if (beside.Extent() != 2) return true;
    return std::ranges::all_of(PartsOf(beside.First(), TopAbs_EDGE), [&](auto& edge) {
      const bool isShared =
          std::ranges::any_of(facesAt.FindFromKey(edge), [&](auto& face) { return face.IsSame(beside.Last()); });
      return !isShared || isFree(edge);
    });
  });
}

// The kernel may fail where shapes touch along a line that lies on a seam, or meets one or a pole. Turned, a ball looks
// the same and has them elsewhere. Other round faces have none in quarters, which become one face again in the end.
static QORBody_var CombineWithoutSeams(const QORGeoFactory_var& factory, Combination how, const QORBody_var& body,
                                       const QORBody_var& tool, QORZRKJournalList& journal) {
  const bool isBall = !!SphereOf(tool);
  QORBody_var first = isBall ? body : Quartered(factory, body, journal),
              second = isBall ? Turned(tool, factory, journal) : Quartered(factory, tool, journal);
  return first != body || second != tool ? CombineOnce(factory, how, first, second, &journal) : QORBody_var();
}

QORBody_var CombineBodies(const QORGeoFactory_var& factory, Combination how, const QORBody_var& body,
                          const QORBody_var& tool, QORZRKJournalList* given) {
  QORBody_var result;
  QORError* error = Guard([&] { result = CombineOnce(factory, how, body, tool, given); });
  if (!error) return result;
  auto attempt = [&](auto&& combine) {
    QORZRKJournalList journal;
    Flush(Guard([&] { result = combine(journal); }));
    if (auto* wanted = JournalOr(given); wanted && result) wanted->InsertJournal(&journal);
  };
  const bool mayHelp = error->IsAKindOf(QOROperatorError::ClassName());
  if (mayHelp) attempt([&](auto& journal) { return CombineWithoutSeams(factory, how, body, tool, journal); });
  // A pin on the round edge of a bar fails in one order only. The other one comes last, as it loses more in silence.
  if (mayHelp && !result && how == Combination::Add)
    attempt([&](auto& journal) { return CombineOnce(factory, how, body, tool, &journal, Order::Exchanged); });
  if (!result) Raise(error);
  Flush(error);
  return result;
}
}  // namespace qor
