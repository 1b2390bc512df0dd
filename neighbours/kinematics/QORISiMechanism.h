#pragma once
// A mechanism: joints between products, commands that drive them, and a product that stays where it is. Commands count
// from 1. Nothing moves here yet: what belongs to a movement answers E_FAIL.
#include "neighbours/kinematics/QORISiCmd.h"
#include "neighbours/kinematics/QORISiJoint.h"

class QORISiMechanism : public QORBaseUnknown {
  QOR_INTERFACE(QORISiMechanism, QORBaseUnknown, "e3e7acf0-0b10-4141-a3d1-0ca8a26ade65", "QORKiiKinematicsItf")
  virtual QORUnicodeString GetName() = 0;
  virtual int GetJointCount() = 0;
  virtual QORListValQORISiJoint_var GetJointList() = 0;
  virtual int GetCommandCount() = 0;
  virtual HRESULT GetCmdValues(QORListVal<double>& values) = 0;
  virtual QORSiKiCmdType GetCmdType(int command) = 0;
  virtual QORUnicodeString GetCmdName(int command) = 0;
  virtual QORISiJoint_var GetCmdJoint(int command) = 0;
  virtual QORISiLink_var GetCmdRefPart(int command) = 0;  // the first product of its joint
  virtual QORISiLink_var GetCmdMovingPart(int command) = 0;
  virtual QORISiLink_var GetFixedPart() = 0;           // empty without one
  virtual QORListValQORISiLink_var GetPartList() = 0;  // the products that are joined
  virtual QORListValQORISiLink_var GetLinkList() = 0;  // what moves with them: the components below the root
  virtual int IsItSimulable() = 0;                     // its commands drive every freedom, each once
  virtual HRESULT GetDimension(int& dimension) = 0;
  virtual int GetDOF() = 0;  // freedoms that no command drives
  virtual HRESULT PrepareMovementComputationContext() = 0;
  virtual HRESULT DirectKinematics(const QORListVal<double>& values) = 0;
  virtual HRESULT CleanUpMovementComputationContext() = 0;
  // Freedoms without and with the commands, then equations that say nothing new, without and with the commands. They
  // hold at the present places. Negative when the geometry of a joint is gone; the figures are 0 then.
  virtual HRESULT GetDOFAndDOH(int& freedoms, int& freedomsLeft, int& redundant, int& redundantWithCommands) = 0;
};
QOR_HANDLE(QORISiMechanism)
