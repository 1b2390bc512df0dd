#include "PartDesk/document/QORMMUIEditMode.h"

static QORMMUIEditMode* current = nullptr;

QORMMUIEditMode* QORMMUIEditMode::Get() {
  if (!current) current = new QORMMUIEditMode;
  return current;
}

void QORMMUIEditMode::SetCurrent(int mode) {
  if (current) current->SetMode(mode);
}
