#include "PartDesk/services/QORMMUICSOAnalyse.h"

#include "PartDesk/services/QORMMUIPathAnalyse.h"
#include "commands/frame/QORFrmEditor.h"

// Sets also hold objects that are no paths.
QORListValQORPathElement_var QORMMUICSOAnalyse::Paths() const {
  QORListValQORPathElement_var paths;
  for (int i = 1; set && i <= set->GetSize(); ++i)
    if (QORPathElement_var path = (*set)[i]) paths.Append(path);
  return paths;
}

int QORMMUICSOAnalyse::Search(QORListValQORBaseUnknown_var& found, const GUID& interfaceId) const {
  for (auto& path : Paths())
    if (QORBaseUnknown_var object = QORMMUIPathAnalyse(path).Search(interfaceId)) found.Append(object);
  return 0;
}

QORBaseUnknown_var QORMMUICSOAnalyse::Search(const GUID& interfaceId) const {
  QORPathElement_var first = set ? (*set)[1] : nullptr;
  return first ? QORMMUIPathAnalyse(first).Search(interfaceId) : nullptr;
}

HRESULT QORMMUICSOAnalyse::Search(QORPathElement*& path, const GUID& interfaceId) const {
  path = nullptr;
  for (auto& selected : Paths()) {
    QORMMUIPathAnalyse analyse(selected);
    if (QORBaseUnknown_var object = analyse.Search(interfaceId)) return analyse.GetSubPath(object, path);
  }
  return E_FAIL;
}

void QORMMUICSOAnalyse::Dump() const {
  for (auto& path : Paths()) QORMMUIPathAnalyse(path).Dump();
}

static QORMMUICSOAnalyse CurrentSelection() {
  QORFrmEditor* editor = QORFrmEditor::GetCurrentEditor();
  return QORMMUICSOAnalyse(editor ? editor->GetCSO() : nullptr);
}

int QORMMUICSOAnalyse::CSOSearch(QORListValQORBaseUnknown_var& found, const GUID& interfaceId) {
  return CurrentSelection().Search(found, interfaceId);
}

QORBaseUnknown_var QORMMUICSOAnalyse::CSOSearch(const GUID& interfaceId) {
  return CurrentSelection().Search(interfaceId);
}

HRESULT QORMMUICSOAnalyse::CSOSearch(QORPathElement*& path, const GUID& interfaceId) {
  return CurrentSelection().Search(path, interfaceId);
}

void QORMMUICSOAnalyse::CSODump() { CurrentSelection().Dump(); }
