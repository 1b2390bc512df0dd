#pragma once
// Materials are dragged out of a window on a library.
#include "commands/clipboard/QORCCPDropSource.h"

class QORMatLibraryDropSource : public QORCCPDropSource {
  QOR_CLASS(QORMatLibraryDropSource, QORCCPDropSource)
  using QORCCPDropSource::QORCCPDropSource;
  ~QORMatLibraryDropSource() override;

  int StartDrag() override;
  void EndDrop(unsigned effect) override;
  void CancelDrag() override;
};
