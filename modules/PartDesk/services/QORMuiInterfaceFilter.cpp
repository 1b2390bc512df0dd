#include "PartDesk/services/QORMuiInterfaceFilter.h"

#include <algorithm>

static bool Answers(const QORBaseUnknown_var& object, const std::vector<GUID>& any) {
  return std::ranges::any_of(any, [&](const GUID& id) {
    void* face = nullptr;
    if (object->QueryInterface(id, &face) != S_OK) return false;
    static_cast<QORBaseUnknown*>(face)->Release();
    return true;
  });
}

int QORMuiInterfaceFilter::IsAccepted(const QORBaseUnknown_var& object) const {
  if (!object || excluded.Locate(object) || Answers(object, rejected)) return 0;
  return wanted.empty() || Answers(object, wanted);
}

void QORMuiInterfaceFilter::FilterList(QORListValQORBaseUnknown_var& objects) const {
  for (int i = objects.Size(); i > 0; --i)
    if (!IsAccepted(objects[i])) objects.RemovePosition(i);
}

QORBaseUnknown_var QORMuiInterfaceFilter::FindInPath(const QORPathElement& path) const {
  QORPathElement walked(path);
  walked.InitToLeafElement();
  while (QORBaseUnknown* element = walked.NextFatherElement())
    if (IsAccepted(element)) return element;
  return nullptr;
}
