#pragma once
// Leads drawings from a feature to its neighbours and to what stands for its result. All answer 0.
#include "system/component.h"
#include "system/lists.h"
#include "system/text.h"

class QORISpecNavigator : public QORBaseUnknown {
  QOR_INTERFACE(QORISpecNavigator, QORBaseUnknown, "7ad25b91-31a7-5f8f-aa4b-64ad066b9398", "DraftingInterfaces")
  virtual int ListNavigationParents(int request, QORListValQORBaseUnknown_var& parents) = 0;
  virtual int ListNavigationChildren(int request, QORListValQORBaseUnknown_var& children) = 0;
  // The mode "Unfolded" asks for the flat result. The result stays as it was when there is none.
  virtual int GetNavigationResult(const QORUnicodeString& mode, QORBaseUnknown_var& node,
                                  QORBaseUnknown_var& result) = 0;
};
QOR_HANDLE(QORISpecNavigator)
