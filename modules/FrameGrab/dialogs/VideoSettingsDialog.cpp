#include "FrameGrab/dialogs/VideoSettingsDialog.h"

#include <cmath>

#include "ReelCore/paths.h"
#include "commands/history/QORRecord.h"
#include "panels/QORDlgNotify.h"
#include "system/files.h"

VideoSettingsDialog::VideoSettingsDialog(QORDialog* parent, const QORString& name, FrameGrabManager* manager,
                                         MovieSettings& settings)
    : QORDlgDialog(parent, name, WithOK | WithCancel), manager(manager), settings(settings) {
  if (manager) manager->GetVideoFormats(formats, suffixes);
}

void VideoSettingsDialog::SetDefaults(const QORUnicodeString& movieName, const QORUnicodeString& directory) {
  if (!settings._firstTime) return;
  settings._firstTime = 0;
  settings._defaultMovieName = movieName;
  SetMovieName(settings._defaultMovieName);
  settings._defaultDir = directory;
}

QORUnicodeString VideoSettingsDialog::GetCurrentDirectoryW(const QORUnicodeString& otherwise) {
  const char* forRecords = std::getenv("BXL_TSR_TMP");
  bool recorded = QORRecord::GetMain()->IsReplay() || QORRecord::GetMain()->IsCapture();
  return QORGetValidDirectory(recorded && forRecords ? forRecords : otherwise.ConvertToChar());
}

// ---- controls

static constexpr int Stretched = QORDlgCell::Left | QORDlgCell::Right | QORDlgCell::Top;

QORDlgFrame* VideoSettingsDialog::BuildVideoType(QORDialog* parent) {
  auto* frame = new QORDlgFrame(parent, "VideoType");
  (new QORDlgLabel(frame, "Format"))->SetCell({0, 0});
  formatCombo = new QORDlgCombo(frame, "VideoFileTypeCombo");
  formatCombo->SetCell({0, 1});
  int width = 3;
  for (const QORUnicodeString& format : formats) {
    formatCombo->SetLine(format);
    width = std::max(width, format.GetLengthInChar());
  }
  formatCombo->SetVisibleTextWidth(width);
  formatCombo->SetSelect(settings._ixMovieFormat - 1);
  auto* blank = new QORDlgLabel(frame, "Blank");
  blank->SetTitle("   ");
  blank->SetCell({1, 0});
  AddAnalyseNotificationCB(formatCombo, formatCombo->GetModifyNotification(),
                           &VideoSettingsDialog::cb_ChangeVideoFormat);
  return frame;
}

void VideoSettingsDialog::BuildVideoIdent(QORDialog* parent) {
  auto* frame = new QORDlgFrame(parent, "videoIdent");
  auto* path = new QORDlgFrame(frame, "videoPath");
  (new QORDlgLabel(path, "Pathname"))->SetCell({0, 0});
  directoryLabel = new QORDlgLabel(path, "vPathname");
  directoryLabel->SetCell({0, 1, 1, 2, Stretched});
  (new QORDlgLabel(path, "Name"))->SetCell({1, 0});
  nameEditor = new QORDlgEditor(path, "Editor");
  nameEditor->SetVisibleTextWidth(formatCombo->GetVisibleTextWidth());
  nameEditor->SetCell({1, 1, 1, 1, Stretched});
  fileButton = new QORDlgPushButton(path, "FileName");
  fileButton->SetCell({1, 2});
  numbering = new QORDlgCheckButton(new QORDlgFrame(frame, "videoSeq"), "SeqNumberMode");
  numbering->SetState(settings._oldAddSeqNumberState);
  ShowDirectory();
  AddAnalyseNotificationCB(nameEditor, nameEditor->GetModifyNotification(), &VideoSettingsDialog::cb_EditFileName);
  AddAnalyseNotificationCB(fileButton, fileButton->GetActivateNotification(), &VideoSettingsDialog::cb_FileName);
  AddAnalyseNotificationCB(numbering, numbering->GetModifyNotification(), &VideoSettingsDialog::cb_AddSeqNumberToFile);
}

QORDlgFrame* VideoSettingsDialog::BuildMovieSetup(QORDialog* parent) {
  auto* frame = new QORDlgFrame(parent, "MovieSetup");
  (new QORDlgLabel(frame, "Rate"))->SetCell({0, 0});
  rateSpinner = new QORDlgSpinner(frame, "scaleSpin");
  rateSpinner->SetFormat("%2.0f");
  rateSpinner->SetRange(1, 100, 20);
  rateSpinner->SetVisibleTextWidth(3);
  rateSpinner->SetValue(settings._rate);
  rateSpinner->SetCell({0, 1});
  auto* compressor = new QORDlgPushButton(frame, "CompressorSetup");
  compressor->SetCell({1, 0, 1, 2});
  AddAnalyseNotificationCB(rateSpinner, rateSpinner->GetModifyNotification(), &VideoSettingsDialog::cb_ChangeRate);
  AddAnalyseNotificationCB(compressor, compressor->GetActivateNotification(), &VideoSettingsDialog::cb_CompressorSetup);
  return frame;
}

void VideoSettingsDialog::Begin() {
  AddAnalyseNotificationCB(this, GetOKNotification(), &VideoSettingsDialog::cb_OK);
  AddAnalyseNotificationCB(this, GetCancelNotification(), &VideoSettingsDialog::cb_CANCEL);
  AddAnalyseNotificationCB(this, GetWindowCloseNotification(), &VideoSettingsDialog::cb_CANCEL);
  before = settings;
  unnumberedName = settings._videoFileName;
  settings.AwaitsTypedMovie() ? SetMovieName(settings._videoFileName) : ProposeName();
  SetCurrentIndexMovie(settings._ixMovieFormat);
}

void VideoSettingsDialog::ProposeName() {
  if (settings._videoFileName.IsEmpty()) settings._videoFileName = settings._defaultMovieName;
  if (numbering->IsOn()) settings._videoFileName = settings.GetNextFileName(GetSuffix());
  SetMovieName(settings._videoFileName);
}

QORUnicodeString VideoSettingsDialog::GetFormat(int index) const {
  return index >= 1 && index <= formats.Size() ? formats[index] : QORUnicodeString();
}

// ---- the file

QORUnicodeString VideoSettingsDialog::GetSuffix() const {
  int format = formatCombo ? formatCombo->GetSelect() + 1 : 1;
  return format >= 1 && format <= suffixes.Size() ? suffixes[format] : QORUnicodeString();
}

// Leaves the bare name, with the right suffix.
void VideoSettingsDialog::SetMovieName(QORUnicodeString& name) {
  QORString directory, bare;
  QORSplitPath(name, directory, bare);
  name = bare.IsNull() ? settings._defaultMovieName : QORUnicodeString(bare.Characters());
  if (int dot = name.SearchSubStringFromEnd("."); dot > 0) name = name.SubString(0, dot);
  name += GetSuffix();
  if (nameEditor) nameEditor->SetText(name);
}

void VideoSettingsDialog::ShowDirectory() {
  constexpr int longest = 40;
  QORUnicodeString directory = settings._defaultDir;
  if (std::string_view(directory).starts_with('/')) directory = qor::NativePath(directory);
  bool fits = directory.GetLengthInChar() <= longest;
  directoryLabel->SetTitle(fits ? directory : QORUnicodeString(resizePath(directory, longest)));
  directoryLabel->SetShortHelp(directory);
  fileButton->SetShortHelp(directory);
}

// The directory of a path with its separator; empty when the path has none.
static QORUnicodeString DirectoryOf(const QORUnicodeString& path, QORUnicodeString& name) {
  QORString directory, bare;
  QORSplitPath(path, directory, bare);
  name = bare.Characters();
  return path.SubString(0, path.GetLengthInChar() - name.GetLengthInChar());
}

void VideoSettingsDialog::cb_EditFileName(QORCommand*, QORNotification*, void*) {
  QORUnicodeString name, directory = DirectoryOf(nameEditor->GetText(), name);
  if (!directory.IsEmpty()) settings._defaultDir = directory;
  if (!name.IsEmpty()) {
    settings._videoFileName = name;
    SetMovieName(settings._videoFileName);
    unnumberedName = settings._videoFileName;
    settings._typedName = GetFileWithoutExtension(unnumberedName, '.');
  }
  ShowDirectory();
}

void VideoSettingsDialog::cb_AddSeqNumberToFile(QORCommand*, QORNotification*, void*) {
  settings._oldAddSeqNumberState = numbering->GetState();
  settings._videoFileName = unnumberedName;
  nameEditor->SetSensitivity(numbering->IsOn() ? Insensitive : Sensitive);
  ProposeName();
}

void VideoSettingsDialog::cb_FileName(QORCommand*, QORNotification*, void*) {
  if (fileDialog) return;
  fileDialog = new QORDlgFile(this, "FileDialog");
  fileDialog->SetTitle("Movie File");
  if (!settings._defaultDir.IsEmpty()) fileDialog->SetDirectory(settings._defaultDir);
  QORUnicodeString pattern = "*" + GetSuffix();
  fileDialog->AddFilter(GetResourceValueFromKey("VideoFiles", "Movie Files " + pattern, &pattern, 1), pattern);
  fileDialog->SetFilterPattern(pattern);
  fileDialog->SetFileName(settings._videoFileName);
  AddAnalyseNotificationCB(fileDialog, fileDialog->GetOKNotification(), &VideoSettingsDialog::cb_DlgFileOK);
  AddAnalyseNotificationCB(fileDialog, fileDialog->GetCancelNotification(), &VideoSettingsDialog::cb_DlgFileCANCEL);
  AddAnalyseNotificationCB(fileDialog, fileDialog->GetWindowCloseNotification(),
                           &VideoSettingsDialog::cb_DlgFileCANCEL);
  fileDialog->SetVisibility(Shown);
}

void VideoSettingsDialog::cb_DlgFileOK(QORCommand*, QORNotification*, void*) {
  QORUnicodeString chosen = fileDialog->GetSelection(), name, directory = DirectoryOf(chosen, name);
  if (!directory.IsEmpty()) settings._defaultDir = directory;
  if (!(name == settings._videoFileName) && numbering->IsOn()) {
    numbering->SetState(QORDlgCheckButton::Off);
    settings._oldAddSeqNumberState = numbering->GetState();
    nameEditor->SetSensitivity(Sensitive);
  }
  settings._videoFileName = name;
  SetMovieName(settings._videoFileName);
  if (!numbering->IsOn()) unnumberedName = settings._videoFileName;
  ShowDirectory();
  cb_DlgFileCANCEL(nullptr, nullptr, nullptr);
}

void VideoSettingsDialog::cb_DlgFileCANCEL(QORCommand*, QORNotification*, void*) {
  fileDialog->SetVisibility(Hidden);
  fileDialog->RequestDelayedDestruction();
  fileDialog = nullptr;
}

// ---- the movie

void VideoSettingsDialog::SetCurrentIndexMovie(int index) {
  settings._ixMovieFormat = index;
  if (manager) manager->SetMovieFormat(index);
}

// A name that the user typed stays, also where a number is proposed. Another suffix may have taken that number already.
void VideoSettingsDialog::cb_ChangeVideoFormat(QORCommand*, QORNotification*, void*) {
  if (settings._videoFileName == unnumberedName) {
    SetMovieName(unnumberedName);
    settings._videoFileName = unnumberedName;
  } else {
    ProposeName();
  }
  SetCurrentIndexMovie(formatCombo->GetSelect() + 1);
}

void VideoSettingsDialog::cb_ChangeRate(QORCommand*, QORNotification*, void*) {
  settings._rate = int(std::ceil(rateSpinner->GetValue()));
}

void VideoSettingsDialog::cb_CompressorSetup(QORCommand*, QORNotification*, void*) {
  SetSensitivity(Insensitive);
  if (!manager || manager->SetOptionsDialog(this) == E_FAIL) {
    QORDlgNotify box(this, "VideoProperties", QORDlgNotify::Warning);
    box.DisplayBlocked(GetResourceValueFromKey("CannotRecordVideoToFile.Ptext", "No Setup for current format "),
                       "Warning");
  }
  SetSensitivity(Sensitive);
}

// ---- the end

void VideoSettingsDialog::cb_OK(QORCommand*, QORNotification* told, void*) {
  settings._videoFileName = nameEditor->GetText();
  SetMovieName(settings._videoFileName);
  SetCurrentIndexMovie(settings._ixMovieFormat);
  if (numbering->IsOn()) ++settings._currentCountFilename;
  Close(told);
}

void VideoSettingsDialog::cb_CANCEL(QORCommand*, QORNotification* told, void*) {
  settings._videoFileName = before._videoFileName.IsEmpty() ? settings._defaultMovieName : before._videoFileName;
  settings._typedName = before._typedName;
  settings._rate = before._rate;
  settings._ixMovieFormat = before._ixMovieFormat;
  Close(told);
}

void VideoSettingsDialog::Close(QORNotification* told) {
  SetVisibility(Hidden);
  RemoveAnalyseNotificationCB(this);  // what nobody takes comes back
  SendNotification(GetFather(), told);
  RequestDelayedDestruction();
}
