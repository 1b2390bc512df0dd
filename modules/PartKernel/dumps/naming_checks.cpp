// Whether a scope names its body: a node for each cell that bears a name, a cell for each node, and nodes around every
// other cell.
#include <algorithm>

#include "PartKernel/brep/QORMfBRepUtils.h"
#include "PartKernel/brep/QORMfTopoServices.h"
#include "PartKernel/dumps/check_lines.h"
#include "PartKernel/errors/mf_assert.h"
#include "PartKernel/interfaces/QORIUpdateError.h"
#include "geometry/QORBody.h"
#include "geometry/QORCell.h"
#include "naming/QORBrpGraph.h"
#include "naming/QORReportErrors.h"

using namespace dumps;

void QORMfBRepCheck::CheckTopoGN(const QORISpecObject_var& feature, QORBrpScope* scope, QORBrpGraph* graph,
                                 const QORBody_var& body) {
  MfAssert(feature, "!!feature");
  if (!scope && !graph) MfRefuse("Graph null");
  if (!scope) scope = graph->FindScope(QORMfGetDiezele(feature));
  QORIUpdateError_var errors = feature;
  if (errors && errors->TestExistingUpdateError()) return;
  if (!scope) {
    TellError(feature, " Check KO  : Scope not found");
    FailCheck<QORMfErrCheckScopeBodyKO>(" Check KO : Scope not found", feature);
  }
  QORBody_var checked = body;
  if (!checked && scope->GetNbAssociatedObjects()) checked = scope->GetAssociatedObject(1);
  if (!checked) {
    TellError(feature, " Check KO  : Body not found");
    FailCheck<QORMfErrCheckScopeBodyKO>(" Check KO : Body not found", feature);
  }
  if (CheckTopoGN(feature, scope, checked, CheckMode::Names) != CheckKO) return;
  TellError(feature, " Check GenericNaming/Topologiy KO");
  FailCheck<QORMfErrCheckScopeBodyKO>("Check GenericNaming/Topologiy KO", feature);
}

namespace {
// Ends each message: which scope, and which body.
struct Location {
  Location(const QORBrpScope* scope, const QORBody_var& body) : scope(scope->GetBrpEle()), body(QORMfGetTag(body)) {}

  unsigned long scope;
  int body;
};

QORMfTrace& operator<<(QORMfTrace& out, const Location& location) {
  return out << " in scope *" << location.scope << " (body " << location.body << ")";
}

struct TypedCell {
  QORCell_var cell;
  int type;
};

const char* TypeWord(int type) {
  const char* word = WordOfElement(type);
  return word ? word : "";
}

struct Cells {
  explicit Cells(const QORBody_var& body) {
    constexpr int AllButVolumes = 2;
    QORListValQORBaseUnknown_var cells;
    QORRawCollint types, counts, bearsName;
    int count = 0;
    QORMfTopoServices::GetBodyGNCells(body, AllButVolumes, cells, types, counts, bearsName, count);
    for (int i = 1; i <= cells.Size(); ++i) (bearsName[i] ? named : others).push_back({cells[i], types[i]});
  }

  std::vector<TypedCell> named, others;
};

class ScopeCheck {
 public:
  ScopeCheck(const QORISpecObject_var& feature, QORBrpScope* scope, const QORBody_var& body, int mode)
      : feature(feature), scope(scope), body(body), place(scope, body), tellsEach(mode >= CheckMode::PerCell) {}

  QORMfCheckCode Run() {
    Cells cells(body);
    if (cells.named.empty() && cells.others.empty()) return Tell(" No cell found in body ", QORMfGetTag(body));
    if (cells.named.empty()) return Tell(" No GNcell found in body ", QORMfGetTag(body));
    if (!scope->GetNbNodes()) return Tell(" No node found", place);
    if (scope->GetNbNodes() != int(cells.named.size())) return FindFault(cells.named);
    return CheckOthers(cells.others);
  }

 private:
  template <class... Piece>
  QORMfCheckCode Tell(const Piece&... message) {
    return TellError(feature, message...);
  }

  // The counts differ: some node is wrong, or some cell has none.
  QORMfCheckCode FindFault(const std::vector<TypedCell>& named) {
    std::vector<TypedCell> lost = named;
    for (int i = 1; i <= scope->GetNbNodes(); ++i) {
      QORBrpObject* node = scope->GetNode(i);
      if (QORMfCheckCode code = CheckNode(node)) return code;
      QORCell_var cell = node->GetAssociatedObject(1);
      std::erase_if(lost, [&](const TypedCell& one) { return one.cell == cell; });
    }
    if (!tellsEach || lost.empty()) return Tell(" Existing Cells not followed by nodes", place);
    for (auto& [cell, type] : lost)
      Tell(TypeWord(type), " cell ", QORMfGetTag(cell), " (", cell->IsA(), ",", TypeWord(type), ")",
           " not pointed by node ", place);
    return CheckKO;
  }

  // A scope names cells or geometries, never both.
  QORMfCheckCode CheckNode(QORBrpObject* node) {
    int count = node->GetNbAssociatedObjects();
    if (!count) return Tell(" No Object Pointed by node *", node->GetBrpEle(), place);
    QORBaseUnknown_var object = node->GetAssociatedObject(1);
    QORCell_var cell = object;
    QORBody_var whole = object;
    QORGeometry_var geometry = object;
    const char* type = object ? object->GetImpl()->IsA() : "";
    const char* kind = cell ? "Cells" : whole ? "Bodys" : geometry ? "Geometrys" : type;
    if (count > 1) return Tell(" ", count, " ", kind, " Pointed by node *", node->GetBrpEle(), place);
    if (whole) return Tell(" Body (", QORMfGetTag(whole), ") Pointed by node *", node->GetBrpEle(), place);
    if (!geometry) return Tell(" ", type, " Pointed by node *", node->GetBrpEle(), place);
    Names found = cell ? Names::Cells : Names::Geometries;
    if (names == Names::Unknown) names = found;
    if (names == found) return CheckOK;
    if (cell)
      return Tell(" incoherent Cell ", type, " (", QORMfGetTag(cell), ") Pointed by node *", node->GetBrpEle(), " in",
                  place);
    return Tell(comError, " incoherent Geometry ", type, " Body (", QORMfGetTag(geometry), ") Pointed by node *",
                node->GetBrpEle(), place);
  }

  QORMfCheckCode CheckOthers(const std::vector<TypedCell>& others) {
    std::vector<TypedCell> lost;
    for (const TypedCell& one : others) {
      QORListPtrQORBrpObject nodes;
      QORError* error = qor::Guard([&] { QORMfBRepUtils::ResolveCellNodes(one.cell, nullptr, nodes, scope); });
      if (!error && nodes.Size() < 2) lost.push_back(one);
      if (!error || error->IsAKindOf(QORReportConnexityError::ClassName())) {
        Flush(error);
        continue;
      }
      Tell(" detection GN KO for ", " cell ", QORMfGetTag(one.cell), " (", one.cell->IsA(), ",", TypeWord(one.type),
           ")", place);
      TellCause(error);
      Flush(error);
      return CheckKO;
    }
    if (lost.empty()) return CheckOK;
    if (!tellsEach) return Tell(" Existing Cells not followed by list of nodes", place);
    TellLost(lost);
    return CheckKO;
  }

  static void TellCause(QORError* error) {
    if (auto* own = dynamic_cast<QORMfError*>(error)) return own->Print();
    Write(comError, comment, " <", error->GetName(), "> : ", error->GetNLSMessage(), endl);
    if (*error->GetFile() && error->GetLine())
      Write(comError, comment, "(", error->GetFile(), " @", error->GetLine(), ")", endl);
  }

  void TellLost(const std::vector<TypedCell>& lost) {
    constexpr int InALine = 10;
    Write(comError, " ", Named{feature}, " *** ", " Cells [");
    int written = 1;
    const char* separator = "";
    for (auto& [cell, type] : lost) {
      Write(separator, "(", QORMfGetTag(cell), ",", TypeWord(type), ")");
      separator = ",";
      if (++written <= InALine) continue;
      Write(endl, comError, " ");
      written = 0;
    }
    Write("] ", "not followed by list of nodes", place, endl);
  }

  enum class Names { Unknown, Cells, Geometries };

  const QORISpecObject_var& feature;
  QORBrpScope* scope;
  const QORBody_var& body;
  Location place;
  bool tellsEach;
  Names names = Names::Unknown;
};
}  // namespace

QORMfCheckCode QORMfBRepCheck::CheckTopoGN(const QORISpecObject_var& feature, QORBrpScope* scope,
                                           const QORBody_var& body, int mode) {
  if (!feature || !scope || !body || !scope->GetGraph()) return CheckOK;
  return GuardedCheck("Check TopoGN ", [&] { return ScopeCheck(feature, scope, body, mode).Run(); });
}
