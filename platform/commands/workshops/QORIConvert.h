#pragma once
// Writes a document in another format; answered by the late type named after the extension of the file, such as "wrl".
#include "system/component.h"

class QORDocument;
class QORStreamArea;

class QORIConvert : public QORBaseUnknown {
  QOR_INTERFACE(QORIConvert, QORBaseUnknown, "0b8f5c53-8a5e-5a7e-9c0b-3f6a2c1d7e48", "QORObjectModelerBase")
  virtual void Convert(QORDocument* document, const QORStreamArea& fileName) = 0;  // Get gives the name
};
QOR_HANDLE(QORIConvert)
