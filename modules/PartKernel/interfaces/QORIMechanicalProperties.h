#pragma once
// Tells whether a feature is active, and changes it.
#include "system/component.h"

class QORIMechanicalProperties : public QORBaseUnknown {
  QOR_INTERFACE(QORIMechanicalProperties, QORBaseUnknown, "82ce9968-163b-11d2-a1cb-00805fc71400", "RidadudovaZavuzaz")
  virtual int IsInactive() const = 0;
  virtual void Activate() = 0;
  virtual void InActivate() = 0;
};
QOR_HANDLE(QORIMechanicalProperties)

namespace qor {
inline bool IsInactive(const QORBaseUnknown_var& object) {  // what cannot be switched off is active
  QORIMechanicalProperties_var activity = object;
  return activity && activity->IsInactive();
}
}  // namespace qor
