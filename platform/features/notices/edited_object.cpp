#include "features/notices/edited_object.h"

static QORBaseUnknown_var (*giveEdited)() = nullptr;

void qor::EnterEditedObject(QORBaseUnknown_var (*give)()) { giveEdited = give; }

QORBaseUnknown_var qor::GetEditedObject() { return giveEdited ? giveEdited() : nullptr; }

static QORListValQORBaseUnknown_var (*giveSelection)() = nullptr;

void qor::EnterSelection(QORListValQORBaseUnknown_var (*give)()) { giveSelection = give; }

QORListValQORBaseUnknown_var qor::GetSelection() {
  return giveSelection ? giveSelection() : QORListValQORBaseUnknown_var();
}
