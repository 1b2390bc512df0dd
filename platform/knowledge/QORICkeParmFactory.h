#pragma once
// Makes parameters, formulas and tables in a container of features. What it makes has no father yet.
#include "knowledge/QORICkeParm.h"
#include "system/component.h"
#include "system/lists.h"
#include "system/text.h"

QOR_DECLARE(QORICkeDesignTable)
QOR_DECLARE(QORICkeRelationExp)
QOR_DECLARE(QORICkeSheet)
QOR_DECLARE(QORIEnumere)

class QORICkeParmFactory : public QORBaseUnknown {
  QOR_INTERFACE(QORICkeParmFactory, QORBaseUnknown, "3d0b6d7d-3e8f-59dc-8cba-194d0a08180e", "KnowledgeItf")
  virtual void Prepare() = 0;     // once, after Literals.feat was opened
  virtual void RestoreAll() = 0;  // links parameters and relations again after loading

  // Numbers are in metres, radians and kilograms.
  virtual QORICkeParm_var MakeLength(const QORUnicodeString& name, double value) = 0;
  virtual QORICkeParm_var MakeAngle(const QORUnicodeString& name, double value) = 0;
  virtual QORICkeParm_var MakeReal(const QORUnicodeString& name, double value) = 0;
  virtual QORICkeParm_var MakeInteger(const QORUnicodeString& name, long value) = 0;
  virtual QORICkeParm_var MakeBoolean(const QORUnicodeString& name, QORCke::Boolean value) = 0;
  virtual QORICkeParm_var MakeText(const QORUnicodeString& name, const QORUnicodeString& value) = 0;
  virtual QORICkeParm_var MakeOfMagnitude(const QORICkeMagnitude_var& magnitude, const QORUnicodeString& name,
                                          double value) = 0;

  virtual QORIEnumere_var MakeEnumType(const QORUnicodeString& name, const QORListValQORUnicodeString& values) = 0;
  virtual QORICkeParm_var MakeEnum(const QORIEnumere_var& type, const QORUnicodeString& name) = 0;
  virtual QORCkeManipulator MakeRange(double step, double lower, double upper) = 0;  // both bounds on

  // The body names its inputs a1, a2 … in the order of the list. Without inputs it uses the names of parameters and
  // features below the publisher, in back-quotes when they have blanks or signs. Throws a QORCkeError when the body
  // cannot be understood or does not suit the output.
  virtual QORICkeRelationExp_var MakeFormula(const QORUnicodeString& name, const QORUnicodeString& comment,
                                             const QORICkeParm_var& output, const QORListValQORBaseUnknown_var& inputs,
                                             const QORUnicodeString& body, const QORIParmPublisher_var& publisher) = 0;
  virtual QORICkeSheet_var MakeSheet() = 0;
  virtual QORICkeDesignTable_var MakeDesignTable(const QORUnicodeString& name, const QORUnicodeString& comment) = 0;
};
QOR_HANDLE(QORICkeParmFactory)
