#pragma once
// Consistency checks of names and bodies, each behind a bit that "QORMfCheck" (1 to 5) or the program switches on.

inline constexpr unsigned long MFCheck_Actif = 0x1, MFCheck_GN = 0x2, MFCheck_Feature = 0x4, MFCheck_JournalTopo = 0x8;

class QORMfBRepCheck {
 public:
  static int Check(unsigned long mask);  // 1 when one of the bits is on
  static void RazCheck();                // all off
  static void RazCheck(unsigned long mask);
  static void ForceCheck(unsigned long mask);
  static unsigned long GetCheck();
  static void DebugCheck();  // lists the bits in the trace
};
