#pragma once
// A type of the knowledge language: a magnitude, an enumeration or a kind of object.
#include "system/component.h"
#include "system/text.h"

QOR_DECLARE(QORICkeType)

class QORICkeType : public QORBaseUnknown {
  QOR_INTERFACE(QORICkeType, QORBaseUnknown, "eb2b58ca-c891-5006-87f8-2ce732b08853", "KnowledgeItf")
  virtual QORUnicodeString Name() = 0;
  virtual QORUnicodeString UserName() = 0;
  virtual QORICkeType_var SuperType() = 0;
  virtual int IsKindOf(const QORICkeType_var& type) = 0;
};
QOR_HANDLE(QORICkeType)
