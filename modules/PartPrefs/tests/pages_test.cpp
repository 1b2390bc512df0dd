// The option pages of parts, as a person uses them.
#include <filesystem>
#include <fstream>

#include "PartPrefs/settings/QORMMSelectSettings.h"
#include "PartPrefs/settings/QORMMTreeViewSettings.h"
#include "PartPrefs/settings/QORMmuLevelManager.h"
#include "PartPrefs/settings/QORVisuCstSettings.h"
#include "panels/testing/Office.h"
#include "system/environment.h"

namespace {
struct Options : Office, QOREventSubscriber {
  Options() {
    for (const char* event : {QORMMTreeViewSettings::VisuConstraint(), QORMMTreeViewSettings::VisuRelation(),
                              QORMMTreeViewSettings::VisuExternal()})
      AddCallback(QORBaseUnknown_var(tree), event, &Options::Hear);
    for (const char* event : {QORMMSelectSettings::SynchroUpdate(), QORMMSelectSettings::ImportsVisualization()})
      AddCallback(QORBaseUnknown_var(general), event, &Options::Hear);
  }

  ~Options() override {
    RemoveSubscriberCallbacks(QORBaseUnknown_var(tree));
    RemoveSubscriberCallbacks(QORBaseUnknown_var(general));
  }

  void Hear(const char* event, void*, QORNotification*, void*, long) { heard += std::string(event) + " "; }

  QORMMTreeViewSettings* tree = QORMMTreeViewSettings::GetTreeViewSettings();
  QORMMSelectSettings* general = QORMMSelectSettings::GetSelectSettings();
  QORVisuCstSettings* constraints = QORVisuCstSettings::GetVisuCstSettings();
  std::string heard;
};
}  // namespace

TEST_F(Options, AreKeptAndToldAtOK) {
  general->SetDeleteMode(0x21);
  Play(R"(
start Options
line Options/Pages General
expect panel Options/DeletePanelCheck_ 0
check Options/DeletePanelCheck_
expect panel Options/SynchroUpdateCheck_ 1
check Options/SynchroUpdateCheck_ 0
check Options/ImportsVisualizationCheck_
check Options/SelectLinkCheck_
line Options/Pages Tree
expect panel Options/CollSketch 1
check Options/CollSketch 0
check Options/Cst
press Options/Apply)");
  EXPECT_EQ(general->GetDeleteMode(), 0u);
  EXPECT_EQ(general->GetSelectLink(), 1);
  EXPECT_EQ(tree->GetCollapseSketch(), 1);
  EXPECT_EQ(heard,
            "QORMMSelectSettingsSynchroUpdateEvt QORMMSelectSettingsImportsVisualizationEvt "
            "QORMMTreeViewSettingsVisuConstraintEvt ");
  heard.clear();
  Play("check Options/Cst 0\npress Options/OK");
  EXPECT_EQ(tree->GetVisuConstraint(), 0);
  EXPECT_EQ(heard, "QORMMTreeViewSettingsVisuConstraintEvt ") << "the change back is told too";
}

TEST_F(Options, CancelBringsAllBack) {
  tree->SetVisuRelation(0);
  general->SetDeleteMode(0);
  constraints->Save();
  Play(R"(
start Options
line Options/Pages General
check Options/DeletePanelCheck_ 0
line Options/Pages Tree
check Options/Rel
line Options/Pages Constraints
set Options/Gapeditor 5mm
press Options/Reset
set Options/Gapeditor 7mm
press Options/Cancel)");
  EXPECT_EQ(general->GetDeleteMode(), 0u);
  EXPECT_EQ(tree->GetVisuRelation(), 0);
  EXPECT_EQ(constraints->GetGap(), 2);
  EXPECT_EQ(heard, "");
}

TEST_F(Options, OfConstraintsAreStoredInMillimetresAndDegrees) {
  Play(R"(
start Options
line Options/Pages Constraints
set Options/Gapeditor 5mm
set Options/Angleeditor 2deg
line Options/Scale_combo Large
line Options/Status_ok_combo Blue
check Options/Show_iconic_line 0
press Options/OK)");
  EXPECT_NEAR(constraints->GetGap(), 5, 1e-12);
  EXPECT_NEAR(constraints->GetAngle(), 2, 1e-12);
  EXPECT_EQ(constraints->GetDemihaut(), 1);
  EXPECT_EQ(constraints->ColorStatus(1)[2], 255);
  EXPECT_EQ(constraints->ColorStatus(3)[0], 64);
  double stored = 0;
  constraints->GetRepository()->ReadSetting("Gap", &stored);
  EXPECT_NEAR(stored, 5, 1e-12);

  Play("start Options\nline Options/Pages Constraints");
  Try("set Options/Gapeditor -5mm");
  Try("set Options/Angleeditor 400deg");
  EXPECT_NEAR(constraints->GetGap(), 5, 1e-12) << "senseless values change nothing";
  EXPECT_NEAR(constraints->GetAngle(), 2, 1e-12);
  Play("press Options/Reset\npress Options/OK");
  EXPECT_EQ(constraints->GetGap(), 2);
  EXPECT_EQ(constraints->ShowIconicLine(), 1);
}

TEST_F(Options, LockedByTheAdministratorStayLocked) {
  std::string folder = getenv("QORUserPath") + std::string("/administrator");
  std::filesystem::create_directory(folder);
  std::ofstream(folder + "/part.txt") << "\tVisuParameter\nVisuParameter\t1\n";
  setenv("QORAdminPath", folder.c_str(), 1);
  tree->ResetToAdminValues();
  Play(R"(
start Options
line Options/Pages Tree
expect panel Options/Parm 1
expect sensitive Options/Parm 0
check Options/LockParm 0
expect sensitive Options/Parm 0
expect panel Options/LockParm 1
check Options/LockCst 1
expect sensitive Options/Cst 0
check Options/LockCst 0
expect sensitive Options/Cst 1
press Options/Cancel)");
  unsetenv("QORAdminPath");
  tree->ResetToAdminValues();
}

TEST(Switches, AreReadOnce) {
  EXPECT_EQ(QORMmuLevelManager::REROUTE_AVAL(), 1);
  setenv("OPENFEATURE_JWR3", "", 1);
  EXPECT_EQ(QORMmuLevelManager::OPENFEATURE_JWR3(), 1) << "whatever its value";
  unsetenv("OPENFEATURE_JWR3");
  EXPECT_EQ(QORMmuLevelManager::OPENFEATURE_JWR3(), 1);
  EXPECT_EQ(QORMmuLevelManager::ISOLATE_GEOM(), 0);
}
