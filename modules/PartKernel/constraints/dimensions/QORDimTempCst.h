#pragma once
// A constraint that is still being made: what its preview shows.
#include "PartKernel/interfaces/constraint_codes.h"
#include "system/component.h"
#include "system/text.h"

class QORDimTempCst {
 public:
  QORDimTempCst();
  QORDimTempCst(int type, const QORBaseUnknown_var& element, unsigned char constrained, unsigned char satisfied);
  QORDimTempCst(const QORDimTempCst& other);  // not locked, whatever the other is
  QORDimTempCst& operator=(const QORDimTempCst&) = default;

  void SetSector(int newSector) { sector = newSector & 3; }

  int GetSector() const { return sector; }

  void SetPreview(int on) { preview = on & 1; }

  int GetPreview() const { return preview; }

  void SetLocked(unsigned char on) { locked = on; }

  int type = 0;
  QORUnicodeString mode;
  int status = CstStatus_False;
  QORBaseUnknown_var element, secondElement;
  unsigned char isDimension = 0, locked = 0;

 private:
  int sector = 0, preview = 0;
};
