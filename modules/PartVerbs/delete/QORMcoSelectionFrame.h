#pragma once
// Shows the objects that something is about to happen to.
#include "PartVerbs/delete/QORMcoListFrame.h"

class QORMcoSelectionFrame : public QORMcoListFrame {
 public:
  QORMcoSelectionFrame(QORDialog* father, const QORString& name, int visibleLines);
  virtual void Build(int visibleLines);

  QORDlgSelectorList* GetList() override { return list; }

 private:
  QORDlgSelectorList* list = nullptr;
};
