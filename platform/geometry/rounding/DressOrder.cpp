#include "geometry/rounding/DressOrder.h"

#include "geometry/kernel/kernel.h"
#include "geometry/rounding/Dresser.h"
#include "geometry/rounding/descent.h"

namespace qor::kernel {
// The same for edges of another body, to which the journal leads from this one.
DressOrder DressOrder::For(const QORBody_var& next, const QORListValQORCell_var& its,
                           const QORZRKJournalList& way) const {
  PlaneOfSource planeOfNext;
  if (planeOf) planeOfNext = [&](const QORCell_var& cell) { return planeOf(SourceOf(cell, way, body)); };
  auto wasLeftAlone = [&](const QORCell_var& cell) { return LeavesAlone(SourceOf(cell, way, body)); };
  return {factory, next, its, size, isRound, planeOfNext, wasLeftAlone};
}

// Whether it was there from the beginning, and is neither selected nor goes along with those that are.
bool DressOrder::LeavesAlone(const QORCell_var& edge) const {
  if (leavesAlone) return leavesAlone(edge);
  auto* own = Behind<QORZRKEdge>(edge);
  return own && Operand().Holds(own) && !Has(AllEdges(), own->Shape());
}

Shapes DressOrder::Edges() const {
  Shapes shapes;
  for (auto& handle : edges) {
    auto* edge = Behind<QORZRKEdge>(handle);
    if (!edge || !Operand().Holds(edge)) RaiseForeignCell();
    shapes.push_back(edge->Shape());
  }
  return shapes;
}

// With those that go along.
Shapes DressOrder::WithOthers(const Shapes& some) const { return Dresser(Operand(), some, size, isRound).AllEdges(); }

// Without those that were left alone before.
const Shapes& DressOrder::AllEdges() const {
  if (!all.empty()) return all;
  all = WithOthers(Edges());
  if (leavesAlone) wouldGoOn = std::erase_if(all, [&](auto& edge) { return leavesAlone(CellOf(factory, edge)); }) > 0;
  return all;
}

// Into such: what was dressed first may lead there, as the foot of a wall leads the edge of the plate up the wall.
bool DressOrder::WouldGoOn() const {
  AllEdges();
  return wouldGoOn;
}
}  // namespace qor::kernel
