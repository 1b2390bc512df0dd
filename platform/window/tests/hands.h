#pragma once
// The hands of a user: mouse and keys on real widgets. While a desk is there, the words "press", "set", "check" and
// "line" of scenarios go through them.
#include <memory>

#include "window/Desk.h"

// Made with the first of these words of a test, or here; gone after the test.
qor::Desk& TheDesk();
// The widget on the screen; an error when the user does not see it or cannot use it.
QWidget& OnScreen(QORDialog& widget);

// While it lives, these words act on panels in memory.
struct RestingHands {
  RestingHands();
  ~RestingHands();
};

void Settle();  // idle work, then the display
