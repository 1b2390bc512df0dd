#include "commands/frame/DocumentEditor.h"

#include "commands/frame/QORFrmEditor.h"
#include "commands/frame/QORFrmLayout.h"

qor::DocumentEditor::~DocumentEditor() { Forget(); }

QORFrmEditor* qor::DocumentEditor::GetEditor() {
  if (editor) return editor;
  editor = new QORFrmObjectEditor(&Document());
  if (auto* layout = QORFrmLayout::GetCurrentLayout())
    AddCallback(this, layout->GetCallbackManager(), QORFrmEditor::EDITOR_CLOSE_ENDED, &DocumentEditor::OnClosed);
  Equip(*editor);
  return editor;
}

void qor::DocumentEditor::OnClosed(const char*, void* closed, QORNotification*, void*, long) {
  if (closed == Unknown(editor)) Forget();
}

void qor::DocumentEditor::Forget() {
  auto* layout = editor ? QORFrmLayout::GetCurrentLayout() : nullptr;
  if (layout) RemoveSubscriberCallbacks(Unknown(this), layout->GetCallbackManager());
  editor = nullptr;
}
