#include "commands/frame/QORApplicationFrame.h"
#include "commands/selection/mouse.h"
#include "panels/QORDlgPushItem.h"

int QORDlgContextualMenu::TakePress() {
  while (!GetWidgets().empty()) delete GetWidgets().back();
  SetOpen(1);
  Tell<QORDlgVisibilityNotification>();
  return 1;
}

QORDlgPushItem::QORDlgPushItem(QORDialog* menu, const QORString& name, unsigned long style)
    : QORDialog(menu, name, style) {
  if (style & Insensitive) SetSensitivity(Insensitive);
}

int QORDlgPushItem::TakePress() {
  qor::Weak<QORDlgContextualMenu> menu = dynamic_cast<QORDlgContextualMenu*>(GetParent());
  if (menu && !menu->IsOpen()) return 0;
  Tell<QORDlgActivateNotification>();
  if (menu) menu->SetOpen(0);
  return 1;
}
