#include "geometry/rounding/by_kernel.h"

#include <BRepBndLib.hxx>
#include <BRep_Tool.hxx>
#include <Bnd_Box.hxx>
#include <Geom_Plane.hxx>
#include <TopoDS.hxx>
#include <algorithm>

#include "geometry/kernel/kernel.h"
#include "geometry/operators/flat_faces.h"
#include "geometry/operators/mass.h"
#include "geometry/operators/seams.h"
#include "geometry/operators/soundness.h"
#include "geometry/rounding/Dresser.h"
#include "geometry/rounding/descent.h"
#include "geometry/rounding/wedges.h"

QOR_ERROR_TABLE(QORGoingOnError, "QORGeometricOperators",
                QOR_ERROR_TEXT(0x20001, "GoingOn", "Geometric operation",
                               "Together they would go on in edges that are not selected"))

namespace qor::kernel {
namespace {
// The faces that are there in place of edges and corners, and for each its edge or corner.
struct Dressing {
  Shapes faces;
  std::vector<QORCell_var> sources;
};
}  // namespace

static Dressing MadeBy(Dresser& dresser, const QORZRKBody& operand) {
  Dressing made;
  for (int dimension : {1, 0})
    for (auto& cell : operand.Table()[dimension])
      for (auto& face : dresser.Generated(cell->shape)) {
        if (face.ShapeType() != TopAbs_FACE) continue;
        made.faces.push_back(face);
        made.sources.push_back(HandleOf<QORCell>(+cell));
      }
  return made;
}

// What goes or comes lies between an edge and the face in its place. The kernel may fill half of the part, too.
static void RequireReason(const Dressing& made, double growth) {
  double room = 0;
  for (std::size_t i = 0; i < made.faces.size(); ++i) {
    Bnd_Box box;
    BRepBndLib::Add(made.faces[i], box, false);
    BRepBndLib::Add(ShapeOf(made.sources[i]), box, false);
    const gp_XYZ size = box.CornerMax().XYZ() - box.CornerMin().XYZ();
    room += size.X() * size.Y() * size.Z();
  }
  if (std::abs(growth) > room) RaiseOperator("More than the edges would change");
}

static void PlaceFlatFaces(const TopoDS_Shape& solid, const Dressing& made, const PlaneOfSource& planeOf) {
  for (auto& face : PartsOf(solid, TopAbs_FACE)) {  // turned as they lie in the solid
    bool isFlat = BRep_Tool::Surface(TopoDS::Face(face))->IsKind(STANDARD_TYPE(Geom_Plane));
    auto own = std::ranges::find_if(made.faces, [&](auto& one) { return one.IsSame(face); });
    if (isFlat && own != made.faces.end())
      PlaceFlatFace(TopoDS::Face(face), planeOf(made.sources[std::size_t(own - made.faces.begin())]));
  }
}

static QORBody_var DressOnce(const DressOrder& order, QORZRKJournalList& journal) {
  auto& operand = order.Operand();
  return Run([&] {
    if (order.WouldGoOn()) Raise(new QORGoingOnError(0x20001));
    Dresser dresser(operand, order.Edges(), order.size, order.isRound);
    try {
      dresser.Dress(order.AllEdges());
    } catch (const Standard_Failure&) {
      if (EndWhereShapesTouch(order.Edges(), operand.shape)) RaiseOperator(EndInTouch);
      throw;
    }
    const Dressing made = MadeBy(dresser, operand);
    RequireRoom(dresser.Shape(), made.faces);
    const double growth = Growth(operand.shape, dresser.Shape()), volume = VolumeOf(operand) + growth;
    RequireReason(made, growth);
    if (!operand.Table()[3].empty() && !(volume > 0)) RaiseOperator("Nothing would be left of the body");
    if (order.planeOf) PlaceFlatFaces(dresser.Shape(), made, order.planeOf);
    QORBody_var result = MakeResult(order.factory, dresser.Shape());
    OperandOf(result).volume = volume;
    Origins origins;
    origins.Ask(dresser, operand);
    origins.Write(journal, OperandOf(result));
    return result;
  });
}

// With round faces in pieces beside all that is dressed while the kernel works.
static QORBody_var DressParted(const DressOrder& order, const Shapes& all, QORZRKJournalList& journal) {
  QORZRKJournalList parting;
  QORBody_var parted = PartedBeside(all, 2 * order.size, order.factory, order.body, parting);
  if (parted != order.body) parting.keep(parted);
  QORListValQORCell_var pieces;
  for (auto& edge : order.edges) FollowCell(edge, parting, parted, pieces);
  journal.InsertJournal(&parting);
  QORBody_var dressed = DressOnce(order.For(parted, pieces, parting), journal);
  return MergePieces(order.factory, dressed, order.body, journal);
}

// Where an edge ends on the line where a round face begins, the kernel finds nothing, or a wrong solid. Where it ends
// beside that line, the kernel mostly does well, and else finds nothing.
QORBody_var DressByKernel(const DressOrder& order, QORZRKJournalList& journal) {
  const Shapes& all = order.AllEdges();
  auto endWithin = [&](double distance) {
    return Run([&] { return EndAtSeams(all, order.Operand().shape, distance); });
  };
  if (endWithin(Resolution)) return DressParted(order, all, journal);
  QORBody_var result;
  QORError* error = Guard([&] { result = DressOnce(order, journal); });
  if (!error) return result;
  if (error->IsAKindOf(QOROperatorError::ClassName()) && endWithin(2 * order.size))
    Flush(Guard([&] { result = DressParted(order, all, journal); }));
  if (!result) Raise(error);
  Flush(error);
  return result;
}
}  // namespace qor::kernel
