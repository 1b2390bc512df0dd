#pragma once
// The reference planes of the part that something was copied from. In another part, those of the same rank take their
// place: whatever is pasted refers to them. The copy keeps them as long as it lies in the clipboard.
#include "features/QORISpecObject.h"
#include "features/clipboard/QORBaseUnknown_Associations.h"

class CopiedPlanes {
 public:
  void Remember(const QORISpecObject_var& copied);
  void LeadOver(QORBaseUnknown_Associations& associations, const QORBaseUnknown_var& destination) const;

 private:
  QORListValQORISpecObject_var planes;
};

QORListValQORISpecObject_var ReferencePlanesAround(const QORBaseUnknown_var& container);  // none in the clipboard
