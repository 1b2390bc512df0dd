// The switches. What is written stands by theme in the other sources of this folder.
#include "PartKernel/dumps/QORMfBRepDump.h"

#include "PartKernel/dumps/DebugSwitch.h"
#include "PartKernel/traces/QORMfTrace.h"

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
