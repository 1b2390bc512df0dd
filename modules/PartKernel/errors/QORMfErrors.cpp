#include "PartKernel/errors/QORMfErrors.h"

#include "PartKernel/dumps/QORMfBRepDump.h"
#include "PartKernel/errors/QORMfErrUpdate.h"
#include "PartKernel/traces/QORMfTrace.h"

void QORMfError::SetErrorString(const QORUnicodeString& text) {
  errorString = text;
  QORMfTrace::trace << comError << comment << yellow << text << endl;
}

void QORMfError::Print() {
  QORError* unprintable = qor::Guard([&] {
    QORMfTrace::trace << comError << comment << GetName();
    if (!errorString.IsEmpty()) QORMfTrace::trace << " (" << errorString << ")" << endl;
    QORMfBRepDump::DumpERR("", this);
  });
  if (unprintable) {
    QORMfTrace::trace << comError << " <unprintable> ";
    Flush(unprintable);
  }
  QORMfTrace::trace << endl << endl;
}

static QORUnicodeString OutOfRange(const QORUnicodeString& name, const char* format, auto value, auto low, auto high) {
  char text[120];
  std::snprintf(text, sizeof text, format, value, low, high);
  return name + text;
}

QORMfErrOutOfRange::QORMfErrOutOfRange(const QORUnicodeString& name, int value, int low, int high)
    : QORMfErrOutOfRange(OutOfRange(name, " = %d not in [%d...%d]", value, low, high)) {}

QORMfErrOutOfRange::QORMfErrOutOfRange(const QORUnicodeString& name, double value, double low, double high)
    : QORMfErrOutOfRange(OutOfRange(name, " = %g not in [%g...%g]", value, low, high)) {}

QORMfErrQorgeoError::QORMfErrQorgeoError(int code)
    : QORMfErrQorgeoError(QORUnicodeString(" QORGEO Error " + std::to_string(code))) {
  SetParameters(1, code);
}

QORMfErrQorgeoError::QORMfErrQorgeoError(int code, const QORUnicodeString& context)
    : QORMfErrQorgeoError(QORUnicodeString(" QORGEO Error " + std::to_string(code) + " in ") + context) {
  SetParameters(1, code);
}

QORMfErrSynchroMissingReference::QORMfErrSynchroMissingReference(const QORUnicodeString& text,
                                                                 QORUnicodeString reference)
    : QORMfErrSynchroMissingReference(text) {
  SetNLSParameters(1, &reference);
}

QORMfErrSynchroNonUpdatableReference::QORMfErrSynchroNonUpdatableReference(const QORUnicodeString& text,
                                                                           QORUnicodeString reference,
                                                                           QORUnicodeString import)
    : QORMfErrSynchroNonUpdatableReference(text) {
  SetNLSParameters(2, &reference, &import);
}

// clang-format off
QOR_ERROR_TABLE(QORMfError, "RidadudovaZavuzaz",
                QOR_ERROR_TEXT(0x20001, "Error", "Mechanical Modeler Error", "Mechanical Modeler Error"))
QOR_ERROR_TABLE(QORMfErrNullPointerAccess, "RidadudovaZavuzaz",
                QOR_ERROR_TEXT(0x20001, "NullPointerAccess", "Null Pointer Access", "the Pointer is NULL."),
                QOR_ERROR_TEXT(0x20002, "NullPointerAccess_", "Null Pointer Access", "{s1} is NULL."))
QOR_ERROR_TABLE(QORMfErrOutOfRange, "RidadudovaZavuzaz",
                QOR_ERROR_TEXT(0x20001, "OutOfRange", "Out Of Range", "the variable is out of range."),
                QOR_ERROR_TEXT(0x20002, "IntOutOfRange_", "Out Of Range", "the index {s1} is equal {i1} and not in [ {i2} ... {i3} ]."),
                QOR_ERROR_TEXT(0x20003, "DoubleOutOfRange_", "Out Of Range", "the index {s1} is equal {r1} and not in [ {r2} ... {r3} ]."))
QOR_ERROR_TABLE(QORMfErrInvalidType, "RidadudovaZavuzaz",
                QOR_ERROR_TEXT(0x20001, "InvalidType", "Invalid Type", "{s1} is not of an allowed type."),
                QOR_ERROR_TEXT(0x20002, "InvalidType_", "Invalid Type", "the variable is not of an allowed type."))
QOR_ERROR_TABLE(QORMfErrInvalidName, "RidadudovaZavuzaz",
                QOR_ERROR_TEXT(0x20001, "InvalidName", "Invalid Name", "the variable is not of an allowed type."),
                QOR_ERROR_TEXT(0x20002, "InvalidName_", "Invalid Name", "{s1} is not of an allowed type."))
QOR_ERROR_TABLE(QORMfErrInvalidElement, "RidadudovaZavuzaz",
                QOR_ERROR_TEXT(0x20001, "InvalidElement", "Invalid Element", "the Element is invalid."),
                QOR_ERROR_TEXT(0x20002, "InvalidElement_", "Invalid Element", "{s1} is invalid."))
QOR_ERROR_TABLE(QORMfErrInvalidBRepObject, "RidadudovaZavuzaz",
                QOR_ERROR_TEXT(0x20001, "InvalidBRepObject", "Invalid BRep Object", "the BRep Object is invalid."),
                QOR_ERROR_TEXT(0x20002, "InvalidBRepObject_", "Invalid BRep Object", "the BRep Object {s1} is invalid."))
QOR_ERROR_TABLE(QORMfErrInvalidFeature, "RidadudovaZavuzaz",
                QOR_ERROR_TEXT(0x20001, "InvalidFeature", "Invalid Feature", "the feature is invalid."),
                QOR_ERROR_TEXT(0x20002, "InvalidFeature_", "Invalid Feature", "the feature {s1} is invalid."))
QOR_ERROR_TABLE(QORMfErrInvalidBRepFeature, "RidadudovaZavuzaz",
                QOR_ERROR_TEXT(0x20001, "InvalidBRepFeature", "Invalid BRep Feature", "the BRep feature is invalid."),
                QOR_ERROR_TEXT(0x20002, "InvalidBRepFeature_", "Invalid Feature", "the BRep feature {s1} is invalid."))
QOR_ERROR_TABLE(QORMfErrInvalidBRepSupportKO, "RidadudovaZavuzaz",
                QOR_ERROR_TEXT(0x20001, "InvalidBRepSupportKO", "Unresolve BRep Feature", "the BRep feature is unresolved : resolution Context is deleted."),
                QOR_ERROR_TEXT(0x20002, "InvalidBRepSupportKO_", "Unresolve BRep Feature", "the BRep feature {s1} is unresolved : resolution Context is deleted."))
QOR_ERROR_TABLE(QORMfErrInvalidBRepLabelKO, "RidadudovaZavuzaz",
                QOR_ERROR_TEXT(0x20001, "InvalidBRepLabelKO", "Unresolve BRep Feature", "the BRep feature is unresolved."),
                QOR_ERROR_TEXT(0x20002, "InvalidBRepLabelKO_", "UnresolveBRep Feature", "the BRep feature {s1} is unresolved."))
QOR_ERROR_TABLE(QORMfErrUnresolveBRep, "RidadudovaZavuzaz",
                QOR_ERROR_TEXT(0x20001, "UnresolveBRep", "Unresolve BRep", "the BRep  is Unresolved."),
                QOR_ERROR_TEXT(0x20002, "UnresolveBRep_", "Unresolve BRep", "the BRep {s1} is Unresolved."))
QOR_ERROR_TABLE(QORMfErrImpossibleOperation, "RidadudovaZavuzaz",
                QOR_ERROR_TEXT(0x20001, "ImpossibleOperation", "Impossible Operation", "this operation is not allowed."),
                QOR_ERROR_TEXT(0x20002, "ImpossibleOperation_", "Impossible Operation", "{s1}."))
QOR_ERROR_TABLE(QORMfErrInternalError, "RidadudovaZavuzaz",
                QOR_ERROR_TEXT(0x20001, "InternalError", "Internal Error", "Internal Error in Mechanical Modeler."),
                QOR_ERROR_TEXT(0x20002, "InternalError_", "Internal Error", "{s1}."))
QOR_ERROR_TABLE(QORMfErrQorgeoError, "RidadudovaZavuzaz",
                QOR_ERROR_TEXT(0x20001, "QorgeoError", "Qorgeo Error n {i1}", "Qorgeo Error n {i1} in Mechanical Modeler"),
                QOR_ERROR_TEXT(0x20002, "QorgeoError_", "Qorgeo Error n {i1}", "{s1}."))
QOR_ERROR_TABLE(QORMfErrAssertFailed, "RidadudovaZavuzaz",
                QOR_ERROR_TEXT(0x20001, "AssertFailed", "Assert Failed", "Assertion Failed."),
                QOR_ERROR_TEXT(0x20002, "AssertFailed_", "Assert Failed", "{s1}."))
QOR_ERROR_TABLE(QORMfErrUpdateFailed, "RidadudovaZavuzaz",
                QOR_ERROR_TEXT(0x20001, "UpdateFailed", "Update Failed", "Update Failed."),
                QOR_ERROR_TEXT(0x20002, "UpdateFailed_", "Update Failed", "{s1}."))
QOR_ERROR_TABLE(QORMfErrCstConfig, "RidadudovaZavuzaz",
                QOR_ERROR_TEXT(0x20001, "CstConfig", "Not Consistent Geometry or Over-Constrained", "Not Consistent Geometry or Over-Constrained."),
                QOR_ERROR_TEXT(0x20002, "CstConfig_", "Not Consistent Geometry or Over-Constrained", "{s1}."))
QOR_ERROR_TABLE(QORMfErrNotYetImplemented, "RidadudovaZavuzaz",
                QOR_ERROR_TEXT(0x20001, "NotYetImplemented", "Not Yet Implemented", "this Action is not yet implemented."),
                QOR_ERROR_TEXT(0x20002, "NotYetImplemented_", "Not Yet Implemented", "{s1}."))
QOR_ERROR_TABLE(QORMfErrUpdate, "RidadudovaZavuzaz",
                QOR_ERROR_TEXT(0x20001, "Update", "Update Error", "Update Error."),
                QOR_ERROR_TEXT(0x20002, "Update_", "Update Error", "{s1}."))
QOR_ERROR_TABLE(QORMfErrBRepUpdate, "RidadudovaZavuzaz",
                QOR_ERROR_TEXT(0x20001, "BRepUpdate", "BRep Update Error", "BRep Update Error."),
                QOR_ERROR_TEXT(0x20002, "BRepUpdate_", "BRep Update Error", "{s1}."))
QOR_ERROR_TABLE(QORMfErrUpdateCycle, "RidadudovaZavuzaz",
                QOR_ERROR_TEXT(0x20001, "UpdateCycle", "Feature implied in an Update Cycle", "Feature implied in an Update Cycle."),
                QOR_ERROR_TEXT(0x20002, "UpdateCycle_", "Feature implied in an Update Cycle", "{s1}."))
QOR_ERROR_TABLE(QORMfErrCCP, "RidadudovaZavuzaz",
                QOR_ERROR_TEXT(0x20001, "CCP", "Paste Error", "Paste is forbidden."),
                QOR_ERROR_TEXT(0x20002, "CCP_", "Paste Error", "Pasting {s1} is forbidden."))
QOR_ERROR_TABLE(QORMfErrInOutCycle, "RidadudovaZavuzaz",
                QOR_ERROR_TEXT(0x20001, "InOutCycle", "In-Out Cycle detected in Feature Structure", "In-Out Cycle detected in Feature Structure."),
                QOR_ERROR_TEXT(0x20002, "InOutCycle_", "In-Out Cycle detected in Feature Structure", "{s1}"))
QOR_ERROR_TABLE(QORMfErrSelfDescendingImport, "RidadudovaZavuzaz",
                QOR_ERROR_TEXT(0x20001, "SelfDescendingImport", "Impossible to create a self-descending import", "Impossible to create a self-descending import."),
                QOR_ERROR_TEXT(0x20002, "SelfDescendingImport_", "Impossible to create a self-descending import", "{s1}"))
QOR_ERROR_TABLE(QORMfErrSelfExternalizeImport, "RidadudovaZavuzaz",
                QOR_ERROR_TEXT(0x20001, "SelfExternalizeImport", "Impossible to create a self-refering import", "Impossible to create a self-refering import."),
                QOR_ERROR_TEXT(0x20002, "SelfExternalizeImport_", "Impossible to create a self-refering import", "{s1}"))
QOR_ERROR_TABLE(QORMfErrSynchroMissingReference, "RidadudovaZavuzaz",
                QOR_ERROR_TEXT(0x20001, "SynchroMissingReference", "Impossible to synchronize : the reference /p1 of the import /p2 is missing", "Impossible to synchronize : the reference /p1 of the import /p2 is missing."),
                QOR_ERROR_TEXT(0x20002, "SynchroMissingReference_", "Impossible to synchronize : the reference {s1} of the import {s2} is missing", "{s1}"))
QOR_ERROR_TABLE(QORMfErrSynchroNonUpdatableReference, "RidadudovaZavuzaz",
                QOR_ERROR_TEXT(0x20001, "SynchroNonUpdatableReference", "Impossible to synchronize : the reference /p1 of the import /p2 is not updatable", "Impossible to synchronize : the reference /p1 of the import /p2 is not updatable."),
                QOR_ERROR_TEXT(0x20002, "SynchroNonUpdatableReference_", "Impossible to synchronize : the reference {s1} of the import {s2} is not updatable", "{s1}"))
QOR_ERROR_TABLE(QORMfErrImportCreation, "RidadudovaZavuzaz",
                QOR_ERROR_TEXT(0x20001, "ImportCreation", "Impossible to create import", "Impossible to create import."),
                QOR_ERROR_TEXT(0x20002, "ImportCreation_", "Impossible to create import", "{s1}"))
QOR_ERROR_TABLE(QORMfErrAssociativeImportCreation, "RidadudovaZavuzaz",
                QOR_ERROR_TEXT(0x20001, "AssociativeImportCreation", "Impossible to create an associative import", "Impossible to create an associative import."),
                QOR_ERROR_TEXT(0x20002, "AssociativeImportCreation_", "Impossible to create an associative import", "{s1}"))
QOR_ERROR_TABLE(QORMfErrInvalidDestination, "RidadudovaZavuzaz",
                QOR_ERROR_TEXT(0x20001, "InvalidDestination", "The destination is not valid.", "The destination is not valid."),
                QOR_ERROR_TEXT(0x20002, "InvalidDestination_", "The destination is not valid.", "{s1}"))
QOR_ERROR_TABLE(QORMfErrCheckKO, "RidadudovaZavuzaz",
                QOR_ERROR_TEXT(0x20001, "CheckKO", "Mechanical Modeler Check KO for this element.", "Mechanical Modeler Check KO for this element."),
                QOR_ERROR_TEXT(0x20002, "CheckKO_", "Mechanical Modeler Check KO on this element.", "{s1}"))
QOR_ERROR_TABLE(QORMfErrCheckScopeBodyKO, "RidadudovaZavuzaz",
                QOR_ERROR_TEXT(0x20001, "CheckScopeBodyKO", "Mechanical Modeler Check KO : Topology Body not consistent with GenericNaming Scope for this feature.", "Mechanical Modeler Check KO : Topology Body not consistent with GenericNaming Scope for this feature."),
                QOR_ERROR_TEXT(0x20002, "CheckScopeBodyKO_", "Mechanical Modeler Check KO : Topology Body not consistent with GenericNaming Scope for this feature.", "{s1}"))
QOR_ERROR_TABLE(QORMfErrCheckJournalTopoKO, "RidadudovaZavuzaz",
                QOR_ERROR_TEXT(0x20001, "CheckJournalTopoKO", "Mechanical Modeler Check KO : Invalid Topological Journal for this feature.", "Mechanical Modeler Check KO : Invalid Topological Journal for this feature."),
                QOR_ERROR_TEXT(0x20002, "CheckJournalTopoKO_", "Mechanical Modeler Check KO : Invalid Topological Journal for this feature.", "{s1}"))
QOR_ERROR_TABLE(QORMfErrRelaunchUpdate, "RidadudovaZavuzaz",
                QOR_ERROR_TEXT(0x20001, "RelaunchUpdate", "Relaunch Update Request.", "Relaunch Update Request."),
                QOR_ERROR_TEXT(0x20002, "RelaunchUpdate_", "Relaunch Update Request.", "{s1}"))
// clang-format on
