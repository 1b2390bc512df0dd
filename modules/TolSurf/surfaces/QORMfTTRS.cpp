#include "TolSurf/surfaces/QORMfTTRS.h"

#include <algorithm>
#include <memory>
#include <vector>

#include "PartKernel/interfaces/QORIMechanicalFeature.h"
#include "PartKernel/interfaces/QORIRGEFactory.h"
#include "PartKernel/solving/services/constraint_geometry.h"
#include "TolSurf/association/QORMathComputeRGE.h"
#include "TolSurf/association/QORTTRSServices.h"
#include "TolSurf/elements/created_by_name.h"
#include "TolSurf/surfaces/QORTTRSBuild.h"
#include "features/LifeCycleObject.h"
#include "features/QORIContainer.h"
#include "features/QORIDescendants.h"
#include "features/QORISpecAttrAccess.h"

QOR_REGISTER(QORMfTTRS, Implementation, "TolSurf", "QORNull")
QOR_ANSWERS(QORMfTTRS, QORITTRS)
QOR_REGISTER(QORMfSphericalTTRS, Implementation, "TolSurf", "QORNull")
QOR_REGISTER(QORMfCylindricalTTRS, Implementation, "TolSurf", "QORNull")
QOR_REGISTER(QORMfPlanarTTRS, Implementation, "TolSurf", "QORNull")
QOR_REGISTER(QORMfPrismaticTTRS, Implementation, "TolSurf", "QORNull")
QOR_REGISTER(QORMfRevoluteTTRS, Implementation, "TolSurf", "QORNull")
QOR_REGISTER(QORMfComplexTTRS, Implementation, "TolSurf", "QORNull")
CREATED_BY_NAME(QORMfTTRS, QORMfTTRSCreate)
CREATED_BY_NAME(QORMfSphericalTTRS, QORMfSphericalTTRSCreate)
CREATED_BY_NAME(QORMfCylindricalTTRS, QORMfCylindricalTTRSCreate)
CREATED_BY_NAME(QORMfPlanarTTRS, QORMfPlanarTTRSCreate)
CREATED_BY_NAME(QORMfPrismaticTTRS, QORMfPrismaticTTRSCreate)
CREATED_BY_NAME(QORMfRevoluteTTRS, QORMfRevoluteTTRSCreate)
CREATED_BY_NAME(QORMfComplexTTRS, QORMfComplexTTRSCreate)

QORMfTTRS* NewTTRS(QORMmrTTRSClass type, QOREarlyFeatContainer* container) {
  QORMfTTRS* made = NewMemberFor<QORMfTTRS, QORMfSphericalTTRS, QORMfCylindricalTTRS, QORMfPlanarTTRS,
                                 QORMfPrismaticTTRS, QORMfRevoluteTTRS, QORMfComplexTTRS>(type, container);
  return made ? made : new QORMfTTRS(container);
}

static void TraceTTRS(const char* text) { QORTTRSTraces::TraceTTRS(text, 0); }

// --- Made ---

QORMfTTRS::QORMfTTRS() : Answers("MfTTRS") {
  TraceTTRS("QORMfTTRS::QORMfTTRS() ");
  DeclareAttributes();
  CountAndName();
}

QORMfTTRS::QORMfTTRS(QOREarlyFeatContainer* container) : Answers("MfTTRS", container) {
  TraceTTRS("QORMfTTRS::QORMfTTRS(QOREarlyFeatContainer *cont) ");
  DeclareAttributes();
  CountAndName();
}

QORMfTTRS::QORMfTTRS(const QORMfTTRS& source) : Answers("QORMfTTRS", source) {
  TraceTTRS("QORMfTTRS::QORMfTTRS( const QORMfTTRS& base )");
  CountAndName();
}

QORMfTTRS::~QORMfTTRS() { TraceTTRS("QORMfTTRS::~QORMfTTRS() "); }

void QORMfTTRS::DeclareAttributes() {
  Declare("MRGE", "RGESpecObject", 1024, 0);
  Declare("Components", "RGESpecObject", 1024, 1);
  Declare("Nature", "RGEInteger", 1, 0);
  Declare("ConstructedRGE", "RGESpecObject", 1024, 0);
}

// Classified ones count here too, and take another name then.
void QORMfTTRS::CountAndName() {
  static int made = 0;
  TakeType();
  NameAs("LightTTRS", ++made);
}

void QORMfTTRS::NameAs(const char* prefix, int number) {
  SetNames((std::string(prefix) + "." + std::to_string(number)).c_str(), true, {});
}

// --- What it is ---

HRESULT QORMfTTRS::GetTTRSClass(QORMmrTTRSClass& type) {
  TraceTTRS("QORMfTTRS::GetTTRSClass");
  type = QORMmrTTRSClass_None;
  return S_OK;
}

QORMmrTTRSClass QORMfTTRS::Class() {
  QORMmrTTRSClass type = QORMmrTTRSClass_None;
  GetTTRSClass(type);
  return type;
}

HRESULT QORMfTTRS::GetMRGE(QORIRGE_var& element) {
  TraceTTRS("QORMfTTRS::GetMRGE");
  SelectAttribute("MRGE");
  QORIRGE_var mrge = Class() == QORMmrTTRSClass_None ? nullptr : GetSpecObject(1);
  if (!mrge) return E_FAIL;
  element = mrge;
  return S_OK;
}

QORMmrTTRSType QORMfTTRS::GetNature() {
  SelectAttribute("Nature");
  QORMmrTTRSType nature = GetInteger(1) ? QORMmrNodeTTRS : QORMmrSupportTTRS;
  TraceTTRS(nature == QORMmrNodeTTRS ? "QORMfTTRS::GetNature=>QORMmrNodeTTRS"
                                     : "QORMfTTRS::GetNature=>QORMmrSupportTTRS");
  return nature;
}

int QORMfTTRS::GetFeatureOfSize() {
  TraceTTRS("QORMfTTRS::GetfeatureOfSize");
  SelectAttribute("Nature");
  return GetInteger(2);
}

HRESULT QORMfTTRS::SetFeatureOfSize(int flag) {
  TraceTTRS("QORMfTTRS::SetfeatureOfSize");
  SelectAttribute("Nature");
  return SetInteger(flag, 2);
}

HRESULT QORMfTTRS::GetComponents(QORListValQORBaseUnknown_var& components) {
  TraceTTRS("QORMfTTRS::GetComponents");
  components.RemoveAll();
  SelectAttribute("Components");
  ListSpecObjects(QORISpecObject::ClassName(), components);
  return components.Size() ? S_OK : E_FAIL;
}

// --- Its place ---

HRESULT QORMfTTRS::GetBestCCPFather(QORBaseUnknown_var& father) {
  TraceTTRS("QORMfTTRS::GetBestCCPFather");
  QORListValQORBaseUnknown_var components;
  if (GetComponents(components) != S_OK) return E_FAIL;
  QORListValQORISpecObject_var fathers;
  for (const QORISpecObject_var component : components)
    if (QORISpecObject_var its = component->GetFather()) {
      QORTTRSTraces::TraceTTRS("QORMfTTRS::GetBestCCPFather : ", its->GetName(), 0);
      fathers.Append(its);
    }
  if (fathers.Size() != components.Size()) return E_FAIL;
  QORISpecObject_var best = fathers[1];
  for (int i = 2; i <= fathers.Size(); ++i)
    if (!(best == fathers[i])) best = QORFFindRootFather(best, fathers[i]);
  if (!best) return E_FAIL;
  father = best;
  return S_OK;
}

// Below the father that suits the components it has now, and its MRGE beside it.
void QORMfTTRS::Relocate() {
  QORISpecObject_var self = this, itsFather = self->GetFather();
  QORBaseUnknown_var best;
  if (GetBestCCPFather(best) == S_OK && itsFather && !(best == itsFather)) {
    self->ChangeFather("_FtrList", best, "_FtrList");
    itsFather = self->GetFather();
  }
  QORIRGE_var mrge;
  if (GetMRGE(mrge) != S_OK || !itsFather) return;
  QORISpecObject_var element = mrge, elementsFather = element->GetFather();
  if (elementsFather == itsFather) return;
  if (elementsFather)
    element->ChangeFather("_FtrList", itsFather, "_FtrList");
  else if (QORIDescendants_var children = itsFather)
    children->AppendChild(element);
}

// --- Components come and go ---

using MathRGE = std::unique_ptr<QORMathRGE>;

// Of a classified surface its own, of a group that of its MRGE.
static MathRGE MathOfComponent(const QORBaseUnknown_var& component) {
  QORIRGE_var rge = component;
  if (QORITTRS_var group = rge ? nullptr : component) group->GetMRGE(rge);
  QORMathRGE* math = nullptr;
  if (rge) rge->GetMathRGE(math);
  return MathRGE(math);
}

static bool IsComponentOf(QORMmrTTRSType nature, const QORBaseUnknown_var& component) {
  return nature == QORMmrNodeTTRS ? bool(QORITTRS_var(component)) : bool(QORIRGE_var(component));
}

// Groups that a feature belongs to, each once.
static QORListValQORBaseUnknown_var GroupsOf(const QORBaseUnknown_var& feature) {
  QORISpecAttrAccess_var access = feature;
  std::unique_ptr<QORListValQORBaseUnknown_var> groups(access ? access->ListPointingFeatures(QORITTRS::ClassName())
                                                              : nullptr);
  if (!groups) return {};
  groups->RemoveDuplicates();
  return *groups;
}

// That of a single component is the component, unless others were deleted.
static bool IsReferenceOf(const QORITTRS_var& group, const QORBaseUnknown_var& rge) {
  QORIRGE_var mrge;
  QORListValQORBaseUnknown_var components;
  group->GetComponents(components);
  return group->GetMRGE(mrge) == S_OK && mrge == rge && !components.Locate(rge);
}

// A group within itself could be neither updated nor removed. The reference of a group stands for its components, too.
bool QORMfTTRS::ContainsMe(const QORBaseUnknown_var& component) {
  QORListValQORBaseUnknown_var met{component};
  for (int i = 1; i <= met.Size(); ++i) {
    if (met[i] == this) return true;
    QORListValQORBaseUnknown_var below;
    if (QORITTRS_var group = met[i])
      group->GetComponents(below);
    else
      for (const QORITTRS_var user : GroupsOf(met[i]))
        if (IsReferenceOf(user, met[i])) below.Append(user);
    for (const QORBaseUnknown_var& next : below) met.AppendOnce(next);
  }
  return false;
}

// Behind those that are there. Deleted ones leave their places empty, so the last one may stand further behind.
HRESULT QORMfTTRS::AppendTo(const char* attribute, const QORISpecObject_var& feature, int present) {
  SelectAttribute(attribute);
  int position = present + 1;
  while (GetSpecObject(position)) ++position;
  return SetSpecObject(feature, position);
}

// Through its father, so that all who show his children hear of it.
static void Destroy(const QORISpecObject_var& feature) {
  QORIDescendants_var children = feature ? feature->GetFather() : nullptr;
  if (children)
    children->RemoveChild(feature);
  else if (LifeCycleObject_var life = feature)
    life->remove(0);
}

// The former one goes, unless a group has it as a component.
void QORMfTTRS::ReplaceMRGE(const QORISpecObject_var& element) {
  SelectAttribute("MRGE");
  QORISpecObject_var former = GetSpecObject(1);
  SetSpecObject(element, 1);
  if (!GroupsOf(former).Size()) Destroy(former);
}

void QORMfTTRS::MakeMRGE(QORMathRGE& association) {
  QORIRGEFactory_var factory = QORISpecObject_var(this)->GetFeatContainer();
  QORIRGE_var mrge;
  if (factory && factory->CreateRGE(association, mrge) == S_OK) ReplaceMRGE(mrge);
  Relocate();
}

HRESULT QORMfTTRS::AddComponent(QORBaseUnknown_var& component) {
  QORListValQORBaseUnknown_var components, all;
  GetComponents(components);
  all = components;
  all.Append(component);
  QORITTRS_var other;
  if (!component || QORTTRSServices::RetrieveTTRS(all, other) == S_OK) return E_FAIL;
  QORMmrTTRSType nature = GetNature();
  if (!IsComponentOf(nature, component) || ContainsMe(component)) return E_FAIL;

  MathRGE both;
  if (Class() != QORMmrTTRSClass_None) {
    QORIRGE_var mrge;
    GetMRGE(mrge);
    both.reset(QORMathComputeRGE::ComputeRGE(MathOfComponent(component).get(), MathOfComponent(mrge).get()));
    if (!both || both->GetTTRSclass() != Class()) return E_FAIL;
  }
  if (AppendTo("Components", component, components.Size()) != S_OK) return E_FAIL;
  if (both && nature == QORMmrSupportTTRS && components.Size() == 1)
    MakeMRGE(*both);
  else
    Relocate();
  return S_OK;
}

static QORMmrTTRSClass ClassOfAll(const QORListValQORBaseUnknown_var& components) {
  std::vector<MathRGE> elements;
  QORRawCollPV collection;
  for (const QORBaseUnknown_var& component : components) {
    elements.push_back(MathOfComponent(component));
    if (elements.back()) collection.Append(elements.back().get());
  }
  QORMathRGE* all = QORMathComputeRGE::ComputeRGE(collection);
  QORMmrTTRSClass type = all ? all->GetTTRSclass() : QORMmrTTRSClass_None;
  if (collection.Size() > 1) delete all;
  return type;
}

HRESULT QORMfTTRS::RemoveComponent(QORBaseUnknown_var& component) {
  QORListValQORBaseUnknown_var components, remaining;
  GetComponents(components);
  remaining = components;
  remaining.RemoveValue(component);
  if (remaining.Size() == components.Size()) return E_FAIL;
  QORListValQORBaseUnknown_var searched = remaining;
  QORITTRS_var other;
  if (QORTTRSServices::RetrieveTTRS(searched, other) == S_OK) return E_FAIL;
  QORMmrTTRSType nature = GetNature();
  if (components.Size() < (nature == QORMmrNodeTTRS ? 3 : 2)) return E_FAIL;
  bool isClassified = Class() != QORMmrTTRSClass_None;
  if (isClassified && (!IsComponentOf(nature, component) || ClassOfAll(remaining) != Class())) return E_FAIL;

  SelectAttribute("Components");
  RemoveSpecObject(component);
  if (isClassified && nature == QORMmrSupportTTRS && remaining.Size() == 1) ReplaceMRGE(remaining[1]);
  Relocate();
  return S_OK;
}

// --- Constructed surfaces ---

HRESULT QORMfTTRS::GetConstructedRGEs(QORListValQORBaseUnknown_var& elements) {
  TraceTTRS("QORMfTTRS::GetConstructedRGEs");
  if (Class() == QORMmrTTRSClass_None) return E_FAIL;
  elements.RemoveAll();
  SelectAttribute("ConstructedRGE");
  ListSpecObjects(QORISpecObject::ClassName(), elements);
  return S_OK;
}

HRESULT QORMfTTRS::AddConstructedRGE(QORIRGE_var& element) {
  TraceTTRS("QORMfTTRS::AddConstructedRGE");
  QORIRGE_var mrge, both;
  if (!element || GetMRGE(mrge) != S_OK) return E_FAIL;
  QORIRGEFactory_var factory = QORISpecObject_var(this)->GetFeatContainer();
  if (!factory || factory->CreateRGE(mrge, element, both) != S_OK) return E_FAIL;
  QORMmrTTRSClass type = QORMmrTTRSClass_None;
  both->GetTTRSClass(type);
  if (!(both == mrge) && !(both == element)) Destroy(both);
  QORListValQORBaseUnknown_var elements;
  if (type != Class() || GetConstructedRGEs(elements) != S_OK) return E_FAIL;
  return AppendTo("ConstructedRGE", element, elements.Size());
}

HRESULT QORMfTTRS::RemoveConstructedRGE(QORIRGE_var& element) {
  TraceTTRS("QORMfTTRS::RemoveConstructedRGE");
  if (Class() == QORMmrTTRSClass_None || !element) return E_FAIL;
  SelectAttribute("ConstructedRGE");
  RemoveSpecObject(element);
  return S_OK;
}

// --- Update and removal ---

int QORMfTTRS::IsValid() {
  if (Class() == QORMmrTTRSClass_None) return 1;
  QORTTRSTraces::TraceTTRS("QORMfTTRS::IsValid de ", name, 0);
  QORIBuild_var build = this;
  auto* validation = dynamic_cast<QORTTRSBuild*>(static_cast<QORIBuild*>(build));
  QORMathRGE* association = nullptr;
  int isValid = validation ? validation->IsValid(association) : 0;
  delete association;
  return isValid;
}

int QORMfTTRS::Build() {
  TraceTTRS("QORMfTTRS::Build");
  return QOREarlySpecAttr::Build();
}

// Unless another group has it as a component.
void QORMfTTRS::RemoveMRGE() {
  QORIRGE_var mrge;
  if (GetMRGE(mrge) != S_OK || !IsReferenceOf(this, mrge) || GroupsOf(mrge).Size() > 1) return;
  TraceTTRS(QORISpecObject_var(mrge)->GetFather() ? "QORMfTTRS::remove : desagregation et destruction du MRGE"
                                                  : "QORMfTTRS::remove : destruction du MRGE lie uniquement a ce TTRS");
  Destroy(mrge);
}

void QORMfTTRS::RemoveUnusedComponents() {
  TraceTTRS("QORMfTTRS::remove : cas particulier du TTRS support");
  QORListValQORBaseUnknown_var components;
  GetComponents(components);
  for (int i = 1; i <= components.Size(); ++i) {
    QORISpecObject_var component = components[i];
    if (GroupsOf(component).Size() > 1) {
      QORTTRSTraces::TraceTTRS("QORMfTTRS::remove : NON destruction du RGE composant no", i, 0);
      continue;
    }
    QORTTRSTraces::TraceTTRS(component->GetFather() ? "QORMfTTRS::remove : desagregation et destruction du RGE no "
                                                    : "QORMfTTRS::remove : destruction du RGE composant no",
                             i, 0);
    Destroy(component);
  }
}

void QORMfTTRS::remove(int) {
  QORTTRSTraces::TraceTTRS("entree dans QORMfTTRS::remove de ", name, 0);
  if (GroupsOf(this).Size()) {
    TraceTTRS("QORMfTTRS::remove : ce n'est pas un TTRS terminal => on ne le detruit pas ");
    return;
  }
  TraceTTRS("QORMfTTRS::remove : c'est un TTRS terminal => destruction autorisee");
  if (Class() != QORMmrTTRSClass_None) {
    RemoveMRGE();
    if (GetNature() == QORMmrSupportTTRS) RemoveUnusedComponents();
    TraceTTRS("   QORMfTTRS::remove : destruction autorisee. appel de la methode de base de QOREarlySpecAttr");
  }
  remove(0, 1);
}
