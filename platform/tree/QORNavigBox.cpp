#include "tree/QORNavigBox.h"

#include <climits>

#include "commands/clipboard/QORCCPDropSource.h"
#include "commands/dialogs/QORCommandStack.h"
#include "commands/frame/QORApplication.h"
#include "commands/frame/QORFrmEditor.h"
#include "commands/history/turn.h"
#include "commands/selection/QORCSO.h"
#include "commands/selection/mouse.h"
#include "panels/QORDlgContextualMenu.h"
#include "products/QORIProduct.h"
#include "products/model.h"
#include "system/catalogs.h"
#include "tree/QORINavigElement.h"
#include "tree/QORNavigViewer.h"
#include "tree/QORNodeExtension.h"

QOR_REGISTER(QORNavigBox, Implementation, "Tree")
QOR_REGISTER(QORNavigViewer, Implementation, "Tree")

QORNavigBox::QORNavigBox(QORDialog* parent, const QORString& name, unsigned long style,
                         const QORString& navigationIdentifier)
    : QORDlgControl(parent, name, style), controller(new QORNavigController(navigationIdentifier, this)) {
  if (auto* application = QORApplication::MainApplication())
    application->Subscribe(QORInteractiveApplication::NoInputWaits, this, [this] { Update(); });
}

QORNavigBox::~QORNavigBox() {
  controller->box = nullptr;
  controller->RemoveAll();
  controller->Release();
}

void QORNavigBox::Update() {
  controller->Read();
  // Also new nodes may show what is selected: an object that moved to another father has one.
  if (std::exchange(controller->grown, false) && selection) reselect = true;
  if (std::exchange(reselect, false)) ShowSelection();
}

void QORNavigBox::Act(QORGraphNode& node, void (QORINavigElement::*process)()) {
  features::Ref<QORGraphNode> kept = &node;
  qor::Turn::Get().Input([&] {
    ShowOwnDocument();
    if (QORINavigElement_var behaviour = QORBaseUnknown_var(&node)) (behaviour.operator->()->*process)();
  });
}

void QORNavigBox::UserClick(QORGraphNode& node, int given) {
  qor::Weak<QORNavigBox> self = this;  // a click may close the window
  modifier = given;
  Act(node, &QORINavigElement::ProcessAfterSelect);
  if (self) modifier = 0;
}

void QORNavigBox::UserDoubleClick(QORGraphNode& node) { Act(node, &QORINavigElement::ProcessAfterAction); }

void QORNavigBox::UserOpenMenu(QORGraphNode& node) {
  GetContextualMenu()->UserPress();
  Act(node, &QORINavigElement::ProcessAfterMethod);
}

void QORNavigBox::UserExpand(QORGraphNode& node, int open) {
  node.SetClosed(!open);
  reselect = !!selection;  // another row may be the nearest to what is selected
  Act(node, &QORINavigElement::ProcessAfterExpand);
}

bool QORNavigBox::UserStartDrag(QORGraphNode& node, int modifier) {
  qor::Pointed at;
  if (!qor::PointAt(node, at)) return false;
  at.modifier = modifier;
  if (qor::StartDrag(this, at)) return true;
  const char* reason = qor::CurrentCommands().IsStateCommandAtWork() ? "NotDraggedNow" : "NotDragged";
  qor::TellUser(QORMsgCatalog::BuildMessage("QORCCPEditHeader", reason));
  return false;
}

unsigned QORNavigBox::UserDrag(QORGraphNode* node, bool drops) {
  qor::Pointed at;
  if (node) qor::PointAt(*node, at);
  constexpr unsigned all = QORDropCopy | QORDropMove | QORDropLink;
  return qor::AskDropTarget(this, at.path, drops ? qor::DragStep::Drop : qor::DragStep::Over, all);
}

QORDlgContextualMenu* QORNavigBox::GetContextualMenu() {
  if (!menu) menu = new QORDlgContextualMenu(this, "ContextualMenu");
  return menu;
}

static void RemoveLeaf(QORPathElement& path) {
  path.InitToLeafElement();
  path.NextFatherElement();
  path.RemoveElement();
}

void QORNavigBox::OpenPart(QORPathElement path) {
  for (; path.Size(); RemoveLeaf(path))
    if (QORGraphNode* node = FindPlace(path); node && QORNavigController::IsPartOfComponent(*node))
      return node->SetClosed(0);
}

void QORNavigBox::Center(QORPathElement path) {
  QORPathElement above = path;
  RemoveLeaf(above);
  OpenPart(above);
  QORGraphNode* node = FindNearest(path);
  for (QORNavigInstance* above = node ? node->GetFather() : nullptr; above; above = above->GetFather())
    static_cast<QORGraphNode*>(above)->SetClosed(0);
  center = node;
  Repaint();
}

QORGraphNode* QORNavigBox::TakeCenter() {
  features::Ref<QORGraphNode> taken = std::exchange(center, nullptr);
  return taken && taken->GetController() ? taken : nullptr;  // it may have left the tree
}

// An object that is shown at several places is selected where most of what the path holds lies above it. Where the path
// tells the component, that in another one is not meant.
QORGraphNode* QORNavigBox::FindPlace(QORPathElement path) {
  QORGraphNode* best = nullptr;
  int most = -1;
  const bool tellsComponent = products::RecordOf(path.GetTopElement());
  for (const auto& element : controller->GetAssociatedElements(path.GetLeafElement())) {
    auto* node = dynamic_cast<QORGraphNode*>((QORBaseUnknown*)element);
    int above = 0;
    for (QORNavigInstance* step = node->GetFather(); step; step = step->GetFather())
      if (path.FindElement(step->GetReference()))
        ++above;
      else if (tellsComponent && products::RecordOf(step->GetReference()))
        above = INT_MIN / 2;
    if (above > most) {
      best = node;
      most = above;
    }
  }
  return best;
}

QORGraphNode* QORNavigBox::FindNearest(QORPathElement path) {
  QORGraphNode* node = nullptr;
  for (; path.Size() && !(node = FindPlace(path)); RemoveLeaf(path)) {
  }
  return node;
}

void QORNavigBox::FollowSelection(QORCSO* set) {
  selection = set;
  AddCallback(set, QORCSOChangeNotification::ClassName(), &QORNavigBox::OnSelection);
  reselect = true;
}

void QORNavigBox::FollowWork(QORFrmEditor* followed) {
  editor = followed;
  work = editor->GetUIActiveObject();
  AddCallback(followed, QORFrmEditor::UIACTIVEOBJECT_CHANGECOMPLETED, &QORNavigBox::OnWork);
  OpenPart(GetWorkInAssembly());
}

QORPathElement QORNavigBox::GetWorkInAssembly() const {
  const QORIProduct_var assembly = QORBaseUnknown_var(work.GetTopElement());
  return assembly ? work : QORPathElement();
}

void QORNavigBox::OnWork(const char*, void*, QORNotification*, void*, long) {
  QORPathElement left = std::exchange(work, editor->GetUIActiveObject());
  for (QORPathElement* path : {&left, &work}) {
    path->InitToTopElement();
    while (QORBaseUnknown* step = path->NextChildElement()) controller->Redraw(step);
  }
  OpenPart(GetWorkInAssembly());
}

// The one that people see of a closed branch.
static QORGraphNode* FindRow(QORGraphNode* node) {
  for (QORNavigInstance* above = node; above; above = above->GetFather())
    if (auto* closed = static_cast<QORGraphNode*>(above); closed->IsClosed()) node = closed;
  return node;
}

// What has no node, such as a face, is marked where it lies.
void QORNavigBox::ShowSelection() {
  controller->ClearSelection();
  for (int i = 1; i <= selection->GetSize(); ++i) {
    QORBaseUnknown* element = selection->operator[](i);
    auto* given = dynamic_cast<QORPathElement*>(element->GetImpl());
    QORPathElement path = given ? QORPathElement(*given) : QORPathElement(element);
    if (QORINavigElement_var behaviour = QORBaseUnknown_var(FindPlace(path)))
      behaviour->ProcessAfterExtSelect();
    else if (QORGraphNode* row = FindRow(FindNearest(path)))
      row->SetMarked(1);
  }
}
