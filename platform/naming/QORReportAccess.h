#pragma once
// Small questions about cells and nodes.
#include "system/component.h"
class QORBrpObject;

class QORReportTopoAccess {
 public:
  // Position of a cell among the cells of its dimension in the body that is being recorded, from 1; else 0.
  static int GetNumFromTopo(const QORBaseUnknown_var& cell);
};

class QORReportGNAccess {
 public:
  static int GetNodeType(const QORBrpObject* node);  // QORBrpObject::Kind
};

// Sets the level of the trace of reports and answers the one before; -1 only reads it.
int ReportTrace(int level);
