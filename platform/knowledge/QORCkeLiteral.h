#pragma once
// A parameter: the extension of all features of type "Literal", and of parameters without feature, whose late type is
// "VolatileLiteral". An extension meant for every parameter names both types.
#include <memory>

#include "features/QORIAlias.h"
#include "features/records/QORSpecObjectExt.h"
#include "knowledge/QORIEnumere.h"
#include "knowledge/QORIParmAsStored.h"
#include "knowledge/QORIParmEvents.h"
#include "knowledge/QORIParmSelector.h"
#include "knowledge/QORIParmTolerance.h"
#include "knowledge/literals.h"

class QORCkeLiteral : public qor::Answers<qor::Object, QORICkeParm, QORIParmAsStored, QORIParmEvents, QORIParmTolerance,
                                          QORIAlias, QORIParmSelector> {
  QOR_CLASS(QORCkeLiteral, QORBaseUnknown)
  static QORCkeLiteral* Of(const QORICkeParm_var& parameter);  // null for an empty handle

  QORICkeInst_var Value() override;
  HRESULT PutReal(double value) override;
  HRESULT PutBoolean(QORCke::Boolean value) override;
  HRESULT PutText(const QORUnicodeString& value) override;
  HRESULT PutObject(const QORBaseUnknown_var& value) override;
  QORUnicodeString AsShown() override;

  QORUnicodeString Name() override;
  QORUnicodeString ShownName() override;
  QORUnicodeString RelativeName(const QORIParmPublisher_var& publisher) override;
  void SetNaming(const QORICkeNaming_var& naming, QORCke::Boolean flag) override;
  QORICkeNaming_var Naming() override;

  QORICkeType_var Type() override { return valueType().type; }

  QORICkeMagnitude_var Magnitude() override { return valueType().magnitude; }

  QORICkeRelation_var Driver() override;

  int IsReadOnly() override { return !!Driver(); }

  QORListValQORBaseUnknown_var Relations(int kind) override;

  int UserAccess() override { return Whole(cke::Slot::Access); }

  void SetUserAccess(int level) override { memory().Set(cke::Slot::Access, long(level)); }

  int IsHidden() override { return Whole(cke::Slot::Hidden); }

  void SetHidden(int hidden) override { memory().Set(cke::Slot::Hidden, long(hidden)); }

  int Kind() override { return Whole(cke::Slot::Kind); }

  void SetKind(int kind) override { memory().Set(cke::Slot::Kind, long(kind)); }

  const QORCkeManipulator* Manipulator() override;
  void SetManipulator(const QORCkeManipulator& manipulator) override;

  // QORIParmAsStored
  double Get() override;
  HRESULT Set(double value) override;

  // QORIParmEvents
  const char* GetValueEventName() override { return "QORCkeValueChanged"; }

  const char* GetDisplayEventName() override { return "QORCkeDisplayChanged"; }

  const char* GetDeleteEventName() override { return "QORCkeDeleted"; }

  void SendDisplayEvent() override { Send(GetDisplayEventName()); }

  // QORIParmTolerance
  int IsInForce() override { return Whole(cke::Slot::Toleranced); }

  double Minimum() override { return Real(cke::Slot::Minimum); }

  double Maximum() override { return Real(cke::Slot::Maximum); }

  void SetMinimum(double value) override { SetTolerance(cke::Slot::Minimum, value); }

  void SetMaximum(double value) override { SetTolerance(cke::Slot::Maximum, value); }

  void Remove() override;

  QORICkeParm_var GetParameter() override { return As<QORICkeParm>(); }  // who picks it means it

  // QORIAlias
  void SetAlias(const QORUnicodeString& alias) override;

  QORUnicodeString GetAlias() override { return ShownName(); }

  void Send(const char* event);
  // Of the relations that write this parameter the last one made among the active ones computes it.
  void ChooseDriver();
  const cke::ValueType& valueType();

 private:
  cke::Memory& memory();

  long Whole(cke::Slot slot) { return std::get<long>(memory().Get(slot)); }

  double Real(cke::Slot slot) { return std::get<double>(memory().Get(slot)); }

  bool IsHeard(double value);  // people are about to write this other value while calls are recorded
  HRESULT Change(cke::Slot slot, const cke::Value& value);
  void SetTolerance(cke::Slot slot, double value);

  cke::Memory* state = nullptr;  // found at the first use
  std::unique_ptr<cke::Memory> own;
  cke::ValueType kept;
  QORCkeManipulator manipulator;
};

// The life of a parameter as a feature.
class QORCkeLiteralLife : public QORSpecObjectExt {
  QOR_CLASS(QORCkeLiteralLife, QORSpecObjectExt)
  void remove(int closing) override;
};

// The start-up of an enumeration, and its instances.
class QORCkeEnumeration : public qor::Answers<qor::Object, QORIEnumere> {
  QOR_CLASS(QORCkeEnumeration, QORBaseUnknown)
  QORListValQORUnicodeString Values() override;
  QORUnicodeString Default() override;
};
