#include "PartVerbs/replace/automatic_update.h"

#include "commands/frame/QORFrmEditor.h"
#include "commands/workshops/QORIUIActivate.h"
#include "features/QORIModelEvents.h"
#include "features/QORISpecObject.h"
#include "features/notices/notices.h"
#include "system/settings.h"

void UpdateWhatIsWorkedIn() {
  QORFrmEditor* editor = QORFrmEditor::GetCurrentEditor();
  if (!editor || !QORMMUpdateSettings::GetUpdateSettings()->GetAutomaticUpdate()) return;
  QORBaseUnknown_var active = qor::Take(editor->GetUIActiveObject().Search(QORIUIActivate::ClassId()));
  QORIModelEvents_var events = active;
  if (!events) return;
  QORModify modified(active->GetImpl(), QORModify::ClassId(), 1);
  events->Dispatch(modified);
}
