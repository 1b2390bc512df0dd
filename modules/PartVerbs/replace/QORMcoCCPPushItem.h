#pragma once
// An element that the menu of a row offers, or the way back.
#include "PartVerbs/replace/notifications.h"
#include "panels/QORDlgPushItem.h"

class QORMcoCCPPushItem : public QORDlgPushItem {
 public:
  QORMcoCCPPushItem(QORDialog* menu, const QORUnicodeString& title, int value)
      : QORDlgPushItem(menu, "CCPPushItem"), value(value) {
    SetTitle(title);
    AddAnalyseNotificationCB(this, GetActivateNotification(), &QORMcoCCPPushItem::Choose);
  }

  ~QORMcoCCPPushItem() override { RemoveAnalyseNotificationCB(this); }

 private:
  void Choose(QORCommand*, QORNotification*, void*) {
    SendNotification(GetFather(), new QORMcoReplaceNotification(value));
  }

  int value;
};
