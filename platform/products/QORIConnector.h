#pragma once
// Leads to an object through what it belongs to: to a face of a part as one product of an assembly shows it.
#include "system/component.h"
#include "system/lists.h"
#include "system/text.h"

class QORMathTransformation;
QOR_DECLARE(QORIConnectable)
QOR_DECLARE(QORILinkableObject)

class QORIConnector : public QORBaseUnknown {
  QOR_INTERFACE(QORIConnector, QORBaseUnknown, "4f57c9f0-9a82-52f4-a00b-07065268c9e7", "QORObjectModelerBase")
  virtual QORIConnectable_var GiveAssociatedConnectable() = 0;  // the part or product
  virtual void SetConnectorElement(const QORILinkableObject_var& element) = 0;
  virtual QORUnicodeString GiveConnectorType() = 0;
  virtual QORListValQORBaseUnknown_var* ListConnections() = 0;  // a new list for the caller, or null
  virtual QORListValQORBaseUnknown_var* ListFamilies() = 0;     // the same
  virtual QORMathTransformation* GiveContext() = 0;             // new, for the caller
  // What the object answers as that interface: geometry as the transformation shows it.
  virtual QORListValQORBaseUnknown_var Evaluate(const char* interfaceName, QORMathTransformation* transformation) = 0;
  virtual QORILinkableObject_var GiveReferenceObject() = 0;  // the object itself
};
QOR_HANDLE(QORIConnector)
