#include "neighbours/sketch/settle.h"

#include <Eigen/Dense>

namespace neighbours {
using Eigen::MatrixXd, Eigen::VectorXd;
using Numbers = std::vector<double>;

static VectorXd Vector(const Numbers& numbers) { return VectorXd::Map(numbers.data(), Eigen::Index(numbers.size())); }

// Newton's steps. Of all steps that would bring the errors to 0 the shortest is taken; it is halved while it
// overshoots.
bool Settle(Numbers& numbers, const std::vector<int>& free, const std::function<Numbers(const Numbers&)>& errors) {
  constexpr int Rounds = 100;
  constexpr double Enough = 1e-10, BestPossible = 1e-7;  // some errors have a kink at 0
  constexpr double Shift = 1e-7, SameDirection = 1e-5;   // above what the shifts leave unsharp
  VectorXd now = Vector(errors(numbers));
  for (int round = 0; round < Rounds; ++round) {
    double error = now.size() ? now.lpNorm<Eigen::Infinity>() : 0;
    if (error < Enough) return true;
    if (free.empty()) return false;
    MatrixXd slopes(now.size(), Eigen::Index(free.size()));
    for (std::size_t i = 0; i < free.size(); ++i) {
      Numbers shifted = numbers;
      shifted[std::size_t(free[i])] += Shift;
      slopes.col(Eigen::Index(i)) = (Vector(errors(shifted)) - now) / Shift;
    }
    Eigen::CompleteOrthogonalDecomposition<MatrixXd> system;
    system.setThreshold(SameDirection);
    VectorXd step = system.compute(slopes).solve(-now);

    bool isNearer = false;
    for (double share = 1; !isNearer && share > 1e-4; share /= 2) {
      Numbers moved = numbers;
      for (std::size_t i = 0; i < free.size(); ++i) moved[std::size_t(free[i])] += share * step[Eigen::Index(i)];
      VectorXd then = Vector(errors(moved));
      isNearer = then.norm() < now.norm();
      if (isNearer) {
        numbers = moved;
        now = then;
      }
    }
    if (!isNearer) return error < BestPossible;
  }
  return false;
}
}  // namespace neighbours
