#pragma once
// The compressor of a viewer. All recorders share the movie services, and with them the one movie that can be open: it
// belongs to the recorder that started it, which finishes it when it goes.
#include "FrameGrab/recording/QORIMMediaVideoCompressor.h"

class FrameGrabRecorder : public qor::Answers<qor::Object, QORIMMediaVideoCompressor> {
  QOR_CLASS(FrameGrabRecorder, QORBaseUnknown)

  FrameGrabRecorder();
  ~FrameGrabRecorder() override;

  HRESULT GetFormats(QORListValQORUnicodeString*& labels) override;
  HRESULT Start(const QORString& path, int format, int rate, int width, int height) override;
  HRESULT AddFrame(QORPixelImage* image) override;
  HRESULT Stop() override;
  HRESULT SetDefaultVideoParameters(QORM_PARAMS* given) override;
  // Those that the next start falls back to.
  virtual HRESULT GetVideoParameters(FrameGrabParameters& parameters);
  virtual HRESULT SetVideoParameters(const FrameGrabParameters* parameters);
  QORUnicodeString GetLastErrorMsg() const override;
  HRESULT SetOptionsDialog(QORDialog* parent) override;
  HRESULT GetFormatsExtended(QORListValQORUnicodeString*& labels, QORListValQORUnicodeString*& suffixes) override;

  static void SetMovieFormat(int index);  // for the options
  static HRESULT GetLastEnding();         // how the last movie was finished, by whomever

 private:
  HRESULT Fail();

  int width = 0, height = 0, rate = 0;  // of the last start
};
