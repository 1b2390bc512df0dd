#pragma once
// Chooses the mechanism in which a component is to be fixed.
#include "LinkageSim/panels/QORSiCurrentMechFrame.h"
#include "panels/QORDlgDialog.h"

class QORSiNewFixPanel : public QORDlgDialog {
 public:
  QORSiNewFixPanel();

  const char* GetResourceFilename(int level) override;

  QORSiCurrentMechFrame* GetMechanismFrame() const { return mechanismFrame; }

 private:
  QORDlgFrame* mainFrame;
  QORSiCurrentMechFrame* mechanismFrame;
};
