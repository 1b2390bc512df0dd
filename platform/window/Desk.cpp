#include "window/Desk.h"

#include <QAbstractEventDispatcher>
#include <QApplication>
#include <QDeadlineTimer>
#include <QDialog>
#include <QDir>
#include <QElapsedTimer>
#include <QFileDialog>
#include <QFileInfo>
#include <QGridLayout>
#include <QInputDialog>
#include <QMainWindow>
#include <QMessageBox>
#include <QPushButton>
#include <QScreen>
#include <QTimer>
#include <QWindow>
#include <algorithm>
#include <clocale>
#include <functional>

#include "commands/frame/QORApplication.h"
#include "commands/frame/boxes.h"
#include "commands/frame/documents.h"
#include "commands/history/turn.h"
#include "commands/selection/mouse.h"
#include "panels/QORDlgEditor.h"
#include "panels/QORDlgNotify.h"
#include "system/catalogs.h"
#include "window/MainWindow.h"
#include "window/drags.h"
#include "window/kinds/kinds.h"
#include "window/screen.h"

namespace qor {
static Desk* current = nullptr;

// Counts how deep the program is in something, also when an error leaves it.
struct Inside {
  explicit Inside(int& depth) : depth(depth) { ++depth; }

  ~Inside() { --depth; }

  int& depth;
};

Desk* Desk::Get() { return current; }

struct Desk::Clock {
  QTimer beat, soon;
  QElapsedTimer elapsed;
};

// There is one for the life of the process.
static void StartToolkit() {
  if (QCoreApplication::instance()) return;
  static int count = 1;
  static char name[] = "window", *arguments[] = {name, nullptr};
  new QApplication(count, arguments);
  QApplication::setQuitOnLastWindowClosed(false);
  std::setlocale(LC_NUMERIC, "C");  // the toolkit takes the user's, but files and formulas have decimal points
}

Desk::Desk() {
  StartToolkit();
  SetDragDistance(QApplication::startDragDistance());
  WatchMouse();
  current = this;
  main = std::make_unique<MainWindow>();
  clock = std::make_unique<Clock>();
  clock->soon.setSingleShot(true);
  QObject::connect(qApp, &QApplication::focusChanged, main->Get(), [this](QWidget*, QWidget* now) {
    if (Mirror* window = now ? FindByWidget(now->window()) : nullptr) window->TakeKeys();
  });
  for (QTimer* timer : {&clock->beat, &clock->soon}) QObject::connect(timer, &QTimer::timeout, [this] { Work(); });
  QORApplication::MainApplication()->SetPainter([this] { Refresh(); });
  if (!GetScreen()) SetScreen(&GetRealScreen());  // a script may have brought its own
}

Desk::~Desk() {
  if (GetScreen() == &GetRealScreen()) SetScreen(nullptr);
  if (auto* application = QORApplication::MainApplication()) application->SetPainter(nullptr);
  main.reset();  // with all mirrors
  current = nullptr;
}

// ---- the display

QWidget* Desk::GetMainWindow() const { return main->Get(); }

Mirror* Desk::Find(const QORDialog* widget) const {
  auto found = mirrors.find(widget);
  return found != mirrors.end() && found->second->shown ? found->second : nullptr;
}

Mirror* Desk::FindByWidget(const QWidget* widget) const {
  for (const auto& [shown, mirror] : mirrors)
    if (mirror->shown && mirror->widget == widget) return mirror;
  return nullptr;
}

std::vector<Mirror*> Desk::ListPanels() const {
  std::vector<Mirror*> panels;
  for (const QORDlgDialog* dialog : QORDlgDialog::GetShownDialogs())
    if (Mirror* mirror = Find(dialog)) panels.push_back(mirror);
  return panels;
}

Mirror& Desk::Show(QORDialog& widget, QWidget* parent) {
  if (Mirror* known = Find(&widget)) return *known;
  auto* mirror = new Mirror(widget);
  MakeWidget(*mirror, parent);
  QObject::connect(mirror->widget, &QObject::destroyed, [mirror] { delete mirror; });
  return *(mirrors[&widget] = mirror);
}

void Desk::Forget(Mirror* mirror) {
  if (typing == mirror) typing = nullptr;
  std::erase_if(mirrors, [mirror](const auto& one) { return one.second == mirror; });
}

void WakeForInput() { QAbstractEventDispatcher::instance()->wakeUp(); }

void Desk::Refresh() {
  if (painting) return;
  PaintAll();
  if (!acting || idling) return;
  QCoreApplication::processEvents(QEventLoop::ExcludeUserInputEvents);  // long work shows how far it is
  WakeForInput();
}

void Desk::PaintAll() {
  Inside all(painting);
  std::vector<Mirror*> gone;
  for (auto& [widget, mirror] : mirrors)
    if (!mirror->shown) gone.push_back(mirror);
  for (Mirror* mirror : gone) {
    Forget(mirror);
    mirror->Close();
  }

  main->Paint();
  if (listed != QORDialog::GetLastRevision()) {
    listed = QORDialog::GetLastRevision();
    for (QORDlgDialog* dialog : QORDlgDialog::GetShownDialogs()) Show(*dialog, main->Get());
  }
  PaintMirrors();
  if (starting) return;
  for (Mirror* panel : ListPanels()) panel->OpenWindow();  // the last one gets the keyboard
}

// Frames make the mirrors of what they hold.
void Desk::PaintMirrors() {
  for (bool more = true; more;) {
    std::vector<Mirror*> outdated;
    for (auto& [widget, mirror] : mirrors)
      if (mirror->IsOutdated()) outdated.push_back(mirror);
    for (Mirror* mirror : outdated) mirror->Repaint();
    more = !outdated.empty();
  }
}

// ---- the user

void Desk::BeginEntry(Mirror* mirror) {
  if (std::exchange(typing, mirror) == mirror) return;
  Look([&] { static_cast<QORDlgEditor&>(*mirror->shown).UserBegin(); });
}

void Desk::EndEntry() {
  Mirror* mirror = std::exchange(typing, nullptr);
  if (!mirror || !mirror->shown) return;
  mirror->painted = -1;
  mirror->shown->UserType(mirror->entry());
}

void Desk::DropEntry() {
  if (Mirror* mirror = std::exchange(typing, nullptr)) mirror->painted = -1;
}

void Desk::Look(const std::function<void()>& action) {
  {
    Inside one(acting);
    action();
  }
  if (clock->beat.isActive()) clock->soon.start(0);
}

void Desk::Act(const std::function<void()>& action) {
  Look([&] {
    EndEntry();
    action();
  });
}

// ---- the loop

// While somebody waits inside an action, for the answer to a box perhaps, nothing else goes on.
void Desk::Work() {
  if (acting || BlockingBox::IsOpen()) return (void)Guarded([this] { Refresh(); });
  CheckButton();
  Inside one(acting);
  auto* application = QORApplication::MainApplication();
  application->Elapse(int(clock->elapsed.restart()));
  Inside rest(idling);
  application->Idle();
  if (application->IsEnded()) QApplication::exit();  // "quit" would ask the windows first
}

namespace {
struct Box : QMessageBox {
  using QMessageBox::QMessageBox;

  void closeEvent(QCloseEvent* event) override {
    closed = true;
    QMessageBox::closeEvent(event);
  }

  bool closed = false;
};

struct BoxLook {
  unsigned long style;
  QMessageBox::Icon icon;
} const boxLooks[] = {{QORDlgNotify::Question, QMessageBox::Question},
                      {QORDlgNotify::Warning, QMessageBox::Warning},
                      {QORDlgNotify::Error, QMessageBox::Critical},
                      {0, QMessageBox::Information}};
}  // namespace

// Its layout decides how wide a box is.
static void MakeRoomForTitle(QMessageBox& box) {
  auto* grid = static_cast<QGridLayout*>(box.layout());
  grid->addItem(new QSpacerItem(WidthForTitle(box), 0), grid->rowCount(), 0, 1, grid->columnCount());
}

static int ShowBox(QORCommand* asking, const QORUnicodeString& text, const QORUnicodeString& title, QWidget* parent) {
  auto* notify = dynamic_cast<QORDlgNotify*>(asking);
  unsigned long style = notify ? notify->GetStyle() : 0;
  auto* look = boxLooks;
  while (look->style && !(style & look->style)) ++look;
  auto buttons = style & QORDlgNotify::YesNo      ? QMessageBox::Yes | QMessageBox::No
                 : style & QORDlgNotify::OKCancel ? QMessageBox::Ok | QMessageBox::Cancel
                                                  : QMessageBox::StandardButtons(QMessageBox::Ok);
  Box box(look->icon, ToScreen(title), ToScreen(text), buttons, parent);
  MakeRoomForTitle(box);
  int pressed = box.exec();
  return !box.closed && (pressed == QMessageBox::Ok || pressed == QMessageBox::Yes) ? QORDlgNotify::Agreed
                                                                                    : QORDlgNotify::Refused;
}

// A button for each line, and one that leaves all as it is.
static int ShowButtons(BoxChoice& choice, const QORUnicodeString& text, const QORUnicodeString& title,
                       QWidget* parent) {
  QMessageBox box(QMessageBox::Question, ToScreen(title), ToScreen(text), QMessageBox::Cancel, parent);
  std::vector<QAbstractButton*> buttons;
  for (const std::string& line : choice.lines)
    buttons.push_back(box.addButton(ToScreen(line), QMessageBox::AcceptRole));
  // Enter does nothing that cannot be taken back.
  box.setDefaultButton(buttons.size() == 1 ? QMessageBox::Cancel : QMessageBox::NoButton);
  if (buttons.size() > 1) box.setDefaultButton(static_cast<QPushButton*>(buttons.front()));
  box.exec();
  auto pressed = std::ranges::find(buttons, box.clickedButton());
  if (pressed == buttons.end()) return QORDlgNotify::Refused;
  choice.chosen = int(pressed - buttons.begin());
  return QORDlgNotify::Agreed;
}

// Beside what people work on, and not where any other dialog was last. But who takes one file after the other from
// elsewhere, as for an assembly, is brought back there.
static struct {
  std::string work, chosen;  // folders
} lastOpened;

static std::string FindFolderToShow(bool save) {
  std::string work = FindFolderOfWork();
  return save || lastOpened.work != work ? work : lastOpened.chosen;
}

static int ShowFiles(BoxChoice& choice, const QORUnicodeString& title, QWidget* parent) {
  QFileDialog dialog(parent, ToScreen(title));
  bool save = choice.kind == BoxChoice::FileToSave;
  dialog.setOption(QFileDialog::DontUseNativeDialog);
  dialog.setOption(QFileDialog::DontConfirmOverwrite);  // who asked for the file does that
  dialog.setAcceptMode(save ? QFileDialog::AcceptSave : QFileDialog::AcceptOpen);
  dialog.setFileMode(save ? QFileDialog::AnyFile : QFileDialog::ExistingFile);
  MendFileDialog(dialog);
  QStringList patterns, filters;
  for (const std::string& line : choice.lines) patterns << ToScreen(line);
  auto text = [](const char* key) { return ToScreen(QORMsgCatalog::BuildMessage("QORApplicationFrame", key)); };
  if (!patterns.contains("*")) filters << text("Documents") + " (" + patterns.join(' ') + ")";
  dialog.setNameFilters(filters << text("AllFiles") + " (*)");
  QString file = ToScreen(choice.file);
  dialog.setDirectory(QDir(QString::fromStdString(FindFolderToShow(save))));
  dialog.selectFile(file.contains('/') ? QFileInfo(file).absoluteFilePath() : file);
  if (dialog.exec() != QDialog::Accepted) return QORDlgNotify::Refused;
  choice.file = dialog.selectedFiles().value(0).toStdString();
  if (!save) lastOpened = {FindFolderOfWork(), dialog.directory().path().toStdString()};
  return QORDlgNotify::Agreed;
}

static int ShowChoice(BoxChoice& choice, const QORUnicodeString& text, const QORUnicodeString& title, QWidget* parent) {
  if (choice.kind == BoxChoice::Buttons) return ShowButtons(choice, text, title, parent);
  if (choice.kind != BoxChoice::Lines) return ShowFiles(choice, title, parent);
  QStringList lines;
  for (const std::string& line : choice.lines) lines << ToScreen(line);
  bool agreed = false;
  QString line = QInputDialog::getItem(parent, ToScreen(title), ToScreen(text), lines, choice.chosen, false, &agreed);
  if (!agreed) return QORDlgNotify::Refused;
  choice.chosen = int(lines.indexOf(line));
  return QORDlgNotify::Agreed;
}

int Desk::Ask(QORCommand* box, const QORUnicodeString& text, const QORUnicodeString& title, BoxChoice* choice) {
  Refresh();  // a panel that turned insensitive would take the box above it along, if it was painted later
  // A panel on its way out would take the box along.
  QWidget* above = QApplication::activeWindow();
  auto isClosing = [above](const auto& one) { return one.second->widget == above && !one.second->shown; };
  if (!above || !above->isVisible() || std::ranges::any_of(mirrors, isClosing)) above = main->Get();
  return choice ? ShowChoice(*choice, text, title, above) : ShowBox(box, text, title, above);
}

// Panels wait: they find their places beside the main window, and only the desk knows where that comes.
void Desk::Open() {
  Inside before(starting);
  Work();
  QWidget& window = *main->Get();
  constexpr QSize border(10, 40);  // with a title
  if (!window.isVisible()) window.resize(window.size().boundedTo(window.screen()->availableSize() - border));
  window.show();
  for (QDeadlineTimer end(1000); !window.windowHandle()->isExposed() && !end.hasExpired();)
    QCoreApplication::processEvents(QEventLoop::ExcludeUserInputEvents | QEventLoop::WaitForMoreEvents);
  WakeForInput();
}

int Desk::Run() {
  SetBoxHost(std::bind_front(&Desk::Ask, this));
  clock->elapsed.start();
  clock->beat.start(20);
  Open();
  int code = QApplication::exec();
  QORApplication::MainApplication()->GoOn();
  clock->beat.stop();
  clock->soon.stop();
  SetBoxHost(nullptr);
  return code;
}
}  // namespace qor
