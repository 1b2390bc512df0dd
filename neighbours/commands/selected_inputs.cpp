#include "neighbours/commands/selected_inputs.h"

#include <algorithm>

#include "PartFacets/interfaces/QORIBasicTool.h"
#include "PartFacets/interfaces/QORIMmGeneralSettings.h"
#include "PartFacets/interfaces/QORIPrtPart.h"
#include "PartKernel/clipboard/linked_copies.h"
#include "PartKernel/interfaces/QORIDatumFactory.h"
#include "PartKernel/interfaces/QORIMechanicalExport.h"
#include "PartKernel/interfaces/QORIMechanicalImport.h"
#include "PartKernel/interfaces/QORIMechanicalImportFactory.h"
#include "PartKernel/interfaces/QORIMechanicalTool.h"
#include "PartKernel/interfaces/QORIMfBRepFactory.h"
#include "PartKernel/interfaces/QORIMfBRepFeature.h"
#include "PartKernel/interfaces/QORIMfFsur.h"
#include "PartKernel/interfaces/QORIMfInternalImportFactory.h"
#include "PartKernel/interfaces/QORIPrtManagement.h"
#include "PartKernel/interfaces/QORIREdgeAccess.h"
#include "PartKernel/interfaces/QORIRSur.h"
#include "commands/frame/QORFrmEditor.h"
#include "commands/selection/QORCSO.h"
#include "features/QORIAlias.h"
#include "features/QORIDescendants.h"
#include "features/documents/QORDocument.h"
#include "features/paths/QORPathElement.h"
#include "knowledge/outside/QORISketch.h"
#include "neighbours/sketch/place/position.h"
#include "products/QORIProduct.h"

namespace neighbours {
// A geometrical set that lies in a body does not stand for it.
static QORPathElement_var PathToBody(const QORPathElement& path) {
  QORPathElement_var tool = qor::Take(path.GetSubPath(QORIBasicTool::ClassName()));
  return tool && QORIMechanicalTool_var(QORBaseUnknown_var(tool->GetLeafElement())) ? tool : nullptr;
}

// The path down to what suits, or nothing. A sketch may be selected by one of its lines, a body by one of its faces.
static QORPathElement_var Suiting(const ShapeKind& kind, QORPathElement& path) {
  QORBaseUnknown_var leaf = path.GetLeafElement();
  switch (kind.support) {
    case ShapeKind::None:
      return nullptr;
    case ShapeKind::Plane:
      return QORIRSur_var(leaf) || PlaneOf(leaf) ? &path : nullptr;
    case ShapeKind::Edges:
      return QORIREdgeAccess_var(leaf) ? &path : nullptr;
    case ShapeKind::Sketch:
      return qor::Take(path.GetSubPath(QORISketch::ClassName()));
    case ShapeKind::Body:
      return PathToBody(path);
  }
  return nullptr;
}

bool Suits(const ShapeKind& kind, QORPathElement& path) { return !!Suiting(kind, path); }

namespace {
struct Selected {
  QORPathElement_var path;
  QORBaseUnknown_var object = path->GetLeafElement();
};
}  // namespace

static QORPathElement_var PathOfWork() {
  return qor::Take(new QORPathElement(QORFrmEditor::GetCurrentEditor()->GetUIActiveObject()));
}

// Also on another instance of the part that is worked on.
static bool IsOnAnotherProduct(const Selected& selected) {
  QORIProduct_var there = qor::Take(selected.path->SearchObject(QORIProduct::ClassName())),
                  here = qor::Take(PathOfWork()->SearchObject(QORIProduct::ClassName()));
  return there && !(there == here);
}

// Of several bodies, the one in which people work takes in another: whichever was selected first.
static std::vector<Selected> AllSuiting(const ShapeKind& kind, QORCSO& selection) {
  std::vector<Selected> all;
  for (int i = 1; i <= selection.GetSize(); ++i)
    if (auto* path = dynamic_cast<QORPathElement*>(selection[i]->GetImpl()))
      if (QORPathElement_var suiting = Suiting(kind, *path)) all.push_back({suiting});
  if (kind.support == ShapeKind::Body)
    std::ranges::stable_partition(
        all, [](const Selected& body) { return IsOnAnotherProduct(body) || !IsBeingBuilt(body.object); });
  return all;
}

// To the solids that a body has become; none for other objects.
static std::vector<QORPathElement_var> PathsToResults(const Selected& selected) {
  QORListValQORBaseUnknown_var results;
  if (QORIMechanicalExport_var body = selected.object) body->ListExportableFeatures(results);
  std::vector<QORPathElement_var> paths;
  for (const QORBaseUnknown_var& result : results) {
    paths.push_back(qor::Take(new QORPathElement(*selected.path.operator->())));
    paths.back()->AddChildElement(result);
  }
  return paths;
}

// People who click a body of another product may mean its linked copy in the part, which lies in the same place.
static QORISpecObject_var FindLinkedCopy(const Selected& selected, const QORISpecObject_var& part) {
  for (const QORPathElement_var& path : PathsToResults(selected)) {
    QORISpecObject_var import = QORIMfInternalImportFactory_var(part->GetFeatContainer())->FindExistingImport(path);
    QORIMechanicalTool_var copy = import ? import->GetFather() : nullptr;
    if (copy && !copy->GetBooleanOperation()) return copy;
  }
  return nullptr;
}

// People go on where they were. Whether the copy follows its source is for them to choose.
static QORISpecObject_var CopyBody(const Selected& selected, const QORISpecObject_var& part) {
  std::vector<QORPathElement_var> results = PathsToResults(selected);
  if (results.empty()) RefuseInput("The body is empty.");
  QORISpecObject_var current = QORIPrtPart_var(part)->GetCurrentFeature();
  QORIMechanicalImportFactory_var factory = part->GetFeatContainer();
  QORISpecObject_var copy = factory->CreateNonAssociativeImport(results[0], QORIBasicTool::ClassName(), PathOfWork());
  QORIPrtManagement_var(part)->SetCurrentFeature(current);
  copy->SetName(NameOfLinked(selected.object));
  NumberAmongNamesakes(copy);
  QORIMmGeneralSettings_var settings = QORDocument::Of(part);
  if (!settings || !settings->GetSelectLink())
    for (const QORIMechanicalImport_var solid : qor::ChildrenOf(copy, QORIMechanicalImport::ClassName()))
      solid->BreakLink();
  return copy;
}

// A face becomes a feature. What was selected on another product of the assembly is imported from there.
static QORBaseUnknown_var SupportFrom(const Selected& selected, const QORISpecObject_var& part) {
  if (!IsOnAnotherProduct(selected)) {
    QORIMfBRepFactory_var factory = part->GetFeatContainer();
    return QORIRSur_var(selected.object) ? factory->CreateFsur(selected.object, 0) : selected.object;
  }
  if (QORISpecObject_var copy = FindLinkedCopy(selected, part)) return copy;
  if (QORIMechanicalTool_var(selected.object)) return CopyBody(selected, part);
  return QORIDatumFactory_var(part->GetFeatContainer())->ImportSelection(PathOfWork(), selected.path);
}

static std::string NameSupport(const ShapeKind& kind) {
  static const char* const names[] = {"", "a plane or a flat face", "a sketch", "edges", "a body"};
  return names[kind.support];
}

bool HasInputs(const ShapeKind& kind, QORCSO& selection) { return !AllSuiting(kind, selection).empty(); }

QORUnicodeString DescribeInputs(const ShapeKind& kind, QORCSO& selection) {
  auto all = AllSuiting(kind, selection);
  if (all.empty()) return ("Select " + NameSupport(kind)).c_str();
  std::string count = std::to_string(all.size());
  if (kind.support == ShapeKind::Edges) return count + (all.size() > 1 ? " edges" : " edge");
  QORIAlias_var alias = all[0].object;
  return alias ? alias->GetAlias() : "Face";
}

bool IsSketchOnFace(const ShapeKind& kind, QORCSO& selection) {
  auto all = AllSuiting(kind, selection);
  return kind.support == ShapeKind::Sketch && !all.empty() && StandsOnFace(all[0].object);
}

ShapeInputs TakeInputs(const ShapeKind& kind, QORCSO& selection, const QORISpecObject_var& part) {
  ShapeInputs inputs{part, nullptr, {}};
  if (kind.support == ShapeKind::None) return inputs;
  auto all = AllSuiting(kind, selection);
  if (all.empty()) RefuseInput("Select " + NameSupport(kind) + " first.");
  if (kind.support == ShapeKind::Edges && std::ranges::any_of(all, IsOnAnotherProduct))
    RefuseInput("The edges of another part cannot be cut. Select edges of the part that you work on.");
  if (kind.support == ShapeKind::Sketch && IsOnAnotherProduct(all[0]))
    RefuseInput("The sketch belongs to another part. Copy it into the part that you work on, then select the copy.");
  inputs.support = SupportFrom(all[0], part);
  inputs.picked = all[0].object;
  QORIMfBRepFactory_var factory = part->GetFeatContainer();
  if (kind.support == ShapeKind::Edges)
    for (const Selected& edge : all) inputs.edges.Append(factory->CreateRedge(edge.object, 0, nullptr));
  return inputs;
}
}  // namespace neighbours
