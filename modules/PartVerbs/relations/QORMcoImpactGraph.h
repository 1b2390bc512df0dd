#pragma once
// What a deletion does to others. Selected features lose their place in their children; a row of the replace list
// stands for an element that goes, and each row affects children. To replace a row saves its children, to delete a
// child relieves its rows.
//
// Selected features, rows and children are numbered from 0 here, while positions in the lists count from 1.
// Arrays that are answered belong to the caller (delete[]), and are null when they are empty.
#include <vector>

#include "PartVerbs/relations/QORMcoConnexionGraph.h"
#include "system/component.h"
#include "system/lists.h"

class QORMcoImpactGraph {
 public:
  // Above 0, a row is replaced and a child is deleted.
  enum Status { NotReplaceable = -2, Affected = -1, Unaffected = 0 };

  // Each selected feature is its own row. Answers the number of children.
  int Build(QORListValQORBaseUnknown_var& selection, QORListValQORBaseUnknown_var& children);
  // The rows are the selected features and what they let others see, as far as anybody uses them.
  void BuildWithReplace(QORListValQORBaseUnknown_var& selection, QORListValQORBaseUnknown_var& selectionPaths,
                        QORListValQORBaseUnknown_var& rows, QORListValQORBaseUnknown_var& rowPaths,
                        QORListValQORBaseUnknown_var& children, QORListValQORBaseUnknown_var& childPaths);
  void Reset();

  // The other side follows; those that may have changed there are answered.
  void SetRowStatus(const int* rows, int count, int value, int*& children, int& childCount);
  void SetChildStatus(const int* children, int count, int value, int*& rows, int& rowCount);

  int* GetRowStatus(const int* rows, int count) const;
  int* GetChildStatus(const int* children, int count) const;

  void GetRowsOfSelection(int selected, int*& rows, int& count) const;
  void GetSelectionOfRow(int row, int*& selected, int& count) const;
  // As they are affected now.
  void GetChildrenOfRow(int row, int*& children, int& count) const;
  void GetRowsOfChild(int child, int*& rows, int& count) const;
  void GetSelectionOfChild(int child, int*& selected, int& count) const;
  void GetChildrenOfSelection(int selected, int*& children, int& count) const;

 private:
  struct Side {
    std::vector<int> status, initial;
  };

  void StartSide(Side& side, int count);
  void StartChildren(int count);
  void Decide(bool onRows, const int* items, int count, int value, int*& touched, int& touchedCount);

  QORMcoConnexionGraph selectionToRows{0};
  QORMcoConnexionGraph rowsToChildren{0};       // as they are affected now
  QORMcoConnexionGraph builtRowsToChildren{0};  // as they were at first
  Side rows, children;
};
