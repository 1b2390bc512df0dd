#include "PartDesk/constraint_edit/QORPanelEdit2D3DConstraint.h"

#include "PartDesk/constraint_edit/QORCstFrame.h"
#include "PartDesk/constraint_edit/QORCstIdentityFrame.h"
#include "PartDesk/interfaces/QORICstTypeFrames.h"
#include "panels/QORDlgPushButton.h"

QORPanelEdit2D3DConstraint::QORPanelEdit2D3DConstraint(QORDialog* parent, QORCommand* command, int,
                                                       const QORString& name, const QORICst_var& constraint,
                                                       QORPathElement* path)
    : QORFrmDialog(parent, name, 0x1601c00), constraint(constraint), path(path), command(command) {}

void QORPanelEdit2D3DConstraint::Build() {
  AddResourcePath("QORCstEditPanel", "QORCstEditPanel.Constraint");
  mainFrame = new QORDlgFrame(this, "MainFrame", 0xc0001);
  SetHorizontalAttachment(0, NearSide, {mainFrame});
  SetVerticalAttachment(0, NearSide, {mainFrame});
  mainFrame->AddResourcePath("QORCstEditPanel", "QORCstEditPanel");

  QORICstTypeFrames_var type = constraint->GetCstObjectType();
  QORBaseUnknown_var none;
  type->Init(constraint, command, 0, none);
  primaryFrames = type->GetListOfPrimaryFrames(mainFrame);
  PlacePrimaryFrames();
  if (!moreButton) BuildMoreButton();
  AddAnalyseNotificationCB(moreButton, moreButton->GetActivateNotification(),
                           &QORPanelEdit2D3DConstraint::OnMoreButton);

  secondaryFrames = type->GetListOfSecondaryFrames(this);
  type->Init(nullptr, nullptr, 0, none);  // it is shared by all constraints and would keep this one
  frames.Append(secondaryFrames);
  identity = new QORCstPrtIdentityFrame(this, constraint, path, command);
  secondaryFrames.InsertAt(1, identity);
  for (QORDlgFrame* frame : secondaryFrames) frame->SetVisibility(Hidden);
}

void QORPanelEdit2D3DConstraint::PlacePrimaryFrames() {
  int column = 0;
  for (QORDlgFrame* frame : primaryFrames) {
    frame->SetCell({.column = column++});
    frames.Append(frame);
    auto* own = dynamic_cast<QORCstFrame*>(frame);
    if (moreButton || !own || !own->GiveMoreButton()) continue;
    moreButton = own->GiveMoreButton();
    moreFrame = frame;
  }
}

void QORPanelEdit2D3DConstraint::BuildMoreButton() {
  moreFrame = mainFrame;
  moreButton = new QORDlgPushButton(mainFrame, "Expand");
  moreButton->SetTitle(GetResourceValueFromKey("More.Title", "More>"));
  moreButton->SetCell({.row = 1, .column = primaryFrames.Size()});
}

namespace {
struct Attachments {
  int horizontalTab, side, verticalTab;
};
}  // namespace

// Where the secondary frames hang while they are shown; the first stands beside the main frame, the others below.
static constexpr Attachments places[] = {
    {0, QORDialog::NearSide, 2}, {1, QORDialog::FarSide, 0}, {1, QORDialog::NearSide, 2}};

void QORPanelEdit2D3DConstraint::ShowSecondaryFrame(int position, QORDlgFrame* frame) {
  frame->SetVisibility(Shown);
  if (position >= int(std::size(places))) return;
  auto [horizontalTab, side, verticalTab] = places[position];
  SetHorizontalAttachment(horizontalTab, side, {frame});
  SetVerticalAttachment(verticalTab, NearSide, {frame});
}

void QORPanelEdit2D3DConstraint::HideSecondaryFrame(int position, QORDlgFrame* frame) {
  frame->SetVisibility(Hidden);
  if (position >= int(std::size(places))) return;
  RemoveHorizontalAttachment(places[position].horizontalTab, {frame});
  RemoveVerticalAttachment(places[position].verticalTab, {frame});
}

void QORPanelEdit2D3DConstraint::OnMoreButton(QORCommand*, QORNotification*, void*) {
  expanded = !expanded;
  int position = 0;
  for (QORDlgFrame* frame : secondaryFrames)
    expanded ? ShowSecondaryFrame(position++, frame) : HideSecondaryFrame(position++, frame);
  moreButton->SetTitle(expanded ? moreFrame->GetResourceValueFromKey("Less.Title", "Less<")
                                : moreFrame->GetResourceValueFromKey("More.Title", "More>"));
}
