#pragma once
// Saves and restores the features of a container.
#include "features/QORIStream.h"

class QORSpecContStream : public qor::Answers<qor::Object, QORIStream> {
  QOR_CLASS(QORSpecContStream, QORBaseUnknown)
  HRESULT Stream(QORStreamArea*& area) override;
  HRESULT UnStream(QORStreamArea* area) override;

  virtual HRESULT Unstream(QORStreamArea* area) { return UnStream(area); }

  // The event that the implementation of a container publishes before its members go.
  static const char* EvtRemoveContainer();
};
