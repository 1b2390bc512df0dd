#include "PartDesk/editing/QORMMUIIsolateCom.h"

#include "PartDesk/editing/QORMMUIIsolateDlg.h"
#include "PartDesk/services/MMUITrace.h"
#include "PartDesk/services/QORMMUINotify.h"
#include "PartDesk/services/QORMMUIPathAnalyse.h"
#include "PartDesk/services/QORMMUIServices.h"
#include "PartDesk/updates/QORPrtUpdateCom.h"
#include "PartKernel/interfaces/QORIGeometricalElement.h"
#include "PartKernel/interfaces/QORIIsolate.h"
#include "PartKernel/interfaces/QORIMechanicalImport.h"
#include "PartKernel/interfaces/QORIMechanicalImportFactory.h"
#include "PartPrefs/settings/QORMmuLevelManager.h"
#include "PartVerbs/services/QORMcoCCPServices.h"
#include "commands/frame/QORApplicationFrame.h"
#include "commands/frame/QORFrmEditor.h"
#include "commands/workshops/factory.h"
#include "features/LifeCycleObject.h"
#include "panels/QORDlgCheckButton.h"
#include "system/errors.h"

QOR_COMMAND(QORMMUIIsolateCom)

// The next dialog opens with the button as the user left it in the last one.
static int checkState = QORDlgCheckButton::On;

QORMMUIIsolateCom::QORMMUIIsolateCom() : QORStateCommand("Isolate", 0, QORCommandExclusive) {}

int QORMMUIIsolateCom::Activate(QORCommand*, QORNotification*) { return 0; }

int QORMMUIIsolateCom::Cancel(QORCommand*, QORNotification*) {
  if (failed) ExecuteUndoAtEnd();
  return 0;
}

const char* QORMMUIIsolateCom::GetResourceFilename(int level) {
  return level ? QORStateCommand::GetResourceFilename(level - 1) : "PartDesk";
}

const char* QORMMUIIsolateCom::GetResourceClass(int level) {
  return level ? QORStateCommand::GetResourceClass(level - 1) : "QORMMUIIsolateCom";
}

int QORMMUIIsolateCom::IsOtherResourceFile(int level) {
  return level ? QORStateCommand::IsOtherResourceFile(level - 1) : 1;
}

// ---- the graph

// Only elements that will be replaced stay selected, and what is none of the three kinds.
void QORMMUIIsolateCom::SortSelection() {
  QORFrmEditor* editor = QORMMUIServices::Editor();
  if (!editor) return;
  QORCSO& cso = *editor->GetCSO();
  for (int i = cso.GetSize(); i >= 1; --i) {
    QORBaseUnknown_var element = cso[i];
    QORMMUIPathAnalyse path(dynamic_cast<QORPathElement*>(element->GetImpl()));
    if (QORBaseUnknown_var import = path.Search(QORIMechanicalImport::ClassId())) {
      imports.Append(import);
      lastObject = import;
    } else if (QORBaseUnknown_var object = path.Search(QORIIsolate::ClassId())) {
      isolatable.Append(object);
      lastObject = object;
    } else if (!path.Search(QORIGeometricalElement::ClassId())) {
      continue;
    } else if (QORMmuLevelManager::ISOLATE_GEOM()) {
      geometries.Append(element);
      continue;
    }
    cso.RemoveElement(element, 0);
  }
  cso.DispatchChange();
}

void QORMMUIIsolateCom::BuildGraph() {
  SortSelection();
  QORDialogState* initial = GetInitialState("InitialState");
  if (!geometries.Size()) {
    AddTransition(initial, nullptr, nullptr, Action(&QORMMUIIsolateCom::DoIsolate));
    return;
  }
  dialog = new QORMMUIIsolateDlg;
  dialog->SetFather(this);
  QORDlgCheckButton* check = dialog->GetCheckButton();
  auto agent = [](const char* name, QORCommand* sender, const qor::Kind& kind) {
    auto* made = new QORDialogAgent(name, 0, QORCommandBeside);
    made->AcceptOnNotify(sender, kind);
    return made;
  };
  okAgent = agent("OkAgent", dialog, dialog->GetOKNotification());
  cancelAgent = agent("CancelAgent", dialog, dialog->GetCancelNotification());
  cancelAgent->AcceptOnNotify(dialog, dialog->GetWindowCloseNotification());
  deleteAgent = agent("DeleteAgent", check, check->GetModifyNotification());

  isolateState = AddDialogState("IsolateState");
  for (QORCommand* one : std::initializer_list<QORCommand*>{okAgent, cancelAgent, deleteAgent, dialog})
    isolateState->AddDialogAgent(one);
  AddTransition(initial, isolateState);
  AddTransition(isolateState, isolateState, IsOutputSetCondition(deleteAgent),
                Action(&QORMMUIIsolateCom::SetDeleteOption));
  AddTransition(isolateState, nullptr, IsOutputSetCondition(okAgent), Action(&QORMMUIIsolateCom::DoIsolate));
  AddTransition(isolateState, GetCancelState(), IsOutputSetCondition(cancelAgent), Action(&QORMMUIIsolateCom::Leave));
  check->SetState(checkState);
  deletesParents = check->IsOn();
}

int QORMMUIIsolateCom::SetDeleteOption(void*) {
  deleteAgent->InitializeAcquisition();
  checkState = dialog->GetCheckButton()->GetState();
  deletesParents = dialog->GetCheckButton()->IsOn();
  return 1;
}

int QORMMUIIsolateCom::Leave(void*) {
  QORMMUIServices::EmptySO();
  return 1;
}

// ---- the work

// Some may have gone since they were chosen, or go with others.
void QORMMUIIsolateCom::BreakLinks() {
  for (int i = imports.Size(); i >= 1; --i)
    if (QORIMechanicalImport_var import = imports[i]) import->BreakLink();
}

void QORMMUIIsolateCom::IsolateObjects() {
  for (int i = isolatable.Size(); i >= 1; --i)
    if (QORIIsolate_var object = isolatable[i]) object->Isolate();
}

// An element that nobody uses needs no consent. The copy goes again when somebody refuses it.
QORISpecObject_var QORMMUIIsolateCom::ReplaceByCopy(QORPathElement* path) {
  QORISpecObject_var element = QORMMUIPathAnalyse(path).Search(QORIGeometricalElement::ClassId());
  QORIMechanicalImportFactory_var factory = element ? QORBaseUnknown_var(element->GetFeatContainer()) : nullptr;
  if (!factory) return {};
  QORISpecObject_var copy = factory->CreateNonAssociativeImport(path, QORIGeometricalElement::ClassName(), nullptr);
  if (!copy) return {};
  QORMcoCCPServices services(element, nullptr);
  int accepted = 0;
  QORUnicodeString reason;
  if (services.NumberOfReplacePointingElements()) {
    services.CanBeReplacedBy(copy, accepted, reason);
    if (!accepted) {
      QORApplicationFrame::GetFrame()->SetMessage(reason);
      LifeCycleObject_var(copy)->remove(0);
      return {};
    }
    services.ReplaceBy(copy);
  }
  return copy;
}

// What was not replaced is still needed: it is neither selected nor deleted any more.
void QORMMUIIsolateCom::IsolateGeometry() {
  QORFrmEditor* editor = QORMMUIServices::Editor();
  if (!geometries.Size() || !editor) return;
  QORListValQORBaseUnknown_var replaced;
  QORListValQORISpecObject_var copies;
  for (int i = geometries.Size(); i >= 1; --i)
    if (QORISpecObject_var copy = ReplaceByCopy(dynamic_cast<QORPathElement*>(geometries[i]->GetImpl()))) {
      copies.Append(copy);
      replaced.Append(geometries[i]);
    }
  QORMMUIServices::EmptySO();
  if (!replaced.Size()) return;
  for (const QORBaseUnknown_var& path : replaced) editor->GetCSO()->AddElement(path, 0);
  editor->GetCSO()->DispatchChange();
  if (QORMcoCCPServices::DeleteElemInCSO(deletesParents ? QORMcoCCPServices::WithParents : 0)) failed = true;
  QORMMUIServices::EmptySO();
  if (failed) return;
  for (const QORISpecObject_var& copy : copies) QORMMUIServices::PutIntoCSO(copy);
}

int QORMMUIIsolateCom::DoIsolate(void*) {
  QORError* error = qor::Guard([&] {
    BreakLinks();
    IsolateObjects();
    IsolateGeometry();
  });
  if (error) {
    new QORMMUINotify(error);
    Flush(error);
    failed = true;
  }
  if (lastObject && !failed) new QORPrtUpdateCom(lastObject, 1, 0, 0, QORPrtUpdateCom::RunsAtOnce);
  return 1;
}
