#pragma once
// What lists and combos have in common: lines of which some are selected. Lines and columns count from 0.
#include <memory>

#include "panels/QORDlgControl.h"

class QORDlgLines : public QORDlgControl {
 public:
  using QORDlgControl::QORDlgControl;

  enum Mode { Append = 64, Replace = 128 };

  int GetLineCount() const;

  void SetLine(const QORUnicodeString& text, int line = -1, int mode = Append) { SetItem(0, text, line, mode); }

  QORUnicodeString GetLine(int line) const { return GetItem(line, 0); }

  void SetLineIcon(int line, const QORUnicodeString& icon);
  QORUnicodeString GetLineIcon(int line) const;
  void DeleteLine(int line);
  void ClearLines();

  // The given lines alone are selected from then on; those that do not exist are left out.
  void SetSelect(const int* lines, int count, int notify = 0);

  void SetSelect(int line, int notify = 0) { SetSelect(&line, 1, notify); }

  void ClearSelect() { SetSelect(nullptr, 0); }

  const std::vector<int>& GetSelectedLines() const { return selected; }  // in the order chosen

  int GetSelectCount() const { return int(selected.size()); }

  int GetSelect() const { return selected.empty() ? -1 : selected[0]; }  // the first

  QORUnicodeString GetSelectedText() const { return GetLine(GetSelect()); }

  void SetFirstLine(int line) { Change(*firstLine, line); }  // on top of those shown

  int GetFirstLine() const { return *firstLine; }

  QORUnicodeString GetShownValue() const override;  // the selected lines, with " | " between
  std::vector<QORUnicodeString> GetChoices() const override;

  QORNotification* GetSelectNotification() { return QORDlgSelectNotification::Example(); }

 protected:
  int TakeLines(const std::vector<int>&) override;

  virtual void TellSelect() { Tell<QORDlgSelectNotification>(); }

  // Each column is a list of its own: Append goes to its end, whatever the line.
  void SetItem(int column, const QORUnicodeString& text, int line, int mode);
  QORUnicodeString GetItem(int line, int column) const;

  std::shared_ptr<int> firstLine = std::make_shared<int>(0);  // synchronised lists share it

 private:
  bool HasLine(int line) const { return line >= 0 && line < GetLineCount(); }

  std::vector<std::vector<QORUnicodeString>> columns;
  std::vector<QORUnicodeString> icons;
  std::vector<int> selected;
};
