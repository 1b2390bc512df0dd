#pragma once
// A bar with a box that the user moves to choose a whole number.
#include "panels/QORDlgControl.h"

class QORDlgScrollBar : public QORDlgControl {
 public:
  using QORDlgControl::QORDlgControl;

  void SetRange(int from, int to);

  std::pair<int, int> GetRange() const { return range; }

  void SetPosition(int given, int notify = 0);  // as near as the range allows

  int GetPosition() const { return position; }

  void SetBoxSize(int given) { Change(boxSize, given); }  // also how far a click beside the box moves it

  int GetBoxSize() const { return boxSize; }

  QORUnicodeString GetShownValue() const override { return std::to_string(position); }

  QORNotification* GetModifyNotification() { return QORDlgModifyNotification::Example(); }

 protected:
  int TakeText(const QORUnicodeString& number) override;  // one in the range

 private:
  std::pair<int, int> range{0, 100};
  int position = 0, boxSize = 1;
};
