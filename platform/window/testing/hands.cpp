#include "window/testing/hands.h"

#include <gtest/gtest.h>

#include <QAbstractButton>
#include <QAction>
#include <QApplication>
#include <QComboBox>
#include <QContextMenuEvent>
#include <QLineEdit>
#include <QMenu>
#include <QPlainTextEdit>
#include <QScrollBar>
#include <QTabBar>
#include <QTabWidget>
#include <QTest>
#include <QTimer>
#include <QTreeWidget>

#include "commands/frame/QORApplication.h"
#include "commands/frame/boxes.h"
#include "commands/scenarios/driver.h"
#include "panels/QORCkeParamFrame.h"
#include "panels/QORDlgContextualMenu.h"
#include "panels/QORDlgDialog.h"
#include "panels/QORDlgFile.h"
#include "panels/QORDlgPushItem.h"
#include "system/at_load.h"
#include "window/menus.h"

static qor::Desk* desk = nullptr;  // a program ends with its windows open

// The platform without a screen cannot do all that windows ask for, and says so each time.
static void DropWarnings(QtMsgType type, const QMessageLogContext&, const QString& text) {
  if (type == QtWarningMsg && (text.contains("This plugin does not support") || text.contains("XDG_RUNTIME_DIR")))
    return;
  std::fprintf(stderr, "%s\n", qPrintable(text));
}

struct EachTest : testing::EmptyTestEventListener {
  void OnTestEnd(const testing::TestInfo&) override {
    delete std::exchange(desk, nullptr);
    qor::SetBoxHost(nullptr);
  }
};

// As large as that of a user. On the usual one, which nobody sees either, windows reach out of the screen, and what is
// dropped there falls on nothing. The toolkit reads its size from a file.
static std::string UnseenScreen() {
  static std::FILE* size = std::tmpfile();
  std::fputs(R"({"screens": [{"name": "unseen", "x": 0, "y": 0, "width": 1600, "height": 1200,
                 "logicalDpi": 96, "logicalBaseDpi": 96, "dpr": 1}]})",
             size);
  std::fflush(size);
  return "offscreen:configfile=/proc/self/fd/" + std::to_string(fileno(size));
}

QOR_AT_LOAD {
  const char* seen = std::getenv("HANDS_SCREEN");  // "xcb" shows them at work
  setenv("QT_QPA_PLATFORM", seen ? seen : UnseenScreen().c_str(), 1);
  qInstallMessageHandler(DropWarnings);
  testing::UnitTest::GetInstance()->listeners().Append(new EachTest);
};

qor::Desk& TheDesk() {
  if (!desk) {
    desk = new qor::Desk;
    desk->GetMainWindow()->show();
    qor::SetBoxHost(AnswerBox);
  }
  desk->Refresh();
  QCoreApplication::processEvents();
  return *desk;
}

void Settle() {
  QORApplication::MainApplication()->Idle();
  QCoreApplication::processEvents();
}

QWidget& OnScreen(QORDialog& widget) {
  qor::Mirror* mirror = TheDesk().Find(&widget);
  if (!mirror || !mirror->widget->isVisible()) throw qor::ScriptError("the widget is hidden");
  if (!mirror->widget->isEnabled()) throw qor::ScriptError("the widget is insensitive");
  return *mirror->widget;
}

// ---- words

using Words = qor::Driver::Words;

static QORDialog& Named(const Words& words) {
  QORDialog* widget = QORDialog::FindAnywhere(words.at(0).c_str());
  if (!widget) throw qor::ScriptError("there is no widget \"" + words[0] + "\"");
  auto* parameter = dynamic_cast<QORCkeParamFrame*>(widget);
  return parameter ? *parameter->GetValueControl() : *widget;
}

static void PressItem(const QORDialog& item) {
  TheDesk();
  if (!QApplication::activePopupWidget()) qor::ShowFrameMenu({});  // a word has opened it
  for (QWidget* menu : QApplication::topLevelWidgets())
    if (auto* action = menu->isVisible() && qobject_cast<QMenu*>(menu)
                           ? menu->findChild<QAction*>(item.GetName().Characters().c_str())
                           : nullptr) {
      if (!action->isEnabled()) throw qor::ScriptError("the item is insensitive");
      QTest::mouseClick(menu, Qt::LeftButton, {}, static_cast<QMenu*>(menu)->actionGeometry(action).center());
      return QTest::qWait(1);
    }
  throw qor::ScriptError("no menu with this item is open");
}

static void Press(qor::Driver&, const Words& words) {
  QORDialog& named = Named(words);
  if (dynamic_cast<QORDlgPushItem*>(&named)) return PressItem(named);
  auto* window = dynamic_cast<QORDlgDialog*>(named.GetParent());
  if (window && &named == window->GetCloseButton()) return (void)OnScreen(*window).close();
  if (dynamic_cast<QORDlgContextualMenu*>(&named)) {
    QContextMenuEvent ask(QContextMenuEvent::Mouse, {2, 2}, QPoint());
    QWidget& around = OnScreen(*named.GetParent());
    auto* area = qobject_cast<QAbstractScrollArea*>(&around);
    return (void)QApplication::sendEvent(area ? area->viewport() : &around, &ask);
  }
  QWidget& widget = OnScreen(named);
  if (qobject_cast<QAbstractButton*>(&widget))
    QTest::mouseClick(&widget, Qt::LeftButton, {}, {8, widget.height() / 2});
  else
    QTest::keyClick(&widget, Qt::Key_Return);
}

// Drags the box of a scroll bar there.
static void Move(QScrollBar& bar, int position) {
  if (position < bar.minimum() || position > bar.maximum()) throw qor::ScriptError("the widget does not take this");
  bar.setSliderDown(true);
  bar.setSliderPosition(position);
  bar.setSliderDown(false);
}

void TypeInto(QWidget& field, const std::string& text) {
  for (QChar letter : QString::fromStdString(text)) {
    if (letter.unicode() < 128)
      QTest::keyClick(&field, letter.toLatin1());
    else
      QTest::sendKeyEvent(QTest::Click, &field, Qt::Key_unknown, QString(letter), Qt::NoModifier);
  }
}

static void Retype(QWidget& field, const std::string& text) {
  field.setFocus();
  QTest::keyClick(&field, Qt::Key_A, Qt::ControlModifier);
  QTest::keyClick(&field, Qt::Key_Delete);
  TypeInto(field, text);
}

// Leaves the field with the Tab key.
static void Set(qor::Driver&, const Words& words) {
  QWidget& whole = OnScreen(Named(words));
  if (auto* bar = qobject_cast<QScrollBar*>(&whole)) return Move(*bar, int(qor::Driver::ReadNumber(words.at(1))));
  if (auto* area = qobject_cast<QPlainTextEdit*>(&whole)) {
    Retype(*area, words.at(1));
    return TheDesk().EndEntry();  // the Tab key belongs to the text
  }
  auto* line = qobject_cast<QLineEdit*>(&whole);
  if (!line) line = whole.findChild<QLineEdit*>();
  if (!line) throw qor::ScriptError("the widget does not take this");
  QString before = line->text();
  Retype(*line, words.at(1));
  QTest::keyClick(line, Qt::Key_Tab);
  TheDesk().EndEntry();  // there may be nothing else to go to
  TheDesk();
  if (!Named(words).IsSensitive()) return;  // the command has what it asked for there
  if (OnScreen(Named(words)).isVisible() && line->text() == before && !before.startsWith(words[1].c_str()))
    throw qor::ScriptError("the old text came back");
}

static void Check(qor::Driver&, const Words& words) {
  QWidget& widget = OnScreen(Named(words));
  auto* button = qobject_cast<QAbstractButton*>(&widget);
  if (!button) throw qor::ScriptError("the widget does not take this");
  bool on = words.size() < 2 || words[1] != "0";
  if (button->isChecked() != on) QTest::mouseClick(button, Qt::LeftButton, {}, {8, button->height() / 2});
}

static void Line(qor::Driver&, const Words& words) {
  QORDialog& named = Named(words);
  QWidget& widget = OnScreen(named);
  auto choices = named.GetChoices();
  Qt::KeyboardModifiers keys;
  for (size_t i = 1; i < words.size(); ++i) {
    auto found = std::find(choices.begin(), choices.end(), words[i].c_str());
    int line = found != choices.end() ? int(found - choices.begin()) : std::stoi(words[i]);
    if (auto* tabs = qobject_cast<QTabWidget*>(&widget)) {
      QTest::mouseClick(tabs->tabBar(), Qt::LeftButton, {}, tabs->tabBar()->tabRect(line).center());
    } else if (auto* combo = qobject_cast<QComboBox*>(&widget)) {
      combo->setFocus();  // as a click does
      combo->showPopup();
      combo->view()->setCurrentIndex(combo->model()->index(line, 0));
      QTest::keyClick(combo->view(), Qt::Key_Return);
      combo->activateWindow();  // without a screen, the list that closed would keep the keyboard
    } else if (auto* list = qobject_cast<QTreeWidget*>(&widget)) {
      list->scrollToItem(list->topLevelItem(line));
      QRect place = list->visualItemRect(list->topLevelItem(line)) & list->viewport()->rect();
      QTest::mouseClick(list->viewport(), Qt::LeftButton, keys, place.center());
      keys = Qt::ControlModifier;
    }
  }
}

// The loop of the program runs, for as long as nobody touches it.
static void Look(qor::Driver&, const Words& words) {
  qor::Desk& running = TheDesk();
  QTimer::singleShot(int(qor::Driver::ReadNumber(words.at(0))), [] { QApplication::exit(); });
  running.Run();
  qor::SetBoxHost(AnswerBox);
}

static bool resting = false;

RestingHands::RestingHands() { resting = true; }

RestingHands::~RestingHands() { resting = false; }

// A person names a file and presses OK in one, which no single word does.
static bool IsFile(const Words& words) {
  QORDialog* named = words.empty() ? nullptr : QORDialog::FindAnywhere(words[0].c_str());
  return named && (dynamic_cast<QORDlgFile*>(named) || dynamic_cast<QORDlgFile*>(named->GetParent()));
}

static qor::Driver::Word ByHand(const char* word, void (*hand)(qor::Driver&, const Words&)) {
  return [hand, inMemory = qor::Driver::GetWord(word)](qor::Driver& driver, const Words& words) {
    resting || IsFile(words) ? inMemory(driver, words) : hand(driver, words);
  };
}
QOR_WORD(look, "milliseconds: the same, but windows work on by themselves meanwhile", Look)
QOR_WORD(press, "dialog/button: presses it, or an item of a menu; activates the line of a list", ByHand("press", Press))
QOR_WORD(set, "dialog/editor value: types it", ByHand("set", Set))
QOR_WORD(check, "dialog/button [1|0]: checks it, or not", ByHand("check", Check))
QOR_WORD(line, "dialog/list [line …]: selects these lines, or chooses one of a combo or a tab", ByHand("line", Line))
