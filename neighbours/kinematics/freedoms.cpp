#include "neighbours/kinematics/freedoms.h"

#include <Eigen/Dense>
#include <algorithm>
#include <cmath>
#include <map>

#include "solver/descent.h"
#include "solver/vectors.h"

namespace kinematics {
using solver::Motion, solver::Point;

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

static constexpr double Solved = 1e-7;  // what is smaller is none: places are solved to about 1e-10 of the size

// Unknowns are the motions of the whole space with a body: a turn about the centre of all joints, then a translation.
// Turns count in lengths too, so that the rank doesn't depend on the size of the mechanism.
class Linkage : public solver::System {
 public:
  Linkage(int bodies, const std::vector<JointFrame>& joints) : joints(joints), motions(std::size_t(bodies)) {
    unknowns = 6 * bodies;
    for (const JointFrame& joint : joints) centre = centre + 1 / double(joints.size()) * PointOf(joint);
    for (const JointFrame& joint : joints) size = std::max(size, Length(PointOf(joint) - centre));
  }

  // Where bars lie in one line, equations follow from each other that don't elsewhere. So what counts is the greatest
  // rank, here and a small way on. Where a single motion seems left, but leads nowhere, nothing moves.
  Freedoms Count(bool withCommands) {
    const int equations = int(List(withCommands).size()), most = std::min(equations, unknowns);
    const int left = unknowns - RankOf(false, Solved);
    int rank = RankOf(withCommands, Solved), found = 0;
    for (int number = 1; number <= 12 && found < 6 && rank < most; ++number) {
      if (!GoOn(number)) continue;
      ++found;
      rank = std::max(rank, RankOf(withCommands, 10 * Solved));
    }
    if (left == 1 && !found) rank = most;
    return {unknowns - rank, equations - rank};
  }

 private:
  struct Equation {
    const JointFrame* joint;
    double error;
    Point turn, translation;  // by which the second body changes it; the first one does the opposite
  };

  static Point PointOf(const JointFrame& joint) { return {joint.numbers[0], joint.numbers[1], joint.numbers[2]}; }

  Motion MotionOf(int body) const { return body < 0 ? Motion() : motions[std::size_t(body)]; }

  std::vector<Equation> List(bool withCommands) const {
    std::vector<Equation> equations;
    for (const JointFrame& joint : joints) {
      const Point axis = solver::Unit({joint.numbers[3], joint.numbers[4], joint.numbers[5]});
      const Point across = solver::Unit(Cross(axis, std::abs(axis.x) < 0.8 ? Point(1, 0, 0) : Point(0, 1, 0)));
      const Point frame[] = {across, Cross(axis, across), axis};
      const Motion first = MotionOf(joint.first), second = MotionOf(joint.second);
      const Point place = second(PointOf(joint));
      auto along = [&](int i) {
        const Point direction = first.Turn(frame[i]);
        equations.push_back({&joint, Dot(place - first(PointOf(joint)), direction),
                             1 / size * Cross(place - centre, direction), direction});
      };
      auto about = [&](int i) {  // two others stay square to each other, and the free axis is one of them
        const int carried = i == 2 ? 0 : 2;
        const Point moving = second.Turn(frame[carried]), still = first.Turn(frame[3 - i - carried]);
        equations.push_back({&joint, size * Dot(moving, still), Cross(moving, still), {}});
      };
      const Taken* taken = std::ranges::find(takenByJoints, joint.type, &Taken::type);
      for (int i = 0; i < 3 && taken != std::end(takenByJoints); ++i) {
        if (taken->along[i]) along(i);
        if (taken->about[i]) about(i);
      }
      if (!withCommands) continue;
      for (QORSiKiCmdType command : joint.commands) command == QORSiKiAngle ? about(2) : along(2);
    }
    return equations;
  }

  std::vector<solver::Slope> SlopesOf(const std::vector<Equation>& equations) const {
    std::vector<solver::Slope> slopes;
    for (int row = 0; row < int(equations.size()); ++row) {
      const Equation& e = equations[std::size_t(row)];
      const double numbers[] = {e.turn.x, e.turn.y, e.turn.z, e.translation.x, e.translation.y, e.translation.z};
      for (auto [body, sign] : {std::pair(e.joint->first, -1.0), std::pair(e.joint->second, 1.0)})
        for (int i = 0; i < 6 && body >= 0; ++i) slopes.push_back({row, 6 * body + i, sign * numbers[i]});
    }
    return slopes;
  }

  int RankOf(bool withCommands, double threshold) const {
    const auto equations = List(withCommands);
    if (equations.empty() || !unknowns) return 0;
    Eigen::MatrixXd matrix = Eigen::MatrixXd::Zero(Eigen::Index(equations.size()), unknowns);
    for (const solver::Slope& slope : SlopesOf(equations)) matrix(slope.error, slope.unknown) += slope.value;
    Eigen::ColPivHouseholderQR<Eigen::MatrixXd> decomposed;
    decomposed.setThreshold(threshold);
    return int(decomposed.compute(matrix).rank());
  }

  // Goes a small way from the present place, in another direction for each number, and lets the joints hold there.
  // False when they can't, or the bodies only creep back.
  bool GoOn(int number) {
    motions.assign(motions.size(), {});
    std::vector<double> step(std::size_t(unknowns), 0);
    for (std::size_t i = 0; i < step.size(); ++i) step[i] = std::sin(number * (1 + 2.3 * double(i)));
    step = solver::Allowed(*this, step);
    double most = 0;
    for (double part : step) most = std::max(most, std::abs(part));
    const double way = 0.05 * size;
    for (double& part : step) part *= way / most;
    Keep();
    Step(step);
    if (solver::Descend(*this, 20) > 0.1 * solver::Acceptable * size) return false;
    return std::ranges::any_of(motions, [&](const Motion& motion) {
      return Length(motion(centre) - centre) + size * Length(motion.GetRotation()) > 0.01 * way;
    });
  }

  std::vector<double> Errors() override {
    std::vector<double> errors;
    for (const Equation& equation : List(false)) errors.push_back(equation.error);
    return errors;
  }

  std::vector<solver::Slope> Slopes() override { return SlopesOf(List(false)); }

  void Keep() override { kept = motions; }

  void Step(const std::vector<double>& step) override {
    for (std::size_t i = 0; i < motions.size(); ++i) {
      const double* s = &step[6 * i];
      motions[i] = Motion::Rotation(1 / size * Point(s[0], s[1], s[2]), centre) * kept[i];
      motions[i].shift = motions[i].shift + Point(s[3], s[4], s[5]);
    }
  }

  const std::vector<JointFrame>& joints;
  std::vector<Motion> motions, kept;  // from the present places
  Point centre;
};

// What only stands on the same ground is counted apart: each may lead on, or be stuck, whatever the others do.
Freedoms CountFreedoms(int bodies, const std::vector<JointFrame>& joints, bool withCommands) {
  std::vector<std::vector<int>> joined;
  for (const JointFrame& joint : joints) {
    joined.emplace_back();
    for (int body : {joint.first, joint.second})
      if (body >= 0) joined.back().push_back(body);
  }
  Freedoms sum{6 * bodies, 0};
  for (const std::vector<int>& group : solver::Group(joined, bodies)) {
    std::vector<JointFrame> own;
    std::map<int, int> numbers = {{-1, -1}};  // of the bodies, among those of the group
    for (int i : group) {
      JointFrame& joint = own.emplace_back(joints[std::size_t(i)]);
      for (int* body : {&joint.first, &joint.second})
        *body = numbers.try_emplace(*body, int(numbers.size()) - 1).first->second;
    }
    const int moving = int(numbers.size()) - 1;
    const Freedoms found = Linkage(moving, own).Count(withCommands);
    sum.open += found.open - 6 * moving;
    sum.redundant += found.redundant;
  }
  return sum;
}
}  // namespace kinematics
