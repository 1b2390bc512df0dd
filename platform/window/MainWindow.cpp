#include "window/MainWindow.h"

#include <QApplication>
#include <QCloseEvent>
#include <QLabel>
#include <QMainWindow>
#include <QMenuBar>
#include <QStatusBar>
#include <QTabWidget>
#include <QToolBar>

#include "commands/dialogs/QORCommandStack.h"
#include "commands/frame/QORApplicationFrame.h"
#include "commands/frame/QORFrmLayout.h"
#include "commands/headers/QORCmdSeparator.h"
#include "commands/headers/QORCmdStarter.h"
#include "commands/history/turn.h"
#include "panels/QORDialog.h"
#include "window/Desk.h"
#include "window/menus.h"

namespace qor {
namespace {
struct Window : QMainWindow {
  void closeEvent(QCloseEvent*) override { QApplication::quit(); }

  void keyPressEvent(QKeyEvent* event) override {
    if (event->key() != Qt::Key_Escape) return QMainWindow::keyPressEvent(event);
    Desk::Get()->Act([] {
      Turn::Get().Input([] {
        if (QORCommand* running = CurrentCommands().GetRunning()) CurrentCommands().Escape(running);
      });
    });
  }
};
}  // namespace

MainWindow::MainWindow() : window(new Window), pages(new QTabWidget), message(new QLabel), prompt(new QLabel) {
  window->resize(1100, 750);
  pages->setDocumentMode(true);
  pages->setTabBarAutoHide(true);
  window->setCentralWidget(pages);
  window->statusBar()->addWidget(prompt, 1);
  window->statusBar()->addWidget(message, 1);
  QObject::connect(pages, &QTabWidget::currentChanged, [this](int page) {
    auto* layout = QORFrmLayout::GetCurrentLayout();
    for (QORFrmWindow* one : layout->GetWindows())
      if (Mirror* mirror = Desk::Get()->Find(one->GetViewerFrame()); mirror && mirror->widget == pages->widget(page))
        return Desk::Get()->Act([&] { Turn::Get().Input([&] { layout->SetCurrentWindow(one); }); });
  });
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
  for (QORFrmWindow* one : layout->GetWindows()) {
    QORDialog* frame = one->GetViewerFrame();
    one->GetViewer();  // both are made when somebody looks
    one->GetNavigBox();
    QWidget* page = Desk::Get()->Show(*frame, pages).widget;
    QORUnicodeString name = one->GetBaseName();
    QString title = ToScreen(name.IsEmpty() ? QORUnicodeString(one->GetName().Characters()) : name);
    int place = pages->indexOf(page);
    if (place < 0) place = pages->addTab(page, title);
    if (pages->tabText(place) != title) pages->setTabText(place, title);
    if (one != layout->GetCurrentWindow()) continue;
    pages->setCurrentIndex(place);
    window->setWindowTitle(title);
  }
}

// ---- menus and toolbars

// What the frame itself offers, in every workshop.
static QORCmdAccess* EditEntries() {
  static QORCmdContainer entries("Edit");
  if (!entries.GetChild())
    for (const char* header : {"Undo", "Redo", "", "Cut", "Copy", "Paste", "PasteSpecial", "", "OpenProperty",
                               "CenterGraph", "ReframeOnHSO", "EditTranslation", "", "NewWindow", "Options"})
      entries.AddChild(*header ? new QORCmdStarter(header) : static_cast<QORCmdAccess*>(new QORCmdSeparator("")));
  return entries.GetChild();
}

static void AddMenu(QMainWindow& window, const QORCmdAccess& of, QORCmdAccess* first) {
  auto* menu = new QMenu(ToScreen(of.GetTitle().IsEmpty() ? of.GetName().Characters() : of.GetTitle()), &window);
  AddEntries(menu, first, &window);
  menu->isEmpty() ? delete menu : (void)window.menuBar()->addMenu(menu);
}

// Containers with a view are toolbars; the other entries stand in a menu.
static void AddAccesses(QMainWindow& window, const QORCmdContainer& of) {
  for (QORCmdAccess* access = of.GetChild(); access; access = access->GetNext()) {
    auto* container = dynamic_cast<QORCmdContainer*>(access);
    if (!container || !container->HasView()) continue;
    QToolBar* bar = window.addToolBar(ToScreen(container->GetName().Characters()));
    AddEntries(bar, container->GetChild(), &window);
    bar->setVisible(container->IsViewVisible());
  }
  AddMenu(window, of, of.GetChild());
}

void MainWindow::ShowAccesses() {
  auto* frame = QORApplicationFrame::GetFrame();
  QORCmdWorkshop* workshop = frame->GetWorkshop(frame->GetCurrentWorkshopName());
  QORCmdWorkbench* workbench = workshop ? workshop->GetCurrentWorkbench() : nullptr;
  std::string now = workshop ? workshop->GetName().Characters() : "";
  if (workbench) now += "/" + workbench->GetName().Characters();
  if (std::exchange(shownAccesses, now) == now) return;

  for (QToolBar* bar : window->findChildren<QToolBar*>()) delete bar;
  window->setMenuBar(new QMenuBar);
  AddMenu(*window, QORCmdContainer("Edit"), EditEntries());
  if (!workshop) return;
  if (workshop->GetMenu()) AddEntries(window->menuBar(), workshop->GetMenu()->GetChild(), window);
  AddAccesses(*window, *workshop);
  if (workbench) AddAccesses(*window, *workbench);
}
}  // namespace qor
