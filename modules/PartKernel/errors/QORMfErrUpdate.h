#pragma once
// Errors of updates. They are stored on the feature that failed, which refers to them without owning them, and know the
// features whose failure caused them: sick features with errors of their own make a tree.
#include "PartKernel/errors/QORMfErrors.h"
#include "system/lists.h"

QOR_DECLARE(QORIContainer)
QOR_DECLARE(QORISpecObject)

class QORMfErrUpdate : public QORMfError {
  QOR_ERROR(QORMfErrUpdate, QORMfError)
  QORMfErrUpdate();
  explicit QORMfErrUpdate(const QORUnicodeString& text);
  explicit QORMfErrUpdate(const QORListValQORISpecObject_var& sickFeatures);
  explicit QORMfErrUpdate(unsigned id);
  QORMfErrUpdate(unsigned id, const char* key, const char* catalog);
  QORMfErrUpdate(const QORMfErrUpdate&);
  QORMfErrUpdate& operator=(const QORMfErrUpdate&);
  ~QORMfErrUpdate() override;

  QORISpecObject_var GetAssociatedFeature() const;
  void SetAssociatedFeature(const QORISpecObject_var& feature);

  QORListValQORISpecObject_var GetSickFeatures() const;
  QORListValQORISpecObject_var GetAllSickFeatures() const;  // in depth, own ones first
  // Refuses the associated feature and what the errors of other sick features name already: the tree has no loops.
  void AddSickFeature(const QORISpecObject_var& feature);
  void RemoveSickFeature(const QORISpecObject_var& feature);

  // Adds lines; the first one whatever the count.
  template <class... Text>
  void SetDiagnostic(int, const Text&... lines) {
    (diagnostic.Append(QORUnicodeString(lines)), ...);
  }

  QORUnicodeString GetDiagnostic() const;
  QORUnicodeString GetFullDiagnostic(int indent) const;

  virtual int IsCycleDetected() const { return 0; }

  // What failed, and why. It is asked of the features, and kept when they go with their document.
  QORUnicodeString GetReason() const;
  static void KeepReasons(const QORIContainer_var& closing);

 private:
  QORUnicodeString kept;
  QORListValQORISpecObject_var sick;
  QORISpecObject_var associated;
  QORListValQORUnicodeString diagnostic;
};

class QORMfErrUpdateCycle : public QORMfErrUpdate {
  QOR_MF_ERROR(QORMfErrUpdateCycle, QORMfErrUpdate)

  int IsCycleDetected() const override { return 1; }
};

class QORMfErrBRepUpdate : public QORMfErrUpdate {
  QOR_MF_ERROR(QORMfErrBRepUpdate, QORMfErrUpdate)

  explicit QORMfErrBRepUpdate(const QORBody_var& body) : QORMfErrBRepUpdate() { associatedBody = body; }

  explicit QORMfErrBRepUpdate(const QORListValQORISpecObject_var& sickFeatures);

  QORBody_var GetAssociatedBody() const { return associatedBody; }

 private:
  QORBody_var associatedBody;
};
