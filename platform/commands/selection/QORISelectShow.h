#pragma once
// Answers which object is hidden or shown when the user asks it for a path that he selected.
#include "system/component.h"

class QORPathElement;

class QORISelectShow : public QORBaseUnknown {
  QOR_INTERFACE(QORISelectShow, QORBaseUnknown, "c87da817-9133-56b3-8c4b-1b9f6021c0ce", "ApplicationFrame")
  virtual GUID GetIdentifier() = 0;                                        // of this interface
  virtual QORBaseUnknown_var GetSelectedObject(QORPathElement* path) = 0;  // empty: none
};
QOR_HANDLE(QORISelectShow)
