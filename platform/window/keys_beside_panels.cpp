#include "window/keys_beside_panels.h"

#include <QKeyEvent>
#include <QPushButton>
#include <algorithm>
#include <functional>
#include <map>

#include "commands/selection/mouse.h"
#include "panels/QORDlgDialog.h"
#include "panels/QORDlgNotify.h"
#include "window/Desk.h"
#include "window/kinds/kinds.h"

namespace qor {
// ---- what in a panel takes a key

// Where people typed last, else the first one.
static QWidget* FindField(QWidget& panel) {
  return IsField(panel.focusWidget()) ? panel.focusWidget() : FindFirstField(panel);
}

// It may mean something in a field. Elsewhere it is OK, and never the button that has the keyboard.
static QWidget* FindTakerOfEnter(QWidget& panel) {
  if (IsField(panel.focusWidget())) return panel.focusWidget();
  auto isDefault = [](const QPushButton* button) { return button->isDefault() && button->isVisible(); };
  return std::ranges::any_of(panel.findChildren<QPushButton*>(), isDefault) ? &panel : nullptr;
}

static QWidget* FindTakerOfEscape(QWidget& panel) { return &panel; }

namespace {
struct Way {
  QWidget* (*findIn)(QWidget& panel) = nullptr;  // null: no panel takes the key
  bool meansModel = false;                       // once people have picked something in it
};
}  // namespace

static Way FindWay(const QKeyEvent& key) {
  static const std::map<int, Way> known{{Qt::Key_Return, {FindTakerOfEnter}},
                                        {Qt::Key_Enter, {FindTakerOfEnter}},
                                        {Qt::Key_Escape, {FindTakerOfEscape, true}},
                                        {Qt::Key_Delete, {FindField, true}},
                                        {Qt::Key_Backspace, {FindField, true}}};
  if (key.modifiers() & (Qt::ControlModifier | Qt::AltModifier | Qt::MetaModifier)) return {};
  if (auto way = known.find(key.key()); way != known.end()) return way->second;
  return {!key.text().isEmpty() && key.text()[0].isPrint() ? FindField : nullptr};
}

// ---- which panel

static const QORDlgDialog& ShownBy(const Mirror* panel) { return static_cast<const QORDlgDialog&>(*panel->shown); }

// For an answer, or for what people type. Toolbars and recorders only stand there, and panels of another document wait
// until that is in front again.
static bool IsWaiting(const Mirror* panel) {
  const QORDlgDialog& shown = ShownBy(panel);
  if (!shown.IsOwnDocumentShown() || !panel->widget->isVisible() || !panel->widget->isEnabled()) return false;
  const bool asks = shown.GetOKButton()->GetVisibility() == QORDialog::Shown ||
                    shown.GetCancelButton()->GetVisibility() == QORDialog::Shown;
  return asks || FindFirstField(*panel->widget);
}

// People have picked something since they had the keyboard there.
static bool IsLeft(const Mirror* panel) { return ShownBy(panel).IsLeftOpen() && panel->picksBefore < CountPicks(); }

// What people pick or type may be for it. A message, or a list of what failed, only lies there until it is closed.
static bool IsWorkedIn(const Mirror* panel) {
  const QORDlgDialog& shown = ShownBy(panel);
  const bool isConfirmed = shown.GetOKButton()->GetVisibility() == QORDialog::Shown;
  return !IsLeft(panel) &&
         ((isConfirmed && !dynamic_cast<const QORDlgNotify*>(&shown)) || FindFirstField(*panel->widget));
}

static std::vector<Mirror*> ListPossible(const Way& way) {
  std::vector<Mirror*> panels = Desk::Get()->ListPanels();
  std::erase_if(panels, std::not_fn(IsWaiting));
  if (way.meansModel || std::ranges::any_of(panels, IsWorkedIn)) std::erase_if(panels, IsLeft);
  return panels;
}

QWidget* FindTaker(const QKeyEvent& key) {
  const Way way = FindWay(key);
  if (!way.findIn) return nullptr;
  std::vector<Mirror*> panels = ListPossible(way);
  std::ranges::sort(panels, std::greater(), &Mirror::typedIn);
  for (const Mirror* panel : panels)
    if (QWidget* taker = way.findIn(*panel->widget)) return taker;
  return nullptr;
}
}  // namespace qor
