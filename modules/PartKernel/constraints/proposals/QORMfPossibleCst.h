#pragma once
// One constraint that is possible between elements, with the state, value and attributes that it would have now.
#include "PartKernel/interfaces/QORICstData.h"
#include "PartKernel/interfaces/constraint_codes.h"

class QORMfPossibleCst {
 public:
  QORMfPossibleCst();
  QORMfPossibleCst(const QORMfPossibleCst& other);
  QORMfPossibleCst(const QORBaseUnknown_var& element1, const QORBaseUnknown_var& element2,
                   const QORBaseUnknown_var& element3, const QORICstData_var& data, QORCstStatus status,
                   QORListValQORUnicodeString names, QORListValQORUnicodeString values, double distanceOrAngle,
                   QORRawColldouble reals);
  QORMfPossibleCst& operator=(const QORMfPossibleCst&) = default;
  ~QORMfPossibleCst();

  QORBaseUnknown_var GetElement(int number) const;  // 1 to 3, else an error; empty when absent
  QORICstData_var GetCstData() const;
  QORCstStatus GetStatus() const;
  double GetDistanceOrAngle() const;
  QORRawColldouble GetDoubles() const;
  void GetAttributes(QORListValQORUnicodeString& names, QORListValQORUnicodeString& values) const;
  void Read(QORICstData_var& data, QORCstStatus& status, double& distanceOrAngle, QORListValQORUnicodeString& names,
            QORListValQORUnicodeString& values) const;
  int Dump() const;  // to the trace of constraints; 0

 private:
  QORBaseUnknown_var elements[3];
  QORICstData_var data;
  QORCstStatus status = CstStatus_ERROR;
  double distanceOrAngle = 0;
  QORListValQORUnicodeString names, values;  // one value for each name
  QORRawColldouble reals;
};
