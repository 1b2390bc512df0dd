#include "neighbours/commands/selected_inputs.h"

#include "PartFacets/interfaces/QORIBasicTool.h"
#include "PartKernel/interfaces/QORIMfBRepFactory.h"
#include "PartKernel/interfaces/QORIMfBRepFeature.h"
#include "PartKernel/interfaces/QORIMfFsur.h"
#include "PartKernel/interfaces/QORIREdgeAccess.h"
#include "PartKernel/interfaces/QORIRSur.h"
#include "commands/selection/QORCSO.h"
#include "features/QORIAlias.h"
#include "features/paths/QORPathElement.h"
#include "knowledge/outside/QORISketch.h"
#include "neighbours/sketch/position.h"

namespace neighbours {
// The object that suits, or nothing. A sketch may be selected by one of its lines.
static QORBaseUnknown_var Suiting(const ShapeKind& kind, QORPathElement& path) {
  QORBaseUnknown_var leaf = path.GetLeafElement();
  switch (kind.support) {
    case ShapeKind::None:
      return nullptr;
    case ShapeKind::Plane:
      return QORIRSur_var(leaf) || PlaneOf(leaf) ? leaf : nullptr;
    case ShapeKind::Edges:
      return QORIREdgeAccess_var(leaf) ? leaf : nullptr;
    case ShapeKind::Sketch:
      return qor::Take(path.SearchObject(QORISketch::ClassName()));
    case ShapeKind::Body:
      return qor::Take(path.SearchObject(QORIBasicTool::ClassName()));
  }
  return nullptr;
}

static std::vector<QORBaseUnknown_var> AllSuiting(const ShapeKind& kind, QORCSO& selection) {
  std::vector<QORBaseUnknown_var> all;
  for (int i = 1; i <= selection.GetSize(); ++i)
    if (auto* path = dynamic_cast<QORPathElement*>(selection[i]->GetImpl()))
      if (QORBaseUnknown_var object = Suiting(kind, *path)) all.push_back(object);
  return all;
}

QORUnicodeString DescribeInputs(const ShapeKind& kind, QORCSO& selection) {
  auto all = AllSuiting(kind, selection);
  if (all.empty()) return "";
  std::string count = std::to_string(all.size());
  if (kind.support == ShapeKind::Edges) return count + (all.size() > 1 ? " edges" : " edge");
  QORIAlias_var alias = all[0];
  return alias ? alias->GetAlias() : "Face";
}

ShapeInputs TakeInputs(const ShapeKind& kind, QORCSO& selection, const QORISpecObject_var& part) {
  static const char* const wanted[] = {"", "a plane or a flat face", "a sketch", "edges", "a body"};
  ShapeInputs inputs{part, nullptr, {}};
  if (kind.support == ShapeKind::None) return inputs;
  auto all = AllSuiting(kind, selection);
  if (all.empty()) RefuseInput(std::string("first select ") + wanted[kind.support]);
  QORIMfBRepFactory_var factory = part->GetFeatContainer();
  inputs.support = all[0];
  if (QORIRSur_var(all[0])) inputs.support = factory->CreateFsur(all[0], 0);
  if (kind.support == ShapeKind::Edges)
    for (const auto& edge : all) inputs.edges.Append(factory->CreateRedge(edge, 0, nullptr));
  return inputs;
}
}  // namespace neighbours
