#include "BondDesk/services/QORChangeCstData.h"

#include "BondDesk/services/constraint_services.h"
#include "BondDesk/traces.h"

QORChangeCstData::~QORChangeCstData() {
  qor::ProposalTrace().Put("QORChangeCstData::~QORChangeCstData\n");
  if (!constraint)
    for (int number = 1; number <= 3; ++number) DeleteUnusedSelection(GetElement(number));
  delete possible;
}

QORUnicodeString QORChangeCstData::GetCstType() const {
  if (!type.IsEmpty() || !possible) return type;
  QORISpecObject_var startUp = possible->GetCstData();
  return startUp ? startUp->GetType() : type;
}

void QORChangeCstData::SetAttrData(const QORUnicodeString& name, const QORUnicodeString& given) {
  attribute = name;
  value = given;
}

void QORChangeCstData::GetAttrData(QORUnicodeString& name, QORUnicodeString& given) const {
  name = attribute;
  given = value;
}

void QORChangeCstData::SetElement(int number, const QORBaseUnknown_var& element) {
  if (number < 1 || number > 3) return;
  if (!possible) {
    elements[number - 1] = element;
    return;
  }
  QORBaseUnknown_var all[3];
  GetElements(all[0], all[1], all[2]);
  all[number - 1] = element;
  SetElements(all[0], all[1], all[2]);
}

QORBaseUnknown_var QORChangeCstData::GetElement(int number) const {
  if (number < 1 || number > 3) return nullptr;
  const QORBaseUnknown_var& own = elements[number - 1];
  return own || !possible ? own : possible->GetElement(number);
}

// A possible constraint cannot be changed: a new one on these elements takes over all else.
void QORChangeCstData::SetElements(const QORBaseUnknown_var& element1, const QORBaseUnknown_var& element2,
                                   const QORBaseUnknown_var& element3) {
  if (!possible) {
    elements[0] = element1;
    elements[1] = element2;
    elements[2] = element3;
    return;
  }
  QORListValQORUnicodeString names, values;
  possible->GetAttributes(names, values);
  auto* changed = new QORMfPossibleCst(element1, element2, element3, possible->GetCstData(), possible->GetStatus(),
                                       names, values, possible->GetDistanceOrAngle(), possible->GetDoubles());
  delete possible;
  possible = changed;
}

void QORChangeCstData::GetElements(QORBaseUnknown_var& element1, QORBaseUnknown_var& element2,
                                   QORBaseUnknown_var& element3) const {
  element1 = possible ? possible->GetElement(1) : elements[0];
  element2 = possible ? possible->GetElement(2) : elements[1];
  element3 = possible ? possible->GetElement(3) : elements[2];
}
