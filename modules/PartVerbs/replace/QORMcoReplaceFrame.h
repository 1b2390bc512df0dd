#pragma once
// The table of elements and of what takes their places: a line for each element, above it two fields for the current
// one, and a menu with what the current one can be replaced by. Lines are the rows of the command's table, from 0.
#include "panels/QORDlgFrame.h"
#include "system/text.h"

class QORDlgCheckButton;
class QORDlgContextualMenu;
class QORDlgLabel;
class QORDlgMultiList;
class QORDlgSelectorList;
class QORPathElement;

class QORMcoReplaceFrame : public QORDlgFrame {
 public:
  enum Flag : unsigned { WithCheckDelete = 0x400, StartsSensitive = 0x1000 };

  explicit QORMcoReplaceFrame(QORDialog* father);
  void Build(unsigned flags);

  // An empty entry stands for an element without path, or for none chosen.
  void FillWith(const QORListValQORBaseUnknown_var& elementPaths, const QORListValQORBaseUnknown_var& replacingPaths);
  // In the fields, and in the line of that row; paths may be null.
  void SetReplace(QORPathElement* element, int row, QORPathElement* replacing);
  // Statuses as QORMcoImpactGraph has them.
  void SetStatus(const int* rows, int count, const int* statuses);
  void SetSelect(const int* rows, int count);  // tells nobody
  void SetSensitivity(int on);                 // of the fields
  void SetCandidates(const QORListValQORBaseUnknown_var& candidates);

  int AnalyseNotification(QORCommand* from, QORNotification*) override;

 private:
  void SelectCB(QORCommand*, QORNotification*, void*);
  void FillMenu(QORCommand* menu, QORNotification*, void*);
  void CheckDeleteCB(QORCommand*, QORNotification*, void*);

  QORDlgMultiList* list = nullptr;
  QORDlgSelectorList *forReplace = nullptr, *toReplace = nullptr;
  QORDlgLabel *replaceLabel = nullptr, *withLabel = nullptr;
  QORDlgCheckButton* checkDelete = nullptr;
  QORListValQORUnicodeString candidateNames;
  QORUnicodeString okText, koText, noSelectionText, notPossibleText;
  int menuRow = -1, currentRow = -1;
};
