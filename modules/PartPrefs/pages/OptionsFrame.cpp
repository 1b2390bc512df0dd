#include "PartPrefs/pages/OptionsFrame.h"

#include "panels/QORDlgLabel.h"
#include "panels/QORDlgSeparator.h"

constexpr unsigned long headerStyle = 0x80000, separatorStyle = 0x40000, optionsStyle = 0xc0000;

OptionsFrame::OptionsFrame(QORDialog* parent, const QORString& name, QORSettingRepository* repository,
                           const std::vector<Section>& sections)
    : QORDlgFrame(parent, name, optionsStyle) {
  SetColumnResizable(0);
  int row = 0;
  for (const Section& section : sections) {
    AddSection(section, row, repository);
    row += 2;
  }
  ShowValues();
}

void OptionsFrame::AddSection(const Section& section, int row, QORSettingRepository* repository) {
  auto* header = new QORDlgFrame(this, section.header, headerStyle);
  header->SetCell({row, 0, 1, 1, QORDlgCell::Across});
  header->SetColumnResizable(1);
  (new QORDlgLabel(header, section.label))->SetCell({0, 0});
  (new QORDlgSeparator(header, section.separator, separatorStyle))->SetCell({0, 1, 1, 1, QORDlgCell::Across});

  auto* content = new QORDlgFrame(this, section.content, headerStyle);
  content->SetCell({row + 1, 0});
  int line = 0;
  for (const Option& option : section.options) {
    auto* check = new QORDlgCheckButton(content, option.check);
    check->SetCell({line, 1});
    (new QORSettingLock(content, option.lock, repository, option.setting, check))->SetCell({line, 0});
    AddAnalyseNotificationCB(check, check->GetModifyNotification(), &OptionsFrame::OnCheck);
    boxes.push_back({option, check});
    ++line;
  }
}

void OptionsFrame::ShowValues() {
  for (auto& [option, check] : boxes) check->SetState(option.read() ? QORDlgCheckButton::On : QORDlgCheckButton::Off);
}

void OptionsFrame::OnCheck(QORCommand* from, QORNotification*, void*) {
  for (int i = 0; i < GetBoxCount(); ++i)
    if (boxes[i].check == from) Write(i);
}
