// Small services on bodies, faces and edges.
#include <BRepTopAdaptor_FClass2d.hxx>
#include <BRep_Builder.hxx>
#include <TopoDS.hxx>
#include <TopoDS_Compound.hxx>

#include "geometry/QORTopBodyTools.h"
#include "geometry/QORTopTools.h"
#include "geometry/QORTopologicalOperator.h"
#include "geometry/kernel/kernel.h"
#include "geometry/operators/origins.h"

using namespace qor::kernel;

namespace {
// Turns faces so that an edge between two of them is run both ways. Given orientations stay.
class Turning {
 public:
  Turning(const std::vector<QORZRKCell*>& cells, std::vector<int> given)
      : cells(cells), orientations(std::move(given)) {
    for (std::size_t i = 0; i < cells.size(); ++i)
      for (auto& border : cells[i]->borders) around[border.cell].push_back({i, border.side});
    for (std::size_t i = 0; i < cells.size(); ++i)
      if (orientations[i]) next.push_back(i);
    Spread();
    for (std::size_t i = 0; i < cells.size(); ++i)
      if (!orientations[i]) {
        Turn(i, 1);
        Spread();
      }
  }

  int operator[](std::size_t i) const { return orientations[i]; }

 private:
  struct Use {
    std::size_t face;
    int side;
  };

  void Turn(std::size_t face, int orientation) {
    orientations[face] = orientation;
    next.push_back(face);
  }

  void Spread() {
    while (!next.empty()) {
      std::size_t face = next.back();
      next.pop_back();
      for (auto& border : cells[face]->borders)
        for (auto& use : around[border.cell])
          if (!orientations[use.face]) Turn(use.face, -orientations[face] * border.side * use.side);
    }
  }

  const std::vector<QORZRKCell*>& cells;
  std::vector<int> orientations;
  std::unordered_map<const QORZRKCell*, std::vector<Use>> around;
  std::vector<std::size_t> next;
};
}  // namespace

void QORTopBodyTools::BuildBody(const QORGeoFactory_var& factory, const QORListPtrQORCell& list,
                                const QORRawCollint& given, QORBody_var& body, int, const QORListValQORDomain_var*) {
  std::vector<QORZRKCell*> cells;
  for (auto* handle : list) {
    cells.push_back(Behind<QORZRKCell>(QORCell_var(handle)));
    if (!cells.back() || cells.back()->shape.ShapeType() != cells[0]->shape.ShapeType())
      RaiseInput("No cells of one kind");
  }
  if (cells.empty() || (given.Size() && given.Size() != list.Size())) RaiseInput("Lists that do not match");
  std::vector<int> orientations(given.begin(), given.end());
  orientations.resize(cells.size());
  Turning turned(cells, orientations);

  TopoDS_Compound all;
  BRep_Builder builder;
  builder.MakeCompound(all);
  for (std::size_t i = 0; i < cells.size(); ++i)
    builder.Add(all, cells[i]->shape.Oriented(turned[i] < 0 ? TopAbs_REVERSED : TopAbs_FORWARD));
  body = MakeBody(factory, all);
}

QORListValQORCell_var QORTopBodyTools::GetDomainBoundingCells(const QORBody_var& handle, int dimension,
                                                              const QORDomain_var& domain) {
  auto& body = OperandOf(handle);
  if (dimension != 0 && dimension != 1) RaiseInput("Only edges and vertices bound a domain");
  QORListValQORCell_var found;
  for (auto& cell : body.Table()[dimension]) {
    auto handleOfCell = HandleOf<QORCell>(+cell);
    if (BearsName(body, *cell) && (!domain || domain->contains(handleOfCell))) found.Append(handleOfCell);
  }
  return found;
}

QORListValQOREdge_var QORTopTools::GetAllEdges(const QORFace_var& face) {
  QORListValQOREdge_var edges;
  for (auto& cell : face->boundary()) edges.Append(cell);
  return edges;
}

QORListValQORFace_var QORTopTools::GetBnddFacesOnShell(const QOREdge_var& edge, const QORDomain_var& shell) {
  QORListValQORFace_var faces;
  for (auto& face : shell->cells(2))
    if (face->boundary().Locate(edge)) faces.Append(face);
  return faces;
}

void QORTopologicalOperator::MergeVertices(const QORVertex_var& kept, const QORVertex_var& merged) {
  auto *first = Behind<QORZRKVertex>(kept), *second = Behind<QORZRKVertex>(merged);
  if (!first || !second || first->container != second->container) RaiseInput("No two vertices to merge");
  if (first == second) return;
  double gap = first->point->GetPoint().DistanceTo(second->point->GetPoint());
  if (gap > Resolution) RaiseOperator("The vertices lie apart");
  BRep_Builder().UpdateVertex(TopoDS::Vertex(first->shape), gap + Precision::Confusion());
  QORZRKContainer& container = *first->container;
  auto change = [&](int tag) {
    auto* edge = dynamic_cast<QORZRKEdge*>(container.Find(tag));
    if (edge && (edge->ends[0] == second || edge->ends[1] == second)) edge->Replace(second, first);
  };
  // Nearly all edges are a little younger than their ends, so the search is short however much the container holds.
  for (int tag = second->number + 1; second->users && tag <= container.LastTag(); ++tag) change(tag);
  for (int tag = second->number - 1; second->users && tag > 0; --tag) change(tag);
  for (auto& point : second->point->points) first->point->Include(point);
  container.Remove(*second);
}

int QORTopologicalOperator::CalculatePosition(const QORSurParam& parameter, const QORFace_var& handle) {
  auto* face = Behind<QORZRKFace>(handle);
  if (!face) RaiseInput("No face to look at");
  return Run([&] {
    auto state = BRepTopAdaptor_FClass2d(face->Shape(), Precision::Confusion()).Perform({parameter.u, parameter.v});
    return state == TopAbs_IN ? 1 : state == TopAbs_ON ? 0 : -1;
  });
}
