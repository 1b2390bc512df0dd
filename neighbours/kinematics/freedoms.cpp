#include "neighbours/kinematics/freedoms.h"

#include <Eigen/Dense>
#include <algorithm>

namespace kinematics {
// Along and about the three directions of the joint's frame; the third one is its axis.
struct Taken {
  QORSiKiJointType type;
  bool along[3], about[3];
};

static constexpr Taken takenByJoints[] = {
    {QORSiKiPrismatic, {true, true, false}, {true, true, true}},
    {QORSiKiRevolute, {true, true, true}, {true, true, false}},
    {QORSiKiRigid, {true, true, true}, {true, true, true}},
    {QORSiKiSpherical, {true, true, true}, {false, false, false}},
    {QORSiKiActuator, {true, true, false}, {true, true, false}},
    {QORSiKiPlanar, {false, false, true}, {true, true, false}},
};

// Speeds are those of the whole space moving with a body: a turn about the centre of all joints, then a translation.
// Turns count in lengths too, so that the rank doesn't depend on the size of the mechanism.
class Equations {
 public:
  Equations(int bodies, const std::vector<JointFrame>& joints) : unknowns(6 * bodies) {
    for (const JointFrame& joint : joints) centre += PointOf(joint) / double(joints.size());
    for (const JointFrame& joint : joints) size = std::max(size, (PointOf(joint) - centre).norm());
  }

  void Add(const JointFrame& joint, bool withCommands) {
    Eigen::Vector3d axis = Eigen::Vector3d(joint.numbers + 3);
    if (axis.isZero()) axis = Eigen::Vector3d::UnitZ();
    axis.normalize();
    Eigen::Vector3d across = axis.unitOrthogonal();
    const Eigen::Vector3d frame[] = {across, axis.cross(across), axis};
    const Taken* taken = std::ranges::find(takenByJoints, joint.type, &Taken::type);
    for (int i = 0; i < 3 && taken != std::end(takenByJoints); ++i) {
      if (taken->along[i]) Along(joint, frame[i]);
      if (taken->about[i]) About(joint, frame[i]);
    }
    if (!withCommands) return;
    for (QORSiKiCmdType command : joint.commands) command == QORSiKiAngle ? About(joint, axis) : Along(joint, axis);
  }

  Freedoms Count() const {
    if (rows.empty() || !unknowns) return {unknowns, int(rows.size())};
    Eigen::MatrixXd matrix(rows.size(), unknowns);
    for (std::size_t i = 0; i < rows.size(); ++i) matrix.row(i) = rows[i];
    Eigen::ColPivHouseholderQR<Eigen::MatrixXd> decomposed;
    decomposed.setThreshold(1e-7);  // places are solved to about 1e-10 of the size
    int rank = int(decomposed.compute(matrix).rank());
    return {unknowns - rank, int(rows.size()) - rank};
  }

 private:
  static Eigen::Vector3d PointOf(const JointFrame& joint) { return Eigen::Vector3d(joint.numbers); }

  void Along(const JointFrame& joint, const Eigen::Vector3d& direction) {
    AddRow(joint, (PointOf(joint) - centre).cross(direction) / size, direction);
  }

  void About(const JointFrame& joint, const Eigen::Vector3d& direction) {
    AddRow(joint, direction, Eigen::Vector3d::Zero());
  }

  void AddRow(const JointFrame& joint, const Eigen::Vector3d& turn, const Eigen::Vector3d& translation) {
    Eigen::RowVectorXd row = Eigen::RowVectorXd::Zero(unknowns);
    for (auto [body, sign] : {std::pair(joint.first, -1.0), std::pair(joint.second, 1.0)}) {
      if (body < 0) continue;
      row.segment(6 * body, 3) += sign * turn;
      row.segment(6 * body + 3, 3) += sign * translation;
    }
    rows.push_back(row);
  }

  const int unknowns;
  Eigen::Vector3d centre = Eigen::Vector3d::Zero();
  double size = 1;
  std::vector<Eigen::RowVectorXd> rows;
};

Freedoms CountFreedoms(int bodies, const std::vector<JointFrame>& joints, bool withCommands) {
  Equations equations(bodies, joints);
  for (const JointFrame& joint : joints) equations.Add(joint, withCommands);
  return equations.Count();
}
}  // namespace kinematics
