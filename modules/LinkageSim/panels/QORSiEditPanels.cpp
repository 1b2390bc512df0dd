#include "LinkageSim/panels/QORSiEditPanels.h"

#include "features/QORIAlias.h"
#include "panels/main_window.h"
#include "system/catalogs.h"

// The style has the bits of OK and Cancel.
QORSiEditPanel::QORSiEditPanel(const char* kind, const QORBaseUnknown_var& object)
    : QORDlgDialog(qor::MainWindow(), (std::string("Edit") + kind + "Panel").c_str(), 16780288),
      mainFrame(new QORDlgFrame(this, "MainFrame", 0x80000)),
      nameLabel(new QORDlgLabel(mainFrame, (std::string(kind) + "NameLabel").c_str(), 0x40000)),
      nameEditor(new QORDlgEditor(mainFrame, (std::string(kind) + "NameEditor").c_str())) {
  AttachFourSides(mainFrame);
  nameLabel->SetCell({0, 0});
  nameEditor->SetCell({0, 1, 1, 1, QORDlgCell::Across});
  nameEditor->SetVisibleTextWidth(20);
  nameEditor->SetNeeded();
  mainFrame->SetColumnResizable(1);
  if (QORIAlias_var named = object) nameEditor->SetText(named->GetAlias());
  SetVisibility(Shown);
}

QORUnicodeString QORSiEditPanel::TitleFor(const char* catalog, const QORUnicodeString& type) const {
  return QORMsgCatalog::BuildMessage(catalog, "PanelTitle") + nameEditor->GetText() + " (" + type + ")";
}

// ---- mechanisms

QORSiEditMechPanel::QORSiEditMechPanel(const QORISiMechanism_var& mechanism) : QORSiEditPanel("Mech", mechanism) {}

const char* QORSiEditMechPanel::GetResourceFilename(int level) {
  return level ? QORSiEditPanel::GetResourceFilename(level - 1) : "QORSiEditMechPanel";
}

// ---- commands

static QORUnicodeString TypeOfCommand(const QORISiCmd_var& command) {
  static constexpr const char* defaults[] = {"", "Angle", "Length", "Angle1", "Length1", "Angle2", "Length2"};
  if (!command) return "";
  int type = command->GetType();
  QORUnicodeString readable = GetReadableCmdName(command->GetType());
  bool isKnown = type >= 0 && type < int(std::size(defaults));
  return readable.IsEmpty() && isKnown ? QORUnicodeString(defaults[type]) : readable;
}

QORSiEditCmdPanel::QORSiEditCmdPanel(const QORISiCmd_var& command) : QORSiEditPanel("Cmd", command) {
  SetTitle(TitleFor("QORSiEditCmdPanel", TypeOfCommand(command)));
}

const char* QORSiEditCmdPanel::GetResourceFilename(int level) {
  return level ? QORSiEditPanel::GetResourceFilename(level - 1) : "QORSiEditCmdPanel";
}

// ---- joints

QORSiEditJointPanel::QORSiEditJointPanel(const QORISiJoint_var& joint)
    : QORSiEditPanel("Joint", joint),
      geometryFrame(new QORSiJntFromGeomFrame(mainFrame, "JntFromGeomFrame", joint->GetType(),
                                              QORSiJntFromGeomFrame::Edition, joint)) {
  geometryFrame->SetCell({1, 0, 1, 2, QORDlgCell::Whole});
  SetTitle(TitleFor("QORSiEditJointPanel", GetReadableName(joint->GetType())));
}

const char* QORSiEditJointPanel::GetResourceFilename(int level) {
  return level ? QORSiEditPanel::GetResourceFilename(level - 1) : "QORSiEditJointPanel";
}
