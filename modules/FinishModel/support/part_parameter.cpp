// The parameter "Material" of a part: its value is the label of the material that lies on the part. A value that a user
// or a formula gives it is looked up in the default library, and applied as a link.
#include "FinishModel/services/material_services.h"
#include "FinishModel/shared/model.h"
#include "FinishModel/support/QORMatPartSupport.h"
#include "features/QORIContainer.h"
#include "features/QORInit.h"
#include "features/documents/QORDocument.h"
#include "knowledge/QORICkeInst.h"
#include "knowledge/QORICkeParmFactory.h"
#include "knowledge/QORICkeRelation.h"
#include "knowledge/QORICkeRelationFactory.h"
#include "knowledge/QORIParmEvents.h"
#include "knowledge/QORIParmPublisher.h"
#include "knowledge/QORParmNotification.h"
#include "system/catalogs.h"
#include "system/errors.h"

using materials::Field;

static const char* const parametersOfPart = "UserParameters";

static QORUnicodeString ValueOf(const QORICkeParm_var& parameter) { return parameter->Value()->AsText(); }

QORUnicodeString QORMatPartSupport::ExpectedValue() {
  QORIMaterialFeature_var material = _positionedMaterial ? qor::Take(_positionedMaterial->GetMaterial()) : nullptr;
  return material ? material->GetLabel() : materials::Message("NoMaterial");
}

// --- The parameter ---

static QORICkeParm_var FindIn(const QORIParmPublisher_var& set) {
  QORListValQORISpecObject_var parameters;
  set->GetDirectChildren(QORICkeParm::ClassName(), parameters);
  for (QORICkeParm_var parameter : parameters)
    if (parameter->Kind() == QORICkeParm::PartMaterial) return parameter;
  return nullptr;
}

// Parts of an older layout hold the parameter themselves.
QORICkeParm* QORMatPartSupport::GetLiteral() {
  QORICkeParm_var found;
  if (Field sets(GetImpl(), parametersOfPart); !sets.IsDefined())
    found = Field(GetImpl(), "Material").Feature();
  else if (QORIParmPublisher_var set = sets.Feature())
    found = FindIn(set);
  else
    materials::Trace("(QORMatPartSupport::GetLiteral) Warning: Unable to get parameter set\n");
  if (found) found->AddRef();
  return found;
}

void QORMatPartSupport::FollowLiteral(const QORICkeParm_var& parameter) {
  QORIParmEvents_var events = parameter;
  if (!events) return;
  using This = QORMatPartSupport;
  if (!parameterModified)
    parameterModified = AddCallback<This>(events, events->GetValueEventName(), &This::LiteralModifiedCB);
  if (!parameterDeleted)
    parameterDeleted = AddCallback<This>(events, events->GetDeleteEventName(), &This::LiteralDeletedCB);
}

QORISpecObject_var QORMatPartSupport::ParameterSet() {
  QORISpecObject_var part = GetImpl();
  Field sets(part, parametersOfPart);
  if (!sets.IsDefined()) {
    part->AddAttribute(parametersOfPart, tk_component, sp_NEUTRAL);
    sets = Field(part, parametersOfPart);
  }
  if (QORISpecObject_var set = sets.Feature()) return set;
  QORICkeRelationFactory_var factory = part->GetFeatContainer();
  QORISpecObject_var set = factory ? factory->MakeParameterSet("") : nullptr;
  if (set) sets.access->SetSpecObject(sets.key, set);
  return set;
}

void QORMatPartSupport::CreateLiteral() {
  if (partDeleting) return;
  QORICkeParm_var parameter = qor::Take(GetLiteral());
  if (!parameter) {
    QORIParmPublisher_var set = ParameterSet();
    QORICkeParmFactory_var factory = QORISpecObject_var(GetImpl())->GetFeatContainer();
    if (!set || !factory) return;
    parameter = factory->MakeText(materials::Message("MaterialPageTitle"), ExpectedValue());
    parameter->SetKind(QORICkeParm::PartMaterial);
    set->Append(parameter);
  }
  FollowLiteral(parameter);
}

void QORMatPartSupport::PutExpected(const QORICkeParm_var& parameter) {
  if (long id = std::exchange(parameterModified, 0)) RemoveCallback(QORIParmEvents_var(parameter), id);
  parameter->PutText(ExpectedValue());
  FollowLiteral(parameter);
}

void QORMatPartSupport::UpdateLiteral() {
  if (partDeleting) return;
  QORICkeParm_var parameter = qor::Take(GetLiteral());
  if (!parameter) {
    materials::Trace("(QORMatPartSupport::UpdateLiteral) Warning: Unable to get 'Material' literal\n");
    CreateLiteral();
  } else if (!(ValueOf(parameter) == ExpectedValue())) {
    PutExpected(parameter);
  }
}

// Unless the formula has another value by now: then that material comes.
bool QORMatPartSupport::IsDriven() {
  QORICkeParm_var parameter = qor::Take(GetLiteral());
  return parameter && parameter->Driver() && ValueOf(parameter) == ExpectedValue();
}

int QORMatPartSupport::IsLiteralLocked() {
  if (partDeleting) return 1;
  if (!IsDriven()) return 0;
  QORUnicodeString why =
      QORMsgCatalog::BuildMessage("QORListParamFormula", "QORListParamFormula.Warning_.Text", nullptr, 0);
  materials::Tell("errNotify", QORUnicodeString("Material\n") + why, materials::Message("ErrorStr"));
  return 1;
}

// --- A value from outside ---

static QORIMaterialFeature_var FindMaterial(QORDocument* library, const QORUnicodeString& label) {
  QORInit_var document(library);
  QORIContainer_var container = qor::Take(document->GetRootContainer(QORIContainer::ClassName()));
  if (container)
    for (QORIMaterialFeature_var material : container->ListMembers(QORIMaterialFeature::ClassName()))
      if (material->GetLabel() == label) return material;
  return nullptr;
}

// Whether anything that is open links to a material of the library.
static bool IsUsed(QORDocument* library) {
  QORIContainer_var container = qor::Take(QORInit_var(library)->GetRootContainer(QORIContainer::ClassName()));
  if (container)
    for (auto& material : container->ListMembers(QORIMaterialFeature::ClassName()))
      if (materials::UsersOf(material).Size()) return true;
  return false;
}

void QORMatPartSupport::Apply(const QORIMaterialFeature_var& material) {
  if (_positionedMaterial) {
    _positionedMaterial->SetMaterial(material);
    return;
  }
  materials::Lay(material, QORBaseUnknown_var(GetImpl()), materials::MaterialContainer(GetImpl()));
}

// The library closes again if it was opened for the search and nothing links to it.
void QORMatPartSupport::ApplyNamed(const QORUnicodeString& label) {
  bool opened = false;
  QORDocument* library = GetMaterialCatalog(&opened);
  if (!library) return;
  QORIMaterialFeature_var material;
  QORError* error = qor::Guard([&] {
    material = FindMaterial(library, label);
    if (!materials::HasIcon(material)) {
      materials::Trace("(QORMatPartSupport::LiteralModifiedCB) Warning: material not found in samples\n");
      qor::Raise(new QORInputError(1, "ERR_0001", "QORMatMaterial"));
    }
    Apply(material);
  });
  material = nullptr;
  if (opened && !IsUsed(library)) materials::RemoveFeature(library);
  if (error) qor::Raise(error);
}

void QORMatPartSupport::LiteralModifiedCB(const char*, void*, QORNotification* notification, void*, long) {
  auto* change = dynamic_cast<QORParmNotification*>(notification);
  QORICkeParm_var parameter = change ? change->GetInterfaceObject() : nullptr;
  if (!parameter) return;
  QORUnicodeString value = ValueOf(parameter);
  if (value == materials::Message("NoMaterial")) {
    if (_positionedMaterial) SetMaterial(nullptr);  // perhaps one that is gone from its library
    return;
  }
  if (value == ExpectedValue()) return;
  QORError* error = qor::Guard([&] { ApplyNamed(value); });
  if (!error) return;
  PutExpected(parameter);
  if (!error->IsAKindOf(QORInputError::ClassName())) qor::Raise(error);
  materials::Tell("errNotify", error->GetNLSMessage(), materials::Message("ErrorStr"));
  Flush(error);
}

// A part that goes tells so before its parameters do. One that goes alone comes again with the next material.
void QORMatPartSupport::LiteralDeletedCB(const char*, void*, QORNotification* notification, void*, long) {
  auto* change = dynamic_cast<QORParmNotification*>(notification);
  QORBaseUnknown_var parameter = change ? change->GetInterfaceObject() : nullptr;
  for (long* subscription : {&parameterModified, &parameterDeleted})
    if (long id = std::exchange(*subscription, 0); id && parameter) RemoveCallback(parameter, id);
  partDeleting = !partDeletion;
}

// Undo brings back a parameter that went alone, and takes the one away that came for it.
bool QORMatPartSupport::ResumeLiteral() {
  QORIParmEvents_var events = QORICkeParm_var(qor::Take(GetLiteral()));
  if (!events || IsSubscribed(qor::Unknown(this), events, events->GetDeleteEventName())) return false;
  parameterModified = 0;
  parameterDeleted = 0;
  partDeleting = 0;
  CreateLiteral();
  return true;
}
