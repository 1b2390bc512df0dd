#pragma once
// Shows the geometry that places a joint, and offers its commands. While a joint is created, the elements come one
// after the other; of a joint that exists, all are shown.
#include <vector>

#include "neighbours/kinematics/QORISiJoint.h"
#include "panels/QORDlgCheckButton.h"
#include "panels/QORDlgFrame.h"
#include "panels/QORDlgLabel.h"
#include "panels/QORDlgSelectorList.h"

class QORPathElementAgent;

class QORSiJntFromGeomFrame : public QORDlgFrame {
 public:
  enum Mode { Creation = 1, Edition = 2 };
  struct Row;

  QORSiJntFromGeomFrame(QORDialog* parent, const QORString& name, QORSiKiJointType type, int mode,
                        const QORISiJoint_var& joint);

  const char* GetResourceFilename(int level) override;

  // Slots count from 0, in the order in which the elements are picked. Without an agent the slot gets empty.
  void UpdateSelection(int slot, QORPathElementAgent* agent);

  int GetAngleCommand() const { return angleCommand; }  // 1 while the box is checked

  int GetLengthCommand() const { return lengthCommand; }

 private:
  void AddRow(const Row& row, int position);
  QORUnicodeString TextFromJoint(const Row& row, int which);
  QORDlgCheckButton* AddCheck(const char* name, int row, QORSiKiCmdType type);
  void evt_AngleCmdCheckModified(QORCommand*, QORNotification*, void*);
  void evt_LengthCmdCheckModified(QORCommand*, QORNotification*, void*);

  const int mode;
  const QORISiJoint_var joint;
  QORDlgFrame* labelFrame;
  QORDlgLabel* label;
  std::vector<QORDlgSelectorList*> lists;  // by slot
  QORDlgCheckButton *angleCheck = nullptr, *lengthCheck = nullptr;
  int angleCommand = 0, lengthCommand = 0;
};
