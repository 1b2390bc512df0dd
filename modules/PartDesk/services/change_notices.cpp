#include "PartDesk/services/change_notices.h"

QOR_REGISTER(QORMuiModify, Implementation, "RidadudovaZavuzazUI")
QOR_REGISTER(QORMuiModifyAttribute, Implementation, "RidadudovaZavuzazUI")
QOR_REGISTER(QORMuiModifyGeom, Implementation, "RidadudovaZavuzazUI")
QOR_REGISTER(QORMuiModifySolid, Implementation, "RidadudovaZavuzazUI")
QOR_REGISTER(QORMuiForceGeom, Implementation, "RidadudovaZavuzazUI")
QOR_REGISTER(QORMuiCurrentChange, Implementation, "RidadudovaZavuzazUI")
QOR_REGISTER(QORMuiModifyNow, Implementation, "RidadudovaZavuzazUI")
QOR_REGISTER(QORMuiAppend, Implementation, "RidadudovaZavuzazUI")
QOR_REGISTER(QORMuiRemove, Implementation, "RidadudovaZavuzazUI")
QOR_REGISTER(QORMuiAppendConstraint, Implementation, "RidadudovaZavuzazUI")
QOR_REGISTER(QORMuiRemoveConstraint, Implementation, "RidadudovaZavuzazUI")
QOR_REGISTER(QORCreateConstraint, Implementation, "RidadudovaZavuzazUI")
QOR_REGISTER(QORAppendConstraint, Implementation, "RidadudovaZavuzazUI")
QOR_REGISTER(QORMuiNotifierCommandAvailabilityEvt, Implementation, "RidadudovaZavuzazUI")

bool QORMuiModify::operator==(const QORMuiModify& other) const {
  return GetMetaObject() == other.GetMetaObject() && GetObject() == other.GetObject() &&
         GetInterfaceIID() == other.GetInterfaceIID();
}

bool QORMuiCurrentChange::operator==(const QORMuiModify& other) const {
  auto* change = dynamic_cast<const QORMuiCurrentChange*>(&other);
  return QORMuiModify::operator==(other) && change && change->flag == flag;
}
