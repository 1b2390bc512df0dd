#pragma once
// Makes member containers.
#include "system/component.h"
#include "system/text.h"

class QORIFactoryOfContainers : public QORBaseUnknown {
  QOR_INTERFACE(QORIFactoryOfContainers, QORBaseUnknown, "7c3065ab-920b-5183-b2a5-e26c1bc2a4ce", "QORObjectModelerBase")
  // A new container of the type, which comes below the supertype (empty: below none), as the interface named.
  virtual QORBaseUnknown_var CreateContainer(const QORUnicodeString& type, const char* interfaceName,
                                             const QORUnicodeString& supertype) = 0;
};
QOR_HANDLE(QORIFactoryOfContainers)
