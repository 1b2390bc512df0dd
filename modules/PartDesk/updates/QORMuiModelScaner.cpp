#include "PartDesk/updates/QORMuiModelScaner.h"

#include <memory>

#include "PartDesk/services/MMUITrace.h"
#include "PartFacets/interfaces/QORIBasicTool.h"
#include "PartFacets/interfaces/QORIPrtPart.h"
#include "PartKernel/interfaces/QORIMechanicalFeature.h"
#include "PartKernel/interfaces/QORIMechanicalTool.h"
#include "PartKernel/interfaces/QORIPrtBooleanOperation.h"
#include "tree/QORINavigateObject.h"

static QORISpecObject_var BodyOf(const QORISpecObject_var& feature) {
  QORIMechanicalFeature_var inBody = feature;
  return inBody ? QORISpecObject_var(inBody->GetMechanicalFather()) : QORISpecObject_var();
}

// The body or set that comes behind its last feature. Behind what stands in the part itself comes nothing: work never
// goes on in the part as such.
static QORISpecObject_var BodyToStepTo(const QORISpecObject_var& feature) {
  QORISpecObject_var body = BodyOf(feature);
  return QORIPrtPart_var(body) ? nullptr : body;
}

static QORISpecObject_var OperandOf(const QORISpecObject_var& feature) {
  QORIPrtBooleanOperation_var operation = feature;
  return operation ? QORISpecObject_var(operation->GetSecondOperand()) : QORISpecObject_var();
}

// The operation that takes the body in; empty for one that stands by itself.
static QORISpecObject_var ConsumerOf(const QORISpecObject_var& body) {
  QORIMechanicalTool_var tool = body;
  return tool ? tool->GetBooleanOperation() : QORISpecObject_var();
}

static bool IsBody(const QORISpecObject_var& feature) { return !!QORIMechanicalTool_var(feature); }

QORMuiModelScaner::QORMuiModelScaner(const QORISpecObject_var& feature) : start(feature), current(feature) {
  LoadChildren(feature);
}

int QORMuiModelScaner::LoadChildren(const QORISpecObject_var& object) {
  if (!object) return 0;
  children.RemoveAll();
  QORINavigateObject_var body = IsBody(object) ? object : BodyOf(object);
  std::unique_ptr<QORListValQORBaseUnknown_var> listed(body ? body->GetChildren() : nullptr);
  if (listed)
    for (QORISpecObject_var child : *listed)
      if (child) children.Append(child);
  return children.Size();
}

QORISpecObject_var QORMuiModelScaner::Neighbour(const QORISpecObject_var& object, int step) const {
  int position = children.Locate(object), next = position + step;
  return position && next >= 1 && next <= children.Size() ? children[next] : QORISpecObject_var();
}

QORISpecObject_var QORMuiModelScaner::First() const {
  if (!children.Size()) return IsBody(current) ? current : QORISpecObject_var();
  QORISpecObject_var operand = OperandOf(children[1]);
  return operand ? QORMuiModelScaner(operand).First() : children[1];
}

QORISpecObject_var QORMuiModelScaner::PreviousSibling() const {
  if (QORISpecObject_var before = Neighbour(current, -1)) return before;
  QORISpecObject_var body = IsBody(current) ? current : BodyToStepTo(current);  // an empty body is its own first leaf
  QORISpecObject_var operation = ConsumerOf(body);
  return operation ? QORMuiModelScaner(operation).PreviousSibling() : body;
}

QORISpecObject_var QORMuiModelScaner::Next() {
  QORISpecObject_var next;
  if (!IsBody(current)) {
    next = Neighbour(current, 1);
    if (!next) {
      next = BodyToStepTo(current);
      LoadChildren(next);
    }
    if (QORISpecObject_var operand = OperandOf(next)) {
      next = QORMuiModelScaner(operand).First();
      LoadChildren(next);
    }
  } else if (QORISpecObject_var operation = ConsumerOf(current)) {
    next = operation;
    LoadChildren(BodyOf(operation));
  } else {
    next = First();
    LoadChildren(next);
  }
  if (next) current = next;
  uiTrace("QORMuiModelScaner::Next : ", current);
  return current;
}

QORISpecObject_var QORMuiModelScaner::Previous() {
  QORISpecObject_var previous = OperandOf(current);
  if (previous)
    LoadChildren(previous);
  else if (IsBody(current) && children.Size())
    previous = children[children.Size()];
  if (!previous) {
    previous = PreviousSibling();
    LoadChildren(previous);
  }
  if (previous) current = previous;
  uiTrace("Previous: ", current);
  return previous;
}

QORISpecObject_var QORMuiModelScaner::BackToStart() {
  if (start) SetCurrent(start);
  return current;
}

QORISpecObject_var QORMuiModelScaner::Last() {
  if (children.Size() && children[children.Size()]) current = children[children.Size()];
  return current;
}

int QORMuiModelScaner::SetCurrent(const QORISpecObject_var& feature) {
  current = feature;
  LoadChildren(feature);
  return 0;
}
