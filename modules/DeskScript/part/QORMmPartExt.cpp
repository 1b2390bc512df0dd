// A part in scripts: its collections and factories, its update, and references to all that it consists of.
#include "DeskScript/references/held_references.h"
#include "DeskScript/references/read_name.h"
#include "PartFacets/interfaces/QORIBasicTool.h"
#include "PartFacets/interfaces/QORIPrtPart.h"
#include "PartFacets/interfaces/ZALVOAxisSystems.h"
#include "PartFacets/interfaces/ZALVOBodies.h"
#include "PartFacets/interfaces/ZALVOBody.h"
#include "PartFacets/interfaces/ZALVOConstraints.h"
#include "PartFacets/interfaces/ZALVOGeometricElements.h"
#include "PartFacets/interfaces/ZALVOHybridBodies.h"
#include "PartFacets/interfaces/ZALVOHybridShapeFactory.h"
#include "PartFacets/interfaces/ZALVOOriginElements.h"
#include "PartFacets/interfaces/ZALVOPartDocument.h"
#include "PartFacets/interfaces/ZALVOShapeFactory.h"
#include "PartFacets/script_references.h"
#include "PartKernel/interfaces/QORIMechanicalPartProperties.h"
#include "PartKernel/interfaces/QORIMechanicalProperties.h"
#include "PartKernel/interfaces/QORIMfBRep.h"
#include "PartKernel/interfaces/QORIMfBRepFactory.h"
#include "PartKernel/interfaces/QORIMfPointOnEdge.h"
#include "PartKernel/interfaces/QORIPrtManagement.h"
#include "PartKernel/selection/brep_decoding.h"
#include "PartScript/answers.h"
#include "features/QORIContainer.h"
#include "features/QORIDescendants.h"
#include "features/QORILinkableObject.h"
#include "features/QORINamingContext.h"
#include "features/QORIRedrawEvent.h"
#include "features/documents/QORDocument.h"
#include "knowledge/ZALVOParameters.h"
#include "knowledge/ZALVORelations.h"
#include "products/QORIProduct.h"
#include "scripting/ZALVOGeometricElement.h"
#include "system/environment.h"

using scripts::Trace;

class QORMmPartExt : public qor::Answers<QORBaseObject, ZALVOPart, ZALVOOriginElements, QORIGenTrac> {
  QOR_CLASS(QORMmPartExt, QORBaseObject)
  HRESULT get_Parent(QORBaseDispatch*& parent) override;
  HRESULT get_Name(BSTR& name) override;
  HRESULT put_Name(BSTR name) override;

  HRESULT get_MainBody(ZALVOBody*& body) override;
  HRESULT put_MainBody(ZALVOBody* body) override;
  HRESULT get_InWorkObject(ZALVOBase*& object) override;
  HRESULT put_InWorkObject(ZALVOBase* object) override;

  HRESULT get_Bodies(ZALVOBodies*& bodies) override { return Own("get_Bodies", bodies); }

  HRESULT get_HybridBodies(ZALVOHybridBodies*& sets) override { return Own("get_HybridBodies", sets); }

  HRESULT get_ShapeFactory(ZALVOFactory*& factory) override {
    return Own<ZALVOShapeFactory>("get_ShapeFactory", factory);
  }

  HRESULT get_HybridShapeFactory(ZALVOFactory*& factory) override {
    return Own<ZALVOHybridShapeFactory>("get_HybridShapeFactory", factory);
  }

  HRESULT get_GeometricElements(ZALVOGeometricElements*& elements) override {
    return Own("get_GeometricElements", elements);
  }

  HRESULT get_Constraints(ZALVOConstraints*& constraints) override { return Own("get_Constraints", constraints); }

  HRESULT get_Relations(ZALVORelations*& relations) override { return Own("get_Relations", relations); }

  HRESULT get_Parameters(ZALVOParameters*& parameters) override { return Own("get_Parameters", parameters); }

  HRESULT get_AxisSystems(ZALVOAxisSystems*& axisSystems) override { return Own("get_AxisSystems", axisSystems); }

  HRESULT get_OriginElements(ZALVOOriginElements*& origin) override { return Own("get_OriginElements", origin); }

  HRESULT get_FoldplateFactory(ZALVOFactory*&) override { return Missing("get_FoldplateFactory"); }

  HRESULT get_FoldplateParameters(QORBaseDispatch*& parameters) override {
    parameters = nullptr;
    return Missing("get_FoldplateParameters");
  }

  HRESULT get_AnnotationSets(QORBaseDispatch*&) override { return Missing("get_AnnotationSets"); }

  HRESULT get_UserSurfaces(QORBaseDispatch*&) override { return Missing("get_UserSurfaces"); }

  HRESULT get_Density(double& density) override;

  HRESULT CreateReferenceFromName(BSTR name, ZALVOReference*& reference) override;
  HRESULT CreateReferenceFromBRepName(BSTR name, ZALVOBase* context, ZALVOReference*& reference) override;

  HRESULT CreateReferenceFromGeometry(ZALVOGeometricElement* element, ZALVOReference*& reference) override {
    Trace("QORMmPartExt::CreateReferenceFromGeometry");
    return Hold(QORBaseUnknown_var(element), QORMmPointerReferenceImpl::FromGeometry, reference);
  }

  HRESULT CreateReferenceFromObject(ZALVOBase* object, ZALVOReference*& reference) override {
    Trace("QORMmPartExt::CreateReferenceFromObject");
    return Hold(QORBaseUnknown_var(object), QORMmPointerReferenceImpl::FromObject, reference);
  }

  HRESULT FindObjectByName(BSTR name, ZALVOBase*& object) override;
  HRESULT GetCustomerFactory(BSTR interfaceName, ZALVOFactory*& factory) override;

  HRESULT Update() override;
  HRESULT UpdateObject(ZALVOBase* object) override;
  HRESULT IsUpToDate(ZALVOBase* object, unsigned char& flag) override;
  HRESULT Inactivate(ZALVOBase* object) override;
  HRESULT Activate(ZALVOBase* object) override;
  HRESULT IsInactive(ZALVOBase* object, unsigned char& flag) override;

  HRESULT get_PlaneXY(ZALVOGeometricElement*& plane) override { return FindPlane("get_PlaneXY", "xy-plane", plane); }

  HRESULT get_PlaneYZ(ZALVOGeometricElement*& plane) override { return FindPlane("get_PlaneYZ", "yz-plane", plane); }

  HRESULT get_PlaneZX(ZALVOGeometricElement*& plane) override { return FindPlane("get_PlaneZX", "zx-plane", plane); }

  QORICallTrac2* GiveTrace(QORBaseUnknown* object) override;

 private:
  // What another extension of the part answers.
  template <class I, class Out>
  HRESULT Own(const char* operation, Out*& out) const {
    Trace("QORMmPartExt::", operation);
    return scripts::HandOut<I>(GetImpl(), out);
  }

  template <class I>
  HRESULT Own(const char* operation, I*& out) const {
    return Own<I, I>(operation, out);
  }

  static HRESULT Missing(const char* operation) {
    Trace("QORMmPartExt::", operation);
    return qor::FailCall("parts have none");
  }

  QORISpecObject_var Part() const { return GetImpl(); }

  // A part that worked with features of another document would lose them when it is saved.
  bool Owns(const QORISpecObject_var& feature) const {
    return feature->GetFeatContainer() == Part()->GetFeatContainer();
  }

  static HRESULT RefuseOther() { return qor::FailCall("value 1 belongs to another part", E_INVALIDARG); }

  HRESULT FindPlane(const char* operation, const char* name, ZALVOGeometricElement*& plane) const;
  HRESULT MakeNullReference(ZALVOReference*& reference) const;
  HRESULT Hold(const QORBaseUnknown_var& object, QORMmPointerReferenceImpl::Kind kind,
               ZALVOReference*& reference) const;
};
QOR_REGISTER(QORMmPartExt, DataExtension, "RidadudovaZavuzaz", "MechanicalPart")
QOR_ANSWERS(QORMmPartExt, ZALVOPart)
QOR_ANSWERS(QORMmPartExt, ZALVOOriginElements)
QOR_ANSWERS(QORMmPartExt, QORIGenTrac)

HRESULT QORMmPartExt::get_Parent(QORBaseDispatch*& parent) {
  Trace("QORMmPartExt::get_Parent");
  QORILinkableObject_var container = Part() ? Part()->GetFeatContainer() : nullptr;
  return container ? scripts::HandOut<ZALVOPartDocument>(container->GetDocument(), parent) : E_FAIL;
}

HRESULT QORMmPartExt::get_Name(BSTR& name) {
  Trace("QORMmPartExt::get_Name");
  return QORBaseObject::get_Name(name);
}

// People see a part under the name of its product.
HRESULT QORMmPartExt::put_Name(BSTR name) {
  QORIPrtPart_var part = GetImpl();
  QORIProduct_var product = part ? part->GetRootProduct() : nullptr;
  if (product) product->SetIdentifierText(TextOf(name));
  const HRESULT status = QORBaseObject::put_Name(name);
  for (QORIRedrawEvent_var shown : {QORBaseUnknown_var(product), QORBaseUnknown_var(GetImpl())})
    if (shown) shown->Redraw();
  return status;
}

// --- What it works on ---

HRESULT QORMmPartExt::get_MainBody(ZALVOBody*& body) {
  Trace("QORMmPartExt::get_MainBody");
  QORIPrtPart_var part = GetImpl();
  QORIBasicTool_var main = part ? part->GetMainTool() : nullptr;
  return main ? scripts::HandOut<ZALVOBody>(main, body) : E_FAIL;
}

HRESULT QORMmPartExt::put_MainBody(ZALVOBody* body) {
  Trace("QORMmPartExt::put_MainBody");
  QORIPrtManagement_var part = GetImpl();
  QORIBasicTool_var tool = QORBaseUnknown_var(body);
  if (!part || !tool) return E_FAIL;
  if (!Owns(tool)) return RefuseOther();
  part->SetMainTool(tool);
  return S_OK;
}

HRESULT QORMmPartExt::get_InWorkObject(ZALVOBase*& object) {
  Trace("QORMmPartExt::get_InWorkObject");
  QORIPrtPart_var part = GetImpl();
  return part ? GetZALVOBaseAccessFromSpec(part->GetCurrentFeature(), &object) : E_FAIL;
}

HRESULT QORMmPartExt::put_InWorkObject(ZALVOBase* object) {
  Trace("QORMmPartExt::put_InWorkObject");
  QORIPrtManagement_var part = GetImpl();
  if (!part) return E_FAIL;
  QORISpecObject_var feature = QORBaseUnknown_var(object);
  if (!feature) return S_OK;
  if (!Owns(feature)) return RefuseOther();
  part->SetCurrentFeature(feature);
  return S_OK;
}

HRESULT QORMmPartExt::get_Density(double& density) {
  Trace("QORMmPartExt::get_Density");
  QORIPrtPart_var part = GetImpl();
  QORIMechanicalPartProperties_var properties = part ? part->GetPartProperties() : nullptr;
  if (!properties) return E_FAIL;
  density = properties->GetDensity();
  return S_OK;
}

HRESULT QORMmPartExt::FindPlane(const char* operation, const char* name, ZALVOGeometricElement*& plane) const {
  Trace("QORMmPartExt::", operation);
  QORIPrtPart_var part = GetImpl();
  if (!part) return E_FAIL;
  int position = 0;
  for (const QORISpecObject_var& candidate : part->GetReferencePlanes()) {
    if (!candidate) continue;
    Trace("Name of refplane ", ++position, " ", candidate->GetName(), " ", candidate->GetImpl()->IsA());
    if (candidate->GetName() == name) return scripts::HandOut<ZALVOGeometricElement>(candidate, plane);
  }
  return E_FAIL;
}

HRESULT QORMmPartExt::FindObjectByName(BSTR name, ZALVOBase*& object) {
  Trace("QORMmPartExt::FindObjectByName");
  QORIDescendants_var part = GetImpl();
  if (!part) return E_FAIL;
  QORListValQORISpecObject_var features;
  part->GetAllChildren(ZALVOBase::ClassName(), features);
  for (const QORISpecObject_var& feature : features) {
    ZALVOBase* given = nullptr;
    GetZALVOBaseAccessFromSpec(feature, &given);
    ZALVOBase_var candidate = qor::Take(given);
    qor::ScriptText found;
    if (!candidate || candidate->get_Name(found.Out()) < 0 || !(found.Get() == TextOf(name))) continue;
    candidate->AddRef();
    object = candidate;
    return S_OK;
  }
  return qor::FailByName(name);
}

HRESULT QORMmPartExt::GetCustomerFactory(BSTR interfaceName, ZALVOFactory*& factory) {
  Trace("QORMmPartExt::GetCustomerFactory");
  factory = nullptr;
  QORBaseUnknown_var answer = qor::Take(Part()->QueryInterface(TextOf(interfaceName).ToUtf8().c_str()));
  auto* found = dynamic_cast<ZALVOFactory*>(static_cast<QORBaseUnknown*>(answer));
  if (!found) return qor::FailByName(interfaceName);
  found->AddRef();
  factory = found;
  return S_OK;
}

// --- Update and activity ---

// The next update builds every feature, also those that are up to date.
static void MarkAllOutOfDate(const QORIContainer_var& container) {
  Trace("QORMmPartExt::Update Force par export FORCE_UPDATE");
  for (const QORISpecObject_var member : container->ListMembers(QORISpecObject::ClassName()))
    if (member->GetImpl()->IsAKindOf("QORSpecObject")) member->SetUpToDate(0);
}

HRESULT QORMmPartExt::Update() {
  Trace("QORMmPartExt::Update");
  QORISpecObject_var part = Part();
  if (!part) return E_FAIL;
  static const bool everything = QORGetEnvValue("FORCE_UPDATE");
  bool isDone = scripts::Attempt("QORMmPartExt::Update -- QORError", [&] {
    if (everything) MarkAllOutOfDate(part->GetFeatContainer());
    part->Update(nullptr);
  });
  if (!isDone) return E_FAIL;
  Trace("QORMmPartExt::Update ok");
  return S_OK;
}

HRESULT QORMmPartExt::UpdateObject(ZALVOBase* object) {
  Trace("QORMmPartExt::UpdateObject");
  QORISpecObject_var feature = QORBaseUnknown_var(object);
  if (!feature) return E_INVALIDARG;
  return scripts::Attempt("QORMmPartExt::Update -- QORError", [&] { feature->Update(nullptr); }) ? S_OK : E_FAIL;
}

HRESULT QORMmPartExt::IsUpToDate(ZALVOBase* object, unsigned char& flag) {
  Trace("QORMmPartExt::IsUpToDate");
  QORISpecObject_var feature = QORBaseUnknown_var(object);
  if (!feature) return E_INVALIDARG;
  flag = feature->IsUpToDate(nullptr) != 0;
  return S_OK;
}

HRESULT QORMmPartExt::Inactivate(ZALVOBase* object) {
  Trace("QORMmPartExt::Inactivate");
  return scripts::SwitchActivity(object, false);
}

HRESULT QORMmPartExt::Activate(ZALVOBase* object) {
  Trace("QORMmPartExt::Activate");
  return scripts::SwitchActivity(object, true);
}

HRESULT QORMmPartExt::IsInactive(ZALVOBase* object, unsigned char& flag) {
  Trace("QORMmPartExt::IsInactive");
  QORIMechanicalProperties_var activity = QORBaseUnknown_var(object);
  if (!activity) return E_INVALIDARG;
  flag = activity->IsInactive() != 0;
  return S_OK;
}

// --- References ---

HRESULT QORMmPartExt::MakeNullReference(ZALVOReference*& reference) const {
  return scripts::HandOutNew(new QORMmNullPointerReferenceImpl(GetImpl()), reference);
}

HRESULT QORMmPartExt::Hold(const QORBaseUnknown_var& object, QORMmPointerReferenceImpl::Kind kind,
                           ZALVOReference*& reference) const {
  reference = nullptr;
  QORISpecObject_var part = Part(), feature = object;
  if (!part) return E_FAIL;
  if (!feature) return E_INVALIDARG;
  if (!Owns(feature)) return RefuseOther();
  return scripts::HandOutNew(new QORMmPointerReferenceImpl(feature, kind), reference);
}

// A feature that stands for what is named: a face, edge or vertex, else a point on an edge. The context says where its
// support is to be found. Empty when the name is none of a feature.
static QORBaseUnknown_var MakeNamedFeature(const std::string& operation, QORNamingReference* name,
                                           const QORIMfBRepFactory_var& factory, const QORBaseUnknown_var& context) {
  QORBaseUnknown_var made;
  const std::string failure = operation + " *** WARNING *** - Invalid syntax for Feature brep";
  scripts::Attempt(failure.c_str(), [&] { made = factory->CreateBRepFromNamingReference(name, context); });
  if (made) {
    Trace(operation.c_str(), " -> creation feature brep de type Functional Ok");
    return made;
  }
  scripts::Attempt(failure.c_str(), [&] { made = factory->CreatePointOnEdgeFromNamingReference(name, context); });
  Trace(operation.c_str(),
        made ? " -> creation feature PointOnEdge Ok" : " *** WARNING *** -> creation feature brep ou PointOnEdge KO");
  return made;
}

static HRESULT RefuseNamingReference(BSTR text, HRESULT status) {
  return qor::FailCall("no face, edge or vertex is called \"" + TextOf(text).ToUtf8() + "\"", status);
}

HRESULT QORMmPartExt::CreateReferenceFromName(BSTR text, ZALVOReference*& reference) {
  Trace("QORMmPartExt::CreateReferenceFromName");
  reference = nullptr;
  if (!TextLength(text)) return MakeNullReference(reference);
  QORIMfBRepFactory_var container = Part() ? Part()->GetFeatContainer() : nullptr;
  if (!container) return E_FAIL;
  scripts::Name name;
  if (!scripts::ReadName(TextOf(text), "CreateReferenceFromName *** ERROR *** - Invalid syntax for BSTR", name))
    return RefuseNamingReference(text, E_INVALIDARG);
  QORBaseUnknown_var named = MakeNamedFeature("CreateReferenceFromName", name.get(), container, container);
  if (!named)
    scripts::Attempt("CreateReferenceFromName *** ERROR *** Invalid syntax for Select Object", [&] {
      QORListValQORBaseUnknown_var selections = QORBRepDecode(name.get(), QORINamingContext_var(container));
      if (selections.Size()) named = selections[1];
      Trace("==> resolution   select : ", selections.Size());
    });
  return named ? scripts::HandOut<ZALVOReference>(named, reference) : RefuseNamingReference(text, E_FAIL);
}

HRESULT QORMmPartExt::CreateReferenceFromBRepName(BSTR text, ZALVOBase* context, ZALVOReference*& reference) {
  Trace("QORMmPartExt::CreateReferenceFromBRepName");
  reference = nullptr;
  if (!TextLength(text)) return MakeNullReference(reference);
  QORIMfBRepFactory_var container = Part() ? Part()->GetFeatContainer() : nullptr;
  if (!container) {
    Trace("*** ERROR *** QORMmPartExt::CreateReferenceFromBRepName - invalid Part");
    return E_FAIL;
  }
  scripts::Name name;
  if (!scripts::ReadName(TextOf(text), "*** ERROR *** QORMmPartExt::CreateReferenceFromBRepName- Invalid syntax", name))
    return RefuseNamingReference(text, E_INVALIDARG);
  QORBaseUnknown_var named =
      MakeNamedFeature("CreateReferenceFromBRepName", name.get(), container, QORBaseUnknown_var(context));
  HRESULT status = named ? scripts::HandOut<ZALVOReference>(named, reference) : RefuseNamingReference(text, E_FAIL);
  if (status) Trace("*** ERROR *** QORMmPartExt::CreateReferenceFromBRepName - invalid ZALVOReference");
  return status;
}

// --- For the log ---

QORICallTrac2* QORMmPartExt::GiveTrace(QORBaseUnknown* object) {
  static constexpr scripts::Getter getters[] = {{"get_ShapeFactory", scripts::Is<ZALVOShapeFactory>},
                                                {"get_HybridShapeFactory", scripts::Is<ZALVOHybridShapeFactory>},
                                                {"get_Bodies", scripts::Is<ZALVOBodies>},
                                                {"get_HybridBodies", scripts::Is<ZALVOHybridBodies>},
                                                {"get_GeometricElements", scripts::Is<ZALVOGeometricElements>},
                                                {"get_Constraints", scripts::Is<ZALVOConstraints>},
                                                {"get_Parameters", scripts::Is<ZALVOParameters>},
                                                {"get_Relations", scripts::Is<ZALVORelations>},
                                                {"get_AxisSystems", scripts::Is<ZALVOAxisSystems>}};
  if (!scripts::Is<ZALVOPart>(object))
    return scripts::TraceGetter(As<ZALVOPart>(), ZALVOPart::ClassName(), getters, object);

  // The part is also its own collection of origin elements: whoever has one has the other.
  QORBaseDispatch* document = nullptr;
  if (!IsEqual(object) || get_Parent(document) < 0) return nullptr;
  QORBaseUnknown_var held = qor::Take(document);
  return scripts::NewGetterTrace(document, ZALVOPartDocument::ClassName(), "get_Part", object);
}
