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
// Tells what is wrong with a line; the driver adds where it stands.
struct ScriptError : std::runtime_error {
  using std::runtime_error::runtime_error;
};

class Driver {
 public:
  using Words = std::vector<std::string>;  // what follows the first word of the line
  using Word = std::function<void(Driver&, const Words&)>;
  using Reading = std::function<std::string(Driver&, const Words&)>;
  using PathStep = std::function<QORBaseUnknown_var(QORBaseUnknown* father, const std::string& name)>;

  // Makes the application, the frame and the layout, unless the program has them.
  explicit Driver(std::ostream& log);
  ~Driver();

  // Plays a script to its end, whatever happens. 1 when every line was understood, all that was expected held, and no
  // box came that no answer was given for.
  int Play(std::istream& script, const std::string& name);
  int Do(const std::string& line);  // one line; 0 when it failed, with the reason in the log
  int AllBoxesAnswered();           // since it was last asked; else the log tells which were not
  void Log(const std::string& text);

  // Libraries enter their words at load, "press" for example, and what "show" and "expect" read. The last one entered
  // under a name counts.
  static void Enter(const char* word, const char* usage, Word);
  static Word GetWord(const char* word);  // as entered so far, for one that builds on it
  static void EnterReading(const char* subject, Reading);
  // How a child is found that is no feature, such as a face by its naming reference.
  static void EnterPathStep(PathStep);

  // For the words. A path is aliases joined by backslashes: from a root of the current document, or below the object
  // that is worked in.
  QORPathElement_var ReadPath(const std::string& text);
  static double ReadNumber(const std::string& text);

 private:
  std::ostream& log;
  struct Program;  // application, frame and layout
  std::unique_ptr<Program> program;
};
}  // namespace qor

// Enters a word at load: QOR_WORD(press, "dialog/widget", [](qor::Driver&, const qor::Driver::Words& words) { … })
#define QOR_WORD(NAME, USAGE, ...) \
  QOR_AT_LOAD { qor::Driver::Enter(#NAME, USAGE, __VA_ARGS__); };
// And a subject of "show" and "expect": QOR_READING(tree, [](qor::Driver&, const qor::Driver::Words&) { return …; })
#define QOR_READING(NAME, ...) \
  QOR_AT_LOAD { qor::Driver::EnterReading(#NAME, __VA_ARGS__); };
