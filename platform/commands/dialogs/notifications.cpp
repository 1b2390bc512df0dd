#include "commands/dialogs/notifications.h"

#include <algorithm>

#define REGISTER(N) QOR_REGISTER(N, Implementation, "CommandKit")
REGISTER(QORInteractiveNotification)
REGISTER(QORPreactivate)
REGISTER(QOREndPreactivate)
REGISTER(QORMove)
REGISTER(QORActivate)
REGISTER(QOREndActivate)
REGISTER(QOREdition)
REGISTER(QOREndEdition)
REGISTER(QORContext)
REGISTER(QOREndContext)
REGISTER(QORMultiSel)
REGISTER(QORExitSelectNotif)
REGISTER(QORWindowNotification)
REGISTER(QORStateCancelNotification)
REGISTER(QORStateAgentEndNotification)

void QORInteractiveNotification::SetPoint(const double (&where)[3], const double (&direction)[3]) {
  std::copy_n(where, 3, point);
  std::copy_n(direction, 3, sight);
  placed = true;
}
