#pragma once
// The frame that an editor of properties or options fills.
#include "panels/QORDlgFrame.h"

class QOREditorPage : public QORDlgFrame {
 public:
  using QORDlgFrame::QORDlgFrame;

  int IsBuilt() const { return built; }

  void SetBuilt(int given = 1) { built = given; }

  void SetPageModification(int given) { modified = given; }

  int GetPageModification() const { return modified; }

 private:
  int built = 0, modified = 0;
};
