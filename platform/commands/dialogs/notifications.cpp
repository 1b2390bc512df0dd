#include "commands/dialogs/notifications.h"

#include <algorithm>

#define REGISTER_NOTIFICATION(N) QOR_REGISTER(N, Implementation, "CommandKit")
REGISTER_NOTIFICATION(QORInteractiveNotification)
REGISTER_NOTIFICATION(QORPreactivate)
REGISTER_NOTIFICATION(QOREndPreactivate)
REGISTER_NOTIFICATION(QORMove)
REGISTER_NOTIFICATION(QORActivate)
REGISTER_NOTIFICATION(QOREndActivate)
REGISTER_NOTIFICATION(QOREdition)
REGISTER_NOTIFICATION(QOREndEdition)
REGISTER_NOTIFICATION(QORContext)
REGISTER_NOTIFICATION(QOREndContext)
REGISTER_NOTIFICATION(QORMultiSel)
REGISTER_NOTIFICATION(QORExitSelectNotif)
REGISTER_NOTIFICATION(QORWindowNotification)
REGISTER_NOTIFICATION(QORStateCancelNotification)
REGISTER_NOTIFICATION(QORStateAgentEndNotification)

void QORInteractiveNotification::SetPoint(const double (&where)[3], const double (&direction)[3]) {
  std::copy_n(where, 3, point);
  std::copy_n(direction, 3, sight);
  placed = true;
}
