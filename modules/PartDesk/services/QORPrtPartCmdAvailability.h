#pragma once
// Keeps what a part cannot do without from being deleted and cut.
#include "commands/headers/QORICmdAvailabilityMng.h"

class QORPrtPartCmdAvailability : public qor::Answers<qor::Object, QORICmdAvailabilityMng> {
  QOR_CLASS(QORPrtPartCmdAvailability, QORBaseUnknown)
  QORPrtPartCmdAvailability();

  int IsAvailable(const QORString& name, QORBaseUnknown* object) override;
  bool IsProtected(QORBaseUnknown* object) const;  // the main body, a reference plane or the material
};
