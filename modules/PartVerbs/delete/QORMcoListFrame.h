#pragma once
// A frame with one list of objects. It tells its father which lines the user selects.
#include "panels/QORDlgFrame.h"

class QORDlgSelectorList;

class QORMcoListFrame : public QORDlgFrame {
 public:
  using QORDlgFrame::QORDlgFrame;

  virtual void SelectCB(QORCommand*, QORNotification*, void*);
  virtual QORDlgSelectorList* GetList() = 0;  // may be null

  int FillWith(const QORListValQORBaseUnknown_var& paths);  // a line for each; answers their number
  void SetSelect(const int* rows, int count);               // tells nobody

 protected:
  void ListenTo(QORDlgSelectorList* list);
};
