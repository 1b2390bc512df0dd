// How a library of materials is edited: in a window of family pages, and in a workshop of its own.
#include "FinishControl/editing/QORMatLibraryDropSource.h"
#include "FinishControl/editing/QORMatLibraryDropTarget.h"
#include "FinishModel/shared/trace.h"
#include "FinishView/library/QORMatLibraryWindow.h"
#include "commands/frame/DocumentEditor.h"
#include "commands/frame/QORExtInPlaceSite.h"
#include "commands/frame/QORFrmEditor.h"
#include "commands/frame/QORFrmLayout.h"
#include "commands/frame/QORIDocumentEdit.h"
#include "commands/workshops/QORExtIUIActivate.h"
#include "features/QORISpecObject.h"
#include "features/documents/QORDocument.h"
#include "knowledge/outside/QORIFamilyFeature.h"
#include "knowledge/outside/QORIMaterialDocument.h"

class QORMatDocumentEdit : public qor::Answers<qor::DocumentEditor, QORIDocumentEdit> {
  QOR_CLASS(QORMatDocumentEdit, QORBaseUnknown)

  void Activate() override { materials::Trace("(QORMatDocumentEdit::Activate)\n"); }

  void Deactivate() override { materials::Trace("(QORMatDocumentEdit::Deactivate)\n"); }

  QORFrmWindow* CreateDefaultWindow(QORFrmEditor* editor) override;

  void* MemoryDraw(const char*, int, int) override { return nullptr; }

  QORPathElement GetActiveObject() override;

 private:
  void Equip(QORFrmEditor& editor) override;

  materials::Lifetime lifetime{"QORMatDocumentEdit"};
};
QOR_REGISTER(QORMatDocumentEdit, DataExtension, "MaterialUI", "QORMaterial")
QOR_ANSWERS(QORMatDocumentEdit, QORIDocumentEdit)
QOR_ANSWERS(QORMatDocumentEdit, QORIEditor)

void QORMatDocumentEdit::Equip(QORFrmEditor& editor) {
  editor.SetDropSource(qor::Take(new QORMatLibraryDropSource(&editor)));
  editor.SetDropTarget(qor::Take(new QORMatLibraryDropTarget(&editor)));
}

QORFrmWindow* QORMatDocumentEdit::CreateDefaultWindow(QORFrmEditor* edited) {
  QORUnicodeString name = Document().GetDisplayName();
  name.ReplaceSubString(".QORMaterial", "");
  auto* window = new QORMatLibraryWindow(name, edited);
  if (auto* layout = QORFrmLayout::GetCurrentLayout()) layout->AddWindow(window);
  return window;
}

// The library and its first family. One that was saved without any has nothing to work in.
QORPathElement QORMatDocumentEdit::GetActiveObject() {
  QORPathElement path;
  QORILibraryFeature_var library = qor::Take(QORIMaterialDocument_var(GetImpl())->GetRootFeature());
  if (!library) return path;
  path.AddChildElement(library->GetImpl());
  QORIFamilyFeature_var family = library->GetFamilyCount() ? qor::Take(library->GetFamily(1)) : nullptr;
  if (family) path.AddChildElement(family->GetImpl());
  return path;
}

// ---- the library at work

class QORMatLibrarySite : public QORExtInPlaceSite {
  QOR_CLASS(QORMatLibrarySite, QORExtInPlaceSite)

 private:
  materials::Lifetime lifetime{"QORMatLibrarySite"};
};
QOR_REGISTER(QORMatLibrarySite, DataExtension, "MaterialUI", "LibraryFeature")
QOR_ANSWERS(QORMatLibrarySite, QORInPlaceSite)

class QORMatLibraryUIActivate : public QORExtIUIActivate {
  QOR_CLASS(QORMatLibraryUIActivate, QORExtIUIActivate)

  QORMatLibraryUIActivate() {
    workshopName = "MaterialWorkshop";
    defaultCommand = "SelectHeader";
  }

 private:
  materials::Lifetime lifetime{"QORMatLibraryUIActivate"};
};
QOR_REGISTER(QORMatLibraryUIActivate, DataExtension, "MaterialUI", "LibraryFeature")
QOR_ANSWERS(QORMatLibraryUIActivate, QORIUIActivate)
