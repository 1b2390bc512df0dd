#pragma once
// Features are dragged out of an editor of parts: the parts that they lie in know of it meanwhile.
#include "commands/clipboard/QORCCPDropSource.h"

class QORMMDropSource : public QORCCPDropSource {
  QOR_CLASS(QORMMDropSource, QORCCPDropSource)
  using QORCCPDropSource::QORCCPDropSource;

  int StartDrag() override;  // 0 also when no part is worked in
  void EndDrop(unsigned effect) override;
  void CancelDrag() override;
  QORPathElement_var FindHome(const QORPathElement& pointed, bool isDropped) const override;

 private:
  HRESULT SetDragMode(int dragging);
  QORListValQORISpecObject_var ListUsedCopies() const;

  QORListValQORBaseUnknown_var left;  // parts
};
