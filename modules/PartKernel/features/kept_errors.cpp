#include "PartKernel/features/kept_errors.h"

#include <map>

#include "PartKernel/interfaces/QORIUpdateError.h"
#include "features/QORIContainer.h"
#include "features/QORISpecEvents.h"
#include "features/QORISpecObject.h"
#include "features/documents/QORSpecContStream.h"
#include "system/events.h"

namespace {
// Ends the error when its feature or the document goes.
class Keeper : public QOREventSubscriber {
 public:
  Keeper(QORMfErrUpdate* error, const QORISpecObject_var& feature) : error(error) {
    AddCallback(feature->GetImpl(), QORISpecEvents_var(feature)->GetDestructionEventName(), &Keeper::OnGone);
    AddCallback(feature->GetFeatContainer()->GetImpl(), QORSpecContStream::EvtRemoveContainer(), &Keeper::OnGone);
  }

  ~Keeper() override { Flush(error); }

 private:
  void OnGone(const char*, void*, QORNotification*, void*, long) { KeptErrors::Drop(error); }

  QORMfErrUpdate* error;
};

std::map<QORMfErrUpdate*, std::unique_ptr<Keeper>>& Keepers() {
  static auto& keepers = *new std::map<QORMfErrUpdate*, std::unique_ptr<Keeper>>;  // outlives every document
  return keepers;
}
}  // namespace

void KeptErrors::Keep(QORMfErrUpdate* error) {
  QORISpecObject_var feature = error->GetAssociatedFeature();
  QORIUpdateError_var errors = feature;
  bool carried = errors && (errors->GetUpdateError() == error || errors->GetFormUpdateError() == error);
  if (!carried || Keepers().count(error)) return Flush(error);
  Keepers()[error] = std::make_unique<Keeper>(error, feature);
}

void KeptErrors::Store(QORMfErrUpdate* error, const QORISpecObject_var& feature) {
  if (QORIUpdateError_var errors = feature) errors->SetUpdateError(error);
  Keep(error);
}

void KeptErrors::Drop(QORMfErrUpdate* error) {
  auto ended = Keepers().extract(error);  // the error may ask for others while it goes
}
