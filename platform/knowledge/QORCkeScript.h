#pragma once
// Parameters and relations as scripts see them.
#include "features/QORISpecObject.h"
#include "knowledge/ZALVOAngle.h"
#include "knowledge/ZALVOLength.h"
#include "knowledge/ZALVOParameters.h"
#include "knowledge/ZALVORelations.h"
#include "scripting/QORBaseObject.h"

// By what a parameter measures it answers some of its interfaces, and only ZALVOBase when it is no number.
class QORCkeParmScript : public qor::Answers<QORBaseObject, ZALVOLength, ZALVOAngle> {
  QOR_CLASS(QORCkeParmScript, QORBaseObject)
  HRESULT get_Name(BSTR& name) override;  // the name shown
  HRESULT put_Name(BSTR name) override;
  HRESULT get_Value(double& value) override;
  HRESULT put_Value(double value) override;
};

class QORCkeRelationScript : public QORBaseObject {
  QOR_CLASS(QORCkeRelationScript, QORBaseObject)
};

// What a part publishes and that answers a given interface.
template <class Collection>
class QORCkeCollection : public qor::Answers<QORBaseCollection, Collection> {
 public:
  HRESULT get_Count(long& count) override;
  HRESULT get__NewEnum(IEnumVARIANT*& enumerator) override;
  HRESULT GetItem(BSTR name, QORBaseDispatch*& item) override;
  HRESULT Item(const VARIANT& index, ZALVOBase*& item) override;

 protected:
  virtual const char* ElementInterface() const = 0;

 private:
  QORListValQORBaseUnknown_var Elements();
};

class QORCkeParameters : public QORCkeCollection<ZALVOParameters> {
  QOR_CLASS(QORCkeParameters, QORBaseCollection)
 protected:
  const char* ElementInterface() const override;
};

class QORCkeRelations : public QORCkeCollection<ZALVORelations> {
  QOR_CLASS(QORCkeRelations, QORBaseCollection)
 protected:
  const char* ElementInterface() const override;
};
