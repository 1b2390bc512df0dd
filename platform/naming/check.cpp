#include "naming/check.h"

#include "naming/QORReportAccess.h"
#include "naming/index.h"
#include "system/traces.h"

namespace {
QORTrace trace("GNREPORT", "Names of faces, edges and vertices");
int level = 0;
}  // namespace

int ReportTrace(int newLevel) {
  if (newLevel == -1) return level;
  newLevel ? trace.Activate() : trace.Unactivate();
  return std::exchange(level, newLevel);
}

namespace qor::naming {
void Tell(const std::string& line) { trace.Put((line + '\n').c_str()); }

// A selection that only keeps its cells has one node for all of them, and nobody refers to what bounds them.
static bool IsOneForAll(const QORBrpScope& scope, const ScopeIndex& index) {
  int highest = 0, count = 0;
  for (auto& cell : index.cells) highest = std::max(highest, int(cell.dimension));
  for (auto& cell : index.cells) count += cell.dimension == highest;
  return scope.Size() == 1 && count && scope.GetNode(1)->GetNbAssociatedObjects() == count;
}

std::string FaultOf(const QORBrpScope& scope) {
  auto& index = scope.Index();
  if (!index.body || IsOneForAll(scope, index)) return "";
  std::string place = " in scope *" + std::to_string(scope.GetBrpEle());
  for (int i = 1; i <= scope.Size(); ++i)
    if (scope.GetNode(i)->GetNbAssociatedObjects() != 1 || index.CellOfNode(i - 1) < 0)
      return "node *" + std::to_string(scope.GetNode(i)->GetBrpEle()) + " stands for no single cell" + place;

  static const char* const kinds[] = {"vertex", "edge", "face"};
  int named = 0;
  for (int i = 0; i < int(index.cells.size()); ++i) {
    auto& cell = index.cells[std::size_t(i)];
    named += cell.HasName();
    if (cell.HasName() ? !cell.node : index.Around(i).size() < 2)
      return kinds[cell.dimension] + (" " + std::to_string(cell.cell->tag())) + " has no name" + place;
  }
  return named == scope.Size() ? "" : "several nodes stand for one cell" + place;
}
}  // namespace qor::naming
