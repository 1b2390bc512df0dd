#pragma once
// Materials are dragged out of a window on a library.
#include "FinishModel/shared/trace.h"
#include "commands/clipboard/QORCCPDropSource.h"

class QORMatLibraryDropSource : public QORCCPDropSource {
  QOR_CLASS(QORMatLibraryDropSource, QORCCPDropSource)
  using QORCCPDropSource::QORCCPDropSource;
  int StartDrag() override;
  void EndDrop(unsigned effect) override;
  void CancelDrag() override;

 private:
  materials::Lifetime lifetime{"QORMatLibraryDropSource"};
};
