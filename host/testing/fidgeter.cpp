// Somebody whose hand is never still, at a real screen: he presses, drags and lets go wherever he likes, while other
// buttons, keys, menus and windows come between. Afterwards nothing may hang on the mouse, and the document is as it
// was, or one step away from it, which Undo takes back: a drag that Escape ended leaves no step at all.
#include <unistd.h>

#include <QApplication>
#include <QMainWindow>
#include <QThread>
#include <cstdio>
#include <cstring>
#include <fstream>
#include <iostream>
#include <random>
#include <thread>

#include "commands/dialogs/QORCommandStack.h"
#include "commands/frame/QORApplication.h"
#include "commands/frame/QORFrmEditor.h"
#include "commands/headers/QORCommandHeader.h"
#include "commands/history/turn.h"
#include "commands/scenarios/driver.h"
#include "commands/selection/mouse.h"
#include "features/records/Document.h"
#include "features/records/Session.h"
#include "host/testing/description.h"
#include "scene/Picked.h"
#include "scene/viewers/QORViewer.h"
#include "tree/QORNavigBox.h"
#include "window/Desk.h"

namespace {
constexpr unsigned longestGesture = 120;  // seconds; whatever takes longer hangs

class Fidgeter {
 public:
  Fidgeter(qor::Driver& driver, unsigned seed)
      : driver(driver), random(seed), tool(popen("xdotool - >/dev/null 2>&1", "w")) {}

  ~Fidgeter() { pclose(tool); }

  void Work(int gestures) {
    for (int i = 0; i < gestures; ++i) {
      alarm(longestGesture);
      Calm();
      if (!Below(4)) Prepare();
      std::string before = Ask([] { return DescribeAll(); });
      bool givenUp = Gesture();
      Check(before, givenUp);
    }
    Calm();
    alarm(0);
  }

  int GetFaults() const { return faults; }

 private:
  int Below(std::size_t end) { return int(random() % end); }

  // Amid its work, the program shows how far it is; only afterwards, or when it asks something, it hears people.
  static bool Listens() { return !qor::Turn::Get().ServesUser() || QApplication::activeModalWidget(); }

  // In the thread of the program, which works for him as for anybody.
  template <class Work>
  static std::invoke_result_t<Work> Ask(Work&& work) {
    std::invoke_result_t<Work> answer{};
    bool heard = false;
    auto hear = [&] {
      heard = Listens();
      if (heard) answer = work();
    };
    while (QMetaObject::invokeMethod(qApp, hear, Qt::BlockingQueuedConnection), !heard)
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
    return answer;
  }

  void Hand(const std::string& what) {
    std::cout << "  " << what << std::endl;
    std::fprintf(tool, "%s\n", what.c_str());
    std::fflush(tool);
    std::this_thread::sleep_for(std::chrono::milliseconds(10 + Below(20)));
  }

  void Complain(const std::string& what) {
    ++faults;
    std::cout << "FAULT " << what << std::endl;
  }

  template <class Condition>
  static bool Await(Condition&& holds) {
    for (int i = 0; i < 500; ++i) {
      if (Ask(holds)) return true;
      std::this_thread::sleep_for(std::chrono::milliseconds(10));
    }
    return false;
  }

  // Menus, boxes and panels are closed, and no command waits.
  static bool IsCalm() {
    bool isOpen = QApplication::activePopupWidget() || QApplication::activeModalWidget();
    for (QWidget* window : QApplication::topLevelWidgets())
      isOpen |= window->isVisible() && window != qor::Desk::Get()->GetMainWindow();
    QORCommandHeader* running = qor::CurrentCommands().GetRunningHeader();
    return !isOpen && running && running->GetIdentifier() == "SelectHeader";
  }

  void Calm() {
    for (int i = 0; i < 20 && !Ask(IsCalm); ++i) {
      Hand("key Escape");
      if (i > 5)
        Ask([] {
          for (QWidget* window : QApplication::topLevelWidgets())
            if (window->isVisible() && window != qor::Desk::Get()->GetMainWindow()) return window->close();
          return false;
        });
    }
  }

  // What there is to take hold of changes from time to time.
  void Prepare() {
    static const std::vector<std::vector<const char*>> ways = {
        {"view corner"},
        {"view top"},
        {"activate Pair", "select Pair\\Block.1", "start EditTranslation"},
        {"activate Pair\\Block.1\\Block"},
        {"activate Pair\\Block.1\\Block\\PartBody\\Sketch.1", "view top"},
        {"activate Pair", "doubleclick Pair\\Cameras\\Camera.1"},
        {"start NewWindow"}};
    for (const char* line : ways[Below(ways.size())]) {
      std::cout << line << std::endl;
      Ask([&] { return driver.Do(line); });
    }
    Ask([] {
      QORApplication::MainApplication()->Idle();
      return true;
    });
  }

  static QRect PlaceOf(QORDialog* shown) {
    qor::Mirror* mirror = shown ? qor::Desk::Get()->Find(shown) : nullptr;
    return mirror ? QRect(mirror->widget->mapToGlobal(QPoint()), mirror->widget->size()) : QRect();
  }

  // Mostly in the picture, there mostly on something.
  QPoint AnyPlace() {
    return Ask([this] {
      QRect area = qor::Desk::Get()->GetMainWindow()->frameGeometry();
      QORViewer* viewer = QORViewer::GetCurrentViewer();
      if (int where = Below(10); where > 3)
        area = PlaceOf(viewer);
      else if (where > 0)
        area = PlaceOf(QORNavigBox::GetCurrentNavigBox());
      QPoint place;
      for (int i = 0; i < 8; ++i) {
        place = area.topLeft() + QPoint(Below(std::max(area.width(), 1)), Below(std::max(area.height(), 1)));
        QPoint inside = place - PlaceOf(viewer).topLeft();
        if (viewer && viewer->Pick(float(inside.x()), float(PlaceOf(viewer).height() - inside.y())).reps) break;
      }
      return place;
    });
  }

  void MoveTo(const QPoint& place) { Hand("mousemove " + std::to_string(place.x()) + " " + std::to_string(place.y())); }

  // True when he gave the drag up himself.
  bool Disturb() {
    static const char* const ways[] = {"key Escape",   "click 3",    "click 2",       "click 4",     "key ctrl+z",
                                       "key ctrl+y",   "key alt+f",  "key Menu",      "mousedown 3", "mouseup 3",
                                       "keydown ctrl", "keyup ctrl", "keydown shift", "keyup shift"};
    if (!Below(8)) {
      std::cout << "  resizes the window" << std::endl;
      QSize size(700 + Below(500), 500 + Below(250));
      Ask([&] {
        qor::Desk::Get()->GetMainWindow()->resize(size);
        return true;
      });
      return false;
    }
    if (!Below(10) && Ask([] { return QORFrmEditor::GetCurrentEditor()->GetWindows().size() > 1; })) {
      Hand("key ctrl+w");
      return true;  // what he held is put back, as the window goes
    }
    const char* way = ways[Below(std::size(ways))];
    bool turnsHistory = std::strchr("zy", way[std::strlen(way) - 1]);
    if (turnsHistory && !Ask(qor::IsMouseHeld)) return false;  // that would be a step of its own
    Hand(way);
    return way == std::string("key Escape");
  }

  bool Gesture() {
    bool givenUp = false;
    QPoint at = AnyPlace();
    MoveTo(at);
    Hand("mousedown 1");
    Await([] { return QGuiApplication::mouseButtons() != Qt::NoButton; });  // else it may come after all is checked
    for (int i = Below(6); i >= 0; --i) {
      at = Below(3) ? at + QPoint(Below(41) - 20, Below(41) - 20) : AnyPlace();
      MoveTo(at);
      if (!Below(4)) givenUp |= Disturb();
    }
    for (const char* let : {"mouseup 1", "mouseup 3", "keyup ctrl", "keyup shift"}) Hand(let);
    return givenUp;
  }

  void Check(const std::string& before, bool givenUp) {
    // The toolkit may miss how another button than the left one comes up, over a menu that closes just then.
    if (!Await([] { return QGuiApplication::mouseButtons() == Qt::NoButton; }) &&
        Ask([] { return bool(QGuiApplication::mouseButtons() & Qt::LeftButton); }))
      return Complain("the button stays down");
    Calm();
    if (!Await([] { return !qor::IsMouseHeld(); })) return Complain("something hangs on the mouse");
    std::string after = Ask([] { return DescribeAll(); });
    if (after == before) return;
    std::cout << "  changes" << Difference(before, after) << std::endl;
    if (givenUp) return Complain("a drag that was given up left this behind");
    auto play = [this](const char* line) { return Ask([&] { return driver.Do(line); }); };
    if (!play("undo")) return Complain("this cannot be undone");
    std::string undone = Ask([] { return DescribeAll(); });
    if (undone != before) return Complain("undo leaves" + Difference(before, undone));
    if (Below(2) && (!play("redo") || Ask([] { return DescribeAll(); }) != after)) Complain("redo fails");
  }

  qor::Driver& driver;
  std::mt19937 random;
  std::FILE* tool;
  int faults = 0;
};
}  // namespace

int main(int count, char** arguments) {
  if (count != 4) {
    std::cerr << "usage: fidgeter BEGINNING.scenario SEED GESTURES\n";
    return 2;
  }
  qor::Driver driver(std::cout);
  std::ifstream script(arguments[1]);
  if (!driver.Play(script, arguments[1])) return 1;
  qor::Desk desk;
  Fidgeter fidgeter(driver, unsigned(std::atoi(arguments[2])));
  std::thread person([&] {
    fidgeter.Work(std::atoi(arguments[3]));
    QMetaObject::invokeMethod(qApp, [] { QORApplication::MainApplication()->Quit(); });
  });
  desk.Run();
  person.join();
  return fidgeter.GetFaults() ? 1 : 0;
}
