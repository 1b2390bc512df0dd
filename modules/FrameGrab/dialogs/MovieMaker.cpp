#include "FrameGrab/dialogs/MovieMaker.h"

#include <algorithm>
#include <cmath>

#include "FrameGrab/dialogs/FrameGrabConfigureDialog.h"
#include "ReelCore/paths.h"
#include "commands/history/turn.h"
#include "panels/QORDlgNotify.h"
#include "system/catalogs.h"
#include "system/files.h"

MovieMaker::MovieMaker(QORDlgDialog& window, QORViewer* given, MovieSettings& settings)
    : window(window), settings(settings), manager(std::make_unique<FrameGrabManager>(given)) {
  SetViewer(given);
}

void MovieMaker::SetViewer(QORViewer* given) {
  if (given && given != viewer)  // it may go before the window, with its document; what was recorded is kept
    qor::Turn::Get().WhenGone(given, [this, there = qor::Weak<QORDlgDialog>(&window)] {
      if (!there || viewer) return;
      if (HasMovie()) Stop();
      DisableVideoMode();
    });
  viewer = given;
}

QORUnicodeString MovieMaker::FindText(const char* catalog, const char* key, const char* otherwise) {
  QORUnicodeString parameter = otherwise;
  QORUnicodeString text = QORMsgCatalog::BuildMessage(catalog, key, &parameter, 1, otherwise);
  return text.IsEmpty() ? QORUnicodeString(otherwise) : text;
}

// ---- settings

VideoSettingsDialog* MovieMaker::MakeSettings(const QORString& name) {
  return new FrameGrabConfigureDialog(window.GetParent(), name, manager.get());
}

void MovieMaker::OpenSettings() {
  if (settingsDialog) return;
  settingsDialog = MakeSettings("VideoConfigureDialog");
  settingsDialog->SetFather(&window);
  auto cancel = [this](QORCommand*, QORNotification*, void*) { cb_CancelOptionsDialog(); };
  window.Hear(settingsDialog, settingsDialog->GetWindowCloseNotification(), cancel);
  window.Hear(settingsDialog, settingsDialog->GetCancelNotification(), cancel);
  window.Hear(settingsDialog, settingsDialog->GetOKNotification(),
              [this](QORCommand*, QORNotification*, void*) { cb_CloseOptionsDialog(); });
  settingsDialog->SetVisibility(QORDialog::Shown);
}

// A movie that is being recorded keeps its own settings.
void MovieMaker::cb_CloseOptionsDialog() {
  bool accepted = !HasMovie() && GetConfigParameters();
  cb_CancelOptionsDialog();
  if (accepted) Accepted();
}

// The dialog ends itself.
void MovieMaker::cb_CancelOptionsDialog() {
  window.RemoveAnalyseNotificationCB(settingsDialog);
  settingsDialog = nullptr;
}

int MovieMaker::GetConfigParameters() {
  movieFile = GetMovieFileName();
  bool accepted = !movieFile.IsEmpty();
  if (!accepted) movieFile = settings._defaultMovieName;
  movieName = settings._videoFileName;
  rate = settings._rate;
  formatIndex = settings._ixMovieFormat;
  return accepted;
}

QORUnicodeString MovieMaker::GetMovieFileName() {
  QORUnicodeString path = settings._defaultDir + settings._videoFileName;
  if (path.IsEmpty()) path = settings._defaultMovieName;  // nobody has opened the settings
  const char* directory = settings._defaultDir.IsEmpty() ? "." : settings._defaultDir.ConvertToChar();
  bool guarded = QORFileAccess(path, QORFileExists) == 0 && QORFileAccess(path, QORFileWritable) != 0;
  if (!guarded && QORFileAccess(directory, QORFileWritable) == 0) return path;
  QORUnicodeString parameter;
  ShowError("CannotRecordVideoToFile",
            window.GetResourceValueFromKey("CannotRecordVideoToFile.Ptext",
                                           "Cannot Recording Video to file :" + path + "\nFile access protected",
                                           &parameter, 1),
            "Video Recording");
  return "";
}

// ---- the movie

// "demo-2" is the second "demo"; one without a number is the first.
static std::pair<std::string, int> SplitNumber(const std::string& name) {
  const std::size_t dash = name.find_last_not_of("0123456789"), digits = name.size() - dash - 1;
  if (dash == name.npos || name[dash] != '-' || !digits || digits > 6) return {name, 1};
  return {name.substr(0, dash), std::stoi(name.substr(dash + 1))};
}

// No movie replaces an earlier one unasked: the next one of its name gets a number.
void MovieMaker::TakeFreeName() {
  QORUnicodeString suffix = GetExtensionFromFile(movieFile).Characters(), start = movieFile;
  if (suffix == ".") {
    QORListValQORUnicodeString formats, suffixes;
    manager->GetVideoFormats(formats, suffixes);
    suffix = formatIndex >= 1 && formatIndex <= suffixes.Size() ? suffixes[formatIndex] : suffixes.First();
  } else {
    start = GetFileWithoutExtension(movieFile, '.');
  }
  if (MovieSettings::IsTaken(start, suffix)) {
    const auto [name, number] = SplitNumber(start.ToUtf8());
    int next = number + 1;
    while (MovieSettings::IsTaken((name + "-" + std::to_string(next)).c_str(), suffix)) ++next;
    start = name + "-" + std::to_string(next);
  }
  movieFile = start + suffix;
  QORString directory, name;
  QORSplitPath(movieFile, directory, name);
  movieName = name.Characters();
  if (!settings._videoFileName.IsEmpty()) settings._videoFileName = movieName;  // so people know which one is theirs
}

bool MovieMaker::StartMovie(int width, int height) {
  frameWidth = width;
  frameHeight = height;
  manager->CreateScene(viewer);
  if (!(movieFile == " ")) TakeFreeName();
  if (!(movieFile == " ") && manager->StartRecording(movieFile, formatIndex, rate, width, height) != E_FAIL)
    return true;
  manager->DeleteScene();
  ShowNotRecorded();
  return false;
}

// The mean of all pixels that come together in one, so that no thin line is lost.
static QORPixelImage Scale(const QORPixelImage& image, int width, int height) {
  QORPixelImage scaled(width, height, image.GetFormat());
  for (int y = 0; y < height; ++y)
    for (int x = 0; x < width; ++x) {
      int left = x * image.GetWidth() / width, right = std::max((x + 1) * image.GetWidth() / width, left + 1);
      int low = y * image.GetHeight() / height, high = std::max((y + 1) * image.GetHeight() / height, low + 1);
      for (int i = 0; i < image.GetBytesPerPixel(); ++i) {
        int sum = 0;
        for (int row = low; row < high; ++row)
          for (int column = left; column < right; ++column) sum += image.GetPixel(column, row)[i];
        scaled.GetPixel(x, y)[i] = static_cast<unsigned char>(sum / ((right - left) * (high - low)));
      }
    }
  return scaled;
}

// As large as it fits into the size, in its middle.
static std::unique_ptr<QORPixelImage> FitInto(int width, int height, const QORPixelImage& image) {
  double scale = std::min(double(width) / image.GetWidth(), double(height) / image.GetHeight());
  int w = std::max(int(std::lround(scale * image.GetWidth())), 1);
  int h = std::max(int(std::lround(scale * image.GetHeight())), 1);
  return std::unique_ptr<QORPixelImage>(Scale(image, w, h).Extract((w - width) / 2, (h - height) / 2, width, height));
}

// All frames of a movie have one size, also when the user makes a window larger or smaller.
bool MovieMaker::AddFrame(QORPixelImage& image) {
  bool fits = image.GetWidth() == frameWidth && image.GetHeight() == frameHeight;
  std::unique_ptr<QORPixelImage> fitted = fits ? nullptr : FitInto(frameWidth, frameHeight, image);
  if (manager->AddImageFrame(fitted ? fitted.get() : &image) != E_FAIL) return true;
  ErrorOnVideoCapture();
  return false;
}

bool MovieMaker::EndMovie() {
  if (!HasMovie()) return true;
  HRESULT ended = manager->StopRecording();
  manager->DeleteScene();
  return ended != E_FAIL;
}

// ---- boxes

void MovieMaker::ErrorOnVideoCapture() {
  errorStop = 1;
  Stop();
  errorStop = 0;
  ShowError(
      "ErrorVideoCapture",
      window.GetResourceFromKey("ErrorVideoCapture.Ptext", "Error during frame capture :\nVideo recording is stopped"),
      window.GetResourceFromKey("ErrorVideoCapture.Title", "Error"));
}

void MovieMaker::ShowNotRecorded() {
  QORUnicodeString text = "Cannot Recording Video to file " + movieFile + "\n" + manager->OnError("Error :");
  ShowError("CannotRecordVideoToFile",
            window.GetResourceValueFromKey("CannotRecordVideoToFile.Ptext", text, &movieFile, 1), "Error");
}

void MovieMaker::ShowError(const char* name, const QORUnicodeString& text, const QORUnicodeString& title) {
  QORDlgNotify(&window, name, QORDlgNotify::Error).DisplayBlocked(text, title);
}
