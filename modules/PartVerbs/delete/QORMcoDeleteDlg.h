#pragma once
// Asks what goes with the objects that the user deletes. Its advanced part lists the children, and lets him give them
// other elements in the place of those that go.
#include "PartVerbs/replace/QORMcoCCPDlg.h"

class QORMcoDeleteFrame;
class QORMcoImpactFrame;

class QORMcoDeleteDlg : public QORMcoCCPDlg {
 public:
  explicit QORMcoDeleteDlg(QORCommand* father);

  QORMcoReplaceFrame* GetReplaceFrame() override { return replaceFrame; }

  virtual QORMcoDeleteFrame* GetDeleteFrame() { return deleteFrame; }

  virtual QORMcoImpactFrame* GetImpactFrame() { return impactFrame; }

  virtual void Build(unsigned flags);

 private:
  void MoreLessCB(QORCommand*, QORNotification*, void*);

  QORMcoDeleteFrame* deleteFrame = nullptr;
  QORMcoReplaceFrame* replaceFrame = nullptr;
  QORMcoImpactFrame* impactFrame = nullptr;
  QORDlgFrame* moreFrame = nullptr;
};
