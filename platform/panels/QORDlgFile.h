#pragma once
// Lets the user choose a file, or a directory only. What he types or chooses is a path, or a name in the directory.
#include "panels/QORDlgDialog.h"

class QORDlgFile : public QORDlgDialog {
 public:
  explicit QORDlgFile(QORDialog* parent, const QORString& name = "", unsigned long style = 0);

  struct Filter {
    QORUnicodeString text, pattern;  // "Movie Files", "*.avi"
  };

  void AddFilter(const QORUnicodeString& text, const QORUnicodeString& pattern);

  const std::vector<Filter>& GetFilters() const { return filters; }

  void SetFilterPattern(const QORUnicodeString& given) { Change(pattern, given); }  // the one in use

  const QORUnicodeString& GetFilterPattern() const { return pattern; }

  void SetDirectoryOnly(int on = 1) { Change(directoryOnly, on); }

  int IsDirectoryOnly() const { return directoryOnly; }

  void SetDirectory(const QORUnicodeString& given) { Change(directory, given); }

  const QORUnicodeString& GetDirectory() const { return directory; }

  void SetFileName(const QORUnicodeString& given) { Change(fileName, given); }

  const QORUnicodeString& GetFileName() const { return fileName; }

  int GetSelectionCount() const { return !GetSelection().IsEmpty(); }

  QORUnicodeString GetSelection() const;  // the whole path, empty when nothing is chosen

  QORUnicodeString GetShownValue() const override { return GetSelection(); }

 protected:
  int TakeText(const QORUnicodeString&) override;

 private:
  std::vector<Filter> filters;
  QORUnicodeString pattern, directory, fileName;
  int directoryOnly = 0;
};
