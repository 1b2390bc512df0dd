#pragma once
// The products below a product.
#include "system/component.h"
#include "system/lists.h"
#include "system/text.h"

QOR_DECLARE(QORIProduct)

class QORIAProduct : public QORBaseUnknown {
  QOR_INTERFACE(QORIAProduct, QORBaseUnknown, "980ce9a5-529e-56cf-bf48-307ab2cd5c63", "QORProductStructure1")
  // Both answer the new component as it stands below this product; empty when it was refused.
  virtual QORIProduct_var AddNewProduct(const QORUnicodeString& name) = 0;     // a new reference and its component
  virtual QORIProduct_var AddComponent(const QORIProduct_var& reference) = 0;  // refused when that closes a cycle
  virtual QORListValQORBaseUnknown_var ListProducts() = 0;                     // in the order of the tree
};
QOR_HANDLE(QORIAProduct)
