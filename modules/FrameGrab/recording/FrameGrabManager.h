#pragma once
// Runs recordings for the dialogs: formats, start, frames, stop, and messages on how it goes. Operations that answer a
// result give 0 when done, else E_FAIL.
//
// The first manager is the singleton until it goes. It alone has a recorder of its own, which keeps the video
// parameters, and it passes on the messages of all.
#include <memory>
#include <optional>

#include "FrameGrab/recording/FrameGrabRecorder.h"
#include "scene/viewers/QORViewer.h"

class FrameGrabManager : public QORCallbackManager {
  QOR_CLASS(FrameGrabManager, QORCallbackManager)
  static constexpr bool CreatedByName = false;

  explicit FrameGrabManager(QORViewer* viewer = nullptr);
  FrameGrabManager(const FrameGrabManager&) = delete;
  ~FrameGrabManager() override;  // finishes its movie

  static FrameGrabManager* GetInstance() { return _instance; }  // null when none

  int CreateScene(QORViewer* viewer);  // records this one from now on; answers how many scenes there are

  void DeleteScene() { --sceneCount; }

  // The format counts from 1. A rate, width or height that is not above 0 is taken from the video parameters, or from
  // the viewer when nobody set any. Fails while another movie is being recorded.
  HRESULT StartRecording(const QORUnicodeString& movie, int format, int rate, int width, int height);
  HRESULT AddImageFrame(QORPixelImage* image);  // which stays the caller's
  HRESULT StopRecording();                      // fails too when the movie could not be finished

  int IsRecording() const { return recording; }

  HRESULT SetOptionsDialog(QORDialog* parent);  // lets the user choose the compressor of the format that is set

  int GetNbFormats();
  HRESULT GetVideoFormats(QORListValQORUnicodeString& labels, QORListValQORUnicodeString& suffixes);  // appends to both
  HRESULT SetMovieFormat(int index);
  HRESULT GetVideoParameters(FrameGrabParameters& parameters);
  HRESULT SetVideoParameters(FrameGrabParameters& parameters);

  QORUnicodeString OnError(const QORUnicodeString& prefix);  // with the error of the recorder behind it

  // Whoever subscribed to the event of the singleton hears of it and reads the message.
  void SetMessage(const QORUnicodeString& message);
  static QORUnicodeString GetMessageW();

  static const char* SendMessageW() { return "Send Message Information"; }

 private:
  QORIMMediaVideoCompressor_var GetCompressorPtr() const;
  HRESULT GetListOfFormatsAndSuffixes(QORListValQORUnicodeString*& labels, QORListValQORUnicodeString*& suffixes);
  static QORListValQORUnicodeString* GetListOfAvailableFormats(const QORIMMediaVideoCompressor_var& compressor);

  qor::Weak<QORViewer> viewer;
  // Whose compressor is held, from the start or the options until the stop. It may go before.
  std::optional<qor::Weak<QORViewer>> held;
  int sceneCount = 0, recording = 0;
  std::unique_ptr<QORListValQORUnicodeString> labels;  // a copy of the recorder's
  int currentFormat = 1;
  std::unique_ptr<FrameGrabRecorder> ownRecorder;

  static FrameGrabManager* _instance;
  static QORUnicodeString _message;
};
