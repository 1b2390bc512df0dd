#pragma once
// Combos of the panel in which people edit a constraint. The texts of their lines stand in the resources of the frame
// around them, under "<combo>.<key>.Item".
#include <initializer_list>

#include "panels/QORDlgCombo.h"

namespace qor {
struct ChoiceLine {
  const char *key, *text, *icon;  // the text when the resources have none
};

inline QORDlgCombo* NewChoice(QORDialog& frame, const char* name, std::initializer_list<ChoiceLine> lines,
                              unsigned long style = 0x1200000) {
  auto* combo = new QORDlgCombo(&frame, name, style);
  for (const ChoiceLine& line : lines) {
    QORString key = QORString(name) + "." + line.key + ".Item";
    combo->SetLine(frame.GetResourceValueFromKey(key, line.text));
    combo->SetLineIcon(combo->GetLineCount() - 1, line.icon);
  }
  return combo;
}
}  // namespace qor
