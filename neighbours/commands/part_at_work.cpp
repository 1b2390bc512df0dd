#include "neighbours/commands/part_at_work.h"

#include "PartFacets/interfaces/QORIContainerOfDocument.h"
#include "PartFacets/interfaces/QORIPrtContainer.h"
#include "PartFacets/interfaces/QORIPrtPart.h"
#include "commands/frame/QORFrmEditor.h"
#include "commands/history/update_soon.h"
#include "features/QORIContainer.h"
#include "features/documents/QORDocument.h"
#include "knowledge/outside/QORISketch.h"
#include "neighbours/commands/shapes.h"
#include "system/settings.h"

// Where nothing shows what failed, errors go to the caller.
void neighbours::UpdateIfAutomatic(const QORISpecObject_var& part) {
  if (!QORMMUpdateSettings::GetUpdateSettings()->GetAutomaticUpdate()) return;
  if (!qor::UpdateAtOnce()) part->Update(nullptr);
}

QORISpecObject_var neighbours::GetPartAtWork() {
  QORFrmEditor* editor = QORFrmEditor::GetCurrentEditor();
  if (!editor) return nullptr;
  QORPathElement path(editor->GetActivePath());
  if (QORISpecObject_var part = qor::Take(path.SearchObject(QORIPrtPart::ClassName()))) return part;
  QORIContainerOfDocument_var document = QORBaseUnknown_var(editor->GetDocument());
  QORIContainer* found = nullptr;
  if (!document || document->GetSpecContainer(found) != S_OK) return nullptr;
  return qor::PartIn(qor::Take(found));
}

void neighbours::NeedClosedSketch() {
  QORFrmEditor* editor = QORFrmEditor::GetCurrentEditor();
  QORPathElement path(editor ? editor->GetUIActiveObject() : QORPathElement());
  if (QORISketch_var(qor::Take(path.SearchObject(QORISketch::ClassName()))))
    RefuseInput("A sketch is open. Leave it first, by a double click on the part.");
}
