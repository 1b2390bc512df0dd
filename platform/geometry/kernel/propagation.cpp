// How a choice of cells spreads over its body as long as there is no bend.
#include <BRep_Tool.hxx>
#include <Geom_Curve.hxx>
#include <unordered_set>

#include "geometry/kernel/bodies.h"
#include "geometry/kernel/kernel.h"

using namespace qor::kernel;

namespace {
// Cells found so far; grows while it is walked.
class Spread {
 public:
  Spread(const QORZRKBody& body, const QORListValQORCell_var& given) : body(body) {
    for (auto& handle : given) {
      auto* cell = Behind<QORZRKCell>(handle);
      if (!cell || !body.Holds(cell)) RaiseForeignCell();
      Take(cell);
    }
    for (std::size_t i = 0; i < found.size(); ++i) {
      if (auto* edge = dynamic_cast<QORZRKEdge*>(found[i])) Continue(*edge);
      if (auto* face = dynamic_cast<QORZRKFace*>(found[i])) Continue(*face);
    }
  }

  std::vector<QORZRKCell*> found;

 private:
  void Take(QORZRKCell* cell) {
    if (taken.insert(cell).second) found.push_back(cell);
  }

  // Away from one of its ends, into the edge.
  static gp_Vec Leaving(const QORZRKEdge& edge, int end) {
    gp_Pnt point;
    gp_Vec tangent;
    auto& range = edge.carrier->range;
    edge.carrier->curve->D1(end ? range.high : range.low, point, tangent);
    return end ? -tangent : tangent;
  }

  void Continue(QORZRKEdge& edge) {
    for (int end : {0, 1}) {
      std::vector<QORZRKCell*> smooth;
      for (auto& use : body.UsesOf(edge.ends[end])) {
        auto& other = static_cast<QORZRKEdge&>(*use.by);
        if (&other != &edge && Leaving(edge, end).Angle(-Leaving(other, use.side < 0)) <= SmoothAngle)
          smooth.push_back(&other);
      }
      if (smooth.size() == 1) Take(smooth[0]);
    }
  }

  void Continue(QORZRKFace& face) {
    for (auto& border : face.Borders())
      for (auto& use : body.UsesOf(border.cell)) {
        if (use.by == &face) continue;
        auto& edge = static_cast<QORZRKEdge&>(*border.cell);
        auto* other = static_cast<QORZRKFace*>(use.by);
        if (!edge.sharpness(HandleOf<QORFace>(&face), HandleOf<QORFace>(other), 0, 0)) Take(other);
      }
  }

  const QORZRKBody& body;
  std::unordered_set<const QORZRKCell*> taken;
};
}  // namespace

QORListValQORCell_var QORZRKBody::propagateCells(const QORListValQORCell_var& cells, int, int) {
  QORListValQORCell_var all;
  for (auto* cell : Run([&] { return Spread(*this, cells).found; })) all.Append(HandleOf<QORCell>(cell));
  return all;
}

QORListValQORFace_var QORZRKBody::propagateFaces(const QORListValQORFace_var& faces) {
  QORListValQORCell_var given;
  for (auto& face : faces) given.Append(QORCell_var(static_cast<QORCell*>(face.Get())));
  QORListValQORFace_var more;
  for (auto& cell : propagateCells(given, 1, 0))
    if (!given.Locate(cell)) more.Append(QORFace_var(cell));
  return more;
}
