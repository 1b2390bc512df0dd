#include "knowledge/QORCkeSet.h"

#include "features/QORIDescendants.h"

QOR_REGISTER(QORCkeSet, DataExtension, "KnowledgeItf", "ParameterSet", "RelationSet")
QOR_ANSWERS(QORCkeSet, QORIParmPublisher)

void QORCkeSet::Append(const QORISpecObject_var& child) { QORIDescendants_var(GetImpl())->AppendChild(child); }

void QORCkeSet::RemoveChild(const QORISpecObject_var& child) { QORIDescendants_var(GetImpl())->RemoveChild(child); }

void QORCkeSet::GetDirectChildren(const char* interfaceName, QORListValQORISpecObject_var& children) {
  QORIDescendants_var(GetImpl())->GetDirectChildren(interfaceName, children);
}

void QORCkeSet::GetAllChildren(const char* interfaceName, QORListValQORISpecObject_var& children) {
  QORListValQORISpecObject_var direct;
  GetDirectChildren(QORISpecObject::ClassName(), direct);
  for (const QORISpecObject_var& child : direct) {
    if (qor::Take(child->QueryInterface(interfaceName)) != nullptr) children.Append(child);
    if (QORIParmPublisher_var publisher = child; !!publisher) publisher->GetAllChildren(interfaceName, children);
  }
}
