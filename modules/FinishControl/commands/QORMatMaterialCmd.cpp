// Makes, renames and removes materials of the library that is edited.
#include "FinishControl/commands/QORMatLibraryCmd.h"
#include "FinishModel/services/material_services.h"
#include "FinishModel/shared/model.h"
#include "FinishView/shared/picked_material.h"
#include "commands/frame/QORFrmEditor.h"
#include "commands/headers/QORCommandHeader.h"
#include "commands/workshops/QORExtIEdit.h"
#include "commands/workshops/factory.h"
#include "panels/QORDlgDialog.h"

class QORMatMaterialCmd : public QORMatLibraryCmd {
 public:
  explicit QORMatMaterialCmd(QORString* argument) : QORMatLibraryCmd("QORMatMaterialCmd", argument, operations) {}

 private:
  static void NewMaterial(QORMatLibraryCmd&);
  static void RenameMaterial(QORMatLibraryCmd& command);

  static void RemoveMaterial(QORMatLibraryCmd& command) {
    static_cast<QORMatMaterialCmd&>(command).RemoveSelection("RemoveMaterial");
  }

  static constexpr Operation operations[] = {
      {"NewMaterial", NewMaterial},
      {"RenameMaterial", RenameMaterial, true},
      {"RemoveMaterial", RemoveMaterial},
  };
};
QOR_COMMAND(QORMatMaterialCmd, QORString*)

void QORMatMaterialCmd::NewMaterial(QORMatLibraryCmd&) {
  auto* editor = QORFrmEditor::GetCurrentEditor();
  QORIFamilyFeature_var family = editor ? materials::Selected<QORIFamilyFeature>(editor->GetCSO()) : nullptr;
  if (!family) return;
  QORIMaterialFeature_var material =
      qor::Take(CreateMaterial(materials::Message("NewMaterial", "New Material"), editor->GetDocument()));
  if (!material) return;
  PaintIcon(material);
  family->SetMaterial(material, 0);
  materials::SelectOnly(editor->GetCSO(), materials::PathTo(family, material));
}

void QORMatMaterialCmd::RenameMaterial(QORMatLibraryCmd& command) {
  auto* editor = QORFrmEditor::GetCurrentEditor();
  QORIMaterialFeature_var material = editor ? materials::Selected<QORIMaterialFeature>(editor->GetCSO()) : nullptr;
  if (material)
    static_cast<QORMatMaterialCmd&>(command).Rename(
        material->GetLabel(), "NewMaterialStatus", "Enter a new material name",
        [material](const QORUnicodeString& label) { material->SetLabel(label); });
}

// A double click on a material shows its properties.
class QORMatMaterialEdit : public QORExtIEdit {
  QOR_CLASS(QORMatMaterialEdit, QORExtIEdit)

  QORCommand* Activate(QORPathElement* path) override {
    auto* editor = QORFrmEditor::GetCurrentEditor();
    if (!editor || !path || !path->FindElement(QORIMaterialFeature::ClassId())) return nullptr;
    if (!editor->GetCSO()->IsMember(path)) materials::SelectOnly(editor->GetCSO(), path);
    QORCommandHeader* header = QORCommandHeader::GetHeaderFromList("OpenProperty");
    return header ? header->StartCommand() : nullptr;
  }
};
QOR_REGISTER(QORMatMaterialEdit, DataExtension, "MaterialUI", "MaterialFeature")
QOR_ANSWERS(QORMatMaterialEdit, QORIEdit)
