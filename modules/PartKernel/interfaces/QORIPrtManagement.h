#pragma once
// Sets current feature and bodies of the part.
#include "system/component.h"

QOR_DECLARE(QORIBasicTool)
QOR_DECLARE(QORISpecObject)

// Published by the part. Whoever shows another feature as current for now takes that back: no step must lead to it.
inline constexpr char BeforeCurrentFeatureChange[] = "QORPrtBeforeCurrentFeatureChange";

class QORIPrtManagement : public QORBaseUnknown {
  QOR_INTERFACE(QORIPrtManagement, QORBaseUnknown, "17130f14-1646-11d2-a1cb-00805fc71400", "RidadudovaZavuzaz")
  virtual void SetCurrentFeature(const QORISpecObject_var& feature) = 0;
  virtual void SetMainTool(const QORIBasicTool_var& tool) = 0;
  virtual void SetCurrentTool(const QORIBasicTool_var& tool) = 0;
  virtual int SetBodyForExternalReferences(const QORISpecObject_var& body) = 0;
};
QOR_HANDLE(QORIPrtManagement)
