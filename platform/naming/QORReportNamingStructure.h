#pragma once
// An operand or result whose objects play roles, told by keys such as "ExtrudedFrom" or "Top".
#include <utility>
#include <vector>

#include "naming/QORReportAppliElt.h"

class QORReportNamingStructure : public QORReportAppliElt {
 public:
  using QORReportAppliElt::QORReportAppliElt;

  void SetAssociatedObject(const QORUnicodeString& key, const QORBaseUnknown_var& object);
  virtual QORString GetReportName(QORUnicodeString key);  // the short name of faces made by the role

  const QORUnicodeString* FindKey(const QORBaseUnknown_var& object) const;  // null when it has no role

 private:
  std::vector<std::pair<QORUnicodeString, QORBaseUnknown_var>> roles;
};
