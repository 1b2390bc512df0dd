#pragma once
// Counts the freedoms of joined bodies. Each joint takes some of the six ways in which its second body can move against
// the first; a command takes one more. What a flat loop can do depends on how its axes lie, so it is the rank of these
// equations that counts, not their number. It is that which the mechanism has in general, also where it is folded flat.
#include <vector>

#include "neighbours/kinematics/joint_types.h"

namespace kinematics {
struct JointFrame {
  QORSiKiJointType type;
  int first, second;       // bodies from 0; -1 stays where it is
  double numbers[6] = {};  // a point and the axis, or the normal of a plane
  std::vector<QORSiKiCmdType> commands;
};

struct Freedoms {
  int open, redundant;
};

Freedoms CountFreedoms(int bodies, const std::vector<JointFrame>& joints, bool withCommands);
}  // namespace kinematics
