#pragma once
// What panels for the text of a marker show: a label and a line to type in.
#include "panels/QORDlgDialog.h"
#include "panels/QORDlgEditor.h"

namespace markers {
QORDlgEditor* AddTextLine(QORDlgDialog* panel, const QORString& texts);  // the catalog of its titles
}
