#include "PartKernel/structure/QORMmSpecRelations.h"

#include "features/QORIFederate.h"

static QORMmLinkType LinkType(const QORISpecAttribute_var& attribute) {
  TCKind kind = attribute->GetType();
  if ((kind == tk_list ? attribute->GetElementType() : kind) != tk_specobject) return 0;
  QORAttrInOut quality = attribute->GetQuality();
  return quality == sp_IN ? MmInputLinks : quality == sp_OUT ? MmOutputLinks : MmNeutralLinks;
}

// The feature around this one that lies directly in a body, a set, a part or a sketch.
static QORISpecObject_var DirectlyHeld(const QORISpecObject_var& feature) {
  for (QORISpecObject_var at = feature, father; (father = at->GetFather()); at = father)
    if (QORIFederate_var(father)) return at;
  return feature;
}

QORListValQORBaseUnknown_var* QORMmSpecRelations::GetPointingElements(const GUID& interfaceId,
                                                                      QORMmLinkType links) const {
  if (!feature) return nullptr;
  QORListValQORISpecAttribute_var pointing = qor::LinksTo(feature, QORISpecObject::ClassName());
  QORListValQORBaseUnknown_var found;
  for (const QORISpecAttribute_var& attribute : pointing) {
    if (!(LinkType(attribute) & links)) continue;
    void* answer = nullptr;
    DirectlyHeld(attribute->GetOwner())->QueryInterface(interfaceId, &answer);
    if (answer) found.Append(qor::Take(static_cast<QORBaseUnknown*>(answer)));
  }
  found.RemoveDuplicates();
  return found.Size() ? new QORListValQORBaseUnknown_var(found) : nullptr;
}
