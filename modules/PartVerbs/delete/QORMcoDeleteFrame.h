#pragma once
// What is selected for deletion, and whether its parents and children go with it. A button opens the advanced part of
// the dialog, where the children are decided one by one.
#include "PartVerbs/delete/QORMcoListFrame.h"

class QORDlgCheckButton;
class QORDlgPushButton;
class QORMcoTitledSeparator;

class QORMcoDeleteFrame : public QORMcoListFrame {
 public:
  enum Flag : unsigned { WithMoreLess = 0x40, HasParents = 0x400, HasChildren = 0x800 };

  explicit QORMcoDeleteFrame(QORDialog* father);
  virtual void Build(unsigned flags);
  virtual void SetFlags(unsigned flags);  // with children, they are to be deleted: that is told as if the user did it
  virtual void SetSensitivity(unsigned flags);

  void SelectCB(QORCommand*, QORNotification*, void*) override;

  QORDlgSelectorList* GetList() override { return list; }

 private:
  void CheckCB(QORCommand* button, QORNotification*, void*);
  void MoreLessCB(QORCommand*, QORNotification*, void*);
  void ShowMore();
  void ShowLess();

  QORDlgSelectorList* list = nullptr;
  QORDlgCheckButton *deleteParents = nullptr, *deleteChildren = nullptr;
  QORDlgPushButton* moreLess = nullptr;
  QORMcoTitledSeparator *parentsTitle = nullptr, *childrenTitle = nullptr;
  int childrenWereChecked = 0;  // when More was pressed
  QORUnicodeString moreText, lessText;
  int offersMore = 0;
  unsigned flags = 0;
};
