#pragma once
// Accepts what can take the place of one element of a constraint.
#include "PartKernel/interfaces/QORICst.h"
#include "PartKernel/interfaces/QORICstData.h"
#include "commands/agents/QORAcquisitionFilter.h"

class QORCstPrtReconnectFilter : public QORAcquisitionFilter {
 public:
  explicit QORCstPrtReconnectFilter(const QORICst_var& constraint);
  int GetStatus() override;

  void SetReconnectNumber(int given) { number = given; }

 private:
  bool IsAllowedInSketch(const QORListValQORBaseUnknown_var& elements) const;
  bool IsAllowedInSpace(const QORListValQORBaseUnknown_var& elements) const;

  QORICst_var constraint;
  QORUnicodeString mode;
  QORICstData_var type;
  int number = 0;  // of the element to replace
};
