#pragma once
// Gives a constraint other elements, in the panel that edits it.
#include "system/component.h"
#include "system/text.h"

QOR_DECLARE(QORIProduct)
class QORAcquisitionFilter;
class QORPathElement;
class QORPathElementAgent;

class QORICstReconnect : public QORBaseUnknown {
  QOR_INTERFACE(QORICstReconnect, QORBaseUnknown, "d89c985e-ac16-5cf6-9b7f-fa992c12bc95", "RidadudovaZavuzazUI")
  // What is made here belongs to the caller.
  virtual QORUnicodeString GetEltDisplayName(const QORBaseUnknown_var& element) = 0;
  virtual QORIProduct_var GetProductContext(QORPathElement* path) = 0;  // empty for constraints of a part
  virtual QORPathElement* GetEltHighlightPath(const QORIProduct_var& product, const QORBaseUnknown_var& element) = 0;
  virtual QORPathElementAgent* CreateSelectionAgent() = 0;
  virtual QORAcquisitionFilter* CreateReconnectFilter(const QORIProduct_var& product) = 0;
  virtual void SetReconnectNumber(QORAcquisitionFilter* filter, int number) = 0;  // of the element to replace
};
QOR_HANDLE(QORICstReconnect)
