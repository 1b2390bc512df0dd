#include "features/notices/edited_object.h"

static QORBaseUnknown_var (*giveEdited)() = nullptr;

void qor::EnterEditedObject(QORBaseUnknown_var (*give)()) { giveEdited = give; }

QORBaseUnknown_var qor::GetEditedObject() { return giveEdited ? giveEdited() : nullptr; }
