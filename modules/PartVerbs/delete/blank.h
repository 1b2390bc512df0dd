#pragma once
// Room between widgets.
#include "panels/QORDlgLabel.h"

inline void AddBlank(QORDialog* father, const char* blanks, const QORDlgCell& cell) {
  auto* label = new QORDlgLabel(father, blanks);
  label->SetTitle(blanks);
  label->SetCell(cell);
}
