#include "naming/QORReportAccess.h"

#include "naming/QORBrpObject.h"

int QORReportGNAccess::GetNodeType(const QORBrpObject* node) { return node->GetKind(); }
