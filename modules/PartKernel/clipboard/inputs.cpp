#include "PartKernel/clipboard/inputs.h"

#include "PartKernel/interfaces/QORIMechanicalCCP.h"
#include "features/QORIDescendants.h"
#include "features/QORISpecAttrAccess.h"

QORListValQORISpecObject_var FavoritesOf(const QORISpecObject_var& feature) {
  QORIMechanicalCCP_var rules = feature;
  return rules ? rules->GiveMeYourFavoriteSpecifications() : QORListValQORISpecObject_var();
}

void ReplaceInput(const QORISpecObject_var& old, const QORBaseUnknown_var& made,
                  const QORListValQORISpecObject_var& scope) {
  for (const QORISpecAttribute_var& attribute : qor::LinksTo(old, QORISpecObject::ClassName())) {
    if (!scope.Locate(attribute->GetOwner())) continue;
    QORISpecAttrAccess_var owner = attribute->GetOwner();
    QORISpecAttrKey_var key = owner->GetKey(attribute->GetName());
    if (attribute->GetType() == tk_specobject) {
      owner->Unset(key);
      owner->SetSpecObject(key, made);
    } else if (attribute->GetType() == tk_list && attribute->GetElementType() == tk_specobject) {
      owner->RemoveValue(key, old);
      if (!owner->Locate(key, made)) owner->Append(key, made);  // one new input may stand for several old ones
    }
  }
}
