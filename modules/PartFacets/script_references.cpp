#include "PartFacets/script_references.h"

#include <cstdio>

#include "PartFacets/interfaces/QORIPrtContainer.h"
#include "PartFacets/interfaces/ZALVOPart.h"
#include "features/QORIAlias.h"
#include "features/QORIContainer.h"
#include "features/QORISpecObject.h"
#include "scripting/QORBaseObject.h"
#include "scripting/QORIBaseAccess.h"
#include "scripting/QORIReference.h"
#include "scripting/ZALVOGeometricElement.h"
#include "scripting/ZALVOReference.h"

// Never destroyed: objects that end after this library's statics still write to it.
QORTrace& QORMmItfTrace = *new QORTrace("QORMmItfTrace", "Journaling for MecModInterfaces", 1, "STDERR", 1024);

static void Tell(const std::string& line) { QORMmItfTrace.Put((line + "\n").c_str()); }

static HRESULT Refuse(const char* reason, HRESULT result = E_FAIL) {
  Tell(reason);
  return result;
}

// Tells which elements were passed over until the name was found.
static void TraceSearch(const QORListValQORBaseUnknown_var& list, const VARIANT& index, int found) {
  if (!QORMmItfTrace.IsActive()) return;
  QORUnicodeString name = TextOf(index.text);
  for (int i = 1; i <= list.Size() && i != found; ++i) {
    QORISpecObject_var feature = list[i];
    if (!feature) continue;
    Tell(" Nom a trouver : " + name.ToUtf8());
    Tell(" Nom spec : " + feature->GetName().ToUtf8());
    if (QORIAlias_var alias = feature) Tell(alias->GetAlias().ToUtf8());
  }
}

// Traces that a function begins and, however it is left, that it ends.
namespace {
class TracedFunction {
 public:
  explicit TracedFunction(const char* name) : name(name) { Tell("-->" + this->name); }

  TracedFunction(const TracedFunction&) = delete;

  ~TracedFunction() { Tell("<--" + name); }

 private:
  const std::string name;
};
}  // namespace

static HRESULT FindPosition(const QORListValQORBaseUnknown_var& list, const VARIANT& index, long& position) {
  if (index.kind != VARIANT::Integer && index.kind != VARIANT::Text) return Refuse("Unknown type found");
  if (index.kind == VARIANT::Integer) Tell("Search by index = " + std::to_string(index.integer));
  int found = qor::PositionOf(list, index);
  if (index.kind == VARIANT::Text) TraceSearch(list, index, found);
  if (!found) return E_FAIL;
  Tell("Final search at " + std::to_string(found));
  position = found;
  return S_OK;
}

HRESULT GetSpecObjectByVariantIndex(const QORListValQORISpecObject_var* list, VARIANT index, long& position) {
  position = -1;
  Tell("-->GetSpecObjectByVariantIndex : Spec");
  if (!list) return Refuse("Invalid Parameters : list", E_INVALIDARG);
  if (index.kind == VARIANT::Empty) return Refuse("Invalid Parameters : index", E_INVALIDARG);
  QORListValQORBaseUnknown_var objects;
  for (const QORISpecObject_var& feature : *list) objects.Append(feature);
  HRESULT result = FindPosition(objects, index, position);
  Tell("<--GetSpecObjectByVariantIndex");
  return result;
}

HRESULT GetSpecObjectByVariantIndex(const QORListValQORBaseUnknown_var* list, VARIANT index, long& position) {
  position = -1;
  Tell("-->GetSpecObjectByVariantIndex : BaseUnknown");
  if (!list || index.kind == VARIANT::Empty) return Refuse("Invalid Parameters", E_INVALIDARG);
  if (index.kind == VARIANT::Text) Tell("Search by name = " + TextOf(index.text).ToUtf8());
  HRESULT result = FindPosition(*list, index, position);
  Tell("<--GetSpecObjectByVariantIndex");
  return result;
}

// An object's own reference, when it is one.
static bool IsReference(const QORBaseUnknown_var& object, ZALVOReference*& reference) {
  ZALVOReference_var own = object;
  if (!own) return false;
  own->AddRef();
  reference = own;
  return true;
}

HRESULT GetReferenceFromSpec(const QORISpecObject_var& feature, ZALVOReference*& reference) {
  TracedFunction traced("GetReferenceFromSpec");
  reference = nullptr;
  if (!feature) return E_INVALIDARG;
  if (IsReference(feature, reference)) return S_OK;
  ZALVOPart_var part = qor::PartOf(feature);
  if (!part) return Refuse("Cannot retrieve part container from spec");

  auto scriptingObject = [&] {
    ZALVOBase* object = nullptr;
    GetZALVOBaseAccessFromSpec(feature, &object);
    return ZALVOBase_var(qor::Take(object));
  };
  if (feature->GetType() == "HSXGeom") {
    std::puts("Tst Je decode un objet HSX .... ");
    if (ZALVOGeometricElement_var shown = scriptingObject()) {
      std::puts("OK Je decode un objet HSX .... ");
      return part->CreateReferenceFromGeometry(shown, reference);
    }
  }
  if (ZALVOGeometricElement_var element = feature) {
    Tell("OK : Ref on a ZALVOGeometricElement");
    return part->CreateReferenceFromGeometry(element, reference);
  }
  if (ZALVOBase_var object = scriptingObject()) {
    Tell("OK : Ref on a ZALVOBase");
    return part->CreateReferenceFromObject(object, reference);
  }
  return Refuse("Element is neither a ZALVOGeometricElement nor a ZALVOBase !");
}

HRESULT GetReferenceFromObject(const QORBaseUnknown_var& object, ZALVOReference*& reference) {
  TracedFunction traced("GetReferenceFromObject");
  reference = nullptr;
  if (!object) return E_INVALIDARG;
  if (IsReference(object, reference)) return S_OK;
  ZALVOGeometricElement_var element = object;
  if (!element) return Refuse("Cannot retrieve ZALVOGeometricElement on given Object", E_NOINTERFACE);
  QORISpecObject_var feature = object;
  if (!feature) return Refuse("Cannot retrieve Spec Object from Object");
  ZALVOPart_var part = qor::PartOf(feature);
  if (!part) return Refuse("Cannot retrieve part container from Object");
  return part->CreateReferenceFromGeometry(element, reference);
}

HRESULT GetNullReference(const ZALVOPart_var& part, ZALVOReference*& reference) {
  TracedFunction traced("GetNullReference");
  reference = nullptr;
  return part ? part->CreateReferenceFromName(qor::ScriptText(""), reference) : E_INVALIDARG;
}

HRESULT GetSpecFromReference(ZALVOReference* reference, QORISpecObject_var& feature) {
  TracedFunction traced("GetSpecFromReference");
  feature = nullptr;
  if (!reference) return E_INVALIDARG;
  QORIReference_var model = reference;
  if (!model) return E_FAIL;
  feature = model->Bind();
  return feature ? S_OK : Refuse("Bind de la reference a echoue!!!!!!!!!!!!!!!!!!!!!!!!!");
}

HRESULT GetObjectFromReference(ZALVOReference* reference, QORBaseUnknown_var& object) {
  TracedFunction traced("GetObjectFromReference");
  object = nullptr;
  if (!reference) return E_INVALIDARG;
  QORIReference_var model = reference;
  if (!model) return Refuse("n adhere pas a QORIReference");
  object = model->Bind();
  if (!object)
    return Refuse(
        "Bind de la reference en Object (feature Brep ou objet de selection a echoue!!!!!!!!!!!!!!!!!!!!!!!!!");
  Tell("Bind de la reference en Object OK");
  return S_OK;
}

HRESULT GetZALVOBaseAccessFromSpec(const QORISpecObject_var& feature, ZALVOBase** object) {
  *object = nullptr;
  if (!feature) return E_INVALIDARG;
  if (QORIBaseAccess_var access = feature) {
    Tell("  GetZALVOBaseAccessFromSpec : Adehsion a QORIBaseAccess --> delegation recherche ZALVOBase");
    return access->GetZALVOBase(*object);
  }
  Tell("  GetZALVOBaseAccessFromSpec : Query direct ZALVOBase (preq : mono-Adhesion ZALVOBase");
  ZALVOBase_var own = feature;
  if (!own) return E_NOINTERFACE;
  own->AddRef();
  *object = own;
  return S_OK;
}

HRESULT GetZALVOBaseAccessFromSpec(const QORISpecObject_var& feature, QORBaseDispatch** object) {
  ZALVOBase* found = nullptr;
  HRESULT result = GetZALVOBaseAccessFromSpec(feature, &found);
  *object = found;
  return result;
}
