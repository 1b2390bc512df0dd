#pragma once
// A compressor that does nothing, for those who need one without a viewer.
#include "FrameGrab/recording/QORIMMediaVideoCompressor.h"

class QORMMediaMovieBuilder : public qor::Answers<qor::Object, QORIMMediaVideoCompressor> {
  QOR_CLASS(QORMMediaMovieBuilder, QORBaseUnknown)
  static constexpr bool CreatedByName = false;

  HRESULT GetFormats(QORListValQORUnicodeString*& labels) override;

  HRESULT Start(const QORString&, int, int, int, int) override { return S_OK; }

  HRESULT AddFrame(QORPixelImage*) override { return S_OK; }

  HRESULT Stop() override { return S_OK; }

  HRESULT SetDefaultVideoParameters(QORM_PARAMS*) override { return S_OK; }

  HRESULT SetOptionsDialog(QORDialog*) override { return S_OK; }

  QORUnicodeString GetLastErrorMsg() const override { return " "; }

  HRESULT GetFormatsExtended(QORListValQORUnicodeString*& labels, QORListValQORUnicodeString*& suffixes) override;

 private:
  static QORListValQORUnicodeString* _listOfFormats;
};
