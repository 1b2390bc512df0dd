#pragma once
// Drives one freedom of a joint.
#include "neighbours/kinematics/joint_types.h"
#include "system/component.h"
#include "system/lists.h"

QOR_DECLARE(QORISiJoint)

class QORISiCmd : public QORBaseUnknown {
  QOR_INTERFACE(QORISiCmd, QORBaseUnknown, "c4ca7e10-a52c-4ef4-8c50-c4c69ae72ec5", "QORKiiKinematicsItf")
  virtual QORSiKiCmdType GetType() = 0;
  virtual QORISiJoint_var GetJoint() = 0;  // empty when the joint is gone
};
QOR_HANDLE(QORISiCmd)
