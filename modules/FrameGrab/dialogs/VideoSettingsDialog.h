#pragma once
// Lets the user choose how the next movie is made: its format, file and rate, and the compressor. Both forms of the
// dialog are built on this; each has settings of its own. It never shows itself, and is gone once the user has closed
// it. Its father hears how: OK, Cancel or closing.
#include "FrameGrab/dialogs/MovieSettings.h"
#include "FrameGrab/recording/FrameGrabManager.h"
#include "panels/QORDlgCombo.h"
#include "panels/QORDlgEditor.h"
#include "panels/QORDlgFile.h"
#include "panels/QORDlgLabel.h"
#include "panels/QORDlgSpinner.h"

class VideoSettingsDialog : public QORDlgDialog {
 protected:
  VideoSettingsDialog(QORDialog* parent, const QORString& name, FrameGrabManager* manager, MovieSettings& settings);

  // Before the controls are built; only the first dialog of a form sets them.
  void SetDefaults(const QORUnicodeString& movieName, const QORUnicodeString& directory);
  // During a replay everybody writes to one place.
  static QORUnicodeString GetCurrentDirectoryW(const QORUnicodeString& otherwise);

  // Parts of both layouts.
  QORDlgFrame* BuildVideoType(QORDialog* parent);
  void BuildVideoIdent(QORDialog* parent);
  QORDlgFrame* BuildMovieSetup(QORDialog* parent);
  void Begin();  // once all controls are there

  QORUnicodeString GetFormat(int index) const;  // its name, from 1; empty when there is none

  FrameGrabManager* const manager;
  QORDlgCombo* formatCombo = nullptr;

 private:
  QORUnicodeString GetSuffix() const;  // of the format that is selected
  void SetMovieName(QORUnicodeString& name);
  void ProposeName();
  void SetCurrentIndexMovie(int index);
  void ShowDirectory();

  void cb_OK(QORCommand*, QORNotification*, void*);
  void cb_CANCEL(QORCommand*, QORNotification*, void*);
  void cb_ChangeVideoFormat(QORCommand*, QORNotification*, void*);
  void cb_ChangeRate(QORCommand*, QORNotification*, void*);
  void cb_CompressorSetup(QORCommand*, QORNotification*, void*);
  void cb_AddSeqNumberToFile(QORCommand*, QORNotification*, void*);
  void cb_EditFileName(QORCommand*, QORNotification*, void*);
  void cb_FileName(QORCommand*, QORNotification*, void*);
  void cb_DlgFileOK(QORCommand*, QORNotification*, void*);
  void cb_DlgFileCANCEL(QORCommand*, QORNotification*, void*);
  void Close(QORNotification* told);

  MovieSettings& settings;
  QORListValQORUnicodeString formats, suffixes;
  MovieSettings before;             // for Cancel
  QORUnicodeString unnumberedName;  // for when numbering is switched off

  QORDlgLabel* directoryLabel = nullptr;
  QORDlgEditor* nameEditor = nullptr;
  QORDlgPushButton* fileButton = nullptr;
  QORDlgCheckButton* numbering = nullptr;
  QORDlgSpinner* rateSpinner = nullptr;
  qor::Weak<QORDlgFile> fileDialog;
};
