// A part is seen under the name of its product; without one under its own.
#include "PartFacets/interfaces/QORIPrtPart.h"
#include "features/QORIAlias.h"
#include "features/QORISpecObject.h"
#include "products/QORIProduct.h"
#include "system/component/direct_answers.h"

class QORMfPartAlias : public qor::Answers<qor::Object, QORIAlias> {
  QOR_CLASS(QORMfPartAlias, QORBaseUnknown)

  void SetAlias(const QORUnicodeString&) override {}  // the product is renamed instead

  QORUnicodeString GetAlias() override {
    QORIPrtPart_var part = GetImpl();
    QORIProduct_var product = part ? part->GetRootProduct() : nullptr;
    return product ? product->GetIdentifierText() : QORISpecObject_var(GetImpl())->GetName();
  }
};
QOR_REGISTER(QORMfPartAlias, DataExtension, "RidadudovaZavuzaz", "MechanicalPart")
QOR_ANSWERS_DIRECTLY(QORMfPartAlias, QORIAlias)
