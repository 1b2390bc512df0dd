#include "PartKernel/dumps/QORMfBRepDump.h"

#include "PartKernel/dumps/DebugSwitch.h"
#include "PartKernel/traces/QORMfTrace.h"
#include "features/QORIAlias.h"
#include "features/QORISpecObject.h"
#include "naming/QORIJournalingSpec.h"
#include "naming/identifiers.h"
#include "system/errors.h"

// --- Switches ---

static DebugSwitch& Traces() {
  static DebugSwitch traces(
      "QORMfDebug", 0xFFFE0,
      {{"1", MFDebug_Error},
       {"2", MFDebug_Error | MFDebug_Update},
       {"3", MFDebug_Update | MFDebug_ResolutionGNKO},
       {"4", MFDebug_Error | MFDebug_Update | MFDebug_ResolutionGNKO | MFDebug_Scope | MFDebug_Delete},
       {"101", MFDebug_GNLight, false},
       {"102", MFDebug_GNNode, false},
       {"103", MFDebug_GNLocation, false},
       {"104", MFDebug_Error, false},
       {"105", MFDebug_ResolutionGNKO, false},
       {"106", MFDebug_BRep, false},
       {"107", MFDebug_Connector, false},
       {"108", MFDebug_ResolutionGN, false},
       {"109", MFDebug_Report, false},
       {"110", MFDebug_JournalTopo, false},
       {"111", MFDebug_Build, false},
       {"112", MFDebug_Scope, false},
       {"113", MFDebug_Delete, false},
       {"114", MFDebug_Select, false},
       {"115", MFDebug_InitSelect, false},
       {"116", MFDebug_InitSelect2, false},
       {"117", MFDebug_Delegation, false}},
      0xFFFFB,
      {MFDebug_Report, MFDebug_JournalTopo, MFDebug_Scope, MFDebug_Error, MFDebug_Build, MFDebug_Update, MFDebug_Delete,
       MFDebug_BRep, MFDebug_Select, MFDebug_InitSelect, MFDebug_InitSelect2, MFDebug_Connector, MFDebug_Delegation,
       MFDebug_ResolutionGN, MFDebug_ResolutionGNKO});
  return traces;
}

int QORMfBRepDump::Debug(unsigned long mask) { return Traces().Test(mask); }
void QORMfBRepDump::RazDebug() { Traces().Clear(); }
void QORMfBRepDump::RazDebug(unsigned long mask) { Traces().Set(mask, false); }
void QORMfBRepDump::ForceDebug(unsigned long mask) { Traces().Set(mask, true); }
unsigned long QORMfBRepDump::GetDebug() { return Traces().Get(); }
void QORMfBRepDump::DumpDebug() {
  QORMfTrace::trace << "*** Debug ***";
  for (int i = Traces().CountOf(~MFDebug_GNNode); i > 0; --i) QORMfTrace::trace << "+##Actif";
  QORMfTrace::trace << endl;
}
void QORMfBRepDump::TraceActivate() { QORMfTrace::trace.Activate(); }
void QORMfBRepDump::TraceUnactivate() { QORMfTrace::trace.Unactivate(); }
int QORMfBRepDump::TraceIsActive() { return QORMfTrace::trace.IsActive(); }

// --- Names of features ---

static QORUnicodeString ShownName(const QORISpecObject_var& feature) {
  QORUnicodeString name = feature->GetDisplayName();
  return name.IsEmpty() ? feature->GetName() : name;
}

QORUnicodeString QORMfBRepDump::GetFeatureFullName(const QORISpecObject_var& feature) {
  QORUnicodeString name;
  if (!feature) return name;
  Flush(qor::Guard([&] {
    name = ShownName(feature);
    for (QORISpecObject_var father = feature->GetFather(); father; father = father->GetFather())
      name = ShownName(father) + "/" + name;
  }));
  return name;
}
QORUnicodeString QORMfBRepDump::GetDiezeleString(const QORISpecObject_var& feature) {
  QORUnicodeString text;
  text.BuildFromNum(qor::naming::NumberOf(feature), "%5i");
  return text;
}

static QORUnicodeString JournalingName(const QORISpecObject_var& feature) {
  QORUnicodeString name;
  if (QORIJournalingSpec_var journal = feature) Flush(qor::Guard([&] { journal->GetJournalingName(name); }));
  return name;
}

// A dump that fails says so and leaves the program alone.
template <class Work>
static void Attempt(const char* operation, Work&& work) {
  QORError* error = qor::Guard(work);
  if (error) QORMfTrace::trace << comError << operation << endl;
  Flush(error);
}

// The name that people see, then the number and whatever other names differ from it.
void QORMfBRepDump::DumpFTR0(const QORISpecObject_var& feature) {
  Attempt("DumpFTR0 ", [&] {
    QORIAlias_var aliased = feature;
    QORUnicodeString display = feature->GetDisplayName(), name = feature->GetName(), journal = JournalingName(feature),
                     alias = aliased ? aliased->GetAlias() : "";
    bool hasAlias = !alias.IsEmpty() && !(alias == display);
    QORMfTrace& out = QORMfTrace::trace;
    out << (hasAlias ? alias : display) << " (#" << qor::naming::NumberOf(feature);
    if (!journal.IsEmpty() && !(journal == name)) out << "," << journal;
    if (hasAlias) out << "," << display;
    if (!(display == name)) out << "," << name;
    out << ") ";
  });
}
void QORMfBRepDump::DumpCompletePathFTR(const QORISpecObject_var& feature) {
  QORUnicodeString path = GetFeatureFullName(feature);
  if (!path.IsEmpty()) QORMfTrace::trace << " ----------------------> " << path << " <---";
}
void QORMfBRepDump::DumpFTR(const QORISpecObject_var& feature, int flag) {
  if (!feature) {
    QORMfTrace::trace << "*** Null Pointer *** ";
    return;
  }
  Attempt("DumpFTR ", [&] {
    DumpFTR0(feature);
    if (flag) DumpCompletePathFTR(feature);
  });
}
void QORMfBRepDump::DumpFTRS(const char* caption, const QORListValQORISpecObject_var& features) {
  QORMfTrace& out = QORMfTrace::trace;
  if (!features.Size()) {
    out << comment << caption << " : *** Empty ***" << endl;
    return;
  }
  out << comment << caption << " : ( nb Elem : " << features.Size() << ")" << endl;
  for (int i = 1; i <= features.Size(); ++i) {
    out << comment << "   elem " << i << " : ";
    DumpFTR(features[i], 0);
    out << endl;
  }
}
