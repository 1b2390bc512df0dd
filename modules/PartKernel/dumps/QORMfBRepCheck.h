#pragma once
// Consistency checks of names and bodies, each behind a bit that "QORMfCheck" (1 to 5) or the program switches on:
//   if (QORMfBRepCheck::Check(MFCheck_GN)) QORMfBRepCheck::CheckTopoGN(…);
// They read only. Those without an answer raise an error, so what goes wrong stops the operation that did it.
#include "PartKernel/dumps/check_codes.h"
#include "system/component.h"

QOR_DECLARE(QORBody)
QOR_DECLARE(QORIContainer)
QOR_DECLARE(QORISpecObject)
class QORBrpGraph;
class QORBrpScope;
class QORProcReport;
class QORReportAppliElt;
class QORUnicodeString;

inline constexpr unsigned long MFCheck_Actif = 0x1, MFCheck_GN = 0x2, MFCheck_Feature = 0x4, MFCheck_JournalTopo = 0x8;

// What the checks with an answer look at. With PerCell added, the check of names tells of each faulty cell.
namespace CheckMode {
inline constexpr int Names = 1, Coherence = 2, Both = 3, PerCell = 10;
}

class QORMfBRepCheck {
 public:
  static int Check(unsigned long mask);  // 1 when one of the bits is on
  static void RazCheck();                // all off
  static void RazCheck(unsigned long mask);
  static void ForceCheck(unsigned long mask);
  static unsigned long GetCheck();
  static void DebugCheck();  // lists the bits in the trace

  // --- Whether a scope names its body well (naming_checks.cpp) ---
  // Without scope that of the feature in the graph; without body that of the scope. A feature that failed is excused.
  static void CheckTopoGN(const QORISpecObject_var& feature, QORBrpScope* scope, QORBrpGraph* graph,
                          const QORBody_var& body);
  static QORMfCheckCode CheckTopoGN(const QORISpecObject_var& feature, QORBrpScope* scope, const QORBody_var& body,
                                    int mode);

  // --- Features, and all of a body or container (feature_checks.cpp) ---
  static void CheckFeature(const QORISpecObject_var& feature, unsigned long mask);
  static QORMfCheckCode CheckFeature(const QORISpecObject_var& feature, QORBrpGraph* graph, int level, int mode);
  static QORMfCheckCode CheckFeatureGN(const QORISpecObject_var& feature, QORBrpGraph* graph, int level, int mode);
  static QORMfCheckCode CheckBRepFeature(const QORISpecObject_var& feature, QORBrpScope* scope, const QORBody_var& body,
                                         int mode);
  static QORMfCheckCode CheckFeatureCoherence(const QORISpecObject_var& feature, int level, int mode);
  static QORMfCheckCode CheckContainer(const QORIContainer_var& container, int mode, const QORUnicodeString& text);
  static QORMfCheckCode CheckTool(const QORISpecObject_var& tool, QORBrpGraph* graph, int level, int mode);
  static QORMfCheckCode CheckPart(const QORIContainer_var& container, int level);

  // --- Whether the journal of an operation tells where its whole result comes from (journal_check.cpp) ---
  static void CheckJournalTopo(const QORISpecObject_var& feature, QORProcReport* report, QORReportAppliElt* result,
                               QORReportAppliElt** operands, int operandCount, QORReportAppliElt** noCopyOperands,
                               int noCopyCount, int);
};
