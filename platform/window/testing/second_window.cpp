// After each line of a scenario, each open panel is compared with the same one as it would open now, in a second
// window. Where they differ, a person sees something that is no longer so, or types where nobody reads it.
#include <QComboBox>
#include <QGridLayout>
#include <QLabel>
#include <QTabBar>
#include <QTabWidget>
#include <QTreeWidget>
#include <algorithm>

#include "commands/scenarios/driver.h"
#include "panels/QORDlgDialog.h"
#include "panels/QORDlgFile.h"
#include "window/testing/hands.h"

namespace qor {
// While it lives, the desk knows the widgets of the second window only.
struct SecondWindow {
  explicit SecondWindow(QORDlgDialog& panel) {
    window = desk.Show(panel, nullptr).widget;
    desk.PaintMirrors();
    OrderTabs(*window);
  }

  ~SecondWindow() {
    delete window;
    desk.mirrors = std::move(first);
  }

  Desk& desk = *Desk::Get();
  std::map<const QORDialog*, Mirror*> first = std::exchange(desk.mirrors, {});
  QWidget* window = nullptr;
};
}  // namespace qor

namespace {
using Look = std::map<QString, QString>;

// Rows of lists, texts of tabs, and what a box tells.
QString LinesOf(const QWidget& widget) {
  QStringList lines;
  if (auto* list = qobject_cast<const QTreeWidget*>(&widget))
    for (int row = 0; row < list->topLevelItemCount(); ++row)
      for (int column = 0; column < list->columnCount(); ++column)
        lines << list->topLevelItem(row)->text(column) + (list->topLevelItem(row)->isSelected() ? "*" : "");
  if (auto* tabs = qobject_cast<const QTabWidget*>(&widget))
    for (int tab = 0; tab < tabs->count(); ++tab) lines << tabs->tabText(tab);
  if (widget.isWindow())
    for (auto* label : widget.findChildren<QLabel*>(Qt::FindDirectChildrenOnly)) lines << label->text();
  return lines.join('|');
}

QString CellOf(const QWidget& widget) {
  QLayout* layout = widget.parentWidget() && !widget.isWindow() ? widget.parentWidget()->layout() : nullptr;
  int place = layout ? layout->indexOf(&widget) : -1, row = 0, column = place, rows, columns;
  if (auto* grid = qobject_cast<QGridLayout*>(layout); grid && place >= 0)
    grid->getItemPosition(place, &row, &column, &rows, &columns);
  return QString("row %1, column %2").arg(row).arg(column);
}

Look LookAt(const qor::Mirror& mirror) {
  const QWidget& widget = *mirror.widget;
  const QWidget& typed = widget.focusProxy() ? *widget.focusProxy() : widget;
  Look look{{"place", CellOf(widget)}, {"lines", LinesOf(widget)}};
  for (const char* name : {"windowTitle", "title", "text", "plainText", "currentText", "currentIndex", "checked",
                           "value", "readOnly", "toolTip", "enabled"})
    look[name] = typed.property(name).toString();
  look["visible"] = QVariant(widget.isWindow() || widget.isVisibleTo(widget.window())).toString();
  return look;
}

// Without the arrows beside tabs, which depend on the room.
bool IsReached(const QWidget& widget, const QWidget& window) {
  return widget.focusPolicy() & Qt::TabFocus && !widget.focusProxy() && widget.isEnabled() &&
         widget.window() == &window && widget.isVisibleTo(&window) && !qobject_cast<QTabBar*>(widget.parentWidget());
}

// The names of all that the Tab key comes to, once round.
QString OrderOf(const QWidget& window) {
  QStringList names;
  auto all = window.findChildren<QWidget*>();
  auto first = std::ranges::find_if(all, [&](const QWidget* widget) { return IsReached(*widget, window); });
  for (const QWidget* widget = first == all.end() ? nullptr : *first; widget;) {
    const QWidget* named = widget;
    while (named->objectName().isEmpty()) named = named->parentWidget();
    if (IsReached(*widget, window)) names << named->objectName();
    widget = widget->nextInFocusChain();
    if (widget == *first) break;
  }
  return names.join(' ');
}

std::string Tell(const QORDialog& widget, const QString& what, const QString& seen, const QString& expected) {
  std::string name = widget.GetName().Characters();
  if (!widget.IsWindow()) name = widget.GetParent()->GetName().Characters() + "/" + name;
  return name + " shows \"" + seen.toStdString() + "\" as its " + what.toStdString() + ", and would open with \"" +
         expected.toStdString() + "\"";
}

std::string CompareWidget(const QORDialog& shown, const qor::Mirror& first, const qor::Mirror& again) {
  const Look seen = LookAt(first);
  Look expected = LookAt(again);
  expected["enabled"] = QVariant(shown.IsSensitive()).toString();  // else what people type there would be dropped
  auto [one, other] = std::ranges::mismatch(seen, expected);
  return one == seen.end() ? "" : Tell(shown, one->first, one->second, other->second);
}

std::string CompareAll(const QORDialog& shown, const qor::SecondWindow& second) {
  auto first = second.first.find(&shown);
  const bool isShown = first != second.first.end();
  const qor::Mirror* again = second.desk.Find(&shown);
  if (isShown != !!again) return Tell(shown, "widget", isShown ? "one" : "", again ? "one" : "");
  std::string why = again && !second.desk.IsTyping(first->second) ? CompareWidget(shown, *first->second, *again) : "";
  for (const QORDialog* below : shown.GetWidgets())
    if (why.empty() && !below->IsWindow()) why = CompareAll(*below, second);
  return why;
}

std::string FindOutdated() {
  TheDesk();
  for (QORDlgDialog* panel : QORDlgDialog::GetShownDialogs()) {
    if (dynamic_cast<QORDlgFile*>(panel)) continue;
    qor::SecondWindow second(*panel);
    if (std::string why = CompareAll(*panel, second); !why.empty()) return why;
    const QString seen = OrderOf(*second.first.at(panel)->widget), expected = OrderOf(*second.window);
    if (seen != expected) return Tell(*panel, "order", seen, expected);
  }
  return "";
}

QOR_AT_LOAD { qor::Driver::EnterCheck(FindOutdated); };
}  // namespace
