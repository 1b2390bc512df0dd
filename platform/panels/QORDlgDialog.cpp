#include "panels/QORDlgDialog.h"

#include "commands/frame/boxes.h"
#include "commands/history/turn.h"
#include "panels/QORDlgFile.h"
#include "panels/QORDlgSpinner.h"
#include "panels/QORDlgTabContainer.h"
#include "panels/QORFrmDialog.h"
#include "panels/QORFrmNotify.h"
#include "system/catalogs.h"
#include "system/errors.h"
#include "system/files.h"

QOR_REGISTER(QORFrmDialog, Implementation, "ApplicationFrame")
QOR_REGISTER(QORFrmNotify, Implementation, "ApplicationFrame")

QORDlgWindowButton::QORDlgWindowButton(QORDlgDialog* window, const char* name, QORNotification* example, Maker make,
                                       bool offered)
    : QORDlgPushButton(window, name), window(window), example(example), make(make) {
  SetVisibility(offered ? Shown : Hidden);
}

namespace {
struct Fault {
  QORDialog* widget = nullptr;
  QORUnicodeString text;
};
}  // namespace

// Of all that people can see, also on the pages behind the one in front and in windows that were opened from it.
template <class Widget, class Ask>  // QORUnicodeString Ask(const Widget&)
static Fault FindFault(const QORDialog& around, Ask&& ask) {
  for (QORDialog* below : around.GetWidgets()) {
    if (below->GetVisibility() != QORDialog::Shown) continue;
    auto* asked = dynamic_cast<const Widget*>(below);
    QORUnicodeString text = asked && asked->IsSensitive() ? ask(*asked) : "";
    Fault fault = text.IsEmpty() ? FindFault<Widget>(*below, ask) : Fault{below, text};
    if (fault.widget) return fault;
  }
  return {};
}

static Fault FindWrongNumber(const QORDialog& around) {
  return FindFault<QORDlgSpinner>(around, [](const QORDlgSpinner& number) { return number.GetFault(); });
}

QORUnicodeString QORDlgDialog::GetFault() const { return FindWrongNumber(*this).text; }

static void TurnTo(QORDialog* widget) {
  for (; widget; widget = widget->GetParent())
    if (auto* page = dynamic_cast<QORDlgTabPage*>(widget); page && !page->IsShown())
      if (auto* pages = dynamic_cast<QORDlgTabContainer*>(page->GetParent())) pages->SetSelectedPage(page, 1);
}

static bool TellMissingName(const QORDlgDialog& window) {
  const Fault fault = FindFault<QORDlgEditor>(window, [](const QORDlgEditor& editor) {
    return editor.IsMissing() ? QORMsgCatalog::BuildMessage("QORDlgSpinner", "Nameless") : QORUnicodeString();
  });
  if (!fault.widget) return false;
  TurnTo(fault.widget);
  qor::TellUser(fault.text);
  return true;
}

bool qor::TellFault(const QORDialog& around) {
  Fault fault = FindWrongNumber(around);
  if (!fault.widget) return false;
  TurnTo(fault.widget);
  auto* error = new QORInputError("Fault", "QORDlgSpinner");
  error->SetNLSParameters(1, &fault.text);
  Guarded([error] { Raise(error); });
  return true;
}

int QORDlgWindowButton::TakePress() {
  bool takes = this == window->GetOKButton() || this == window->GetApplyButton();
  if (takes && (TellMissingName(*window) || qor::TellFault(*window))) return 1;  // it stays open
  QORDlgWindowButton* pressed = this == window->GetCloseButton() ? window->GetClosingButton() : this;
  window->SendNotification(window, pressed->make());
  return 1;
}

template <class N>
static QORDlgWindowButton* Button(QORDlgDialog* window, const char* name, bool offered) {
  return new QORDlgWindowButton(
      window, name, N::Example(), []() -> QORNotification* { return new N; }, offered);
}

QORDlgDialog::QORDlgDialog(QORDialog* parent, const QORString& name, unsigned long style)
    : QORDialog(parent, name, style),
      ok(Button<QORDlgOKNotification>(this, "OK", style & WithOK)),
      apply(Button<QORDlgApplyNotification>(this, "Apply", false)),
      cancel(Button<QORDlgCancelNotification>(this, "Cancel", style & WithCancel)),
      close(Button<QORDlgCloseNotification>(this, "Close", true)) {
  SetVisibility(Hidden);
}

std::vector<QORDlgDialog*> QORDlgDialog::GetShownDialogs() {
  std::vector<QORDlgDialog*> shown;
  for (QORDialog* widget : GetAll())
    if (auto* dialog = dynamic_cast<QORDlgDialog*>(widget); dialog && dialog->IsShown()) shown.push_back(dialog);
  return shown;
}

int QORDlgDialog::UserEnter() {
  return defaultButton && ok->GetVisibility() == Shown && ok->IsSensitive() ? ok->UserPress() : 0;
}

void QORDlgDialog::Awaited(const qor::Kind& kind) {
  if (kind == qor::Kind()) return;
  for (QORDialog* widget : GetWidgets())
    if (auto* button = dynamic_cast<QORDlgWindowButton*>(widget); button && kind.Fits(button->GetExample()))
      button->SetVisibility(Shown);
}

// ---- boxes

QORDlgNotify::QORDlgNotify(QORDialog* parent, const QORString& name, unsigned long style)
    : QORDlgDialog(parent, name, style),
      yes(Button<QORDlgYesNotification>(this, "Yes", style & YesNo)),
      no(Button<QORDlgNoNotification>(this, "No", style & YesNo)) {
  GetOKButton()->SetVisibility(style & YesNo ? Hidden : Shown);
  GetCancelButton()->SetVisibility(style & OKCancel ? Shown : Hidden);
}

QORDlgWindowButton* QORDlgNotify::GetClosingButton() const {
  for (QORDlgWindowButton* button : {GetCancelButton(), no, GetOKButton()})
    if (button->GetVisibility() == Shown) return button;
  return QORDlgDialog::GetClosingButton();
}

int QORDlgNotify::DisplayBlocked(const QORUnicodeString& given, const QORUnicodeString& title, qor::BoxChoice* choice) {
  SetText(given);
  SetTitle(title);
  return qor::AskUser(this, given, title, choice);
}

// ---- files

QORDlgFile::QORDlgFile(QORDialog* parent, const QORString& name, unsigned long style)
    : QORDlgDialog(parent, name, style | WithOK | WithCancel) {}

void QORDlgFile::AddFilter(const QORUnicodeString& text, const QORUnicodeString& given) {
  filters.push_back({text, given});
  Touch();
}

QORUnicodeString QORDlgFile::GetSelection() const {
  if (directoryOnly || fileName.IsEmpty()) return directoryOnly ? directory : "";
  QORString path;
  QORMakePath(directory, fileName, path);
  return path.Characters();
}

int QORDlgFile::TakeText(const QORUnicodeString& entry) {
  if (directoryOnly) {
    SetDirectory(entry);
    return 1;
  }
  QORString folder, name;
  QORSplitPath(entry, folder, name);
  if (!folder.IsNull()) SetDirectory(folder.Characters());
  SetFileName(name.Characters());
  return 1;
}
