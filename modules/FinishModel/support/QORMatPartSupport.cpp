#include "FinishModel/support/QORMatPartSupport.h"

#include "FinishModel/shared/model.h"
#include "features/QORIDocEvents.h"
#include "features/QORISpecEvents.h"
#include "features/documents/QORDocument.h"
#include "features/journal/Journal.h"
#include "knowledge/outside/QORIMaterialFeature.h"
#include "knowledge/outside/QORIMigrate.h"

using materials::Field, materials::Keys;

QOR_REGISTER(QORMatPartSupport, DataExtension, "Material", "MechanicalPart")
QOR_ANSWERS(QORMatPartSupport, QORIMaterialSupport)

static const char* const attributeOfPart = "PositionedMaterial";

// It is made when somebody first asks the part, which may be in the middle of an action: what it does then is no part
// of that action.
QORMatPartSupport::QORMatPartSupport() {
  features::Journal::Pause pause;
  if (QORIMigrate_var older = GetImpl()) older->UpdateSpec();
  Field lying(GetImpl(), attributeOfPart);
  if (lying.IsValued()) {
    materials::Disconnect(GetImpl(), lying.Feature());  // this object follows it instead
    if (QORIPositionedMaterial_var positioned = lying.Feature()) {
      SetAttribute(positioned);
      RestoreConnections(positioned);
    }
  }
  CreateLiteral();
  if (_positionedMaterial && QORIMaterialFeature_var(qor::Take(_positionedMaterial->GetMaterial())))
    UpdateLiteral();  // it may have got another name meanwhile
  Subscribe();
}

QORMatPartSupport::~QORMatPartSupport() { document = nullptr; }

void QORMatPartSupport::Subscribe() {
  using This = QORMatPartSupport;
  document = QORDocument::Of(GetImpl());
  QORBaseUnknown_var publisher(document);
  if (QORIDocEvents_var events = publisher) {
    beforeUndoRedo = AddCallback<This>(publisher, events->GetBeforeUndoRedoEvent(), &This::BeforeUndoRedoCB);
    undoRedo = AddCallback<This>(publisher, events->GetAfterUndoRedoEvent(), &This::UndoRedoCB);
    paste = AddCallback<This>(publisher, events->GetPasteEvent(), &This::PasteCB);
    linkChange = AddCallback<This>(publisher, events->GetEditLinksEvent(), &This::LinkModifCB);
  }
  if (QORISpecEvents_var part = GetImpl())
    partDeletion = AddCallback<This>(part, part->GetDestructionEventName(), &This::DeleteCB);
}

// Connections are not stored.
void QORMatPartSupport::RestoreConnections(const QORIPositionedMaterial_var& positioned) {
  if (QORISpecObject_var material = Field(positioned, Keys::GetKeyPositionedMaterialMaterialLink).Linked()) {
    materials::Connect(positioned, material);
    materials::ConnectAll({material, Keys::GetKeyMaterialApplicativeSpecList});
  }
  materials::ConnectAll({positioned, Keys::GetKeyPositionedMaterialApplicativeSpecList});
}

// --- The material ---

int QORMatPartSupport::SetMaterial(QORIPositionedMaterial* material) {
  if (IsLiteralLocked() || !SetAttribute(material)) return 0;
  QORISpecObject_var part = GetImpl();
  Field lying(part, attributeOfPart);
  if (_positionedMaterial) {
    if (!lying.IsDefined()) {
      materials::Trace("(QORMatPartSupport::SetMaterial) WARNING: 'PositionedMaterial' attribute is not defined\n");
      part->AddAttribute(attributeOfPart, tk_component, sp_NEUTRAL);
      lying = Field(part, attributeOfPart);
    }
    lying.access->SetSpecObject(lying.key, _positionedMaterial);
  } else if (lying.IsDefined()) {
    lying.access->Unset(lying.key);
  }
  UpdateLiteral();
  materials::TellModified(part);
  materials::Redraw(part);
  return 1;
}

// Undo, redo and paste change the attribute behind this object's back.
QORIPositionedMaterial* QORMatPartSupport::GetMaterial() {
  QORIPositionedMaterial_var lying = Field(GetImpl(), attributeOfPart).Feature();
  if (!(lying == _positionedMaterial)) {
    materials::Trace("(QORMatPartSupport::GetMaterial) Updating _positionedMaterial\n");
    QORMatSupportExt::SetMaterial(lying);
  }
  if (lying) lying->AddRef();
  return lying;
}

// --- What happens around it ---

void QORMatPartSupport::MaterialChanged() {
  QORMatSupportExt::MaterialChanged();
  UpdateLiteral();  // it may have another name
}

void QORMatPartSupport::UpdatePointingSupports(const QORBaseUnknown_var& material) {
  for (auto& user : materials::UsersOf(material)) {
    QORISpecObject_var support = user->GetFather();
    if (!support || support == GetImpl()) continue;
    materials::Refresh(support);
    materials::TellModified(user);
  }
}

void QORMatPartSupport::BeforeUndoRedoCB(const char*, void*, QORNotification* notification, void*, long) {
  for (auto& object : qor::TouchedBy(notification))
    if (QORIMaterialFeature_var(object)) UpdatePointingSupports(object);
}

void QORMatPartSupport::UndoRedoCB(const char*, void*, QORNotification* notification, void*, long) {
  ResumeLiteral();
  for (auto& object : qor::TouchedBy(notification))
    if (QORIPositionedMaterial_var positioned = object) {
      RestoreConnections(positioned);  // a removal or another material cut them
      materials::TellModified(positioned);
      materials::Redraw(GetImpl());
      if (QORIMaterialFeature_var material = qor::Take(positioned->GetMaterial())) UpdatePointingSupports(material);
    } else if (object == GetImpl()) {
      QORIPositionedMaterial_var before = _positionedMaterial, lying = qor::Take(GetMaterial());
      if (lying) materials::Disconnect(GetImpl(), lying);
      if (before == lying) continue;
      UpdateLiteral();
      materials::TellModified(GetImpl());
      materials::Redraw(GetImpl());
    }
}

// Parameters that were cut come back, from whatever part.
void QORMatPartSupport::PasteCB(const char*, void*, QORNotification*, void*, long) {
  if (ResumeLiteral()) UpdateLiteral();
}

void QORMatPartSupport::LinkModifCB(const char*, void*, QORNotification*, void*, long) {
  QORIMaterialFeature_var material = _positionedMaterial ? qor::Take(_positionedMaterial->GetMaterial()) : nullptr;
  if (!material) return;
  materials::Connect(_positionedMaterial, material);  // once, however often it is asked for
  QORISpecObject_var(_positionedMaterial)->Update(nullptr);
  materials::TellModified(GetImpl());
  materials::Redraw(GetImpl());
}

void QORMatPartSupport::DeleteCB(const char*, void*, QORNotification*, void*, long) {
  if (document)
    for (long* subscription : {&undoRedo, &beforeUndoRedo, &linkChange, &paste})
      if (long id = std::exchange(*subscription, 0)) RemoveCallback(QORBaseUnknown_var(document), id);
  if (long id = std::exchange(partDeletion, 0)) RemoveCallback(GetImpl(), id);
  SetAttribute(nullptr);
}
