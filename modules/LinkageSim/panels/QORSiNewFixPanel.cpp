#include "LinkageSim/panels/QORSiNewFixPanel.h"

#include "panels/main_window.h"

QORSiNewFixPanel::QORSiNewFixPanel()
    : QORDlgDialog(qor::MainWindow(), "NewFixPanel", 0x1000800),
      mainFrame(new QORDlgFrame(this, "MainFrame", 0x80000)),
      mechanismFrame(new QORSiCurrentMechFrame(mainFrame, "MecaFrame")) {
  AttachFourSides(mainFrame);
  mainFrame->SetHorizontalAttachment(1, NearSide, {mechanismFrame});
  mainFrame->SetHorizontalAttachment(2, FarSide, {mechanismFrame});
  mainFrame->SetVerticalAttachment(1, NearSide, {mechanismFrame});
  mainFrame->SetVerticalAttachment(2, FarSideToo, {mechanismFrame});
  SetVisibility(Shown);
}

const char* QORSiNewFixPanel::GetResourceFilename(int level) {
  return level ? QORDlgDialog::GetResourceFilename(level - 1) : "QORSiNewFixPanel";
}
