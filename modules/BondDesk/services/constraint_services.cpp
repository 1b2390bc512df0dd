#include "BondDesk/services/constraint_services.h"

#include <functional>
#include <map>

#include "BondDesk/traces.h"
#include "PartFacets/constraint_vocabulary.h"
#include "PartKernel/interfaces/QORIDump.h"
#include "PartKernel/interfaces/QORIFeaturize.h"
#include "PartKernel/interfaces/QORIMechanicalImport.h"
#include "PartKernel/interfaces/QORIMfBRep.h"
#include "PartKernel/interfaces/brep_feature_codes.h"
#include "PartKernel/solving/services/constraint_types.h"
#include "features/LifeCycleObject.h"
#include "features/QORICutAndPastable.h"
#include "features/startups.h"
#include "knowledge/outside/QORI2DImportedGeometrySet.h"
#include "knowledge/outside/QORI2DWFGeometry.h"
#include "system/catalogs.h"
#include "system/errors.h"

// ---- types

void TitleByType(QORDialog& item) {
#define TYPE_TEXTS(NAME, SHORT, CODE, NUMBER, SKETCH, TEXTS) {#NAME, #TEXTS},
  static const std::map<std::string, const char*> types{QOR_CONSTRAINT_TYPES(TYPE_TEXTS)};
#undef TYPE_TEXTS
  auto type = item.HasTitle() ? types.end() : types.find(item.GetName().Characters());
  if (type == types.end()) return;
  if (const QORUnicodeString* name = qor::FindMessage(type->second, "UsualName")) item.SetTitle(*name);
}

// The order matters: where several types are possible, the first is proposed.
static const int partTypes[] = {CstType_Distance, CstType_Length,    CstType_Angle,   CstType_Radius,
                                CstType_Symmetry, CstType_Reference, CstType_On,      CstType_Concentric,
                                CstType_Tangent,  CstType_Parallel,  CstType_Perpend, CstType_AnglePlanar};

int CstUI_ListOfCstType(QORListValQORUnicodeString& names) {
  auto* nameOf = QORFStringCstType;
  const std::initializer_list<QORUnicodeString> shown = {nameOf(CstType_Distance),
                                                         nameOf(CstType_Length),
                                                         nameOf(CstType_Angle),
                                                         nameOf(CstType_Radius),
                                                         "MajorRadius",
                                                         "MinorRadius",
                                                         nameOf(CstType_Symmetry),
                                                         "MiddlePoint",
                                                         "EquidistantPoint",
                                                         nameOf(CstType_Reference),
                                                         nameOf(CstType_On),
                                                         nameOf(CstType_Concentric),
                                                         nameOf(CstType_Tangent),
                                                         nameOf(CstType_Parallel),
                                                         nameOf(CstType_Perpend),
                                                         "Horizontal",
                                                         "Vertical",
                                                         nameOf(CstType_AnglePlanar)};
  for (const QORUnicodeString& name : shown) names.Append(name);
  return names.Size();
}

int CstUI_ListOfCstObjectType(const QORIContainer_var& container, QORListValQORICstData_var& data) {
  for (int type : partTypes) data.Append(CstUI_ObjectCstType(container, type));
  return data.Size();
}

QORICstData_var CstUI_ObjectCstType(const QORIContainer_var& container, int type) {
  QORUnicodeString name = QORFStrCstType(type);
  return FindStartUp(QORISpecObject::ClassName(), name, name, container);
}

// ---- creation

namespace {
using Elements = std::vector<QORBaseUnknown_var>;

// Features that were made for a constraint, until it holds them.
class NewFeatures {
 public:
  explicit NewFeatures(const QORICstFactory_var& factory) : container(factory) {}

  ~NewFeatures() {
    for (const QORISpecObject_var& feature : made) Flush(qor::Guard([&] { CstUI_FEDelete(feature); }));
  }

  QORBaseUnknown_var For(const QORBaseUnknown_var& element) {
    if (!element || QORISpecObject_var(element)) return element;
    QORIFeaturize_var picked = element;
    if (!picked) return nullptr;
    made.push_back(picked->FeaturizeF(container, nullptr));
    return made.back();
  }

  void Keep() { made.clear(); }

 private:
  QORIContainer_var container;
  std::vector<QORISpecObject_var> made;
};

QORISpecObject_var Create(const QORICstFactory_var& factory, Elements elements,
                          const std::function<QORICst_var(const Elements&)>& make) {
  NewFeatures made(factory);
  for (QORBaseUnknown_var& element : elements) element = made.For(element);
  QORICst_var constraint;
  Flush(qor::Guard([&] { constraint = make(elements); }));
  if (constraint) made.Keep();
  return constraint;
}
}  // namespace

QORISpecObject_var CstUI_Create3DConstraint(const QORICstFactory_var& factory, int type,
                                            const QORBaseUnknown_var& element1, const QORBaseUnknown_var& element2) {
  return Create(factory, {element1, element2}, [&](const Elements& e) {
    return factory->CreateStdConstraint(type, e[0], e[1], 0.0, QORCstVal_Mode_Constrained);
  });
}

QORISpecObject_var CstUI_Create3DConstraint(const QORICstFactory_var& factory, int type,
                                            const QORBaseUnknown_var& element1, const QORBaseUnknown_var& element2,
                                            const QORICkeParm_var& parameter) {
  return Create(factory, {element1, element2}, [&](const Elements& e) {
    return factory->CreateConstraint(type, e[0], e[1], parameter, QORCstVal_Mode_Constrained);
  });
}

QORISpecObject_var CstUI_Create3DConstraint(const QORICstFactory_var& factory, int type, double value,
                                            const QORBaseUnknown_var& element1, const QORBaseUnknown_var& element2,
                                            const QORBaseUnknown_var& element3) {
  return Create(factory, {element1, element2, element3}, [&](const Elements& e) {
    if (e[2]) return factory->CreateStdConstraint(type, e[0], e[1], e[2], value, QORCstVal_Mode_Constrained);
    if (e[1]) return factory->CreateStdConstraint(type, e[0], e[1], value, QORCstVal_Mode_Constrained);
    return factory->CreateStdConstraint(type, e[0], value, QORCstVal_Mode_Constrained);
  });
}

QORISpecObject_var CstUI_Create3DConstraint(const QORICstFactory_var& factory, int type,
                                            const QORBaseUnknown_var& element1, const QORBaseUnknown_var& element2,
                                            const QORBaseUnknown_var& element3, const QORICkeParm_var& parameter) {
  return Create(factory, {element1, element2, element3}, [&](const Elements& e) {
    QORICstData_var startUp = CstUI_ObjectCstType(factory, type);
    if (!startUp) return QORICst_var();
    return factory->CreateUserConstraint(startUp, e[0], e[1], e[2], parameter, QORCstVal_Mode_Constrained);
  });
}

// ---- removal

HRESULT CstUI_FEDelete(const QORISpecObject_var& feature) {
  if (!feature) return S_OK;
  QORISpecObject_var father = feature->GetFather();
  if (!father) {
    if (LifeCycleObject_var life = feature) life->remove(0);
    return S_OK;
  }
  if (QORI2DImportedGeometrySet_var(father) && QORI2DWFGeometry_var(feature)) return CstUI_FEDelete(father);
  if (QORIMechanicalImport_var(feature)) return CstUI_FEDeleteImport(feature);
  father->Remove(feature);
  return S_OK;
}

HRESULT CstUI_FEDeleteImport(const QORISpecObject_var& feature) {
  QORICutAndPastable_var container = feature ? feature->GetFeatContainer() : nullptr;
  if (!container) return S_OK;
  QORListValQORBaseUnknown_var objects, boundary;
  objects.Append(feature);
  container->BoundaryRemove(boundary, &objects, nullptr);
  container->Remove(boundary, nullptr);
  return S_OK;
}

void DeleteUnusedSelection(const QORBaseUnknown_var& element) {
  Flush(qor::Guard([&] {
    QORISpecObject_var selection = QORIMfBRep_var(element);
    if (selection && !selection->GetFather()) CstUI_FEDelete(selection);
  }));
}

// ---- selections

static void DumpSelection(const QORBaseUnknown_var& element) {
  QORIDump_var dump = element;
  if (dump && qor::DialogTrace().IsActive()) dump->Dump(0);
}

QORISpecObject_var CstUI_BRepDuplicator(const QORBaseUnknown_var& element) {
  QORISpecObject_var feature = element;
  QORIFeaturize_var selection = element;
  if (!selection || !QORIMfBRep_var(element)) return feature;
  Flush(qor::Guard([&] {
    DumpSelection(element);
    if (QORISpecObject_var copy = selection->FeaturizeF(MfDuplicateFeature)) {
      feature = copy;
      DumpSelection(copy);
    }
  }));
  return feature;
}
