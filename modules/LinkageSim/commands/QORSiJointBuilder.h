#pragma once
// Joins two components by what people pick on them. Each kind of joint has a command of its own, which differs from the
// others by a row of the table in joint_kinds.cpp.
#include <memory>
#include <vector>

#include "LinkageSim/checks/QORSiKinFilter.h"
#include "LinkageSim/commands/QORSiCreationBuilder.h"

struct JointPick {
  const char *agent, *element, *prompt, *message;
};

struct JointKind {
  QORSiKiJointType type;
  const char* header;
  std::vector<JointPick> picks;
  // Whether the mechanism is looked at before the joint is there. Else it is the commands alone that are judged.
  bool countsJoint;
};

class QORSiJointBuilder : public QORSiCreationBuilder {
  QOR_CLASS(QORSiJointBuilder, QORSiCreationBuilder)
  static constexpr bool CreatedByName = false;

  unsigned char Create(void*) override;

 protected:
  explicit QORSiJointBuilder(const JointKind& kind);

  QORDlgDialog* MakePanel() override;
  QORSiCurrentMechFrame* GetMechanismFrame() override;
  QORDialogState* BuildSteps(QORDialogState* created) override;
  void MechSelectNotif(QORCommand*, QORNotification*, void*) override;
  unsigned char UpdateMechanismList(void*) override;
  unsigned char PanelToDisplay(void*) override;

 private:
  QORIProduct_var ProductOf(int pick) const;  // that holds the picked element
  unsigned char NextSelection(void*);
  unsigned char PreviousSelection(void*);
  bool Inverse() const;
  QORListValQORBaseUnknown_var MakeConnectors() const;
  void Join(const QORISiMechanism_var& mechanism);

  const JointKind& kind;
  std::unique_ptr<QORSiKinFilter> filter;   // shared by the agents
  std::vector<QORSelectPathAgent*> agents;  // one for each pick
  int count = 0;                            // of picks made
  QORISiJoint_var joint;
  QORISiCmd_var angle, length;
};
