#pragma once
// Traces and dumps for developers, each behind a bit that "QORMfDebug" (1 to 5, 101 to 117) or the program switches on:
//   if (QORMfBRepDump::Debug(MFDebug_Build)) …
#include "system/component.h"
#include "system/lists.h"
#include "system/text.h"

QOR_DECLARE(QORISpecAttribute)
QOR_DECLARE(QORISpecObject)
class QORISpecAttrKey;
class QORBrpObject;
class QORBrpRoot;
class QORBrpScope;
class QORError;
class QORNamingReference;
using QORListPtrQORBaseUnknown = QORListPtr<QORBaseUnknown*>;
using QORListPtrQORBrpObject = QORListPtr<QORBrpObject*>;
using QORListPtrQORBrpScope = QORListPtr<QORBrpScope*>;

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

  static void DumpAff(double value, QORString& text);  // eight characters wide, three decimals
  static void DumpInt(int value, QORString& text);     // five characters wide

  static void DumpInt(int value, QORUnicodeString& text) { DumpInt(value, "%5i", text); }

  static void DumpInt(int value, const char* format, QORUnicodeString& text);

  // --- Which object is meant, in the line being written ---
  // A dump that fails says so in the trace and leaves the program alone.
  static void DumpFTR(const QORISpecObject_var& feature, int withPath);
  static void DumpOBJ(const QORBaseUnknown_var& object, int withPath);  // of any kind
  static void DumpGEO(const QORBaseUnknown_var& geometry);
  static void DumpGN(QORBrpRoot* node);  // or scope

  // --- The same in a line of its own, behind a caption ---
  static void DumpOBJ(const char* caption, const QORBaseUnknown_var& object);
  static void DumpFTR(const char* caption, const QORBaseUnknown_var& feature);
  static void DumpGEO(const char* caption, const QORBaseUnknown_var& geometry);
  static void DumpGN(const char* caption, QORBrpRoot* node);
  static void DumpJN(const char* caption, QORNamingReference* reference);
  // An object and the geometry as which it answers.
  static void DumpDeleg(const char* caption, const QORBaseUnknown_var& object, const QORBaseUnknown_var& geometry);
  static void DumpScope(const char* caption, const QORBaseUnknown_var& feature, QORBrpScope* scope);
  static void DumpERR(const char* caption, QORError* error);  // the message, and where it comes from

  // --- Everything about one feature: state, masters, scopes, results, inputs and outputs ---
  static void DumpFeature(QORISpecObject_var feature, int = 0);
  static void DumpAttr(const QORISpecAttribute_var& attribute);  // and what it leads to
  static void DumpAttr(QORISpecAttrKey* key, const QORISpecObject_var& owner);

  // --- A line for the list and one for each element ---
  static void DumpOBJS(const char* caption, const QORListValQORBaseUnknown_var& objects);
  static void DumpOBJPS(const char* caption, const QORListPtrQORBaseUnknown& objects);
  static void DumpFTRS(const char* caption, const QORListValQORISpecObject_var& features);
  static void DumpINTS(const char* caption, const QORRawCollint& numbers);
  static void DumpNODES(const char* caption, const QORListPtrQORBrpObject& nodes);
  static void DumpSCOPES(const char* caption, const QORListPtrQORBrpScope& scopes);

 private:
  static void DumpFTR0(const QORISpecObject_var& feature);
  static void DumpCompletePathFTR(const QORISpecObject_var& feature);
};
