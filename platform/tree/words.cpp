// What scenarios read of trees, and the steps of their paths that only a tree names.
#include <algorithm>

#include "commands/scenarios/spots.h"
#include "system/drawings.h"
#include "tree/QORINavigateObject.h"
#include "tree/QORNavigBox.h"

namespace qor {
static std::string Join(const QORListValQORUnicodeString& texts, const char* separator) {
  std::string all;
  for (const auto& text : texts) all += (all.empty() ? "" : separator) + text.ToUtf8();
  return all;
}

// A line for each node: icon, label, masks, marks.
static std::string LineOf(QORGraphNode& node) {
  const std::pair<bool, std::string> all[] = {
      {node.GetCurrent(), "current"},
      {node.GetEmphasis(), "emphasis " + std::to_string(node.GetColor())},
      {node.IsSelected(), "selected"},
      {node.IsMarked(), "marked"},
      {node.HasChildren() && node.IsClosed(), "closed"},
  };
  QORListValQORUnicodeString marks;
  for (const auto& [on, name] : all)
    if (on) marks.Append(name);

  std::string icon = node.GetImage() ? "image" : node.GetPixmap().ToUtf8();
  std::string line = (icon.empty() ? "" : icon + " ") + Join(node.GetIdentificators(), " / ");
  if (QORListValQORUnicodeString masks = node.GetMasks(); masks.Size()) line += " [" + Join(masks, ", ") + "]";
  return marks.Size() ? line + " (" + Join(marks, ", ") + ")" : line;
}

// All that is shown, or the node of that label with what is shown below; nothing when there is none.
static std::string TextOf(QORNavigBox* box, const std::string& label) {
  if (!box) throw ScriptError("there is no tree");
  box->Update();
  std::string text;
  int from = -1;
  for (auto [node, level] : box->GetController()->GetRows()) {
    if (from >= 0 && level <= from) break;
    if (from < 0 && !label.empty()) {
      if (Join(node->GetIdentificators(), " / ") != label) continue;
      from = level;
    }
    text += (text.empty() ? "" : "\n") + std::string(2 * (level - std::max(from, 0)), ' ') + LineOf(*node);
  }
  return text;
}

// "Father > Child, Child" for each node of a graph that leads to others. A node stands there once, so its place among
// the lines of "graph" tells only one of the ways to it.
static std::string ArcsOf(QORNavigBox* box) {
  if (!box) throw ScriptError("there is no graph");
  box->Update();
  std::string text;
  for (auto [node, level] : box->GetController()->GetRows()) {
    std::string children;
    for (QORGraphNode* child : node->GetChildren()) AddToList(children, Join(child->GetIdentificators(), " / "));
    if (node->IsClosed() || children.empty()) continue;
    text += (text.empty() ? "" : "; ") + Join(node->GetIdentificators(), " / ") + " > " + children;
  }
  return text;
}

// What the tree shows below an object can be named by its label in paths, such as the part in a product. Nodes that
// only gather others are no steps of a path.
static QORBaseUnknown_var FindBelow(QORBaseUnknown* father, const std::string& name) {
  QORINavigateObject_var shown = QORBaseUnknown_var(father);
  std::unique_ptr<QORListValQORBaseUnknown_var> children(shown ? shown->GetChildren() : nullptr);
  for (const auto& child : children ? *children : QORListValQORBaseUnknown_var()) {
    if (!child || dynamic_cast<QORINavigateObject*>((QORBaseUnknown*)child)) continue;
    QORINavigateObject_var own = child;
    std::unique_ptr<QORListValQORUnicodeString> label(own ? own->GetIdentificators() : nullptr);
    if (label && label->Size() && (*label)[1].ToUtf8() == name) return child->GetImpl();
  }
  return nullptr;
}

// ---- the mouse on nodes

static int RowOf(QORNavigBox& box, const QORGraphNode* node) {
  auto rows = box.GetController()->GetRows();
  auto row = std::ranges::find(rows, node, &QORNavigController::Row::node);
  return row == rows.end() ? -1 : int(row - rows.begin());
}

// The tree may show the object elsewhere too, in another component of the same part.
static QORGraphNode* FindPlaceBelow(QORNavigBox& tree, const QORPathElement& path, const QORGraphNode* above) {
  QORGraphNode* found = tree.FindPlace(path);
  const QORNavigInstance* step = found;
  while (above && step && step != above) step = step->GetFather();
  return step ? found : nullptr;
}

// What is gathered in a closed node of its own, as constraints are, has a place once that is open.
static QORGraphNode* FindOrOpen(QORNavigBox& tree, const QORPathElement& path, QORGraphNode* above) {
  QORGraphNode* found = FindPlaceBelow(tree, path, above);
  for (size_t i = 0; !found && above && i < above->GetChildren().size(); ++i) {
    QORGraphNode* child = above->GetChildren()[i];
    if (!child->IsClosed() || !dynamic_cast<QORINavigateObject*>(child->GetReference())) continue;
    child->SetClosed(0);
    found = FindPlaceBelow(tree, path, above);
  }
  return found;
}

// An object at its node in the tree, which is opened down to there.
static std::optional<Spot> FindInTree(Driver& driver, const std::string& text) {
  QORNavigBox* tree = QORNavigBox::GetCurrentNavigBox();
  if (!tree) return std::nullopt;
  QORPathElement_var path = driver.ReadPath(text);
  QORPathElement above;
  path->InitToTopElement();
  QORGraphNode* node = nullptr;
  while (QORBaseUnknown* step = path->NextChildElement()) {
    if (node && node->IsClosed()) node->SetClosed(0);
    above.AddChildElement(step);
    node = FindOrOpen(*tree, above, node);
  }
  int row = RowOf(*tree, node);
  if (row < 0) return std::nullopt;  // the tree does not show it
  return Spot{tree, 0, 0, row};
}

static std::optional<Spot> ReadNodeSpot(Driver& driver, const Driver::Words& words) {
  if (words.size() == 1) return FindInTree(driver, words[0]);
  if (words.size() != 3 || words[1] != "of") return std::nullopt;
  auto* box = dynamic_cast<QORNavigBox*>(QORDialog::FindAnywhere(words[2].c_str()));
  if (!box) return std::nullopt;
  box->Update();
  int row = 0;
  for (auto [node, level] : box->GetController()->GetRows()) {
    if (Join(node->GetIdentificators(), " / ") == words[0]) return Spot{box, 0, 0, row};
    ++row;
  }
  throw ScriptError("\"" + words[2] + "\" shows no \"" + words[0] + "\"");
}

static bool TakeMouseOnNode(const Spot& spot, Gesture gesture, int modifier) {
  static features::Ref<QORGraphNode> pressed;
  auto* box = dynamic_cast<QORNavigBox*>(spot.widget.Get());
  if (!box) return false;
  auto rows = box->GetController()->GetRows();
  if (spot.line < 0 || size_t(spot.line) >= rows.size()) return false;
  QORGraphNode& node = *rows[spot.line].node;
  if (gesture == Gesture::Click) box->UserClick(node, modifier);
  if (gesture == Gesture::DoubleClick) {
    box->UserClick(node, modifier);
    box->UserDoubleClick(node);
  }
  if (gesture == Gesture::Menu) box->UserOpenMenu(node);
  if (gesture == Gesture::Press) pressed = &node;
  if (gesture == Gesture::Drag && !IsDragging() && pressed) box->UserStartDrag(*pressed, modifier);
  if (gesture == Gesture::Drag || gesture == Gesture::Release) pressed = nullptr;
  if (!IsDragging()) return true;
  DragTo(box, 0, 0, modifier);
  if (gesture == Gesture::Drag) box->UserDrag(&node, false);
  if (gesture == Gesture::Release) EndDrag([&] { return box->UserDrag(&node, true); });
  return true;
}

// The first icon of a node, or mask over it, that nobody has drawn: people see a grey square.
static std::string FindMissingIcon() {
  for (QORDialog* widget : QORDialog::GetAll()) {
    auto* tree = dynamic_cast<QORNavigBox*>(widget);
    for (auto [node, level] : tree ? tree->GetController()->GetRows() : std::vector<QORNavigController::Row>()) {
      QORListValQORUnicodeString icons = node->GetMasks();
      if (!node->GetPixmap().IsEmpty()) icons.Append(node->GetPixmap());
      for (const QORUnicodeString& icon : icons)
        if (!FindDrawing(icon.ToUtf8()))
          return "the node \"" + Join(node->GetIdentificators(), " / ") +
                 "\" has no icon: no file resources/*.icons draws " + icon.ToUtf8();
    }
  }
  return "";
}

QOR_AT_LOAD {
  Driver::EnterCheck(FindMissingIcon);
  Driver::EnterPathStep(FindBelow);
  EnterSpots(ReadNodeSpot);
  EnterMouse(TakeMouseOnNode);
};

QOR_READING(tree, "[label]: what the tree shows, or what is below a node", [](Driver&, const Driver::Words& words) {
  return TextOf(QORNavigBox::GetCurrentNavigBox(), words.empty() ? "" : words[0]);
})
QOR_READING(graph, "dialog/graph: what a graph shows", [](Driver&, const Driver::Words& words) {
  return TextOf(dynamic_cast<QORNavigBox*>(QORDialog::FindAnywhere(words.empty() ? "" : words[0])), "");
})
QOR_READING(arcs, "dialog/graph: which nodes of a graph lead to which", [](Driver&, const Driver::Words& words) {
  return ArcsOf(dynamic_cast<QORNavigBox*>(QORDialog::FindAnywhere(words.empty() ? "" : words[0])));
})
}  // namespace qor
