#pragma once
// A number that the user types or moves by steps. The number is kept as it was given; the text shows it rounded. An
// entry that is no number, or out of bounds, stays to be mended: it changes nothing, and its dialog takes no OK.
#include <limits>
#include <optional>

#include "panels/QORDlgEditor.h"

class QORDlgSpinner : public QORDlgEditor {
 public:
  explicit QORDlgSpinner(QORDialog* parent, const QORString& name = "", unsigned long style = 0);

  void SetValue(double given, int notify = 0);

  double GetValue() const { return value; }

  void SetRange(double from, double to);
  void SetRange(double from, double to, int steps);  // from one end to the other

  virtual double GetMinimum() const { return minimum; }

  virtual double GetMaximum() const { return maximum; }

  void SetStep(double given) { Change(step, given); }

  virtual double GetStep() const { return step; }  // 0: it has no arrows

  // The format is that for printing one real number, with text around it: "%4.2f mm".
  void SetFormat(const QORString& given);

  int UserStep(int steps);  // up, or down below 0

  Content GetContent() const override { return {GetText(), IsTyped(), value}; }

  void PutBack(const Content& former) override;

  QORUnicodeString GetFault() const;  // why what stands there cannot be taken; empty when it is the number

 protected:
  int TakeText(const QORUnicodeString&) override;
  virtual std::optional<double> Read(const QORUnicodeString& entry) const;
  virtual QORUnicodeString Write(double number) const;

  void ShowValue() { SetText(Write(value)); }

 private:
  double FindExample() const;
  bool IsWithin(double number) const;
  double value = 0, step = 1;
  double minimum = std::numeric_limits<double>::lowest(), maximum = std::numeric_limits<double>::max();
  std::string before, conversion = "%g", behind;  // the format
};
