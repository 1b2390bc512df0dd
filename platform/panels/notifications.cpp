#include "panels/notifications.h"

QOR_REGISTER(QORDlgOKNotification, Implementation, "DlgPanels")
QOR_REGISTER(QORDlgApplyNotification, Implementation, "DlgPanels")
QOR_REGISTER(QORDlgCancelNotification, Implementation, "DlgPanels")
QOR_REGISTER(QORDlgYesNotification, Implementation, "DlgPanels")
QOR_REGISTER(QORDlgNoNotification, Implementation, "DlgPanels")
QOR_REGISTER(QORDlgCloseNotification, Implementation, "DlgPanels")
QOR_REGISTER(QORDlgActivateNotification, Implementation, "DlgPanels")
QOR_REGISTER(QORDlgModifyNotification, Implementation, "DlgPanels")
QOR_REGISTER(QORDlgTypeNotification, Implementation, "DlgPanels")
QOR_REGISTER(QORDlgSelectNotification, Implementation, "DlgPanels")
QOR_REGISTER(QORDlgDropNotification, Implementation, "DlgPanels")
QOR_REGISTER(QORDlgVisibilityNotification, Implementation, "DlgPanels")
