#pragma once
// Scripting objects and collections derive from these classes. They stand for the feature that they extend.
#include "scripting/ZALVOBase.h"
#include "scripting/ZALVOCollection.h"
#include "system/lists.h"

class QORBaseObject : public qor::Answers<qor::Object, ZALVOBase> {
  QOR_CLASS(QORBaseObject, QORBaseUnknown)
  HRESULT get_Application(QORBaseDispatch*& application) override;
  HRESULT get_Parent(QORBaseDispatch*& parent) override;  // the scripting object of the father
  HRESULT get_Name(BSTR& name) override;
  HRESULT put_Name(BSTR name) override;
  HRESULT GetItem(BSTR name, QORBaseDispatch*& item) override;  // E_FAIL
};

class QORBaseCollection : public qor::Answers<qor::Object, ZALVOCollection> {
  QOR_CLASS(QORBaseCollection, QORBaseUnknown)
  HRESULT get_Application(QORBaseDispatch*& application) override;
  HRESULT get_Parent(QORBaseDispatch*& parent) override;        // the scripting object of the feature itself
  HRESULT GetItem(BSTR name, QORBaseDispatch*& item) override;  // E_FAIL
  HRESULT get_Name(BSTR& name) override;                        // the name of the collection interface in scripts
  HRESULT get_Count(long& count) override;                      // E_NOTIMPL
  HRESULT get__NewEnum(IEnumVARIANT*& enumerator) override;     // E_NOTIMPL
};

// Enumerates objects, each as the interface with that identifier, from a position that counts from 0.
class QOREnumDisp : public qor::Answers<qor::Object, IEnumVARIANT> {
  QOR_CLASS(QOREnumDisp, QORBaseUnknown)
  QOREnumDisp(QORBaseUnknown* const* objects, const GUID& interfaceId, int count, int start);
  HRESULT Next(unsigned long count, VARIANT* values, unsigned long* fetched) override;
  HRESULT Skip(unsigned long count) override;
  HRESULT Reset() override;
  HRESULT Clone(IEnumVARIANT*& copy) override;

 private:
  std::vector<QORBaseUnknown_var> objects;
  GUID interfaceId;
  std::size_t next;
};

namespace qor {
// The scripting object that stands for a feature, or an empty handle.
ZALVOBase_var ScriptingObject(const QORBaseUnknown_var& feature);

// How scripts pick an element: an integer is its position from 1, a text the name or alias of a feature, where the
// first element that fits wins. 0: none, or an index of another kind.
int PositionOf(const QORListValQORBaseUnknown_var& elements, const VARIANT& index);
HRESULT FailByName(BSTR name);  // tells that nothing is called so
}  // namespace qor
