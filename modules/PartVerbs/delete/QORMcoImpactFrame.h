#pragma once
// The children of what is deleted, with what becomes of each, and buttons to delete them or keep them after all.
#include "panels/QORDlgFrame.h"

class QORDlgMultiList;
class QORDlgPushButton;

class QORMcoImpactFrame : public QORDlgFrame {
 public:
  explicit QORMcoImpactFrame(QORDialog* father);
  void Build();
  void FillWith(const QORListValQORBaseUnknown_var& childPaths);
  void SetSelect(const int* rows, int count);                       // tells nobody; the first one comes into view
  void SetStatus(const int* rows, int count, const int* statuses);  // as QORMcoImpactGraph has them
  void SetSensitivity(int on);                                      // of the buttons

 private:
  void SelectCB(QORCommand*, QORNotification*, void*);
  void DeleteCB(QORCommand*, QORNotification*, void*);
  void DeleteAllCB(QORCommand*, QORNotification*, void*);
  int IsMarked(int row) const;  // as deleted

  QORDlgPushButton *deleteAll = nullptr, *deleteSelected = nullptr;
  QORDlgMultiList* list = nullptr;
  QORUnicodeString okText, koText, deletedText;
};
