#pragma once
// Edges of a body, and how they are to be dressed.
#include <functional>

#include "geometry/QORBodyOperations.h"
#include "geometry/operators/QORZRKJournalList.h"
#include "geometry/operators/origins.h"

namespace qor::kernel {
struct DressOrder {
  DressOrder For(const QORBody_var& next, const QORListValQORCell_var& its, const QORZRKJournalList& way) const;
  bool LeavesAlone(const QORCell_var& edge) const;

  QORZRKBody& Operand() const { return OperandOf(body); }

  Shapes Edges() const;  // raises an error when one is not of the body
  Shapes WithOthers(const Shapes& some) const;
  const Shapes& AllEdges() const;
  bool WouldGoOn() const;

  QORGeoFactory_var factory;
  QORBody_var body;
  QORListValQORCell_var edges;
  double size;
  bool isRound;
  PlaneOfSource planeOf;
  std::function<bool(const QORCell_var&)> leavesAlone{};  // of the order that this one is a part of
  mutable Shapes all{};                                   // once somebody has asked
  mutable bool wouldGoOn = false;
};
}  // namespace qor::kernel
