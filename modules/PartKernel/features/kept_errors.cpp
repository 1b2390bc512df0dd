#include "PartKernel/features/kept_errors.h"

#include <map>

#include "PartFacets/interfaces/QORIPrtContainer.h"
#include "PartKernel/interfaces/QORICst.h"
#include "PartKernel/interfaces/QORIUpdateError.h"
#include "features/QORIContainer.h"
#include "features/QORIDocEvents.h"
#include "features/QORISpecEvents.h"
#include "features/QORISpecObject.h"
#include "features/documents/QORDocument.h"
#include "features/documents/QORSpecContStream.h"
#include "features/documents/as_stored.h"
#include "features/journal/Journal.h"
#include "features/records/Session.h"
#include "features/records/catalogs.h"
#include "system/events.h"

namespace {
using Held = qor::Var<QORMfErrUpdate>;

// The property by which a file tells that the feature failed, and why.
const char* StoredName(bool isCycle) { return isCycle ? "UpdateCycle" : "UpdateError"; }

void SetStored(const QORISpecObject_var& feature, bool isCycle, std::optional<CORBAAny> text) {
  features::Session::Quiet quiet;
  if (auto* record = features::FeatureOf(feature)) record->SetProperty(StoredName(isCycle), std::move(text));
}

// Ends the error when its feature or the document goes. A feature that undo takes away may come back, with its error.
class Keeper : public QOREventSubscriber {
 public:
  Keeper(QORMfErrUpdate* error, const QORISpecObject_var& feature, const char* attribute)
      : attribute(attribute), error(error) {
    QORIContainer_var container = feature->GetFeatContainer();
    AddCallback(feature->GetImpl(), QORISpecEvents_var(feature)->GetDestructionEventName(), &Keeper::OnDeletion);
    AddCallback(container->GetImpl(), QORSpecContStream::EvtRemoveContainer(), &Keeper::OnGone);
    QORIDocEvents_var document = QORDocument::Of(container);
    if (!document) return;
    AddCallback(document->GetImpl(), document->GetAfterUndoRedoEvent(), &Keeper::OnTurned);
    const bool isRestored = qor::PartIn(container) || QORICst_var(feature);  // of an assembly, only constraints
    if (!isRestored || attribute != std::string_view("__UpdateError")) return;
    AddCallback(document->GetImpl(), qor::BeforeStored, &Keeper::OnStoring);
    AddCallback(document->GetImpl(), qor::AfterStored, &Keeper::OnStored);
  }

  ~Keeper() override { Flush(error); }

  const char* const attribute;  // that carries the error

 private:
  void OnDeletion(const char*, void*, QORNotification*, void*, long) {
    isAway = features::Journal::Get().IsPaused();
    if (!isAway) KeptErrors::Drop(error);
  }

  void OnTurned(const char*, void*, QORNotification*, void*, long) {
    QORISpecObject_var feature = error->GetAssociatedFeature();
    if (!isAway || !feature) return;
    isAway = false;
    features::Journal::Pause pause;
    if (!feature->GetAttribute(attribute)) feature->AddAttribute(attribute, tk_pointer, sp_NEUTRAL)->SetPointer(error);
  }

  void OnStoring(const char*, void*, QORNotification*, void*, long) {
    if (!isAway) SetStored(error->GetAssociatedFeature(), error->IsCycleDetected(), error->GetDiagnostic());
  }

  void OnStored(const char*, void*, QORNotification*, void*, long) {
    SetStored(error->GetAssociatedFeature(), error->IsCycleDetected(), std::nullopt);
  }

  void OnGone(const char*, void*, QORNotification*, void*, long) { KeptErrors::Drop(error); }

  QORMfErrUpdate* error;
  bool isAway = false;  // the feature, until redo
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
// the coming and going of the error is a change of its own, one value for another like those of attributes. A step can
// be undone below later ones of another window.
void RecordTurn(const QORISpecObject_var& feature, const char* name, QORMfErrUpdate* before) {
  auto* record = features::FeatureOf(feature);
  if (!record) return;
  auto turn = [other = Held(before), name](features::Feature& turned) mutable {
    QORISpecObject_var self(&turned);
    if (!self) return;
    QORISpecAttribute_var attribute = self->GetAttribute(name);
    Held present = attribute ? static_cast<QORMfErrUpdate*>(attribute->GetPointer()) : nullptr;
    if (attribute) self->RemoveAttribute(attribute);
    Keepers().erase(present);
    if (other) {
      self->AddAttribute(name, tk_pointer, sp_NEUTRAL)->SetPointer(other);
      other->AddRef();
      Keepers()[other] = std::make_unique<Keeper>(other, self, name);
    }
    other = present;
  };
  features::Journal::Get().Record(*record, std::move(turn), features::ChangeKind::Exchange);
}
}  // namespace

void KeptErrors::Keep(QORMfErrUpdate* error) {
  QORISpecObject_var feature = error->GetAssociatedFeature();
  QORIUpdateError_var errors = feature;
  const char* carrier = errors ? AttributeOf(error, feature) : nullptr;
  if (!carrier || Keepers().count(error)) return Flush(error);
  Keepers()[error] = std::make_unique<Keeper>(error, feature, carrier);
  RecordTurn(feature, carrier, nullptr);
}

void KeptErrors::Store(QORMfErrUpdate* error, const QORISpecObject_var& feature) {
  if (QORIUpdateError_var errors = feature) errors->SetUpdateError(error);
  Keep(error);
}

void KeptErrors::Raise(QORMfErrUpdate* error, const QORISpecObject_var& feature, std::source_location at) {
  error->AddRef();  // for whoever catches it
  Store(error, feature);
  qor::Raise(error, at);
}

void KeptErrors::Drop(QORMfErrUpdate* error) {
  auto ended = Keepers().extract(error);  // the error may ask for others while it goes
  if (ended) RecordTurn(error->GetAssociatedFeature(), ended.mapped()->attribute, error);
}

// Earlier versions keep the property also of what they have built since.
void KeptErrors::Restore(const QORISpecObject_var& feature) {
  auto* record = features::FeatureOf(feature);
  if (!record || record->properties.empty()) return;
  for (bool isCycle : {false, true}) {
    auto stored = record->properties.find(StoredName(isCycle));
    if (stored == record->properties.end()) continue;
    QORUnicodeString text = stored->second.GetText();
    SetStored(feature, isCycle, std::nullopt);
    if (record->clean) continue;
    QORMfErrUpdate* error = isCycle ? new QORMfErrUpdateCycle : new QORMfErrUpdate;
    error->SetDiagnostic(1, text);
    features::Session::Quiet quiet;
    Store(error, feature);
  }
}
