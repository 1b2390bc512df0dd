// Opens documents and plays scenarios, without a screen.
#include <fstream>
#include <iostream>
#include <string>
#include <vector>

#include "commands/QORFrmEditor.h"
#include "commands/driver.h"

static const char* const usage = R"(usage: host [--tree] [--image FILE.png] FILE…

Plays each FILE that ends in .scenario and opens any other as a document, in that order.
  --tree         prints the specification tree afterwards
  --image FILE   writes what the viewer shows afterwards

The exit code is 0 only when every line was understood and everything expected held.
)";

struct Options {
  bool tree = false;
  std::string image;
  std::vector<std::string> files;
};

// False for what the program does not know.
static bool Read(int count, char** arguments, Options& options) {
  for (int i = 1; i < count; ++i) {
    std::string argument = arguments[i];
    if (argument == "--tree") {
      options.tree = true;
    } else if (argument == "--image" && i + 1 < count) {
      options.image = arguments[++i];
    } else if (argument.starts_with("-")) {
      return false;
    } else {
      options.files.push_back(argument);
    }
  }
  return !options.files.empty();
}

static int Run(qor::Driver& driver, const std::string& file) {
  if (!file.ends_with(".scenario")) return driver.Do("open \"" + file + "\"");
  std::ifstream script(file);
  if (script) return driver.Play(script, file);
  driver.Log("error: " + file + " cannot be read");
  return 0;
}

int main(int count, char** arguments) {
  Options options;
  if (!Read(count, arguments, options)) {
    std::cerr << usage;
    return 2;
  }
  qor::Driver driver(std::cout);
  int held = 1;
  for (const std::string& file : options.files) held &= Run(driver, file);
  if (!QORFrmEditor::GetCurrentEditor()) return held ? 0 : 1;  // nothing is open any more
  if (options.tree) held &= driver.Do("show tree");
  if (!options.image.empty()) held &= driver.Do("image \"" + options.image + "\"");
  return held ? 0 : 1;
}
