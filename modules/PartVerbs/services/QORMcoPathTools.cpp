#include "PartVerbs/services/QORMcoPathTools.h"

#include "PartVerbs/services/traces.h"
#include "features/QORIAlias.h"
#include "features/QORIPathAccess.h"
#include "features/QORISpecObject.h"

QORPathElement QORMcoPathTools::CopyPath(const QORPathElement* path) { return QORPathElement(path); }

QORBaseUnknown_var QORMcoPathTools::GetLeaf(const QORPathElement& path) { return path.GetLeafElement(); }

QORBaseUnknown_var QORMcoPathTools::SearchInterface(const QORPathElement& path, const GUID& interfaceId) {
  return qor::Take(path.Search(interfaceId));
}

int QORMcoPathTools::BuildPathText(QORPathElement& path, QORUnicodeString& text, int level) {
  path.InitToLeafElement();
  for (int i = 0; QORBaseUnknown* object = path.NextFatherElement(); ++i) {
    if (i == level) {
      text = "...\\" + text;
      return 0;
    }
    if (QORIAlias_var named = object)
      text = named->GetAlias() + "\\" + text;
    else
      QORMcoTraceLine(mecComTrace, "L'element de type", object->IsA(), "  n'adhere pas a QORIAlias");
  }
  return 0;
}

int QORMcoPathTools::TracePath(QORPathElement& path) {
  if (!mecComTrace.IsActive()) return 0;
  QORUnicodeString text;
  BuildPathText(path, text, -1);
  QORMcoTraceLine(mecComTrace, text.ToUtf8());
  return 0;
}

int QORMcoPathTools::GetLeafAlias(const QORPathElement& path, QORUnicodeString& text) {
  if (QORIAlias_var named = path.GetLeafElement()) text = named->GetAlias();
  return 0;
}

HRESULT QORMcoPathTools::TruncateAt(const QORPathElement& path, QORBaseUnknown* object, QORPathElement*& result) {
  result = nullptr;
  QORPathElement_var copy = qor::Take(new QORPathElement(path));
  copy->InitToLeafElement();
  while (QORBaseUnknown* last = copy->NextFatherElement()) {
    if (object && last->GetImpl() == object->GetImpl()) {
      copy->AddRef();
      result = copy;
      return S_OK;
    }
    copy->RemoveElement();
  }
  return E_FAIL;
}

static void AddFathers(QORPathElement& path, QORPathElement& reference) {
  if (!reference.FindElement(path.GetTopElement())) return;
  while (QORBaseUnknown* father = reference.NextFatherElement()) path.AddFatherElement(father);
}

HRESULT QORMcoPathTools::BuildPath(QORBaseUnknown* object, QORPathElement* reference, QORPathElement*& result) {
  result = nullptr;
  if (!object) return E_FAIL;
  QORIPathAccess_var access = object->GetImpl();
  result = access ? access->GetPathElement() : new QORPathElement(object);
  if (!result) return E_FAIL;
  if (reference) AddFathers(*result, *reference);
  TracePath(*result);
  return S_OK;
}

int QORMcoPathTools::BuildPaths(QORListValQORBaseUnknown_var& objects, QORPathElement* reference,
                                QORListValQORBaseUnknown_var& result) {
  result.RemoveAll();
  for (const QORBaseUnknown_var& object : objects) {
    QORPathElement* path = nullptr;
    BuildPath(object, reference, path);
    result.Append(qor::Take(qor::Unknown(path)));
  }
  return 0;
}
