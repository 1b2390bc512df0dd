#include "commands/scenarios/driver.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <cstring>
#include <istream>
#include <map>
#include <optional>
#include <ostream>

#include "commands/frame/QORApplication.h"
#include "commands/frame/QORApplicationFrame.h"
#include "commands/frame/QORFrmEditor.h"
#include "commands/frame/QORFrmLayout.h"
#include "commands/frame/boxes.h"
#include "commands/history/turn.h"
#include "features/QORIAlias.h"
#include "features/QORIDocRoots.h"
#include "features/QORISpecObject.h"
#include "features/documents/QORDocument.h"
#include "features/records/catalogs.h"
#include "features/records/copy.h"
#include "scripting/ExecutionLog.h"
#include "system/dictionary.h"
#include "system/errors.h"
#include "system/processes.h"

namespace qor {
namespace {
template <class F>
struct Entry {
  std::string usage;
  F run;
  double tolerance = 0;  // of a reading
};

template <class F>
using Table = std::map<std::string, Entry<F>>;

// All are filled while libraries are loaded.
Table<Driver::Word>& Entries() {
  static Table<Driver::Word> entries;
  return entries;
}

Table<Driver::Reading>& Readings() {
  static Table<Driver::Reading> readings;
  return readings;
}

std::vector<Driver::Check>& Checks() {
  static std::vector<Driver::Check> checks;
  return checks;
}

std::vector<Driver::Check>& LastChecks() {
  static std::vector<Driver::Check> checks;
  return checks;
}

std::vector<Driver::PathStep>& PathSteps() {
  static std::vector<Driver::PathStep> steps;
  return steps;
}

// From the opening quote on. Two quotes stand for one in the text.
std::string ReadQuoted(const std::string& line, size_t& at) {
  std::string text;
  while (++at < line.size()) {
    if (line[at] == '"' && line[++at] != '"') return text;
    text += line[at];
  }
  throw ScriptError("a quote is not closed");
}

// Words are parted by blanks; quotes keep blanks together.
Driver::Words Split(const std::string& line) {
  constexpr char Blanks[] = " \t\r";
  Driver::Words words;
  for (size_t at = 0; (at = line.find_first_not_of(Blanks, at)) != std::string::npos;) {
    if (line[at] == '"') {
      words.push_back(ReadQuoted(line, at));
      continue;
    }
    size_t end = std::min(line.find_first_of(Blanks, at), line.size());
    words.push_back(line.substr(at, end - at));
    at = end;
  }
  return words;
}

template <class F>
std::string NamesIn(const Table<F>& table) {
  std::string names;
  for (const auto& [name, entry] : table) AddToList(names, name);
  return names;
}

// Libraries that nobody has needed yet may have it.
template <class F>
const Entry<F>* FindIn(Table<F>& table, const std::string& name) {
  if (!table.count(name)) LoadAllLibraries();
  auto found = table.find(name);
  return found == table.end() ? nullptr : &found->second;
}

// The usage says how many words there may be.
void CheckCount(const std::string& name, const std::string& usage, size_t count) {
  size_t least = 0, most = 0;
  int optional = 0;
  std::string words = usage.substr(0, usage.find(": ")) + " ";
  for (size_t at = 0, end; (end = words.find(' ', at)) != std::string::npos; at = end + 1) {
    std::string word = words.substr(at, end - at);
    if (word.empty()) continue;
    optional += int(std::count(word.begin(), word.end(), '['));
    least += !optional && word != "…";
    most = word.find("…") == std::string::npos && most != std::string::npos ? most + 1 : std::string::npos;
    optional -= int(std::count(word.begin(), word.end(), ']'));
  }
  if (count < least) throw ScriptError("a word is missing: \"" + name + " " + usage + "\"");
  if (count > most)
    throw ScriptError("there are too many words: \"" + name + " " + usage +
                      "\"; a text with blanks stands in quotes, and a quote in it is written twice");
}

std::string Read(Driver& driver, const Driver::Words& words) {
  auto* reading = FindIn(Readings(), words[0]);
  if (!reading) throw ScriptError("nothing is known of \"" + words[0] + "\"; there are " + NamesIn(Readings()));
  CheckCount(words[0], reading->usage, words.size() - 1);
  return reading->run(driver, {words.begin() + 1, words.end()});
}
}  // namespace

void Driver::Enter(const char* word, const char* usage, Word run) { Entries()[word] = {usage, std::move(run)}; }

Driver::Word Driver::GetWord(const char* word) { return Entries()[word].run; }

void Driver::EnterReading(const char* subject, const char* usage, Reading reading, double tolerance) {
  Readings()[subject] = {usage, std::move(reading), tolerance};
}

void Driver::EnterCheck(Check check) { Checks().push_back(std::move(check)); }

void Driver::EnterLastCheck(Check check) { LastChecks().push_back(std::move(check)); }

std::string Driver::List() {
  LoadAllLibraries();
  std::string text = "Words of a scenario:\n";
  auto line = [](const std::string& name, const std::string& usage) {
    return "  " + name + (usage.starts_with(":") ? "" : " ") + usage + "\n";
  };
  for (const auto& [name, entry] : Entries()) text += line(name, entry.usage);
  text += "\nWhat \"show\" and \"expect\" read:\n";
  for (const auto& [name, reading] : Readings()) text += line(name, reading.usage);
  return text;
}

void Driver::EnterPathStep(PathStep step) { PathSteps().push_back(std::move(step)); }

struct Driver::Program {
  Program() {
    if (!QORApplication::MainApplication()) application = std::make_unique<QORInteractiveApplication>();
    if (!QORApplicationFrame::GetFrame()) frame = std::make_unique<QORApplicationFrame>();
    if (!QORFrmLayout::GetCurrentLayout()) layout = std::make_unique<QORFrmLayout>();
  }

  ~Program() {
    while (QORFrmEditor* editor = QORFrmEditor::GetCurrentEditor())
      QORApplication::MainApplication()->Input([editor] { editor->Close(); });
  }

  static std::shared_ptr<Program> Get() {
    static std::weak_ptr<Program> running;
    std::shared_ptr<Program> program = running.lock();
    if (!program) running = program = std::make_shared<Program>();
    return program;
  }

  std::unique_ptr<QORInteractiveApplication> application;
  std::unique_ptr<QORApplicationFrame> frame;
  std::unique_ptr<QORFrmLayout> layout;
  const Driver* latest = nullptr;  // hears of the boxes
};

Driver::Driver(std::ostream& log) : log(log), calls(std::make_unique<LogPlayer>()), program(Program::Get()) {
  program->latest = this;
  GetScriptedBoxes() = {};
  GetScriptedBoxes().log = [this](const std::string& text) { Log(text); };
}

// When a program ends with a global driver, much of what windows need to close is gone before that.
static bool isProgramEnding = false;

Driver::~Driver() {
  if (isProgramEnding) {
    calls.release();
    new std::shared_ptr(std::move(program));
    return;
  }
  const bool isLatest = program->latest == this;
  program.reset();
  if (isLatest) GetScriptedBoxes() = {};
}

// Whoever reads along, or after a crash, misses nothing.
void Driver::Log(const std::string& text) { log << text << std::endl; }

// Its quotes mean nothing.
static bool IsComment(const std::string& line) {
  size_t begin = line.find_first_not_of(" \t\r");
  return begin != std::string::npos && line[begin] == '#';
}

int Driver::Do(const std::string& played) {
  [[maybe_unused]] static const int entered = std::atexit([] { isProgramEnding = true; });
  std::string why;
  line = played;
  if (IsComment(line)) return 1;
  try {
    Words words = Split(line);
    if (words.empty()) return 1;
    auto* entry = FindIn(Entries(), words[0]);
    if (!entry) throw ScriptError("there is no word \"" + words[0] + "\"; there are " + NamesIn(Entries()));
    CheckCount(words[0], entry->usage, words.size() - 1);
    words.erase(words.begin());
    if (QORError* error = Guard([&] { entry->run(*this, words); })) {
      why = error->GetNLSMessage().ToUtf8();
      Flush(error);
    }
    QORApplication::MainApplication()->Idle();
    for (const Check& check : Checks())
      if (strict && why.empty()) why = check();
  } catch (const std::exception& error) {
    why = error.what();
  }
  if (why.empty()) return 1;
  failed = true;
  Log("error: " + line + ": " + why);
  return 0;
}

// A line that ends with an opening quote goes on with a text of several lines, which ends with the closing quote.
static int ReadText(std::istream& script, std::string& line) {
  if (IsComment(line) || !line.ends_with(" \"") || std::count(line.begin(), line.end(), '"') % 2 == 0) return 0;
  int count = 0;
  for (std::string more; std::getline(script, more);) {
    line += (count++ ? "\n" : "") + more;
    if (std::count(more.begin(), more.end(), '"') % 2) break;  // those in the text are written twice
  }
  return count;
}

int Driver::Play(std::istream& script, const std::string& name) {
  int number = 0, held = 1;
  failed = false;
  for (std::string line; std::getline(script, line);) {
    int begins = ++number;
    if (begins == 1 && line.starts_with("\xEF\xBB\xBF")) line.erase(0, 3);  // by which some editors mark UTF-8
    number += ReadText(script, line);
    if (Do(line)) continue;
    Log("  at " + name + ":" + std::to_string(begins));
    held = 0;
  }
  for (const Check& check : LastChecks()) {
    std::string why = strict ? check() : "";
    if (why.empty()) continue;
    Log("error: " + why + "\n  at the end of " + name);
    held = 0;
  }
  return AllBoxesAnswered() && held;
}

int Driver::AllBoxesAnswered() {
  auto unexpected = std::exchange(GetScriptedBoxes().unexpected, {});
  for (const auto& text : unexpected) Log("error: a box came that no answer was given for: " + text.ToUtf8());
  return unexpected.empty();
}

void Driver::Must(void (Turn::*as)(const std::function<void()>&), const std::function<void()>& work) {
  std::exception_ptr error;
  (Turn::Get().*as)([&] {
    try {
      work();
    } catch (...) {
      error = std::current_exception();
    }
  });
  if (error) std::rethrow_exception(error);
}

double Driver::ReadNumber(const std::string& text) {
  EnglishNumbers decimalPoint;
  size_t used = 0;
  double number = 0;
  try {
    number = std::stod(text, &used);
  } catch (const std::exception&) {
  }
  if (!used || used != text.size() || !std::isfinite(number)) throw ScriptError("\"" + text + "\" is no number");
  return number;
}

std::string Driver::Write(double number) {
  char text[64];
  std::snprintf(text, sizeof text, "%.6f", number);
  std::string all = text;
  std::ranges::replace(all, ',', '.');  // as some users' languages have it
  all.erase(all.find_last_not_of('0') + 1);
  if (all.ends_with('.')) all.pop_back();
  return all == "-0" ? "0" : all;
}

// The number that begins here, if one does: not within a name such as "Pad.1".
static std::optional<double> TakeNumber(const std::string& text, size_t& at) {
  if (at && !std::strchr(" \n\t([,;:=/|", text[at - 1])) return std::nullopt;
  double number = 0;
  const char *begin = text.data() + at, *all = text.data() + text.size();
  if (begin != all && !std::strchr("-.0123456789", *begin)) return std::nullopt;
  auto [end, error] = std::from_chars(begin, all, number);
  if (error != std::errc()) return std::nullopt;
  at = size_t(end - text.data());
  return number;
}

// Half a unit of the last decimal.
static double Tolerance(const std::string& number) {
  size_t point = number.find('.'), end = number.find_first_of("eE");
  auto decimals = point == number.npos ? 0 : std::min(end, number.size()) - point - 1;
  double scale = end == number.npos ? 1 : std::pow(10, std::atoi(number.c_str() + end + 1));
  return std::min(0.001, 0.500001 * std::pow(10, -double(decimals))) * scale;
}

bool Driver::Agrees(const std::string& found, const std::string& expected, double tolerance) {
  size_t f = 0, e = 0;
  while (f < found.size() && e < expected.size()) {
    size_t from = e, back = f;
    auto wanted = TakeNumber(expected, e), number = wanted ? TakeNumber(found, f) : std::nullopt;
    if (wanted && number) {
      double least = std::max(tolerance, Tolerance(expected.substr(from, e - from)));
      if (!(std::abs(*wanted - *number) <= least)) return false;
      continue;
    }
    e = from;
    f = back;
    if (found[f++] != expected[e++]) return false;
  }
  return f == found.size() && e == expected.size();
}

// ---- paths

static bool IsNamed(QORBaseUnknown* object, const QORUnicodeString& name) {
  if (QORIAlias_var alias = QORBaseUnknown_var(object)) return alias->GetAlias() == name;
  QORISpecObject_var feature = QORBaseUnknown_var(object);
  return feature && feature->GetName() == name;
}

static QORBaseUnknown_var ChildOf(QORBaseUnknown* father, const std::string& name) {
  const QORUnicodeString alias = name;
  if (features::Feature* feature = features::FeatureOf(father))
    for (features::Feature* child : features::Components(*feature))
      if (IsNamed(child, alias)) return child;
  for (const auto& step : PathSteps())
    if (QORBaseUnknown_var child = step(father, name)) return child;
  return nullptr;
}

// A part is edited without the product that its document holds around it.
static QORBaseUnknown_var RootOf(const QORFrmEditor& editor, const std::string& name) {
  QORBaseUnknown* edited = editor.GetUIActiveObject().GetTopElement();
  if (edited && IsNamed(edited, name)) return edited;
  for (const auto& root : qor::RootsOf(editor.GetDocument()))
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
    } else if (next = RootOf(*editor, name); !next) {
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

// A line of a script holds no line breaks: what stands below each other is expected beside each other.
static std::string InOneLine(const std::string& text) {
  std::string all;
  for (size_t at = 0; at < text.size(); ++at) {
    all += text[at] == '\n' ? ' ' : text[at];
    if (text[at] == '\n') at = std::min(text.find_first_not_of(' ', at + 1), text.size()) - 1;
  }
  return all;
}

static void Expect(Driver& driver, const Driver::Words& words) {
  Driver::Words subject = words;
  std::string expected;
  if (subject.size() > 1) {
    expected = subject.back();
    subject.pop_back();
  }
  std::string found = Read(driver, subject);
  double tolerance = Readings()[subject[0]].tolerance;
  if (!Driver::Agrees(found, expected, tolerance) && !Driver::Agrees(InOneLine(found), expected, tolerance))
    throw ScriptError("expected \"" + expected + "\", found \"" + found + "\"");
}
QOR_WORD(show, "reading …: tells what it is", Show)
QOR_WORD(expect, "reading … [value]: fails unless it is so; without a value, unless it is empty", Expect)
}  // namespace qor
