// The commands that open the windows for movies. Each records the current viewer and closes on its own.
#include <algorithm>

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

// A viewer has one window of each kind. One whose viewer is gone may still tell of its movie, until the next one opens.
template <class Window>
static void OpenRecordingWindow(const char* name) {
  struct Open {
    qor::Weak<QORViewer> viewer;
    qor::Weak<QORDialog> window;
  };

  static std::vector<Open> all;
  for (Open& one : all)
    if (!one.viewer && one.window) one.window->RequestDelayedDestruction();
  std::erase_if(all, [](Open& one) { return !one.viewer || !one.window || !one.window->IsShown(); });
  QORViewer* viewer = QORViewer::GetCurrentViewer();
  if (std::ranges::any_of(all, [&](Open& one) { return one.viewer == viewer; })) return;
  auto* window = new Window(QORApplicationFrame::GetFrame()->GetMainWindow(), name, viewer);
  all.push_back({viewer, window});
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
