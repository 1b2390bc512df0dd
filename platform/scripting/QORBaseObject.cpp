#include "scripting/QORBaseObject.h"

#include "features/QORIAlias.h"
#include "features/QORIRedrawEvent.h"
#include "features/QORISpecObject.h"
#include "features/documents/QORSession.h"
#include "scripting/QORIBaseAccess.h"
#include "scripting/dispatch.h"

QOR_REGISTER(QORBaseObject, DataExtension, "SysKernel")
QOR_REGISTER(QORBaseCollection, DataExtension, "SysKernel")
QOR_REGISTER(QOREnumDisp, Implementation, "SysKernel")
QOR_ANSWERS(QOREnumDisp, IEnumVARIANT)

namespace {
HRESULT HandOut(const ZALVOBase_var& object, QORBaseDispatch*& out) {
  out = nullptr;
  if (!object) return E_FAIL;
  out = static_cast<ZALVOBase*>(object);
  out->AddRef();
  return S_OK;
}

// What scripts get as their application: the session. It has neither name nor items.
class QORApplicationObject : public QORBaseObject {
  QOR_CLASS(QORApplicationObject, QORBaseObject)
};
QOR_REGISTER(QORApplicationObject, DataExtension, "SysKernel", "QORSession")
QOR_ANSWERS(QORApplicationObject, ZALVOBase)

HRESULT GetApplication(QORBaseDispatch*& application) {
  return HandOut(QORBaseUnknown_var(QORSession::GetPtrSession()), application);
}
}  // namespace

ZALVOBase_var qor::ScriptingObject(const QORBaseUnknown_var& feature) {
  QORIBaseAccess_var access = feature;
  if (!access) return feature;
  ZALVOBase* given = nullptr;
  return access->GetZALVOBase(given) < 0 ? nullptr : qor::Take(given);
}

int qor::PositionOf(const QORListValQORBaseUnknown_var& elements, const VARIANT& index) {
  if (index.kind == VARIANT::Integer) {
    if (index.integer >= 1 && index.integer <= elements.Size()) return index.integer;
    WhyCallFailed() = "there is no number " + std::to_string(index.integer) + " of " + std::to_string(elements.Size());
  }
  if (index.kind != VARIANT::Text) return 0;
  QORUnicodeString name = TextOf(index.text);
  for (int position = 1; position <= elements.Size(); ++position) {
    QORISpecObject_var feature = elements[position];
    if (!feature) continue;
    QORIAlias_var alias = feature;
    if (feature->GetName() == name || (!!alias && alias->GetAlias() == name)) return position;
  }
  FailByName(index.text);
  return 0;
}

HRESULT qor::FailByName(BSTR name) { return FailCall("there is no \"" + TextOf(name).ToUtf8() + "\""); }

HRESULT QORBaseObject::get_Application(QORBaseDispatch*& application) { return GetApplication(application); }

HRESULT QORBaseObject::get_Parent(QORBaseDispatch*& parent) {
  QORISpecObject_var feature = GetImpl();
  return HandOut(!feature ? ZALVOBase_var() : qor::ScriptingObject(feature->GetFather()), parent);
}

HRESULT QORBaseObject::get_Name(BSTR& name) {
  QORISpecObject_var feature = GetImpl();
  if (!feature) return E_FAIL;
  name = AllocText(feature->GetName());
  return S_OK;
}

HRESULT QORBaseObject::put_Name(BSTR name) {
  QORISpecObject_var feature = GetImpl();
  if (!feature) return E_FAIL;
  feature->SetName(TextOf(name));
  if (QORIRedrawEvent_var tree = GetImpl()) tree->Redraw();
  return S_OK;
}

HRESULT QORBaseObject::GetItem(BSTR, QORBaseDispatch*& item) {
  item = nullptr;
  return E_FAIL;
}

HRESULT QORBaseCollection::get_Application(QORBaseDispatch*& application) { return GetApplication(application); }

HRESULT QORBaseCollection::get_Parent(QORBaseDispatch*& parent) {
  return HandOut(qor::ScriptingObject(GetImpl()), parent);
}

HRESULT QORBaseCollection::GetItem(BSTR, QORBaseDispatch*& item) {
  item = nullptr;
  return E_FAIL;
}

HRESULT QORBaseCollection::get_Name(BSTR& name) {
  for (auto* table : qor::TablesOf(this)) {
    if (!table->alias) continue;
    name = AllocText(QORUnicodeString(table->alias));
    return S_OK;
  }
  return E_FAIL;
}

HRESULT QORBaseCollection::get_Count(long&) { return E_NOTIMPL; }

HRESULT QORBaseCollection::get__NewEnum(IEnumVARIANT*&) { return E_NOTIMPL; }

QOREnumDisp::QOREnumDisp(QORBaseUnknown* const* objects, const GUID& interfaceId, int count, int start)
    : objects(objects, objects + count), interfaceId(interfaceId), next(start) {}

HRESULT QOREnumDisp::Next(unsigned long count, VARIANT* values, unsigned long* fetched) {
  unsigned long given = 0;
  for (; given < count && next < objects.size(); ++next) {
    void* face = nullptr;
    if (objects[next]->QueryInterface(interfaceId, &face) != S_OK) continue;
    values[given].kind = VARIANT::Object;
    values[given++].object = static_cast<QORBaseUnknown*>(face);
  }
  if (fetched) *fetched = given;
  return given == count ? S_OK : S_FALSE;
}

HRESULT QOREnumDisp::Skip(unsigned long count) {
  std::size_t left = objects.size() - next;
  next += std::min<std::size_t>(count, left);
  return count <= left ? S_OK : S_FALSE;
}

HRESULT QOREnumDisp::Reset() {
  next = 0;
  return S_OK;
}

HRESULT QOREnumDisp::Clone(IEnumVARIANT*& copy) {
  std::vector<QORBaseUnknown*> plain(objects.begin(), objects.end());
  copy = new QOREnumDisp(plain.data(), interfaceId, int(plain.size()), int(next));
  return S_OK;
}
