// Bases of the extensions through which objects take part in the frame.
#include "NumKit/QORMathTransformation.h"
#include "commands/frame/QORExtInPlaceSite.h"
#include "commands/frame/QORFrmEditor.h"
#include "commands/frame/QORISaveLoadError.h"
#include "commands/frame/QORSaveLoadError.h"
#include "commands/headers/QORCmdSeparator.h"
#include "commands/headers/QORCmdStarter.h"
#include "commands/headers/QORWorkshopFactory.h"
#include "commands/history/turn.h"
#include "commands/workshops/QORExtIContextualSubMenu.h"
#include "commands/workshops/QORExtIEdit.h"
#include "commands/workshops/QORExtIUIActivate.h"
#include "commands/workshops/QORExtIWorkbenchTransition.h"

#define REGISTER_EXTENSION(C) QOR_REGISTER(C, DataExtension, "ApplicationFrame")
REGISTER_EXTENSION(QORExtIUIActivate)
REGISTER_EXTENSION(QORExtInPlaceSite)
REGISTER_EXTENSION(QORExtInPlace3DSite)
REGISTER_EXTENSION(QORExtIEdit)
REGISTER_EXTENSION(QORExtIContextualSubMenu)
REGISTER_EXTENSION(QORExtIWorkbenchTransition)
REGISTER_EXTENSION(QORWorkshopFactory)
QOR_REGISTER(QORSaveLoadError, Implementation, "ApplicationFrame")

QORExtIUIActivate::QORExtIUIActivate() = default;
QORExtIUIActivate::~QORExtIUIActivate() = default;

int QORExtIUIActivate::UIActivate(const QORPathElement&) { return active = 1; }

int QORExtIUIActivate::UIDeactivate() {
  active = 0;
  return 1;
}

QORCmdContainer* QORExtIUIActivate::GetContextualMenu() {
  if (menu) return menu.get();
  menu = std::make_unique<QORCmdContainer>("ContextualMenu", 2);
  for (const char* entry : {"CenterGraph", "ReframeOnHSO", "", "OpenProperty", "EditTranslation", "", "Cut", "Copy",
                            "Paste", "PasteSpecial", "Delete"})
    menu->AddChild(*entry ? static_cast<QORCmdAccess*>(new QORCmdStarter(entry, 2))
                          : new QORCmdSeparator("Separator", 2));
  return menu.get();
}

HRESULT QORExtInPlace3DSite::GetTransformation(QORMathTransformation& position) {
  position = QORMathTransformation();
  return S_OK;
}

int QORExtIWorkbenchTransition::DoTransition(const QORString&, const QORString&, const QORString&, const QORString&) {
  return 0;
}

void QORExtIEdit::DeactivateOnEnd(QORCommand* running) {
  command = running;
  QORFrmEditor* editor = QORFrmEditor::GetCurrentEditor();
  qor::Turn::Get().WhenGone(running, [editor] {
    if (editor && editor == QORFrmEditor::GetCurrentEditor())
      editor->SetActivePath(QORPathElement(editor->GetUIActiveObject()));
  });
}

// The session keeps what went wrong with its documents.
class QORSaveLoadErrors : public qor::Answers<qor::Object, QORISaveLoadError> {
  QOR_CLASS(QORSaveLoadErrors, QORBaseUnknown)

  ~QORSaveLoadErrors() override {
    for (auto* error : errors) Flush(error);
  }

  QORListPtr<QORSaveLoadError*> GetErrors() override { return errors; }

  void AddError(QORSaveLoadError* error) override {
    errors.Append(error);
    qor::TellUser(error->GetNLSMessage());
  }

 private:
  QORListPtr<QORSaveLoadError*> errors;
};
QOR_REGISTER(QORSaveLoadErrors, DataExtension, "ApplicationFrame", "QORSession")
QOR_ANSWERS(QORSaveLoadErrors, QORISaveLoadError)
