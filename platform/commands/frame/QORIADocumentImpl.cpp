#include "commands/frame/QORIADocumentImpl.h"

#include <filesystem>

#include "commands/frame/QORApplicationFrame.h"
#include "commands/frame/QORFrmEditor.h"
#include "commands/frame/QORFrmLayout.h"
#include "commands/frame/QORIEditor.h"
#include "commands/frame/documents.h"
#include "commands/headers/QORCmdWorkshop.h"
#include "commands/history/turn.h"
#include "commands/workshops/QORIConvert.h"
#include "features/QORISpecObject.h"
#include "features/QORInit.h"
#include "features/QORStreamArea.h"
#include "features/documents/QORDocument.h"
#include "scripting/QORIReferenceAccess.h"
#include "scripting/ZALVOReference.h"
#include "scripting/dispatch.h"
#include "scripting/variant.h"

QOR_REGISTER(QORIADocumentImpl, DataExtension, "SysKernel")

namespace {
// What is selected in the editor of a document, as scripts see it: the scripting objects of the leaves.
class SelectionObject : public QORBaseCollection {
 public:
  explicit SelectionObject(QORFrmEditor* editor) {
    for (int i = 1; editor && i <= editor->GetCSO()->GetSize(); ++i) {
      auto* path = dynamic_cast<QORPathElement*>((*editor->GetCSO())[i]->GetImpl());
      selected.Append(path ? path->GetLeafElement() : (*editor->GetCSO())[i]);
    }
  }

  HRESULT get_Count(long& count) override {
    count = selected.Size();
    return S_OK;
  }

  HRESULT GetItem(BSTR name, QORBaseDispatch*& item) override {
    VARIANT index;
    index.kind = VARIANT::Text;
    index.text = name;
    item = nullptr;
    int position = qor::PositionOf(selected, index);
    ZALVOBase_var object = position ? qor::ScriptingObject(selected[position]) : nullptr;
    if (!object) return E_FAIL;
    item = static_cast<ZALVOBase*>(object);
    item->AddRef();
    return S_OK;
  }

 private:
  QORListValQORBaseUnknown_var selected;
};

// A window has no more than its name in scripts.
class WindowObject : public QORBaseObject {
 public:
  explicit WindowObject(QORFrmWindow* window) : window(window) {}

  HRESULT get_Name(BSTR& name) override {
    if (!window) return E_FAIL;
    name = AllocText(static_cast<QORFrmWindow*>(window.Get())->GetBaseName());
    return S_OK;
  }

 private:
  qor::Weak<QORCommand> window;
};

HRESULT Answer(const QORUnicodeString& text, BSTR& out) {
  out = AllocText(text);
  return S_OK;
}

// People are told, and whoever made the call.
HRESULT Try(const std::function<void()>& work) {
  if (qor::Guarded(work)) return S_OK;
  auto* frame = QORApplicationFrame::GetFrame();
  return frame ? qor::FailCall(frame->GetMessage().ToUtf8()) : E_FAIL;
}

// Other names may be types of something else, whose code would run on an object that is nothing.
bool IsWorkbench(const QORString& name) {
  auto* frame = QORApplicationFrame::GetFrame();
  const QORCmdWorkshop* workshop = frame ? frame->GetWorkshop(frame->GetCurrentWorkshopName()) : nullptr;
  return workshop && workshop->GetWorkbench(name);
}

QORFrmEditor* EditorOf(QORDocument* document) {
  QORIEditor_var own = QORBaseUnknown_var(document);
  if (own) return own->GetEditor();
  QORFrmEditor* current = QORFrmEditor::GetCurrentEditor();
  return current && current->GetDocument() == document ? current : nullptr;
}
}  // namespace

QORDocument* QORIADocumentImpl::GetDocument() const { return dynamic_cast<QORDocument*>(GetImpl()); }

HRESULT QORIADocumentImpl::get_Name(BSTR& name) {
  std::string file = GetDocument()->GetDisplayName().ToUtf8();
  return Answer(file.substr(file.find_last_of("/\\") + 1), name);
}

HRESULT QORIADocumentImpl::get_FullName(BSTR& name) { return Answer(GetDocument()->GetStorageName(), name); }

HRESULT QORIADocumentImpl::get_Path(BSTR& path) {
  std::string file = GetDocument()->GetStorageName().ToUtf8();
  size_t end = file.find_last_of("/\\");
  return Answer(end == std::string::npos ? "" : file.substr(0, end), path);
}

HRESULT QORIADocumentImpl::get_ReadOnly(unsigned char& flag) {
  flag = GetDocument()->IsReadOnly() != 0;
  return S_OK;
}

HRESULT QORIADocumentImpl::get_Saved(unsigned char& flag) {
  flag = !GetDocument()->HasChanges();
  return S_OK;
}

HRESULT QORIADocumentImpl::get_SeeHiddenElements(unsigned char& flag) {
  flag = hiddenSeen;
  return S_OK;
}

HRESULT QORIADocumentImpl::put_SeeHiddenElements(unsigned char flag) {
  hiddenSeen = flag;
  return S_OK;
}

HRESULT QORIADocumentImpl::get_Cameras(QORBaseDispatch*& cameras) {
  cameras = nullptr;
  return qor::FailCall("cameras are not for scripts");
}

HRESULT QORIADocumentImpl::get_Selection(QORBaseDispatch*& selection) {
  selection = new SelectionObject(EditorOf(GetDocument()));
  return S_OK;
}

HRESULT QORIADocumentImpl::CreateReferenceFromName(BSTR name, ZALVOReference*& reference) {
  reference = nullptr;
  QORInit_var roots = GetImpl();  // which of its containers holds the features
  QORIReferenceAccess_var access =
      roots ? qor::Take(roots->GetRootContainer(QORIReferenceAccess::ClassName())) : nullptr;
  ZALVOReference_var made = access ? access->CreateReferenceFromName(TextOf(name)) : nullptr;
  if (!made) return qor::FailByName(name);
  reference = made;
  reference->AddRef();
  return S_OK;
}

HRESULT QORIADocumentImpl::NewWindow(QORBaseDispatch*& window) {
  window = nullptr;
  QORFrmEditor* editor = EditorOf(GetDocument());
  auto* layout = QORFrmLayout::GetCurrentLayout();
  if (!editor || !layout || !editor->GetWindowCount()) return E_FAIL;
  QORFrmWindow* copy = editor->GetWindows().front()->DuplicateWindow();
  layout->AddWindow(copy);
  window = new WindowObject(copy);
  return S_OK;
}

HRESULT QORIADocumentImpl::Activate() {
  QORFrmEditor* editor = EditorOf(GetDocument());
  if (!editor) return E_FAIL;
  auto* layout = QORFrmLayout::GetCurrentLayout();
  if (layout && editor->GetWindowCount())
    layout->SetCurrentWindow(editor->GetWindows().front());
  else
    editor->Activate();
  return S_OK;
}

HRESULT QORIADocumentImpl::Save() {
  return Try([&] { qor::SaveDocument(*GetDocument()); });
}

HRESULT QORIADocumentImpl::SaveAs(BSTR fileName) {
  QORUnicodeString file = TextOf(fileName);
  return file.IsEmpty() ? E_INVALIDARG : Try([&] { qor::SaveDocumentAs(*GetDocument(), file); });
}

HRESULT QORIADocumentImpl::ExportData(BSTR fileName, BSTR format) {
  QORIConvert_var converter = qor::ObjectOfType(TextOf(format));
  if (!converter) return E_INVALIDARG;
  return Try([&] {
    qor::RefuseOpenFile(TextOf(fileName));
    converter->Convert(GetDocument(), QORStreamArea(TextOf(fileName)));
  });
}

HRESULT QORIADocumentImpl::Close() {
  if (QORFrmEditor* editor = EditorOf(GetDocument())) editor->Close();
  return Try([&] { qor::CloseDocument(*GetDocument()); });
}

HRESULT QORIADocumentImpl::GetWorkbench(BSTR name, QORBaseDispatch*& workbench) {
  workbench = nullptr;
  QORBaseUnknown_var object = IsWorkbench(TextOf(name)) ? qor::ObjectOfType(TextOf(name)) : nullptr;
  void* face = nullptr;
  if (!object || object->QueryInterface(QORBaseDispatch::ClassId(), &face) != S_OK) return qor::FailByName(name);
  workbench = dynamic_cast<QORBaseDispatch*>(static_cast<QORBaseUnknown*>(face));
  return workbench ? S_OK : E_FAIL;
}
