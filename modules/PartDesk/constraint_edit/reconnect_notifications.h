#pragma once
// What the frame with the elements of a constraint asks of the command of its panel. Each tells the attribute that it
// is about.
#include "system/events.h"
#include "system/text.h"

class QOR2D3DCstNotification : public QORNotification {
  QOR_CLASS(QOR2D3DCstNotification, QORNotification)
  static constexpr bool CreatedByName = false;

  explicit QOR2D3DCstNotification(const QORUnicodeString& attribute) : attribute(attribute) {}

  const QORUnicodeString& GetAttribute() const { return attribute; }

  void SetValue(const QORUnicodeString& given) { value = given; }

  const QORUnicodeString& GetValue() const { return value; }

 private:
  QORUnicodeString attribute, value;
};

// The user is going to pick another element.
class QOR2D3DCstReconnectNotification : public QOR2D3DCstNotification {
  QOR_CLASS(QOR2D3DCstReconnectNotification, QOR2D3DCstNotification)

  QOR2D3DCstReconnectNotification() : QOR2D3DCstNotification("QORCstAttr_Reconnect") {}
};

// He is not, after all.
class QOR2D3DCstExitReconnectNotification : public QOR2D3DCstNotification {
  QOR_CLASS(QOR2D3DCstExitReconnectNotification, QOR2D3DCstNotification)

  QOR2D3DCstExitReconnectNotification() : QOR2D3DCstNotification("QORCstAttr_ExitReconnect") {}
};
