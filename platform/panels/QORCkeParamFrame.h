#pragma once
// Edits a parameter: shows each change of its value, and writes what the user enters. It is insensitive while a
// relation computes the parameter, or its user access allows no change.
#include "knowledge/QORICkeParm.h"
#include "panels/QORDlgContextualMenu.h"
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
  QORDlgControl* GetValueControl() const { return control; }
  void SetVisibleTextWidth(int characters) { control->SetVisibleTextWidth(characters); }
  QORUnicodeString GetShownValue() const override { return control->GetShownValue(); }

 protected:
  int TakeText(const QORUnicodeString& text) override { return control->UserType(text); }
  int TakeLines(const std::vector<int>& lines) override { return control->UserChoose(lines); }
  int TakeCheck(int on) override { return control->UserCheck(on); }

 private:
  void BuildControl(int options);
  void ShowParameter();
  void OnParameter(const char*, void*, QORNotification*, void*, long);
  void OnControl(QORCommand*, QORNotification*, void*);
  void OnMenu(QORCommand*, QORNotification*, void*);
  void OnFormula(QORCommand*, QORNotification*, void*);

  QORICkeParm_var parameter;
  QORIParmPublisher_var publisher;
  QORDlgControl* control = nullptr;
  QORDlgContextualMenu* menu = nullptr;
  bool journaled;
};
