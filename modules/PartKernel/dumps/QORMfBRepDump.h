#pragma once
// Traces and dumps for developers, each behind a bit that "QORMfDebug" (1 to 5, 101 to 117) or the program switches on:
//   if (QORMfBRepDump::Debug(MFDebug_Build)) …
#include "PartKernel/dumps/check_codes.h"
#include "system/component.h"
#include "system/lists.h"
#include "system/text.h"

QOR_DECLARE(QORBody)
QOR_DECLARE(QORCircle)
QOR_DECLARE(QORCone)
QOR_DECLARE(QORCylinder)
QOR_DECLARE(QORGeometry)
QOR_DECLARE(QORIBRepAccess)
QOR_DECLARE(QORIContainer)
QOR_DECLARE(QORINamingContext)
QOR_DECLARE(QORISpecAttribute)
QOR_DECLARE(QORISpecObject)
QOR_DECLARE(QORLine)
QOR_DECLARE(QORPlane)
QOR_DECLARE(QORPoint)
QOR_DECLARE(QORSphere)
class QORISpecAttrKey;
class QORBrpGraph;
class QORBrpObject;
class QORBrpRoot;
class QORBrpScope;
class QORError;
class QORMathDirection;
class QORMathLine;
class QORMathPlane;
class QORMathPoint;
class QORMathVector;
class QORNamingReference;
class QORReportSelect;
class QORZRKJournalList;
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

  // --- The naming graph (naming_dumps.cpp) ---
  // level: 1 a line for each scope; in detail with 2 all about its nodes, 3 their names, 4 their selections.
  // option: 0 everything, 1 only what is wrong. Scopes with a fault are appended with its code.
  static QORMfCheckCode DumpGraph(QORBrpGraph* graph, int level, int option);
  static QORMfCheckCode DumpGraph(QORBrpGraph* graph, int level, int option, QORListPtrQORBrpScope& scopes,
                                  QORRawCollint& codes);
  static QORMfCheckCode DumpScope(QORBrpScope* scope, int index, int level, int option);  // index 0: on its own
  // Whether it names its body well; reports are traced from the level on.
  static QORMfCheckCode CheckScope(QORBrpScope* scope, int traceLevel, int rethrow);
  static void DumpNode(QORBrpObject* node);
  // level: 1 what it stands for, 2 its name, 3 where it comes from, 4 the first and the third.
  static QORMfCheckCode DumpNode(QORBrpObject* node, QORBrpScope* scope, int level, int option);

  // --- Selectors and connectors (selector_dumps.cpp) ---
  static void DumpLabel(const QORBaseUnknown_var& object);  // of a selection or a B-Rep feature
  static void DumpSelector(QORReportSelect* selector, QORBrpScope* scope);
  static void DumpSelector(QORReportSelect* selector, const QORINamingContext_var& context);
  static void DumpConnector(const QORBaseUnknown_var& feature, const QORUnicodeString& label);

  // --- Features and their scopes (container_dumps.cpp) ---
  // kind: 1 features that answer the interface named by the text, 2 those with the text in their names, 3 how many
  // there are of each type, 4 how many nodes each has. Features with a fault are appended with its code.
  static QORMfCheckCode DumpContainer(const QORIContainer_var& container, int kind, int option,
                                      const QORUnicodeString& text);
  static QORMfCheckCode DumpContainer(const QORIContainer_var& container, int kind, int option,
                                      const QORUnicodeString& text, QORListValQORISpecObject_var& features,
                                      QORRawCollint& codes);
  static QORMfCheckCode DumpFeature(const QORISpecObject_var& feature, QORBrpGraph* graph, int position, int kind,
                                    int option);
  static QORMfCheckCode DumpFeature(const QORISpecObject_var& feature, QORBrpGraph* graph, int position, int kind,
                                    int option, QORListValQORISpecObject_var& features, QORRawCollint& codes);

  // --- Parts and bodies (part_dumps.cpp) ---
  // kind: 1 a list of all, 2 the features of each body, 3 the selections that the part keeps.
  static QORMfCheckCode DumpPart(const QORIContainer_var& container, int kind, int option,
                                 QORListValQORISpecObject_var& features, QORRawCollint& codes);
  static QORMfCheckCode DumpTool(const QORISpecObject_var& tool, QORBrpGraph* graph, int position, int kind, int option,
                                 QORListValQORISpecObject_var& features, QORRawCollint& codes);

  // --- Geometry (geometry_dumps.cpp) ---
  static void DumpDelegatedGeometry(const QORBaseUnknown_var& object);  // what the object answers as
  static void DumpGeometry(const QORGeometry_var& geometry);            // nothing for those without a form below
  static void DumpPlane(const QORPlane_var& plane);
  static void DumpPlane(const QORMathPlane& plane);
  static void DumpCylinder(const QORCylinder_var& cylinder);
  static void DumpCylinder(const QORMathPoint& origin, const QORMathVector& axis, const double& radius);
  static void DumpCone(const QORCone_var& cone);
  static void DumpCone(const QORMathPoint& origin, const QORMathVector& axis, const double& radius,
                       const QORMathPoint& apex, const double& angle);
  static void DumpSphere(const QORSphere_var& sphere);
  static void DumpSphere(const QORMathPoint& centre, const double& radius);
  static void DumpLine(const QORLine_var& line);
  static void DumpLine(const QORMathLine& line);
  static void DumpLine(const QORMathPoint& origin, const QORMathDirection& direction);
  static void DumpCircle(const QORCircle_var& circle);
  static void DumpCircle(const QORMathPoint& centre, const double& radius);
  static void DumpPoint(const QORPoint_var& point);
  static void DumpPoint(const QORMathPoint& point);
  static void DumpVector(const QORMathVector& vector);
  static void DumpSolid(const QORBody_var& body);

  // --- Journals, and the state of a feature in numbers (feature_cards.cpp) ---
  static void DumpJournalTopo(QORZRKJournalList* journal);
  // kind: 2 appends a line for each node of the feature's scope, 3 for each cell of its body.
  static QORMfCheckCode DumpFeatureCarte(const QORISpecObject_var& feature, QORBrpGraph* graph, QORUnicodeString& card,
                                         QORListValQORUnicodeString& lines, int kind);
  static QORUnicodeString DumpNodeCarte(const QORISpecObject_var& feature, QORBrpObject* node);
  static QORUnicodeString DumpSelectCarte(const QORISpecObject_var& feature, const QORIBRepAccess_var& selection);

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
  static char* CastJournalTopo(QORZRKJournalList* journal);  // its text, which the caller frees
  static void DumpFTR0(const QORISpecObject_var& feature);
  static void DumpCompletePathFTR(const QORISpecObject_var& feature);
};
