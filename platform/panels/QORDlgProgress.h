#pragma once
// A bar that shows how far a long work has come.
#include <algorithm>

#include "panels/QORDlgControl.h"

class QORDlgProgress : public QORDlgControl {
 public:
  using QORDlgControl::QORDlgControl;

  void SetRange(int from, int to) {
    Change(range, std::pair(from, to));
    SetPosition(from);
  }

  std::pair<int, int> GetRange() const { return range; }

  void SetStep(int given) { step = given; }

  void SetPosition(int given) { Change(position, std::clamp(given, range.first, std::max(range.first, range.second))); }

  int GetPosition() const { return position; }

  void StepIt() { SetPosition(position + step); }

  QORUnicodeString GetShownValue() const override { return std::to_string(position); }

 private:
  std::pair<int, int> range{0, 100};
  int step = 1, position = 0;
};
