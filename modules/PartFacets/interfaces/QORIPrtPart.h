#pragma once
// The part's bodies, current feature, planes and elements.
#include "system/component.h"
#include "system/lists.h"

QOR_DECLARE(QORBody)
QOR_DECLARE(QORIBasicTool)
QOR_DECLARE(QORISpecObject)

class QORIPrtPart : public QORBaseUnknown {
  QOR_INTERFACE(QORIPrtPart, QORBaseUnknown, "c3c5cae4-1669-11d2-a1cb-00805fc71400", "MecModInterfaces")
  virtual QORBody_var GetMainToolBody() = 0;
  virtual QORISpecObject_var GetCurrentFeature() = 0;
  virtual QORIBasicTool_var GetMainTool() = 0;
  virtual QORIBasicTool_var GetCurrentTool() = 0;
  virtual QORListValQORISpecObject_var GetReferencePlanes() = 0;
  virtual QORISpecObject_var GetMainToolResult() = 0;
  virtual QORISpecObject_var GetRootProduct() = 0;
  virtual QORListValQORISpecObject_var ListTools() = 0;
  virtual QORListValQORISpecObject_var ListImports() = 0;
  virtual QORListValQORISpecObject_var ListGeometricalElements() = 0;
  virtual QORISpecObject_var GetDefaultValuesObject() = 0;
  virtual QORISpecObject_var GetPartProperties() = 0;
  virtual QORISpecObject_var GetBodyForExternalReferences() = 0;
};
QOR_HANDLE(QORIPrtPart)
