// Opens documents and plays scenarios; shows windows only when asked to, so that scripts start fast.
#include <stdlib.h>

#include <filesystem>
#include <fstream>
#include <iostream>
#include <optional>
#include <string>
#include <vector>

#include "commands/frame/QORFrmEditor.h"
#include "commands/scenarios/driver.h"
#include "system/environment.h"
#include "system/processes.h"

static const char* const usage = R"(usage: host [--tree] [--image FILE.png] [--screen] [FILE…]

Plays each FILE that ends in .scenario and opens any other as a document, in that order.
  --tree         prints the specification tree afterwards
  --image FILE   writes what the viewer shows afterwards
  --screen       shows everything in windows at last, until you close them
  --help         tells this, and all words of a scenario

The exit code is 0 only when every line was understood and everything expected held.
)";

struct Options {
  bool tree = false, screen = false, help = false;
  std::string image;
  std::vector<std::string> files;
};

// False for what the program does not know.
static bool Read(int count, char** arguments, Options& options) {
  for (int i = 1; i < count; ++i) {
    std::string argument = arguments[i];
    if (argument == "--tree") {
      options.tree = true;
    } else if (argument == "--screen") {
      options.screen = true;
    } else if (argument == "--help") {
      options.help = true;
    } else if (argument == "--image" && i + 1 < count) {
      options.image = arguments[++i];
    } else if (argument.starts_with("-")) {
      return false;
    } else {
      options.files.push_back(argument);
    }
  }
  return options.help || options.screen || !options.files.empty();
}

static int Run(qor::Driver& driver, const std::string& file) {
  if (!file.ends_with(".scenario")) {
    int opened = driver.Do("open \"" + file + "\"");
    return driver.AllBoxesAnswered() && opened;
  }
  std::ifstream script(file);
  if (script && !std::filesystem::is_directory(file)) return driver.Play(script, file);
  driver.Log("error: " + file + " cannot be read");
  return 0;
}

// The library of windows is loaded by name: this program does not need the toolkit.
static int ShowWindows(qor::Driver& driver) {
  if (auto* run = reinterpret_cast<int (*)()>(QORGetEntryPoint("window", "RunWindows"))) return run() == 0;
  driver.Log("error: the library \"window\" is missing, so nothing can be shown on a screen");
  return 0;
}

namespace {
// The options of a person change what scenarios see, and theirs are not to be changed: while it lives, there are those
// that the program was delivered with.
struct OwnUser {
  OwnUser() {
    if (mkdtemp(folder.data())) QORPutEnv(("QORUserPath=" + folder).c_str());
  }

  ~OwnUser() {
    std::error_code ignored;
    std::filesystem::remove_all(folder, ignored);
  }

  std::string folder = std::filesystem::temp_directory_path() / "user-XXXXXX";
};
}  // namespace

int main(int count, char** arguments) {
  Options options;
  if (!Read(count, arguments, options)) {
    std::cerr << usage;
    return 2;
  }
  if (options.help) {
    std::cout << usage << '\n' << qor::Driver::List();
    return 0;
  }
  std::optional<OwnUser> own;
  if (!options.screen) own.emplace();
  qor::Driver driver(std::cout);
  driver.BeStrict();
  int held = 1;
  for (const std::string& file : options.files) held &= Run(driver, file);
  if (QORFrmEditor::GetCurrentEditor()) {  // something is still open
    if (options.tree) held &= driver.Do("show tree");
    if (!options.image.empty()) held &= driver.Do("image \"" + options.image + "\"");
  }
  if (options.screen) held &= ShowWindows(driver);
  return held ? 0 : 1;
}
