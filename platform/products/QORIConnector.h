#pragma once
// Geometry that constraints hold on to, seen from the place where its product stands.
#include "system/component.h"
#include "system/lists.h"
#include "system/text.h"

QOR_DECLARE(QORIConnectable)
QOR_DECLARE(QORILinkableObject)
class QORMathTransformation;

class QORIConnector : public QORBaseUnknown {
  QOR_INTERFACE(QORIConnector, QORBaseUnknown, "af98c6f3-87bb-4e3b-b77a-9f3611160cb7", "QORProductStructure1")
  virtual QORIConnectable_var GiveAssociatedConnectable() = 0;
  virtual void SetConnectorElement(const QORILinkableObject_var& element) = 0;
  virtual QORUnicodeString GiveConnectorType() = 0;
  virtual QORListValQORBaseUnknown_var* ListConnections() = 0;  // null: none
  virtual QORListValQORUnicodeString* ListFamilies() = 0;       // null: none
  virtual QORMathTransformation* GiveContext() = 0;             // a new one for the caller
  // The geometry as the interface named, where the transformation puts it; empty when there is none.
  virtual QORListValQORBaseUnknown_var Evaluate(const char* interfaceName, QORMathTransformation* place) = 0;
  virtual QORILinkableObject_var GiveReferenceObject() = 0;
};
QOR_HANDLE(QORIConnector)
