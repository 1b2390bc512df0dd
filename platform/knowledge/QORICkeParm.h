#pragma once
// A parameter: a feature with one typed value.
#include "knowledge/QORCke.h"
#include "system/component.h"
#include "system/lists.h"
#include "system/text.h"

QOR_DECLARE(QORICkeInst)
QOR_DECLARE(QORICkeMagnitude)
QOR_DECLARE(QORICkeNaming)
QOR_DECLARE(QORICkeRelation)
QOR_DECLARE(QORICkeType)
QOR_DECLARE(QORIParmPublisher)

// How editors let a person move the value, in the unit of the model.
struct QORCkeManipulator {
  double step = 1;
  double lower = 0, upper = 0;
  bool lowerOn = false, upperOn = false;
};

class QORICkeParm : public QORBaseUnknown {
  QOR_INTERFACE(QORICkeParm, QORBaseUnknown, "de069a52-2e80-5f29-afe7-93b293813f85", "KnowledgeItf")
  // Numbers are in metres, radians and kilograms. A put that changes the value sends the value event before it returns.
  virtual QORICkeInst_var Value() = 0;
  virtual HRESULT PutReal(double value) = 0;  // also rounds into an integer parameter
  virtual HRESULT PutBoolean(QORCke::Boolean value) = 0;
  virtual HRESULT PutText(const QORUnicodeString& value) = 0;  // E_INVALIDARG: not a value of the enumeration
  virtual HRESULT PutObject(const QORBaseUnknown_var& value) = 0;
  virtual QORUnicodeString AsShown() = 0;  // "12.5mm"

  virtual QORUnicodeString Name() = 0;       // its own
  virtual QORUnicodeString ShownName() = 0;  // its own, or what the naming object shows
  // Path of names below the publisher.
  virtual QORUnicodeString RelativeName(const QORIParmPublisher_var& publisher) = 0;
  virtual void SetNaming(const QORICkeNaming_var& naming, QORCke::Boolean flag) = 0;  // empty: back to the own name
  virtual QORICkeNaming_var Naming() = 0;

  virtual QORICkeType_var Type() = 0;
  virtual QORICkeMagnitude_var Magnitude() = 0;  // empty for objects and enumerations

  virtual QORICkeRelation_var Driver() = 0;  // the active relation that computes the value, or empty
  virtual int IsReadOnly() = 0;              // there is a driver

  enum RelationKind { Readers = 1, Writers = 2 };

  // Relations that read or write it, inactive ones included.
  virtual QORListValQORBaseUnknown_var Relations(int kind) = 0;

  virtual int UserAccess() = 0;  // QORCke::Access
  virtual void SetUserAccess(int level) = 0;
  virtual int IsHidden() = 0;
  virtual void SetHidden(int hidden) = 0;

  enum ParameterKind { PartMaterial = 3 };

  virtual int Kind() = 0;  // a mark that its maker gives, such as PartMaterial
  virtual void SetKind(int kind) = 0;
  virtual const QORCkeManipulator* Manipulator() = 0;  // null until set; writes do not heed it
  virtual void SetManipulator(const QORCkeManipulator& manipulator) = 0;
};
QOR_HANDLE(QORICkeParm)
