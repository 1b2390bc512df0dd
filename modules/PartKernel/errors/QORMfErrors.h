#pragma once
// The errors of the part modeler. Each bears the number 0x20001 and a message of the catalog "MechModError" whose key
// is the class name without "QOR", unless whoever raises it names others. The update errors stand in QORMfErrUpdate.h.
#include "geometry/QORBody.h"
#include "system/errors.h"

class QORMfError : public QORInternalError {
  QOR_ERROR(QORMfError, QORInternalError)

  explicit QORMfError(unsigned id) : QORInternalError(id) {}

  QORMfError(unsigned id, const char* key, const char* catalog) : QORInternalError(id, key, catalog) {}

  // What went wrong, in the developer's words; also written to the modeler's trace.
  void SetErrorString(const QORUnicodeString& text);

  void ResetErrorString() { errorString = QORUnicodeString(); }

  QORUnicodeString ErrorString() const { return errorString; }

  void Print();  // writes the error to the modeler's trace

 private:
  QORUnicodeString errorString;
};

// Constructors that every class of the family has.
#define QOR_MF_ERROR(E, BASE)                                              \
  QOR_ERROR(E, BASE)                                                       \
  E() : BASE(0x20001, &#E[3], "MechModError") {}                           \
  explicit E(const QORUnicodeString& text) : E() { SetErrorString(text); } \
  explicit E(unsigned id) : BASE(id) {}                                    \
  E(unsigned id, const char* key, const char* catalog) : BASE(id, key, catalog) {}

class QORMfErrNullPointerAccess : public QORMfError {
  QOR_MF_ERROR(QORMfErrNullPointerAccess, QORMfError)
};

class QORMfErrOutOfRange : public QORMfError {
  QOR_MF_ERROR(QORMfErrOutOfRange, QORMfError)
  QORMfErrOutOfRange(const QORUnicodeString& name, int value, int low, int high);
  QORMfErrOutOfRange(const QORUnicodeString& name, double value, double low, double high);
};

class QORMfErrInvalidType : public QORMfError {
  QOR_MF_ERROR(QORMfErrInvalidType, QORMfError)
};

class QORMfErrInvalidName : public QORMfError {
  QOR_MF_ERROR(QORMfErrInvalidName, QORMfError)
};

class QORMfErrInvalidElement : public QORMfError {
  QOR_MF_ERROR(QORMfErrInvalidElement, QORMfError)
};

class QORMfErrInvalidBRepObject : public QORMfErrInvalidElement {
  QOR_MF_ERROR(QORMfErrInvalidBRepObject, QORMfErrInvalidElement)
};

class QORMfErrInvalidFeature : public QORMfErrInvalidElement {
  QOR_MF_ERROR(QORMfErrInvalidFeature, QORMfErrInvalidElement)
};

class QORMfErrInvalidBRepFeature : public QORMfErrInvalidFeature {
  QOR_MF_ERROR(QORMfErrInvalidBRepFeature, QORMfErrInvalidFeature)
};

class QORMfErrInvalidBRepSupportKO : public QORMfErrInvalidBRepFeature {
  QOR_MF_ERROR(QORMfErrInvalidBRepSupportKO, QORMfErrInvalidBRepFeature)
};

class QORMfErrInvalidBRepLabelKO : public QORMfErrInvalidBRepFeature {
  QOR_MF_ERROR(QORMfErrInvalidBRepLabelKO, QORMfErrInvalidBRepFeature)
};

class QORMfErrUnresolveBRep : public QORMfError {
  QOR_MF_ERROR(QORMfErrUnresolveBRep, QORMfError)

  explicit QORMfErrUnresolveBRep(const QORBody_var& body) : QORMfErrUnresolveBRep() { associatedBody = body; }

  QORBody_var GetAssociatedBody() const { return associatedBody; }

 private:
  QORBody_var associatedBody;
};

class QORMfErrImpossibleOperation : public QORMfError {
  QOR_MF_ERROR(QORMfErrImpossibleOperation, QORMfError)
};

class QORMfErrInternalError : public QORMfError {
  QOR_MF_ERROR(QORMfErrInternalError, QORMfError)
};

class QORMfErrQorgeoError : public QORMfError {
  QOR_MF_ERROR(QORMfErrQorgeoError, QORMfError)
  explicit QORMfErrQorgeoError(int code);
  QORMfErrQorgeoError(int code, const QORUnicodeString& context);
};

class QORMfErrAssertFailed : public QORMfError {
  QOR_MF_ERROR(QORMfErrAssertFailed, QORMfError)
};

class QORMfErrUpdateFailed : public QORMfError {
  QOR_MF_ERROR(QORMfErrUpdateFailed, QORMfError)
};

class QORMfErrCstConfig : public QORMfErrUpdateFailed {
  QOR_MF_ERROR(QORMfErrCstConfig, QORMfErrUpdateFailed)
};

class QORMfErrNotYetImplemented : public QORMfError {
  QOR_MF_ERROR(QORMfErrNotYetImplemented, QORMfError)
};

class QORMfErrCCP : public QORMfError {
  QOR_MF_ERROR(QORMfErrCCP, QORMfError)
};

class QORMfErrInOutCycle : public QORMfError {
  QOR_MF_ERROR(QORMfErrInOutCycle, QORMfError)
};

class QORMfErrSelfDescendingImport : public QORMfError {
  QOR_MF_ERROR(QORMfErrSelfDescendingImport, QORMfError)
};

class QORMfErrSelfExternalizeImport : public QORMfError {
  QOR_MF_ERROR(QORMfErrSelfExternalizeImport, QORMfError)
};

class QORMfErrSynchroMissingReference : public QORMfError {
  QOR_MF_ERROR(QORMfErrSynchroMissingReference, QORMfError)
  QORMfErrSynchroMissingReference(const QORUnicodeString& text, QORUnicodeString reference);
};

class QORMfErrSynchroNonUpdatableReference : public QORMfError {
  QOR_MF_ERROR(QORMfErrSynchroNonUpdatableReference, QORMfError)
  QORMfErrSynchroNonUpdatableReference(const QORUnicodeString& text, QORUnicodeString reference,
                                       QORUnicodeString import);
};

class QORMfErrImportCreation : public QORMfError {
  QOR_MF_ERROR(QORMfErrImportCreation, QORMfError)
};

class QORMfErrAssociativeImportCreation : public QORMfError {
  QOR_MF_ERROR(QORMfErrAssociativeImportCreation, QORMfError)
};

class QORMfErrInvalidDestination : public QORMfError {
  QOR_MF_ERROR(QORMfErrInvalidDestination, QORMfError)
};

class QORMfErrCheckKO : public QORMfError {
  QOR_MF_ERROR(QORMfErrCheckKO, QORMfError)
};

class QORMfErrCheckScopeBodyKO : public QORMfErrCheckKO {
  QOR_MF_ERROR(QORMfErrCheckScopeBodyKO, QORMfErrCheckKO)
};

class QORMfErrCheckJournalTopoKO : public QORMfErrCheckKO {
  QOR_MF_ERROR(QORMfErrCheckJournalTopoKO, QORMfErrCheckKO)
};

class QORMfErrRelaunchUpdate : public QORMfError {
  QOR_MF_ERROR(QORMfErrRelaunchUpdate, QORMfError)
};
