// The words of a scenario that need neither panels nor displays.
#include <algorithm>
#include <climits>
#include <cstring>
#include <filesystem>
#include <fstream>
#include <optional>
#include <sstream>

#include "commands/dialogs/QORCommandStack.h"
#include "commands/dialogs/engine.h"
#include "commands/frame/QORApplication.h"
#include "commands/frame/QORApplicationFrame.h"
#include "commands/frame/QORFrmEditor.h"
#include "commands/frame/QORFrmLayout.h"
#include "commands/frame/boxes.h"
#include "commands/frame/documents.h"
#include "commands/frame/menus.h"
#include "commands/headers/QORCmdAccess.h"
#include "commands/headers/QORCmdStarter.h"
#include "commands/headers/QORCommandHeader.h"
#include "commands/headers/frame_headers.h"
#include "commands/history/QORRecord.h"
#include "commands/history/turn.h"
#include "commands/scenarios/driver.h"
#include "commands/selection/mouse.h"
#include "features/QORIAlias.h"
#include "features/QORISpecObject.h"
#include "features/documents/QORDocument.h"
#include "scripting/ExecutionLog.h"
#include "scripting/ZALVOBase.h"
#include "scripting/ZALVOCollection.h"
#include "scripting/ZALVOReference.h"
#include "system/errors.h"
#include "system/files.h"
#include "system/settings.h"
#include "system/whole_files.h"

namespace qor {
using Words = Driver::Words;

static void Input(const std::function<void()>& work) { Turn::Get().Input(work); }

static const std::string& Needed(const Words& words, size_t position) {
  if (position >= words.size()) throw ScriptError("a word is missing");
  return words[position];
}

static QORFrmEditor& Editor() {
  if (auto* editor = QORFrmEditor::GetCurrentEditor()) return *editor;
  throw ScriptError("no document is being edited");
}

// ---- documents

static void New(Driver&, const Words& words) {
  static int count = 0;
  std::string type = Needed(words, 0);
  std::string name = words.size() > 1 ? words[1] : "Document" + std::to_string(++count) + "." + type;
  Driver::Must(&Turn::Follow, [&] { NewDocument(type, name.c_str()); });
}

static void Open(Driver&, const Words& words) {
  QORApplicationFrame::GetFrame()->SetMessage("");  // as from the menu
  Driver::Must(&Turn::Follow, [&] { OpenDocument(Needed(words, 0).c_str()); });
}

static void Save(Driver& driver, const Words& words) {
  if (driver.HasFailed()) throw ScriptError("an earlier line failed, so the document is not what was meant");
  QORApplicationFrame::GetFrame()->SetMessage("");  // as from the menu
  Driver::Must(&Turn::Input, [&] {
    QORDocument& document = *Editor().GetDocument();
    words.empty() ? SaveDocument(document) : SaveDocumentAs(document, words[0].c_str());
  });
}

static void Close(Driver&, const Words&) {
  Input([] { CloseDocument(Editor()); });
}

static void Lose(Driver&, const Words& words) {
  if (!std::filesystem::remove(Needed(words, 0))) throw ScriptError("there is no such file");
}

static void Duplicate(Driver&, const Words& words) {
  const std::filesystem::path copy = words[1];
  if (copy.has_parent_path()) std::filesystem::create_directories(copy.parent_path());
  std::error_code failure;
  std::filesystem::copy_file(words[0], copy, std::filesystem::copy_options::overwrite_existing, failure);
  if (failure) throw ScriptError(failure.message());
}

static void Write(Driver&, const Words& words) {
  if (!(std::ofstream(words[0]) << words[1] << "\n")) throw ScriptError("it cannot be written");
}
QOR_WORD(new, "type [name]: a document, \"QORPart\" or \"QORProduct\"", New)
QOR_WORD(open, "file: a document", Open)
QOR_WORD(save, "[file]: the current document, with what it shows; refused after a line that failed", Save)
QOR_WORD(close, ": the current document, saved or not", Close)
QOR_WORD(lose, "file: it goes from the disk, as if somebody else had deleted it", Lose)
QOR_WORD(duplicate, "file copy: also in a new folder, as if somebody else had copied it", Duplicate)
QOR_WORD(write, "file text: it is on the disk, as if another program had made it", Write)

// ---- objects

static void Select(Driver& driver, const Words& words) {
  std::vector<QORPathElement_var> paths;
  for (const auto& text : words) paths.push_back(driver.ReadPath(text));
  Input([&] {
    QORCSO& cso = *Editor().GetCSO();
    cso.Empty(0);
    for (const auto& path : paths) cso.AddElement(path, 0);
    cso.DispatchChange();
  });
}

static void Activate(Driver& driver, const Words& words) {
  QORPathElement_var path = driver.ReadPath(Needed(words, 0));
  Input([&] { Editor().SetActivePath(*path.operator->()); });
}

// For objects that nothing on the screen shows.
static void Edit(Driver& driver, const Words& words) {
  QORPathElement_var path = driver.ReadPath(Needed(words, 0));
  Input([&] { EditObject(*path.operator->()); });
}

QOR_WORD(select, "[object…]: these alone, whatever command runs", Select)
QOR_WORD(activate, "object: goes on working in it", Activate)
QOR_WORD(edit, "object: as a double click on it does", Edit)

// ---- commands

namespace {
// The text is for this start alone, also when that fails: a header without it works as from a menu.
class GivenText {
 public:
  GivenText(QORCommandHeader& header, const std::string& text) : header(header) {
    if (header.GetArgument() || !header.TakesText()) throw ScriptError("the command takes no text");
    static std::vector<std::unique_ptr<QORString>> texts;  // commands keep the pointer
    header.SetArgument(texts.emplace_back(new QORString(text)).get());
  }

  GivenText(const GivenText&) = delete;

  ~GivenText() { header.SetArgument(nullptr); }

 private:
  QORCommandHeader& header;
};
}  // namespace

static QORCommand* StartWith(QORCommandHeader& header, const Words& words) {
  std::optional<GivenText> text;
  if (words.size() > 1) text.emplace(header, words[1]);
  return header.StartCommand();
}

static void Start(Driver&, const Words& words) {
  auto* header = QORCommandHeader::GetHeaderFromList(words[0].c_str());
  if (!header) throw ScriptError("there is no header \"" + words[0] + "\"");
  // Headers look at the model when no input waits. The program itself may have changed it since the last line.
  if (!header->IsAvailable()) QORApplication::MainApplication()->Idle();
  if (!header->IsAvailable()) throw ScriptError("the header is not available");
  LoseMouse(LetGo::PutBack);
  bool started = false;
  auto* frame = QORApplicationFrame::GetFrame();
  frame->SetMessage("");  // what is there afterwards tells why
  Driver::Must(&Turn::Input, [&] { started = StartWith(*header, words) != nullptr; });
  if (!started)
    throw ScriptError(frame->GetMessage().IsEmpty() ? "the command does not start" : frame->GetMessage().ToUtf8());
}

static void Key(Driver& driver, const Words& words) {
  const std::vector<MenuEntry> menus = ListMenus();
  for (auto* header : QORCommandHeader::GetHeaderList())
    if (header->GetAccelerator() == words[0].c_str() && Offers(menus, header))
      return Start(driver, {header->GetIdentifier().Characters()});
  throw ScriptError("no command has this key");
}

// Of a command that no menu has, as one that other programs start. Its header is named as its class.
static void Run(Driver& driver, const Words& words) {
  if (!QORCommandHeader::GetHeaderFromList(words[1].c_str()))
    new QORCommandHeader(words[1].c_str(), words[0].c_str(), words[1].c_str());
  Start(driver, {words[1]});
}

static void GoToWorkbench(Driver&, const Words& words) {
  QORString workshop = Needed(words, 0), workbench = words.size() > 1 ? words[1] : MainWorkbenchOf(workshop);
  bool there = false;
  Driver::Must(&Turn::Input, [&] { there = QORApplicationFrame::GetFrame()->GoToWorkbench(workshop, workbench); });
  if (!there) throw ScriptError("there is no such workbench");
}

static std::string WorkbenchNow(Driver&, const Words&) {
  auto* frame = QORApplicationFrame::GetFrame();
  QORCmdWorkshop* workshop = frame->GetWorkshop(frame->GetCurrentWorkshopName());
  if (!workshop) return "";
  return workshop->GetName().Characters() + " " + workshop->GetCurrentWorkbench()->GetName().Characters();
}

static void Escape(Driver&, const Words&) {
  if (IsMouseHeld()) return LoseMouse(LetGo::PutBack);
  if (GetContextualMenu()) return Input(CloseContextualMenu);
  bool hasEnded = false;
  Input([&] { hasEnded = CurrentCommands().Escape(CurrentCommands().GetRunning()); });
  if (!hasEnded) Click({});  // as on empty space, which a picture may not show
}

static void Answer(Driver&, const Words& words) {
  GetScriptedBoxes().answers.push_back({int(Driver::ReadNumber(Needed(words, 0))), words.size() > 1 ? words[1] : ""});
}

static void TurnHistory(int (QORHistory::*turn)()) {
  QORApplicationFrame::GetFrame()->SetMessage("");  // as from the menu
  int done = 0;
  Input([&] { done = (CurrentCommands().GetHistory().*turn)(); });
  if (!done) throw ScriptError("there is nothing that can be taken back or done again now");
}

// By hand it is the hand that takes each step.
static void Repeat(Driver& driver, const Words& words) {
  bool isBack = words[0] == "undo";
  if (!isBack && words[0] != "redo") throw ScriptError("only undo and redo can be repeated");
  auto isPossible = isBack ? &QORHistory::CanUndo : &QORHistory::CanRedo;
  Driver::Word turn = Driver::GetWord(words[0].c_str());
  while ((CurrentCommands().GetHistory().*isPossible)()) turn(driver, {});
}
QOR_WORD(start, "command [text]: as its menu item does, or with a text in place of its panel", Start)
QOR_WORD(key, "keys: starts the command that has them, such as \"Ctrl+Z\"", Key)
QOR_WORD(run, "library class: starts a command that no menu has", Run)
QOR_WORD(workbench, "workshop [workbench]: goes there", GoToWorkbench)
QOR_READING(workbench, ": workshop and workbench that the user is in", WorkbenchNow)
QOR_WORD(escape, ": ends a drag, closes the contextual menu, ends the running command, or empties the selection",
         Escape)
QOR_WORD(answer, "button [line]: to the next box; 1 for OK and Yes, 2 for Cancel and No", Answer)
QOR_WORD(undo, ": takes the last step back", [](Driver&, const Words&) { TurnHistory(&QORHistory::Undo); })
QOR_WORD(redo, ": does it again", [](Driver&, const Words&) { TurnHistory(&QORHistory::Redo); })
QOR_WORD(repeat, "undo|redo: until there is no further step", Repeat)
QOR_WORD(idle, ": what is done when no input waits",
         [](Driver&, const Words&) { QORApplication::MainApplication()->Idle(); })

static void Wait(Driver&, const Words& words) {
  double time = Driver::ReadNumber(Needed(words, 0));
  if (!(time >= 0 && time <= INT_MAX)) throw ScriptError("nobody can wait that long");
  QORApplication::MainApplication()->Advance(int(time));
}
QOR_WORD(wait, "milliseconds: time passes for the program", Wait)
QOR_WORD(look, "milliseconds: the same, but windows work on by themselves meanwhile", Wait)

QOR_WORD(stall, "milliseconds: the program hears nothing for so long; what was due meanwhile comes late, and once",
         [](Driver&, const Words& words) {
           QORApplication::MainApplication()->Elapse(int(Driver::ReadNumber(words[0])));
         })

// ---- what the program finds around it

// In the kind that the value has already; a new one is what it looks like.
template <class T>
static bool Rewrite(QORSettingRepository& settings, const char* key, const T& value) {
  T known{};
  return settings.ReadSetting(key, &known) && settings.WriteSetting(key, &value);
}

static void Setting(Driver&, const Words& words) {
  QORSettingRepository& settings = *QORSettingRepository::GetRepository(words[0].c_str());
  const char* key = words[1].c_str();
  QORUnicodeString text(words[2].c_str());
  if (Rewrite(settings, key, text) || Rewrite(settings, key, QORString(words[2]))) return;
  bool number = words[2].find_first_not_of("-.0123456789") == std::string::npos;
  double real = number ? Driver::ReadNumber(words[2]) : 0;
  if (Rewrite(settings, key, int(real)) || Rewrite(settings, key, unsigned(int(real))) ||
      Rewrite(settings, key, float(real)) || Rewrite(settings, key, real))
    return;
  int whole = int(real);
  int written = !number                                   ? settings.WriteSetting(key, &text)
                : words[2].find('.') == std::string::npos ? settings.WriteSetting(key, &whole)
                                                          : settings.WriteSetting(key, &real);
  if (!written) throw ScriptError("the administrator has locked this");
}
QOR_WORD(setting, "repository key value: as an option page would write it", Setting)
QOR_WORD(environment, "variable value: for what reads it from now on",
         [](Driver&, const Words& words) { setenv(words[0].c_str(), words[1].c_str(), 1); })

// ---- the log of calls

// Nobody should find out by playing it. A value that was typed as it was changes nothing, and calls tell only changes.
static void TellWhatIsMissing() {
  std::string names;
  for (const QORUnicodeString& name : ExecutionLog::GetMissing()) AddToList(names, name.ToUtf8());
  if (!names.empty()) return TellUser(("The journal lacks what no script can do: " + names + ".").c_str());
  if (ExecutionLog::Text().empty()) TellUser("The journal is empty: nothing was changed.");
}

// What lines of the log name their objects from: the part, whatever is edited in it.
static QORBaseUnknown_var TopOfNames() {
  QORBaseUnknown_var active = Editor().GetUIActiveObject().GetLeafElement();
  QORISpecObject_var top = active;
  for (QORISpecObject_var father = top; father; father = father->GetFather()) top = father;
  return top ? QORBaseUnknown_var(top) : active;
}

static void Record(Driver&, const Words& words) {
  if (words.empty())
    return QORFrmEditor::GetCurrentEditor() ? ExecutionLog::Start(TopOfNames(), Editor().GetDocument())
                                            : ExecutionLog::Start();
  if (!ExecutionLog::IsRecording()) throw ScriptError("nothing is being recorded");
  if (!ReplaceFile(words[0], {ExecutionLog::Text()})) throw ScriptError("the file cannot be written");
  TellWhatIsMissing();
  ExecutionLog::Stop();
}

// All calls count as one input of a person.
static void PlayCalls(const std::function<std::string()>& play) {
  std::string wrong;
  QORRecord::GetMain()->SetReplay(1);
  Input([&] {
    CurrentCommands().GetHistory().StandBeside();
    QORError* error = Guard([&] { wrong = play(); });
    if (error) wrong = error->GetNLSMessage().ToUtf8();
    Flush(error);
  });
  QORRecord::GetMain()->SetReplay(0);
  if (!wrong.empty()) throw ScriptError(wrong);
}

static void Replay(Driver&, const Words& words) {
  const char* file = Needed(words, 0).c_str();
  if (qor::FileSize(file) < 0) throw ScriptError("the file cannot be read");
  QORBaseUnknown_var top = TopOfNames();
  QORBaseUnknown_var shown = Editor().GetDocument();
  PlayCalls([&] { return ExecutionLog::Replay(ReadFile(file), top, shown); });
}

// The rest of the line is one of the log.
static void MakeCall(Driver& driver, const Words&) {
  const std::string& line = driver.GetLine();
  std::string call = line.substr(line.find("call") + std::strlen("call "));
  QORBaseUnknown_var top = TopOfNames();
  QORBaseUnknown_var shown = Editor().GetDocument();
  PlayCalls([&] { return driver.GetCalls().Play(call, top, shown); });
}

// Features and collections go by their names in scripts, references by those that they show. No log hears of it.
static std::string NameInScripts(QORBaseUnknown* object) {
  ScriptText name;
  auto* feature = dynamic_cast<ZALVOBase*>(object);
  auto* collection = dynamic_cast<ZALVOCollection*>(object);
  auto* reference = dynamic_cast<ZALVOReference*>(object);
  HRESULT status = feature      ? feature->get_Name(name.Out())
                   : collection ? collection->get_Name(name.Out())
                   : reference  ? reference->get_DisplayName(name.Out())
                                : E_FAIL;
  return status >= 0 ? name.Get().ToUtf8() : object ? object->IsA() : "nothing";
}

static std::string Result(Driver& driver, const Words&) {
  const Variant& result = driver.GetCalls().GetResult();
  return result.kind == VARIANT::Text ? result.GetText().ToUtf8() : WriteValue(result, NameInScripts);
}
QOR_WORD(record, "[file]: begins a journal of calls; with a file, ends and writes it", Record)
QOR_WORD(replay, "file: makes the calls of a journal", Replay)
QOR_WORD(call, "line…: makes one scripting call, written as in a journal; $1 = keeps what it gives", MakeCall)
QOR_READING(result, ": what the last scripting call gave", Result)

// ---- what can be read

static std::string NameOf(QORBaseUnknown* object) {
  if (QORIAlias_var alias = QORBaseUnknown_var(object); alias) return alias->GetAlias().ToUtf8();
  QORISpecObject_var feature = QORBaseUnknown_var(object);
  return feature ? feature->GetName().ToUtf8() : object->GetImpl()->IsA();
}

static std::string TextOf(const QORPathElement& path) {
  std::string text;
  QORPathElement walk(path);
  walk.InitToTopElement();
  while (QORBaseUnknown* object = walk.NextChildElement()) text += (text.empty() ? "" : "\\") + NameOf(object);
  return text;
}

static std::string Command(Driver&, const Words&) {
  QORCommand* running = CurrentCommands().GetRunning();
  QORCommandHeader* header = CurrentCommands().GetRunningHeader();
  return header ? header->GetIdentifier().Characters() : running ? running->GetName().Characters() : "";
}

static std::string State(Driver&, const Words&) {
  StateEngine* engine = CurrentCommands().GetRunningEngine();
  return engine && engine->current ? engine->current->GetName().Characters() : "";
}

static std::string ObjectsIn(QORXSO& set) {
  std::string text;
  for (int i = 1; i <= set.GetSize(); ++i) {
    auto* path = dynamic_cast<QORPathElement*>(set[i]->GetImpl());
    text += (i > 1 ? " " : "") + (path ? TextOf(*path) : NameOf(set[i]));
  }
  return text;
}

static std::string HeadersReading(Driver&, const Words& words) {
  if (!words.empty()) {
    auto* header = QORCommandHeader::GetHeaderFromList(words[0].c_str());
    return header ? header->IsAvailable() ? "available" : "unavailable" : "unknown";
  }
  std::string text;
  for (auto* header : QORCommandHeader::GetHeaderList())
    if (header->IsAvailable()) text += (text.empty() ? "" : " ") + header->GetIdentifier().Characters();
  return text;
}

static std::string ToolbarReading(Driver&, const Words& words) {
  std::string text;
  for (const Toolbar& bar : ListToolbars())
    for (const MenuEntry& entry : bar.entries)
      if (bar.shown && bar.name == words[0] && entry.header)
        text += (text.empty() ? "" : " ") + entry.header->GetIdentifier().Characters();
  return text;
}

QOR_READING(command, ": the one that runs", Command)
QOR_READING(state, ": of that command", State)
QOR_READING(selection, ": what is selected", [](Driver&, const Words&) { return ObjectsIn(*Editor().GetCSO()); })
QOR_READING(highlight, ": what is highlighted in viewers",
            [](Driver&, const Words&) { return ObjectsIn(*Editor().GetHSO()); })
QOR_READING(hovered, ": what lies under the mouse", [](Driver&, const Words&) { return ObjectsIn(*Editor().GetPSO()); })
QOR_READING(headers, "[command]: those available, or whether this one is", HeadersReading)
QOR_READING(toolbar, "name: its commands; empty while it is not shown", ToolbarReading)
QOR_READING(active, ": the object that is worked in",
            [](Driver&, const Words&) { return TextOf(Editor().GetActivePath()); })
QOR_READING(prompt, ": what the running command asks for",
            [](Driver&, const Words&) { return QORApplicationFrame::GetFrame()->GetPrompt().ToUtf8(); })
QOR_READING(message, ": what the frame told last",
            [](Driver&, const Words&) { return QORApplicationFrame::GetFrame()->GetMessage().ToUtf8(); })
QOR_READING(boxes, ": the texts of all boxes so far", [](Driver&, const Words&) {
  std::string text;
  for (const auto& box : GetScriptedBoxes().shown) text += (text.empty() ? "" : " | ") + box.ToUtf8();
  return text;
})
}  // namespace qor
