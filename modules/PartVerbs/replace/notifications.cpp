#include "PartVerbs/replace/notifications.h"

QOR_REGISTER(QORMcoSelectNotification, Implementation, "MechanicalCommands", "0")
QOR_REGISTER(QORMcoReplaceNotification, Implementation, "MechanicalCommands", "0")
QOR_REGISTER(QORMcoDeleteNotification, Implementation, "MechanicalCommands", "0")

QORMcoSelectNotification::QORMcoSelectNotification(const int* given, int count) : QORNotification(-1), count(count) {
  if (count > 0) rows.assign(given, given + count);
}
