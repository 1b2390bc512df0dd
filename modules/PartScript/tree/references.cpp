// Faces, edges and vertices of computed bodies are references themselves: picked ones, and the features that keep them.
// Their names are read back by the part.
#include "PartFacets/interfaces/QORIPrtContainer.h"
#include "PartFacets/interfaces/ZALVOPart.h"
#include "PartFacets/script_references.h"
#include "PartKernel/errors/mf_assert.h"
#include "PartKernel/interfaces/QORIBRepAccess.h"
#include "PartKernel/interfaces/QORIMfBRep.h"
#include "PartKernel/interfaces/QORIMfPointOnEdge.h"
#include "PartScript/answers.h"
#include "PartScript/trace.h"
#include "features/QORIContainer.h"
#include "naming/QORNamingReference.h"
#include "scripting/QORIGenTrac.h"
#include "scripting/QORIReference.h"
#include "scripting/ZALVOReference.h"

using scripts::Trace;

class QORMmSubElementReference : public qor::Answers<qor::Object, ZALVOReference, QORIReference, QORIGenTrac> {
 public:
  HRESULT get_DisplayName(BSTR& name) override;

  HRESULT ComposeWith(ZALVOReference*, ZALVOReference*&) override {
    Trace(scripts::ClassOf(this), "::ComposeWith");
    return E_FAIL;
  }

  QORBaseUnknown_var Bind() override {
    Trace(scripts::ClassOf(this), "::Bind");
    return GetImpl();
  }

  QORICallTrac2* GiveTrace(QORBaseUnknown* object) override;

 protected:
  virtual bool HasNamingReference() const = 0;
  virtual QORNamingReference* NewNamingReference() const = 0;  // null: it has no name now

  virtual HRESULT NameItself(BSTR&) const { return E_FAIL; }  // without naming reference

  HRESULT NameByReference(BSTR& name) const;

  virtual ZALVOPart_var Part() const = 0;
  // The feature in whose result it lies, when the name alone does not tell; null when that has no scripting object.
  virtual bool FindContext(ZALVOBase_var& context) const = 0;
};

HRESULT QORMmSubElementReference::get_DisplayName(BSTR& name) {
  Trace("-->", scripts::ClassOf(this), "::get_DisplayName");
  HRESULT status = HasNamingReference() ? NameByReference(name) : NameItself(name);
  Trace("<--", scripts::ClassOf(this), "::get_DisplayName");
  return status;
}

HRESULT QORMmSubElementReference::NameByReference(BSTR& name) const {
  HRESULT status = E_FAIL;
  scripts::Attempt("get_DisplayName - Throw", [&] {
    QORNamingReference* reference = NewNamingReference();
    if (!reference) return Trace("Null QORNamingReference !");
    QORUnicodeString text = reference->PrintableName().GetPrintable();
    reference->Release();
    Trace(text);
    name = AllocText(text);
    status = S_OK;
  });
  return status;
}

QORICallTrac2* QORMmSubElementReference::GiveTrace(QORBaseUnknown* object) {
  Trace("-->", scripts::ClassOf(this), "::GiveTrace");
  ZALVOPart_var part = Part();
  qor::ScriptText name;
  ZALVOBase_var context;
  if (!part || get_DisplayName(name.Out()) < 0 || !FindContext(context)) {
    Trace("Failed to retrieve spec container or part !");
    return nullptr;
  }
  QORICallTrac2* record = GenTrac();
  record->SetInterface(ZALVOPart::ClassName());
  record->SetMethod(context ? "CreateReferenceFromBRepName" : "CreateReferenceFromName", context ? 3 : 2);
  record->SetReceiver(part);
  record->SetText(1, name.Get());
  if (context) record->SetObject(2, context, 1);
  record->SetObject(context ? 3 : 2, object, 0);
  Trace("<--", scripts::ClassOf(this), "::GiveTrace");
  return record;
}

// --- Picked ones ---

class QORMmBRepAccessExt : public QORMmSubElementReference {
  QOR_CLASS(QORMmBRepAccessExt, QORBaseUnknown)

 protected:
  bool HasNamingReference() const override { return bool(QORIBRepAccess_var(GetImpl())); }

  QORNamingReference* NewNamingReference() const override {
    return QORIBRepAccess_var(GetImpl())->GetNamingReference(5, 0);
  }

  ZALVOPart_var Part() const override {
    QORIBRepAccess_var selection = GetImpl();
    return selection ? selection->GetNamingContext(QORISpecObject::ClassName()) : nullptr;
  }

  bool FindContext(ZALVOBase_var&) const override { return true; }
};
QOR_REGISTER(QORMmBRepAccessExt, DataExtension, "RidadudovaZavuzaz", "QORBrpObject", "QORREdgeImpl", "QORFVertexImpl",
             "QORWireFVertexImpl", "QORAxisImpl", "QORExtremityImpl", "QORPlanarSubElementImpl")
QOR_ANSWERS(QORMmBRepAccessExt, ZALVOReference)
QOR_ANSWERS(QORMmBRepAccessExt, QORIReference)
QOR_ANSWERS(QORMmBRepAccessExt, QORIGenTrac)

// --- Kept ones ---

class QORMmBRepFeatureExt : public QORMmSubElementReference {
  QOR_CLASS(QORMmBRepFeatureExt, QORBaseUnknown)

 protected:
  bool HasNamingReference() const override { return QORIMfBRep_var(GetImpl()) || QORIMfPointOnEdge_var(GetImpl()); }

  QORNamingReference* NewNamingReference() const override {
    if (QORIMfBRep_var brep = GetImpl()) return brep->GetNamingReference();
    return QORIMfPointOnEdge_var(GetImpl())->GetNamingReference();
  }

  HRESULT NameItself(BSTR& name) const override {
    Trace(scripts::ClassOf(this), "::get_DisplayName: no QORIMfBRep and no QORIMfPointOnEdge, the name of the feature");
    QORISpecObject_var feature = GetImpl();
    if (!feature) return E_FAIL;
    name = AllocText(feature->GetName());
    return S_OK;
  }

  ZALVOPart_var Part() const override { return qor::PartOf(GetImpl()); }

  bool FindContext(ZALVOBase_var& context) const override;
};
QOR_REGISTER(QORMmBRepFeatureExt, DataExtension, "RidadudovaZavuzaz", "GeometricalSubElement", "FeatureAXIS",
             "FeatureEXTREMITY", "FeaturePOINTONEDGE", "FeaturePLANARSUBELEMENT")
QOR_ANSWERS(QORMmBRepFeatureExt, ZALVOReference)
QOR_ANSWERS(QORMmBRepFeatureExt, QORIReference)
QOR_ANSWERS(QORMmBRepFeatureExt, QORIGenTrac)

bool QORMmBRepFeatureExt::FindContext(ZALVOBase_var& context) const {
  QORIMfBRep_var brep = GetImpl();
  QORIMfPointOnEdge_var point = GetImpl();
  if (!brep && !point) MfRefuse("not a QORIMfBRep or QORIMfPointOnEdge (in QORMmBRepFeatureExt::GiveTrace)");
  if (!brep) brep = point->GetSupport();
  if (!brep) MfRefuse("brep Support Not valuated for this PointOnEdge (in QORMmBRepFeatureExt::GiveTrace)");
  ZALVOBase* found = nullptr;
  HRESULT status = GetZALVOBaseAccessFromSpec(brep->GetMasterSupport(), &found);
  context = qor::Take(found);
  return status >= 0;
}
