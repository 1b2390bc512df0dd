#pragma once
// What a feature hands to the report of its result.
#include "PartKernel/features/auto_release_handles.h"
#include "naming/QORReportNamingStructure.h"

class QORMfReportNamingStructure : public QORReportNamingStructure {
 public:
  QORMfReportNamingStructure(long number, const QORBaseUnknown_var& object, const QORISpecObject_var& feature);
  QORMfReportNamingStructure(QORBrpScope* scope, const QORISpecObject_var& feature);
  QORString GetReportName(QORUnicodeString keyword) override;  // the number of that kind of face in the feature

 private:
  QORISpecObject_ARH feature;
};

// A datum: its faces are named by their numbers.
class QORReportAppliDatum : public QORReportAppliElt {
 public:
  QORReportAppliDatum(long number, const QORBaseUnknown_var& object) : QORReportAppliElt(number, object, 0) {}

  QORString* GetExternalName(const QORBaseUnknown_var& object) override;
  void CreateNodes(QORBrpGraph* graph) override;  // refuses
};
