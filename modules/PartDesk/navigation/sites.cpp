// The places of a part in which its sketches are edited.
#include "PartDesk/navigation/QORMechPartSite.h"
#include "PartDesk/services/QORMMUIServices.h"
#include "commands/workshops/QORIUIActivate.h"

QOR_REGISTER(QORMechPartSite, DataExtension, "RidadudovaZavuzazUI", "MechanicalPart")
QOR_ANSWERS(QORMechPartSite, QORInPlaceSite)

int QORMechPartSite::OnUIDeactivate() {
  if (QORMMUIServices::Editor())
    editedSketch = qor::Take(QORMMUIServices::UIActivePath().SearchObject(QORIUIActivate::ClassName()));
  return QORExtInPlaceSite::OnUIDeactivate();
}

class QORMechPart3DSite : public QORExtInPlace3DSite {
  QOR_CLASS(QORMechPart3DSite, QORExtInPlace3DSite)
};
QOR_REGISTER(QORMechPart3DSite, DataExtension, "RidadudovaZavuzazUI", "MechanicalPart")
QOR_ANSWERS(QORMechPart3DSite, QORInPlace3DSite)
