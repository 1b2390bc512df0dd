#pragma once
// Traces and dumps for developers, each behind a bit that "QORMfDebug" (1 to 5, 101 to 117) or the program switches on:
//   if (QORMfBRepDump::Debug(MFDebug_Build)) …
#include "system/component.h"
#include "system/lists.h"
#include "system/text.h"

QOR_DECLARE(QORISpecObject)

inline constexpr unsigned long MFDebug_Actif = 0x1, MFDebug_GNLight = 0x2, MFDebug_GNNode = 0x4,
                               MFDebug_GNLocation = 0x8, MFDebug_FeatCont = 0x10, MFDebug_Error = 0x20,
                               MFDebug_Report = 0x40, MFDebug_JournalTopo = 0x80, MFDebug_Scope = 0x100,
                               MFDebug_Build = 0x200, MFDebug_Update = 0x400, MFDebug_Delete = 0x800,
                               MFDebug_Select = 0x1000, MFDebug_InitSelect = 0x2000, MFDebug_InitSelect2 = 0x4000,
                               MFDebug_Connector = 0x8000, MFDebug_BRep = 0x10000, MFDebug_ResolutionGN = 0x20000,
                               MFDebug_ResolutionGNKO = 0x40000, MFDebug_Delegation = 0x80000;

class QORMfBRepDump {
 public:
  static int Debug(unsigned long mask);        // 1 when one of the bits is on
  static void RazDebug();                      // all off
  static void RazDebug(unsigned long mask);    // one bit off
  static void ForceDebug(unsigned long mask);  // one bit on
  static unsigned long GetDebug();
  static void DumpDebug();  // lists the bits in the trace
  static void TraceActivate();
  static void TraceUnactivate();
  static int TraceIsActive();

  // The names from the top father down to the feature, separated by "/"; on an error, what was built so far.
  static QORUnicodeString GetFeatureFullName(const QORISpecObject_var& feature);
  static QORUnicodeString GetDiezeleString(const QORISpecObject_var& feature);  // its number, five characters wide

  // Names the feature in the line being written; with a flag, its path too.
  static void DumpFTR(const QORISpecObject_var& feature, int flag);
  // A line for the list and one for each feature.
  static void DumpFTRS(const char* caption, const QORListValQORISpecObject_var& features);

 private:
  static void DumpFTR0(const QORISpecObject_var& feature);
  static void DumpCompletePathFTR(const QORISpecObject_var& feature);
};
