#include "PartVerbs/delete/QORMcoSelectionFrame.h"

#include "PartVerbs/delete/QORMcoTitledSeparator.h"
#include "PartVerbs/delete/blank.h"
#include "panels/QORDlgSelectorList.h"

QORMcoSelectionFrame::QORMcoSelectionFrame(QORDialog* father, const QORString& name, int visibleLines)
    : QORMcoListFrame(father, name, 0x80001) {
  QORMcoSelectionFrame::Build(visibleLines);
}

void QORMcoSelectionFrame::Build(int visibleLines) {
  (new QORMcoTitledSeparator(this, "Selection"))->SetCell({0, 0, 1, 1, QORDlgCell::Across});
  list = new QORDlgSelectorList(this, "SelectList", 0x40000);
  list->SetVisibleTextHeight(visibleLines);
  list->SetVisibleTextWidth(20);
  list->SetCell({1, 0, 1, 1, QORDlgCell::Across});
  for (int row : {2, 3}) AddBlank(this, " ", {row, 0});
  ListenTo(list);
}
