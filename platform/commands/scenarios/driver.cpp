#include "commands/scenarios/driver.h"

#include <algorithm>
#include <istream>
#include <map>
#include <ostream>

#include "commands/frame/QORApplication.h"
#include "commands/frame/QORApplicationFrame.h"
#include "commands/frame/QORFrmEditor.h"
#include "commands/frame/QORFrmLayout.h"
#include "commands/frame/boxes.h"
#include "features/QORIAlias.h"
#include "features/QORIDocRoots.h"
#include "features/QORISpecObject.h"
#include "features/documents/QORDocument.h"
#include "system/errors.h"
#include "system/processes.h"

namespace qor {
namespace {
struct Entry {
  std::string usage;
  Driver::Word run;
};

// Filled while libraries are loaded.
std::map<std::string, Entry>& Entries() {
  static std::map<std::string, Entry> entries;
  return entries;
}

std::map<std::string, Driver::Reading>& Readings() {
  static std::map<std::string, Driver::Reading> readings;
  return readings;
}

std::vector<Driver::PathStep>& PathSteps() {
  static std::vector<Driver::PathStep> steps;
  return steps;
}

// Words are parted by blanks; quotes keep blanks together.
Driver::Words Split(const std::string& line) {
  Driver::Words words;
  for (size_t at = 0; (at = line.find_first_not_of(" \t\r", at)) != std::string::npos;) {
    bool quoted = line[at] == '"';
    size_t end = quoted ? line.find('"', ++at) : line.find_first_of(" \t\r", at);
    if (quoted && end == std::string::npos) throw ScriptError("a quote is not closed");
    words.push_back(line.substr(at, end == std::string::npos ? end : end - at));
    at = end == std::string::npos ? line.size() : end + quoted;
  }
  return words;
}

std::string List(const auto& table) {
  std::string names;
  for (const auto& [name, entry] : table) names += (names.empty() ? "" : ", ") + name;
  return names;
}

std::string Read(Driver& driver, const Driver::Words& words) {
  if (words.empty()) throw ScriptError("what is to be read is missing; there are " + List(Readings()));
  auto reading = Readings().find(words[0]);
  if (reading == Readings().end())
    throw ScriptError("nothing is known of \"" + words[0] + "\"; there are " + List(Readings()));
  return reading->second(driver, {words.begin() + 1, words.end()});
}
}  // namespace

void Driver::Enter(const char* word, const char* usage, Word run) { Entries()[word] = {usage, std::move(run)}; }

Driver::Word Driver::GetWord(const char* word) { return Entries()[word].run; }

void Driver::EnterReading(const char* subject, Reading reading) { Readings()[subject] = std::move(reading); }

void Driver::EnterPathStep(PathStep step) { PathSteps().push_back(std::move(step)); }

struct Driver::Program {
  std::unique_ptr<QORInteractiveApplication> application;
  std::unique_ptr<QORApplicationFrame> frame;
  std::unique_ptr<QORFrmLayout> layout;
};

Driver::Driver(std::ostream& log) : log(log), program(std::make_unique<Program>()) {
  if (!QORApplication::MainApplication()) program->application = std::make_unique<QORInteractiveApplication>();
  if (!QORApplicationFrame::GetFrame()) program->frame = std::make_unique<QORApplicationFrame>();
  if (!QORFrmLayout::GetCurrentLayout()) program->layout = std::make_unique<QORFrmLayout>();
  GetScriptedBoxes() = {};
  GetScriptedBoxes().log = [this](const std::string& text) { Log(text); };
}

Driver::~Driver() {
  while (QORFrmEditor* editor = QORFrmEditor::GetCurrentEditor())
    QORApplication::MainApplication()->Input([editor] { editor->Close(); });
  GetScriptedBoxes() = {};
}

void Driver::Log(const std::string& text) { log << text << '\n'; }

int Driver::Do(const std::string& line) {
  std::string why;
  try {
    Words words = Split(line);
    if (words.empty() || words[0][0] == '#') return 1;
    auto entry = Entries().find(words[0]);
    if (entry == Entries().end())
      throw ScriptError("there is no word \"" + words[0] + "\"; there are " + List(Entries()));
    words.erase(words.begin());
    if (QORError* error = Guard([&] { entry->second.run(*this, words); })) {
      why = error->GetNLSMessage().ToUtf8();
      Flush(error);
    }
    QORApplication::MainApplication()->Idle();
  } catch (const std::exception& error) {
    why = error.what();
  }
  if (why.empty()) return 1;
  Log("error: " + line + ": " + why);
  return 0;
}

// A line that ends with an opening quote goes on with a text of several lines, which ends with the closing quote.
static int ReadText(std::istream& script, std::string& line) {
  if (!line.ends_with(" \"") || std::count(line.begin(), line.end(), '"') % 2 == 0) return 0;
  int count = 0;
  for (std::string more; std::getline(script, more);) {
    line += (count++ ? "\n" : "") + more;
    if (more.ends_with('"')) break;
  }
  return count;
}

int Driver::Play(std::istream& script, const std::string& name) {
  int number = 0, held = 1;
  for (std::string line; std::getline(script, line);) {
    int begins = ++number;
    number += ReadText(script, line);
    if (Do(line)) continue;
    Log("  at " + name + ":" + std::to_string(begins));
    held = 0;
  }
  return AllBoxesAnswered() && held;
}

int Driver::AllBoxesAnswered() {
  auto unexpected = std::exchange(GetScriptedBoxes().unexpected, {});
  for (const auto& text : unexpected) Log("error: a box came that no answer was given for: " + text.ToUtf8());
  return unexpected.empty();
}

double Driver::ReadNumber(const std::string& text) {
  EnglishNumbers decimalPoint;
  size_t used = 0;
  double number = 0;
  try {
    number = std::stod(text, &used);
  } catch (const std::exception&) {
  }
  if (!used || used != text.size()) throw ScriptError("\"" + text + "\" is no number");
  return number;
}

// ---- paths

static bool IsNamed(QORBaseUnknown* object, const std::string& name) {
  QORIAlias_var alias = QORBaseUnknown_var(object);
  if (alias) return alias->GetAlias().ToUtf8() == name;
  QORISpecObject_var feature = QORBaseUnknown_var(object);
  return feature && feature->GetName().ToUtf8() == name;
}

static QORBaseUnknown_var ChildOf(QORBaseUnknown* father, const std::string& name) {
  if (QORISpecObject_var feature = QORBaseUnknown_var(father); feature)
    for (const auto& child : feature->ListComponents())
      if (IsNamed(child, name)) return child->GetImpl();
  for (const auto& step : PathSteps())
    if (QORBaseUnknown_var child = step(father, name)) return child;
  return nullptr;
}

static QORBaseUnknown_var RootOf(QORDocument* document, const std::string& name) {
  QORIDocRoots_var roots = QORBaseUnknown_var(document);
  std::unique_ptr<QORListValQORBaseUnknown_var> all(roots ? roots->GiveDocRoots() : nullptr);
  if (all)
    for (const auto& root : *all)
      if (IsNamed(root, name)) return root;
  return nullptr;
}

QORPathElement_var Driver::ReadPath(const std::string& text) {
  QORFrmEditor* editor = QORFrmEditor::GetCurrentEditor();
  if (!editor) throw ScriptError("no document is being edited");
  QORPathElement_var path = Take(new QORPathElement);
  for (size_t start = 0; start <= text.size();) {
    size_t end = std::min(text.find('\\', start), text.size());
    std::string name = text.substr(start, end - start);
    QORBaseUnknown_var next;
    if (path->Size()) {
      next = ChildOf(path->GetLeafElement(), name);
    } else if (next = RootOf(editor->GetDocument(), name); !next) {
      *path.operator->() = editor->GetUIActiveObject();
      if (path->Size()) next = ChildOf(path->GetLeafElement(), name);
    }
    if (!next) throw ScriptError("\"" + name + "\" of the path \"" + text + "\" is not found");
    path->AddChildElement(next);
    start = end + 1;
  }
  return path;
}

// ---- reading

static void Show(Driver& driver, const Driver::Words& words) { driver.Log(Read(driver, words)); }

static void Expect(Driver& driver, const Driver::Words& words) {
  // What is expected comes last; "expect command" alone expects nothing.
  Driver::Words subject = words;
  std::string expected;
  if (subject.size() > 1) {
    expected = subject.back();
    subject.pop_back();
  }
  std::string found = Read(driver, subject);
  if (found != expected) throw ScriptError("expected \"" + expected + "\", found \"" + found + "\"");
}
QOR_WORD(show, "subject …", Show)
QOR_WORD(expect, "subject … value", Expect)
}  // namespace qor
