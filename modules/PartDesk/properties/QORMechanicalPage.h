#pragma once
// The property page "Mechanical": whether a feature is suppressed, up to date, in error. Who suppresses it, or brings
// it back, may do the same to the features that build on it: the page lists them and lights those that he chooses.
#include "features/QORISpecObject.h"
#include "panels/QORDlgCheckButton.h"
#include "panels/QORDlgFrame.h"
#include "panels/QORDlgRadioButton.h"
#include "panels/QORDlgSelectorList.h"

class QORMechanicalPage : public QORDlgFrame {
 public:
  explicit QORMechanicalPage(QORDialog* parent);
  ~QORMechanicalPage() override;

  // Shows the one feature given, or nothing. Answers 1 unless it is suppressed.
  int SetPropertyValue(const QORListValQORBaseUnknown_var& features);
  void CommitModification(const QORListValQORBaseUnknown_var& features);

  const char* GetResourceFilename(int level) override {
    return level ? QORDlgFrame::GetResourceFilename(level) : "QORMechanicalPage";
  }

 private:
  using Paths = QORListValQORBaseUnknown_var;

  void BuildActiveFrame();
  void BuildImpactedFrame();

  void OnSuppressed(QORCommand*, QORNotification*, void*);
  void OnAllFeatures(QORCommand*, QORNotification*, void*);
  void OnLine(QORCommand*, QORNotification*, void*);

  int GetActivity() const { return !suppressed->IsOn(); }

  void ShowActivity(const QORISpecObject_var& feature);
  void ShowUpdate(const QORISpecObject_var& feature);
  void ListImpacted(const QORISpecObject_var& feature);
  void SelectAll();
  void Highlight(const Paths& chosen);  // in place of those before
  void UpdatePart(const QORISpecObject_var& feature);

  int shownActivity = -1;  // before the first feature is shown
  QORDlgFrame *activeFrame, *impactedFrame;
  QORDlgCheckButton *suppressed, *updated, *unresolved;
  QORDlgSelectorList* impactedList;
  QORDlgRadioButton* allFeatures;
  Paths impacted, highlighted;
};
