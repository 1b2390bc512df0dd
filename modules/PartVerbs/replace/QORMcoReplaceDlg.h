#pragma once
// The dialog of the Replace command: the table alone.
#include "PartVerbs/replace/QORMcoCCPDlg.h"

class QORMcoReplaceDlg : public QORMcoCCPDlg {
 public:
  explicit QORMcoReplaceDlg(QORCommand* father);
  void Build(unsigned flags);

  QORMcoReplaceFrame* GetReplaceFrame() override { return frame; }

 private:
  QORMcoReplaceFrame* frame = nullptr;
};
