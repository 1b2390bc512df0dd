#pragma once
// A house with floors and rooms in a window, and what its tree shows.
#include <gtest/gtest.h>

#include <memory>
#include <sstream>

#include "commands/frame/QORFrmEditor.h"
#include "commands/history/turn.h"
#include "commands/scenarios/driver.h"
#include "features/QORISpecObject.h"
#include "tree/QORNavigBox.h"

struct House : testing::Test {
  House();
  ~House() override;

  void Play(const std::string& script);      // a failure of the test tells the log
  std::string Tree(const char* label = "");  // as it stands, from the node of that label

  template <class Work>
  void Do(Work work) {  // one action of a user
    qor::Turn::Get().Input(work);
    Play("idle");
  }

  // Below the father, at a place (0: the last).
  QORISpecObject_var Add(const char* type, const char* name, const QORISpecObject_var& father, int position = 0);
  QORGraphNode& Node(QORBaseUnknown* object);
  static void Redraw(const QORISpecObject_var& feature);

  std::ostringstream log;
  std::unique_ptr<qor::Driver> driver = std::make_unique<qor::Driver>(log);
  QORISpecObject_var house;
  QORNavigBox* box;
};
