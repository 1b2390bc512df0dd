#include "PartDesk/states/QORMMUIStateCommand.h"

#include "PartDesk/interfaces/QORIMMUICmdHeaderManager.h"
#include "PartDesk/services/QORMMUIServices.h"
#include "PartKernel/interfaces/QORIMechanicalFeature.h"
#include "PartKernel/interfaces/QORIPrtManagement.h"
#include "commands/frame/QORFrmEditor.h"
#include "commands/selection/QORCSO.h"
#include "commands/selection/QORHSO.h"
#include "commands/selection/QORISO.h"
#include "commands/selection/QORPSO.h"
#include "features/QORIGraphicProperties.h"
#include "features/QORIPathAccess.h"
#include "features/documents/QORDocument.h"

QORMMUIStateCommand::QORMMUIStateCommand(const QORString& name, unsigned long long behavior, QORCommandMode mode)
    : QORStateCommand(name, behavior, mode) {}

// --- Selections ---

QORFrmEditor* QORMMUIStateCommand::GetEditor() { return QORFrmEditor::GetCurrentEditor(); }

QORCSO* QORMMUIStateCommand::GetCSO() const { return GetEditor() ? GetEditor()->GetCSO() : nullptr; }

QORHSO* QORMMUIStateCommand::GetHSO() const { return GetEditor() ? GetEditor()->GetHSO() : nullptr; }

QORPSO* QORMMUIStateCommand::GetPSO() const { return GetEditor() ? GetEditor()->GetPSO() : nullptr; }

QORISO* QORMMUIStateCommand::GetISO() const { return GetEditor() ? GetEditor()->GetISO() : nullptr; }

void QORMMUIStateCommand::EmptySO() {
  for (QORSO* set : {static_cast<QORSO*>(GetCSO()), static_cast<QORSO*>(GetHSO()), static_cast<QORSO*>(GetPSO())})
    if (set) set->Empty();
}

static QORPathElement* AddTo(QORSO* set, QORPathElement* path) {
  if (set && path) set->AddElement(path, 1);
  return path;
}

QORPathElement* QORMMUIStateCommand::AddInCSO(QORBaseUnknown* object) {
  return AddTo(GetCSO(), GivePathElementFrom(object));
}

QORPathElement* QORMMUIStateCommand::AddInHSO(QORBaseUnknown* object) {
  return AddTo(GetHSO(), GivePathElementFrom(object));
}

QORPathElement* QORMMUIStateCommand::AddInPSO(QORBaseUnknown* object) {
  return AddTo(GetPSO(), GivePathElementFrom(object));
}

QORBaseUnknown* QORMMUIStateCommand::AddInISO(QORBaseUnknown* object) {
  if (GetISO() && object) GetISO()->AddElement(object);
  return object;
}

// --- Paths ---

// The path that leads to the UI-active object, without the document on its top, and from there on.
static QORPathElement* ContinueActivePath(const QORIPathAccess_var& access, QORBaseUnknown* object) {
  QORPathElement active = QORMMUIServices::UIActivePath();
  if (active.Size() && dynamic_cast<QORDocument*>(active.GetTopElement()->GetImpl())) {
    active.InitToTopElement();
    active.NextChildElement();
    active.RemoveElement();
  }
  QORPathElement* own = access->GetPathElement();
  if (!own) {
    own = new QORPathElement(&active);
    own->AddChildElement(object->GetImpl());
    return own;
  }
  active.InitToLeafElement();
  while (QORBaseUnknown* above = active.NextFatherElement()) own->AddFatherElement(above);
  return own;
}

QORPathElement* QORMMUIStateCommand::MakePath(QORBaseUnknown* object) {
  QORIPathAccess_var access = object;
  if (!access) {
    QORISpecObject_var start = GiveMyFeature();
    if (!QORIPathAccess_var(start)) start = GetPart();
    return QORMMUIServices(start).MakePathElement(object);
  }
  return QORISpecObject_var(object) ? QORMMUIServices(object).MakePathElement(nullptr)
                                    : ContinueActivePath(access, object);
}

QORPathElement* QORMMUIStateCommand::GivePathElementFrom(QORBaseUnknown* object) {
  if (auto* path = object ? dynamic_cast<QORPathElement*>(object->GetImpl()) : nullptr) {
    path->AddRef();  // the caller releases every path alike
    return path;
  }
  QORPathElement* path = MakePath(object);
  // A hidden feature does not stand in the paths of what it holds.
  QORIGraphicProperties_var properties = GiveMyFeature();
  if (!path || !properties || properties->GetShowAttribut()) return path;
  path->InitToLeafElement();
  path->NextFatherElement();
  QORBaseUnknown* above = path->NextFatherElement();
  if (above && GiveMyFeature() != above && path->FindElement(GiveMyFeature())) path->RemoveElement();
  return path;
}

// --- The part at work ---

QORIPrtPart_var QORMMUIStateCommand::GetPart() const {
  return GetEditor() ? qor::Take(QORMMUIServices::UIActivePath().Search(QORIPrtPart::ClassId())) : nullptr;
}

QORISpecObject_var QORMMUIStateCommand::GetCurrentFeature() const {
  QORIPrtPart_var part = GetPart();
  return part ? part->GetCurrentFeature() : QORISpecObject_var();
}

void QORMMUIStateCommand::SetCurrentFeature(QORISpecObject* current) {
  QORIMechanicalFeature_var mechanical = current;
  QORIPrtManagement_var part = mechanical ? mechanical->GetPart() : QORISpecObject_var();
  if (part) part->SetCurrentFeature(current);
}

void QORMMUIStateCommand::SetActiveObject(QORBaseUnknown* object) {
  if (!GetEditor()) return;
  QORPathElement_var path = qor::Take(GivePathElementFrom(object));
  if (path) GetEditor()->SetActivePath(path);
}

void QORMMUIStateCommand::UpdateIcons() {
  QORIMMUICmdHeaderManager_var headers = QORBaseUnknown_var(GetEditor());
  if (headers) headers->SetPart(GetPart());
}
