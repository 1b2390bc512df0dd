// Makes the selected axis system the one that people work in, or goes back to that of the part. One step for undo.
#include "FrameSet/interfaces/QORIMf3DAxisSystemManager.h"
#include "FrameSetDesk/trace.h"
#include "NumKit/QORMathAxis.h"
#include "PartDesk/services/QORMMUICSOAnalyse.h"
#include "PartDesk/services/QORMMUIServices.h"
#include "PartDesk/services/updating.h"
#include "commands/dialogs/QORUndoCommand.h"
#include "commands/frame/QORFrmEditor.h"
#include "commands/workshops/factory.h"

class QORCom3DAxisSystemSetCurrent : public QORCommand {
 public:
  explicit QORCom3DAxisSystemSetCurrent(QORString* argument)
      : QORCommand(nullptr, "QORCom3DAxisSystemSetCurrent", QORCommandExclusive),
        makesCurrent(qor::IsText(argument, "Current")) {}

  int Activate(QORCommand*, QORNotification*) override;

 private:
  void SetCurrent(QORFrmEditor& editor);
  const bool makesCurrent;
};
QOR_COMMAND(QORCom3DAxisSystemSetCurrent, QORString*)

void QORCom3DAxisSystemSetCurrent::SetCurrent(QORFrmEditor& editor) {
  frames::TracedOperation traced;
  QORIPrtPart_var part = qor::Take(editor.GetUIActiveObject().Search(QORIPrtPart::ClassId()));
  QORIMf3DAxisSystemManager_var manager = part ? QORMMUIServices(part).Container() : nullptr;
  QORIMf3DAxisSystem_var system = QORMMUICSOAnalyse::CSOSearch(QORIMf3DAxisSystem::ClassId());
  if (!system) frames::Trace("no input axis system in CSO");
  if (!manager || (makesCurrent && !system)) return;
  QORMathAxis axis;
  if (makesCurrent) system->GetMathAxis(axis);
  manager->SetCurrentAxisSystem(makesCurrent ? system : QORIMf3DAxisSystem_var());
  editor.SetCurrentLocalAxisSystem(axis);
}

int QORCom3DAxisSystemSetCurrent::Activate(QORCommand*, QORNotification*) {
  frames::TracedOperation traced;
  RequestDelayedDestruction();
  QORFrmEditor* editor = QORMMUIServices::Editor();
  if (!editor) return 0;
  int transaction = editor->GetNoEngine()->NewTransaction(0);
  SetCurrent(*editor);
  if (!editor->GetNoEngine()->IsEmptyTransaction(transaction)) (new QORUndoCommand(this))->AddTransaction(transaction);
  UpdateAfterChange(nullptr);
  return 0;
}
