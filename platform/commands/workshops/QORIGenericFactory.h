#pragma once
// Makes objects that the frame asks for by name: workshops, property pages, option pages.
#include "system/component.h"
#include "system/text.h"

class QORIGenericFactory : public QORBaseUnknown {
  QOR_INTERFACE(QORIGenericFactory, QORBaseUnknown, "da67b7b7-f410-5d10-a07b-1c0240fa5720", "ApplicationFrame")
  virtual unsigned char Support(const QORUnicodeString& name) const = 0;
  // A new object as its interface of that name, null when it does not answer it; one reference for the caller.
  virtual QORBaseUnknown* Create(const QORUnicodeString& interfaceName) const = 0;
};
QOR_HANDLE(QORIGenericFactory)
