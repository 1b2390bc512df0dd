#include "features/notices/notices.h"

QOR_REGISTER(QORModelNotification, Implementation, "SysKernel")
QOR_REGISTER(QORModelEntityNotification, Implementation, "SysKernel")
QOR_REGISTER(QORCreate, Implementation, "SysKernel")
QOR_REGISTER(QORDelete, Implementation, "SysKernel")
QOR_REGISTER(QORBeginTransaction, Implementation, "SysKernel")
QOR_REGISTER(QOREndTransaction, Implementation, "SysKernel")
QOR_REGISTER(QORModify, Implementation, "SysKernel")
QOR_REGISTER(QORModifyUpdate, Implementation, "SysKernel")
QOR_REGISTER(QORModifyAttribut, Implementation, "SysKernel")
QOR_REGISTER(QORModifyShowAttribut, Implementation, "SysKernel")
QOR_REGISTER(QORAddManipulator, Implementation, "SysKernel")
QOR_REGISTER(QORRemoveManipulator, Implementation, "SysKernel")
