#include "PartKernel/features/kept_errors.h"

#include <map>

#include "PartKernel/interfaces/QORIUpdateError.h"
#include "features/QORIContainer.h"
#include "features/QORISpecEvents.h"
#include "features/QORISpecObject.h"
#include "features/documents/QORSpecContStream.h"
#include "features/journal/Journal.h"
#include "system/events.h"

namespace {
// Ends the error when its feature or the document goes.
class Keeper : public QOREventSubscriber {
 public:
  Keeper(QORMfErrUpdate* error, const QORISpecObject_var& feature, const char* attribute)
      : attribute(attribute), error(error) {
    AddCallback(feature->GetImpl(), QORISpecEvents_var(feature)->GetDestructionEventName(), &Keeper::OnGone);
    AddCallback(feature->GetFeatContainer()->GetImpl(), QORSpecContStream::EvtRemoveContainer(), &Keeper::OnGone);
  }

  ~Keeper() override { Flush(error); }

  const char* const attribute;  // that carries the error

 private:
  void OnGone(const char*, void*, QORNotification*, void*, long) { KeptErrors::Drop(error); }

  QORMfErrUpdate* error;
};

std::map<QORMfErrUpdate*, std::unique_ptr<Keeper>>& Keepers() {
  static auto& keepers = *new std::map<QORMfErrUpdate*, std::unique_ptr<Keeper>>;  // outlives every document
  return keepers;
}

// The attribute of the feature that carries the error; null for none.
const char* AttributeOf(const QORMfErrUpdate* error, const QORISpecObject_var& feature) {
  for (const char* name : {"__UpdateError", "__FormUpdateError"})
    if (QORISpecAttribute_var attribute = feature->GetAttribute(name); attribute && attribute->GetPointer() == error)
      return name;
  return nullptr;
}

// An error belongs to the state of its feature. It lives in memory, where the journal of features does not reach: so
// the coming and going of the error is a change of its own.
void RecordTurn(QORMfErrUpdate* error, const QORISpecObject_var& feature, const char* name, bool isCarried) {
  auto* record = feature ? dynamic_cast<features::Feature*>(feature->GetImpl()) : nullptr;
  if (!record) return;
  features::Journal::Get().Record(
      *record, [held = qor::Var<QORMfErrUpdate>(error), name, isCarried](features::Feature& turned) mutable {
        isCarried = !isCarried;
        QORISpecObject_var self(&turned);
        if (!self) return;
        QORISpecAttribute_var attribute = self->GetAttribute(name);
        auto* present = attribute ? static_cast<QORMfErrUpdate*>(attribute->GetPointer()) : nullptr;
        if ((present == held.operator->()) == isCarried) return;
        if (attribute) self->RemoveAttribute(attribute);
        Keepers().erase(present);
        if (!isCarried) return;
        self->AddAttribute(name, tk_pointer, sp_NEUTRAL)->SetPointer(held);
        held->AddRef();
        Keepers()[held] = std::make_unique<Keeper>(held, self, name);
      });
}
}  // namespace

void KeptErrors::Keep(QORMfErrUpdate* error) {
  QORISpecObject_var feature = error->GetAssociatedFeature();
  QORIUpdateError_var errors = feature;
  const char* carrier = errors ? AttributeOf(error, feature) : nullptr;
  if (!carrier || Keepers().count(error)) return Flush(error);
  Keepers()[error] = std::make_unique<Keeper>(error, feature, carrier);
  RecordTurn(error, feature, carrier, true);
}

void KeptErrors::Store(QORMfErrUpdate* error, const QORISpecObject_var& feature) {
  if (QORIUpdateError_var errors = feature) errors->SetUpdateError(error);
  Keep(error);
}

void KeptErrors::Drop(QORMfErrUpdate* error) {
  auto ended = Keepers().extract(error);  // the error may ask for others while it goes
  if (ended) RecordTurn(error, error->GetAssociatedFeature(), ended.mapped()->attribute, false);
}
