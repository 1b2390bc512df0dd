#pragma once
// Tests of what people do, whichever modules they need for it.
#include <gtest/gtest.h>

#include <filesystem>
#include <sstream>
#include <string>

#include "commands/scenarios/driver.h"

class Desk {
 public:
  ~Desk() { Play("close\nanswer 2"); }

  // Lines of a scenario; gives what they tell, errors too.
  std::string Play(const std::string& lines) {
    log.str("");
    std::istringstream script(lines);
    for (std::string line; std::getline(script, line);) driver.Do(line);
    return log.str();
  }

 private:
  std::ostringstream log;
  qor::Driver driver{log};
};

// Files are written here, and go with it.
class OwnFolder {
 public:
  OwnFolder() {
    std::filesystem::create_directories(folder);
    std::filesystem::current_path(folder);
  }

  ~OwnFolder() {
    std::filesystem::current_path(before);
    std::filesystem::remove_all(folder);
  }

 private:
  const std::filesystem::path before = std::filesystem::current_path(),
                              folder = std::filesystem::temp_directory_path() / ("desk" + std::to_string(getpid()));
};
