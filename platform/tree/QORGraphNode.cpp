#include "tree/QORGraphNode.h"

#include "features/QORIContainer.h"
#include "panels/QORDlgContextualMenu.h"
#include "scene/images/QORPixelImage.h"
#include "tree/QORNavigBox.h"

QOR_REGISTER(QORNavigInstance, Implementation, "Tree")
QOR_REGISTER(QORGraphNode, Implementation, "Tree")
QOR_ANSWERS(QORGraphNode, QORIGraphNode)
QOR_ANSWERS(QORGraphNode, QORINavigNodeCtrl)

QORGraphNode::QORGraphNode(QORNavigController& controller, QORBaseUnknown* object, QORMetaClass* type, int depth)
    : Answers(controller, object), type(type), depth(depth), container(QORIContainer_var(object)) {}

QORGraphNode::~QORGraphNode() = default;

// Until there are icons, every name that could be one of theirs is taken.
QORUnicodeString QORGraphNode::isPixmapNameValid(const QORUnicodeString& name) {
  return name.ToUtf8().starts_with("I_") ? name : "";
}

void QORGraphNode::Repaint() {
  if (controller) controller->LayOut();
}

// ---- look

void QORGraphNode::SetPixmap(const QORUnicodeString& name) {
  image.reset();
  Change(pixmap, name);
}

void QORGraphNode::SetImage(const QORPixelImage& given) {
  image = std::make_unique<QORPixelImage>(given);
  pixmap = "";
  Repaint();
}

void QORGraphNode::AddMask(const QORUnicodeString& name, int x, int y) {
  masks[name] = {x, y};
  Repaint();
}

void QORGraphNode::RemoveMasks() {
  masks.clear();
  Repaint();
}

QORListValQORUnicodeString QORGraphNode::GetMasks() {
  QORListValQORUnicodeString names;
  for (const auto& [name, place] : masks) names.Append(name);
  return names;
}

void QORGraphNode::ResetDecoration() {
  RemoveMasks();
  SetEmphasis(0);
}

QORINavigContainer* QORGraphNode::GetGraphContainer() { return controller; }

QORDlgContextualMenu* QORGraphNode::GetContextualMenu() {
  return controller && controller->GetBox() ? controller->GetBox()->GetContextualMenu() : nullptr;
}

// ---- open and closed

void QORGraphNode::SetClosed(int closed) {
  if (closed)
    Change(open, false);
  else if (!open)
    Dereference(1);
}

void QORGraphNode::Undereference() {
  if (controller) controller->ForgetChildren(*this);
  SetClosed(1);
}

void QORGraphNode::Dereference(int levels) {
  if (controller && levels) controller->Open(*this, levels);
}
