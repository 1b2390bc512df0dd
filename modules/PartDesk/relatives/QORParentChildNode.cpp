#include "PartDesk/relatives/QORParentChildNode.h"

#include <algorithm>

#include "PartDesk/services/QORMMUIServices.h"
#include "commands/frame/QORFrmEditor.h"
#include "commands/headers/QORCommandHeader.h"
#include "panels/QORDlgPushItem.h"
#include "panels/QORDlgSeparatorItem.h"
#include "scene/representations/QORColormap.h"
#include "system/catalogs.h"
#include "tree/QORNavigController.h"

QOR_REGISTER(QORParentChildNode, DataExtension, "RidadudovaZavuzazUI", "ParentChildren_node")
QOR_ANSWERS(QORParentChildNode, QORINavigElement)
QOR_ANSWERS(QORParentChildNode, QORINavigModify)

using Relative = QORParentChildNavig;

static QORBaseUnknown* ObjectOf(Relative& entry) { return static_cast<qor::Object*>(&entry); }

static bool AddOnce(std::vector<Relative*>& all, Relative& entry) {
  if (std::ranges::find(all, &entry) != all.end()) return false;
  all.push_back(&entry);
  return true;
}

QORParentChildController* QORParentChildNode::Graph() {
  QORIParentChildrenController_var graph = GetController();
  return dynamic_cast<QORParentChildController*>(graph.Get());
}

bool QORParentChildNode::IsDrawn(Relative& entry) {
  return GetController()->GetAssociatedElements(ObjectOf(entry)).Size() != 0;
}

void QORParentChildNode::ShowChanges() {
  GetFatherContainer()->LayOut();
  GetFatherContainer()->Refresh();
}

// ---- look

void QORParentChildNode::InitNode() {
  QORUnicodeString icon, mask;
  Node().ResetDecoration();
  Entry().GetNodeIcon(icon);
  if (!icon.IsEmpty()) Node().SetPixmap(icon);
  Entry().GetNodeMask(mask);
  if (!mask.IsEmpty()) mask = QORGraphNode::isPixmapNameValid(mask);
  if (!mask.IsEmpty()) Node().AddMask(mask, 0, 0);
}

void QORParentChildNode::UpdateElem(QORNavigInstance*) {
  InitNode();
  Relative& entry = Entry();
  if (entry.GetChildrenState() == Relative::Root && entry.GetParentsState() == Relative::Root) {
    DisplayChildren();
    DisplayParents();
    ProcessAfterSelect();
  }
  if (entry.GetParentsState() == Relative::Reinserted) ProcessAfterSelect();
  if (entry.GetChildrenState() && entry.GetParentsState()) {
    Node().SetEmphasis(1);
    Node().SetColor(QORColormap::Highlight);
  }
  int depth = 2;
  if (entry.GetParentsState() || entry.GetChildrenState() == Relative::Shown)
    depth = -1;
  else if (entry.GetChildrenState() == Relative::Hidden)
    depth = 0;
  GetController()->SetDepth(depth);
}

// ---- children

void QORParentChildNode::DisplayChildren() {
  QORParentChildController* graph = Graph();
  if (!graph) return;
  Navigs children = graph->ComputeChildren(Entry());
  Entry().SetChildrenState(children.empty() ? Relative::None : Relative::Shown);
  for (Relative* child : children)
    if (!IsDrawn(*child))
      child->SetChildrenState(graph->ComputeChildren(*child).empty() ? Relative::None : Relative::Hidden);
  Node().Dereference(1);
  GetFatherContainer()->Refresh();
}

void QORParentChildNode::HideChildren() {
  if (!Graph()) return;
  Node().Undereference();
  ShowChanges();
  Entry().SetChildrenState(Relative::Hidden);
}

void QORParentChildNode::ExpandAllChildren(Relative& entry, Navigs& passed) {
  for (Relative* child : Graph()->ComputeChildren(entry)) {
    if (!AddOnce(passed, *child)) continue;
    child->SetChildrenState(Graph()->ComputeChildren(*child).empty() ? Relative::None : Relative::Shown);
    ExpandAllChildren(*child, passed);
  }
}

void QORParentChildNode::DisplayAllChildren() {
  if (!Graph()) return;
  HideChildren();
  Navigs passed{&Entry()};
  ExpandAllChildren(Entry(), passed);
  Node().Dereference(-1);
  GetFatherContainer()->Refresh();
  Entry().SetChildrenState(Relative::Shown);
}

// ---- parents

void QORParentChildNode::DisplayParents() {
  QORParentChildController* graph = Graph();
  if (!graph) return;
  Navigs parents = graph->ComputeParents(Entry());
  Entry().SetParentsState(parents.empty() ? Relative::None : Relative::Shown);
  if (parents.empty()) return;
  for (Relative* parent : parents) {
    bool isTop = graph->ComputeParents(*parent).empty();
    parent->AddChild(ObjectOf(Entry()));
    if (IsDrawn(*parent)) continue;
    parent->SetParentsState(isTop ? Relative::None : Relative::Hidden);
    GetFatherContainer()->AddRoot(ObjectOf(*parent));
  }
  ShowChanges();
}

// Parents that lead to nothing else any more, and so on upwards.
void QORParentChildNode::CollectParentsToHide(Relative& entry, Navigs& hidden) {
  for (Relative* parent : Graph()->ComputeParents(entry)) {
    parent->RemoveChild(ObjectOf(entry));
    if (!Graph()->ComputeChildren(*parent).empty() || !AddOnce(hidden, *parent)) continue;
    if (parent->GetParentsState() == Relative::Shown) CollectParentsToHide(*parent, hidden);
  }
}

// The node becomes a root before its parents go, or it would go with them.
void QORParentChildNode::HideParents() {
  if (!Graph()) return;
  Navigs hidden;
  CollectParentsToHide(Entry(), hidden);
  GetController()->SetDepth(-1);
  Entry().SetParentsState(Relative::Reinserted);
  GetFatherContainer()->AddRoot(ObjectOf(Entry()));
  for (Relative* parent : hidden) GetFatherContainer()->RemoveRoot(ObjectOf(*parent));
  ShowChanges();
  Entry().SetParentsState(Relative::Hidden);
}

void QORParentChildNode::CollectAllAncestors(Relative& entry, Navigs& tops, Navigs& passed) {
  for (Relative* parent : Graph()->ComputeParents(entry)) {
    bool isTop = Graph()->ComputeParents(*parent).empty();
    parent->AddChild(ObjectOf(entry));
    if (!AddOnce(passed, *parent)) continue;
    parent->SetParentsState(isTop ? Relative::None : Relative::Shown);
    if (isTop)
      tops.push_back(parent);
    else
      CollectAllAncestors(*parent, tops, passed);
  }
}

void QORParentChildNode::DisplayAllParents() {
  if (!Graph()) return;
  Entry().SetParentsState(Relative::Shown);
  Navigs tops, passed{&Entry()};
  CollectAllAncestors(Entry(), tops, passed);
  for (Relative* top : tops) {
    if (IsDrawn(*top)) continue;
    GetController()->SetDepth(-1);
    GetFatherContainer()->AddRoot(ObjectOf(*top));
  }
  ShowChanges();
}

void QORParentChildNode::ParentsChildren() {
  if (QORParentChildController* graph = Graph()) graph->SetRoot(Entry().GetObject());
}

// ---- what the user does

void QORParentChildNode::HighlightNode() {
  QORFrmEditor* editor = QORMMUIServices::Editor();
  if (!editor) return;
  editor->GetHSO()->Empty();
  if (QORPathElement_var path = Graph()->BuildPath(Entry())) editor->GetHSO()->AddElement(path);
}

void QORParentChildNode::ProcessAfterSelect() {
  if (IsSelected() || !Graph()) return;
  GetFatherContainer()->ClearSelection();
  Select(2);
  HighlightNode();
}

// The root shows its relatives, and never hides them.
void QORParentChildNode::ProcessAfterAction() {
  ProcessAfterSelect();
  if (Entry().GetChildrenState() == Relative::Hidden)
    DisplayChildren();
  else if (Entry().GetChildrenState() == Relative::Shown && Entry().GetParentsState() == Relative::Unset)
    HideChildren();
  if (Entry().GetParentsState() == Relative::Hidden)
    DisplayParents();
  else if (Entry().GetParentsState() == Relative::Shown && Entry().GetChildrenState() == Relative::Unset)
    HideParents();
}

// ---- menu

// Does something with the node, or starts a command of the frame.
class QORParentChildMenuItem : public QORDlgPushItem {
 public:
  using Action = void (QORParentChildNode::*)();

  QORParentChildMenuItem(QORDialog* menu, const char* name, QORParentChildNode& node, Action action, int style)
      : QORDlgPushItem(menu, name, style), kept(static_cast<qor::Object*>(&node)), node(&node), action(action) {
    std::string key = std::string("QORParentChildGraph.") + name + ".Title";
    SetTitle(QORMsgCatalog::BuildMessage("QORParentChildGraph", key.c_str()));
    Listen();
  }

  QORParentChildMenuItem(QORDialog* menu, QORCommandHeader* header)
      : QORDlgPushItem(menu, header->GetIdentifier()), header(header) {
    SetTitle(header->GetTitle());
    Listen();
  }

 private:
  void Listen() { AddAnalyseNotificationCB(this, GetActivateNotification(), &QORParentChildMenuItem::Act); }

  void Act(QORCommand*, QORNotification*, void*) {
    if (header)
      header->StartCommand();
    else
      (node->*action)();
  }

  QORBaseUnknown_var kept;
  QORParentChildNode* node = nullptr;
  Action action = nullptr;
  QORCommandHeader* header = nullptr;  // the frame owns it
};

bool QORParentChildNode::CanShowRelatives() {
  void* lists = nullptr;
  if (!Graph() || Entry().IsOtherDocument()) return false;
  if (Entry().GetObject()->QueryInterface(Graph()->GetListInterface(), &lists) != S_OK) return false;
  static_cast<QORBaseUnknown*>(lists)->Release();
  return true;
}

void QORParentChildNode::ProcessAfterMethod() {
  ProcessAfterSelect();
  QORDlgContextualMenu* menu = Node().GetContextualMenu();
  if (!menu) return;
  for (const char* name : {"CenterGraph", "ReframeOnHSO"})
    if (QORCommandHeader* header = QORCommandHeader::GetHeaderFromList(name)) new QORParentChildMenuItem(menu, header);
  if (!CanShowRelatives()) return;
  if (!menu->GetWidgets().empty()) new QORDlgSeparatorItem(menu, "separator");
  new QORParentChildMenuItem(menu, "ParentsChildren", *this, &QORParentChildNode::ParentsChildren, 0);

  struct Row {
    const char* name;
    QORParentChildMenuItem::Action action;
    bool whenHidden, whenShown;
  };

  auto add = [&](int state, std::initializer_list<Row> rows) {
    if (state < Relative::Hidden || state > Relative::None) return;
    for (const Row& row : rows) {
      bool on = (state == Relative::Hidden && row.whenHidden) || (state == Relative::Shown && row.whenShown);
      new QORParentChildMenuItem(menu, row.name, *this, row.action, on ? 0 : QORDialog::Insensitive);
    }
  };
  add(Entry().GetChildrenState(), {{"DisplayChildren", &QORParentChildNode::DisplayChildren, true, false},
                                   {"DisplayAllChildren", &QORParentChildNode::DisplayAllChildren, true, true},
                                   {"HideChildren", &QORParentChildNode::HideChildren, false, true}});
  add(Entry().GetParentsState(), {{"DisplayParents", &QORParentChildNode::DisplayParents, true, false},
                                  {"DisplayAllParents", &QORParentChildNode::DisplayAllParents, true, true},
                                  {"HideParents", &QORParentChildNode::HideParents, false, true}});
}
