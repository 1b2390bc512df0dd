#pragma once
// The addresses of a hyperlink, to choose from.
#include "panels/QORDlgSelectorList.h"
#include "system/lists.h"

class AddressList : public QORDlgSelectorList {
 public:
  using QORDlgSelectorList::QORDlgSelectorList;

  void SetLines(const QORListValQORUnicodeString& addresses) {
    ClearLines();
    for (const auto& address : addresses) SetLine(address);
  }

  QORListValQORUnicodeString GetSelectedTexts() const {
    QORListValQORUnicodeString texts;
    for (int line : GetSelectedLines()) texts.Append(GetLine(line));
    return texts;
  }
};
