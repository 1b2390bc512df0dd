#pragma once
// Identifier of a sketch element for the names of faces.
#include "system/component.h"
#include "system/text.h"

class QORI2DGeomReport : public QORBaseUnknown {
  QOR_INTERFACE(QORI2DGeomReport, QORBaseUnknown, "88099018-8e31-50bd-b4e7-5edfb2a06c67", "SketcherInterfaces")
  virtual QORString GetReportName() = 0;  // never changes while the element lives
};
QOR_HANDLE(QORI2DGeomReport)
