// Makes, renames, removes and sorts families of the library that is edited.
#include <algorithm>
#include <cmath>

#include "FinishControl/commands/QORMatLibraryCmd.h"
#include "FinishModel/shared/model.h"
#include "FinishView/shared/picked_material.h"
#include "commands/frame/QORFrmEditor.h"
#include "commands/workshops/factory.h"
#include "features/QORIContainer.h"
#include "features/documents/QORDocument.h"
#include "knowledge/outside/QORIFeatureFactory.h"
#include "knowledge/outside/QORILibraryFeature.h"
#include "knowledge/outside/QORIMaterialDocument.h"
#include "panels/QORDlgDialog.h"

class QORMatFamilyCmd : public QORMatLibraryCmd {
 public:
  explicit QORMatFamilyCmd(QORString* argument) : QORMatLibraryCmd("QORMatFamilyCmd", argument, operations) {}

 private:
  static QORIFamilyFeature_var Family();
  static void NewFamily(QORMatLibraryCmd&);
  static void RenameFamily(QORMatLibraryCmd& command);
  static void RemoveFamily(QORMatLibraryCmd& command);
  static void ReorderFamily(bool reverse);

  static constexpr Operation operations[] = {
      {"NewFamily", NewFamily},
      {"RenameFamily", RenameFamily, true},
      {"RemoveFamily", RemoveFamily},
      {"SortFamily", [](QORMatLibraryCmd&) { ReorderFamily(false); }},
      {"SortReverseFamily", [](QORMatLibraryCmd&) { ReorderFamily(true); }},
  };
};
QOR_COMMAND(QORMatFamilyCmd, QORString*)

QORIFamilyFeature_var QORMatFamilyCmd::Family() {
  auto* editor = QORFrmEditor::GetCurrentEditor();
  return editor ? materials::Selected<QORIFamilyFeature>(editor->GetCSO()) : nullptr;
}

static QORILibraryFeature_var FindLibrary() {
  auto* editor = QORFrmEditor::GetCurrentEditor();
  if (!editor) return nullptr;
  if (editor->GetCSO()->GetSize()) return materials::Selected<QORILibraryFeature>(editor->GetCSO());
  QORIMaterialDocument_var document = QORBaseUnknown_var(editor->GetDocument());
  return document ? qor::Take(document->GetRootFeature()) : nullptr;
}

void QORMatFamilyCmd::NewFamily(QORMatLibraryCmd&) {
  QORILibraryFeature_var library = FindLibrary();
  if (!library) return;
  QORIFeatureFactory_var factory = QORISpecObject_var(library)->GetFeatContainer();
  QORISpecObject_var family = factory->CreateFeature(materials::Message("NewFamily", "New Family"), "FamilyFeature");
  materials::LabelByName(family, materials::Keys::GetKeyFamilyLabel);
  library->SetFamily(family, 0);
}

void QORMatFamilyCmd::RenameFamily(QORMatLibraryCmd& command) {
  QORIFamilyFeature_var family = Family();
  if (family)
    static_cast<QORMatFamilyCmd&>(command).Rename(family->GetLabel(), "NewFamilyStatus", "Enter a new family name",
                                                  [family](const QORUnicodeString& label) { family->SetLabel(label); });
}

// A selected material stands for its family.
void QORMatFamilyCmd::RemoveFamily(QORMatLibraryCmd& command) {
  if (QORIFamilyFeature_var family = Family())
    materials::SelectOnly(QORFrmEditor::GetCurrentEditor()->GetCSO(), materials::PathTo(family));
  static_cast<QORMatFamilyCmd&>(command).RemoveSelection("RemoveFamily");
}

// Only the icons move; the family keeps the order of its materials.
void QORMatFamilyCmd::ReorderFamily(bool reverse) {
  QORIFamilyFeature_var family = Family();
  if (!family) return;
  std::vector<QORIMaterialFeature_var> sorted;
  for (int i = 1; i <= family->GetMaterialCount(); ++i) sorted.push_back(qor::Take(family->GetMaterial(i)));
  auto label = [](const QORIMaterialFeature_var& material) { return material->GetLabel().Characters(); };
  std::ranges::stable_sort(sorted, {}, label);
  if (reverse) std::ranges::reverse(sorted);
  const int columns = int(std::ceil(std::sqrt(double(sorted.size()))));
  for (int i = 0; i < int(sorted.size()); ++i)
    sorted[i]->SetIconPosition(float(50 + 120 * (i % columns)), float(-110 - 110 * (i / columns)));
}
