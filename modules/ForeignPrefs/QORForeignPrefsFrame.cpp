#include "ForeignPrefs/QORForeignPrefsFrame.h"

#include "ForeignPrefs/mesh_formats.h"
#include "panels/QORDlgSeparator.h"

using foreign::Repository;

static constexpr const char* axes[] = {"x", "y", "z", "-x", "-y", "-z"};

QORForeignPrefsFrame::QORForeignPrefsFrame(QORDialog* parent, const QORString& name) : QORDlgFrame(parent, name) {}

const char* QORForeignPrefsFrame::GetResourceFilename(int level) {
  return level ? QORDlgFrame::GetResourceFilename(level - 1) : "QORForeignPrefsFrame";
}

// ---- the controls

QORDlgFrame* QORForeignPrefsFrame::AddSection(const char* name, const char* title) {
  int row = 2 * sections++;
  (new QORDlgLabel(this, title ? title : name))->SetCell({row, 0});
  (new QORDlgSeparator(this, QORString((std::string(name) + "Sep").c_str())))
      ->SetCell({row, 1, 1, 1, QORDlgCell::Across});
  auto* section = new QORDlgFrame(this, QORString((std::string(name) + "Frame").c_str()));
  section->SetCell({row + 1, 0, 1, 2, QORDlgCell::Across});
  return section;
}

QORDlgLabel* QORForeignPrefsFrame::AddSpinner(QORDlgFrame* section, int row, const char* label, const char* name,
                                              const char* setting, double low, double high, int steps) {
  auto* caption = new QORDlgLabel(section, label);
  caption->SetCell({row, 0});
  auto* spinner = new QORDlgSpinner(section, name);
  spinner->SetFormat("%4.2f");
  spinner->SetRange(low, high, steps);
  spinner->SetCell({row, 1});
  settingOf[spinner] = setting;
  AddAnalyseNotificationCB(spinner, spinner->GetModifyNotification(), &QORForeignPrefsFrame::OnChange);
  return caption;
}

void QORForeignPrefsFrame::AddSwitch(QORDlgFrame* section, int row, const char* name, const char* setting) {
  auto* check = new QORDlgCheckButton(section, name);
  check->SetCell({row, 0, 1, 2});
  settingOf[check] = setting;
  AddAnalyseNotificationCB(check, check->GetModifyNotification(), &QORForeignPrefsFrame::OnChange);
}

void QORForeignPrefsFrame::AddOutputPath(QORDlgFrame* section, int row, const std::string& converter,
                                         const char* setting, const char* mode) {
  (new QORDlgLabel(section, QORString((converter + "OutputPathLabel").c_str())))->SetCell({row, 0});
  auto* editor = new QORDlgEditor(section, QORString((converter + "OutputPathEditor").c_str()));
  editor->SetVisibleTextWidth(20);
  editor->SetCell({row, 1});
  auto* browse = new QORDlgPushButton(section, QORString((converter + "OutputPathPushB").c_str()));
  browse->SetCell({row, 2});
  settingOf[editor] = setting;
  outputPaths[mode] = {editor, browse, setting, converter == "UG" ? "UGDirectoryBrowser" : "ProEDirectoryBrowser"};
  AddAnalyseNotificationCB(editor, editor->GetModifyNotification(), &QORForeignPrefsFrame::OnChange);
  AddAnalyseNotificationCB(browse, browse->GetActivateNotification(), &QORForeignPrefsFrame::OnChange);
}

void QORForeignPrefsFrame::AddAxis(QORDlgFrame* section, int row, const char* label, const char* name,
                                   const char* setting) {
  (new QORDlgLabel(section, label))->SetCell({row, 0});
  auto* combo = new QORDlgCombo(section, name);
  combo->SetVisibleTextWidth(2);
  for (const char* axis : axes) combo->SetLine(axis);
  combo->SetCell({row, 1});
  settingOf[combo] = setting;
  AddAnalyseNotificationCB(combo, combo->GetSelectNotification(), &QORForeignPrefsFrame::OnChange);
}

void QORForeignPrefsFrame::Build() {
  QORDlgFrame* section = AddSection("StandardFormatsSettings");
  int row = 0;
  for (auto& [suffix, format, unit] : foreign::meshFormats) {
    std::string editor = std::string(unit) + "Edt";
    AddSpinner(section, row++, unit, editor.c_str(), unit, 0.01, 1000, 100000)->SetTitle(format);
  }

  section = AddSection("ProESettings");
  AddSpinner(section, 0, "ProEChordalDeviation", "ProEChordalDeviationEditor", "ProEChordalDeviation", 0, 100, 10000);
  AddSpinner(section, 1, "ProEAngularDeviation", "ProEAngularDeviationEditor", "ProEAngularDeviation", 0, 1, 100);
  AddSwitch(section, 2, "ProEQuiltRead", "ProEQuiltReading");
  AddSwitch(section, 3, "ProEAssociativeMode", "ProEAssociativeMode");
  AddOutputPath(section, 4, "ProE", "ProEOutputPath", "ProEAssociativeMode");

  section = AddSection("UGSettings");
  AddSpinner(section, 0, "UGSurfaceChordalDeviation", "UGSurfaceChordalDeviationEditor", "UGSurfaceChordalDeviation",
             0.01, 100, 10000);
  AddSpinner(section, 1, "UGSurfaceAngularDeviation", "UGSurfaceAngularDeviationEditor", "UGSurfaceAngularDeviationE",
             0, 90, 9000);
  AddSwitch(section, 2, "UGAssociativeMode", "UGAssociativeMode");
  AddOutputPath(section, 3, "UG", "UGOutputPath", "UGAssociativeMode");

  if (foreign::IsOrientationOffered()) {
    section = AddSection("OrientSettings", "Orientation Settings");
    AddAxis(section, 0, "Vertical Axis ", "OrientVerticalCombo", "OrientVertical");
    AddAxis(section, 1, "Front Axis ", "OrientFrontCombo", "OrientFront");
  }
  SetVisibility(Shown);
}

// ---- their values

void QORForeignPrefsFrame::ShowOutputPath(const std::string& mode) {
  const OutputPath& path = outputPaths[mode];
  int sensitivity = foreign::ReadSwitch(mode.c_str()) == 1 ? Insensitive : Sensitive;
  path.editor->SetSensitivity(sensitivity);
  path.browse->SetSensitivity(sensitivity);
}

// Cancel returns to these.
void QORForeignPrefsFrame::SetUserSettingsValue() {
  Repository()->Commit();
  for (auto [widget, setting] : settingOf) {
    if (auto* spinner = dynamic_cast<QORDlgSpinner*>(widget))
      spinner->SetValue(foreign::ReadNumber(setting));
    else if (auto* check = dynamic_cast<QORDlgCheckButton*>(widget))
      check->SetState(foreign::ReadSwitch(setting) == 1 ? QORDlgStateButton::On : QORDlgStateButton::Off);
    else if (auto* editor = dynamic_cast<QORDlgEditor*>(widget))
      editor->SetText(foreign::ReadText(setting).c_str());
    else if (auto* combo = dynamic_cast<QORDlgCombo*>(widget))
      for (int line = 0; line < int(std::size(axes)); ++line)
        if (foreign::ReadText(setting) == axes[line]) combo->SetSelect(line);
  }
  for (auto& [mode, path] : outputPaths) ShowOutputPath(mode);
}

void QORForeignPrefsFrame::ResetUserSettingsValue() {
  Repository()->Commit();
  foreign::WriteDefaults();
  Repository()->SaveRepository();
  Repository()->Commit();
}

void QORForeignPrefsFrame::OnChange(QORCommand* from, QORNotification*, void*) {
  for (auto& [mode, path] : outputPaths) {
    if (from != path.browse) continue;
    auto* chooser = new QORDlgFile(this, path.chooser);
    chooser->SetDirectoryOnly();
    chooser->SetDirectory(path.editor->GetText());
    AddAnalyseNotificationCB(chooser, chooser->GetOKNotification(), &QORForeignPrefsFrame::OnBrowse);
    AddAnalyseNotificationCB(chooser, chooser->GetCancelNotification(), &QORForeignPrefsFrame::OnBrowseEnd);
    chooser->SetVisibility(Shown);
    return;
  }
  const char* setting = settingOf[from];
  if (auto* spinner = dynamic_cast<QORDlgSpinner*>(from)) {
    auto value = float(spinner->GetValue());
    Repository()->WriteSetting(setting, &value, 1);
  } else if (auto* check = dynamic_cast<QORDlgCheckButton*>(from)) {
    int value = check->IsOn();
    Repository()->WriteSetting(setting, &value, 1);
    if (outputPaths.contains(setting)) ShowOutputPath(setting);
  } else {
    auto* combo = dynamic_cast<QORDlgCombo*>(from);
    QORUnicodeString shown = combo ? combo->GetSelectedText() : static_cast<QORDlgEditor*>(from)->GetText();
    QORString value(shown.ToUtf8().c_str());
    Repository()->WriteSetting(setting, &value, 1);
  }
}

void QORForeignPrefsFrame::OnBrowse(QORCommand* from, QORNotification* notification, void*) {
  auto* chooser = static_cast<QORDlgFile*>(from);
  for (auto& [mode, path] : outputPaths) {
    if (!(chooser->GetName() == path.chooser)) continue;
    path.editor->SetText(chooser->GetSelection());
    OnChange(path.editor, notification, nullptr);
  }
  OnBrowseEnd(from, notification, nullptr);
}

void QORForeignPrefsFrame::OnBrowseEnd(QORCommand* from, QORNotification*, void*) {
  static_cast<QORDlgFile*>(from)->SetVisibility(Hidden);
  from->RequestDelayedDestruction();
}
