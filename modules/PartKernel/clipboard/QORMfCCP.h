#pragma once
// Copy and paste of mechanical features. Each kind of features overrides what it must do differently:
//   BoundaryExtract  before a copy: changes or refuses what is copied
//   Create           makes the copy, first in the clipboard, then from there in a part
//   Update           of the new object, once all of them exist: leads its links over and finds its place
//   BoundaryRemove   before a deletion: adds what must go along, or refuses
// Whatever a paste puts into a part is told to the container, which takes it away again when the paste fails and puts
// it in order when it succeeds.
#include "PartKernel/interfaces/QORIPrtContCCPManagement.h"
#include "features/QORISpecObject.h"
#include "features/clipboard/cut_and_paste.h"

class QORMfCCP : public ObjectCCP_SPEC {
  QOR_CLASS(QORMfCCP, ObjectCCP_SPEC)
  int Update(QORBaseUnknown_Associations& associations, QORFormat* format,
             QORListValQORBaseUnknown_var* targets) override;
};

// Of the container that a feature is being pasted into; empty for copies in the clipboard.
QORIPrtContCCPManagement_var PasteManagementOf(const QORISpecObject_var& feature);
