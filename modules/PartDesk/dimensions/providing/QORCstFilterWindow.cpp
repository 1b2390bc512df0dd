// Asks which constraints are drawn as dimensions: all, none, or those of chosen kinds and states. Nothing changes
// before OK.
#include <vector>

#include "PartDesk/dimensions/placing/filter_groups.h"
#include "PartDesk/dimensions/providing/Dim3dFilter.h"
#include "PartPrefs/pages/constraint_page.h"
#include "commands/workshops/factory.h"
#include "panels/QORDlgCheckButton.h"
#include "panels/QORDlgRadioButton.h"
#include "panels/QOREditorPage.h"
#include "panels/QORFrmDialog.h"
#include "panels/main_window.h"

class QORCstFilterWindow : public QORFrmDialog {
 public:
  QORCstFilterWindow();

  const char* GetResourceFilename(int level) override {
    return level ? QORFrmDialog::GetResourceFilename(level - 1) : "QORCstFilterWindow";
  }

 private:
  struct Choice {
    const char* name;
    int value;
  };

  struct Offered {
    QORDlgStateButton* button;
    int value;
  };

  using Buttons = std::vector<Offered>;

  static int ReadChosen(const Buttons& buttons, int otherwise);
  QORDlgFrame* AddFrame(const char* name);
  Buttons AddChoices(QORDlgFrame* frame, std::initializer_list<Choice> choices, int chosen);
  void AddGroups();
  void FollowMode();

  void OnChoice(QORCommand*, QORNotification*, void*);
  void OnOK(QORCommand*, QORNotification*, void*);
  void OnCancel(QORCommand*, QORNotification*, void*);

  Dim3dFilter& filter = *qor::GetDimFilter();
  int mode = filter.GetFilterMode(), status = filter.GetStatusFilter();
  Buttons modes, states, flags, groups;
  std::vector<QORDlgFrame*> frames;
};
QOR_COMMAND(QORCstFilterWindow)

static QORDialog* WindowAround() { return CST_OPTION_PAGE ? CST_OPTION_PAGE : qor::MainWindow(); }

QORCstFilterWindow::QORCstFilterWindow() : QORFrmDialog(WindowAround(), "QORCstFilterWindow", WithOK | WithCancel) {
  modes = AddChoices(
      AddFrame("FrameGlobal"),
      {{"Visible_all", Dim3dFilter::All}, {"Visiblefiltre", Dim3dFilter::Filtered}, {"Visible_not", Dim3dFilter::None}},
      mode);
  states = AddChoices(AddFrame("FrameVerify"),
                      {{"Undefined", Dim3dFilter::Any},
                       {"Not_Verify", Dim3dFilter::OnlyUnsatisfied},
                       {"Verify", Dim3dFilter::OnlySatisfied}},
                      status);
  QORDlgFrame* others = AddFrame("OtherOptions");
  for (auto [name, flag] : std::initializer_list<Choice>{{"OnFocus", Dim3dFilter::OnlyOfRoot},
                                                         {"DrivenValue", Dim3dFilter::HidesMeasured},
                                                         {"DrivingValue", Dim3dFilter::HidesDriving}}) {
    auto* button = new QORDlgCheckButton(others, name);
    button->SetState(filter.GetFilterFlags() & flag ? QORDlgCheckButton::On : QORDlgCheckButton::Off);
    if (flag != Dim3dFilter::OnlyOfRoot) button->SetVisibility(Hidden);
    flags.push_back({button, flag});
  }
  AddGroups();
  FollowMode();
  AddAnalyseNotificationCB(this, GetOKNotification(), &QORCstFilterWindow::OnOK);
  AddAnalyseNotificationCB(this, GetCancelNotification(), &QORCstFilterWindow::OnCancel);
  AddAnalyseNotificationCB(this, GetWindowCloseNotification(), &QORCstFilterWindow::OnCancel);
  SetVisibility(Shown);
}

// --- What it shows ---

QORDlgFrame* QORCstFilterWindow::AddFrame(const char* name) {
  auto* frame = new QORDlgFrame(this, name);
  frame->SetCell({int(frames.size()), 0, 1, 1, QORDlgCell::Whole});
  frames.push_back(frame);
  return frame;
}

QORCstFilterWindow::Buttons QORCstFilterWindow::AddChoices(QORDlgFrame* frame, std::initializer_list<Choice> choices,
                                                           int chosen) {
  Buttons buttons;
  for (auto [name, value] : choices) {
    auto* button = new QORDlgRadioButton(frame, name);
    button->SetCell({0, int(buttons.size())});
    if (value == chosen) button->SetState(QORDlgRadioButton::On);
    AddAnalyseNotificationCB(button, button->GetModifyNotification(), &QORCstFilterWindow::OnChoice);
    buttons.push_back({button, value});
  }
  return buttons;
}

void QORCstFilterWindow::AddGroups() {
  constexpr int columnHeight = 9;
  QORDlgFrame* frame = AddFrame("ConstraintTypeFrame");
  int group = 0;
  for (const QORString& name : qor::GetFilterGroups()) {
    auto* button = new QORDlgCheckButton(frame, name);
    button->SetIconName(QORUnicodeString(name));
    button->SetCell({group % columnHeight, group / columnHeight});
    button->SetState(qor::IsFilterGroupShown(group) ? QORDlgCheckButton::On : QORDlgCheckButton::Off);
    groups.push_back({button, group++});
  }
}

// --- What people do ---

int QORCstFilterWindow::ReadChosen(const Buttons& buttons, int otherwise) {
  for (auto [button, value] : buttons)
    if (button->IsOn()) return value;
  return otherwise;
}

// All but the first frame speak of what passes the filter.
void QORCstFilterWindow::FollowMode() {
  for (std::size_t i = 1; i < frames.size(); ++i)
    frames[i]->SetSensitivity(mode == Dim3dFilter::Filtered ? Sensitive : Insensitive);
}

void QORCstFilterWindow::OnChoice(QORCommand*, QORNotification*, void*) {
  mode = ReadChosen(modes, mode);
  status = ReadChosen(states, status);
  FollowMode();
}

void QORCstFilterWindow::OnOK(QORCommand*, QORNotification*, void*) {
  for (auto [button, group] : groups) qor::ShowFilterGroup(group, button->IsOn());
  qor::SaveFilterGroups();
  int chosen = 0;
  for (auto [button, flag] : flags)
    if (button->IsOn()) chosen |= flag;
  filter.SetFilterFlags(chosen);
  filter.SetFilterMode(mode);
  filter.SetStatusFilter(status);
  filter.Refresh();
  RequestDelayedDestruction();
}

void QORCstFilterWindow::OnCancel(QORCommand*, QORNotification*, void*) { RequestDelayedDestruction(); }
