#pragma once
// Kinds of joints and of the commands that drive them. The numbers are stored in documents.
#include "system/text.h"

enum QORSiKiJointType : int {
  QORSiKiPrismatic = 1,
  QORSiKiRevolute = 2,
  QORSiKiRigid = 10,
  QORSiKiSpherical = 11,
  QORSiKiActuator = 15,  // turns about an axis and slides along it
  QORSiKiPlanar = 23
};

enum QORSiKiCmdType : int { QORSiKiNoCmd = 0, QORSiKiAngle = 1, QORSiKiLength = 2 };

// For people; empty for other numbers.
QORUnicodeString GetReadableName(QORSiKiJointType type);
QORUnicodeString GetReadableCmdName(QORSiKiCmdType type);
