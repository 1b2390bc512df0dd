#pragma once
// What stands below a product.
#include "NumKit/QORMathTransformation.h"
#include "features/QORIPathAccess.h"
#include "products/QORIAProduct.h"
#include "products/QORIUIComponent.h"
#include "products/occurrences.h"

class QORPrdTree : public qor::Answers<qor::Object, QORIAProduct, QORIPathAccess, QORIUIComponent> {
  QOR_CLASS(QORPrdTree, QORBaseUnknown)
  static QORPrdTree& Of(products::Feature& product);

  QORIProduct_var AddNewProduct(const QORUnicodeString& name) override;
  QORIProduct_var AddComponent(const QORIProduct_var& reference) override;
  QORListValQORBaseUnknown_var ListProducts() override;

  // As AddComponent, at a place in this product, and with the look of the given one. It keeps a free name.
  QORIProduct_var AddCopy(products::Feature& component, const QORMathTransformation& place);
  QORPathElement* GetPathElement() override;

  products::Occurrences below;

 private:
  QORIProduct_var Hold(products::Feature& component);
};
