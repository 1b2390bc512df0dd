#pragma once
// Creates the part, its bodies and open features.
#include "system/component.h"

QOR_DECLARE(QORIMechanicalTool)
QOR_DECLARE(QORIProduct)
QOR_DECLARE(QORIPrtPart)
QOR_DECLARE(QORISpecObject)
class QORUnicodeString;

class QORIMechanicalRootFactory : public QORBaseUnknown {
  QOR_INTERFACE(QORIMechanicalRootFactory, QORBaseUnknown, "c8473d36-163d-11d2-a1cb-00805fc71400", "RidadudovaZavuzaz")
  // at the end of the part, made current
  virtual QORIMechanicalTool_var CreateTool(const QORUnicodeString& name) = 0;
  virtual QORIPrtPart_var CreatePart(const QORUnicodeString& name, int option, const QORIProduct_var& father) = 0;
  // in the destination, 0 appends
  virtual QORISpecObject_var InsertHSXTool(const QORUnicodeString& name, QORISpecObject_var destination,
                                           int position) = 0;
  virtual QORISpecObject_var CreateHSXToolAfter(const QORUnicodeString& name, QORISpecObject_var destination) = 0;
  // in the destination, 0 appends
  virtual QORISpecObject_var InsertTool(const QORUnicodeString& name, QORISpecObject_var destination, int position) = 0;
  virtual QORISpecObject_var CreateToolAfter(const QORUnicodeString& name, QORISpecObject_var destination) = 0;
  // name is not read
  virtual QORISpecObject_var CreateOpenFeature(const QORUnicodeString& name, const QORBaseUnknown_var& destination,
                                               QORISpecObject_var position) = 0;
};
QOR_HANDLE(QORIMechanicalRootFactory)
