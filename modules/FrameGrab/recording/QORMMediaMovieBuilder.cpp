#include "FrameGrab/recording/QORMMediaMovieBuilder.h"

QOR_REGISTER(QORMMediaMovieBuilder, Implementation, "Multimedia", "QORNull")
QOR_ANSWERS(QORMMediaMovieBuilder, QORIMMediaVideoCompressor)

QORListValQORUnicodeString* QORMMediaMovieBuilder::_listOfFormats = nullptr;

HRESULT QORMMediaMovieBuilder::GetFormats(QORListValQORUnicodeString*& labels) {
  labels = _listOfFormats;
  return S_OK;
}

HRESULT QORMMediaMovieBuilder::GetFormatsExtended(QORListValQORUnicodeString*& labels,
                                                  QORListValQORUnicodeString*& suffixes) {
  suffixes = _listOfFormats;
  return GetFormats(labels);
}
