#pragma once
// What must hold for a transition of a state command, and what it does. Both are plain values.
#include <functional>
#include <utility>

class QORDialogCondition {
 public:
  QORDialogCondition(std::nullptr_t = nullptr) {}  // always true

  QORDialogCondition(std::function<bool()> test) : test(std::move(test)) {}

  bool Holds() const { return !test || test(); }

 private:
  std::function<bool()> test;
};

class QORDialogAction {
 public:
  using Step = std::function<void()>;

  QORDialogAction(std::nullptr_t = nullptr) {}  // does nothing

  QORDialogAction(Step run, Step undo = nullptr, Step redo = nullptr)
      : run(std::move(run)), undo(std::move(undo)), redo(std::move(redo)) {}

  void Do() const { Run(run); }

  void Undo() const { Run(undo); }  // after the model was taken back

  void Redo() const { Run(redo); }  // after the model was brought again

  bool CanUndo() const { return bool(undo); }

 private:
  static void Run(const Step& step) {
    if (step) step();
  }

  Step run, undo, redo;
};
