// The settings of movies, and recorders that are used side by side. What each does alone is told by the scenarios.
#include "FrameGrab/dialogs/FrameGrabConfigureDialog.h"
#include "FrameGrab/dialogs/FrameGrabConfigureDialog2.h"
#include "FrameGrab/dialogs/FrameGrabDialog.h"
#include "FrameGrab/dialogs/FrameGrabDialog2.h"
#include "FrameGrab/dialogs/QORMMediaTurnTableDialog.h"
#include "commands/frame/boxes.h"
#include "commands/scenarios/driver.h"
#include "movies/AviMovie.h"
#include "movies/testing/Studio.h"
#include "panels/main_window.h"
#include "scene/QORNavigation3DViewer.h"

struct Dialogs : Studio {
  Dialogs() {
    FrameGrabConfigureDialog::GetSettings() = {};
    FrameGrabConfigureDialog2::GetSettings() = {};
    std::filesystem::current_path(folder);
  }

  ~Dialogs() override { std::filesystem::current_path("/"); }

  void Play(const std::string& script) {
    std::istringstream lines(script);
    EXPECT_TRUE(driver.Play(lines, "test")) << std::exchange(log, std::ostringstream()).str();
  }

  std::string Read(const char* widget) {
    return QORDialog::FindAnywhere((std::string("Settings/") + widget).c_str())->GetShownValue().ToUtf8();
  }

  template <class Form, class... Grabber>
  void Open(Grabber... grabber) {
    (new Form(window, "Settings", &manager, grabber...))->SetVisibility(QORDialog::Shown);
  }

  std::ostringstream log;
  qor::Driver driver{log};
  QORDialog* window = qor::MainWindow();
  QORNavigation3DViewer* viewer = new QORNavigation3DViewer(window, "View", 0, 64, 48);
  FrameGrabManager manager{viewer};
};

TEST_F(Dialogs, NamesOfMoviesFollowTheirFormatAndTheirNumber) {
  Open<FrameGrabConfigureDialog>();
  EXPECT_EQ(Read("Editor"), "movie00000.avi");
  EXPECT_EQ(Read("vPathname"), folder + "/");
  Play("check Settings/SeqNumberMode 0");
  EXPECT_EQ(Read("Editor"), "Movie.avi");

  const struct {
    const char *typed, *name, *directory;
  } cases[] = {
      {"take1", "take1.avi", ""},
      {"take1.mpg", "take1.avi", ""},
      {"take1.avi", "take1.avi", ""},
      {".hidden", ".hidden.avi", ""},
      {"D:\\clips\\demo.mov", "demo.avi", "D:\\clips\\"},
      {"/tmp/", "demo.avi", "/tmp/"},
      {"/a/directory/whose/name/is/much/longer/than/forty/letters/x", "x.avi",
       "/a/directory/whose/name/is/much/longer/than/forty/letters/"},
  };

  for (const auto& [typed, name, directory] : cases) {
    Play(std::string("set Settings/Editor ") + typed);
    QORUnicodeString found;
    FrameGrabConfigureDialog::GetCurrentMovieName(found);
    EXPECT_EQ(found, name);
    FrameGrabConfigureDialog::GetCurrentMoviePath(found);
    EXPECT_TRUE(!*directory || found == directory) << found.ToUtf8();
  }
  EXPECT_EQ(Read("vPathname").size(), 40u);

  Play("line Settings/VideoFileTypeCombo \"Still Image Capture\"");
  EXPECT_EQ(Read("Editor"), "x.jpg");
  Play("check Settings/SeqNumberMode\nset Settings/scaleSpin 12\npress Settings/OK");
  EXPECT_EQ(FrameGrabConfigureDialog::GetCurrentRate(), 12);

  Open<FrameGrabConfigureDialog>();
  EXPECT_EQ(Read("Editor"), "movie00001.jpg");
  Play("set Settings/Editor own\nline Settings/VideoFileTypeCombo 0");
  EXPECT_EQ(Read("Editor"), "own.avi");
  Play("line Settings/VideoFileTypeCombo 1\nset Settings/scaleSpin 30\npress Settings/Cancel");
  EXPECT_EQ(FrameGrabConfigureDialog::GetCurrentRate(), 12);
  EXPECT_EQ(FrameGrabConfigureDialog::GetCurrentIndexMovie(), 3);
  QORUnicodeString name;
  FrameGrabConfigureDialog::GetCurrentMovieName(name);
  EXPECT_EQ(name, "movie00000.jpg");
}

TEST_F(Dialogs, AChosenFileEndsTheNumbering) {
  Open<FrameGrabConfigureDialog>();
  Play(R"(
press Settings/FileName
set Settings/FileDialog other.avi
press Settings/FileDialog/Cancel
expect panel Settings/Editor movie00000.avi
press Settings/FileName
set Settings/FileDialog /tmp/other.avi
press Settings/FileDialog/OK
expect panel Settings
expect panel Settings/Editor other.avi
expect panel Settings/SeqNumberMode 0
expect panel Settings/vPathname /tmp/
press Settings/OK
)");
  EXPECT_EQ(FrameGrabConfigureDialog::GetSettings()._currentCountFilename, 0);
}

TEST_F(Dialogs, TheRegionIsShownBeforeItIsRecorded) {
  QORMMediaXGrab grabber(QORApplication::MainApplication(), viewer);
  viewer->SetBackground(10, 200, 30);
  Open<FrameGrabConfigureDialog2>(&grabber);
  auto* preview = dynamic_cast<QORViewer*>(QORDialog::FindAnywhere("XGrabiewer"));
  EXPECT_EQ(preview->GetImage().GetPixel(50, 50)[1], 200);
  viewer->SetBackground(10, 100, 30);
  Play("check Settings/Area\nexpect sensitive Settings/Select 1\ncheck Settings/Viewer");
  EXPECT_EQ(grabber.GetGrabMode(), GrabViewer);
  EXPECT_EQ(preview->GetImage().GetPixel(50, 50)[1], 100);
  Play("expect sensitive Settings/Select 0\nexpect sensitive Settings/TimerSpinner 0\ncheck Settings/TimerEvent");
  Play("set Settings/TimerSpinner 250\npress Settings/OK");
  Open<FrameGrabConfigureDialog2>(&grabber);
  Play("expect panel Settings/TimerEvent 1\nexpect panel Settings/TimerSpinner \"250 ms\"");
}

// Two recorders of one viewer under random hands. Each movie must have the frames that were counted.
struct Hands : Dialogs {
  struct Recorder {
    std::string name;
    std::function<QORDialog*()> open;
    bool ticks;  // takes a frame each 100 ms, else with each drawing
    QORDialog* window = nullptr;

    enum { Stopped, Recording, Paused } state = Stopped;

    std::string file = {};
    unsigned frames = 0;
  };

  int Press(const Recorder& recorder, const char* button) { return recorder.window->Find(button)->UserPress(); }

  void CheckMovie(Recorder& recorder) {
    if (recorder.state == Recorder::Stopped) return;
    recorder.state = Recorder::Stopped;
    qor::AviMovie movie;
    ASSERT_EQ(movie.Open(recorder.file.c_str()), qor::MovieDone) << recorder.file;
    EXPECT_EQ(movie.GetInfo().length, recorder.frames) << recorder.file;
  }

  void Record(Recorder& recorder, bool agree, bool busy) {
    EXPECT_EQ(Press(recorder, "Record"), recorder.state != Recorder::Recording);
    if (recorder.state != Recorder::Stopped) return (void)(recorder.state = Recorder::Recording);
    QORDialog* settings = QORDialog::FindAnywhere("VideoConfigureDialog");
    recorder.file = settings->Find("Editor")->GetShownValue().ToUtf8();
    if (auto* timer = settings->Find("TimerEvent")) {
      timer->UserCheck(1);
      settings->Find("TimerSpinner")->UserType("100");
    }
    auto& boxes = qor::GetScriptedBoxes().shown;
    std::size_t before = boxes.size();
    settings->Find(agree ? "OK" : "Cancel")->UserPress();
    EXPECT_EQ(boxes.size() - before, std::size_t(agree && busy));
    if (agree && !busy) recorder.state = Recorder::Recording;
    recorder.frames = 0;
  }
};

TEST_F(Hands, RecordersDoNotLoseFramesOfEachOther) {
  setenv("TMPDIR", folder.c_str(), 1);
  Recorder all[] = {{"Bar", [&] { return new FrameGrabDialog(window, "Bar", viewer); }, false},
                    {"Box", [&] { return new FrameGrabDialog2(window, "Box", viewer); }, true}};
  for (int seed = 0; seed < 20; ++seed) {
    std::srand(seed);
    SCOPED_TRACE(seed);
    for (int step = 0; step < 120 && !HasFailure(); ++step) {
      int which = std::rand() % 2, action = std::rand() % 8;
      Recorder &one = all[which], &other = all[1 - which];
      if (!one.window) {
        one.window = one.open();
        one.window->SetVisibility(QORDialog::Shown);
      }
      if (action < 2) {
        Record(one, action, other.state != Recorder::Stopped);
      } else if (action == 2) {
        EXPECT_EQ(Press(one, "Pause"), one.state == Recorder::Recording);
        if (one.state == Recorder::Recording) one.state = Recorder::Paused;
      } else if (action == 3) {
        EXPECT_EQ(Press(one, "Stop"), one.state != Recorder::Stopped);
        CheckMovie(one);
      } else if (action == 4 && step % 3 == 0) {
        Press(one, "Close");
        one.window = nullptr;
        CheckMovie(one);
      } else {
        action % 2 ? viewer->Draw() : QORApplication::MainApplication()->Advance(300);
        for (Recorder& each : all)
          if (each.state == Recorder::Recording && each.ticks != bool(action % 2)) each.frames += each.ticks ? 3 : 1;
      }
    }
  }
  unsetenv("TMPDIR");
  EXPECT_GT(std::distance(std::filesystem::directory_iterator(folder), {}), 50) << "movies";
}
