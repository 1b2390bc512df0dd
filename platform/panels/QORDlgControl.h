#pragma once
// Base of buttons, lists and editors.
#include "panels/QORDialog.h"

class QORDlgControl : public QORDialog {
 public:
  using QORDialog::QORDialog;

  // In characters and lines; 0: as needed.
  void SetVisibleTextWidth(int given) { Change(textWidth, given); }

  int GetVisibleTextWidth() const { return textWidth; }

  void SetVisibleTextHeight(int given) { Change(textHeight, given); }

  int GetVisibleTextHeight() const { return textHeight; }

 private:
  int textWidth = 0, textHeight = 0;
};
