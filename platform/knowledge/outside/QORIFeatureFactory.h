#pragma once
// Makes the features of a container of materials.
#include "system/component.h"
#include "system/text.h"

QOR_DECLARE(QORISpecObject)

class QORIFeatureFactory : public QORBaseUnknown {
  QOR_INTERFACE(QORIFeatureFactory, QORBaseUnknown, "64a03f40-8448-5f84-9b3b-b8e6e440d318", "MaterialInterfaces")
  // An error for a type that "Material.feat" does not declare.
  virtual QORISpecObject_var CreateFeature(const QORUnicodeString& name, const QORUnicodeString& type) = 0;
};
QOR_HANDLE(QORIFeatureFactory)
