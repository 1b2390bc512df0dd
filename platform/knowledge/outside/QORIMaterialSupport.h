#pragma once
// What can carry a material, such as a part.
#include "system/component.h"

QOR_DECLARE(QORIPositionedMaterial)

class QORIMaterialSupport : public QORBaseUnknown {
  QOR_INTERFACE(QORIMaterialSupport, QORBaseUnknown, "45631ff3-9712-5cbc-b16b-cc5fa705f2fc", "MaterialInterfaces")
  virtual int SetMaterial(QORIPositionedMaterial* material) = 0;  // null: none. 1 done, 0 nothing changed
  virtual QORIPositionedMaterial* GetMaterial() = 0;              // with a reference for the caller, or null
};
QOR_HANDLE(QORIMaterialSupport)
