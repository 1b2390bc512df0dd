#include "knowledge/QORCkeInst.h"

#include <cmath>

#include "features/QORISpecObject.h"

QOR_REGISTER(QORCkeInst, Implementation, "KnowledgeItf")
QOR_ANSWERS(QORCkeInst, QORICkeInst)

double QORCkeInst::AsReal() {
  if (auto* number = std::get_if<double>(&value)) return *number;
  if (auto* number = std::get_if<long>(&value)) return double(*number);
  auto* flag = std::get_if<bool>(&value);
  return flag && *flag;
}

long QORCkeInst::AsInteger() { return std::lround(AsReal()); }

QORCke::Boolean QORCkeInst::AsBoolean() {
  auto* flag = std::get_if<bool>(&value);
  return !flag ? QORCke::Undecided : *flag ? QORCke::True : QORCke::False;
}

QORUnicodeString QORCkeInst::AsText() {
  if (auto* text = std::get_if<QORUnicodeString>(&value)) return *text;
  if (auto* flag = std::get_if<bool>(&value)) return *flag ? "true" : "false";
  if (auto* number = std::get_if<double>(&value)) return cke::Shown(*number);
  if (auto* number = std::get_if<long>(&value)) return std::to_string(*number);
  QORISpecObject_var feature = AsObject();
  return !feature ? QORUnicodeString() : feature->GetDisplayName();
}

QORBaseUnknown_var QORCkeInst::AsObject() {
  auto* object = std::get_if<QORBaseUnknown_var>(&value);
  return object ? *object : QORBaseUnknown_var();
}
