#include "panels/formulas.h"

#include "commands/agents/selection_request.h"
#include "commands/dialogs/QORCommandStack.h"
#include "commands/dialogs/QORStateCommand.h"
#include "commands/frame/QORFrmEditor.h"
#include "commands/history/turn.h"
#include "commands/history/update_soon.h"
#include "commands/workshops/factory.h"
#include "features/QORIAlias.h"
#include "features/QORIDocEvents.h"
#include "features/QORISpecObject.h"
#include "features/QORSpecRoot.h"
#include "features/documents/QORDocument.h"
#include "features/journal/Journal.h"
#include "features/notices/edited_object.h"
#include "knowledge/QORCkeError.h"
#include "knowledge/QORICkeNaming.h"
#include "knowledge/QORICkeParmFactory.h"
#include "knowledge/QORICkeRelationExp.h"
#include "knowledge/QORIComputedParms.h"
#include "knowledge/QORILiteralsRoot.h"
#include "knowledge/QORIParmAsStored.h"
#include "knowledge/QORIParmEvents.h"
#include "knowledge/QORIParmPublisher.h"
#include "knowledge/QORIParmSelector.h"
#include "knowledge/QORKweServices.h"
#include "knowledge/QORParmDictionary.h"
#include "knowledge/expression.h"
#include "knowledge/literals.h"
#include "panels/DialogCommand.h"
#include "panels/QORCkeParamFrame.h"
#include "panels/QORDlgEditor.h"
#include "panels/QORDlgLabel.h"
#include "panels/QORDlgMultiList.h"
#include "panels/QORDlgPushButton.h"
#include "panels/QORFrmDialog.h"
#include "panels/QORFrmNotify.h"
#include "panels/main_window.h"
#include "system/catalogs.h"

namespace qor {
static constexpr char texts[] = "QORParameterDialogs";

bool CanHaveFormula(const QORICkeParm_var& parameter) {
  return !!QORISpecObject_var(parameter) && parameter->UserAccess() >= QORCke::FormulaAccess;
}

// The one that computes it, else one that is switched off.
static QORICkeRelationExp_var FormulaOf(const QORICkeParm_var& parameter) {
  QORICkeRelationExp_var formula = parameter->Driver();
  if (!!formula) return formula;
  for (const auto& relation : parameter->Relations(QORICkeParm::Writers))
    if (formula = relation; !!formula) return formula;
  return nullptr;
}

QORUnicodeString GetFormula(const QORICkeParm_var& parameter) {
  QORICkeRelationExp_var formula = FormulaOf(parameter);
  return !formula ? QORUnicodeString() : formula->Body();
}

QORUnicodeString TellSource(const QORICkeParm_var& parameter) {
  const QORICkeRelation_var driver = parameter->Driver();
  return !driver || QORICkeRelationExp_var(driver) ? GetFormula(parameter) : AliasOf(driver);
}

void SetFormula(const QORICkeParm_var& parameter, const QORUnicodeString& given,
                const QORIParmPublisher_var& publisher) {
  QORUnicodeString text = given.Strip();
  QORICkeRelationExp_var formula = FormulaOf(parameter);
  if (text == GetFormula(parameter)) return;
  if (text.IsEmpty()) {
    formula->ReleaseOutput(parameter);
  } else if (!!formula) {
    formula->SetBody(text, {}, publisher);
  } else {
    QORICkeParmFactory_var factory = QORISpecObject_var(parameter)->GetFeatContainer();
    QORKweServices::AddToCurrentRelationSet(factory->MakeFormula("", "", parameter, {}, text, publisher), publisher);
  }
  QORIParmEvents_var(parameter)->SendDisplayEvent();  // it may be editable now, or no more
}

// ---- what is meant when a command starts

static QORICkeParm_var SelectedParameter(int access) {
  auto* editor = QORFrmEditor::GetCurrentEditor();
  if (!editor || !editor->GetCSO()->GetSize()) return nullptr;
  QORBaseUnknown_var first = (*editor->GetCSO())[1];
  auto* path = dynamic_cast<QORPathElement*>(first->GetImpl());
  QORIParmSelector_var picked = path ? Take(path->Search(QORIParmSelector::ClassId())) : first;
  QORICkeParm_var parameter = !picked ? QORICkeParm_var() : picked->GetParameter();
  return !!parameter && parameter->UserAccess() >= access ? parameter : QORICkeParm_var();
}

QORIParmPublisher_var PublisherAtWork() {
  auto* editor = QORFrmEditor::GetCurrentEditor();
  if (!editor) return nullptr;
  QORISpecObject_var active = Take(editor->GetUIActiveObject().SearchObject(QORIParmPublisher::ClassName()));
  QORILiteralsRoot_var whole = active ? active->GetFeatContainer() : nullptr;
  if (whole) return whole->GetLiteralsRoot();
  return active;
}

// ---- dialogs

class ParameterCommand : public DialogCommand {
 public:
  ParameterCommand(const char* name, const QORICkeParm_var& parameter) : DialogCommand(name), parameter(parameter) {}

 protected:
  // A dialog with the name of the parameter and a line to type in.
  QORDlgDialog* Build() override {
    if (!parameter) {
      RequestSelection(GetName().CastToCharPtr(), QORMsgCatalog::BuildMessage(texts, "NoParameter"),
                       QORIParmSelector::ClassName());
      return nullptr;
    }
    EndWith(parameter);
    auto* dialog = new QORFrmDialog(MainWindow(), GetName());
    dialog->AddResourcePath(texts, GetName());
    auto* label = new QORDlgLabel(dialog, "Label");
    label->SetTitle(label->GetResourceValueFromKey("Title", parameter->ShownName() + " ="));
    label->SetCell({});
    entry = new QORDlgEditor(dialog, "Entry");
    entry->SetVisibleTextWidth(40);
    entry->SetCell({.column = 1, .justification = QORDlgCell::Across});
    entry->SetText(GetPresent());
    return dialog;
  }

  virtual QORUnicodeString GetPresent() = 0;

  QORICkeParm_var parameter;
  QORDlgEditor* entry = nullptr;
};

class FormulaCommand : public ParameterCommand {
 public:
  FormulaCommand(const QORICkeParm_var& parameter, const QORIParmPublisher_var& publisher,
                 QORStateCommand* asking = nullptr)
      : ParameterCommand("EditFormula", parameter), publisher(publisher), asking(asking) {}

  // At the end, as if it was typed. Another name takes the place of one that was inserted just before.
  void Insert(const QORUnicodeString& name) {
    std::string text = entry->GetText().ToUtf8();
    if (!inserted.empty() && text.ends_with(inserted)) text.resize(text.size() - inserted.size());
    inserted = cke::Quoted(name.ToUtf8());
    entry->UserType((text + inserted).c_str());
    GetDialog()->ComeToFront(true);  // from the list where the name was clicked: people go on typing here
  }

 protected:
  QORDlgDialog* Build() override {
    QORDlgDialog* dialog = ParameterCommand::Build();
    if (dialog && QORIParmAsStored_var(parameter)) (new QORDlgLabel(dialog, "Units"))->SetCell({.row = 1, .column = 1});
    return dialog;
  }

  QORUnicodeString GetPresent() override { return GetFormula(parameter); }

  bool Commit() override {
    QORError* error = Guard([&] { SetFormula(parameter, entry->GetText(), publisher); });
    if (!error) {
      UpdateSoon();
      return true;
    }
    QORFrmNotify box(GetDialog(), "WrongFormula", QORDlgNotify::Error);
    box.DisplayBlocked(error->GetNLSMessage(), GetDialog()->GetTitle());
    Flush(error);
    return false;
  }

  // Asked for in the panel of a state command, it goes with that, as a value that people type there. Once that is over,
  // it is a step like all other.
  bool StandsBeside() const override { return !asking || asking.Get() != CurrentCommands().GetRunning(); }

 private:
  QORIParmPublisher_var publisher;
  Weak<QORStateCommand> asking;
  std::string inserted;
};

// The state command in whose panel that stands; null in the list of formulas, or in properties. Not all panels hang
// below their command, but people can only press something in those of the one that runs.
static QORStateCommand* FindAsking(const QORCommand* widget) {
  for (; widget; widget = widget->GetFather())
    if (dynamic_cast<const DialogCommand*>(widget)) return nullptr;
  return dynamic_cast<QORStateCommand*>(CurrentCommands().GetRunning());
}

void EditFormula(const QORICkeParm_var& parameter, const QORIParmPublisher_var& publisher, const QORCommand& asking) {
  new FormulaCommand(parameter, publisher, FindAsking(&asking));  // starts by itself, and ends with its dialog
}
}  // namespace qor

class QOREquEditorCmd : public qor::FormulaCommand {
 public:
  QOREquEditorCmd() : FormulaCommand(qor::SelectedParameter(3), qor::PublisherAtWork()) {}
};
QOR_COMMAND(QOREquEditorCmd)

class QORCkeRenameCmd : public qor::ParameterCommand {
 public:
  QORCkeRenameCmd() : ParameterCommand("RenameParm", qor::SelectedParameter(4)) {}

 protected:
  QORDlgDialog* Build() override {
    QORDlgDialog* dialog = ParameterCommand::Build();
    if (dialog) entry->SetNeeded();
    return dialog;
  }

  QORUnicodeString GetPresent() override { return parameter->ShownName(); }

  bool Commit() override {
    QORUnicodeString name = entry->GetText().Strip();
    if (name == GetPresent()) return true;
    if (QORICkeNaming_var naming = parameter->Naming(); !!naming) {
      naming->Rename(name);
      return true;
    }
    if (QORISpecObject_var feature = parameter; !!feature) feature->SetName(name);  // by which formulas know it
    QORIAlias_var(parameter)->SetAlias(name);
    return true;
  }
};
QOR_COMMAND(QORCkeRenameCmd)

// All parameters of the object worked in, by the names that the tree shows. The selected one can be edited; while a
// formula is written, its name goes there instead.
class QORParamEditorCmd : public qor::DialogCommand {
 public:
  explicit QORParamEditorCmd(QORString* /*context*/) : DialogCommand("Parameters"), publisher(qor::PublisherAtWork()) {}

 protected:
  QORDlgDialog* Build() override {
    if (!publisher || ReturnToOpen()) return nullptr;
    auto* dialog = new QORFrmDialog(qor::MainWindow(), GetName());
    dialog->AddResourcePath(qor::texts, GetName());
    dialog->SetLeftOpen();
    dialog->SetDefaultButton(0);  // Enter is for the value: people type several in a row
    list = new QORDlgMultiList(dialog, "List");
    list->SetCell({.justification = QORDlgCell::Whole});
    dialog->SetRowResizable(0);
    dialog->SetColumnResizable(0);
    int column = 0;
    for (const char* title : {"Name", "Value", "Formula"})
      list->SetColumnTitle(column++, dialog->GetResourceValueFromKey(title, title));
    place = new QORDlgFrame(dialog, "Place");
    place->SetCell({.row = 1});
    KeepPlace();
    Fill();
    EndWith(publisher);
    AddCallback(publisher, QORSpecRoot::UpdateEvent, &QORParamEditorCmd::OnModelChange);
    OnWork(nullptr, nullptr, nullptr, nullptr, 0);
    AddCallback(QORFrmEditor::GetCurrentEditor(), QORFrmEditor::UIACTIVEOBJECT_CHANGECOMPLETED,
                &QORParamEditorCmd::OnWork);
    QORBaseUnknown_var document = QORDocument::Of(publisher);
    if (QORIDocEvents_var events = document)
      for (const char* event : {events->GetCutDeleteEvent(), events->GetAfterUndoRedoEvent()})
        AddCallback(document, event, &QORParamEditorCmd::OnModelChange);
    AddAnalyseNotificationCB(list, list->GetSelectNotification(), &QORParamEditorCmd::OnSelect);
    AddAnalyseNotificationCB(list, list->GetActivateNotification(), &QORParamEditorCmd::OnDoubleClick);
    return dialog;
  }

  bool Commit() override { return true; }

  void Refuse() override { qor::TellFault(*GetDialog()); }  // it closes all the same

  bool HasCancel() const override { return false; }

 private:
  // One for each part, and for each window in which people work on it.
  bool ReturnToOpen() const {
    for (QORDlgDialog* dialog : QORDlgDialog::GetShownDialogs()) {
      auto* open = dynamic_cast<QORParamEditorCmd*>(dialog->GetFather());
      if (!open || open->GetHome() != GetHome() || !(open->publisher == publisher)) continue;
      dialog->ComeToFront();
      return true;
    }
    return false;
  }

  // For the value of what people select: if that took its place only then, the list could move away from the second
  // click.
  void KeepPlace() {
    blank = new QORDlgFrame(place, "Blank");
    (new QORDlgEditor(blank, "Value"))->SetCell({});
    (new QORDlgPushButton(blank, "Formula"))->SetCell({.column = 1});
    blank->SetSensitivity(QORDialog::Insensitive);
  }

  // To look at them is no step that could be undone.
  void ComputeParameters() {
    features::Journal::Pause pause;
    QORListValQORISpecObject_var computed;
    publisher->GetAllChildren(QORIComputedParms::ClassName(), computed);
    for (const QORIComputedParms_var source : computed) source->ComputeParameters();
  }

  QORUnicodeString NameOf(const QORICkeParm_var& parameter) const {
    QORISpecObject_var feature = parameter;
    return !feature ? parameter->RelativeName(publisher) : cke::ShownPathBelow(feature, publisher);
  }

  void Follow(const QORICkeParm_var& parameter) {
    QORIParmEvents_var events = parameter;
    if (IsSubscribed(this, parameter, events->GetValueEventName())) return;
    for (const char* event : {events->GetValueEventName(), events->GetDisplayEventName()})
      AddCallback(parameter, event, &QORParamEditorCmd::OnModelChange);
  }

  void Fill() {
    ComputeParameters();
    parameters.clear();
    for (const auto& parameter : QORParmDictionary::VisibleParms(publisher, true))
      if (!parameter->IsHidden() && parameter->UserAccess() >= QORCke::ReadAccess) parameters.push_back(parameter);
    for (const auto& parameter : parameters) Follow(parameter);
    if (editor && !editor->GetParameter()) delete editor.Get();
    while (list->GetLineCount() > int(parameters.size())) list->DeleteLine(list->GetLineCount() - 1);
    for (int line = 0; line < int(parameters.size()); ++line) {
      const auto& parameter = parameters[line];
      int column = 0;
      for (const auto& text : {NameOf(parameter), parameter->AsShown(), qor::TellSource(parameter)})
        list->SetColumnItem(column++, text, line, QORDlgMultiList::Replace);
    }
    if (!editor && !blank) KeepPlace();
    if (!editor) return list->ClearSelect();  // the line that was selected may be another parameter's now
    SelectEdited();
  }

  void SelectEdited() {
    list->SetSelect(int(std::ranges::find(parameters, editor->GetParameter()) - parameters.begin()));
  }

  void OnSelect(QORCommand*, QORNotification*, void*) {
    if (!list->GetSelectCount()) return;
    const QORICkeParm_var& parameter = parameters[list->GetSelect()];
    if (auto* formula = FindOpen<qor::FormulaCommand>()) return formula->Insert(NameOf(parameter));
    if (editor && qor::TellFault(*editor)) return SelectEdited();
    delete blank.Get();
    delete editor.Get();
    editor = QORICkeParamFrame_var(parameter)->BuildEditor(place, publisher, 0, "Editor");
    for (QORDialog* named : {static_cast<QORDialog*>(editor.Get()), editor->Find("Label")})
      named->SetTitle(parameter->ShownName());
    AddAnalyseNotificationCB(editor, editor->GetModifyNotification(), &QORParamEditorCmd::OnEntry);
    AddAnalyseNotificationCB(editor->GetValueControl(), QORDlgActivateNotification::Example(),
                             &QORParamEditorCmd::OnEnter);
  }

  // The first click brought the field for the value. Now people type there.
  void OnDoubleClick(QORCommand*, QORNotification*, void*) {
    if (!FindOpen<qor::FormulaCommand>()) GetDialog()->ComeToFront();
  }

  // Each is done at once, as a step of its own.
  void OnEntry(QORCommand*, QORNotification*, void*) {
    qor::CurrentCommands().GetHistory().StandBeside();
    qor::UpdateSoon();
  }

  void OnEnter(QORCommand*, QORNotification*, void*) { qor::TellFault(*editor); }

  // New dimensions of a sketch are there before the part is updated.
  void OnWork(const char*, void*, QORNotification*, void*, long) {
    QORISpecObject_var worked = qor::GetEditedObject();
    if (worked && !IsSubscribed(this, worked, QORSpecRoot::UpdateEvent))
      AddCallback(worked, QORSpecRoot::UpdateEvent, &QORParamEditorCmd::OnModelChange);
  }

  void OnModelChange(const char*, void*, QORNotification*, void*, long) { FillSoon(); }

  // Once for all that a turn changes.
  void FillSoon() {
    if (std::exchange(isFilling, true)) return;
    qor::Turn::Get().AtEnd([this, self = qor::Weak<QORCommand>(this)] {
      if (!self) return;
      if (GetDialog() && !!publisher) Fill();
      isFilling = false;
    });
  }

  QORIParmPublisher_var publisher;
  std::vector<QORICkeParm_var> parameters;
  bool isFilling = false;
  QORDlgMultiList* list = nullptr;
  QORDlgFrame* place = nullptr;
  qor::Weak<QORDlgFrame> blank;
  qor::Weak<QORCkeParamFrame> editor;
};
QOR_COMMAND(QORParamEditorCmd, QORString*)
