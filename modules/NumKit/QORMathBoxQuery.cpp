#include "NumKit/QORMathBoxQuery.h"

#include <algorithm>

#include "NumKit/services/QORZRKOutput.h"

static QORMathVector Widest(const QORMathVector& u, const QORMathVector& v) {
  return {std::max(u.GetX(), v.GetX()), std::max(u.GetY(), v.GetY()), std::max(u.GetZ(), v.GetZ())};
}

QORMathBoxQuery::QORMathBoxQuery(QORMathBox* boxes, int count) : boxes(boxes), count(std::max(count, 0)) {
  if (count < 1) {
    SetRange(1);
    return;
  }
  marks.resize(count);
  QORMathBox all;
  QORMathVector widest;
  for (int i = 0; i < count; ++i) {
    all.AddInside(boxes[i]);
    widest = Widest(widest, boxes[i].GetEndPoint() - boxes[i].GetStartPoint());
  }
  low = all.GetStartPoint() - widest;
  high = all.GetEndPoint() + widest;

  // Cells as wide as the widest box, so that each box touches few of them, and at most some hundred in a row.
  auto cellsAlong = [](double length, double width) {
    double cell = std::max(width, 0.01 * length);
    int cells = int(std::min(100., length / (cell <= 0.01 ? 1 : cell))) + 1;
    return cells == 1 ? 10 : cells;
  };
  QORMathVector size = high - low;
  SetRange(std::max({cellsAlong(size.GetX(), widest.GetX()), cellsAlong(size.GetY(), widest.GetY()),
                     cellsAlong(size.GetZ(), widest.GetZ())}));
}

// The cell along one axis. What lies outside the domain belongs to the outermost cells.
static int Cell(double place, double low, double high, int range, const char* report) {
  if (place <= low) return 0;
  if (place >= high) return range - 1;
  double cell = std::floor((place - low) * (range - 2) / (high - low)) + 1;
  if (cell >= 0 && cell < range) return int(cell);
  QORZRKOutput::_std_err << report << cell << "\n";  // not a number
  return 0;
}

void QORMathBoxQuery::Localize(const QORMathPoint& p, int& i, int& j, int& k) const {
  i = Cell(p.GetX(), low.GetX(), high.GetX(), range, "Erreur i=");
  j = Cell(p.GetY(), low.GetY(), high.GetY(), range, "Erreur j=");
  k = Cell(p.GetZ(), low.GetZ(), high.GetZ(), range, "Erreur k=");
}

void QORMathBoxQuery::SetRange(int cellsAlongAxis) {
  if (cellsAlongAxis == range) return;
  range = cellsAlongAxis;
  Purge();
  for (int box = 0; box < count; ++box) {
    int i0, j0, k0, i1, j1, k1;
    Localize(boxes[box].GetStartPoint(), i0, j0, k0);
    Localize(boxes[box].GetEndPoint(), i1, j1, k1);
    for (int i = i0; i <= i1; ++i) {
      auto& plane = (*cells)[i];
      plane.resize(range);
      for (int j = j0; j <= j1; ++j) {
        plane[j].resize(range);
        for (int k = k0; k <= k1; ++k) plane[j][k].push_back(box);
      }
    }
  }
}

int QORMathBoxQuery::InternalQuery(const QORMathBox& query, int max, int* indices) {
  int i0, j0, k0, i1, j1, k1, found = 0;
  QORMathPoint queryLow, queryHigh;
  query.GetLow(queryLow);
  query.GetHigh(queryHigh);
  Localize(queryLow, i0, j0, k0);
  Localize(queryHigh, i1, j1, k1);
  std::vector<int> visited;
  auto visit = [&](int box) {
    if (marks[box]) return;
    marks[box] = 1;
    visited.push_back(box);
    QORMathBox common;
    common.SetToIntersection(boxes[box], query);
    if (common.IsEmpty()) return;
    if (found < max) indices[found] = box;
    ++found;
  };
  for (int i = i0; i <= i1; ++i) {
    auto& plane = (*cells)[i];
    for (int j = j0; j <= j1 && !plane.empty(); ++j)
      for (int k = k0; k <= k1 && !plane[j].empty(); ++k) std::for_each(plane[j][k].begin(), plane[j][k].end(), visit);
  }
  for (int box : visited) marks[box] = 0;
  return found;
}
