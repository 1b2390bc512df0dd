#pragma once
// Somebody who works at random, by a seed. All that he does is printed as a scenario, which the program plays again. A
// fault is printed behind "# FAULT", and the program ends with 1.
#include <sys/wait.h>
#include <unistd.h>

#include <cstdlib>
#include <fstream>
#include <functional>
#include <iostream>
#include <random>
#include <sstream>
#include <string>

#include "commands/scenarios/driver.h"

class RandomUser {
 public:
  virtual ~RandomUser() = default;

  // What a program of his is told: a beginning, a seed and steps, or what it printed in an earlier run.
  int Run(int count, char** arguments) {
    if (count != 2 && count != 4) {
      std::cerr << "usage: " << arguments[0] << " BEGINNING.scenario SEED STEPS\n"
                << "       " << arguments[0] << " PRINTED.scenario\n";
      return 2;
    }
    if (count == 2) {
      PlayAgain(arguments[1]);
    } else {
      random.seed(unsigned(std::atoi(arguments[2])));
      if (!Play(arguments[1])) return 1;
      Work(std::atoi(arguments[3]));
    }
    return faults ? 1 : 0;
  }

 protected:
  virtual void Work(int steps) = 0;
  virtual void Recall(const std::string& comment) = 0;  // a printed line that is no word of scenarios

  virtual bool Do(const std::string& line) {
    std::cout << line << std::endl;
    return Quietly(line);
  }

  bool Quietly(const std::string& line) {
    constexpr unsigned longestStep = 120;  // seconds; whatever takes longer hangs
    alarm(longestStep);
    log.str("");
    bool done = driver.Do(line);
    alarm(0);
    return done;
  }

  void Complain(const std::string& what) {
    ++faults;
    std::istringstream lines("FAULT " + what);
    for (std::string line; std::getline(lines, line);) std::cout << "# " << line << std::endl;
  }

  // A twin of the program looks: whatever it does, here nothing changes.
  void LetTwin(const std::function<void()>& look) {
    pid_t twin = fork();
    if (!twin) {
      look();
      std::cout.flush();
      _exit(faults ? 1 : 0);
    }
    int result = 1;
    waitpid(twin, &result, 0);
    if (!result) return;
    if (WIFSIGNALED(result)) Complain("the twin ends by signal " + std::to_string(WTERMSIG(result)));
    ++faults;
  }

  int Below(std::size_t end) { return int(random() % end); }

  template <class List>
  const auto& Any(const List& list) {
    return list[Below(std::size(list))];
  }

  template <class User>
  struct Way {
    int weight;
    void (User::*act)();
  };

  template <class User, std::size_t Count>
  static void ActAnyhow(User& user, const Way<User> (&ways)[Count]) {
    int all = 0;
    for (const auto& way : ways) all += way.weight;
    int chosen = user.Below(all);
    for (const auto& way : ways)
      if ((chosen -= way.weight) < 0) return (user.*way.act)();
  }

  std::ostringstream log;
  qor::Driver driver{log};
  int faults = 0;

 private:
  bool Play(const std::string& file) {
    std::ifstream script(file);
    for (std::string line; std::getline(script, line);)
      if (!Do(line)) Complain("the beginning fails: " + log.str());
    return !faults;
  }

  // All of an earlier run, or some lines of it. Here lines may fail as they did there.
  void PlayAgain(const std::string& file) {
    std::ifstream script(file);
    for (std::string line; std::getline(script, line);) line.starts_with("#") ? Recall(line) : void(Do(line));
  }

  std::mt19937 random;
};
