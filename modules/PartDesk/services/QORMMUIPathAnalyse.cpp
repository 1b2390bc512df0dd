#include "PartDesk/services/QORMMUIPathAnalyse.h"

#include "PartDesk/services/MMUITrace.h"
#include "PartFacets/interfaces/QORIPathAccessUI.h"
#include "features/QORIAlias.h"
#include "features/QORIPathAccess.h"
#include "features/QORISpecObject.h"

QORBaseUnknown_var QORMMUIPathAnalyse::Search(const GUID& interfaceId) const {
  return qor::Take(QORPathElement::Search(interfaceId));
}

static QORUnicodeString NameOf(QORBaseUnknown* object) {
  QORIAlias_var alias = object;
  return alias ? alias->GetAlias() : QORUnicodeString("IsA") + object->IsA();
}

int QORMMUIPathAnalyse::PathName(QORUnicodeString& name, int depth) {
  InitToLeafElement();
  for (int i = 0; QORBaseUnknown* object = NextFatherElement(); ++i) {
    if (i == depth) {
      name = QORUnicodeString("...\\") + name;
      break;
    }
    name = NameOf(object) + "\\" + name;
  }
  return 0;
}

void QORMMUIPathAnalyse::Dump() {
  if (!uiTrace.IsActive()) return;
  QORUnicodeString name;
  PathName(name, -1);
  uiTrace(name);
}

HRESULT QORMMUIPathAnalyse::GetSubPath(QORBaseUnknown* object, QORPathElement*& path) {
  path = nullptr;
  QORPathElement copy(this);
  if (!copy.FindElement(object)) return E_FAIL;
  copy.NextChildElement();
  while (copy.GetCurrentElement()) copy.RemoveElement();
  path = new QORPathElement(&copy);
  return S_OK;
}

HRESULT QORMMUIPathAnalyse::CreateMergedPath(const QORPathElement* first, const QORPathElement* second,
                                             QORPathElement*& merged) {
  merged = nullptr;
  QORPathElement above(second);
  if (!first || !first->GetTopElement() || !above.FindElement(first->GetTopElement())) return E_FAIL;
  merged = new QORPathElement(first);
  while (QORBaseUnknown* father = above.NextFatherElement()) merged->AddFatherElement(father);
  return S_OK;
}

static HRESULT AskForPath(QORBaseUnknown* element, QORPathElement* context, QORPathElement*& path) {
  if (QORIPathAccessUI_var access = element->GetImpl())
    for (QORPathElement* seenFrom : {context, static_cast<QORPathElement*>(nullptr)})
      if (access->ExtractPathElement(seenFrom, path) != E_FAIL) return S_OK;
  QORIPathAccess_var access = element;
  path = access ? access->GetPathElement() : nullptr;
  return path ? S_OK : E_FAIL;
}

HRESULT QORMMUIPathAnalyse::FromElemToPath(QORBaseUnknown* element, QORPathElement* context, QORPathElement*& path) {
  path = nullptr;
  if (!element) return E_FAIL;
  if (AskForPath(element, context, path) != S_OK) path = new QORPathElement(element);
  uiTrace("QORMMUIPathAnalyse::FromElemToPath");
  QORMMUIPathAnalyse(path).Dump();
  return S_OK;
}
