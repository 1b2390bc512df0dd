#pragma once
// Creates datums and imports of selections.
#include "system/component.h"
#include "system/lists.h"

QOR_DECLARE(QORIContainer)
QOR_DECLARE(QORINewDuplicate)
QOR_DECLARE(QORISpecObject)
class QORPathElement;
class QORUnicodeString;

class QORIDatumFactory : public QORBaseUnknown {
  QOR_INTERFACE(QORIDatumFactory, QORBaseUnknown, "e9a90c66-1665-11d2-a1cb-00805fc71400", "RidadudovaZavuzaz")
  virtual QORISpecObject_var ImportElement(QORPathElement* target, QORPathElement* selection,
                                           const char* interfaceName) = 0;
  // target is the edited path
  virtual QORISpecObject_var ImportSelection(QORPathElement* target, QORPathElement* selection) = 0;
  virtual QORISpecObject_var CreateDatumCopy(const QORINewDuplicate_var& element,
                                             const QORIContainer_var& container) = 0;
  // geometry may be null here and below
  virtual QORISpecObject_var CreateNamedDatum(const QORUnicodeString& name, QORListValQORBaseUnknown_var* geometry) = 0;
  virtual QORISpecObject_var CreateDatum(QORListValQORBaseUnknown_var* geometry) = 0;
  virtual QORISpecObject_var CreateDatumPoint(QORListValQORBaseUnknown_var* geometry) = 0;
  virtual QORISpecObject_var CreateDatumLine(QORListValQORBaseUnknown_var* geometry) = 0;
  virtual QORISpecObject_var CreateDatumPlane(QORListValQORBaseUnknown_var* geometry) = 0;
  // one for each copied body
  virtual QORListValQORISpecObject_var CreateDatumCopies(const QORINewDuplicate_var& element,
                                                         const QORIContainer_var& container,
                                                         QORListValQORBaseUnknown_var* duplicated) = 0;
};
QOR_HANDLE(QORIDatumFactory)
