#pragma once
// Changes a mechanism. An empty name is replaced by a new one.
#include "neighbours/kinematics/QORISiCmd.h"
#include "neighbours/kinematics/QORISiJoint.h"

QOR_DECLARE(QORICst)
QOR_DECLARE(QORIProduct)

class QORISiMechEdition : public QORBaseUnknown {
  QOR_INTERFACE(QORISiMechEdition, QORBaseUnknown, "14aa0b8e-2b2d-4b14-95e5-9b8bb2655c21", "QORKiiKinematicsItf")
  virtual QORISiJoint_var AddJoint(QORUnicodeString name, QORSiKiJointType type,
                                   const QORListValQORBaseUnknown_var& constraints, const QORIProduct_var& first,
                                   const QORIProduct_var& second, int synchronise) = 0;
  // Only an actuator lets people choose the type; empty when the joint has no such command.
  virtual QORISiCmd_var AddCommand(QORUnicodeString name, const QORISiJoint_var& joint, QORSiKiCmdType type) = 0;
  // All commands that joints of its type can have; the last one is answered.
  virtual QORISiCmd_var AddCommand(QORUnicodeString name, const QORISiJoint_var& joint) = 0;
  virtual void AddFix(const QORICst_var& fix) = 0;
};
QOR_HANDLE(QORISiMechEdition)
