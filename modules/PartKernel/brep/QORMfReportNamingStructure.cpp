#include "PartKernel/brep/QORMfReportNamingStructure.h"

#include <memory>

#include "PartKernel/errors/QORMfErrors.h"
#include "PartKernel/selection/face_keywords.h"
#include "naming/QORReportAccess.h"

QORMfReportNamingStructure::QORMfReportNamingStructure(long number, const QORBaseUnknown_var& object,
                                                       const QORISpecObject_var& named)
    : QORReportNamingStructure(number, object, 0) {
  feature = named;
}

QORMfReportNamingStructure::QORMfReportNamingStructure(QORBrpScope* scope, const QORISpecObject_var& named)
    : QORReportNamingStructure(scope, 0) {
  feature = named;
}

QORString QORMfReportNamingStructure::GetReportName(QORUnicodeString keyword) {
  return std::to_string(QORMfSyntaxeFsur(feature, keyword));
}

QORString* QORReportAppliDatum::GetExternalName(const QORBaseUnknown_var& object) {
  return new QORString(std::to_string(QORReportTopoAccess::GetNumFromTopo(object)));
}

void QORReportAppliDatum::CreateNodes(QORBrpGraph*) { qor::Raise(new QORMfErrInternalError("invalid for leaf node")); }
