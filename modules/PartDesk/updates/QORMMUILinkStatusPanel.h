#pragma once
// Lists the imports of parts that could not be synchronised. Closing it empties the reports of the parts shown.
#include "features/QORISpecObject.h"
#include "panels/QORFrmDialog.h"

class QORDlgMultiList;

class QORMMUILinkStatusPanel : public QORFrmDialog {
 public:
  QORMMUILinkStatusPanel();
  ~QORMMUILinkStatusPanel() override;
  void Build();
  void AddObject(const QORBaseUnknown_var& part);
  void AddFeatures(const QORListValQORISpecObject_var& parts);
  void AddObjects(const QORListValQORBaseUnknown_var& parts);

 private:
  void End(QORCommand*, QORNotification*, void*) { RequestDelayedDestruction(); }

  QORDlgMultiList* list = nullptr;
  QORListValQORBaseUnknown_var shown;
};
