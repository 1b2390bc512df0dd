#pragma once
#include <TopoDS_Edge.hxx>
#include <vector>

#include "geometry/kernel/bodies.h"

class QORZRKJournalList;

namespace qor::kernel {
// Gathers edges and connects them to wires.
class Wires {
 public:
  // The edge is run in its orientation. Sources are what it comes from; an edge that is its own source stays as it is
  // unless it has to share an end with a neighbour.
  void Add(const TopoDS_Edge& edge, std::vector<QORZRKCell*> sources);

  void Add(const QORVertex_var& lone, QORZRKCell* source);

  // A body of one domain for each wire and each lone vertex; empty without any. Null writes no journal.
  QORBody_var Build(const QORGeoFactory_var&, QORZRKJournalList*);

 private:
  struct Piece {
    TopoDS_Edge edge;
    bool isReversed;
    std::vector<QORZRKCell*> sources;
    gp_Pnt from, to;  // as it is run

    void Turn();
  };

  using Chain = std::vector<Piece>;
  Chain NextChain();
  bool Extend(Chain&, bool atEnd);

  std::vector<Piece> left;
  std::vector<std::pair<QORVertex_var, QORZRKCell*>> vertices;
};
}  // namespace qor::kernel
