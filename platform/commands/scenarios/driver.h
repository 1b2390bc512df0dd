#pragma once
// Plays scenarios: everything a user can do, as words of a script, with or without a screen.
#include <functional>
#include <iosfwd>
#include <memory>
#include <stdexcept>
#include <string>
#include <vector>

#include "commands/dialogs/QORCommand.h"
#include "features/paths/QORPathElement.h"
#include "system/at_load.h"

namespace qor {
class LogPlayer;
class Turn;

// Tells what is wrong with a line; the driver adds where it stands.
struct ScriptError : std::runtime_error {
  using std::runtime_error::runtime_error;
};

class Driver {
 public:
  using Words = std::vector<std::string>;  // what follows the first word of the line
  using Word = std::function<void(Driver&, const Words&)>;
  using Reading = std::function<std::string(Driver&, const Words&)>;
  using Check = std::function<std::string()>;
  using PathStep = std::function<QORBaseUnknown_var(QORBaseUnknown* father, const std::string& name)>;

  // Makes the application, the frame and the layout, unless the program has them. They live as long as any driver; with
  // the last one all windows close.
  explicit Driver(std::ostream& log);
  ~Driver();

  // Plays a script to its end, whatever happens. 1 when every line was understood, all that was expected held, and no
  // box came that no answer was given for.
  int Play(std::istream& script, const std::string& name);
  // One line; 0 when it failed, with the reason in the log. From then on this driver refuses "save", so that no
  // document is written that was not meant: to go on all the same, take another driver. A shape that was made, but
  // cannot be built, is no failed line: people see it in the part, and the panel of the update tells why.
  int Do(const std::string& line);
  int AllBoxesAnswered();  // since it was last asked; else the log tells which were not
  void Log(const std::string& text);

  const std::string& GetLine() const { return line; }  // the one being played, for words that read it themselves

  LogPlayer& GetCalls() const { return *calls; }  // what scripting calls of this driver gave

  bool HasFailed() const { return failed; }  // an earlier line of this script

  // From now on a line fails that shows a person what EnterCheck forbids, or does what no menu offers.
  void BeStrict() { strict = true; }

  bool IsStrict() const { return strict; }

  // Libraries enter their words at load, "press" for example, and what "show" and "expect" read. The last one entered
  // under a name counts. The usage names what follows, one word for each, then tells what comes of it:
  // "file [format]: writes the picture". What stands in brackets may be left out; "…" stands for any number of words.
  // Lines with fewer or more words are refused before the word sees them.
  static void Enter(const char* word, const char* usage, Word);
  static Word GetWord(const char* word);  // as entered so far, for one that builds on it
  // The tolerance is that of expected numbers; without one see Agrees.
  static void EnterReading(const char* subject, const char* usage, Reading, double tolerance = 0);
  static std::string List();  // of all words and readings, a line for each; loads the libraries that have some
  // What nobody wants to see, looked for after each line of a strict driver, and what must not be left at the end of a
  // script. An empty text: all is well.
  static void EnterCheck(Check);
  static void EnterLastCheck(Check);
  // How a child is found that is no feature, such as a face by its naming reference.
  static void EnterPathStep(PathStep);

  // For the words. A path is aliases joined by backslashes: from a root of the current document, or below the object
  // that is worked in.
  QORPathElement_var ReadPath(const std::string& text);
  static double ReadNumber(const std::string& text);
  // Does it as Turn::Input or Turn::Follow. An error fails the line: from within a turn the frame would only tell it.
  static void Must(void (Turn::*as)(const std::function<void()>&), const std::function<void()>& work);
  // For readings: as few digits as tell it to a millionth.
  static std::string Write(double number);
  // Numbers agree in all decimals that the expectation has, and at least to a thousandth, or within the tolerance.
  static bool Agrees(const std::string& found, const std::string& expected, double tolerance = 0);

 private:
  std::ostream& log;
  std::string line;
  std::unique_ptr<LogPlayer> calls;
  bool failed = false, strict = false;
  struct Program;  // application, frame and layout
  std::shared_ptr<Program> program;
};
}  // namespace qor

// Enters a word at load: QOR_WORD(press, "dialog/button: presses it", [](qor::Driver&, const qor::Driver::Words&) {…})
#define QOR_WORD(NAME, USAGE, ...) \
  QOR_AT_LOAD { qor::Driver::Enter(#NAME, USAGE, __VA_ARGS__); };
// And a subject of "show" and "expect": QOR_READING(tree, "[label]: what the tree shows", [](…) { return …; })
#define QOR_READING(NAME, USAGE, ...) \
  QOR_AT_LOAD { qor::Driver::EnterReading(#NAME, USAGE, __VA_ARGS__); };
