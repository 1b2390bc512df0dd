#pragma once
// The link of an import. As an input of the import it takes part in the update: it goes out of date with the reference,
// and brings the import in line when it is built.
//
// It watches three features beside the input that its attribute holds: the reference, the body that the import was
// pasted with, and the axis of the sketch that the reference lies in. They may be in other documents. Links of older
// documents have no stamp of the reference; they watch the first two, as long as the session lasts.
#include "PartKernel/interfaces/QORIMfInput.h"
#include "features/records/QORSpecObjectExt.h"
#include "system/events.h"

class QORMf3DGeometricalImport;

class QORMfInputExt : public qor::Answers<QORSpecObjectExt, QORIMfInput> {
  QOR_CLASS(QORMfInputExt, QORSpecObjectExt)
  int Update(QORIDomain_var domain) override;
  int IsInactive() const override;  // while imports are not to follow updates
  int Build() override;             // a failure is reported to the part, whose update goes on
  void remove(int closing) override;
  int IsUpToDate(QORIDomain_var domain) override;

  int ReactToSynchroMode(int* mode) override;
  void SwapReference(const QORISpecObject_var& reference) override;

  QORISpecObject_var GetSelectedFeatureInSourceProduct() const;  // of an output: its master

 private:
  using Watched = QORISpecObject_var;

  QORMf3DGeometricalImport* Import() const;
  QORISpecObject_var Part() const;
  bool HasStamp() const;
  bool HasFailed(const QORISpecObject_var& reference) const;
  void BeginToWatch();
  void Watch(Watched& watched, const QORISpecObject_var& feature);
  void LeavePart();
  void RedrawImport(const char*, void*, QORNotification*, void*, long);

  bool isWatching = false, wasStamped = false;
  Watched _SelectedFeature, _ImportedTool, sketchAxis;
};
