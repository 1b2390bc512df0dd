// What holds other widgets.
#include <QGridLayout>
#include <QGroupBox>
#include <QSplitter>
#include <QTabWidget>
#include <algorithm>
#include <memory>
#include <set>

#include "commands/frame/QORFrmWindow.h"
#include "panels/QORCkeParamFrame.h"
#include "panels/QORCkeUnitFrame.h"
#include "panels/QORDlgCombo.h"
#include "panels/QORDlgEditor.h"
#include "panels/QORDlgLabel.h"
#include "panels/QORDlgPushButton.h"
#include "panels/QORDlgSelectorList.h"
#include "panels/QORDlgSeparator.h"
#include "panels/QORDlgStateButton.h"
#include "panels/QORDlgTabContainer.h"
#include "tree/QORNavigBox.h"
#include "window/Desk.h"
#include "window/kinds/kinds.h"

namespace qor {
// A widget that does not stretch stays at its side of the cell.
static Qt::Alignment AlignmentOf(int justification) {
  auto side = [&](int near, int far, Qt::AlignmentFlag atNear, Qt::AlignmentFlag atFar) {
    int given = justification & (near | far);
    return given == (near | far) ? Qt::Alignment() : given == far ? atFar : atNear;
  };
  return side(QORDlgCell::Left, QORDlgCell::Right, Qt::AlignLeft, Qt::AlignRight) |
         side(QORDlgCell::Top, QORDlgCell::Bottom, Qt::AlignTop, Qt::AlignBottom);
}

template <class... Kinds>
static bool IsAny(const QORDialog& widget) {
  return (dynamic_cast<const Kinds*>(&widget) || ...);
}

// No higher than a line of text with a border.
static bool IsLow(const QORDialog& widget) {
  if (auto* list = dynamic_cast<const QORDlgSelectorList*>(&widget)) return list->GetVisibleTextHeight() == 1;
  if (auto* editor = dynamic_cast<const QORDlgEditor*>(&widget)) return editor->GetVisibleTextHeight() <= 1;
  return IsAny<QORDlgLabel, QORDlgSeparator, QORDlgStateButton, QORDlgPushButton, QORDlgCombo, QORCkeParamFrame,
               QORCkeUnitFrame>(widget);
}

// Where all are low, they stand level with each other, though some are a little higher.
static std::set<int> ListLowRows(const std::vector<std::pair<QORDialog*, QORDlgCell>>& layout) {
  std::set<int> low, high;
  for (const auto& [widget, cell] : layout)
    if (cell.rowSpan == 1) (IsLow(*widget) ? low : high).insert(cell.row);
  for (int row : high) low.erase(row);
  return low;
}

void Arrange(QORDialog& frame, QWidget* mirror) {
  auto* grid = dynamic_cast<QGridLayout*>(mirror->layout());
  if (!grid) grid = new QGridLayout(mirror);
  while (QLayoutItem* item = grid->takeAt(0)) delete item;
  auto layout = frame.GetLayout();
  std::set<int> level = ListLowRows(layout);
  for (const auto& [widget, cell] : layout) {
    Qt::Alignment side = AlignmentOf(cell.justification);
    if (side & Qt::AlignTop && cell.rowSpan == 1 && level.count(cell.row))
      side = (side & ~Qt::AlignTop) | Qt::AlignVCenter;
    QWidget* placed = Desk::Get()->Show(*widget, mirror).widget;
    placed->raise();  // behind those before it also for the Tab key
    grid->addWidget(placed, cell.row, cell.column, cell.rowSpan, cell.columnSpan, side);
  }
  if (auto [width, height] = frame.GetRectDimensions(); width && height && !frame.IsWindow()) {
    grid->addItem(new QSpacerItem(width, 0), grid->rowCount(), 0, 1, grid->columnCount());
    grid->addItem(new QSpacerItem(0, height), 0, grid->columnCount(), grid->rowCount(), 1);
  }
  for (int row = 0; row < grid->rowCount(); ++row) grid->setRowStretch(row, int(frame.GetResizableRows().count(row)));
  for (int column = 0; column < grid->columnCount(); ++column)
    grid->setColumnStretch(column, int(frame.GetResizableColumns().count(column)));
}

// The parts of a window on a document stand side by side, the tree first.
static QWidget* MakeWindowFrame(QORDialog& shown, Mirror& mirror, QWidget* parent) {
  auto* splitter = new QSplitter(parent);
  mirror.paint = [splitter, &shown] {
    for (const auto& [part, cell] : shown.GetLayout()) {
      bool tree = dynamic_cast<QORNavigBox*>(part);
      Mirror& made = Desk::Get()->Show(*part, splitter);
      if (splitter->indexOf(made.widget) != (tree ? 0 : splitter->indexOf(made.widget)))
        splitter->insertWidget(0, made.widget);
      splitter->setStretchFactor(splitter->indexOf(made.widget), !tree);
    }
  };
  return splitter;
}

// A border without a title tells nothing, and takes no room from rows that are level with others.
struct TitledBox : QGroupBox {
  using QGroupBox::QGroupBox;

  void paintEvent(QPaintEvent* event) override {
    if (!title().isEmpty()) QGroupBox::paintEvent(event);
  }

  void resizeEvent(QResizeEvent* event) override {
    bare ? QWidget::resizeEvent(event) : QGroupBox::resizeEvent(event);  // the latter brings the margins back
  }

  QSize minimumSizeHint() const override { return bare ? QWidget::minimumSizeHint() : QGroupBox::minimumSizeHint(); }

  bool bare = false;
};

// Frames whose title is only their name have none for the user. Editors of parameters show theirs beside the value,
// pages on their tab.
QWidget* MakeFrame(QORDialog& shown, Mirror& mirror, QWidget* parent) {
  if (dynamic_cast<QORFrmWindow*>(shown.GetFather())) return MakeWindowFrame(shown, mirror, parent);
  auto* box = new TitledBox(parent);
  mirror.paint = [box, &shown] {
    bool titled = !shown.GetTitle().IsEmpty() && !(shown.GetTitle() == shown.GetName().Characters()) &&
                  !dynamic_cast<QORCkeParamFrame*>(&shown) && !dynamic_cast<QORDlgTabPage*>(&shown);
    box->setTitle(titled ? ToScreen(shown.GetTitle()) : QString());
    Arrange(shown, box);
    box->bare = !titled && !dynamic_cast<QORDlgTabPage*>(&shown);  // the others have a border to keep away from
    if (!box->bare) return;
    box->setContentsMargins({});
    box->layout()->setContentsMargins({});
  };
  return box;
}

// Tabs show the titles of their pages, which change without the container.
static long NewestRevision(const QORDlgTabContainer& tabs) {
  long newest = 0;
  for (QORDlgTabPage* page : tabs.GetPages()) newest = std::max(newest, page->GetRevision());
  return newest;
}

QWidget* MakeTabs(QORDlgTabContainer& shown, Mirror& mirror, QWidget* parent) {
  auto* tabs = new QTabWidget(parent);
  QObject::connect(tabs, &QTabWidget::currentChanged, [tabs, &shown, &mirror](int tab) {
    auto pages = mirror.shown ? shown.GetPages() : std::vector<QORDlgTabPage*>();
    for (int i = 0; i < int(pages.size()); ++i)
      if (Mirror* page = Desk::Get()->Find(pages[i]); page && page->widget == tabs->widget(tab))
        return mirror.Choose({i});
  });
  auto painted = std::make_shared<long>(0);
  mirror.stale = [painted, &shown] { return NewestRevision(shown) > *painted; };
  mirror.paint = [tabs, painted, &shown] {
    *painted = NewestRevision(shown);
    for (int tab = tabs->count() - 1; tab >= 0; --tab)  // pages that are gone may not be deleted yet
      if (!Desk::Get()->FindByWidget(tabs->widget(tab))) tabs->removeTab(tab);
    for (QORDlgTabPage* one : shown.GetPages()) {
      QWidget* page = Desk::Get()->Show(*one, tabs).widget;
      int tab = tabs->indexOf(page);
      if (tab < 0) tab = tabs->addTab(page, "");
      tabs->setTabText(tab, ToScreen(one->GetTitle()));
      tabs->setTabVisible(tab, one->GetVisibility() == QORDialog::Shown);
      tabs->setTabEnabled(tab, one->GetSensitivity() == QORDialog::Sensitive);
      if (one == shown.GetSelectedPage()) tabs->setCurrentIndex(tab);
    }
  };
  return tabs;
}
}  // namespace qor
