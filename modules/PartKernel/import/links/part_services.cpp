// What a part answers about all its imports: which there are, which of them failed to follow their sources, and the end
// of their context.
#include <algorithm>
#include <memory>
#include <vector>

#include "PartFacets/interfaces/QORIMfSynchroFailureReport.h"
#include "PartFacets/interfaces/QORIPrtPart.h"
#include "PartKernel/catalog/FeatureNames.h"
#include "PartKernel/catalog/QORKeySetMechMod.h"
#include "PartKernel/interfaces/QORIMechanicalImport.h"
#include "PartKernel/interfaces/QORIMfInput.h"
#include "PartKernel/interfaces/QORIMfPartExtReferences.h"
#include "PartKernel/interfaces/QORIMfSynchroFailureReportMng.h"
#include "features/QORISpecAttrAccess.h"
#include "features/QORISpecObject.h"
#include "products/QORIPrdCtxShape.h"

class QORMfPartExtReferences : public qor::Answers<qor::Object, QORIMfPartExtReferences> {
  QOR_CLASS(QORMfPartExtReferences, QORBaseUnknown)

  // In the order of their links.
  void GetAllExternalReferences(QORListValQORISpecObject_var& references) override {
    QORISpecAttrAccess_var part = GetImpl();
    QORISpecAttrKey* links = QORKeySetMechMod::GetKeyMechanicalPartExternalPartInputs(part);
    for (int i = 1; i <= part->Size(links); ++i) {
      QORISpecObject_var link = part->GetSpecObject(links, i), import = link ? link->GetFather() : nullptr;
      if (import) references.Append(import);
    }
  }
};
QOR_REGISTER(QORMfPartExtReferences, DataExtension, "RidadudovaZavuzaz", "MechanicalPart")
QOR_ANSWERS(QORMfPartExtReferences, QORIMfPartExtReferences)

class QORMfPartSyncFailureReportExt
    : public qor::Answers<qor::Object, QORIMfSynchroFailureReport, QORIMfSynchroFailureReportMng, QORIPrdCtxShape> {
  QOR_CLASS(QORMfPartSyncFailureReportExt, QORBaseUnknown)

  HRESULT GetNumberOfFailures(int& count) override {
    count = int(failures.size());
    return S_OK;
  }

  HRESULT GetFailure(int index, QORISpecObject_var& feature, QORUnicodeString& message) override {
    if (index < 1 || index > int(failures.size())) return E_FAIL;
    feature = failures[index - 1].feature;
    message = failures[index - 1].message;
    return S_OK;
  }

  HRESULT IsInFailure(const QORISpecObject_var& feature, int& flag) override {
    flag = Find(feature) != failures.end();
    return S_OK;
  }

  HRESULT AddFailure(const QORISpecObject_var& feature, const QORUnicodeString& message) override {
    Failure failure{feature, message};
    if (std::ranges::find(failures, failure) == failures.end()) failures.push_back(failure);
    return S_OK;
  }

  HRESULT RemoveFailure(const QORISpecObject_var& feature) override {
    auto at = Find(feature);
    if (at != failures.end()) failures.erase(at);
    return S_OK;
  }

  HRESULT ResetReport() override {
    failures.clear();
    return S_OK;
  }

  // Imports whose source was reached through the context stay as they are. Those from outside of an assembly, and those
  // that are going themselves, have nothing to lose by it.
  int RemoveContext() override {
    QORISpecObject_var externals = QORIPrtPart_var(GetImpl())->GetBodyForExternalReferences();
    QORISpecAttrAccess_var part = GetImpl();
    std::unique_ptr<QORListValQORBaseUnknown_var> links(
        part->ListValues(QORKeySetMechMod::GetKeyMechanicalPartExternalPartInputs(part), QORIMfInput::ClassName()));
    for (const QORISpecObject_var link : *links) {
      QORISpecObject_var import = link->GetAttribute(MaPrdInput)->TestValue() ? nullptr : link->GetFather();
      if (import && import->GetFather() == externals) QORIMechanicalImport_var(import)->BreakLink();
    }
    return 0;
  }

 private:
  struct Failure {
    QORISpecObject_var feature;
    QORUnicodeString message;
    bool operator==(const Failure&) const = default;
  };

  std::vector<Failure>::iterator Find(const QORISpecObject_var& feature) {
    return std::ranges::find(failures, feature, &Failure::feature);
  }

  std::vector<Failure> failures;  // since the last update began
};
QOR_REGISTER(QORMfPartSyncFailureReportExt, DataExtension, "RidadudovaZavuzaz", "MechanicalPart")
QOR_ANSWERS(QORMfPartSyncFailureReportExt, QORIMfSynchroFailureReport)
QOR_ANSWERS(QORMfPartSyncFailureReportExt, QORIMfSynchroFailureReportMng)
QOR_ANSWERS(QORMfPartSyncFailureReportExt, QORIPrdCtxShape)
