#pragma once
// Makes a movie of pixel images, one after another. Every viewer answers it. Operations give 0 when done, else E_FAIL.
#include "ReelCore/FrameGrabParameters.h"
#include "system/lists.h"

class QORDialog;
class QORPixelImage;

class QORIMMediaVideoCompressor : public QORBaseUnknown {
  QOR_INTERFACE(QORIMMediaVideoCompressor, QORBaseUnknown, "cff1ccfb-3ab7-46ca-a2c9-f35f991b34fe", "QORMMediaItf")

  // The lists are shared: nobody frees them, and they last until the next operation on any compressor.
  virtual HRESULT GetFormats(QORListValQORUnicodeString*& labels) = 0;
  // The format counts from 1. A rate, width or height that is not above 0 is chosen by the compressor.
  virtual HRESULT Start(const QORString& path, int format, int rate, int width, int height) = 0;
  virtual HRESULT AddFrame(QORPixelImage* image) = 0;
  virtual HRESULT Stop() = 0;
  virtual HRESULT GetFormatsExtended(QORListValQORUnicodeString*& labels, QORListValQORUnicodeString*& suffixes) = 0;
  virtual QORUnicodeString GetLastErrorMsg() const = 0;
  virtual HRESULT SetOptionsDialog(QORDialog* parent) = 0;
  virtual HRESULT SetDefaultVideoParameters(QORM_PARAMS* given) = 0;
};
QOR_HANDLE(QORIMMediaVideoCompressor)
