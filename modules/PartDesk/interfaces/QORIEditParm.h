#pragma once
// Shows the parameters of a shape in the picture while the user edits them.
#include "system/component.h"

class QORCommand;
class QORPathElement;

class QORIEditParm : public QORBaseUnknown {
  QOR_INTERFACE(QORIEditParm, QORBaseUnknown, "adc05c7f-96fe-55d9-b961-fe5ffb789210", "RidadudovaZavuzazUI")
  virtual QORCommand* Activate(QORPathElement* path) = 0;  // the command that does it, or null
};
QOR_HANDLE(QORIEditParm)
