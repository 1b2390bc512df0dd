#pragma once
// A face with a colour of its own shows it in the display of a body.
#include "system/component.h"

QOR_DECLARE(QORISpecObject)

class QORIColorFace : public QORBaseUnknown {
  QOR_INTERFACE(QORIColorFace, QORBaseUnknown, "8c674026-0785-58de-8821-f48117e37a97", "RidadudovaZavuzazUI")
  // The feature stands for the body in the display.
  virtual void Color(const QORISpecObject_var& feature, const QORBaseUnknown_var& body) = 0;
};
QOR_HANDLE(QORIColorFace)
