#pragma once
// Features are dragged out of an editor of parts: the part that is worked in knows of it meanwhile.
#include "commands/clipboard/QORCCPDropSource.h"

QOR_DECLARE(QORIPrtPart)

class QORMMDropSource : public QORCCPDropSource {
  QOR_CLASS(QORMMDropSource, QORCCPDropSource)
  using QORCCPDropSource::QORCCPDropSource;

  int StartDrag() override;  // 0 also when no part is worked in
  void EndDrop(unsigned effect) override;
  void CancelDrag() override;

 private:
  bool IsFrom(const QORIPrtPart_var& part) const;
  HRESULT SetDragMode(int dragging);
  void Finish();
};
