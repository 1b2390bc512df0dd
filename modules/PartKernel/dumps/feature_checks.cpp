// Whether features have the scopes that they should have, one by one or all of a body or a container.
#include "PartFacets/interfaces/QORIPrtContainer.h"
#include "PartFacets/interfaces/QORIPrtPart.h"
#include "PartKernel/brep/QORMfBRepUtils.h"
#include "PartKernel/dumps/check_lines.h"
#include "PartKernel/errors/mf_assert.h"
#include "PartKernel/interfaces/QORIGeometricalElement.h"
#include "PartKernel/interfaces/QORIMechanicalProperties.h"
#include "PartKernel/interfaces/QORIMechanicalTool.h"
#include "PartKernel/interfaces/QORIMfBRep.h"
#include "PartKernel/interfaces/QORIShapeFeatureBody.h"
#include "PartKernel/interfaces/QORIUpdateError.h"
#include "features/QORIContainer.h"
#include "features/QORIDescendants.h"
#include "geometry/QORBody.h"
#include "naming/QORBrpGraph.h"

using namespace dumps;

void QORMfBRepCheck::CheckFeature(const QORISpecObject_var& feature, unsigned long mask) {
  constexpr int NoLevel = 0;
  MfAssert(feature, "!!feature");
  if (mask & MFCheck_GN) {
    if (CheckFeature(feature, nullptr, NoLevel, CheckMode::Names + CheckMode::PerCell) != CheckKO) return;
    TellError(feature, " Check GenericNaming/Topologiy KO");
    FailCheck<QORMfErrCheckScopeBodyKO>("Check GenericNaming/Topologiy KO", feature);
  }
  if (mask & MFCheck_Feature) {
    if (CheckFeature(feature, nullptr, NoLevel, CheckMode::Coherence + CheckMode::PerCell) != CheckKO) return;
    TellError(feature, " Check Structure Feature KO");
    FailCheck<QORMfErrCheckKO>("heck Structure Feature KO", feature);
  }
}

static QORMfCheckCode RefuseNull() {
  WriteLine("   feature : ***NullPointer*** ");
  return CheckKO;
}

QORMfCheckCode QORMfBRepCheck::CheckFeature(const QORISpecObject_var& feature, QORBrpGraph* graph, int level,
                                            int mode) {
  if (!feature) return RefuseNull();
  return GuardedCheck("Check Feature ", [&] {
    CheckCount count;
    int what = mode >= CheckMode::PerCell ? mode - CheckMode::PerCell : mode;
    if (what == CheckMode::Names || what == CheckMode::Both) count.Add(CheckFeatureGN(feature, graph, level, mode));
    if (what == CheckMode::Coherence || what == CheckMode::Both) count.Add(CheckFeatureCoherence(feature, level, mode));
    return count.Result();
  });
}

QORMfCheckCode QORMfBRepCheck::CheckFeatureCoherence(const QORISpecObject_var&, int, int) {
  WriteLine(" Not Yet Implemented ");
  return CheckOK;
}

QORMfCheckCode QORMfBRepCheck::CheckBRepFeature(const QORISpecObject_var& feature, QORBrpScope* scope,
                                                const QORBody_var& body, int mode) {
  if (!feature || !scope || !body) return CheckOK;
  return GuardedCheck("Check BRepFeature ", [&] {
    if (!QORIMfBRep_var(feature)) return TellError(feature, " Not a brep feature ");
    return IsTemporaryResult(feature) ? CheckOK : CheckTopoGN(feature, scope, body, mode);
  });
}

// --- The scope of a feature ---

namespace {
class FeatureCheck {
 public:
  FeatureCheck(const QORISpecObject_var& feature, QORBrpGraph* graph, int mode)
      : feature(feature), graph(graph), mode(mode), element(feature) {
    QORIPrtContainer_var features = feature->GetFeatContainer();
    hasNames = features && features->GetBRepContainer();
    containerGraph = QORMfGraphOfPart(feature->GetFeatContainer());
    if (element) shown = element->GetScope();
    if (containerGraph) internal = containerGraph->FindScope(QORMfGetDiezele(feature));
  }

  QORMfCheckCode Run() {
    if (QORMfCheckCode fault = FindFault()) return fault;
    CheckCount count;
    QORBrpScope* checked = shown;
    if (shown && internal && shown != internal) {
      count.Add(TellWarning(feature, " Invalid Algo GetScope() (scope *", shown->GetBrpEle(), " != internalScope *",
                            internal->GetBrpEle(), ") "));
    } else if (!shown && internal && QORIMfBRep_var(feature)) {
      return QORMfBRepCheck::CheckBRepFeature(feature, internal, BodyIn(internal), mode);
    } else if (!shown && internal) {
      if (element)
        count.Add(TellWarning(feature, " Invalid Algo GetScope() (scope *", internal->GetBrpEle(), " notFound)"));
      checked = internal;
    } else if (!shown) {
      count.Add(CheckMissing());
    }
    count.Add(QORMfBRepCheck::CheckTopoGN(feature, checked, BodyIn(checked), mode));
    return count.Result();
  }

 private:
  template <class... Piece>
  QORMfCheckCode Tell(const Piece&... message) {
    return TellError(feature, message...);
  }

  static QORBaseUnknown_var ObjectOf(const QORBrpScope* scope) {
    return scope && scope->GetNbAssociatedObjects() ? scope->GetAssociatedObject(1) : nullptr;
  }

  static QORBody_var BodyIn(const QORBrpScope* scope) { return ObjectOf(scope); }

  static bool NamesNoGeometry(const QORBrpScope* scope) {
    QORBaseUnknown_var object = ObjectOf(scope);
    return object && !QORGeometry_var(object);
  }

  QORMfCheckCode FindFault() {
    auto address = [](const QORBrpScope* scope) { return static_cast<const void*>(scope); };
    if (hasNames && !containerGraph) return Tell(" graph not found");
    if (graph && graph != containerGraph)
      return Tell(" graph ", containerGraph ? containerGraph->GetBrpEle() : 0UL, " != initial graph ",
                  graph->GetBrpEle());
    if (!QORMfGetDiezele(feature)) return Tell(" Invalid Diezele ");
    if (shown && shown->IsDeleted()) return Tell(" scope (", address(shown), ")", shown->GetBrpEle(), " deleted ");
    QORBrpGraph* own = shown ? shown->GetGraph() : nullptr;
    if (shown && !own) return Tell(" graph not found for scope *", shown->GetBrpEle());
    if (own && graph && own != graph)
      return Tell(" graph ", own->GetBrpEle(), " != initial graph *", graph->GetBrpEle());
    if (own && containerGraph && own != containerGraph)
      return Tell(" graph ", own->GetBrpEle(), " != reference graph *", containerGraph->GetBrpEle());
    if (internal && internal->IsDeleted())
      return Tell(" internalScope (", address(internal), ")", internal->GetBrpEle(), " deleted ");
    if (NamesNoGeometry(shown)) return Tell(" Invalid Pointed Object for Scope *", shown->GetBrpEle());
    if (NamesNoGeometry(internal)) return Tell(" Invalid Pointed Object for internal Scope *", internal->GetBrpEle());
    return CheckOK;
  }

  // An update leaves out what is switched off or fails, and with it what serves that: its result, its sketch.
  static bool IsLeftOut(QORISpecObject_var tested) {
    for (; tested; tested = tested->GetFather()) {
      QORIUpdateError_var errors = tested;
      if (qor::IsInactive(tested) || (errors && errors->TestExistingUpdateError())) return true;
    }
    return false;
  }

  QORMfCheckCode CheckMissing() {
    enum { NeedsScope = 1, HasNoneYet, IsUnused };

    if (!element || IsLeftOut(feature)) return CheckOK;
    int need = QORMfBRepUtils::IsElemWithScope(feature);
    if (need == NeedsScope)
      return QORIShapeFeatureBody_var(feature) ? Tell(" Scope not found") : TellWarning(feature, " Scope not found ");
    if (need == HasNoneYet) Write(" --- INFO --- ", Named{feature}, " --- ", " Scope not yet created ", endl);
    if (need == IsUnused)
      Write(" --- INFO --- ", Named{feature}, " --- ", " not used Foldplate feature without scope ", endl);
    return CheckOK;
  }

  const QORISpecObject_var& feature;
  QORBrpGraph *graph, *containerGraph;
  int mode;
  QORIGeometricalElement_var element;
  bool hasNames;
  QORBrpScope *shown = nullptr, *internal = nullptr;  // by the feature, and by the graph for its number
};
}  // namespace

QORMfCheckCode QORMfBRepCheck::CheckFeatureGN(const QORISpecObject_var& feature, QORBrpGraph* graph, int, int mode) {
  if (!feature) return RefuseNull();
  return GuardedCheck("Check Fetaure GN ", [&] { return FeatureCheck(feature, graph, mode).Run(); });
}

// --- Many features ---

static QORMfCheckCode Conclude(const CheckCount& count, const char* where, const char* sound, int total) {
  if (count.errors)
    Write(comError, count.errors, " Features KO in ", where, "  / ", total, " features ", endl);
  else if (count.warnings)
    Write(comWarning, count.warnings, " Features suspects in ", where, "  / ", total, " features ", endl);
  else
    WriteLine(sound);
  return count.Result();
}

QORMfCheckCode QORMfBRepCheck::CheckContainer(const QORIContainer_var& container, int mode,
                                              const QORUnicodeString& text) {
  static constexpr const char* title = "---  Check Container Feature ---------------------------------------";
  Write(enter, title, endl);
  if (!container) {
    Write(comError, " Container : ***NullPointer*** ", endl);
    return CheckKO;
  }
  return GuardedCheck("Check Container ", [&] {
    if (mode == 1 && !text.IsEmpty()) WriteLine("--> Filtrage sur interface : ", text);
    if (mode == 2 && !text.IsEmpty()) WriteLine("--> Filtrage sur mot cle : ", text);
    if (mode == 3) WriteLine("--> Stats sur le container  : ");
    QORBrpGraph* graph = QORMfGraphOfPart(container);
    QORListValQORBaseUnknown_var members = container->ListMembers(QORISpecObject::ClassName());
    CheckCount count;
    int level = 0;
    for (const QORISpecObject_var feature : members) {
      if (feature)
        count.Add(CheckFeature(feature, graph, level, mode));
      else
        Write(comError, " feature ", level, " : ***NullPointer*** ", endl);
      ++level;
    }
    QORMfCheckCode code = Conclude(count, "Container", " ==>  Container OK  ", members.Size());
    if (!code) Write(leave, title, endl, endl);
    return code;
  });
}

QORMfCheckCode QORMfBRepCheck::CheckTool(const QORISpecObject_var& tool, QORBrpGraph* graph, int level, int mode) {
  return GuardedCheck("Check Tool ", [&] {
    Write(endl, "--- Tool (", Named{tool}, ",", tool && tool->IsUpToDate(nullptr) ? " <Updated> " : " <NotUpdated> ");
    level ? Write(") n ", level, " ----------", endl) : Write(") -------------", endl);
    if (!QORIMechanicalTool_var(tool)) {
      WriteLine("   Tool : ***NullPointer*** ");
      return CheckKO;
    }
    QORListValQORISpecObject_var features = qor::ChildrenOf(tool);
    if (!features.Size()) return CheckOK;
    CheckCount count;
    int position = 0;
    for (const QORISpecObject_var& feature : features) count.Add(CheckFeature(feature, graph, ++position, mode));
    return Conclude(count, "Tool", " ==>  tool OK  ", features.Size());
  });
}

QORMfCheckCode QORMfBRepCheck::CheckPart(const QORIContainer_var& container, int) {
  static constexpr const char* title = "---  Check Part ---------------------------------------";
  return GuardedCheck("CheckPart ", [&] {
    Write(endl, enter, title, endl);
    QORIPrtContainer_var features = container;
    if (!container) return CheckOK;
    if (features && QORIPrtPart_var(features->GetPart())) Write("not yet implemented", endl);
    Write(leave, title, endl);
    return CheckOK;
  });
}
