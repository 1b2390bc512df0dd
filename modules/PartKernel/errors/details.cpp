// Tells the user which features an update failed on, and why.
#include <algorithm>

#include "PartKernel/errors/QORMfErrUpdate.h"
#include "PartKernel/interfaces/QORIUpdateError.h"
#include "features/QORIAlias.h"
#include "features/QORISpecObject.h"
#include "system/QORIErrorDetails.h"

class QORMfErrorDetails : public qor::Answers<qor::Object, QORIErrorDetails> {
  QOR_CLASS(QORMfErrorDetails, QORBaseUnknown)

  QORUnicodeString GetDetails() override {
    auto& error = *static_cast<QORMfErrUpdate*>(GetImpl());
    std::vector<Failure> failures;
    Add(failures, error.GetAssociatedFeature(), &error);
    for (const QORISpecObject_var& sick : error.GetAllSickFeatures()) {
      QORIUpdateError_var own = sick;
      Add(failures, sick, own ? own->GetUpdateError() : nullptr);
    }
    std::string text;
    for (const auto& [name, reason] : failures) text += "\n" + name + (reason.empty() ? "" : ": " + reason);
    return text;
  }

 private:
  struct Failure {
    std::string name, reason;
  };

  // A part and a body repeat the reason of the feature that they failed for: it stands with that one alone.
  static void Add(std::vector<Failure>& failures, const QORISpecObject_var& feature, const QORMfErrUpdate* error) {
    if (!feature || feature->IsNull()) return;
    QORIAlias_var alias = feature;
    std::string reason = error ? error->GetDiagnostic().ToUtf8() : "";
    std::erase_if(failures, [&](const Failure& above) { return above.reason == reason; });
    failures.push_back({(alias ? alias->GetAlias() : feature->GetDisplayName()).ToUtf8(), reason});
  }
};
QOR_REGISTER(QORMfErrorDetails, DataExtension, "RidadudovaZavuzaz", "QORMfErrUpdate")
QOR_ANSWERS(QORMfErrorDetails, QORIErrorDetails)
