#include "geometry/operators/soundness.h"

#include <BOPAlgo_Alerts.hxx>
#include <BRepAlgoAPI_BooleanOperation.hxx>
#include <BRepBndLib.hxx>
#include <BRepCheck_Analyzer.hxx>
#include <BRepCheck_ListOfStatus.hxx>
#include <BRepCheck_Shell.hxx>
#include <BRepCheck_Solid.hxx>
#include <BRepExtrema_DistShapeShape.hxx>
#include <BRepGProp.hxx>
#include <BRepGProp_Domain.hxx>
#include <BRepGProp_Face.hxx>
#include <BRepGProp_Vinert.hxx>
#include <BRepLib.hxx>
#include <BRepTools.hxx>
#include <BRep_Builder.hxx>
#include <BRep_Tool.hxx>
#include <GProp_GProps.hxx>
#include <Message_Report.hxx>
#include <TopExp.hxx>
#include <TopTools_MapOfOrientedShape.hxx>
#include <TopTools_MapOfShape.hxx>
#include <TopoDS.hxx>
#include <TopoDS_Iterator.hxx>
#include <TopoDS_Shell.hxx>
#include <TopoDS_Solid.hxx>
#include <gp.hxx>

#include "geometry/kernel/QORZRKContainer.h"
#include "geometry/kernel/kernel.h"
#include "geometry/operators/flat_faces.h"

namespace qor::kernel {
// The kernel may fail to intersect two faces and answer the body uncut, with no more than a warning. Only some warn of
// nothing bad, and one may mean either.
Outcome OutcomeOf(BRepAlgoAPI_BooleanOperation& operation) {
  const Handle(Standard_Type)
      harmless[] = {STANDARD_TYPE(BOPAlgo_AlertUnableToOrientTheShape), STANDARD_TYPE(BOPAlgo_AlertTooSmallEdge),
                    STANDARD_TYPE(BOPAlgo_AlertNotSplittableEdge), STANDARD_TYPE(BOPAlgo_AlertBadPositioning)};
  const Handle(Standard_Type) doubtful[] = {STANDARD_TYPE(BOPAlgo_AlertFaceBuilderUnusedEdges),
                                            STANDARD_TYPE(BOPAlgo_AlertSolidBuilderUnusedFaces),
                                            STANDARD_TYPE(BOPAlgo_AlertAcquiredSelfIntersection)};
  if (operation.HasErrors()) return Outcome::Failed;
  Outcome outcome = Outcome::Done;
  for (auto& alert : operation.GetReport()->GetAlerts(Message_Warning))
    if (std::find(std::begin(doubtful), std::end(doubtful), alert->DynamicType()) != std::end(doubtful))
      outcome = Outcome::Doubtful;
    else if (std::find(std::begin(harmless), std::end(harmless), alert->DynamicType()) == std::end(harmless))
      return Outcome::Failed;
  return outcome;
}

static constexpr double MostGap = 10 * Resolution;

// Borders that lie on each other are no fault to the kernel, but the face between them can't be drawn.
static bool IsCollapsed(const TopoDS_Shape& face) {
  if (auto flat = FlatFaceOf(TopoDS::Face(face))) return !(flat->area > Precision::Confusion());
  GProp_GProps area;
  BRepGProp::SurfaceProperties(face, area);
  return !(area.Mass() > Precision::Confusion());
}

// The kernel calls an edge far from its faces sound as soon as it has a tolerance to match.
static bool Gapes(const TopoDS_Shape& face) {
  return BRep_Tool::MaxTolerance(face, TopAbs_EDGE) > MostGap || BRep_Tool::MaxTolerance(face, TopAbs_VERTEX) > MostGap;
}

// The face with its outer border and those holes that have a new edge: the kernel compares each hole with each other
// one, which takes longer than the operation when there are hundreds.
template <class IsOld>
static TopoDS_Shape ChangedPartOf(const TopoDS_Shape& oriented, const IsOld& isOld) {
  TopoDS_Shape face = oriented.Oriented(TopAbs_FORWARD);
  TopoDS_Shape outer = BRepTools::OuterWire(TopoDS::Face(face)), part = face.EmptyCopied();
  bool isWhole = true;
  for (TopoDS_Iterator wire(face); wire.More(); wire.Next()) {
    auto edges = PartsOf(wire.Value(), TopAbs_EDGE);
    if (wire.Value().IsSame(outer) || !std::all_of(edges.begin(), edges.end(), isOld))
      BRep_Builder().Add(part, wire.Value());
    else
      isWhole = false;
  }
  return isWhole ? oriented : part;
}

bool IsSound(const TopoDS_Shape& result, std::initializer_list<const QORZRKBody*> operands) {
  auto isOld = [&](const TopoDS_Shape& shape) {
    return std::any_of(operands.begin(), operands.end(), [&](auto* operand) {
      auto* cell = operand->container->FindCell(shape);
      return cell && operand->Holds(cell);
    });
  };
  auto faces = PartsOf(result, TopAbs_FACE);
  std::erase_if(faces, isOld);
  std::vector<TopoDS_Shape> changed;
  for (auto& face : faces) changed.push_back(ChangedPartOf(face, isOld));
  TopoDS_Shape all = Together(changed);
  // Listed before the kernel works: whoever interrupts that leaves behind what is in hand there.
  const auto solids = PartsOf(result, TopAbs_SOLID), shells = PartsOf(result, TopAbs_SHELL);
  bool isSound = true;
  Shielded([&] {
    BRepLib::BuildCurves3d(result);  // as every body does
    isSound = BRepCheck_Analyzer(all).IsValid() && std::none_of(faces.begin(), faces.end(), IsCollapsed) &&
              std::none_of(faces.begin(), faces.end(), Gapes);
    for (auto& solid : solids)
      isSound = isSound && BRepCheck_Solid(TopoDS::Solid(solid)).Status().First() == BRepCheck_NoError;
    for (auto& shell : shells)
      isSound = isSound && BRepCheck_Shell(TopoDS::Shell(shell)).Orientation() == BRepCheck_NoError;
  });
  return isSound;
}

void RequireSound(const TopoDS_Shape& result, std::initializer_list<const QORZRKBody*> operands) {
  if (!IsSound(result, operands)) RaiseOperator("The result would be no sound solid");
}

// Faces that share a corner touch there in any case: what goes wrong between them shows in their borders.
void RequireRoom(const TopoDS_Shape& result, const std::vector<TopoDS_Shape>& made) {
  struct Neighbour {
    TopoDS_Shape face;
    Bnd_Box bounds;
  };

  auto boundsOf = [](const TopoDS_Shape& face) {
    Bnd_Box bounds;
    BRepBndLib::Add(face, bounds, false);
    return bounds;
  };
  std::vector<Neighbour> all;
  for (auto& face : PartsOf(result, TopAbs_FACE)) all.push_back({face, boundsOf(face)});
  for (auto& face : made) {
    Bnd_Box bounds = boundsOf(face);
    TopTools_MapOfShape corners;
    TopExp::MapShapes(face, corners);
    for (auto& other : all) {
      if (bounds.IsOut(other.bounds)) continue;
      auto shared = PartsOf(other.face, TopAbs_VERTEX);
      if (std::any_of(shared.begin(), shared.end(), [&](auto& corner) { return corners.Contains(corner); })) continue;
      double distance = 1;
      Shielded([&] {
        BRepExtrema_DistShapeShape way(face, other.face);
        if (way.IsDone()) distance = way.Value();
      });
      if (distance < Precision::Confusion()) RaiseOperator("The faces of the result would cross");
    }
  }
}

// What the face adds to the volume of its solid, seen from the origin.
static double FluxOf(const TopoDS_Face& face, double precision) {
  if (auto flat = FlatFaceOf(face)) return flat->distance * flat->area / 3;
  BRepGProp_Face area(face);
  BRepGProp_Domain borders(face);
  BRepGProp_Vinert flux;
  flux.SetLocation(gp::Origin());
  if (precision > 0)
    flux.Perform(area, borders, precision);
  else
    flux.Perform(area, borders);
  return flux.Mass();
}

double Growth(const TopoDS_Shape& from, const TopoDS_Shape& to, double precision) {
  auto rest = [precision](const TopoDS_Shape& shape, const TopoDS_Shape& other) {
    TopTools_MapOfOrientedShape known;
    for (auto& solid : PartsOf(other, TopAbs_SOLID))
      for (auto& face : PartsOf(solid, TopAbs_FACE)) known.Add(face);
    double flux = 0;
    for (auto& solid : PartsOf(shape, TopAbs_SOLID))
      for (auto& face : PartsOf(solid, TopAbs_FACE))
        if (!known.Contains(face)) flux += FluxOf(TopoDS::Face(face), precision);
    return flux;
  };
  return rest(to, from) - rest(from, to);
}
}  // namespace qor::kernel
