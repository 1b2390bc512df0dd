#pragma once
// Shows a family of materials as the page of a tab container.
#include "system/component.h"
#include "system/text.h"

class QORDlgTabContainer;
class QORDlgTabPage;
class QORFrmWindow;

class QORIDialogView : public QORBaseUnknown {
  QOR_INTERFACE(QORIDialogView, QORBaseUnknown, "1e74ea61-74f1-5bbc-b022-93d5032e4be4", "MaterialInterfaces")
  // The page asks its materials for their icons through the interface of that name: "QORIDialogIconView" in a dialog,
  // "QORIWindowIconView" in a window, which is null otherwise. The tab container owns the page.
  virtual QORDlgTabPage* BuildDialog(QORDlgTabContainer* container, const QORUnicodeString& iconInterface,
                                     QORFrmWindow* window) = 0;
};
QOR_HANDLE(QORIDialogView)
