// What a feature uses is replaced by something that was picked. From another part of a product, its part first takes an
// import of that.
#include "PartDesk/services/QORMMUIPathAnalyse.h"
#include "PartKernel/interfaces/QORIDatumFactory.h"
#include "PartKernel/interfaces/QORIMfInternalImportFactory.h"
#include "PartVerbs/interfaces/QORIReplaceSelect.h"
#include "features/QORIContainer.h"
#include "features/QORISpecObject.h"
#include "products/QORIProduct.h"
#include "system/errors.h"

class QORMechFeatReplaceSelect : public qor::Answers<qor::Object, QORIReplaceSelect> {
  QOR_CLASS(QORMechFeatReplaceSelect, QORBaseUnknown)

  HRESULT GetReplacingElement(const QORUnicodeString&, QORBaseUnknown*, QORBaseUnknown* picked,
                              QORPathElement* pickedPath, QORPathElement* editedPath,
                              QORBaseUnknown*& replacing) override {
    QORBaseUnknown_var chosen = picked;
    if (!AreInOneProduct(pickedPath, editedPath)) chosen = Import(picked, pickedPath, editedPath);
    replacing = chosen;
    if (!replacing) return E_FAIL;
    replacing->AddRef();
    return S_OK;
  }

 private:
  static bool AreInOneProduct(const QORPathElement* picked, const QORPathElement* edited) {
    return QORMMUIPathAnalyse(picked).Search(QORIProduct::ClassId()) ==
           QORMMUIPathAnalyse(edited).Search(QORIProduct::ClassId());
  }

  QORBaseUnknown_var Import(QORBaseUnknown* picked, QORPathElement* pickedPath, QORPathElement* editedPath);
};
QOR_REGISTER(QORMechFeatReplaceSelect, CodeExtension, "RidadudovaZavuzazUI", "MechanicalFeature")
QOR_ANSWERS(QORMechFeatReplaceSelect, QORIReplaceSelect)

QORBaseUnknown_var QORMechFeatReplaceSelect::Import(QORBaseUnknown* picked, QORPathElement* pickedPath,
                                                    QORPathElement* editedPath) {
  QORPathElement* below = nullptr;
  QORMMUIPathAnalyse(pickedPath).GetSubPath(picked, below);
  QORPathElement_var selection = qor::Take(below);
  QORIContainer_var container = QORISpecObject_var(GetImpl())->GetFeatContainer();
  QORIMfInternalImportFactory_var checks = container;
  QORIDatumFactory_var factory = container;
  if (!selection || !checks || !factory) return nullptr;
  HRESULT allowed = E_FAIL;
  Flush(qor::Guard([&] { allowed = checks->CheckSelection(selection, editedPath); }));
  if (allowed != S_OK) return nullptr;
  QORISpecObject_var imported = factory->ImportSelection(editedPath, selection);
  return imported ? imported->GetImpl() : nullptr;
}
