#include "PartVerbs/delete/QORMcoDeleteDlg.h"

#include "PartVerbs/delete/QORMcoDeleteFrame.h"
#include "PartVerbs/delete/QORMcoImpactFrame.h"
#include "PartVerbs/delete/QORMcoTitledSeparator.h"
#include "PartVerbs/replace/QORMcoReplaceFrame.h"
#include "PartVerbs/services/traces.h"
#include "panels/main_window.h"

QORMcoDeleteDlg::QORMcoDeleteDlg(QORCommand* father) : QORMcoCCPDlg(qor::MainWindow(), "DeleteDlg_", 0x1441C00) {
  SetFather(father);
}

void QORMcoDeleteDlg::Build(unsigned flags) {
  QORMcoTraceLine(mcoCommandTrace, "QORMcoDeleteDlg::Build");
  AddResourcePath("PartVerbs", "DeleteDlg_");
  deleteFrame = new QORMcoDeleteFrame(this);
  deleteFrame->Build(flags);

  moreFrame = new QORDlgFrame(this, "MoreFrame_", 0x80001);
  (new QORMcoTitledSeparator(moreFrame, "AdvancedChildrenManagement_"))->SetCell({0, 0, 1, 1, QORDlgCell::Across});
  replaceFrame = new QORMcoReplaceFrame(moreFrame);
  replaceFrame->Build(flags & ~QORMcoReplaceFrame::WithCheckDelete);
  replaceFrame->SetCell({1, 0, 1, 1, QORDlgCell::Across});
  impactFrame = new QORMcoImpactFrame(moreFrame);
  impactFrame->Build();
  impactFrame->SetCell({2, 0, 1, 1, QORDlgCell::Across});
  AddAnalyseNotificationCB(deleteFrame, QORDlgActivateNotification::Example(), &QORMcoDeleteDlg::MoreLessCB);

  SetHorizontalAttachment(0, NearSide, {deleteFrame});
  SetHorizontalAttachment(1, FarSideToo, {deleteFrame});
  SetVerticalAttachment(0, NearSide, {deleteFrame});
  SetVerticalAttachment(1, FarSide, {deleteFrame});
  moreFrame->SetVisibility(Hidden);
}

// The advanced part stands beside the other.
void QORMcoDeleteDlg::MoreLessCB(QORCommand*, QORNotification* pressed, void*) {
  if (moreFrame->GetVisibility() == Hidden) {
    SetHorizontalAttachment(0, NearSide, {moreFrame});
    RemoveVerticalAttachment(1, {deleteFrame});
    RemoveHorizontalAttachment(1, {deleteFrame});
    SetVerticalAttachment(1, FarSide, {moreFrame});
    SetHorizontalAttachment(1, FarSide, {moreFrame});
    moreFrame->SetVisibility(Shown);
  } else {
    RemoveHorizontalAttachment(0, {moreFrame});
    RemoveVerticalAttachment(1, {moreFrame});
    RemoveHorizontalAttachment(1, {moreFrame});
    SetHorizontalAttachment(1, FarSideToo, {deleteFrame});
    SetVerticalAttachment(1, FarSide, {deleteFrame});
    moreFrame->SetVisibility(Hidden);
  }
  SendNotification(GetFather(), pressed);
}
