#pragma once
// Who uses whom: the parents of an object are what it is made from, its children what is made from it.
#include "system/component.h"
#include "system/lists.h"

class QORMcoRelationsAnalyse {
 public:
  explicit QORMcoRelationsAnalyse(const QORBaseUnknown* object) : object(object ? object->GetImpl() : nullptr) {}

  // All append to the list, and answer E_FAIL without an object.
  HRESULT InList(QORListValQORBaseUnknown_var& parents) const;
  HRESULT InverseInList(QORListValQORBaseUnknown_var& children) const;
  HRESULT ListChildren(QORListValQORBaseUnknown_var& children, int mode) const;
  HRESULT ListDeletableParents(QORListValQORBaseUnknown_var& parents) const;

  // What the user knows the object as: its ancestor right below the first one that federates, or itself.
  HRESULT FindRepresentative(QORBaseUnknown_var& representative) const;

  // Appends the parents that nobody but members of the list uses. The search ends at members of the stop set, which
  // are appended too.
  HRESULT AddUnsharedParents(const QORListValQORBaseUnknown_var& stop, QORListValQORBaseUnknown_var& list,
                             int mode) const;
  // For each way up from the object that meets the set, appends the origin to the begins and the member met to the
  // ends.
  HRESULT FindBeginEndNodes(const QORListValQORBaseUnknown_var& set, QORBaseUnknown_var origin,
                            QORListValQORBaseUnknown_var& begins, QORListValQORBaseUnknown_var& ends) const;

  enum { DirectOnly = 0, AllLevels = -1 };  // modes

  // For a whole selection, whose members are never in the result. All answer 0.
  static int ComputeBranchParents(QORListValQORBaseUnknown_var& selection, QORListValQORBaseUnknown_var& result,
                                  int mode);
  static int ComputeUnsharedParents(QORListValQORBaseUnknown_var& selection, QORListValQORBaseUnknown_var& result,
                                    int mode);
  static int ComputeChildren(QORListValQORBaseUnknown_var& selection, QORListValQORBaseUnknown_var& result, int mode);

 private:
  QORBaseUnknown_var object;
};
