// A double click on a body enters it: work goes on behind its last feature. A command leaves it again.
#include "PartDesk/services/QORMMUIServices.h"
#include "PartDesk/services/QORMmuFeatureAction.h"
#include "PartDesk/workshop/QORMmuWorkshopServices.h"
#include "PartKernel/interfaces/QORIMechanicalTool.h"
#include "PartPrefs/settings/QORMmuLevelManager.h"
#include "commands/frame/QORFrmEditor.h"
#include "commands/workshops/QORExtIEdit.h"
#include "commands/workshops/factory.h"
#include "tree/QORINavigateObject.h"

class QORMechToolEditCom : public QORCommand {
 public:
  explicit QORMechToolEditCom(QORBaseUnknown* body)
      : QORCommand(nullptr, "QORMechToolEditCom", QORCommandExclusive), body(body) {}

  int Activate(QORCommand*, QORNotification*) override {
    if (QORMMUIServices::Editor()) Enter();
    body = nullptr;
    RequestDelayedDestruction();
    return 0;
  }

 private:
  void Enter() const;
  QORISpecObject_var body;
};

// What the tree shows last in a body; a set is entered itself.
static QORISpecObject_var LastChildOf(const QORISpecObject_var& body) {
  QORINavigateObject_var tree = QORIMechanicalTool_var(body) ? body : nullptr;
  std::unique_ptr<QORListValQORBaseUnknown_var> children(tree ? tree->GetChildren() : nullptr);
  return children && children->Size() ? QORISpecObject_var((*children)[children->Size()]) : nullptr;
}

void QORMechToolEditCom::Enter() const {
  QORISpecObject_var former = QORMMUIServices(body).CurrentFeature(), last = LastChildOf(body);
  QORMmuFeatureAction(last ? last : body)
      .DefineInWorkObject(QORMmuFeatureAction::Perform | QORMmuFeatureAction::Record);
  if (last)
    QORMmuWorkshopServices::SetWorkbenchFromFeature(last);
  else
    QORMmuWorkshopServices::SetWorkbenchFromObject(body);
  QORMmuWorkshopServices(QORMMUIServices::Editor()).StoreFeatureToRestore(former);
}

extern "C" int QORMechToolEditCond() { return QORMmuLevelManager::OPENFEATURE_JWR3(); }

static int MayBeEntered(QORBaseUnknown*, const GUID*) { return QORMechToolEditCond(); }

class QORMechToolEdit : public QORExtIEdit {
  QOR_CLASS(QORMechToolEdit, QORExtIEdit)

  QORCommand* Activate(QORPathElement*) override { return new QORMechToolEditCom(GetImpl()); }
};
QOR_REGISTER(QORMechToolEdit, CodeExtension, "RidadudovaZavuzazUI", "MechanicalTool", "HSXTool")
QOR_ANSWERS_IF(QORMechToolEdit, QORIEdit, MayBeEntered)

class QORMmuExitWorkbenchCom : public QORCommand {
 public:
  QORMmuExitWorkbenchCom() : QORCommand(nullptr, "QORMmuExitWorkbenchCom", QORCommandExclusive) {}

  int Activate(QORCommand*, QORNotification*) override {
    QORMmuWorkshopServices services(QORMMUIServices::Editor());
    services.RestoreFeature();
    services.ReturnToPreviousWorkbench();
    RequestDelayedDestruction();
    return 0;
  }
};
QOR_COMMAND(QORMmuExitWorkbenchCom)
