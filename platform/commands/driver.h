#pragma once
// Plays scenarios: everything a user can do, as words of a script, with or without a screen.
#include <functional>
#include <iosfwd>
#include <stdexcept>
#include <string>
#include <vector>

#include "commands/QORCommand.h"
#include "features/QORPathElement.h"

class QORFrmLayout;
class QORApplicationFrame;
class QORInteractiveApplication;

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

  // Plays a script; 1 when every line was understood, everything expected held, and no box came unexpected.
  int Play(std::istream& script, const std::string& name);
  int Do(const std::string& line);  // one line; 0 when it failed, with the reason in the log
  void Log(const std::string& text);

  // Libraries enter their words at load, "press" for example, and what "show" and "expect" can read.
  static void Enter(const char* word, const char* usage, Word);
  static void EnterReading(const char* subject, Reading);
  // How a library finds a child by its name in a path, such as a face by its naming reference.
  static void EnterPathStep(PathStep);

  // For the words. Paths are aliases joined by backslashes, from the root of the current document.
  QORPathElement_var ReadPath(const std::string& text);
  static double ReadNumber(const std::string& text);

 private:
  struct Line;
  void Run(const std::string& line);

  std::ostream& log;
  std::string place;  // file and line played now
  bool owner = false;
  QORInteractiveApplication* application = nullptr;
  QORApplicationFrame* frame = nullptr;
  QORFrmLayout* layout = nullptr;
};
}  // namespace qor

// Enters a word at load:   QOR_WORD(press, "dialog/widget", [](qor::Driver& driver, const qor::Driver::Words& words) {
// … })
#define QOR_WORD(NAME, USAGE, ...) \
  [[maybe_unused]] static const bool entered_##NAME = (qor::Driver::Enter(#NAME, USAGE, __VA_ARGS__), true);
