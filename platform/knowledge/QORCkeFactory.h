#pragma once
// Makes parameters, relations and sets as features of the container that it extends.
#include "features/QORISpecObject.h"
#include "knowledge/QORICkeParmFactory.h"
#include "knowledge/QORICkeRelationFactory.h"
#include "knowledge/literals.h"

// What differs between parameters with and without feature is how one is made.
class QORCkeParmMaker : public qor::Answers<qor::Object, QORICkeParmFactory> {
  QOR_CLASS(QORCkeParmMaker, QORBaseUnknown)

  void Prepare() override {}

  void RestoreAll() override {}

  QORICkeParm_var MakeLength(const QORUnicodeString& name, double value) override {
    return Make("Length", name, value);
  }

  QORICkeParm_var MakeAngle(const QORUnicodeString& name, double value) override { return Make("Angle", name, value); }

  QORICkeParm_var MakeReal(const QORUnicodeString& name, double value) override { return Make("Real", name, value); }

  QORICkeParm_var MakeInteger(const QORUnicodeString& name, long value) override {
    return Make("Integer", name, value);
  }

  QORICkeParm_var MakeBoolean(const QORUnicodeString& name, QORCke::Boolean value) override {
    return Make("Boolean", name, value == QORCke::True);
  }

  QORICkeParm_var MakeText(const QORUnicodeString& name, const QORUnicodeString& value) override {
    return Make("String", name, value);
  }

  QORICkeParm_var MakeOfMagnitude(const QORICkeMagnitude_var& magnitude, const QORUnicodeString& name,
                                  double value) override {
    return Make(magnitude->Name(), name, value);
  }

  QORCkeManipulator MakeRange(double step, double lower, double upper) override {
    return {step, lower, upper, true, true};
  }

  QORICkeSheet_var MakeSheet() override;

  // Only containers have these.
  QORIEnumere_var MakeEnumType(const QORUnicodeString&, const QORListValQORUnicodeString&) override;
  QORICkeParm_var MakeEnum(const QORIEnumere_var&, const QORUnicodeString&) override;
  QORICkeRelationExp_var MakeFormula(const QORUnicodeString&, const QORUnicodeString&, const QORICkeParm_var&,
                                     const QORListValQORBaseUnknown_var&, const QORUnicodeString&,
                                     const QORIParmPublisher_var&) override;
  QORICkeDesignTable_var MakeDesignTable(const QORUnicodeString&, const QORUnicodeString&) override;

 protected:
  virtual QORICkeParm_var Make(const QORUnicodeString& type, const QORUnicodeString& name, const cke::Value& value) = 0;
};

class QORCkeVolatileFactory : public QORCkeParmMaker {
  QOR_CLASS(QORCkeVolatileFactory, QORCkeParmMaker)
  static constexpr bool CreatedByName = false;

 protected:
  QORICkeParm_var Make(const QORUnicodeString& type, const QORUnicodeString& name, const cke::Value& value) override;
};

class QORCkeFactory : public qor::Answers<QORCkeParmMaker, QORICkeRelationFactory> {
  QOR_CLASS(QORCkeFactory, QORCkeParmMaker)
  void RestoreAll() override;
  QORIEnumere_var MakeEnumType(const QORUnicodeString& name, const QORListValQORUnicodeString& values) override;
  QORICkeParm_var MakeEnum(const QORIEnumere_var& type, const QORUnicodeString& name) override;
  QORICkeRelationExp_var MakeFormula(const QORUnicodeString& name, const QORUnicodeString& comment,
                                     const QORICkeParm_var& output, const QORListValQORBaseUnknown_var& inputs,
                                     const QORUnicodeString& body, const QORIParmPublisher_var& publisher) override;
  QORICkeDesignTable_var MakeDesignTable(const QORUnicodeString& name, const QORUnicodeString& comment) override;

  QORISpecObject_var MakeRelationSet(const QORUnicodeString& name) override { return Instance("RelationSet", name); }

  QORISpecObject_var MakeParameterSet(const QORUnicodeString& name) override { return Instance("ParameterSet", name); }

 protected:
  QORICkeParm_var Make(const QORUnicodeString& type, const QORUnicodeString& name, const cke::Value& value) override;

 private:
  QORISpecObject_var StartUp(const char* type);
  QORISpecObject_var Instance(const char* type, const QORUnicodeString& name);
  QORISpecObject_var Relation(const char* type, const QORUnicodeString& name, const QORUnicodeString& comment);
};
