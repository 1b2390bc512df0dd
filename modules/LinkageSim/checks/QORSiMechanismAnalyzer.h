#pragma once
// Tells people what a change did to their mechanism. A command constructs one, lets it look before the change, asks for
// the status after it, and shows the notice when there is one. It may end when the notice was answered.
#include "neighbours/kinematics/QORISiMechanism.h"
#include "panels/QORDlgNotify.h"

class QORSiMechanismAnalyzer : public QORCommand {
  QOR_CLASS(QORSiMechanismAnalyzer, QORCommand)
  QORSiMechanismAnalyzer();
  ~QORSiMechanismAnalyzer() override;

  // Dispatched when the notice was answered.
  static const char* OK_WARNING_PANEL();

  void SetMechanism(const QORISiMechanism_var& given) { mechanism = given; }

  void GetInfoBeforeCreation(const QORISiMechanism_var& mechanism);

  // Whether each pair of connectors can be laid into each other. Once it was impossible, it stays so.
  unsigned char PossibleToCreateJoint(QORSiKiJointType type, QORListValQORBaseUnknown_var connectors);

  void SetImpossible() { possible = 0; }

  unsigned char IsPossible() const { return possible; }

  // Decides once. Not 0: there is a notice.
  unsigned char GetStatus(const QORISiJoint_var& joint, const QORISiCmd_var& angle, const QORISiCmd_var& length,
                          int checkFixedPart);
  void DisplayPanel();

 protected:
  unsigned char JointAlreadyExist(const QORISiJoint_var& joint);
  void CleanPanels(QORCommand*, QORNotification*, void*);
  void DeleteCommands(QORCommand*, QORNotification*, void*);

 private:
  // In the order of the figures that a mechanism gives.
  struct Figures {
    int freedoms = -1, freedomsLeft = -1, redundant = -1, redundantWithCommands = -1;
  };

  bool CanBeSimulated(const Figures& figures, HRESULT result) const;
  int Decide(const QORISiJoint_var& joint, int checkFixedPart);

  unsigned char possible = 1;
  QORISiMechanism_var mechanism;
  qor::Weak<QORDlgNotify> notice;
  Figures before;
  int status = -1;
  QORISiCmd_var command1, command2;
  bool wasSimulable = false;
};
