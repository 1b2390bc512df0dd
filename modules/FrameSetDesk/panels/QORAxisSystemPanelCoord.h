#pragma once
// Takes the three coordinates of the origin or an axis. Each counts as soon as it is typed.
#include "knowledge/QORICkeParm.h"
#include "panels/QORFrmDialog.h"

class QORAxisSystemPanelCoord : public QORFrmDialog {
 public:
  QORAxisSystemPanelCoord(QORDialog* parent, const QORString& name);

  void BuildPanel(const QORICkeParm_var& x, const QORICkeParm_var& y, const QORICkeParm_var& z);
  void PushOK(QORCommand*, QORNotification*, void*);
  void PushClose(QORCommand*, QORNotification*, void*);
  const char* GetResourceFilename(int level) override;
};
