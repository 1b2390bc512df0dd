#pragma once
// Where the cells of a result come from, gathered from the answers of the kernel and written into a journal.
#include <functional>
#include <optional>

#include "geometry/kernel/QORZRKContainer.h"
#include "geometry/operators/QORZRKJournalList.h"

namespace qor::kernel {
// The journal that an operation writes: its own, else the one set for all operators; null when there is none.
inline QORZRKJournalList* JournalOr(QORZRKJournalList* own) { return own ? own : QORZRKJournalList::currentJournal(); }

// A body that an operation can start from; raises QORInputError for anything else.
QORZRKBody& OperandOf(const QORBody_var&);

// The body on a result of the kernel. Raises QOROperatorError when a solid in it does not close.
QORBody_var MakeResult(const QORGeoFactory_var&, const TopoDS_Shape&);

// Faces, borders, free edges and free vertices bear names; edges and vertices between faces are named by these.
bool BearsName(const QORZRKBody&, const QORZRKCell&);

class Origins {
 public:
  // One thing that the kernel made; without a source it comes from nothing.
  void Tell(int type, QORZRKCell* source, const TopoDS_Shape& made, std::optional<int> info = {});

  // Asks a maker of the kernel for what it made of each cell.
  template <class Maker>
  void Ask(Maker& maker, const QORZRKBody& input) {
    for (int dimension : {2, 1, 0})
      for (auto& cell : input.Table()[dimension]) {
        for (auto& shape : maker.Modified(cell->shape)) Tell(JournalModification, cell, shape);
        for (auto& shape : maker.Generated(cell->shape)) Tell(JournalCreation, cell, shape);
      }
  }

  // Writes what became of the sources in the body: cells that bear names, and inner edges that were there before.
  using Choice = std::function<bool(const QORZRKCell&)>;
  void Write(
      QORZRKJournalList&, const QORZRKBody&, const Choice& isWanted = [](auto&) { return true; }) const;

 private:
  struct Origin {
    TopoDS_Shape made;
    int type;
    std::optional<int> info;
    std::vector<QORZRKCell*> sources;
  };

  std::vector<Origin> origins;
  NCollection_DataMap<TopoDS_Shape, int, TopTools_ShapeMapHasher> places;  // in origins, by what was made
};
}  // namespace qor::kernel
