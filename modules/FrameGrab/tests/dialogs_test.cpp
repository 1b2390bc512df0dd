// The settings of movies, and recorders that are used together. What one recorder does is told by the scenarios.
#include "FrameGrab/dialogs/FrameGrabConfigureDialog.h"
#include "FrameGrab/dialogs/FrameGrabConfigureDialog2.h"
#include "FrameGrab/dialogs/FrameGrabDialog.h"
#include "FrameGrab/dialogs/FrameGrabDialog2.h"
#include "FrameGrab/dialogs/QORMMediaTurnTableDialog.h"
#include "commands/frame/boxes.h"
#include "commands/scenarios/driver.h"
#include "movies/testing/Studio.h"
#include "panels/DialogCommand.h"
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
  EXPECT_EQ(Read("vPathname"), folder + "\\");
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
  EXPECT_EQ(preview->GetImage().GetPixel(50, 50)[1], 0);
  Play("check Settings/Area\nexpect sensitive Settings/Select 1\ncheck Settings/Viewer");
  EXPECT_EQ(grabber.GetGrabMode(), GrabViewer);
  EXPECT_NE(preview->GetImage().GetPixel(50, 50)[1], 0);
  Play("expect sensitive Settings/Select 0\nexpect sensitive Settings/TimerSpinner 0\ncheck Settings/TimerEvent");
  Play("set Settings/TimerSpinner 250\npress Settings/OK");
  Open<FrameGrabConfigureDialog2>(&grabber);
  Play("expect panel Settings/TimerEvent 1\nexpect panel Settings/TimerSpinner \"250 ms\"");
}
