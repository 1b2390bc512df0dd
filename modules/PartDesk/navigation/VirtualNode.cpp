#include "PartDesk/navigation/VirtualNode.h"

#include <algorithm>

#include "PartDesk/navigation/QORMMUIStringManager.h"
#include "system/catalogs.h"

QOR_REGISTER(VirtualNode, Implementation, "RidadudovaZavuzazUI", "QORNull")
QOR_ANSWERS(VirtualNode, QORINavigateObject)
QOR_ANSWERS(VirtualNode, QORIIcon)

void VirtualNode::AddType(const char* type) {
  if (type && *type) types.push_back(type);
}

void VirtualNode::ResetChildren() { previousChildren = std::exchange(children, {}); }

int VirtualNode::Accept(const QORBaseUnknown_var& object) {
  QORISpecObject_var feature = object;
  if (!feature) return 0;
  bool fits = std::ranges::any_of(types, [&](const QORString& type) { return feature->IsSubTypeOf(type); });
  if (fits) children.push_back(feature->GetImpl());
  return fits;
}

void VirtualNode::RemoveChildrenIf(const std::function<int(QORBaseUnknown*)>& filter) {
  std::erase_if(children, [&](QORBaseUnknown* child) { return filter(child) != 0; });
}

QORListValQORUnicodeString* VirtualNode::MakeTitle(const QORString& name) {
  QORUnicodeString title = QORMsgCatalog::BuildMessage("QORMMUIwords", name);
  return new QORListValQORUnicodeString{title.GetLengthInChar() ? title : QORUnicodeString(name)};
}

QORListValQORUnicodeString* VirtualNode::GetIdentificators() { return MakeTitle(name); }

QORListValQORBaseUnknown_var* VirtualNode::GetChildren() {
  auto* all = new QORListValQORBaseUnknown_var;
  for (QORBaseUnknown* child : children) all->Append(child);
  return all;
}

HRESULT VirtualNode::GetIconName(QORUnicodeString& iconName) {
  if (name == QORMMUIStringManager::ReferenceElements) iconName = "I_ReferenceElement";
  if (name == QORMMUIStringManager::Constraints) iconName = "I_Constraint";
  if (name == QORMMUIStringManager::Parameters) iconName = "I_Parameter";
  return S_OK;
}
