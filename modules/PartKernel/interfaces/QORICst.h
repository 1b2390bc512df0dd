#pragma once
// A constraint.
// Elements, blocs and values count from 1; real values are in millimetres and degrees.
#include "PartKernel/interfaces/constraint_codes.h"
#include "system/component.h"
#include "system/lists.h"
#include "system/text.h"

QOR_DECLARE(QORIBloc)
QOR_DECLARE(QORICkeParm)

class QORICst : public QORBaseUnknown {
  QOR_INTERFACE(QORICst, QORBaseUnknown, "8100805f-7a79-0000-0280-030bf0000000", "RidadudovaZavuzaz")
  virtual QORIBloc_var GetRootBloc() const = 0;
  virtual void UnsetRootBloc() = 0;
  virtual int GetCstType() const = 0;
  virtual QORBaseUnknown_var GetCstObjectType() const = 0;

  virtual QORListValQORBaseUnknown_var ListCstAttr() const = 0;
  virtual QORICkeParm_var GetCstAttr(const QORUnicodeString& name) const = 0;
  virtual QORUnicodeString GetCstAttrValue(const QORUnicodeString& name) const = 0;
  virtual double GetCstAttrRealValue(const QORUnicodeString& name) const = 0;
  virtual void SetCstAttrValue(const QORUnicodeString& name, const QORUnicodeString& value, int notify) = 0;
  virtual void SetCstAttrRealValue(const QORUnicodeString& name, double value, int notify) = 0;

  virtual QORUnicodeString GetCstMode() const = 0;
  virtual void SetCstMode(QORUnicodeString mode) = 0;

  virtual QORBaseUnknown_var GetElement1() const = 0;
  virtual QORBaseUnknown_var GetElement2() const = 0;
  virtual QORBaseUnknown_var GetElement3() const = 0;
  virtual QORBaseUnknown_var GetElement(int index) const = 0;
  virtual QORListValQORBaseUnknown_var GetElements() const = 0;
  virtual void GetElements(QORBaseUnknown_var& element1, QORBaseUnknown_var& element2,
                           QORBaseUnknown_var& element3) const = 0;
  virtual void SetElement(int index, const QORBaseUnknown_var& element) = 0;

  virtual QORListValQORBaseUnknown_var GetBloc1() const = 0;
  virtual QORListValQORBaseUnknown_var GetBloc2() const = 0;
  virtual void GetBlocs(QORListValQORBaseUnknown_var& blocs1, QORListValQORBaseUnknown_var& blocs2,
                        QORListValQORBaseUnknown_var& blocs3) const = 0;
  virtual QORListValQORBaseUnknown_var GetBloc(const int& index) const = 0;
  virtual void SetBloc1(QORIBloc_var bloc) = 0;
  virtual void SetBloc2(QORIBloc_var bloc) = 0;

  virtual QORICkeParm_var GetValue(int index) const = 0;
  virtual QORICkeParm_var GetValue() const = 0;
  virtual QORListValQORBaseUnknown_var GetValues() const = 0;
  virtual double GetRealValue(int index) const = 0;
  virtual double GetRealValue() const = 0;
  virtual QORRawColldouble GetRealValues() const = 0;
  virtual void SetValue(int index, const QORICkeParm_var& value) = 0;
  virtual void SetValue(const QORICkeParm_var& value) = 0;
  virtual void SetRealValue(int index, double value) = 0;
  virtual void SetRealValue(double value) = 0;

  virtual QORCstStatus ReadStatus() const = 0;
  virtual double ReadDistance(int index) const = 0;
  virtual double ReadDistance() const = 0;
  virtual double ReadAngle(int index) const = 0;
  virtual double ReadAngle() const = 0;

  virtual void ChangeSector(int sector) = 0;
  virtual int ReadSector() const = 0;

  virtual void Subscribe() = 0;
  virtual void UnSubscribe() = 0;
};
QOR_HANDLE(QORICst)
