#include "solver/untouched.h"

#include <Eigen/SparseCholesky>
#include <Eigen/SparseCore>
#include <algorithm>
#include <cmath>

namespace solver {
namespace {
using Eigen::Index, Eigen::VectorXd;
using Matrix = Eigen::SparseMatrix<double>;

constexpr int Rounds = 30, Open = 10;         // after these, what changes least gives way to the rest
constexpr double Least = 5e-5, Trace = 1e-4;  // changes, as parts of the largest aim

// Each round looks for the step with the least sum of squares, where what hardly changed in the last one counts more.
// So ways that are not needed die out.
class Thrift {
 public:
  Thrift(const std::vector<Aim>& aims, const std::vector<Concern>& concerns);
  ThriftyStep Find();

 private:
  using Entries = std::vector<Eigen::Triplet<double>>;

  void Number(const Sum& sum);
  double ChangeOf(const Concern& concern) const;
  void Add(const Concern& concern, double stiffness, Entries& entries) const;
  Matrix Conditions(int round) const;

  const std::vector<Aim>& aims;
  const std::vector<Concern>& concerns;
  std::map<int, Index> columns;
  VectorXd step;
  double largest = 0;
};

Thrift::Thrift(const std::vector<Aim>& aims, const std::vector<Concern>& concerns) : aims(aims), concerns(concerns) {
  for (const Aim& aim : aims) {
    Number(aim.sum);
    largest = std::max(largest, std::abs(aim.value));
  }
  for (const Concern& concern : concerns) std::ranges::for_each(concern.sums, [this](const Sum& sum) { Number(sum); });
  step = VectorXd::Zero(Index(columns.size()));
}

void Thrift::Number(const Sum& sum) {
  for (auto& [unknown, factor] : sum) columns.try_emplace(unknown, Index(columns.size()));
}

double Thrift::ChangeOf(const Concern& concern) const {
  double square = 0;
  for (const Sum& sum : concern.sums) {
    double change = 0;
    for (auto& [unknown, factor] : sum) change += factor * step[columns.at(unknown)];
    square += change * change;
  }
  return std::sqrt(square) / largest;
}

void Thrift::Add(const Concern& concern, double stiffness, Entries& entries) const {
  for (const Sum& sum : concern.sums)
    for (auto& [one, factor] : sum)
      for (auto& [other, otherFactor] : sum)
        if (const Index row = columns.at(one), column = columns.at(other); row >= column)
          entries.emplace_back(row, column, stiffness * factor * otherFactor);
}

// The lower half. Aims that say the same twice need a trace of freedom.
Matrix Thrift::Conditions(int round) const {
  const double decision = round == 0 ? 0 : round < Open ? 1 : 1.5;
  Entries entries;
  for (const Concern& concern : concerns)
    Add(concern, concern.weight / std::pow(std::hypot(ChangeOf(concern), Trace), decision), entries);
  for (Index i = 0; i < step.size(); ++i) entries.emplace_back(i, i, 1e-3);
  for (Index i = 0; i < Index(aims.size()); ++i) {
    const Index row = step.size() + i;
    entries.emplace_back(row, row, -1e-12);
    for (auto& [unknown, factor] : aims[std::size_t(i)].sum) entries.emplace_back(row, columns.at(unknown), factor);
  }
  const Index count = step.size() + Index(aims.size());
  Matrix conditions(count, count);
  conditions.setFromTriplets(entries.begin(), entries.end());
  return conditions;
}

ThriftyStep Thrift::Find() {
  VectorXd wanted = VectorXd::Zero(step.size() + Index(aims.size()));
  for (std::size_t i = 0; i < aims.size(); ++i) wanted[step.size() + Index(i)] = aims[i].value;
  Eigen::SimplicialLDLT<Matrix> factors;
  for (int round = 0; round < Rounds && largest > 0; ++round) {
    const Matrix conditions = Conditions(round);
    if (round == 0) factors.analyzePattern(conditions);
    factors.factorize(conditions);
    if (factors.info() != Eigen::Success) return {{}, std::vector<bool>(concerns.size())};
    VectorXd solution = factors.solve(wanted);
    solution += factors.solve(wanted - conditions.selfadjointView<Eigen::Lower>() * solution);  // what rounding left
    step = solution.head(step.size());
  }
  ThriftyStep found;
  for (auto& [unknown, column] : columns) found.step[unknown] = step[column];
  for (const Concern& concern : concerns) found.untouched.push_back(largest == 0 || ChangeOf(concern) < Least);
  return found;
}
}  // namespace

ThriftyStep FindThriftyStep(const std::vector<Aim>& aims, const std::vector<Concern>& concerns) {
  return Thrift(aims, concerns).Find();
}
}  // namespace solver
