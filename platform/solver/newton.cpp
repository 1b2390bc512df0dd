#include "solver/newton.h"

#include <Eigen/Dense>
#include <numeric>
#include <utility>

namespace solver {
using Eigen::MatrixXd, Eigen::VectorXd;

// Errors as parts of the size: where to stop, and what may be left when elements that nothing can move, or constraints
// that say the same twice, are not exact themselves.
static constexpr double Precision = 1e-11, Acceptable = 1e-8;

// --- Groups ---

std::vector<std::vector<int>> Split(const Problem& problem, const std::vector<int>& ties) {
  std::vector<int> leader(problem.bodies.size());
  std::iota(leader.begin(), leader.end(), 0);
  auto find = [&](int body) {
    while (leader[body] != body) {
      leader[body] = leader[leader[body]];
      body = leader[body];
    }
    return body;
  };
  auto moving = [&](int body) { return body >= 0 && problem.bodies[body].moving > 0; };
  auto any = [&](const Tie& tie) {
    for (int body : tie.bodies)
      if (moving(body)) return body;
    return -1;
  };
  for (int tie : ties)
    for (int body : problem.ties[tie].bodies)
      if (moving(body)) leader[find(body)] = find(any(problem.ties[tie]));

  std::vector<std::vector<int>> groups;
  std::vector<int> place(problem.bodies.size(), -1);
  for (int tie : ties) {
    int body = any(problem.ties[tie]);
    int* at = body < 0 ? nullptr : &place[find(body)];
    if (!at || *at < 0) {
      if (at) *at = int(groups.size());
      groups.emplace_back();
    }
    (at ? groups[*at] : groups.back()).push_back(tie);
  }
  return groups;
}

// --- One group ---

namespace {
class Run {
 public:
  Run(Problem& problem, const std::vector<int>& ties) : problem(problem), ties(ties), place(problem.bodies.size(), -1) {
    for (int tie : ties)
      for (int body : problem.ties[tie].bodies)
        if (body >= 0 && problem.bodies[body].moving > 0 && place[body] < 0) {
          place[body] = int(moving.size());
          moving.push_back(body);
        }
    for (int body : moving) start.push_back(problem.bodies[body].motion);
  }

  // Senses and sides that are open are chosen by the position; another one may lead further when this one does not.
  bool Solve(Miss* miss) {
    double least = std::numeric_limits<double>::infinity();
    int starts = moving.size() > 20 ? std::min(problem.starts, 2) : problem.starts;  // seconds each, in the end
    for (int attempt = 0; attempt < starts; ++attempt) {
      for (size_t i = 0; i < moving.size(); ++i) {
        Body& body = problem.bodies[moving[i]];
        body.motion = start[i];
        if (attempt) body.motion = Motion::Rotation(Turn(attempt, int(i)), start[i](body.centre)) * start[i];
      }
      Choose();
      double error = Descend();
      if (error <= Acceptable * problem.size) return true;
      if (miss && error < least) Tell(*miss);
      least = std::min(least, error);
      if (moving.empty()) break;
    }
    for (size_t i = 0; i < moving.size(); ++i) problem.bodies[moving[i]].motion = start[i];
    return false;
  }

 private:
  // Repeatable, and different for each body.
  static Point Turn(int attempt, int body) {
    double angle = 0.4 + 0.45 * (attempt - 1), around = 2.399963 * (attempt + 7 * body), up = std::cos(1.7 * around);
    double flat = std::sqrt(1 - up * up);
    return angle * Point(flat * std::cos(around), flat * std::sin(around), up);
  }

  Element<double> At(const Element<double>& element, int body) const {
    if (body < 0) return element;
    const Motion& motion = problem.bodies[body].motion;
    return {element.kind, motion(element.point), motion.Turn(element.direction), element.size};
  }

  Condition ConditionOf(const Tie& tie) const {
    Condition condition = tie.wish->ConditionAt(problem.size);
    condition.parallelAxes |= tie.parallelAxes;
    if (tie.wish->hinge) condition.hinge = At(tie.hinge, tie.bodies[2]).direction;
    return condition;
  }

  void Choose() {
    conditions.clear();
    for (int i : ties) {
      const Tie& tie = problem.ties[i];
      Condition& condition = conditions.emplace_back(ConditionOf(tie));
      condition.solution =
          Nearest(condition, tie.wish->solution, At(tie.first, tie.bodies[0]), At(tie.second, tie.bodies[1]));
    }
  }

  void Follow() {  // the hinges
    for (size_t i = 0; i < ties.size(); ++i) {
      const Tie& tie = problem.ties[ties[i]];
      if (tie.wish->hinge) conditions[i].hinge = At(tie.hinge, tie.bodies[2]).direction;
    }
  }

  VectorXd Errors() {
    Follow();
    std::vector<double> rows;
    for (size_t i = 0; i < ties.size(); ++i) {
      const Tie& tie = problem.ties[ties[i]];
      WriteEquations(conditions[i], At(tie.first, tie.bodies[0]), At(tie.second, tie.bodies[1]),
                     [&](double error) { rows.push_back(error); });
    }
    return Eigen::Map<VectorXd>(rows.data(), rows.size());
  }

  void Tell(Miss& miss) {
    for (size_t i = 0; i < ties.size(); ++i) {
      const Tie& tie = problem.ties[ties[i]];
      miss.errors[ties[i]] = ErrorOf(conditions[i], At(tie.first, tie.bodies[0]), At(tie.second, tie.bodies[1]));
    }
    for (int body : moving) miss.motions[body] = problem.bodies[body].motion;
  }

  // The element with its slopes: a small turn about the centre of its body, measured at the size, and a shift.
  Element<Dual> Sloped(const Element<double>& given, int body, int offset) const {
    Element<double> e = At(given, body);
    Element<Dual> sloped{e.kind, Vector<Dual>(e.point), Vector<Dual>(e.direction), e.size};
    if (body < 0 || place[body] < 0) return sloped;
    const Body& moved = problem.bodies[body];
    Point arm = 1 / problem.size * (e.point - moved.motion(moved.centre)), turned = 1 / problem.size * e.direction;
    auto cross = [&](Vector<Dual>& v, const Point& a) {  // axis x a, by the axis
      v.x.slopes[offset + 1] = a.z;
      v.x.slopes[offset + 2] = -a.y;
      v.y.slopes[offset + 0] = -a.z;
      v.y.slopes[offset + 2] = a.x;
      v.z.slopes[offset + 0] = a.y;
      v.z.slopes[offset + 1] = -a.x;
    };
    cross(sloped.point, arm);
    cross(sloped.direction, turned);
    sloped.point.x.slopes[offset + 3] = 1;
    sloped.point.y.slopes[offset + 4] = 1;
    sloped.point.z.slopes[offset + 5] = 1;
    return sloped;
  }

  MatrixXd Slopes(int rows) const {
    MatrixXd slopes = MatrixXd::Zero(rows, 6 * moving.size());
    int row = 0;
    for (size_t i = 0; i < ties.size(); ++i) {
      const Tie& tie = problem.ties[ties[i]];
      WriteEquations(conditions[i], Sloped(tie.first, tie.bodies[0], 0), Sloped(tie.second, tie.bodies[1], 6),
                     [&](const Dual& error) {
                       for (int element : {0, 1}) {
                         int body = tie.bodies[element];
                         if (body < 0 || place[body] < 0) continue;
                         for (int k = 0; k < 6; ++k)
                           slopes(row, 6 * place[body] + k) +=
                               problem.bodies[body].moving * error.slopes[6 * element + k];
                       }
                       ++row;
                     });
    }
    return slopes;
  }

  void Step(const VectorXd& step, const std::vector<Motion>& from) {
    for (size_t i = 0; i < moving.size(); ++i) {
      Body& body = problem.bodies[moving[i]];
      auto s = step.segment<6>(6 * i) * body.moving;
      Motion turned = Motion::Rotation(1 / problem.size * Point(s[0], s[1], s[2]), from[i](body.centre)) * from[i];
      turned.shift = turned.shift + Point(s[3], s[4], s[5]);
      body.motion = turned;
    }
  }

  // The smallest move that cancels the errors as far as they run straight.
  static VectorXd SmallestStep(const VectorXd& errors, const MatrixXd& slopes) {
    Eigen::CompleteOrthogonalDecomposition<MatrixXd> decomposition;
    decomposition.setThreshold(1e-9);
    return decomposition.compute(slopes).solve(-errors);
  }

  // Where they don't run straight, damping shortens it.
  static VectorXd DampedStep(const VectorXd& errors, const MatrixXd& slopes, MatrixXd square, double damping) {
    square.diagonal().array() += damping * square.trace();
    return slopes.transpose() * square.llt().solve(-errors);
  }

  double TurnOf(const VectorXd& step) const {
    double turn = 0;
    for (size_t i = 0; i < moving.size(); ++i)
      turn = std::max(turn, step.segment<3>(6 * i).norm() * problem.bodies[moving[i]].moving / problem.size);
    return turn;
  }

  // Answers the largest error left.
  double Descend() {
    VectorXd errors = Errors();
    for (int count = 0; count < 100; ++count) {
      double largest = errors.size() ? errors.lpNorm<Eigen::Infinity>() : 0;
      if (largest <= Precision * problem.size || moving.empty()) return largest;

      MatrixXd slopes = Slopes(int(errors.size()));
      std::vector<Motion> from;
      for (int body : moving) from.push_back(problem.bodies[body].motion);
      VectorXd best, left = errors;
      auto helps = [&](VectorXd step) {
        step *= std::min(1.0, 1 / std::max(TurnOf(step), 1e-9));  // farther than that, slopes say nothing
        Step(step, from);
        VectorXd next = Errors();
        if (!(next.norm() < left.norm() * (1 - 1e-9))) return false;
        best = step;
        left = next;
        return true;
      };
      helps(SmallestStep(errors, slopes));
      if (left.norm() > 0.5 * errors.norm()) {
        MatrixXd square = slopes * slopes.transpose();
        bool helped = false;
        for (double damping : {1e-8, 1e-6, 1e-5, 1e-4, 1e-3, 1e-2, 1e-1, 1.0}) {
          bool before = std::exchange(helped, helps(DampedStep(errors, slopes, square, damping)));
          if (before && !helped) break;
        }
      }
      Step(best.size() ? best : VectorXd(VectorXd::Zero(slopes.cols())), from);
      if (!best.size()) return largest;
      bool creeps = left.norm() > (1 - 1e-4) * errors.norm();
      errors = left;
      if (creeps) break;
    }
    return errors.lpNorm<Eigen::Infinity>();
  }

  Problem& problem;
  const std::vector<int>& ties;
  std::vector<int> moving, place;  // bodies that move here, and where each stands among them
  std::vector<Motion> start;
  std::vector<Condition> conditions;
};
}  // namespace

bool Solve(Problem& problem, const std::vector<int>& ties, Miss* miss) {
  std::vector<Motion> start;
  for (Body& body : problem.bodies) start.push_back(body.motion);
  bool solved = true;
  for (auto& group : Split(problem, ties)) solved = Run(problem, group).Solve(miss) && solved;
  if (!solved)
    for (size_t i = 0; i < start.size(); ++i) problem.bodies[i].motion = start[i];
  return solved;
}
}  // namespace solver
