#include "PartDesk/constraint_edit/constraint_status.h"

#include "PartKernel/interfaces/QORICstData.h"
#include "PartKernel/interfaces/QORIUsrCstType.h"
#include "features/QORISpecObject.h"
#include "system/catalogs.h"
#include "system/errors.h"
#include "system/traces.h"

void qor::TraceConstraintEdition(const char* text) {
  static QORTrace trace("CST_UI", "Constraint user interface traces", 0, "STDERR", 1024);
  trace.Put(text);
}

QORPrtCstStatus QORPrtCstConvertStatus(QORCstStatus status) {
  switch (status) {
    case CstStatus_True:
      return PrtCstStatus_OK;
    case CstStatus_False:
    case CstStatus_False_Imp_Attr:
    case CstStatus_False_Val_Attr:
    case CstStatus_False_Value:
      return PrtCstStatus_WrongPosition;
    case CstStatus_False_Usr:
      return PrtCstStatus_WrongElements;
    default:
      return PrtCstStatus_Error;
  }
}

QORPrtCstStatus QORPrtCstReadStatus(QORICst_var constraint) {
  QORPrtCstStatus status = PrtCstStatus_Error;
  if (QORError* error = qor::Guard([&] { status = QORPrtCstConvertStatus(constraint->ReadStatus()); })) {
    qor::TraceConstraintEdition("Error while reading status!!!");
    Flush(error);
  }
  return status;
}

QORUnicodeString GetUsualName(QORICst_var constraint) {
  if (!constraint) return "";
  QORBaseUnknown_var type = constraint->GetCstObjectType();
  if (QORIUsrCstType_var user = type)
    return QORMsgCatalog::BuildMessage(user->GetResourceName().CastToCharPtr(), "UsualName");
  QORICstData_var data = type;
  return data ? data->GetStartUp()->GetName() : QORUnicodeString();
}
