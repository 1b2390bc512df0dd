#include "LinkageSim/checks/QORSiMechanismAnalyzer.h"

#include <memory>

#include "LinkageSim/checks/SimuTrace.h"
#include "PartKernel/constraints/proposals/QORMfPossibleCst.h"
#include "commands/frame/QORFrmEditor.h"
#include "neighbours/assembly/assembly_constraints.h"
#include "neighbours/kinematics/mechanisms.h"
#include "panels/main_window.h"
#include "system/catalogs.h"

QOR_REGISTER(QORSiMechanismAnalyzer, Implementation, "Mechanisms")

class QORSiMechanismAnalyzerOK_WARNING_PANELEvt : public QORNotification {
  QOR_CLASS(QORSiMechanismAnalyzerOK_WARNING_PANELEvt, QORNotification)
};
QOR_REGISTER(QORSiMechanismAnalyzerOK_WARNING_PANELEvt, Implementation, "Mechanisms", "QORNull")

const char* QORSiMechanismAnalyzer::OK_WARNING_PANEL() {
  return QORSiMechanismAnalyzerOK_WARNING_PANELEvt::ClassName();
}

QORSiMechanismAnalyzer::QORSiMechanismAnalyzer() : QORCommand(nullptr, "") {}

QORSiMechanismAnalyzer::~QORSiMechanismAnalyzer() {
  if (notice) notice->RequestDelayedDestruction();
}

// ---- the verdict

bool QORSiMechanismAnalyzer::CanBeSimulated(const Figures& figures, HRESULT result) const {
  return !figures.freedomsLeft && figures.redundant == figures.redundantWithCommands && mechanism->GetFixedPart() &&
         mechanism->GetCommandCount() && mechanism->GetJointCount() && result >= 0;
}

void QORSiMechanismAnalyzer::GetInfoBeforeCreation(const QORISiMechanism_var& given) {
  SimuTrace trace("QORSiMechanismAnalyzer", "GetInfoBeforeCreation");
  mechanism = given;
  HRESULT result =
      mechanism->GetDOFAndDOH(before.freedoms, before.freedomsLeft, before.redundant, before.redundantWithCommands);
  wasSimulable = CanBeSimulated(before, result);
  if (!mechanism->GetJointCount() || !mechanism->GetFixedPart()) before.freedomsLeft = -1;
}

unsigned char QORSiMechanismAnalyzer::PossibleToCreateJoint(QORSiKiJointType, QORListValQORBaseUnknown_var connectors) {
  SimuTrace trace("QORSiMechanismAnalyzer", "PossibleToCreateJoint");
  QORIContainer_var container = GetAsmStartupFactory(QORAsmGetUIActivePrd());
  for (int i = 1; i < connectors.Size() && possible; i += 2) {
    std::vector<std::unique_ptr<QORMfPossibleCst>> found;
    for (auto* one : TestConstraintsType(container, connectors[i], connectors[i + 1], {AsmOCoincid, AsmCoincidence}))
      found.emplace_back(one);
    if (found.size() != 1) possible = 0;
  }
  return possible;
}

unsigned char QORSiMechanismAnalyzer::GetStatus(const QORISiJoint_var& joint, const QORISiCmd_var& angle,
                                                const QORISiCmd_var& length, int checkFixedPart) {
  SimuTrace trace("QORSiMechanismAnalyzer", "GetStatus");
  if (status >= 0) return status != 0;
  command1 = angle;
  command2 = length;
  status = mechanism ? Decide(joint, checkFixedPart) : 0;
  return status != 0;
}

// The first case that fits, as numbered in the texts. A joint that failed comes first: the mechanism is as it was.
int QORSiMechanismAnalyzer::Decide(const QORISiJoint_var& joint, int checkFixedPart) {
  if (!possible) return 2;
  Figures now;
  HRESULT result = mechanism->GetDOFAndDOH(now.freedoms, now.freedomsLeft, now.redundant, now.redundantWithCommands);
  if (CanBeSimulated(now, result)) return 1;

  QORIProduct_var fixed = mechanism->GetFixedPart();
  QORListValQORISiLink_var links = mechanism->GetLinkList();
  if (checkFixedPart && links.Size() && !links.Locate(QORISiLink_var(FindChildOfRoot(fixed)))) return 3;

  bool hasTooMany = now.redundantWithCommands != now.redundant;
  if (command1 || command2) {
    if (before.freedomsLeft > 0 && now.freedomsLeft == before.freedomsLeft) return 4;
    if (before.redundantWithCommands != before.redundant)
      return now.redundantWithCommands > before.redundantWithCommands ? 4 : 5;
    if (hasTooMany) return 4;
  }
  if (hasTooMany) return 5;
  if (wasSimulable) return 6;
  return joint && JointAlreadyExist(joint) ? 7 : 0;
}

unsigned char QORSiMechanismAnalyzer::JointAlreadyExist(const QORISiJoint_var& joint) {
  SimuTrace trace("QORSiMechanismAnalyzer", "JointAlreadyExist");
  auto isOneOf = [&](const QORISiLink_var& part) { return part == joint->GetPart1() || part == joint->GetPart2(); };
  for (const QORISiJoint_var& other : mechanism->GetJointList())
    if (!(other == joint) && isOneOf(other->GetPart1()) && isOneOf(other->GetPart2())) return 1;
  return 0;
}

// ---- the notice

void QORSiMechanismAnalyzer::DisplayPanel() {
  SimuTrace trace("QORSiMechanismAnalyzer", "DisplayPanel");

  static const struct {
    const char* name;
    unsigned long style;
    bool takesBack;  // Cancel removes the commands that were just created
  } notices[] = {{"Information", 0x4140200, false}, {"Warning", 0x8140200, false},
                 {"Information", 0x4140200, true},  {"Information", 0x4240200, true},
                 {"Information", 0x4140200, false}, {"Information", 0x4140200, false},
                 {"Information", 0x4140200, false}};

  if (status < 1) return;
  const auto& [name, style, takesBack] = notices[status - 1];
  QORMsgCatalog texts;
  texts.LoadMsgCatalog("QORSiMechanismAnalyzer");
  std::string key = "Case" + std::to_string(status);
  auto* shown = new QORDlgNotify(qor::MainWindow(), name, style);
  notice = shown;
  shown->SetVisibility(QORDialog::Shown);
  shown->SetTitle(texts.BuildMessage((key + "Title").c_str()));
  shown->SetText(texts.BuildMessage((key + "Text").c_str()));
  shown->SetFather(this);
  AddAnalyseNotificationCB(shown, shown->GetOKNotification(), &QORSiMechanismAnalyzer::CleanPanels);
  if (takesBack)
    AddAnalyseNotificationCB(shown, shown->GetCancelNotification(), &QORSiMechanismAnalyzer::DeleteCommands);
}

void QORSiMechanismAnalyzer::CleanPanels(QORCommand*, QORNotification*, void*) {
  SimuTrace trace("QORSiMechanismAnalyzer", "CleanPanels");
  if (notice) {
    RemoveAnalyseNotificationCB(notice);
    notice->SetFather(nullptr);
    notice->RequestDelayedDestruction();
    notice = nullptr;
  }
  GetDefaultCallbackManager(this)->DispatchCallbacks(OK_WARNING_PANEL(), nullptr, this);
}

void QORSiMechanismAnalyzer::DeleteCommands(QORCommand* from, QORNotification* notification, void* data) {
  SimuTrace trace("QORSiMechanismAnalyzer", "DeleteCommands");
  for (const QORISiCmd_var& command : {command1, command2}) RemoveCommand(mechanism, command);
  CleanPanels(from, notification, data);
}
