#include "tree/QORNodeExtension.h"

#include "commands/selection/mouse.h"
#include "features/QORISpecObject.h"
#include "tree/QORINavigateObjectModify.h"
#include "tree/QORNavigBox.h"
#include "tree/QORPoolPathElement.h"

QOR_REGISTER(QORNodeExtension, DataExtension, "Tree")

// What nodes answer whose own types say nothing else.
class QORPlainNode : public QORNodeExtension {
  QOR_CLASS(QORPlainNode, QORNodeExtension)
};
QOR_REGISTER(QORPlainNode, DataExtension, "Tree", "QORGraphNode")
QOR_ANSWERS(QORPlainNode, QORINavigElement)
QOR_ANSWERS(QORPlainNode, QORINavigModify)

void QORNodeExtension::Update() {
  if (QORNavigController* controller = GetController()) controller->Mark(Node());
}

void QORNodeExtension::Remove() {
  if (QORNavigController* controller = GetController()) controller->Remove(Node());
}

void QORNodeExtension::UpdateElem(QORNavigInstance*) {
  if (!Node().GetPixmap().IsEmpty() || Node().GetImage()) return;
  Node().SetPixmap(QORUnicodeString("I_") + Node().GetReference()->IsA());
}

// ---- what the user does

static QORPoolPathElement* acting = nullptr;

QORPoolPathElement::QORPoolPathElement(const QORPathElement& path) : path(path), outer(acting) { acting = this; }

QORPoolPathElement::~QORPoolPathElement() { acting = outer; }

QORPathElement* QORPoolPathElement::GetCurrent() { return acting ? &acting->path : nullptr; }

static bool OnlyGathers(const QORNavigInstance& node) { return dynamic_cast<QORINavigateObject*>(node.GetReference()); }

// What the node stands for, as if it had been picked in a viewer. Nodes that only gather others are no steps of a path.
// One that is picked itself stands alone: commands look for their object along the path, and nobody who points at
// "Constraints" means the body around them.
bool qor::PointAt(QORGraphNode& node, Pointed& at) {
  QORPathElement all, path;
  for (QORNavigInstance* step = &node; step; step = step->GetFather()) {
    all.AddFatherElement(step->GetReference());
    if (step == &node || !(OnlyGathers(node) || OnlyGathers(*step))) path.AddFatherElement(step->GetReference());
  }
  QORPoolPathElement pool(all);
  int picks = 1;
  if (QORINavigateObjectModify_var own = QORBaseUnknown_var(node.GetReference()))
    at.path = Take(own->DecodeSentCommand(picks));
  if (!at.path) at.path = Take(new QORPathElement(path));
  QORNavigBox* box = node.GetController() ? node.GetController()->GetBox() : nullptr;
  at.modifier = box ? box->GetModifier() : 0;
  return picks;
}

void QORNodeExtension::ProcessAfterSelect() {
  if (qor::Pointed at; qor::PointAt(Node(), at)) qor::Click(at);
}

void QORNodeExtension::ProcessAfterAction() {
  if (qor::Pointed at; qor::PointAt(Node(), at)) qor::DoubleClick(at);
}

void QORNodeExtension::ProcessAfterMethod() {
  if (qor::Pointed at; qor::PointAt(Node(), at)) qor::OpenContextualMenu(at);
}
