// A whole part, and one of its bodies.
#include "PartFacets/interfaces/QORIBasicTool.h"
#include "PartFacets/interfaces/QORIPrtContainer.h"
#include "PartFacets/interfaces/QORIPrtPart.h"
#include "PartKernel/brep/QORMfBRepServices.h"
#include "PartKernel/dumps/lines.h"
#include "PartKernel/interfaces/QORIMechanicalTool.h"
#include "PartKernel/interfaces/QORINamingPart.h"
#include "PartKernel/interfaces/QORIShapeInOutAccess.h"
#include "features/QORIContainer.h"
#include "features/QORIDescendants.h"
#include "naming/QORBrpGraph.h"

using namespace dumps;

namespace {
namespace PartDump {
enum : int { AsList = 1, ByTool, NamingTables };
}

const char* UpdateWord(const QORISpecObject_var& feature) {
  return feature->IsUpToDate(nullptr) ? " <Updated> " : " <NotUpdated> ";
}

// What all dumps of features below the part are given.
struct Collected {
  QORBrpGraph* graph;
  int kind, option;
  QORListValQORISpecObject_var& features;
  QORRawCollint& codes;

  void Feature(const QORISpecObject_var& feature, int position) {
    QORMfBRepDump::DumpFeature(feature, graph, position, kind, option, features, codes);
  }

  void Tool(const QORISpecObject_var& tool, int position) {
    QORMfBRepDump::DumpTool(tool, graph, position, kind, option, features, codes);
  }

  void Features(const char* title, const QORListValQORISpecObject_var& listed) {
    if (listed.Size()) WriteLine(title);
    for (const QORISpecObject_var& feature : listed) Feature(feature, 0);
  }
};

void DumpTools(const QORIPrtPart_var& part, Collected& collected) {
  bool isList = collected.kind == PartDump::AsList;
  QORISpecObject_var main = part->GetMainTool();
  if (main && isList) {
    WriteLine("--- Tools ----------------------------");
    WriteLine("MainTool : ", Named{main}, UpdateWord(part));
  } else if (main) {
    collected.Tool(main, 0);
  }
  int position = 0;
  for (const QORISpecObject_var& tool : part->ListTools()) {
    ++position;
    if (tool == main) continue;
    isList ? WriteLine("Tool ", position, ":", Named{tool}) : collected.Tool(tool, position);
  }
}

void DumpLeaves(const QORIPrtPart_var& part, const QORListValQORISpecObject_var& planes, Collected& collected) {
  int position = 0;
  for (const QORISpecObject_var& leaf : part->ListGeometricalElements()) {
    if (planes.Locate(leaf)) continue;
    if (!position++) WriteLine("--- Leaf Features ---------------");
    collected.Feature(leaf, position);
  }
}

void DumpPartLine(const QORIPrtPart_var& part, const QORBrpGraph* graph) {
  QORISpecObject_var feature = part, product = part->GetRootProduct();
  Write(comment, "part : ", Named{feature}, UpdateWord(feature));
  if (product && !(product == feature)) Write("  product : ", Named{product});
  if (graph) Write("  (Graph GN : *", graph->GetBrpEle(), ", address ", static_cast<const void*>(graph), ")");
  Write(endl);
}

void DumpSections(const QORIPrtPart_var& part, Collected& collected) {
  using namespace PartDump;
  if (collected.kind == AsList || collected.kind == ByTool) {
    QORListValQORISpecObject_var planes = part->GetReferencePlanes();
    if (collected.kind == AsList) {
      collected.Features("--- RefPlanes -------------------", planes);
      collected.Features("--- ImportedBodys ---------------", part->ListImports());
      if (QORISpecObject_var body = part->GetBodyForExternalReferences())
        WriteLine("ExternalReference Body : ", Named{body});
    }
    DumpTools(part, collected);
    if (collected.kind == AsList) DumpLeaves(part, planes, collected);
  }
  if (QORINamingPart_var naming = collected.kind == NamingTables ? part : nullptr) naming->DumpBRepAccesses();
}
}  // namespace

QORMfCheckCode QORMfBRepDump::DumpPart(const QORIContainer_var& container, int kind, int option,
                                       QORListValQORISpecObject_var& features, QORRawCollint& codes) {
  static const char* const titles[] = {"---  Dump Part ---------------------------------------",
                                       "---  Dump Part -----<Check only>----------------------"};
  const char* title = option == 0 || option == 1 ? titles[option] : nullptr;
  bool isDone = Guarded("Dump Part", [&] {
    Write(endl);
    if (title) Write(enter, title, endl);
    QORIPrtPart_var part = qor::PartIn(container);
    if (!container) {
      Write(comWarning, " not a QORIPrtContainer", endl);
    } else if (!part) {
      Write(comWarning, " part Not Found", endl);
    } else {
      Collected collected{QORMfGraphOfPart(container), kind, option, features, codes};
      DumpPartLine(part, collected.graph);
      DumpSections(part, collected);
    }
    if (title) Write(leave, title, endl);
  });
  if (!isDone) Write(endl);
  return CheckOK;
}

QORMfCheckCode QORMfBRepDump::DumpTool(const QORISpecObject_var& tool, QORBrpGraph* graph, int position, int kind,
                                       int option, QORListValQORISpecObject_var& features, QORRawCollint& codes) {
  QORMfCheckCode code = CheckOK;
  bool isDone = Guarded("Dump Tools", [&] {
    Write(comment, "--- Tool (", Named{tool}, ",", tool ? UpdateWord(tool) : " <NotUpdated> ");
    position ? Write(") n ", position, " ----------", endl) : Write(") -------------", endl);
    if (!QORIMechanicalTool_var(tool)) {
      WriteLine("   Tool is NULL ");
      code = CheckKO;
      return;
    }
    QORListValQORISpecObject_var children = qor::ChildrenOf(tool);
    Collected collected{graph, kind, option, features, codes};
    int place = 0;
    for (const QORISpecObject_var& child : children) {
      collected.Feature(child, ++place);
      QORIShapeInOutAccess_var shape = child;
      if (!shape) continue;
      QORListValQORISpecAttribute_var inputs, outputs;
      shape->AppendBodyINAttributes(inputs);
      shape->AppendResultOUTAttribute(outputs);
      for (auto* attributes : {&inputs, &outputs})
        for (const QORISpecAttribute_var& attribute : *attributes) DumpAttr(attribute);
    }
  });
  if (!isDone) Write(endl);
  return code;
}
