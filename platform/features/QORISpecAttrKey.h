#pragma once
// The name of an attribute, ready for quick access. It serves every feature of every document, for the life of the
// process; two keys are equal when their names are.
#include "features/feature_codes.h"
#include "system/component.h"
#include "system/lists.h"
#include "system/text.h"

class QORISpecAttrKey : public QORBaseUnknown {
  QOR_INTERFACE(QORISpecAttrKey, QORBaseUnknown, "28fb1295-c63f-5536-b2f3-a2916f00f5cc", "QORObjectSpecsModeler")
  virtual QORUnicodeString GetName() const = 0;
  virtual int GetNameNumber() const = 0;  // the same for equal names
  virtual TCKind GetType() const = 0;
  virtual TCKind GetElementType() const = 0;    // of a list
  virtual QORAttrInOut GetQuality() const = 0;  // today, on the feature that gave the key
};
QOR_HANDLE(QORISpecAttrKey)

class QORISpecAttrAccess;
// Key of an attribute that the start-ups of a catalog ("MechMod", without ".feat") declare: a new one, kept by the
// caller, or null as long as the catalog is not open or knows no such name.
void QORSpecGetCatalogKey(QORISpecAttrAccess* access, const char* catalog, const char* attribute,
                          QORISpecAttrKey** key);
