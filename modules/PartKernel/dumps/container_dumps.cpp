// The features of a container, each with its scope, or how many there are of each kind.
#include <algorithm>

#include "PartKernel/brep/QORMfBRepServices.h"
#include "PartKernel/brep/QORMfBRepUtils.h"
#include "PartKernel/dumps/lines.h"
#include "PartKernel/interfaces/QORIGeometricalElement.h"
#include "PartKernel/interfaces/QORIMechanicalImport.h"
#include "PartKernel/interfaces/QORIMechanicalProperties.h"
#include "PartKernel/interfaces/QORIShapeFeatureBody.h"
#include "PartKernel/interfaces/QORIUpdateError.h"
#include "features/QORIContainer.h"
#include "naming/QORBrpGraph.h"

using namespace dumps;

namespace ContainerDump {
enum : int { ByInterface = 1, ByKeyword, CountTypes, CountNodes };

enum : int { Everything, FaultsOnly };

// Whether a feature must have a scope.
enum : int { NeedsScope = 1, HasNoneYet, IsUnused };
}  // namespace ContainerDump

// --- The container ---

static void DumpHeading(int kind, const QORUnicodeString& text) {
  using namespace ContainerDump;
  if (kind == ByInterface && !text.IsEmpty()) WriteLine("--> Filtrage sur interface : ", text);
  if (kind == ByKeyword && !text.IsEmpty()) WriteLine("--> Filtrage sur mot cle : ", text);
  if (kind == CountTypes) WriteLine("--> Stats sur le container  : nb de features / types");
  if (kind == CountNodes) WriteLine("--> Stats sur le container  : nb nodes /scopes + nb Cells / Body");
}

static bool IsWanted(const QORISpecObject_var& feature, int kind, const QORUnicodeString& text) {
  using namespace ContainerDump;
  if (text.IsEmpty()) return true;
  if (kind == ByInterface) return bool(qor::Take(feature->QueryInterface(text.ConvertToChar())));
  if (kind != ByKeyword) return true;
  return feature->GetName().SearchSubString(text) >= 0 || feature->GetDisplayName().SearchSubString(text) >= 0;
}

static void DumpTypes(const QORListValQORISpecObject_var& features) {
  std::vector<std::pair<std::string, int>> counts;
  for (const QORISpecObject_var& feature : features) {
    std::string type = feature->GetImpl()->IsA();
    auto known = std::ranges::find(counts, type, &std::pair<std::string, int>::first);
    known == counts.end() ? void(counts.emplace_back(type, 1)) : void(++known->second);
  }
  if (counts.empty()) return Write(comWarning, "Empty Container", endl);
  for (auto& [type, count] : counts) {
    QORString share;
    QORMfBRepDump::DumpAff(100. * count / features.Size(), share);
    WriteLine(count, " features ", type.c_str(), " (", share.CastToCharPtr(), "%)");
  }
  Write(int(counts.size()), " Total type of features ", endl, features.Size(), " Total of features ", endl);
}

QORMfCheckCode QORMfBRepDump::DumpContainer(const QORIContainer_var& container, int kind, int option,
                                            const QORUnicodeString& text) {
  QORListValQORISpecObject_var features;
  QORRawCollint codes;
  return DumpContainer(container, kind, option, text, features, codes);
}

QORMfCheckCode QORMfBRepDump::DumpContainer(const QORIContainer_var& container, int kind, int option,
                                            const QORUnicodeString& text, QORListValQORISpecObject_var& features,
                                            QORRawCollint& codes) {
  using namespace ContainerDump;
  static const char* const titles[] = {"---  Dump Container Feature ---------------------------------------",
                                       "---  Dump Container Feature -----<Error/Warning only>----------------------"};
  const char* title = option == Everything || option == FaultsOnly ? titles[option] : nullptr;
  bool isDone = Guarded("Dump Container", [&] {
    Write(endl);
    if (title) Write(enter, title, endl);
    if (container) {
      QORBrpGraph* graph = QORMfGraphOfPart(container);
      DumpHeading(kind, text);
      QORListValQORISpecObject_var wanted;
      int position = 0;
      for (const QORBaseUnknown_var& member : container->ListMembers(QORISpecObject::ClassName())) {
        QORISpecObject_var feature = member;
        int place = position++;
        if (!IsWanted(feature, kind, text)) continue;
        wanted.Append(feature);
        if (kind == ByInterface || kind == ByKeyword || kind == CountNodes)
          DumpFeature(feature, graph, place, kind, option, features, codes);
      }
      if (kind == CountTypes) DumpTypes(wanted);
    }
    if (title) Write(leave, title, endl);
    Write(endl);
  });
  if (!isDone) Write(endl);
  return CheckOK;
}

// --- One feature ---

namespace {
// The scope that the feature shows, and the one that the graph has for it.
struct FeatureScopes {
  FeatureScopes(const QORISpecObject_var& feature, QORBrpGraph* graph) {
    if (QORIGeometricalElement_var element = feature) shown = element->GetScope();
    if (graph) internal = graph->FindScope(QORMfGetDiezele(feature));
  }

  QORBrpScope *shown = nullptr, *internal = nullptr;
};

void DumpNodeCount(const QORISpecObject_var& feature, const QORBrpScope* scope) {
  using namespace ContainerDump;
  QORUnicodeString number = QORMfBRepDump::GetDiezeleString(feature), count;
  if (scope) {
    QORMfBRepDump::DumpInt(scope->GetNbNodes(), count);
    return Write("#", number, " -> ", count, " nodes ", endl);
  }
  int need = QORMfBRepUtils::IsElemWithScope(feature);
  if (need == NeedsScope) Write("#", number, comError, " scope not found ", endl);
  if (need == HasNoneYet) Write("#", number, " --- INFO --- scope not yet created ", endl);
  if (need == IsUnused) Write("#", number, " --- INFO ---  not used Foldplate feature without scope ", endl);
}

void DumpPosition(const QORISpecObject_var& feature, int position, const char* father) {
  Write(comment);
  if (position) Write(position, "  ");
  Write(Named{feature});
  if (QORISpecObject_var above = feature->GetFather()) Write(father, Named{above}, "] ");
}

void DumpStateOf(const QORISpecObject_var& feature) {
  QORIUpdateError_var errors = feature;
  if (qor::IsInactive(feature)) Write(" <Inactived> ");
  Write(feature->IsUpToDate(nullptr) ? " <Updated> " : " <NotUpdated> ");
  if (errors && errors->TestExistingUpdateError()) Write(" <UpdateERROR> ");
  if (QORIMechanicalImport_var import = feature)
    Write(import->IsImported() ? " <Imported, " : " <NotImported, ",
          import->IsResultSynchronized() ? "Synchronized> " : "NotSynchronized> ");
}

void DumpScopePiece(const char* caption, const QORBrpScope* scope) {
  ScopeState state(scope, fullWords);
  Write(caption, scope->GetBrpEle(), ",", state.kind, " :", state.tag, ")");
}

QORMfCheckCode DumpMissingScope(const QORISpecObject_var& feature) {
  using namespace ContainerDump;
  int need = QORMfBRepUtils::IsElemWithScope(feature);
  bool isFault = need == NeedsScope && QORIShapeFeatureBody_var(feature);
  if (isFault)
    Write(" ", comError, " Scope not Found");
  else if (need == NeedsScope)
    Write(" ", comWarning, " Scope not Found ");
  else if (need == HasNoneYet)
    Write(" --- INFO ---  Scope not yet created");
  else if (need == IsUnused)
    Write(" --- INFO ---  not used Foldplate feature without scope ", endl);
  return isFault ? CheckScopeNotFound : CheckOK;
}

QORMfCheckCode DumpWhole(const QORISpecObject_var& feature, const FeatureScopes& scopes, int position,
                         bool lacksScope) {
  QORMfCheckCode code = CheckOK;
  DumpPosition(feature, position, "  [father : ");
  DumpStateOf(feature);
  if (scopes.shown && scopes.shown == scopes.internal) {
    DumpScopePiece(" (scope : *", scopes.shown);
  } else if (scopes.shown && scopes.internal) {
    DumpScopePiece(" [(scope interne: *", scopes.internal);
    DumpScopePiece(",(scope associe: *", scopes.shown);
    Write("]");
  } else if (scopes.shown) {
    DumpScopePiece(" (scope associe : *", scopes.shown);
  } else if (scopes.internal) {
    DumpScopePiece(" (scope interne: *", scopes.internal);
  } else if (lacksScope) {
    code = DumpMissingScope(feature);
  }
  Write(endl);
  return code;
}

QORMfCheckCode DumpFault(const QORISpecObject_var& feature, int position) {
  using namespace ContainerDump;
  int need = QORMfBRepUtils::IsElemWithScope(feature);
  if (need != NeedsScope && need != HasNoneYet && need != IsUnused) return CheckOK;
  bool isFault = need == NeedsScope && QORIShapeFeatureBody_var(feature);
  DumpPosition(feature, position, " [father : ");
  if (isFault) Write(" ", comError, " Scope not found");
  if (need == HasNoneYet) Write(" --- INFO ---  scope not yet created");
  if (need == IsUnused) Write(" --- INFO ---  Not Used Foldplate feature without scope");
  Write(endl);
  return isFault ? CheckScopeNotFound : CheckOK;
}
}  // namespace

QORMfCheckCode QORMfBRepDump::DumpFeature(const QORISpecObject_var& feature, QORBrpGraph* graph, int position, int kind,
                                          int option) {
  using namespace ContainerDump;
  if (!feature) {
    WriteLine("   feature is NULL ");
    return CheckKO;
  }
  QORMfCheckCode code = CheckOK;
  bool isDone = Guarded("Dump Feature", [&] {
    FeatureScopes scopes(feature, graph);
    bool isElement = bool(QORIGeometricalElement_var(feature));
    bool lacksScope = isElement && !qor::IsInactive(feature) && !scopes.shown && !scopes.internal;
    if (kind == CountNodes) {
      if (isElement) DumpNodeCount(feature, scopes.internal);
    } else if (option == Everything) {
      code = DumpWhole(feature, scopes, position, lacksScope);
    } else if (lacksScope) {
      code = DumpFault(feature, position);
    }
  });
  if (!isDone) Write(endl);
  return code;
}

QORMfCheckCode QORMfBRepDump::DumpFeature(const QORISpecObject_var& feature, QORBrpGraph* graph, int position, int kind,
                                          int option, QORListValQORISpecObject_var& features, QORRawCollint& codes) {
  QORMfCheckCode code = DumpFeature(feature, graph, position, kind, option);
  if (feature && code) {
    features.Append(feature);
    codes.Append(code);
  }
  return code;
}
