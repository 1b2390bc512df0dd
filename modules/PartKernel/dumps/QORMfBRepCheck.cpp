#include "PartKernel/dumps/QORMfBRepCheck.h"

#include "PartKernel/dumps/DebugSwitch.h"
#include "PartKernel/traces/QORMfTrace.h"

static DebugSwitch& Checks() {
  static DebugSwitch checks(
      "QORMfCheck", 0xE,
      {{"1", MFCheck_GN}, {"2", MFCheck_Feature}, {"3", MFCheck_JournalTopo}, {"4", MFCheck_GN | MFCheck_Feature}}, 0xF,
      {MFCheck_GN, MFCheck_Feature, MFCheck_JournalTopo});
  return checks;
}

int QORMfBRepCheck::Check(unsigned long mask) { return Checks().Test(mask); }

void QORMfBRepCheck::RazCheck() { Checks().Clear(); }

void QORMfBRepCheck::RazCheck(unsigned long mask) { Checks().Set(mask, false); }

void QORMfBRepCheck::ForceCheck(unsigned long mask) { Checks().Set(mask, true); }

unsigned long QORMfBRepCheck::GetCheck() { return Checks().Get(); }

void QORMfBRepCheck::DebugCheck() {
  QORMfTrace::trace << "*** Check ***";
  for (int i = Checks().CountOf(0xF); i > 0; --i) QORMfTrace::trace << "+##Actif";
  QORMfTrace::trace << endl;
}
