#include "window/MainWindow.h"

#include <QApplication>
#include <QCloseEvent>
#include <QKeyEvent>
#include <QLabel>
#include <QMainWindow>
#include <QMenuBar>
#include <QPointer>
#include <QStatusBar>
#include <QTabWidget>
#include <QToolBar>

#include "commands/dialogs/QORCommandStack.h"
#include "commands/frame/QORApplicationFrame.h"
#include "commands/frame/QORFrmLayout.h"
#include "commands/frame/documents.h"
#include "commands/headers/QORCmdAccess.h"
#include "commands/headers/QORCommandHeader.h"
#include "commands/history/turn.h"
#include "commands/selection/mouse.h"
#include "panels/QORDialog.h"
#include "system/catalogs.h"
#include "window/Desk.h"
#include "window/keys_beside_panels.h"
#include "window/kinds/kinds.h"
#include "window/menus.h"

namespace qor {
namespace {
struct Window : QMainWindow {
  void closeEvent(QCloseEvent* event) override {
    event->ignore();  // unsaved changes may keep it open
    Desk::Get()->Act([] { QORCommandHeader::GetHeaderFromList("Quit")->UserStart(); });
  }

  // Keys alone may start commands, such as Delete: only where no panel takes them.
  bool event(QEvent* event) override {
    if (event->type() != QEvent::ShortcutOverride || !FindTaker(*static_cast<QKeyEvent*>(event)))
      return QMainWindow::event(event);
    event->accept();
    return true;
  }

  // Escape ends the running command, else the panel that is open. Without either nothing is selected any more, as after
  // a click on empty space, which a picture may not show.
  void keyPressEvent(QKeyEvent* event) override {
    const bool escapes = event->key() == Qt::Key_Escape;
    Weak<QORCommand> running = CurrentCommands().GetRunning();
    bool hasEnded = false;
    if (escapes) Desk::Get()->Act([&] { Turn::Get().Input([&] { hasEnded = CurrentCommands().Escape(running); }); });
    if (hasEnded || TypeIntoPanel(event)) return;
    escapes ? Desk::Get()->Act([] { Click({}); }) : QMainWindow::keyPressEvent(event);
  }

  // The panel gets the keyboard after that. If it has closed, the desk would take that from this window and give it to
  // nobody.
  static bool TypeIntoPanel(QKeyEvent* event) {
    QWidget* taker = FindTaker(*event);
    if (!taker) return false;
    QPointer<QWidget> panel = taker->window();
    if (IsField(taker)) GoOnIn(*taker);
    QApplication::sendEvent(taker, event);
    Mirror* mirror = panel ? Desk::Get()->FindByWidget(panel) : nullptr;
    if (!mirror || !mirror->shown->IsShown()) return true;
    panel->activateWindow();
    mirror->TakeKeys();  // those that are typed before the desk has followed
    return true;
  }
};
}  // namespace

MainWindow::MainWindow() : window(new Window), pages(new QTabWidget), message(new QLabel), prompt(new QLabel) {
  window->resize(1100, 750);
  pages->setDocumentMode(true);
  pages->setTabsClosable(true);
  window->setCentralWidget(pages);
  window->statusBar()->addWidget(prompt, 1);
  window->statusBar()->addWidget(message, 1);
  auto connect = [this](auto signal, void (*action)(QORFrmWindow&)) {
    QObject::connect(pages, signal, [this, action](int page) {
      if (QORFrmWindow* shown = FindWindow(page)) Desk::Get()->Act([&] { Turn::Get().Input([&] { action(*shown); }); });
    });
  };
  connect(&QTabWidget::currentChanged, [](QORFrmWindow& one) {
    auto* layout = QORFrmLayout::GetCurrentLayout();
    if (&one == layout->GetCurrentWindow()) return;   // the page of another one has gone
    QORApplicationFrame::GetFrame()->SetMessage("");  // each tells its own
    layout->SetCurrentWindow(&one);
  });
  connect(&QTabWidget::tabCloseRequested, [](QORFrmWindow& one) { CloseWindowForUser(one); });
}

QORFrmWindow* MainWindow::FindWindow(int page) const {
  for (QORFrmWindow* one : QORFrmLayout::GetCurrentLayout()->GetWindows())
    if (Mirror* mirror = Desk::Get()->Find(one->GetViewerFrame()); mirror && mirror->widget == pages->widget(page))
      return one;
  return nullptr;
}

MainWindow::~MainWindow() { delete window; }

void MainWindow::Paint() {
  ShowPages();
  ShowAccesses();
  UpdateActions(window);
  auto* frame = QORApplicationFrame::GetFrame();
  prompt->setText(ToScreen(frame->GetPrompt()));
  message->setText(ToScreen(frame->GetMessage()));
  bool busy = window->testAttribute(Qt::WA_SetCursor);
  if (frame->GetBusyCursor() && !busy) window->setCursor(Qt::WaitCursor);
  if (!frame->GetBusyCursor() && busy) window->unsetCursor();
}

// One for each window. This runs many times a second, so it changes only what differs.
void MainWindow::ShowPages() {
  QSignalBlocker silent(pages);
  auto* layout = QORFrmLayout::GetCurrentLayout();
  QString name = ToScreen(QORMsgCatalog::BuildMessage("QORApplicationFrame", "Program"));
  for (QORFrmWindow* one : layout->GetWindows()) {
    QORDialog* frame = one->GetViewerFrame();
    one->GetViewer();  // both are made when somebody looks
    one->GetNavigBox();
    QWidget* page = Desk::Get()->Show(*frame, pages).widget;
    QString title = ToScreen(one->GetTitle());
    int place = pages->indexOf(page);
    if (place < 0) place = pages->addTab(page, title);
    if (pages->tabText(place) != title) pages->setTabText(place, title);
    if (one != layout->GetCurrentWindow()) continue;
    hasTurned |= pages->currentIndex() != place;
    pages->setCurrentIndex(place);
    name = title + " - " + name;
  }
  window->setWindowTitle(name);
  if (hasTurned && QApplication::activeWindow()) TakeKeysBack();
}

// From the panel in which a new document was asked for, perhaps: its own one lies behind that now.
void MainWindow::TakeKeysBack() {
  hasTurned = false;
  const Mirror* active = Desk::Get()->FindByWidget(QApplication::activeWindow());
  if (active && !active->shown->IsOwnDocumentShown()) window->activateWindow();
}

// ---- menus and toolbars

static Qt::ToolBarArea AreaOf(int side) {
  static const Qt::ToolBarArea areas[] = {Qt::TopToolBarArea, Qt::RightToolBarArea, Qt::LeftToolBarArea,
                                          Qt::TopToolBarArea, Qt::BottomToolBarArea};
  return areas[side >= 0 && side < int(std::size(areas)) ? side : 0];
}

// The user shows and hides them through the menu that the toolkit opens over any of them.
static void AddToolbar(QMainWindow& window, const Toolbar& offered) {
  auto* bar = new QToolBar(ToScreen(offered.title), &window);
  bar->setObjectName(QString::fromStdString(offered.name));
  window.addToolBar(AreaOf(offered.side), bar);
  AddEntries(bar, offered.entries, &window);
  bar->setVisible(offered.shown);
  QObject::connect(bar->toggleViewAction(), &QAction::triggered,
                   [name = offered.name](bool on) { QORApplicationFrame::GetFrame()->ShowPalette(name.c_str(), on); });
}

QString MainWindow::NameArrangement() const {
  QString name;
  for (const Toolbar& one : toolbars) name += QString::fromStdString(one.name + "\n");
  return name;
}

void MainWindow::ShowToolbars() {
  for (const Toolbar& offered : toolbars) AddToolbar(*window, offered);
  auto dragged = arrangements.find(NameArrangement());
  if (dragged == arrangements.end()) return;
  window->restoreState(dragged->second);
  for (const Toolbar& offered : toolbars)  // which the arrangement says, too, as it was then
    window->findChild<QToolBar*>(QString::fromStdString(offered.name))->setVisible(offered.shown);
}

// A contextual menu changes what there is, but nothing that people see here: then all stays as they arranged it.
void MainWindow::ShowAccesses() {
  bool open = QApplication::activePopupWidget();  // with actions of the old ones
  if (open || shownAccesses == QORCmdAccess::GetLastRevision()) return;
  std::vector<MenuEntry> offeredMenus = ListMenus();
  std::vector<Toolbar> offeredToolbars = ListToolbars();
  shownAccesses = QORCmdAccess::GetLastRevision();  // the frame makes its own when somebody asks for them
  if (offeredMenus == menus && offeredToolbars == toolbars) return;
  if (!toolbars.empty()) arrangements[NameArrangement()] = window->saveState();
  menus = std::move(offeredMenus);
  toolbars = std::move(offeredToolbars);
  for (QToolBar* bar : window->findChildren<QToolBar*>()) {
    window->removeToolBar(bar);
    bar->setParent(nullptr);
    bar->deleteLater();  // one of its buttons may have been pressed just now
  }
  DropActions(window);
  auto* bar = new QMenuBar;
  AddEntries(bar, menus, window);
  window->setMenuBar(bar);
  ShowToolbars();
  bar->show();  // else the toolkit does so later, and a movie has a frame of the taller viewer
}
}  // namespace qor
