// Tells the user which features an update failed on, and why.
#include <algorithm>

#include "PartKernel/errors/QORMfErrUpdate.h"
#include "PartKernel/interfaces/QORIUpdateError.h"
#include "features/QORIAlias.h"
#include "features/QORIContainer.h"
#include "features/QORISpecObject.h"
#include "features/records/Container.h"
#include "features/records/Feature.h"
#include "features/records/catalogs.h"
#include "system/QORIErrorDetails.h"

namespace {
struct Failure {
  std::string name, reason;
};

// A part and a body repeat the reason of the feature that they failed for: it stands with that one alone.
void Add(std::vector<Failure>& failures, const QORISpecObject_var& feature, const QORMfErrUpdate* error) {
  if (!feature || feature->IsNull()) return;
  QORIAlias_var alias = feature;
  std::string reason = error ? error->GetDiagnostic().ToUtf8() : "";
  std::erase_if(failures, [&](const Failure& above) { return above.reason == reason; });
  failures.push_back({(alias ? alias->GetAlias() : feature->GetDisplayName()).ToUtf8(), reason});
}
}  // namespace

QORUnicodeString QORMfErrUpdate::GetReason() const {
  std::vector<Failure> failures;
  Add(failures, associated, this);
  for (const QORISpecObject_var& feature : GetAllSickFeatures()) {
    QORIUpdateError_var own = feature;
    Add(failures, feature, own ? own->GetUpdateError() : nullptr);
  }
  std::string text;
  for (const auto& [name, reason] : failures) text += "\n" + name + (reason.empty() ? "" : ": " + reason);
  return failures.empty() ? kept : text;
}

void QORMfErrUpdate::KeepReasons(const QORIContainer_var& closing) {
  features::Name carrier = features::NameOf("__UpdateError");
  for (auto& [number, feature] : features::ContainerOf(closing)->features) {
    if (!feature->Declared(carrier)) continue;
    QORIUpdateError_var errors = &*feature;
    QORMfErrUpdate* error = errors ? errors->GetUpdateError() : nullptr;
    if (error) error->kept = error->GetReason();
  }
}

class QORMfErrorDetails : public qor::Answers<qor::Object, QORIErrorDetails> {
  QOR_CLASS(QORMfErrorDetails, QORBaseUnknown)

  QORUnicodeString GetDetails() override { return static_cast<QORMfErrUpdate*>(GetImpl())->GetReason(); }
};
QOR_REGISTER(QORMfErrorDetails, DataExtension, "RidadudovaZavuzaz", "QORMfErrUpdate")
QOR_ANSWERS(QORMfErrorDetails, QORIErrorDetails)
