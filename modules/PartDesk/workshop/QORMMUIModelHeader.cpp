#include "PartDesk/workshop/QORMMUIModelHeader.h"

#include "PartDesk/interfaces/QORIMMUICmdHeaderManager.h"
#include "commands/frame/QORFrmEditor.h"
#include "system/environment.h"

QOR_REGISTER(QORMMUIModelHeader, Implementation, "RidadudovaZavuzazUI")
QOR_REGISTER(QORMMUIModifyModel, Implementation, "RidadudovaZavuzazUI")

static const int allAvailable = QORGetEnvValue("MMUIIcon");

QORMMUIModelHeader::QORMMUIModelHeader(const QORString& identifier, const QORString& deliverable,
                                       const QORString& commandClass, void* argument, int mode)
    : QORCommandHeader(identifier, deliverable, commandClass, argument, 1), mode(mode) {
  QORIMMUICmdHeaderManager_var current = QORBaseUnknown_var(QORFrmEditor::GetCurrentEditor());
  if (current) current->Register(this);
}

QORMMUIModelHeader::~QORMMUIModelHeader() {
  if (manager) manager->Unregister(this);
}

static bool Allows(int mode, const QORMMUIModifyModel::State& now) {
  bool free = !now.foldplateCaution;
  switch (mode) {
    case QORMMUIModelHeader::NeedsBody:
      return free && now.currentIsBody;
    case QORMMUIModelHeader::NeedsSketch:
      return free && now.sketchCount > 0;
    case QORMMUIModelHeader::NeedsSolid:
      return free && now.currentBodyHasResult;
    case QORMMUIModelHeader::NeedsSketchAndPlace:
      return free && now.sketchCount > 0 && (now.currentBodyHasResult || !now.mainBodyCurrent);
    case QORMMUIModelHeader::NeedsSolidInMainBody:
      return free && (now.mainBodyCurrent ? now.currentBodyHasResult : now.currentIsBody);
    case QORMMUIModelHeader::NeedsAnySolid:
      return free && now.anyBodyHasResult && now.currentIsBody;
    case QORMMUIModelHeader::NeedsSketchAndSolid:
      return free && now.currentBodyHasResult && now.sketchCount > 0;
    case QORMMUIModelHeader::NeedsFoldplate:
      return now.foldplatePart && now.mainBodyCurrent;
    case QORMMUIModelHeader::NeedsMainBody:
      return now.mainBodyCurrent;
    default:
      return true;
  }
}

void QORMMUIModelHeader::Update(const QORMMUIModifyModel& model) {
  if (allAvailable || Allows(mode, model.GetState()))
    BecomeAvailable();
  else
    BecomeUnavailable();
}
