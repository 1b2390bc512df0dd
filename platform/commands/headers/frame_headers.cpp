#include "commands/headers/frame_headers.h"

#include <algorithm>
#include <filesystem>
#include <optional>

#include "commands/clipboard/QORCCPEditHeader.h"
#include "commands/clipboard/QORCCP_Actor.h"
#include "commands/dialogs/QORCommandStack.h"
#include "commands/dialogs/notifications.h"
#include "commands/frame/QORApplication.h"
#include "commands/frame/QORFrmEditor.h"
#include "commands/frame/QORFrmLayout.h"
#include "commands/frame/boxes.h"
#include "commands/frame/documents.h"
#include "commands/frame/pages.h"
#include "commands/headers/QOREditTranslateHeader.h"
#include "commands/history/turn.h"
#include "commands/selection/Collecting.h"
#include "commands/selection/mouse.h"
#include "commands/workshops/QORExtIEdit.h"
#include "commands/workshops/factory.h"
#include "features/QORIDocRoots.h"
#include "features/QORISpecObject.h"
#include "features/clipboard/cut_and_paste.h"
#include "features/documents/QORDocument.h"
#include "features/journal/Journal.h"
#include "products/QORIUIComponent.h"
#include "system/catalogs.h"
#include "system/errors.h"
#include "system/processes.h"

// The default command: what is picked gets selected, a double click edits it.
class QORSelectCommand : public QORCommand {
  QOR_CLASS(QORSelectCommand, QORCommand)

  QORSelectCommand() : QORCommand(nullptr, "QORSelectCommand", QORCommandExclusive) {}

  int AnalyseNotification(QORCommand* from, QORNotification* notification) override {
    return qor::SelectOrEdit(notification) ? 0 : QORCommand::AnalyseNotification(from, notification);
  }

  // Commands that come between take the selection away. What is gathered for a panel is there again after them.
  int Desactivate(QORCommand*, QORNotification*) override {
    if (QORCSO* cso = Gathering())
      for (int i = 1; i <= cso->GetSize(); ++i) gathered.push_back((*cso)[i]);
    return 0;
  }

  int Activate(QORCommand*, QORNotification*) override {
    auto objects = std::exchange(gathered, {});
    QORCSO* cso = Gathering();
    if (!cso || objects.empty()) return 0;
    cso->Empty(0);
    for (const QORBaseUnknown_var& object : objects)
      if (auto* path = dynamic_cast<QORPathElement*>(object->GetImpl()); path && path->GetLeafElement())
        cso->AddElement(object, 0);
    cso->DispatchChange();
    return 0;
  }

 private:
  static QORCSO* Gathering() {
    QORFrmEditor* editor = QORFrmEditor::GetCurrentEditor();
    return editor && qor::Collecting::In(*editor->GetCSO()) ? editor->GetCSO() : nullptr;
  }

  std::vector<QORBaseUnknown_var> gathered;
};
QOR_REGISTER(QORSelectCommand, Implementation, "ApplicationFrame")
QOR_COMMAND(QORSelectCommand)

// A click on empty space empties the selection, unless it would have added to it.
static void Select(QORCSO& cso, const QORInteractiveNotification& input) {
  QORPathElement* path = input.GetPath();
  const qor::Collecting* collecting = qor::Collecting::In(cso);
  if (collecting && (!collecting->Suits(path) || input.IsAKindOf(QORContext::ClassName()))) return;
  QORPathElement_var selected =
      qor::FindSelected(cso, path, {QORISpecObject::ClassName(), QORIUIComponent::ClassName()});
  // The menu of one of several is for all of them: also on a face of it, but not on a shape that stands below it in the
  // tree.
  bool isOneOfThem = selected && (selected == path || !QORISpecObject_var(path->GetLeafElement()));
  if (isOneOfThem && cso.GetSize() > 1 && input.IsAKindOf(QORContext::ClassName())) return;
  if (collecting && selected != path) selected = nullptr;  // who collects faces may have their shape already
  int modifier = collecting && !input.GetModifier() ? QORInteractiveNotification::Toggle : input.GetModifier();
  if (!modifier) cso.Empty(0);
  if (selected && modifier > 0)
    cso.RemoveElement(selected, 0);
  else
    cso.AddElement(path, 0);
  cso.DispatchChange();
}

bool qor::SelectOrEdit(QORNotification* notification) {
  auto* input = dynamic_cast<QORInteractiveNotification*>(notification);
  QORFrmEditor* editor = QORFrmEditor::GetCurrentEditor();
  if (!input || !editor) return false;
  auto is = [&](const char* kind) { return input->IsAKindOf(kind) != 0; };
  if (is(QORPreactivate::ClassName()) || is(QOREndPreactivate::ClassName())) {
    editor->GetPSO()->Empty(0);
    if (is(QORPreactivate::ClassName())) editor->GetPSO()->AddElement(input->GetPath(), 0);
    editor->GetPSO()->DispatchChange();
  } else if (auto* several = dynamic_cast<QORMultiSel*>(input)) {
    const Collecting* collecting = Collecting::In(*editor->GetCSO());
    if (!several->GetModifier() && !collecting) editor->GetCSO()->Empty(0);
    for (const auto& path : several->GetPaths())
      if (!collecting || collecting->Suits(path)) editor->GetCSO()->AddElement(path, 0);
    editor->GetCSO()->DispatchChange();
  } else if (is(QORActivate::ClassName()) || is(QORContext::ClassName())) {
    Select(*editor->GetCSO(), *input);
  } else if (is(QOREdition::ClassName()) && input->GetPath()) {
    if (Collecting::Awaits(*editor->GetCSO(), input->GetPath())) return true;  // the first click chose it
    Select(*editor->GetCSO(), *input);
    QORPathElement before = editor->GetUIActiveObject();
    EditObject(*input->GetPath());
    // What was entered would stay lit as a whole, and hide what is selected in it.
    if (editor == QORFrmEditor::GetCurrentEditor() && !(before == editor->GetUIActiveObject()))
      editor->GetCSO()->Empty();
  }
  return true;
}

// Cut, Copy and Paste, by the argument of their headers.
class QORClipboardCommand : public QORCommand {
 public:
  explicit QORClipboardCommand(QORString* what) : QORCommand(nullptr, *what, QORCommandExclusive) {}

  int Activate(QORCommand*, QORNotification*) override {
    RequestDelayedDestruction();
    QORCCP_Actor actor;
    if (!actor.Initialization()) return 0;
    bool selected = actor.ReadCSO(1) != 0;
    if (GetName() == "Paste") {
      if (!actor.MayPaste()) return 0;
      // A paste that failed is no step: what it did and took back again is forgotten.
      if (QORError* error = qor::Guard([&] { actor.Paste(); })) {
        features::Journal::Get().Abort();
        qor::Raise(error);
      }
      return 0;
    }
    bool cuts = GetName() == "Cut";
    std::optional<qor::CopyTrail> trail;
    if (cuts) trail.emplace();
    bool mayCopy = selected && actor.MayCopy(cuts);
    if (mayCopy && cuts && !actor.MayCut()) return 0;
    bool isCopied = mayCopy && actor.CanCopy() && actor.Copy();
    QORCommandHeaderWithCSO::CheckAll();  // there is something else to paste now, or nothing
    if (!isCopied || !cuts || !actor.CanCut()) return 0;
    qor::CopyTrail::ExpectMove(true);  // so that what went along stays nowhere
    actor.Cut();
    actor.UpgradeCSO();
    return 0;
  }
};
QOR_COMMAND(QORClipboardCommand, QORString*)

class QORNewWindowCommand : public QORCommand {
 public:
  QORNewWindowCommand() : QORCommand(nullptr, "QORNewWindowCommand") {
    RequestDelayedDestruction();
    auto* layout = QORFrmLayout::GetCurrentLayout();
    if (layout && layout->GetCurrentWindow()) layout->AddWindow(layout->GetCurrentWindow()->DuplicateWindow());
  }
};
QOR_COMMAND(QORNewWindowCommand)

// Opens an address, or a file, with the program that the desktop has for it.
class QORContextualHelpCommand : public QORCommand {
 public:
  explicit QORContextualHelpCommand(QORString* address) : QORCommand(nullptr, "QORContextualHelpCommand") {
    RequestDelayedDestruction();
    if (address && !address->Characters().empty()) Open(address->Characters());
  }

 private:
  static bool HasScheme(const std::string& address) {
    size_t mark = address.find_first_of(":/");
    return mark != address.npos && address[mark] == ':';
  }

  // A file that is named without its folder lies beside the document, wherever both are by now.
  static std::filesystem::path FindBeside(const std::string& address) {
    QORFrmEditor* editor = QORFrmEditor::GetCurrentEditor();
    std::filesystem::path file = std::filesystem::path(editor ? editor->GetDocument()->GetFolder() : "") / address;
    std::error_code none;
    return std::filesystem::exists(file, none) ? file : "";
  }

  static void Tell(const char* why, const std::string& address, const std::string& opener = "") {
    const QORUnicodeString names[] = {address, opener};
    qor::TellUser(QORMsgCatalog::BuildMessage("QORFileCommand", why, names, 2));
  }

  // Addresses come from documents of others. No shell reads them, and a leading "-" makes no option of a file name.
  static void Open(std::string address) {
    std::error_code none;
    const std::string file = FindBeside(address).string();
    bool isLost = file.empty() && !HasScheme(address);
    if (!file.empty()) address = file;
    // One of that name where the program was started is another file.
    if (isLost && std::filesystem::exists(address, none)) return Tell("NoFile", address);
    if (isLost && address.starts_with("www.")) {
      address.insert(0, "https://");
      isLost = false;
    }
    if (address[0] == '-') address.insert(0, "./");
    std::string opener = "xdg-open";
    char* const arguments[] = {opener.data(), address.data(), nullptr};
    bool started = QORStartProcess(opener.c_str(), arguments, 0, nullptr, nullptr) == QORLibSuccess;
    // The opener does not tell us when it finds nothing.
    if (!started || isLost) Tell(started ? "NoFile" : "NoOpener", address, opener);
  }
};
QOR_COMMAND(QORContextualHelpCommand, QORString*)

// Works beside the running command, whose steps it may take back.
class QORUndoRedoCommand : public QORCommand {
 public:
  explicit QORUndoRedoCommand(QORString* what) : QORCommand(nullptr, *what) {
    RequestDelayedDestruction();
    QORHistory& history = qor::CurrentCommands().GetHistory();
    *what == "Undo" ? history.Undo() : history.Redo();
  }
};
QOR_COMMAND(QORUndoRedoCommand, QORString*)

// ---- documents

static QORUnicodeString QuestionOf(const char* key) {
  return QORMsgCatalog::BuildMessage("QORFileCommand", key, nullptr, 0, key);
}

// Proposes another one like that at work, at first a part.
static void AskAndMake() {
  std::vector<std::string> types = qor::ListDocumentTypes();
  QORFrmEditor* editor = QORFrmEditor::GetCurrentEditor();
  std::string usual = editor ? editor->GetDocument()->IsA() : "QORPart";
  qor::BoxChoice choice;
  if (auto found = std::ranges::find(types, usual); found != types.end()) choice.chosen = int(found - types.begin());
  for (const std::string& type : types) choice.lines.push_back(qor::TitleOfDocumentType(type).ToUtf8());
  if (qor::AskUser(nullptr, QuestionOf("NewQuestion"), QuestionOf("New"), &choice) == 1 && !types.empty())
    qor::NewDocument(types[choice.chosen]);
}

static void AskAndOpen() {
  qor::BoxChoice choice{{}, 0, qor::BoxChoice::FileToOpen};
  for (const std::string& type : qor::ListDocumentTypes()) choice.lines.push_back("*." + type);
  if (qor::AskUser(nullptr, "", QuestionOf("Open"), &choice) == 1 && !choice.file.empty())
    qor::OpenDocument(choice.file.c_str());
}

static void Quit() {
  if (qor::CloseAllForUser()) QORApplication::MainApplication()->Quit();
}

static QORDocument& CurrentDocument() { return *QORFrmEditor::GetCurrentEditor()->GetDocument(); }

static const struct {
  const char* header;
  void (*run)();
} fileActions[] = {
    {"New", AskAndMake},
    {"Open", AskAndOpen},
    {"Save", [] { qor::SaveForUser(CurrentDocument()); }},
    {"SaveAs", [] { qor::SaveAsForUser(CurrentDocument()); }},
    {"Close", [] { qor::CloseWindowForUser(*QORFrmLayout::GetCurrentLayout()->GetCurrentWindow()); }},
    {"Quit", Quit},
};

class QORFileCommand : public QORCommand {
 public:
  explicit QORFileCommand(QORString* what) : QORCommand(nullptr, *what) {
    RequestDelayedDestruction();
    for (const auto& [header, run] : fileActions)
      if (*what == header) qor::Guarded(run);  // what goes wrong is told, and the command has been there all the same
  }
};
QOR_COMMAND(QORFileCommand, QORString*)

// Can act only while a document is being edited. Others may say more about it in between, a window for example.
class QOREditorHeader : public QORCommandHeaderWithCSO {
 public:
  using QORCommandHeaderWithCSO::QORCommandHeaderWithCSO;

  void CheckCSO(QORCSO* cso) override {
    if (std::exchange(edited, cso != nullptr) != edited) edited ? BecomeAvailable() : BecomeUnavailable();
  }

 private:
  bool edited = false;
};

// Foreign files are only looked at: what shows itself in place of objects is never written.
class QORSaveHeader : public QORCommandHeaderWithCSO {
 public:
  using QORCommandHeaderWithCSO::QORCommandHeaderWithCSO;

  void CheckCSO(QORCSO*) override { OfferWhereDocumentIs(QORIDocRoots::ClassName()); }
};

// Asks for an object when none is selected.
class QORPropertyHeader : public QORCommandHeaderWithCSO {
 public:
  using QORCommandHeaderWithCSO::QORCommandHeaderWithCSO;

  void CheckCSO(QORCSO* cso) override {
    bool isUseful = cso && (!cso->GetSize() || qor::HasPropertyPages({(*cso)[1]}));
    isUseful ? BecomeAvailable() : BecomeUnavailable();
  }
};

namespace qor {
static void* Text(const char* text) { return new QORString(text); }  // kept as long as the headers

void DeclareFrameHeaders() {
  if (QORCommandHeader::GetHeaderFromList("SelectHeader")) return;
  new QORCommandHeader("SelectHeader", "commands", "QORSelectCommand");
  for (const char* always : {"New", "Open", "Quit"})
    new QORCommandHeader(always, "commands", "QORFileCommand", Text(always));
  for (const char* saving : {"Save", "SaveAs"})
    new QORSaveHeader(saving, "commands", "QORFileCommand", Text(saving), 0);
  new QOREditorHeader("Close", "commands", "QORFileCommand", Text("Close"), 0);
  new QORPropertyHeader("OpenProperty", "panels", "QORPropertiesCommand", nullptr, 0);
  new QORCommandHeader("Options", "panels", "QOROptionsCommand");
  new QORCCPEditHeader("Cut", "commands", "QORClipboardCommand", Text("Cut"), QORCCPEditHeader::Cut);
  new QORCCPEditHeader("Copy", "commands", "QORClipboardCommand", Text("Copy"), QORCCPEditHeader::Copy);
  new QORCCPEditHeader("Paste", "commands", "QORClipboardCommand", Text("Paste"), QORCCPEditHeader::Paste);
  new QORCCPEditHeader("PasteSpecial", "panels", "QORPasteSpecialCommand", nullptr, QORCCPEditHeader::PasteSpecial);
  new QOREditorHeader("CenterGraph", "tree", "QORCenterGraphCommand", nullptr, 0);
  new QOREditorHeader("ReframeOnHSO", "scene", "QORReframeOnHSOCommand", nullptr, 0);
  new QOREditTranslateHeader("EditTranslation", "scene", "QOREditTranslationCommand");
  new QOREditorHeader("NewWindow", "commands", "QORNewWindowCommand", nullptr, 0);
  for (const char* window : {"MovieToolbar", "MovieRecorder", "TurnTable"})
    new QOREditorHeader(window, "Recording", "QORRecordingCommand", Text(window), 0);
  new QORCommandHeader("QORContextualHelpCommand", "commands", "QORContextualHelpCommand");
  new QORCommandHeader("Undo", "commands", "QORUndoRedoCommand", Text("Undo"), 0);
  new QORCommandHeader("Redo", "commands", "QORUndoRedoCommand", Text("Redo"), 0);
}

void CheckHistoryHeaders() {
  static auto *undo = QORCommandHeader::GetHeaderFromList("Undo"), *redo = QORCommandHeader::GetHeaderFromList("Redo");
  if (!undo) return;
  QORHistory& history = CurrentCommands().GetHistory();
  history.CanUndo() ? undo->BecomeAvailable() : undo->BecomeUnavailable();
  history.CanRedo() ? redo->BecomeAvailable() : redo->BecomeUnavailable();
}

QORCommand* EditObject(const QORPathElement& path) {
  QORFrmEditor* editor = QORFrmEditor::GetCurrentEditor();
  if (!editor) return nullptr;
  QORPathElement_var kept = Take(new QORPathElement(path));
  editor->SetActivePath(path);
  // What follows from leaving a sketch is work of the command that runs, and not of the one that starts beside it.
  if (editor->GetCommands().HasStateCommands()) editor->GetHistory().Close();
  QORIEdit_var edit = Take(kept->SearchObject(QORIEdit::ClassName()));
  if (!edit) {
    editor->SetActivePath(QORPathElement(editor->GetUIActiveObject()));
    return nullptr;
  }
  QORCommand* command = Turn::Get().Build([&] { return edit->Activate(kept); });
  if (auto* extension = dynamic_cast<QORExtIEdit*>(edit.Get()); command && extension)
    extension->DeactivateOnEnd(command);
  else
    editor->SetActivePath(QORPathElement(editor->GetUIActiveObject()));
  return command;
}
}  // namespace qor
