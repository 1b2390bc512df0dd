#pragma once
// Follows the creation of a joint: its mechanism, its name, what was picked and the commands that are to drive it.
#include "LinkageSim/panels/QORSiCurrentMechFrame.h"
#include "LinkageSim/panels/QORSiJntFromGeomFrame.h"
#include "panels/QORDlgDialog.h"
#include "panels/QORDlgEditor.h"

class QORSiNewJointPanel : public QORDlgDialog {
 public:
  explicit QORSiNewJointPanel(QORSiKiJointType type);

  const char* GetResourceFilename(int level) override;

  QORSiCurrentMechFrame* GetMechanismFrame() const { return mechanismFrame; }

  QORSiJntFromGeomFrame* GetGeometryFrame() const { return geometryFrame; }

  QORDlgEditor* GetNameEditor() const { return nameEditor; }

  int AngleCommand() const { return geometryFrame->GetAngleCommand(); }

  int LengthCommand() const { return geometryFrame->GetLengthCommand(); }

 private:
  QORDlgFrame* mainFrame;
  QORSiCurrentMechFrame* mechanismFrame;
  QORDlgFrame* nameFrame;
  QORDlgLabel* nameLabel;
  QORDlgEditor* nameEditor;
  QORSiJntFromGeomFrame* geometryFrame;
};
