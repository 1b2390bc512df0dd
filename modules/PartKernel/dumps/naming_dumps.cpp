// The naming graph of a part: its scopes, their nodes, and where each node comes from.
#include "PartKernel/brep/QORMfBRepServices.h"
#include "PartKernel/brep/QORMfBRepUtils.h"
#include "PartKernel/brep/QORMfTopoServices.h"
#include "PartKernel/dumps/lines.h"
#include "PartKernel/interfaces/QORIDump.h"
#include "PartKernel/interfaces/QORIMechanicalProperties.h"
#include "PartKernel/interfaces/QORIUpdateError.h"
#include "PartKernel/selection/QORMfBRepResolve.h"
#include "features/QORINamingContext.h"
#include "geometry/QORBody.h"
#include "geometry/QORCell.h"
#include "geometry/QOREdge.h"
#include "geometry/QORFace.h"
#include "geometry/QORVertex.h"
#include "geometry/errors.h"
#include "knowledge/outside/QORI2DWFGeometry.h"
#include "knowledge/outside/QORISketch.h"
#include "naming/QORBrpGraph.h"
#include "naming/QORReportAccess.h"
#include "naming/QORReportAppliElt.h"

using namespace dumps;

namespace {
namespace ScopeLevel {
enum : int { Light = 1, Node, Location, Selection };
}

namespace NodeLevel {
enum : int { Lines = 1, Short, History, All };
}

namespace Shown {
enum : int { Everything, Faults };
}

void DumpFeatureTail(const QORBrpScope* scope, const ScopeWords& words, const char* father) {
  QORISpecObject_var feature = FeatureOf(scope);
  QORIUpdateError_var errors = feature;
  ScopeState state(scope, words);
  Write(Named{feature}, feature && feature->IsUpToDate(nullptr) ? " <Updated> " : " <NotUpdated> ");
  if (qor::IsInactive(feature)) Write(" <Inactived> ");
  if (errors && errors->TestExistingUpdateError()) Write(" <UpdateERROR> ");
  Write(father, Named{feature ? feature->GetFather() : nullptr}, "] , ", state.kind, " : ", state.tag, endl);
}

// A current result whose feature is gone.
bool LacksFeature(const QORBrpScope* scope) { return !scope->IsPassive() && !QORMfGetDiezele(FeatureOf(scope)); }
}  // namespace

// --- The graph ---

QORMfCheckCode QORMfBRepDump::DumpGraph(QORBrpGraph* graph, int level, int option) {
  QORListPtrQORBrpScope scopes;
  QORRawCollint codes;
  return DumpGraph(graph, level, option, scopes, codes);
}

QORMfCheckCode QORMfBRepDump::DumpGraph(QORBrpGraph* graph, int level, int option, QORListPtrQORBrpScope& scopes,
                                        QORRawCollint& codes) {
  QORMfCheckCode answer = CheckOK;
  bool isDone = Guarded("Dump Graph", [&] {
    QORMfTrace::trace.Margin(0);
    Write(endl);
    if (!graph) {
      WriteLine(comWarning, "DUMP Graph :  Graph is NULL ");
      answer = CheckGraphNull;
      return;
    }
    static const char* const levels[] = {"Light", "Light", "Node", "Location", "Objets Selection"};
    bool isDetailed = level >= ScopeLevel::Node && level <= ScopeLevel::Selection;
    QORUnicodeString title = QORUnicodeString("---  Dump Container BRep <") +
                             (option == Shown::Faults ? "Check + " : "") + levels[isDetailed ? level : 0] +
                             "> --- (graph *" + std::to_string(graph->GetBrpEle());
    title = title +
            (option == Shown::Faults ? ")  -----<Error/Warning only>-------" : ")  --------------------------------");
    bool hasTitle = option == Shown::Everything || option == Shown::Faults;
    if (hasTitle) Write(enter, title, endl);
    for (int i = 1; i <= graph->GetNbScopes(); ++i) {
      QORBrpScope* scope = graph->GetScope(i);
      if (level >= 2 && level <= 5) WriteLine();
      QORMfCheckCode code = DumpScope(scope, i, level, option);
      if (!scope || !code) continue;
      scopes.Append(scope);
      codes.Append(code);
      answer = CheckKO;
    }
    if (level != ScopeLevel::Light) {
      if (!graph->GetNbScopes()) Write("* --> pas de scope associe au graph ", endl);
      graph->CheckItAll();
      WriteLine("    Check Graph *", graph->GetBrpEle(), " end ");
    }
    if (hasTitle) Write(leave, title, endl);
    Write(endl);
  });
  if (isDone) return answer;
  Write(endl);
  return CheckKO;
}

// --- A scope ---

static QORMfCheckCode DumpLightScope(QORBrpScope* scope, int index, int option) {
  if (!scope) return CheckOK;
  QORMfTrace::trace.Margin(0);
  ScopeState state(scope, briefWords);
  auto begin = [&] {
    Write(comment);
    if (index) Write(index, " ");
    Write("scope *", scope->GetBrpEle(), " ");
  };
  QORMfCheckCode code = CheckOK;
  if (LacksFeature(scope)) {
    begin();
    Write(" (", scope->GetNbNodes(), ") ", comError, " Lien scope (Actif) / feature KO (#0)  ,  ", state.kind, " : ",
          state.tag, endl);
    code = CheckScopeNoFeature;
  } else if (!scope->GetNbNodes()) {
    begin();
    Write(" (", comError, " pas de node) ,  ");
    DumpFeatureTail(scope, briefWords, " [ father :");
    code = CheckScopeNoNode;
  } else if (option == Shown::Everything) {
    begin();
    Write(state.state, "  (", scope->GetNbNodes(), ") , ");
    DumpFeatureTail(scope, briefWords, " [ father :");
  }
  return option >= Shown::Faults ? QORMfBRepDump::CheckScope(scope, option, 0) : code;
}

static void DumpScopeLine(QORBrpScope* scope, int index, int option) {
  ScopeState state(scope, fullWords);
  bool isBroken = LacksFeature(scope);
  if (!isBroken && option != Shown::Everything) return;
  Write(comment);
  if (index)
    Write(index, "---> Scope *", scope->GetBrpEle(), " <---- ", state.state, " (", scope->GetNbNodes(), ") , ");
  else if (isBroken)
    Write("Scope *", scope->GetBrpEle(), " <----  (", scope->GetNbNodes(), ") ");
  else
    Write("Scope *", scope->GetBrpEle(), " <---- ", state.state, " (", scope->GetNbNodes(), ") , ");
  if (!isBroken) return DumpFeatureTail(scope, fullWords, " [father : ");
  Write(comError, index ? " Lien scope Actif / feature KO (#0)  , " : "  Lien scope Actif / feature KO (#0) , ",
        state.kind, " : ", state.tag, endl);
}

static QORMfCheckCode DumpDetailedScope(QORBrpScope* scope, int index, int level, int option) {
  if (!scope) {
    WriteLine("scope is NULL ");
    return CheckScopeNull;
  }
  QORMfTrace::trace.Margin(0);
  static const char* const levels[] = {"Node", "Location", "Objet Selection"};
  QORUnicodeString title = QORUnicodeString("---  Dump Scope ----- <") +
                           (level <= ScopeLevel::Selection ? levels[level - ScopeLevel::Node] : "") +
                           "> ----------------";
  if (!index) Write(enter, title, endl);
  DumpScopeLine(scope, index, option);
  for (int i = 1; i <= scope->GetNbNodes(); ++i) {
    QORBrpObject* node = scope->GetNode(i);
    if (level == ScopeLevel::Node) QORMfBRepDump::DumpNode(node, scope, NodeLevel::Lines, option);
    if (level == ScopeLevel::Location) QORMfBRepDump::DumpNode(node, scope, NodeLevel::Short, option);
    if (level != ScopeLevel::Selection) continue;
    if (QORIDump_var selection = node) selection->Dump(DumpLevel::Block);
  }
  if (!index) Write(leave, title, endl);
  return CheckOK;
}

QORMfCheckCode QORMfBRepDump::DumpScope(QORBrpScope* scope, int index, int level, int option) {
  QORMfCheckCode code = CheckOK;
  bool isDone = Guarded("Dump Scope", [&] {
    code = level <= ScopeLevel::Light ? DumpLightScope(scope, index, option)
                                      : DumpDetailedScope(scope, index, level, option);
  });
  if (isDone) return code;
  Write(endl);
  return CheckKO;
}

QORMfCheckCode QORMfBRepDump::CheckScope(QORBrpScope* scope, int traceLevel, int rethrow) {
  QORMfTrace::trace.Margin(0);
  if (!scope) {
    WriteLine(comError, "Check Scope : scope NULL");
    Write(endl);
    return CheckScopeNull;
  }
  QORError* error = qor::Guard([&] {
    if (!scope->GetGraph()) return;
    int before = traceLevel >= 1 ? ReportTrace(traceLevel) : 0;
    QORReportAppliElt(scope, 0).Check(scope->GetGraph());
    if (before) ReportTrace(before);
  });
  if (!error) return CheckOK;
  DumpERR("Check Scope", error);
  if (rethrow) qor::Raise(error);
  Flush(error);
  return CheckScopeKO;
}

// --- A node ---

namespace {
QORBaseUnknown_var FirstObjectOf(const QORBrpRoot* root) {
  return root->GetNbAssociatedObjects() ? root->GetAssociatedObject(1) : nullptr;
}

// What its cell is in the body that the node was made for.
const char* CellWord(QORBrpObject* node) {
  QORCell_var cell = node->GetNbAssociatedObjects() == 1 ? FirstObjectOf(node) : nullptr;
  QORBody_var body = cell ? FirstObjectOf(node->GetCreatingScope()) : nullptr;
  if (!body) return "Undefined";
  int type = 0, bearsName = 0;
  QORError* error = qor::Guard([&] { bearsName = QORMfTopoServices::IsAGNCell(cell, body, type); });
  if (!error) return bearsName && WordOfElement(type) ? WordOfElement(type) : "Invalid GN Cell";
  bool isForeign = error->IsAKindOf(QORTopObjInternalError::ClassName());
  Flush(error);
  return isForeign ? "*** Error *** Cell not in CreatingBody " : "*** Error *** Analyse Type Cell KO";
}

const char* ClassWord(QORBrpObject* node) {
  QORBaseUnknown_var object = FirstObjectOf(node);
  return object ? object->GetImpl()->IsA() : "Undefined";
}

const char* ObjectsWord(const QORBaseUnknown_var& first) {
  if (QORFace_var(first)) return "faces";
  if (QOREdge_var(first)) return "edges";
  if (QORVertex_var(first)) return "vertex";
  return QORGeometry_var(first) ? "geometries" : "cells";
}

void DumpLabelOf(QORBrpObject* node, QORBrpScope* scope) {
  QORUnicodeString label = node->GetLabel() ? QORUnicodeString(*node->GetLabel()) : QORUnicodeString();
  QORISketch_var sketch = FeatureOf(scope);
  QORISpecObject_var element = sketch ? QORMfBRepUtils::GetSketchSubElement(sketch, node) : nullptr;
  if (element)
    Write("  [reportName : ", label, ",", element->GetName(), "]");
  else
    Write("  [label : ", label, "]");
}

void DumpNodeLine(QORBrpObject* node, QORBrpScope* scope, const QORISpecObject_var& creator) {
  Write(comment, "   node *", node->GetBrpEle());
  if (IsTemporaryResult(creator)) return Write(" <Stockage>  (pointed objects : ", ClassWord(node), ")", endl);
  if (node->GetNbAssociatedObjects())
    Write(" <", WordOfReport(node), " , ", CellWord(node), "> (pointed objects :", ClassWord(node), ")");
  else if (QORISketch_var(creator))
    Write(" (pointed objects : 0 )");
  else
    Write(" ", comError, "(pointed objects : 0)");
  if (scope) DumpLabelOf(node, scope);
  Write(endl);
}

void DumpCreator(const QORBrpScope* scope, const QORISpecObject_var& feature) {
  ScopeState state(scope, fullWords);
  WriteLine("    - creatingScope : *", scope->GetBrpEle(), " ", state.state, " ,  ",
            feature ? feature->GetDisplayName() : "NULL", " : (#", QORMfGetDiezele(feature), " , ",
            feature ? feature->GetName() : "NULL", ") , ", state.kind, " : ", state.tag);
}

template <class Get>
std::vector<QORBrpObject*> Relatives(int count, Get&& get) {
  std::vector<QORBrpObject*> nodes;
  for (int i = 1; i <= count; ++i)
    if (QORBrpObject* node = get(i)) nodes.push_back(node);
  return nodes;
}

std::vector<QORBrpObject*> ParentsOf(QORBrpObject* node) {
  return Relatives(node->GetNbParents(), [&](int i) { return node->GetParent(i); });
}

void WriteNumbers(const std::vector<QORBrpObject*>& nodes) {
  WriteList(nodes, [](QORBrpObject* node) { Write("*", node->GetBrpEle()); });
}

void DumpRelations(QORBrpObject* node) {
  std::vector<QORBrpObject*> parents = ParentsOf(node),
                             children = Relatives(node->GetNbChildren(), [&](int i) { return node->GetChild(i); });
  int objects = node->GetNbAssociatedObjects();
  if (objects || !parents.empty() || !children.empty()) Write(comment, "    - ");
  if (objects) {
    Write(ObjectsWord(node->GetAssociatedObject(1)), " [ ");
    for (int i = 1; i <= objects; ++i) Write(i > 1 ? " , " : "", QORMfGetTag(node->GetAssociatedObject(i)));
    Write(" ] ");
  }
  bool hasMore = objects;
  auto relatives = [&](const char* caption, const std::vector<QORBrpObject*>& nodes) {
    if (nodes.empty()) return;
    Write(hasMore ? ", " : "", caption);
    WriteNumbers(nodes);
    Write("] ");
    hasMore = true;
  };
  relatives("fathers [", parents);
  relatives("sons    [", children);
  Write(endl);
}

// --- Its history ---

struct Origin {
  const char *arrow, *orphan;  // null: a node of this type needs no parent
  bool isFollowed;             // with one parent, the walk goes on there
};

constexpr Origin origins[] = {{" <-M- ", " Modif sans Parent ", true},
                              {" <-G- ", nullptr, false},
                              {" <-C- ", " Covering sans Parent ", false},
                              {" <-PCov(M)- ", " PseudoCovering sans Parent ", true}};

struct Walk {
  struct Step {
    QORBrpObject* node;
    const char* arrow;
  };

  std::vector<Step> steps;
  std::vector<QORBrpObject*> parents;  // of the last step, where the walk ended

  // Writes the way back to where the node was made.
  explicit Walk(QORBrpObject* node) {
    Write(comment, " Histo nodes ");
    while (node) node = StepTo(node);
  }

 private:
  QORBrpObject* StepTo(QORBrpObject* node) {
    Write("*", node->GetBrpEle());
    int type = QORReportGNAccess::GetNodeType(node), count = node->GetNbParents();
    if (type < 0 || type >= int(std::size(origins))) {
      steps.push_back({node, ""});
      return nullptr;
    }
    const Origin& origin = origins[type];
    const char* arrow = type == QORBrpObject::Modification && count > 1 ? " <-S- " : origin.arrow;
    steps.push_back({node, arrow});
    if (!count) {
      origin.orphan ? Write(comError, origin.orphan) : Write(" <-G ", endl);
      return nullptr;
    }
    Write(arrow);
    if (count == 1 && origin.isFollowed) return node->GetParent(1);
    parents = ParentsOf(node);
    if (count == 1 && type == QORBrpObject::Covering) return nullptr;
    Write("[");
    WriteNumbers(parents);
    Write("]", endl);
    return nullptr;
  }
};

void WriteOrigin(const char* opening, QORBrpObject* node) {
  const QORBrpScope* scope = node->GetCreatingScope();
  QORISpecObject_var feature = FeatureOf(scope);
  QORUnicodeString name = JournalingNameOf(feature);
  if (name.IsEmpty() && feature) name = feature->GetDisplayName();
  Write(opening, name, ",#", scope->GetAssociatedFeature(), ",*", scope->GetBrpEle(), ")");
}

void DumpHistory(QORBrpObject* node) {
  Walk walk(node);
  Write(comment, "CreatingScope : name,*BrpEle,#ele : ");
  for (auto& step : walk.steps) {
    WriteOrigin(" (", step.node);
    Write(step.arrow);
  }
  if (!walk.parents.empty()) {
    Write("[");
    WriteList(walk.parents, [](QORBrpObject* parent) { WriteOrigin("(", parent); });
    Write("]");
  }
  Write(endl);

  QORBrpScope* creator = node->GetCreatingScope();
  QORBrpGraph* graph = creator->GetGraph();
  if (!graph) return;
  Write(comment, " is in Scopes : (CS *", creator->GetBrpEle(), ",#", creator->GetAssociatedFeature(), ") ");
  std::vector<QORBrpScope*> holders;
  for (int i = 1; i <= graph->GetNbScopes(); ++i)
    if (QORBrpScope* scope = graph->GetScope(i); scope != creator && scope->Has(node)) holders.push_back(scope);
  WriteList(holders,
            [](QORBrpScope* scope) { Write("(*", scope->GetBrpEle(), ",#", scope->GetAssociatedFeature(), ")"); });
  Write(endl);
}

void DumpReference(QORBrpObject* node, const QORISpecObject_var& creator) {
  if (!IsTemporaryResult(creator)) {
    Write(comment, "   node *", node->GetBrpEle());
    QORNamingReference* reference =
        creator ? node->GetLocation()->GetNamingReference(creator->GetFeatContainer()) : nullptr;
    if (reference) Write(" ->", reference->PrintableName().GetPrintable(), "<-");
    if (reference) reference->Release();
  }
  Write(endl);
}
}  // namespace

void QORMfBRepDump::DumpNode(QORBrpObject* node) { DumpNode(node, nullptr, NodeLevel::Lines, 0); }

QORMfCheckCode QORMfBRepDump::DumpNode(QORBrpObject* node, QORBrpScope* scope, int level, int) {
  if (!node) {
    WriteLine("   node is NULL ");
    return CheckKO;
  }
  Guarded("Dump Node", [&] {
    QORBrpScope* creatingScope = node->GetCreatingScope();
    QORISpecObject_var creator = FeatureOf(creatingScope);
    if (level == NodeLevel::Short) return DumpReference(node, creator);
    if (level < NodeLevel::Lines || level > NodeLevel::All) return Write(endl);
    if (level != NodeLevel::History) {
      DumpNodeLine(node, scope, creator);
      if (!IsTemporaryResult(creator) && scope != creatingScope) DumpCreator(creatingScope, creator);
      DumpRelations(node);
    }
    if (level != NodeLevel::Lines) DumpHistory(node);
  });
  return CheckOK;
}
