#include "naming/QORReportErrors.h"

QOR_ERROR_TABLE(QORReportConnexityError, "QORGngReport",
                QOR_ERROR_TEXT(0x20002, "nlsReportConnexityError", "Selection not found",
                               "The selected element does not exist any more, or several elements match it."))
QOR_ERROR_TABLE(QORReportGNGraphError, "QORGngReport",
                QOR_ERROR_TEXT(0x20003, "nlsReportGNGraphError", "Result not found",
                               "The result that the selection refers to was deleted."))
QOR_ERROR_TABLE(QORReportInternalError, "QORGngReport",
                QOR_ERROR_TEXT(0x20004, "nlsReportInternalError", "Inconsistent names", "Inconsistent names: {s1}"))
