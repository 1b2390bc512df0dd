#include "PartPrefs/pages/QORSettingsFrame.h"

#include <numbers>

#include "PartPrefs/pages/QORSettingLock.h"
#include "commands/headers/QORCommandHeader.h"
#include "knowledge/QORParmDictionary.h"
#include "panels/QORCkeUnitFrame.h"
#include "panels/QORComboColor.h"
#include "panels/QORDlgCheckButton.h"
#include "panels/QORDlgLabel.h"
#include "panels/QORDlgPushButton.h"

// A field may show itself in another page by the time this one goes.
class QORSettingsFrame::Binding : public QORSettingsRepo::WriteBack {
 public:
  Binding(QORSettingsRepo::Rep& field, std::function<void()> take, std::function<void()> show)
      : field(field), take(std::move(take)), show(std::move(show)) {
    field.setDaemon(this);
    RefreshFrame();
  }

  ~Binding() override {
    if (field.GetDaemon() == this) field.ResetDaemon();
  }

  void writeBack() override { take(); }

  void RefreshFrame() override { show(); }

 private:
  QORSettingsRepo::Rep& field;
  std::function<void()> take, show;
};

QORSettingsFrame::QORSettingsFrame(QORDialog* parent, const QORString& name) : QORDlgFrame(parent, name, 0x80001) {}

QORSettingsFrame::~QORSettingsFrame() = default;

void QORSettingsFrame::Apply() {
  GetSettings()->Commit();
  GetSettings()->Save();
  OnModify();
}

void QORSettingsFrame::OnChange(QORCommand*, QORNotification*, void*) { OnModify(); }

// --- Rows ---

void QORSettingsFrame::BeginGroup(const QORString& name, int atRow, int atColumn) {
  group = new QORDlgFrame(this, name, 1);
  group->SetCell({atRow, atColumn, 1, 1, QORDlgCell::Whole});
  row = 0;
}

void QORSettingsFrame::AddLock(const char* name, const QORUnicodeString& setting, QORDialog* guarded, int columns) {
  auto* lock = new QORSettingLock(group, name, GetSettings()->GetRepository(), setting.ConvertToChar(), guarded);
  lock->SetCell({row, 0, 1, columns, QORDlgCell::Left});
}

void QORSettingsFrame::AddLabel(const QORUnicodeString& setting) {
  (new QORDlgLabel(group, setting.ConvertToChar()))->SetCell({row, 1, 1, 1, QORDlgCell::Left | QORDlgCell::Top});
}

void QORSettingsFrame::Bind(const QORUnicodeString& setting, QORDialog* widget, std::function<void()> take,
                            std::function<void()> show) {
  bindings.push_back(std::make_unique<Binding>(*GetSettings()->Look(setting), std::move(take), std::move(show)));
  AddAnalyseNotificationCB(widget, QORDlgModifyNotification::ClassName(), &QORSettingsFrame::OnChange);
  ++row;
}

void QORSettingsFrame::AddCheck(const QORUnicodeString& setting) {
  auto& field = Find<QORSettingsRepo::Boolean>(setting);
  auto* check = new QORDlgCheckButton(group, setting.ConvertToChar());
  check->SetCell({row, 2, 1, 2, QORDlgCell::Left});
  AddLock("chkLock", setting, check, 2);
  Bind(
      setting, check, [=, &field] { field.values[0] = check->IsOn(); },
      [=, &field] { check->SetState(field.values[0] ? QORDlgCheckButton::On : QORDlgCheckButton::Off); });
}

// Editors work in metres and radians.
static double StoredUnits(const QORUnicodeString& magnitude) {
  if (magnitude == "Length") return 1000;
  if (magnitude == "Angle") return 180 / std::numbers::pi;
  return 1;
}

void QORSettingsFrame::AddEditor(const QORUnicodeString& setting, const QORUnicodeString& magnitude, double most) {
  auto& field = Find<QORSettingsRepo::Real>(setting);
  double factor = StoredUnits(magnitude);
  AddLabel(setting);
  auto* editor = new QORCkeUnitFrame(group, (setting + "editor").ConvertToChar(),
                                     QORParmDictionary::FindMagnitude(magnitude), field / factor);
  editor->GetEditor()->SetRange(0, most / factor);
  editor->SetCell({row, 2, 1, 1, QORDlgCell::Right | QORDlgCell::Top});
  AddLock("editorLock", setting, editor, 1);
  Bind(
      setting, editor, [=, &field] { field.values[0] = editor->GetValue() * factor; },
      [=, &field] { editor->SetValue(field.values[0] / factor); });
}

void QORSettingsFrame::AddChoice(const QORUnicodeString& setting, int count) {
  auto& field = Find<QORSettingsRepo::Int>(setting);
  AddLabel(setting);
  auto* combo = new QORDlgCombo(group, (setting + "_combo").ConvertToChar(), 0x40000);
  combo->SetCell({row, 2, 1, 1, QORDlgCell::Right | QORDlgCell::Top});
  for (int i = 0; i < count; ++i) combo->SetLine(combo->GetResourceValueFromKey(("item_" + std::to_string(i)).c_str()));
  AddLock("achoiceLock", setting, combo, 1);
  Bind(
      setting, combo, [=, &field] { field.values[0] = combo->GetSelect(); },
      [=, &field] { combo->SetSelect(field.values[0]); });
}

void QORSettingsFrame::AddColor(const QORUnicodeString& setting) {
  auto& field = Find<QORSettingsRepo::Color>(setting);
  AddLabel(setting);
  auto* combo = new QORComboColor(group, (setting + "_combo").ConvertToChar(), 0, 255, 255, 255);
  combo->SetCell({row, 2, 1, 1, QORDlgCell::Right | QORDlgCell::Top});
  AddLock("acolorLock", setting, combo, 1);
  Bind(
      setting, combo, [=, &field] { combo->GetSelectedColor(field.values[0], field.values[1], field.values[2]); },
      [=, &field] { combo->SetSelectedColor(field.values[0], field.values[1], field.values[2]); });
}

void QORSettingsFrame::AddButton(const QORString& name, const char* header) {
  auto* button = new QORDlgPushButton(group, name);
  button->SetCell({row, 2, 1, 1, QORDlgCell::Left | QORDlgCell::Top});
  QORCommandHeader* starts = QORCommandHeader::GetHeaderFromList(header);
  if (starts)
    AddAnalyseNotificationCB(button, button->GetActivateNotification(), &QORSettingsFrame::OnButton, starts);
  else
    button->SetSensitivity(Insensitive);
  ++row;
}

void QORSettingsFrame::OnButton(QORCommand*, QORNotification*, void* header) {
  static_cast<QORCommandHeader*>(header)->StartCommand();
}
