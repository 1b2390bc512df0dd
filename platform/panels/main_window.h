#pragma once
// The main window, and boxes in front of it.
#include "panels/QORDlgNotify.h"

namespace qor {
QORDialog* MainWindow();  // null in a program without a frame

// Stops everything until the user answers (QORDlgNotify::Answer). The father is the command that asks.
int ShowBox(const QORString& name, unsigned long style, const QORUnicodeString& text, const QORUnicodeString& title,
            QORCommand* father = nullptr);
}  // namespace qor
