#include "PartDesk/constraint_edit/QORComEditGenericConstraint.h"

#include "PartDesk/services/QORMMUIPathAnalyse.h"
#include "PartDesk/services/QORMMUIServices.h"
#include "commands/frame/QORFrmEditor.h"
#include "features/QORIRedrawEvent.h"
#include "panels/QORDlgNotify.h"
#include "panels/main_window.h"
#include "system/catalogs.h"

static qor::Weak<QORComEditGenericConstraint> liveEdition;

QORComEditGenericConstraint::QORComEditGenericConstraint(const QORString& name, QORCommandMode mode,
                                                         const QORBaseUnknown_var& edited, const GUID& interfaceId)
    : QORStateCommand(name, 0, mode),
      edited(edited),
      workedBefore(GetWorkedPath()),
      editor(QORMMUIServices::Editor()),
      interfaceId(interfaceId) {
  if (liveEdition) liveEdition->RequestDelayedDestruction();
  liveEdition = this;
}

QORPathElement QORComEditGenericConstraint::GetWorkedPath() {
  QORFrmEditor* editor = QORMMUIServices::Editor();
  if (liveEdition && liveEdition->editor == editor) return liveEdition->workedBefore;
  return editor ? editor->GetFormerActivePath() : QORPathElement();
}

QORComEditGenericConstraint::~QORComEditGenericConstraint() {
  if (panel) panel->RequestDelayedDestruction();
}

QORDialogAgent* QORComEditGenericConstraint::NewAgent(const char* suffix) {
  return new QORDialogAgent(GetName() + suffix, 0, QORCommandBeside);
}

// --- Texts: those of all editions stand in one file, by their classes ---

const char* QORComEditGenericConstraint::GetResourceFilename(int level) {
  return level ? QORStateCommand::GetResourceFilename(level) : "QORCstEditPanel";
}

const char* QORComEditGenericConstraint::GetResourceClass(int level) {
  return level ? QORStateCommand::GetResourceClass(level) : GetName().CastToCharPtr();
}

int QORComEditGenericConstraint::IsOtherResourceFile(int level) {
  return level ? QORStateCommand::IsOtherResourceFile(level) : 1;
}

// --- Life ---

int QORComEditGenericConstraint::Activate(QORCommand* from, QORNotification* notification) {
  if (!validated) ExecuteUndoAtEnd();
  if (QORFrmEditor* now = QORMMUIServices::Editor(); now && !selected) selected.emplace(now->GetCSO());
  if (deactivated && panel) panel->SetSensitivity(QORDialog::Sensitive);
  return QORStateCommand::Activate(from, notification);
}

int QORComEditGenericConstraint::Desactivate(QORCommand* from, QORNotification* notification) {
  if (panel) panel->SetSensitivity(QORDialog::Insensitive);
  deactivated = true;
  return QORStateCommand::Desactivate(from, notification);
}

int QORComEditGenericConstraint::Cancel(QORCommand* from, QORNotification* notification) {
  selected.reset();
  if (panel) panel->SetVisibility(QORDialog::Hidden);
  if (QORIRedrawEvent_var shown = edited; validated && shown) shown->Redraw();
  return QORStateCommand::Cancel(from, notification);
}

int QORComEditGenericConstraint::WhenEnterEditState(void*) {
  if (panel) panel->SetVisibility(QORDialog::Shown);
  return 1;
}

int QORComEditGenericConstraint::WhenLeaveEditState(void*) {
  if (panel) panel->SetVisibility(QORDialog::Hidden);
  return 1;
}

int QORComEditGenericConstraint::WhenNotEditable(void*) {
  auto text = [](const char* key, const char* otherwise) {
    std::string whole = std::string("QORCstEditPanel.QORComEditGenericConstraint.WarningBox.") + key;
    return QORMsgCatalog::BuildMessage("QORCstEditPanel", whole.c_str(), nullptr, 0, otherwise);
  };
  qor::ShowBox(GetName() + "WarningMessage", 0x8100000, text("Message", " Constraint not editable \n"),
               text("Title", "Constraint Editor"), this);
  return 1;
}

int QORComEditGenericConstraint::ExitOnOk(void*) {
  validated = true;
  NoUndoAtEnd();
  return UpdateGeometry();
}

// --- Selection ---

QORPathElement* QORComEditGenericConstraint::SearchInCSO(const QORBaseUnknown_var& object, QORCSO* selection) {
  QORFrmEditor* editor = QORMMUIServices::Editor();
  if (!selection && editor) selection = editor->GetCSO();
  for (int i = selection ? selection->GetSize() : 0; i > 0; --i) {
    auto* path = dynamic_cast<QORPathElement*>((*selection)[i]->GetImpl());
    if (path && object && QORMMUIPathAnalyse(path).Search(interfaceId) == object) return path;
  }
  return nullptr;
}

void QORComEditGenericConstraint::RemoveCstFromCSO() {
  QORPathElement_var path = edited ? SearchInCSO(edited, nullptr) : nullptr;
  if (path) QORMMUIServices::Editor()->GetCSO()->RemoveElement(path);
}
