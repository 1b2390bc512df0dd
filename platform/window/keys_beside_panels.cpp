#include "window/keys_beside_panels.h"

#include <QKeyEvent>
#include <QPushButton>
#include <algorithm>
#include <map>

#include "panels/QORDlgDialog.h"
#include "window/Desk.h"
#include "window/kinds/kinds.h"

namespace qor {
// For an answer, or for what people type. Toolbars and recorders only stand there, and panels of another document wait
// until that is in front again.
static bool IsWaiting(const QORDlgDialog& panel, const QWidget& widget) {
  if (!panel.IsOwnDocumentShown() || !widget.isVisible() || !widget.isEnabled()) return false;
  const bool asks = panel.GetOKButton()->GetVisibility() == QORDialog::Shown ||
                    panel.GetCancelButton()->GetVisibility() == QORDialog::Shown;
  return asks || FindFirstField(widget);
}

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

using FindTakerIn = QWidget* (*)(QWidget& panel);
static const std::map<int, FindTakerIn> takers{{Qt::Key_Return, FindTakerOfEnter},
                                               {Qt::Key_Enter, FindTakerOfEnter},
                                               {Qt::Key_Escape, FindTakerOfEscape},
                                               {Qt::Key_Delete, FindField},
                                               {Qt::Key_Backspace, FindField}};

static FindTakerIn FindWay(const QKeyEvent& key) {
  if (key.modifiers() & (Qt::ControlModifier | Qt::AltModifier | Qt::MetaModifier)) return nullptr;
  if (auto known = takers.find(key.key()); known != takers.end()) return known->second;
  return !key.text().isEmpty() && key.text()[0].isPrint() ? FindField : nullptr;
}

QWidget* FindTaker(const QKeyEvent& key) {
  const FindTakerIn findIn = FindWay(key);
  if (!findIn) return nullptr;
  QWidget* taker = nullptr;
  int latest = 0;
  for (const Mirror* panel : Desk::Get()->ListPanels()) {
    if (panel->typedIn < latest) continue;
    if (!IsWaiting(static_cast<const QORDlgDialog&>(*panel->shown), *panel->widget)) continue;
    QWidget* found = findIn(*panel->widget);
    if (!found) continue;  // as in a list that people only look at beside the panel that asks them
    taker = found;
    latest = panel->typedIn;
  }
  return taker;
}
}  // namespace qor
