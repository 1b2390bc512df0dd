#include "PartDesk/navigation/QORPartNavigateVirtual.h"

#include "PartDesk/interfaces/QORIVirtualNavigate.h"
#include "PartDesk/navigation/QORPartEditorSettings.h"
#include "PartDesk/navigation/VirtualNode.h"
#include "PartFacets/interfaces/QORIParentChildrenList.h"
#include "system/errors.h"

QOR_REGISTER(QORPartNavigateVirtual, Implementation, "RidadudovaZavuzazUI", "QORNull")
QOR_ANSWERS(QORPartNavigateVirtual, QORIPartNavigate)
QOR_ANSWERS(QORPartNavigateVirtual, QORIIcon)

static bool IsUnused(const QORBaseUnknown_var& element) {
  QORIParentChildrenList_var relatives = element;
  QORListValQORBaseUnknown_var users;
  if (relatives) relatives->FillChildrenList(users);
  for (QORISpecObject_var user : users)
    for (const char* type : {"MechanicalShapeFeature", "Sketch", "ConstraintPRT"})
      if (user && user->IsSubTypeOf(type)) return false;
  return true;
}

int QORPartNavigateVirtual::Accept(const QORBaseUnknown_var& object, int force) {
  QORISpecObject_var feature = object;
  for (const QORUnicodeString& type : types) {
    if (!feature || !feature->IsSubTypeOf(type.ConvertToChar())) continue;
    bool staysWithUsers = QORPartEditorSettings::ReadPEMode() == QORPartEditorSettings::Relationnal;
    if (!staysWithUsers || force || IsUnused(object)) {
      children.Append(object);
      return 1;
    }
    if (QORIVirtualNavigate_var chained = object) {
      chained->SetChainIndex(0);
      chained->SetChain({});
    }
  }
  return 0;
}

void QORPartNavigateVirtual::ClearChainOfChildren() {
  for (QORIVirtualNavigate_var child : children)
    if (child) child->SetChainIndex(0);
}

QORListValQORUnicodeString* QORPartNavigateVirtual::GetIdentificators() { return VirtualNode::MakeTitle(name); }

QORListValQORBaseUnknown_var* QORPartNavigateVirtual::GetChildren() {
  auto* all = new QORListValQORBaseUnknown_var;
  if (!children.Size()) return all;
  Flush(qor::Guard([&] {
    bool isChain = QORPartEditorSettings::Read(1) != 0;
    for (int i = isChain ? children.Size() : 1; i <= children.Size(); ++i) {
      if (QORIVirtualNavigate_var child = children[i]) {
        if (isChain) child->SetChain(children);
        child->SetChainIndex(isChain ? i : 0);
      }
      if (QORIPartNavigate_var shown = children[i]) all->Append(shown);
    }
  }));
  return all;
}

HRESULT QORPartNavigateVirtual::GetIconName(QORUnicodeString& iconName) {
  if (!types.Size()) return S_OK;
  if (types[1] == "GeometricalElement") iconName = "I_ReferenceElement";
  if (types[1] == "Constraint") iconName = "I_Constraint";
  if (types[1] == "Literal") iconName = "I_Parameter";
  return S_OK;
}
