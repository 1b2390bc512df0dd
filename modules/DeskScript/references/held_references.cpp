#include "DeskScript/references/held_references.h"

#include "PartFacets/interfaces/QORIPrtContainer.h"
#include "features/QORIAlias.h"
#include "features/QORIContainer.h"
#include "features/QORISpecObject.h"
#include "scripting/QORICallTrac2.h"

using scripts::Trace;

QOR_REGISTER(QORMmNullPointerReferenceImpl, Implementation, "RidadudovaZavuzaz", "QORNull")
QOR_ANSWERS(QORMmNullPointerReferenceImpl, ZALVOReference)
QOR_ANSWERS(QORMmNullPointerReferenceImpl, QORIReference)
QOR_ANSWERS(QORMmNullPointerReferenceImpl, QORIGenTrac)
QOR_REGISTER(QORMmPointerReferenceImpl, Implementation, "RidadudovaZavuzaz", "QORNull")
QOR_ANSWERS(QORMmPointerReferenceImpl, ZALVOReference)
QOR_ANSWERS(QORMmPointerReferenceImpl, QORIReference)
QOR_ANSWERS(QORMmPointerReferenceImpl, QORIGenTrac)

// The part's call that makes a reference; the caller enters from what.
static QORICallTrac2* NewTrace(const ZALVOPart_var& part, const char* method, QORBaseUnknown* reference) {
  QORICallTrac2* record = GenTrac();
  record->SetInterface(ZALVOPart::ClassName());
  record->SetMethod(method, 2);
  record->SetReceiver(part);
  record->SetObject(2, reference, 0);
  return record;
}

// --- The one that stands for nothing ---

HRESULT QORMmNullPointerReferenceImpl::get_DisplayName(BSTR& name) {
  Trace("QORMmNullPointerReferenceImpl::get_DisplayName");
  name = AllocText(QORUnicodeString());
  return S_OK;
}

HRESULT QORMmNullPointerReferenceImpl::ComposeWith(ZALVOReference* other, ZALVOReference*& composed) {
  Trace("QORMmNullPointerReferenceImpl::ComposeWith");
  if (other) other->AddRef();
  composed = other;
  return S_OK;
}

QORBaseUnknown_var QORMmNullPointerReferenceImpl::Bind() {
  Trace("QORMmNullPointerReferenceImpl::Bind");
  return nullptr;
}

QORICallTrac2* QORMmNullPointerReferenceImpl::GiveTrace(QORBaseUnknown* reference) {
  Trace("QORMmNullPointerReferenceImpl::GiveTrace");
  QORICallTrac2* record = NewTrace(part, "CreateReferenceFromName", reference);
  record->SetText(1, "");
  return record;
}

// --- The one that holds a feature ---

HRESULT QORMmPointerReferenceImpl::get_DisplayName(BSTR& name) {
  Trace("QORMmPointerReferenceImpl::get_DisplayName");
  QORIAlias_var named = object;
  if (!named) {
    Trace("No adhesion to QORIAlias - Display Name failed !");
    return E_FAIL;
  }
  name = AllocText(named->GetAlias());
  return S_OK;
}

HRESULT QORMmPointerReferenceImpl::ComposeWith(ZALVOReference*, ZALVOReference*&) {
  Trace("QORMmPointerReferenceImpl::ComposeWith");
  return E_FAIL;
}

QORBaseUnknown_var QORMmPointerReferenceImpl::Bind() {
  Trace("QORMmPointerReferenceImpl::Bind");
  return object;
}

QORICallTrac2* QORMmPointerReferenceImpl::GiveTrace(QORBaseUnknown* reference) {
  Trace("QORMmPointerReferenceImpl::GiveTrace");
  QORISpecObject_var feature = object;
  if (!feature) {
    Trace("Failed to bind to spec object !");
    return nullptr;
  }
  ZALVOPart_var part = qor::PartOf(feature);
  if (!part) {
    Trace("Failed to retrieve spec container !");
    return nullptr;
  }
  QORICallTrac2* record =
      NewTrace(part, kind == FromObject ? "CreateReferenceFromObject" : "CreateReferenceFromGeometry", reference);
  record->SetObject(1, object, 1);
  return record;
}
