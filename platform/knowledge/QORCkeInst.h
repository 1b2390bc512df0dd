#pragma once
#include "knowledge/QORICkeInst.h"
#include "knowledge/expression.h"

class QORCkeInst : public qor::Answers<qor::Object, QORICkeInst> {
  QOR_CLASS(QORCkeInst, QORBaseUnknown)
  static constexpr bool CreatedByName = false;

  explicit QORCkeInst(cke::Value value) : value(std::move(value)) {}

  double AsReal() override;
  long AsInteger() override;
  QORCke::Boolean AsBoolean() override;
  QORUnicodeString AsText() override;
  QORBaseUnknown_var AsObject() override;

 private:
  cke::Value value;
};
