#pragma once
// The hands of a user: mouse and keys on real widgets. In a program that links this library all words of scenarios that
// have a gesture go through them.
#include <QPointF>
#include <memory>
#include <string>

#include "commands/scenarios/spots.h"
#include "window/Desk.h"

// Made with the first of these words of a test, or here; gone after the test.
qor::Desk& TheDesk();
// The widget on the screen; an error when the user does not see it or cannot use it.
QWidget& OnScreen(QORDialog& widget);

// Shows a box as windows do and presses what the script answers.
int AnswerBox(QORCommand* box, const QORUnicodeString& text, const QORUnicodeString& title, qor::BoxChoice* choice);

// While it lives, these words act on panels in memory.
struct RestingHands {
  RestingHands();
  ~RestingHands();
};

// The mouse at a point of a widget, as events that reach its window the way those of a real mouse do.
void Gesticulate(QWidget& widget, const QPointF& place, qor::Gesture gesture, Qt::KeyboardModifiers keys = {});

void TypeInto(QWidget& field, const std::string& text);  // in any language

void Settle();  // idle work, then the display
