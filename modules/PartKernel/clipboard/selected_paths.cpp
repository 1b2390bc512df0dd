#include "PartKernel/clipboard/selected_paths.h"

#include "PartFacets/interfaces/QORIPrtPart.h"
#include "features/QORIPathAccess.h"
#include "features/notices/edited_object.h"

// What was selected last counts first.
template <class Suits>
static QORPathElement_var FindSelected(Suits&& suits) {
  QORListValQORBaseUnknown_var selection = qor::GetSelection();
  for (int i = selection.Size(); i; --i)
    if (QORPathElement_var path = selection[i])
      if (suits(path)) return path;
  return nullptr;
}

QORPathElement* FirstPathOf(const QORListValQORBaseUnknown_var* targets) {
  return targets && targets->Size() ? dynamic_cast<QORPathElement*>((*targets)[1]->GetImpl()) : nullptr;
}

QORPathElement_var PathOfCopied(const QORISpecObject_var& feature, const char* interfaceName) {
  QORPathElement_var selected = FindSelected(
      [&](const QORPathElement_var& path) { return feature == qor::Take(path->SearchObject(interfaceName)); });
  return selected ? qor::Take(selected->GetSubPath(interfaceName)) : qor::PathOf(feature);
}

QORPathElement_var PathOfPaste(const QORISpecObject_var& part) {
  QORPathElement_var selected = FindSelected(
      [&](const QORPathElement_var& path) { return part == qor::Take(path->SearchObject(QORIPrtPart::ClassName())); });
  return selected ? selected : qor::PathOf(part);
}
