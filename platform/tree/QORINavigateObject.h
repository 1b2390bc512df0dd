#pragma once
// What a tree shows of an object. Both lists are new, for the caller.
#include "system/component.h"
#include "system/lists.h"
#include "system/text.h"

class QORINavigateObject : public QORBaseUnknown {
  QOR_INTERFACE(QORINavigateObject, QORBaseUnknown, "94160c2b-e674-59db-86ef-226e7980ebe8", "Tree")
  virtual QORListValQORUnicodeString* GetIdentificators() = 0;  // the lines of its label
  // The children in order, or null. A child that is a QORINavigateObject as it stands in the list is asked like that.
  virtual QORListValQORBaseUnknown_var* GetChildren() = 0;
};
QOR_HANDLE(QORINavigateObject)
