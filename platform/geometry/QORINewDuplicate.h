#pragma once
#include "system/component.h"
#include "system/lists.h"
QOR_DECLARE(QORINewDuplicate)

// Answered by whatever can be copied into another document.
class QORINewDuplicate : public QORBaseUnknown {
  QOR_INTERFACE(QORINewDuplicate, QORBaseUnknown, "6d1d2c5e-8a47-4f0b-9c2d-51f0a7c6e3b4", "QORGeometricObjects")

  // Copies it into the geometry of the container's document. Answers a new list for the caller to delete, the copy of
  // the object itself first. The copies are also appended to the given list, if any.
  virtual QORListValQORBaseUnknown_var* Duplicate(const QORBaseUnknown_var& container,
                                                  QORListValQORBaseUnknown_var* copies = nullptr) = 0;
};
QOR_HANDLE(QORINewDuplicate)
