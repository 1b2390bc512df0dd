#pragma once
// Shows how far the update of a part has come: it counts the elements that were out of date as the update reaches them,
// and lights the solids just made in the specification tree.
#include <set>

#include "PartDesk/updates/QORMMUIForHL.h"
#include "features/QORISpecObject.h"
#include "panels/QORFrmDialog.h"

class QORDlgEditor;
class QORDlgProgress;

class QORMmuProgressDlg : public QORFrmDialog {
 public:
  QORMmuProgressDlg();
  ~QORMmuProgressDlg() override;
  void Build();
  void Init(const QORISpecObject_var& feature, const char* interfaceName);

 protected:
  virtual void FillListSpec(const QORISpecObject_var& feature, const char* interfaceName);
  void AppendInList(const QORISpecObject_var& element);

 private:
  void EmptyList();
  void UpdateProgress(const char*, void*, QORNotification*, void* element, long);
  void UpdateDisplay();

  int maximumSteps = 10, total = 0, updated = 0, displayUpdates = 0;
  double step = 0, nextThreshold = 0;
  std::set<QORBaseUnknown*> waiting;     // those that still have to report
  QORListValQORBaseUnknown_var watched;  // all, held
  QORDlgProgress* bar = nullptr;
  QORDlgEditor* percentage = nullptr;
  QORMMUIForHL highlighter{QORMMUIForHL::TreeNodes};
};
