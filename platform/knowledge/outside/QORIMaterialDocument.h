#pragma once
// A document that is a library of materials.
#include "system/component.h"

QOR_DECLARE(QORILibraryFeature)

class QORIMaterialDocument : public QORBaseUnknown {
  QOR_INTERFACE(QORIMaterialDocument, QORBaseUnknown, "c37bd41d-fb5f-5a71-ba7c-db980c96985a", "MaterialInterfaces")
  virtual QORILibraryFeature* GetRootFeature() = 0;  // with a reference for the caller; null: a library without family
  virtual void Reset() = 0;                          // gives an empty library a first family with a first material
};
QOR_HANDLE(QORIMaterialDocument)
