#include "PartKernel/selection/merged_faces.h"

#include <algorithm>

#include "PartKernel/brep/QORMfBRepUtils.h"
#include "PartKernel/selection/QORREdgeImpl.h"
#include "geometry/QORCell.h"
#include "geometry/QORDistanceMin.h"
#include "naming/QORReportSelect.h"
#include "naming/label.h"

// Goes back to where the faces were still apart. What an operation has added never was a face of its own: it lies where
// the others don't.
static QORBrpObject* FindOrigin(QORBrpObject* node, const QORMathPoint& place) {
  constexpr double Tolerance = 0.001;
  auto distance = [&](QORBrpObject* from) { return DistanceTo(place, QORCell_var(from->GetAssociatedObject(1))); };
  const double reach = distance(node) + Tolerance;  // picks on curved faces lie beside them
  while (node->GetKind() == QORBrpObject::Modification && node->GetNbParents()) {
    std::vector<QORBrpObject*> there, added;
    for (int i = 1; i <= node->GetNbParents(); ++i) {
      QORBrpObject* parent = node->GetParent(i);
      if (!parent->GetNbAssociatedObjects())
        added.push_back(parent);
      else if (node->GetNbParents() == 1 || distance(parent) <= reach)
        there.push_back(parent);
    }
    auto& from = there.empty() ? added : there;
    if (from.empty()) return nullptr;
    node = *std::ranges::min_element(from, qor::naming::ComesBefore, &QORBrpObject::Name);
  }
  return node;
}

static QORBrpObject* NodeOfFace(const QORIBRepAccess_var& selection) {
  QORBrpScope* scope = selection ? selection->GetSelectingScope() : nullptr;
  return scope ? QORMfBRepUtils::GetFirstAssociatedNode(selection->GetSelectingCell(), scope) : nullptr;
}

QORIBRepAccess_var WholeFace(const QORIBRepAccess_var& part) {
  QORBrpObject* node = NodeOfFace(part);
  if (!node || !part->GetBrpObject() || node == part->GetBrpObject()) return part;
  return QORMfBRepUtils::GetNodeBRepAccess(node, part->GetSelectingScope(), ElementType::Face);
}

bool IsMerged(const QORIBRepAccess_var& face) {
  QORBrpObject* node = NodeOfFace(face);
  return node && node->Origins().size() > 1;
}

// An edge lies between the shapes whose faces meet there.
static void ChooseSides(QORREdgeImpl& edge, const QORMathPoint& place) {
  QORListPtrQORBrpObject sides;
  for (QORBrpObject* node : edge.ResolveBrpObjects())
    if (QORBrpObject* origin = node ? FindOrigin(node, place) : nullptr) sides.Append(origin);
  edge.SetParts(sides);
}

QORIBRepAccess_var PartAt(const QORIBRepAccess_var& face, const QORMathPoint& place) {
  if (auto* edge = face ? dynamic_cast<QORREdgeImpl*>(face->GetImpl()) : nullptr) ChooseSides(*edge, place);
  if (!IsMerged(face)) return face;
  QORBrpObject *node = NodeOfFace(face), *origin = FindOrigin(node, place);
  if (!origin || origin->Name() == node->Name()) return WholeFace(face);
  return QORMfBRepUtils::GetBRepAccessFromNodes(face->GetSelectingCell(), nullptr, {origin}, face->GetSelectingScope(),
                                                ElementType::Face);
}

QORBrpObject* NamedPart(QORReportSelect* selector, QORBrpObject* node) {
  if (!node || node->Origins().size() < 2) return node;
  const std::unique_ptr<QORListPtrQORString> names(selector->GetSupportLabel());
  std::vector<std::unique_ptr<QORString>> owned(names->begin(), names->end());
  if (owned.size() != 1) return node;
  const QORReportRsur wanted(owned[0].get());
  auto isMeant = [&](auto* origin) { return QORReportRsur(origin->GetEtiquette()).IsEqual(&wanted); };
  auto found = std::ranges::find_if(node->Origins(), isMeant);
  return found == node->Origins().end() || isMeant(node) ? node : *found;
}
