#pragma once
// What users do with widgets, one class for each kind of event. Who subscribes names the class, or asks the widget for
// its notification.
#include "commands/dialogs/notifications.h"

#define QOR_WIDGET_EVENT(N, BASE)                                     \
  class N : public BASE {                                             \
    QOR_CLASS(N, BASE)                                                \
    explicit N(int automaticDelete = -1) : BASE(automaticDelete) {}   \
    static N* Example() { /* stands for the class; may also be sent*/ \
      static auto* one = new N(0);                                    \
      return one;                                                     \
    }                                                                 \
  };
// These come from a window, and concern only who named the very window.
QOR_WIDGET_EVENT(QORDlgOKNotification, QORWindowNotification)
QOR_WIDGET_EVENT(QORDlgApplyNotification, QORWindowNotification)
QOR_WIDGET_EVENT(QORDlgCancelNotification, QORWindowNotification)
QOR_WIDGET_EVENT(QORDlgYesNotification, QORWindowNotification)
QOR_WIDGET_EVENT(QORDlgNoNotification, QORWindowNotification)
QOR_WIDGET_EVENT(QORDlgCloseNotification, QORWindowNotification)
// Of all other widgets.
QOR_WIDGET_EVENT(QORDlgActivateNotification, QORNotification)  // button or item pressed, Enter, double click on a line
QOR_WIDGET_EVENT(QORDlgModifyNotification, QORNotification)    // another text, number or state
QOR_WIDGET_EVENT(QORDlgTypeNotification, QORNotification)      // an entry begins, or ends, be it the same
QOR_WIDGET_EVENT(QORDlgSelectNotification, QORNotification)    // lines or a tab page chosen
QOR_WIDGET_EVENT(QORDlgDropNotification, QORNotification)      // the lines of a combo are being shown
QOR_WIDGET_EVENT(QORDlgVisibilityNotification, QORNotification)  // a menu opens: now is the time to fill it
#undef QOR_WIDGET_EVENT
