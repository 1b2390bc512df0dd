// Lists and combos. Lines are changed in place: a click must not take away what the second click of two would hit.
#include <QApplication>
#include <QComboBox>
#include <QHeaderView>
#include <QKeyEvent>
#include <QScrollBar>
#include <QStyledItemDelegate>
#include <QTreeWidget>
#include <QWheelEvent>
#include <algorithm>

#include "panels/QORDlgCombo.h"
#include "panels/QORDlgMultiList.h"
#include "window/Desk.h"
#include "window/icons.h"
#include "window/kinds/kinds.h"

namespace qor {
static bool BeginsNumber(const QString& text) {
  static const QString beginnings = "0123456789+-.";
  return !text.isEmpty() && beginnings.contains(text[0]);
}

static void TypeOnIn(QWidget& field, QKeyEvent& key) {
  GoOnIn(field);
  QApplication::sendEvent(&field, &key);
}

namespace {
struct Combo : QComboBox {
  Combo(QWidget* parent, Mirror& mirror) : QComboBox(parent), mirror(mirror) { setFocusPolicy(Qt::StrongFocus); }

  void showPopup() override {
    mirror.Press();  // who listens may change the lines
    if (mirror.IsOutdated()) mirror.Repaint();
    QComboBox::showPopup();
  }

  // Letters lead to the line that begins with them, and digits do where all lines are numbers. Else whoever types a
  // number after a choice means the value beside it.
  void keyPressEvent(QKeyEvent* event) override {
    const bool isElsewhere = BeginsNumber(event->text()) && !HasNumbers();
    QWidget* field = isElsewhere ? FindFirstField(*window(), nullptr, IsNumberField) : nullptr;
    field ? TypeOnIn(*field, *event) : QComboBox::keyPressEvent(event);
  }

  bool HasNumbers() const {
    int line = 0;
    while (line < count() && BeginsNumber(itemText(line))) ++line;
    return line == count();
  }

  void mousePressEvent(QMouseEvent* event) override {
    isChosen = true;
    QComboBox::mousePressEvent(event);
  }

  void focusInEvent(QFocusEvent* event) override {
    isChosen |= event->reason() == Qt::TabFocusReason || event->reason() == Qt::BacktabFocusReason;
    QComboBox::focusInEvent(event);
  }

  // The wheel scrolls what lies around it, unless people have gone to this very combo before.
  void wheelEvent(QWheelEvent* event) override {
    hasFocus() && isChosen ? QComboBox::wheelEvent(event) : event->ignore();
  }

  Mirror& mirror;
  bool isChosen = false;  // by a click or key: a panel that opens gives the keyboard to one of its widgets
};

// Wants no more room than the panel has asked for, and enough to read what stands in the columns.
struct List : QTreeWidget {
  using QTreeWidget::QTreeWidget;

  // Letters lead to the line that begins with them. Whoever types a number means the value of the selected line, if
  // there is a field for it behind the list.
  void keyPressEvent(QKeyEvent* event) override {
    QWidget* field = BeginsNumber(event->text()) ? FindFirstField(*window(), this) : nullptr;
    field ? TypeOnIn(*field, *event) : QTreeWidget::keyPressEvent(event);
  }

  QSize sizeHint() const override {
    constexpr int widest = 1000;
    QSize usual = QTreeWidget::sizeHint();
    int border = 2 * frameWidth() + verticalScrollBar()->sizeHint().width();
    int needed = std::min(std::max(room, sizeHintForColumn(0)) + border, widest);
    return {std::max(minimumWidth() ? minimumWidth() : usual.width(), needed),
            minimumHeight() ? minimumHeight() : usual.height()};
  }

  int room = 0;  // for all columns
};

// The line that has the keyboard is framed only when it is selected: else the first one looks chosen from the
// beginning.
struct Line : QStyledItemDelegate {
  using QStyledItemDelegate::QStyledItemDelegate;

  void initStyleOption(QStyleOptionViewItem* option, const QModelIndex& index) const override {
    QStyledItemDelegate::initStyleOption(option, index);
    if (!(option->state & QStyle::State_Selected)) option->state &= ~QStyle::State_HasFocus;
  }
};
}  // namespace

QWidget* MakeCombo(QORDlgCombo& shown, Mirror& mirror, QWidget* parent) {
  auto* combo = new Combo(parent, mirror);
  combo->setSizeAdjustPolicy(QComboBox::AdjustToContents);  // lines may come later
  QObject::connect(combo, &QComboBox::activated, [&mirror](int line) { mirror.Choose({line}); });
  mirror.paint = [combo, &shown] {
    while (combo->count() > shown.GetLineCount()) combo->removeItem(combo->count() - 1);
    for (int line = 0; line < shown.GetLineCount(); ++line) {
      QString text = ToScreen(shown.GetLine(line));
      line < combo->count() ? combo->setItemText(line, text) : combo->addItem(text);
      combo->setItemIcon(line, FindIconOrDefault(shown.GetLineIcon(line)));
    }
    combo->setCurrentIndex(shown.GetSelect());
  };
  return combo;
}

// Those selected before keep their order, new ones follow.
static std::vector<int> SelectedLines(const QTreeWidget& list, const std::vector<int>& before) {
  std::vector<int> chosen, lines;
  for (QTreeWidgetItem* item : list.selectedItems()) chosen.push_back(list.indexOfTopLevelItem(item));
  auto isIn = [](const std::vector<int>& all) {
    return [&all](int line) { return std::count(all.begin(), all.end(), line) > 0; };
  };
  std::copy_if(before.begin(), before.end(), std::back_inserter(lines), isIn(chosen));
  std::remove_copy_if(chosen.begin(), chosen.end(), std::back_inserter(lines), isIn(before));
  return lines;
}

// A column is at least as wide as what stands in it; the last one takes what room is left.
static void PaintColumns(List& list, const QORDlgMultiList& shown) {
  list.room = 0;
  for (int column = 0; column < shown.GetColumnCount(); ++column) {
    list.headerItem()->setText(column, ToScreen(shown.GetColumnTitle(column)));
    int wished = shown.GetColumnTextWidth(column);
    int width = std::max({wished ? (wished + 2) * list.fontMetrics().averageCharWidth() : 0,
                          static_cast<QAbstractItemView&>(list).sizeHintForColumn(column),
                          list.header()->sectionSizeHint(column)});
    list.setColumnWidth(column, width);
    list.room += width;
  }
}

// As high as an editor, and filled by its line.
static void PaintOneLine(QTreeWidget& list) {
  int height = list.fontMetrics().lineSpacing() + 6;
  for (int line = 0; line < list.topLevelItemCount(); ++line) list.topLevelItem(line)->setSizeHint(0, {0, height});
  list.setFixedHeight(height + 2 * list.frameWidth());
}

QWidget* MakeList(QORDlgSelectorList& shown, Mirror& mirror, QWidget* parent) {
  auto* list = new List(parent);
  auto* columns = dynamic_cast<QORDlgMultiList*>(&shown);
  list->setItemDelegate(new Line(list));
  list->setRootIsDecorated(false);
  list->setHeaderHidden(!columns);
  list->setSelectionMode(QAbstractItemView::ExtendedSelection);
  QObject::connect(list, &QTreeWidget::itemSelectionChanged, [list, &shown, &mirror] {
    if (mirror.shown) mirror.Choose(SelectedLines(*list, shown.GetSelectedLines()));
  });
  QObject::connect(list, &QTreeWidget::itemDoubleClicked, [&mirror] { mirror.Press(); });
  QObject::connect(list->verticalScrollBar(), &QScrollBar::valueChanged, [&shown, &mirror](int line) {
    if (mirror.shown && !mirror.widget->signalsBlocked()) shown.SetFirstLine(line);
  });
  mirror.lineAt = [list](int line) {
    list->scrollToItem(list->topLevelItem(line));
    return std::pair(list->viewport(), list->visualItemRect(list->topLevelItem(line)).center());
  };
  auto firstLine = std::make_shared<int>(0);  // synchronised lists move each other
  mirror.stale = [firstLine, &shown] { return *firstLine != shown.GetFirstLine(); };
  mirror.paint = [list, columns, firstLine, &shown] {
    if (columns) list->setColumnCount(std::max(columns->GetColumnCount(), 1));
    while (list->topLevelItemCount() > shown.GetLineCount())
      delete list->takeTopLevelItem(list->topLevelItemCount() - 1);
    while (list->topLevelItemCount() < shown.GetLineCount()) new QTreeWidgetItem(list);
    for (int line = 0; line < shown.GetLineCount(); ++line) {
      QTreeWidgetItem* item = list->topLevelItem(line);
      for (int column = 0; column < list->columnCount(); ++column) {
        QString text = ToScreen(columns ? columns->GetColumnItem(column, line) : shown.GetLine(line));
        item->setText(column, text);
        item->setToolTip(column, text);  // whole, also where the column is too narrow
      }
      item->setIcon(0, FindIconOrDefault(shown.GetLineIcon(line)));
      const auto& selected = shown.GetSelectedLines();
      item->setSelected(std::count(selected.begin(), selected.end(), line) > 0);
    }
    if (columns) PaintColumns(*list, *columns);
    if (shown.GetVisibleTextHeight() == 1) PaintOneLine(*list);
    list->verticalScrollBar()->setValue(*firstLine = shown.GetFirstLine());
  };
  return list;
}
}  // namespace qor
