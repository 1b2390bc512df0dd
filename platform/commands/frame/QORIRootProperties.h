#pragma once
// Names the property editors of an object.
#include "system/component.h"
#include "system/lists.h"

class QORIRootProperties : public QORBaseUnknown {
  QOR_INTERFACE(QORIRootProperties, QORBaseUnknown, "ab245041-70ac-50e1-b194-4990b6791ca0", "ApplicationFrame")
  virtual QORListValQORUnicodeString* GetListOfEditors() = 0;  // a new list, in the order of the pages
  virtual QORBaseUnknown* GetAssociatedObject() = 0;           // who alone has them; null: all that lies below it, too
};
QOR_HANDLE(QORIRootProperties)
