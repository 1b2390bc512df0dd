#include "panels/QOREditor.h"

#include "commands/frame/pages.h"
#include "panels/QOREditorFactory.h"
#include "panels/QOREditorManager.h"

QOR_REGISTER(QOREditor, Implementation, "ApplicationFrame")
QOR_REGISTER(QOREditorFactory, DataExtension, "ApplicationFrame")

QORBaseUnknown* QOREditorFactory::Create(const QORUnicodeString& interfaceName) const {
  QORBaseUnknown* editor = qor::CreateByName(editorClass.c_str());
  QORBaseUnknown* asked = editor ? editor->QueryInterface(interfaceName) : nullptr;
  if (editor) editor->Release();
  return asked;
}

QOREditorManager* QOREditorManager::GetEditorManager() {
  static auto* manager = [] {
    auto* made = new QOREditorManager;
    made->SetNormalMode();
    return made;
  }();
  return manager;
}

void QOREditorManager::SetNormalMode() { editors = qor::FindPropertyEditors(); }

QORIEditProperties_var QOREditorManager::GetEditor(int number) const {
  return number >= 1 && number <= GetEditorNbr() ? editors[number - 1] : QORIEditProperties_var();
}
