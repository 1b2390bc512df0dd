#include "PartDesk/updates/QORMuiErrorTree.h"

#include "PartDesk/services/MMUITrace.h"
#include "PartKernel/errors/QORMfErrUpdate.h"
#include "PartKernel/interfaces/QORIUpdateError.h"
#include "features/QORIAlias.h"

int QORMuiErrorTree::AddError(const QORBaseUnknown_var& object) {
  AddNode(object, root);
  return 0;
}

QORMuiErrorTree::Node* QORMuiErrorTree::FindNode(const QORBaseUnknown_var& object) const {
  for (auto& node : nodes)
    if (node->object == object) return node.get();
  return nullptr;
}

void QORMuiErrorTree::AddNode(const QORBaseUnknown_var& object, Node& parent) {
  if (!object) return;
  Node* known = FindNode(object);
  if (!known) {
    known = nodes.emplace_back(std::make_unique<Node>(Node{object, {}})).get();
    parent.children.push_back(known);
  }
  Node& node = *known;
  if (std::exchange(node.isGrowing, true)) return;  // errors may name one another
  QORIUpdateError_var errors = object;
  QORMfErrUpdate* error = errors ? errors->GetUpdateError() : nullptr;
  if (error)
    for (auto& cause : error->GetSickFeatures()) AddNode(cause, node);
  node.isGrowing = false;
}

int QORMuiErrorTree::Flatten(QORListValQORBaseUnknown_var& objects, std::vector<int>& depths,
                             const QORMuiInterfaceFilter* filter) const {
  auto list = [&](auto& self, const Node& node, int depth) -> void {
    if (node.object && (!filter || filter->IsAccepted(node.object))) {
      objects.Append(node.object);
      depths.push_back(depth++);
    }
    for (const Node* child : node.children) self(self, *child, depth);
  };
  list(list, root, 0);
  return 0;
}

int QORMuiErrorTree::FlattenWithLabels(QORListValQORBaseUnknown_var& objects, QORListValQORUnicodeString& labels,
                                       const QORMuiInterfaceFilter* filter) const {
  std::vector<int> depths;
  int first = objects.Size();
  Flatten(objects, depths, filter);
  for (size_t i = 0; i < depths.size(); ++i)
    labels.Append(QORUnicodeString(std::string(2 * depths[i], ' ')) + qor::AliasOf(objects[first + int(i) + 1]));
  return 0;
}

int QORMuiErrorTree::DumpTree() const {
  if (!uiTrace.IsActive()) return 0;
  uiTrace("Tree Error Dump");
  QORListValQORBaseUnknown_var objects;
  QORListValQORUnicodeString labels;
  FlattenWithLabels(objects, labels, nullptr);
  for (auto& label : labels) uiTrace(label);
  return 0;
}
