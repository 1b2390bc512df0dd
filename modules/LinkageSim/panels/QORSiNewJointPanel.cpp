#include "LinkageSim/panels/QORSiNewJointPanel.h"

#include "panels/main_window.h"
#include "system/catalogs.h"

QORSiNewJointPanel::QORSiNewJointPanel(QORSiKiJointType type)
    : QORDlgDialog(qor::MainWindow(), "NewJointPanel", 0x1000c01),
      mainFrame(new QORDlgFrame(this, "MainFrame", 0xc0001)),
      mechanismFrame(new QORSiCurrentMechFrame(mainFrame, "MecaFrame")),
      nameFrame(new QORDlgFrame(mainFrame, "JointNameFrame", 0xc0001)),
      nameLabel(new QORDlgLabel(nameFrame, "JointNameLabel", 0x100000)),
      nameEditor(new QORDlgEditor(nameFrame, "JointNameEditor")),
      geometryFrame(
          new QORSiJntFromGeomFrame(mainFrame, "JntFromGeomFrame", type, QORSiJntFromGeomFrame::Creation, nullptr)) {
  SetTitle(QORMsgCatalog::BuildMessage("QORSiNewJointPanel", "PanelTitle") + GetReadableName(type));
  mainFrame->SetCell({0, 0, 1, 1, QORDlgCell::Whole});
  mechanismFrame->SetCell({0, 0, 1, 1, QORDlgCell::Whole});
  nameFrame->SetCell({1, 0, 1, 1, QORDlgCell::Whole});
  geometryFrame->SetCell({2, 0, 1, 1, QORDlgCell::Whole});
  nameLabel->SetCell({1, 0, 1, 1, QORDlgCell::Left});
  nameEditor->SetCell({1, 1, 1, 1, QORDlgCell::Whole});
  nameFrame->SetColumnResizable(1);
  mainFrame->SetColumnResizable(0);
  SetColumnResizable(0);
  SetRowResizable(0);
  nameEditor->SetSensitivity(Insensitive);
  SetVisibility(Shown);
}

const char* QORSiNewJointPanel::GetResourceFilename(int level) {
  return level ? QORDlgDialog::GetResourceFilename(level - 1) : "QORSiNewJointPanel";
}
