#pragma once
// Panels in which mechanisms, joints and commands are edited. All have a name.
#include "LinkageSim/panels/QORSiJntFromGeomFrame.h"
#include "neighbours/kinematics/QORISiCmd.h"
#include "neighbours/kinematics/QORISiMechanism.h"
#include "panels/QORDlgDialog.h"
#include "panels/QORDlgEditor.h"

class QORSiEditPanel : public QORDlgDialog {
 public:
  QORUnicodeString GetEnteredName() const { return nameEditor->GetText(); }

 protected:
  // The widgets of the name are called "MechNameLabel" and "MechNameEditor", for the kind "Mech".
  QORSiEditPanel(const char* kind, const QORBaseUnknown_var& object);
  QORUnicodeString TitleFor(const char* catalog, const QORUnicodeString& type) const;

  QORDlgFrame* mainFrame;
  QORDlgLabel* nameLabel;
  QORDlgEditor* nameEditor;
};

class QORSiEditMechPanel : public QORSiEditPanel {
 public:
  explicit QORSiEditMechPanel(const QORISiMechanism_var& mechanism);
  const char* GetResourceFilename(int level) override;
};

class QORSiEditCmdPanel : public QORSiEditPanel {
 public:
  explicit QORSiEditCmdPanel(const QORISiCmd_var& command);
  const char* GetResourceFilename(int level) override;
};

class QORSiEditJointPanel : public QORSiEditPanel {
 public:
  explicit QORSiEditJointPanel(const QORISiJoint_var& joint);
  const char* GetResourceFilename(int level) override;

  int AngleCommand() const { return geometryFrame->GetAngleCommand(); }

  int LengthCommand() const { return geometryFrame->GetLengthCommand(); }

 private:
  QORSiJntFromGeomFrame* geometryFrame;
};
