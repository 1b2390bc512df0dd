#pragma once
// References that the part makes of its own: one that holds a feature, and one that stands for nothing.
#include "PartFacets/interfaces/ZALVOPart.h"
#include "PartScript/trace.h"
#include "scripting/QORIGenTrac.h"
#include "scripting/QORIReference.h"
#include "scripting/ZALVOReference.h"

// Made from an empty name.
class QORMmNullPointerReferenceImpl : public qor::Answers<qor::Object, ZALVOReference, QORIReference, QORIGenTrac> {
  QOR_CLASS(QORMmNullPointerReferenceImpl, QORBaseUnknown)
  static constexpr bool CreatedByName = false;

  explicit QORMmNullPointerReferenceImpl(const ZALVOPart_var& part) : part(part) {}

  HRESULT get_DisplayName(BSTR& name) override;
  HRESULT ComposeWith(ZALVOReference* other, ZALVOReference*& composed) override;  // gives the other one
  QORBaseUnknown_var Bind() override;
  QORICallTrac2* GiveTrace(QORBaseUnknown* reference) override;

 private:
  ZALVOPart_var part;
  scripts::TracedLife life{ClassName()};
};

class QORMmPointerReferenceImpl : public qor::Answers<qor::Object, ZALVOReference, QORIReference, QORIGenTrac> {
  QOR_CLASS(QORMmPointerReferenceImpl, QORBaseUnknown)
  static constexpr bool CreatedByName = false;

  enum Kind { FromGeometry, FromObject };  // how the script made it

  QORMmPointerReferenceImpl(const QORBaseUnknown_var& object, Kind kind) : object(object), kind(kind) {}

  HRESULT get_DisplayName(BSTR& name) override;  // the alias of the object
  HRESULT ComposeWith(ZALVOReference* other, ZALVOReference*& composed) override;
  QORBaseUnknown_var Bind() override;
  QORICallTrac2* GiveTrace(QORBaseUnknown* reference) override;

 private:
  QORBaseUnknown_var object;
  Kind kind;
  scripts::TracedLife life{ClassName()};
};

namespace scripts {
// Hands out a reference made with new.
template <class C>
HRESULT HandOutNew(C* made, ZALVOReference*& reference) {
  reference = made->template As<ZALVOReference>();
  return S_OK;
}
}  // namespace scripts
