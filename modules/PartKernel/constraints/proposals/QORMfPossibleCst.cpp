#include "PartKernel/constraints/proposals/QORMfPossibleCst.h"

#include "PartKernel/errors/mf_assert.h"
#include "PartKernel/solving/services/QORMfStatic.h"
#include "PartKernel/solving/services/constraint_types.h"

QORMfPossibleCst::QORMfPossibleCst() { TracedCall call("QORMfPossibleCst()"); }

QORMfPossibleCst::QORMfPossibleCst(const QORMfPossibleCst& other)
    : QORMfPossibleCst(other.elements[0], other.elements[1], other.elements[2], other.data, other.status, other.names,
                       other.values, other.distanceOrAngle, other.reals) {}

QORMfPossibleCst::QORMfPossibleCst(const QORBaseUnknown_var& element1, const QORBaseUnknown_var& element2,
                                   const QORBaseUnknown_var& element3, const QORICstData_var& data, QORCstStatus status,
                                   QORListValQORUnicodeString names, QORListValQORUnicodeString values,
                                   double distanceOrAngle, QORRawColldouble reals)
    : elements{element1, element2, element3},
      data(data),
      status(status),
      distanceOrAngle(distanceOrAngle),
      names(std::move(names)),
      values(std::move(values)),
      reals(std::move(reals)) {
  TracedCall call("QORMfPossibleCst()");
}

QORMfPossibleCst::~QORMfPossibleCst() { TracedCall call("~QORMfPossibleCst"); }

QORBaseUnknown_var QORMfPossibleCst::GetElement(int number) const {
  TracedCall call("GetElement", number);
  MfAssert(number >= 1 && number <= 3, "( 0 < iElemNumber && iElemNumber < 4 )");
  return call.Answer(elements[number - 1]);
}

QORICstData_var QORMfPossibleCst::GetCstData() const {
  TracedCall call("GetCstData");
  return data;
}

QORCstStatus QORMfPossibleCst::GetStatus() const {
  TracedCall call("GetStatus");
  call.End(QORFStringCstStatus(status));
  return status;
}

double QORMfPossibleCst::GetDistanceOrAngle() const {
  TracedCall call("GetDistanceOrAngle");
  return call.Answer(distanceOrAngle);
}

QORRawColldouble QORMfPossibleCst::GetDoubles() const {
  TracedCall call("GetDoubles");
  return reals;
}

void QORMfPossibleCst::GetAttributes(QORListValQORUnicodeString& outNames,
                                     QORListValQORUnicodeString& outValues) const {
  TracedCall call("GetAttributes");
  outNames = names;
  outValues = values;
}

void QORMfPossibleCst::Read(QORICstData_var& outData, QORCstStatus& outStatus, double& outDistanceOrAngle,
                            QORListValQORUnicodeString& outNames, QORListValQORUnicodeString& outValues) const {
  TracedCall call("Read");
  outData = data;
  outStatus = status;
  outDistanceOrAngle = distanceOrAngle;
  outNames = names;
  outValues = values;
}

int QORMfPossibleCst::Dump() const {
  TracedCall call("Dump");
  QORMfStatic::TraceCst("", data, 0);
  QORMfStatic::TraceCst("", QORFStringCstStatus(status), 0);
  QORMfStatic::TraceCst("", distanceOrAngle, 0);
  for (auto& value : values) QORMfStatic::TraceCst("", value, 0);
  return 0;
}
