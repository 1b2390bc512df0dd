// The commands that open the windows for movies. Each records the current viewer and closes on its own.
#include "FrameGrab/dialogs/FrameGrabDialog.h"
#include "FrameGrab/dialogs/FrameGrabDialog2.h"
#include "FrameGrab/dialogs/QORMMediaTurnTableDialog.h"
#include "commands/frame/QORApplicationFrame.h"
#include "commands/workshops/factory.h"

// Shows in the status line of the frame what the recorders tell.
struct RecordingStatus : QOREventSubscriber {
  void Listen() {
    FrameGrabManager* manager = FrameGrabManager::GetInstance();
    if (manager && !IsSubscribed(this, manager, FrameGrabManager::SendMessageW()))
      AddCallback(manager, FrameGrabManager::SendMessageW(), &RecordingStatus::Show);
  }

  void Show(const char*, void*, QORNotification*, void*, long) {
    if (auto* frame = QORApplicationFrame::GetFrame()) frame->SetMessage(FrameGrabManager::GetMessageW());
  }
};

static void ShowRecordingStatus() {
  static RecordingStatus status;
  status.Listen();
}

template <class Window>
static void OpenRecordingWindow(const char* name) {
  auto* window = new Window(QORApplicationFrame::GetFrame()->GetMainWindow(), name, QORViewer::GetCurrentViewer());
  window->SetVisibility(QORDialog::Shown);
  ShowRecordingStatus();
}

static const struct {
  const char* header;
  void (*open)(const char* name);
} recordingWindows[] = {{"MovieToolbar", OpenRecordingWindow<FrameGrabDialog>},
                        {"MovieRecorder", OpenRecordingWindow<FrameGrabDialog2>},
                        {"TurnTable", OpenRecordingWindow<QORMMediaTurnTableDialog>}};

class QORRecordingCommand : public QORCommand {
 public:
  explicit QORRecordingCommand(QORString* what) : QORCommand(nullptr, *what) {
    RequestDelayedDestruction();
    for (const auto& [header, open] : recordingWindows)
      if (*what == header) open(header);
  }
};
QOR_COMMAND(QORRecordingCommand, QORString*)
