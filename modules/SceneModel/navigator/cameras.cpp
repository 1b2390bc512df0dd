// What people do with the cameras of a product. They stand in its tree, where a double click looks through one.
#include <memory>

#include "TagCore/model/catalog.h"
#include "commands/frame/QORFrmEditor.h"
#include "commands/headers/QORCmdStarter.h"
#include "commands/workshops/QORExtIContextualSubMenu.h"
#include "commands/workshops/factory.h"
#include "features/QORISpecObject.h"
#include "panels/DialogCommand.h"
#include "panels/QORDlgEditor.h"
#include "panels/main_window.h"
#include "scene/QORFrm3DCamera.h"
#include "scene/QORIPersistentCamera.h"
#include "scene/viewers/QORViewer.h"
#include "system/catalogs.h"

static QORIPersistentCamera_var Cameras() { return markers::GetEditedDocument(); }

static QORUnicodeString FreeCameraName(const QORListValQORICamera_var& cameras) {
  const std::string base = QORMsgCatalog::BuildMessage("QORVMKHeader", "Camera").ToUtf8() + ".";
  for (int number = 1;; ++number) {
    QORUnicodeString name = base + std::to_string(number);
    if (std::ranges::none_of(cameras, [&](const auto& camera) { return camera->GetCameraName() == name; })) return name;
  }
}

// Keeps the view as it is now.
class QORVMKCreateCameraCmd : public QORCommand {
 public:
  QORVMKCreateCameraCmd() : QORCommand(nullptr, "QORVMKCreateCameraCmd") {
    RequestDelayedDestruction();
    QORIPersistentCamera_var cameras = Cameras();
    QORViewer* viewer = QORViewer::GetCurrentViewer();
    if (!cameras || !viewer) return;
    QORI3DCamera_var look = qor::Take<QORI3DCamera>(new QORFrm3DCamera);
    look->SetCameraName(FreeCameraName(cameras->GetCameras()));
    look->TakeFrom(viewer);
    cameras->AddCamera(look);
  }
};
QOR_COMMAND(QORVMKCreateCameraCmd)

class QORVMKRenameCameraCmd : public qor::DialogCommand {
 public:
  QORVMKRenameCameraCmd() : DialogCommand("QORVMKRenameCameraCmd", QORCommandExclusive) {
    QORFrmEditor* current = QORFrmEditor::GetCurrentEditor();
    if (!current) return;
    QORCSO& selection = *current->GetCSO();
    auto* path = selection.GetSize() == 1 ? dynamic_cast<QORPathElement*>(selection[1]->GetImpl()) : nullptr;
    if (path) camera = QORBaseUnknown_var(path->GetLeafElement());
  }

 private:
  QORDlgDialog* Build() override {
    if (!camera) return nullptr;
    auto* dialog =
        new QORDlgDialog(qor::MainWindow(), "RenameCameraDialog", QORDlgDialog::WithOK | QORDlgDialog::WithCancel);
    dialog->AddResourcePath("QORVMKHeader", "RenameCameraDialog");
    editor = new QORDlgEditor(dialog, "CameraName");
    editor->SetText(camera->GetCameraName());
    editor->SetNeeded();
    return dialog;
  }

  bool Commit() override {
    camera->SetCameraName(editor->GetText());
    return true;
  }

  QORICamera_var camera;
  QORDlgEditor* editor = nullptr;
};
QOR_COMMAND(QORVMKRenameCameraCmd)

class QORVMKCameraMenu : public QORExtIContextualSubMenu {
  QOR_CLASS(QORVMKCameraMenu, QORExtIContextualSubMenu)

  QORCmdAccess* GetContextualSubMenu() override {
    rename = std::make_unique<QORCmdStarter>("RenameCamera", 2);
    return rename.get();
  }

 private:
  std::unique_ptr<QORCmdStarter> rename;
};
QOR_REGISTER(QORVMKCameraMenu, DataExtension, "Navigator", "QORCamera3D")
QOR_ANSWERS(QORVMKCameraMenu, QORIContextualSubMenu)
