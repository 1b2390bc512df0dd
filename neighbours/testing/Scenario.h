#pragma once
// The same part while people work in it: tests play lines of a scenario, and look at the model and the picture.
#include <functional>
#include <sstream>

#include "commands/frame/QORFrmEditor.h"
#include "commands/history/turn.h"
#include "commands/scenarios/driver.h"
#include "neighbours/testing/Workpiece.h"

struct Scenario : Workpiece {
  Scenario() {
    qor::Turn::Get().Follow([&] { QORFrmEditor::Open(model.document); });
  }

  ~Scenario() override {
    qor::Turn::Get().Input([] { QORFrmEditor::GetCurrentEditor()->Close(); });
  }

  // The lines are understood; else what the last one answers.
  std::string Play(const std::string& lines) {
    log.str("");
    std::istringstream script(lines);
    return driver.Play(script, "test") ? "" : log.str();
  }

  std::string Read(const std::string& subject) {
    std::string failure = Play("show " + subject), text = log.str();
    return failure.empty() ? text.substr(0, text.find_last_not_of('\n') + 1) : failure;
  }

  // One step of the user, after which all is drawn.
  void Do(const std::function<void()>& work) {
    qor::Turn::Get().Input(work);
    Play("idle");
  }

  Feature Find(const char* name) const { return model.Find(name); }

  template <class... Description>
  Feature Tie(const Description&... description) {
    Feature made;
    Do([&] {
      made = Constrain(description...);
      Update();
    });
    return made;
  }

  // A part in a file of its own, which is a component of an assembly. Others can follow.
  static constexpr char Block[] = R"(
new QORPart Block.QORPart
start Sketch "XY rectangle 0 0 100 60"
start Pad "Sketch.1 10"
save Block.QORPart
close
new QORProduct Blocks.QORProduct
start InsertComponent Block.QORPart
)";

  std::ostringstream log;
  qor::Driver driver{log};
};
