#pragma once
// Edits a parameter: shows each change of its value, and writes what the user enters. The value cannot be edited while
// a relation computes it, or the user access of the parameter forbids it. Each entry is also told as a modification.
#include <optional>
#include <utility>

#include "knowledge/QORICkeParm.h"
#include "panels/QORDlgControl.h"
#include "panels/QORDlgFrame.h"
#include "panels/QORICkeParamFrame.h"

class QORCkeParamFrame : public QORDlgFrame {
 public:
  // Through QORICkeParamFrame, which every parameter answers.
  QORCkeParamFrame(QORDialog* parent, const QORICkeParm_var& parameter, const QORIParmPublisher_var& publisher,
                   int options, const QORUnicodeString& label);
  QORCkeParamFrame(const QORCkeParamFrame&) = delete;
  ~QORCkeParamFrame() override;

  const QORICkeParm_var& GetParameter() const { return parameter; }

  int GetOptions() const { return options; }

  // What can be entered here, in units of the model, when the parameter itself sets no limits.
  void SetLimits(double lowest, double highest) { limits = {lowest, highest}; }

  const std::optional<std::pair<double, double>>& GetLimits() const { return limits; }

  QORDlgControl* GetValueControl() const { return control; }

  void SetVisibleTextWidth(int characters) { control->SetVisibleTextWidth(characters); }

  QORUnicodeString GetShownValue() const override { return control->GetShownValue(); }

  std::vector<QORUnicodeString> GetChoices() const override { return control->GetChoices(); }

  QORNotification* GetModifyNotification() { return QORDlgModifyNotification::Example(); }

 protected:
  int TakeText(const QORUnicodeString& text) override { return control->UserType(text); }

  int TakeLines(const std::vector<int>& lines) override { return control->UserChoose(lines); }

  int TakeCheck(int on) override { return control->UserCheck(on); }

 private:
  void OnParameter(const char*, void*, QORNotification*, void*, long);
  void OnControl(QORCommand*, QORNotification*, void*);
  void OnFormula(QORCommand*, QORNotification*, void*);

  const struct KindOfValue& kind;
  QORICkeParm_var parameter;
  QORIParmPublisher_var publisher;
  int options;
  std::optional<std::pair<double, double>> limits;
  QORDlgControl* control;
};
