#include "solver/descent.h"

#include <Eigen/Dense>
#include <Eigen/SparseCholesky>
#include <Eigen/SparseCore>
#include <Eigen/SparseLU>
#include <numeric>
#include <utility>

namespace solver {
namespace {
using Eigen::VectorXd, Eigen::MatrixXd, Eigen::Index;
using Matrix = Eigen::SparseMatrix<double>;

// From this number of unknowns on, those of 8 bodies, most slopes are zero and not worth looking at.
constexpr int Many = 48;

VectorXd AsVector(const std::vector<double>& numbers) { return VectorXd::Map(numbers.data(), Index(numbers.size())); }

std::vector<double> AsNumbers(const VectorXd& vector) { return {vector.begin(), vector.end()}; }

double Largest(const VectorXd& errors) { return errors.size() ? errors.lpNorm<Eigen::Infinity>() : 0; }

Matrix SlopesOf(System& system, Index errors) {
  std::vector<Eigen::Triplet<double>> entries;
  for (auto& slope : system.Slopes()) entries.emplace_back(slope.error, slope.unknown, slope.value);
  Matrix slopes(errors, system.unknowns);
  slopes.setFromTriplets(entries.begin(), entries.end());
  return slopes;
}

// Elastic steps leave hardly any slope at zero. Ways that pass over zeros are the slower ones then, as for few
// unknowns.
bool IsFull(const Matrix& slopes) { return slopes.cols() <= Many || 2 * slopes.nonZeros() > slopes.size(); }

MatrixXd TimesTransposed(const Matrix& a, const Matrix& b) {
  if (IsFull(a)) return MatrixXd(a) * MatrixXd(b).transpose();
  return MatrixXd(a * b.transpose());
}

// Steps that cancel errors as far as these run straight.
class Steps {
 public:
  Steps(const VectorXd& errors, const Matrix& slopes) : errors(errors), slopes(slopes) {
    if (IsFull(slopes)) {
      full = TimesTransposed(slopes, slopes);
      trace = full.trace();
      return;
    }
    square = slopes * slopes.transpose();
    trace = square.diagonal().sum();
  }

  // Of all that do it, the smallest. Where errors don't run straight, damping shortens it; a trace of it keeps
  // conditions that say the same twice from dividing by zero.
  VectorXd Damped(double damping) {
    if (std::exchange(last, damping) != damping) Factorize(damping);
    if (full.rows()) return slopes.transpose() * dense.solve(-errors);
    return slopes.transpose() * cholesky.solve(-errors);
  }

  // How many conditions follow from the others here; one that nearly does counts in part. By how much the product of
  // all pivots shrinks with the damping, as each of these has nothing else to hold it.
  double CountSpare() {
    constexpr double less = 1e-13, more = 1e-10;
    const double first = LogarithmOfPivots(less);
    return (LogarithmOfPivots(more) - first) / std::log(more / less);
  }

 private:
  double LogarithmOfPivots(double damping) {
    if (std::exchange(last, damping) != damping) Factorize(damping);
    if (full.rows()) return 2 * dense.matrixLLT().diagonal().array().log().sum();
    return cholesky.vectorD().array().log().sum();
  }

  void Factorize(double damping) {
    if (full.rows()) {
      MatrixXd damped = full;
      damped.diagonal().array() += damping * trace;
      dense.compute(damped);
      return;
    }
    if (!isAnalysed) cholesky.analyzePattern(square);
    isAnalysed = true;
    cholesky.setShift(damping * trace);
    cholesky.factorize(square);
  }

  const VectorXd& errors;
  const Matrix& slopes;
  MatrixXd full;  // the slopes times themselves; empty when most of them are zero
  Matrix square;
  double trace = 0, last = -1;  // the damping for which there are factors
  Eigen::LLT<MatrixXd> dense;
  Eigen::SimplicialLDLT<Matrix> cholesky;
  bool isAnalysed = false;
};
}  // namespace

struct Elastic::Spread {
  MatrixXd matrix;
};

static MatrixXd AsMatrix(const std::vector<Slope>& slopes, int unknowns) {
  int count = 0;
  for (auto& slope : slopes) count = std::max(count, slope.error + 1);
  MatrixXd all = MatrixXd::Zero(count, unknowns);
  for (auto& slope : slopes) all(slope.error, slope.unknown) += slope.value;
  return all;
}

Elastic::Elastic(System& system, std::function<std::vector<Slope>()> measures)
    : system(system), measures(std::move(measures)), spread(std::make_unique<Spread>()) {
  unknowns = system.unknowns;
  size = system.size;
}

Elastic::~Elastic() = default;

std::vector<Slope> Elastic::Slopes() {
  MatrixXd all = AsMatrix(measures(), unknowns), one = MatrixXd::Identity(unknowns, unknowns);
  spread->matrix = MatrixXd(all.transpose() * all + one).llt().matrixU().solve(one);
  MatrixXd seen = AsMatrix(system.Slopes(), unknowns) * spread->matrix;
  std::vector<Slope> slopes;
  for (int i = 0; i < seen.rows(); ++i)
    for (int k = 0; k < unknowns; ++k) slopes.push_back({i, k, seen(i, k)});
  return slopes;
}

double Elastic::Share(const std::vector<double>& step) const {
  return system.Share(AsNumbers(spread->matrix * AsVector(step)));
}

void Elastic::Step(const std::vector<double>& step) { system.Step(AsNumbers(spread->matrix * AsVector(step))); }

double Descend(System& system, int rounds) {
  VectorXd errors = AsVector(system.Errors());
  bool isNear = false;
  for (int count = 0; count < rounds; ++count) {
    double largest = Largest(errors);
    if (largest <= Precision * system.size) {
      if (!count || isNear || largest == 0) return largest;
      isNear = true;  // the last step makes values round
    }
    if (!system.unknowns) return largest;

    Matrix slopes = SlopesOf(system, errors.size());
    if ((slopes.transpose() * errors).norm() <= 1e-12 * slopes.norm() * errors.norm())
      return largest;  // no way leads on
    Steps steps(errors, slopes);
    system.Keep();
    std::vector<double> best(std::size_t(system.unknowns));
    VectorXd left = errors;
    auto helps = [&](const VectorXd& wanted) {
      std::vector<double> step = AsNumbers(wanted * system.Share(AsNumbers(wanted)));
      system.Step(step);
      VectorXd next = AsVector(system.Errors());
      if (!(next.norm() < left.norm() * (1 - 1e-9))) return false;
      best = step;
      left = next;
      return true;
    };
    bool helped = helps(steps.Damped(1e-12));
    if (left.norm() > 0.5 * errors.norm()) {
      bool went = false;
      for (double damping : {1e-12, 1e-11, 1e-10, 1e-9, 1e-8, 1e-7, 1e-6, 1e-5, 1e-4, 1e-3, 1e-2, 1e-1, 1.0}) {
        bool before = std::exchange(went, helps(steps.Damped(damping)));
        if (before && !went) break;
        helped |= went;
      }
    }
    system.Step(best);
    if (!helped) return largest;
    bool creeps = left.norm() > (1 - 1e-3) * errors.norm();
    errors = left;
    if (creeps) break;
  }
  return Largest(errors);
}

// What damping lets pass becomes less each time.
static VectorXd AllowedOf(VectorXd step, Steps& steps, const Matrix& slopes, VectorXd& errors, double damping) {
  errors = slopes * step;
  const double first = errors.norm();
  for (int times = 0; times < 8 && errors.norm() > 1e-12 * first; ++times) {
    step += steps.Damped(damping);
    errors = slopes * step;
  }
  return step;
}

std::vector<double> Allowed(System& system, const std::vector<double>& step, double* spare, double damping) {
  VectorXd errors = AsVector(system.Errors());
  const Matrix slopes = SlopesOf(system, errors.size());
  Steps steps(errors, slopes);
  const VectorXd allowed = AllowedOf(AsVector(step), steps, slopes, errors, damping);
  if (spare) *spare = steps.CountSpare();
  return AsNumbers(allowed);
}

std::vector<Lead> LeadsOf(System& system, const std::vector<int>& unknowns) {
  constexpr double None = 1e-6;
  VectorXd errors = AsVector(system.Errors());
  const Matrix slopes = SlopesOf(system, errors.size());
  Steps steps(errors, slopes);
  MatrixXd allowed(system.unknowns, Index(unknowns.size()));
  for (Index i = 0; i < allowed.cols(); ++i)
    allowed.col(i) = AllowedOf(VectorXd::Unit(system.unknowns, unknowns[size_t(i)]), steps, slopes, errors, 1e-13);
  const Eigen::JacobiSVD<MatrixXd> parts(allowed, Eigen::ComputeThinU);
  std::vector<Lead> leads;
  for (Index i = allowed.cols() - 1; i >= 0; --i)
    if (parts.singularValues()[i] > None)
      leads.push_back({parts.singularValues()[i], AsNumbers(parts.matrixU().col(i))});
  return leads;
}

std::vector<int> ListLeading(System& system, const std::vector<int>& errors) {
  if (errors.empty()) return {};
  const VectorXd all = AsVector(system.Errors());
  const Matrix slopes = SlopesOf(system, all.size());
  std::vector<bool> isOpen(size_t(all.size()));
  for (int error : errors) isOpen[size_t(error)] = true;
  Matrix held = slopes;
  held.prune([&](Index row, Index, double) { return !isOpen[size_t(row)]; });
  VectorXd left = VectorXd::Zero(all.size());
  Steps steps(left, held);
  MatrixXd ways(system.unknowns, Index(errors.size()));
  for (Index i = 0; i < ways.cols(); ++i)
    ways.col(i) = AllowedOf(slopes.row(errors[size_t(i)]).transpose(), steps, held, left, 1e-13);
  Eigen::ColPivHouseholderQR<MatrixXd> parts(ways.rows(), ways.cols());
  parts.setThreshold(1e-6);
  parts.compute(ways);
  std::vector<int> leading;
  for (Index i = 0; i < parts.rank(); ++i) leading.push_back(errors[size_t(parts.colsPermutation().indices()[i])]);
  return leading;
}

namespace {
// What a step has to overcome: of all that lead to the wanted errors it is the easiest one.
class Resistance {
 public:
  Resistance(const Inertia& inertia, int unknowns) : gaps(inertia.gaps), weights(VectorXd::Ones(unknowns)) {
    if (!inertia.weights.empty()) weights = AsVector(inertia.weights);
  }

  // How hard a step is, at its end: by how much that grows with each unknown.
  VectorXd PullAt(const VectorXd& step) const {
    VectorXd pull = weights.cwiseProduct(step);
    for (const Inertia::Gap& gap : gaps) {
      const double push = PushOf(gap.size) - PushOf(SizeAt(gap, step));
      if (gap.low >= 0) pull[gap.low] -= push;
      if (gap.high >= 0) pull[gap.high] += push;
    }
    return pull;
  }

  // By how much each of these pulls grows with each unknown.
  Matrix StiffnessAt(const VectorXd& step) const {
    std::vector<Eigen::Triplet<double>> entries;
    for (Index i = 0; i < weights.size(); ++i) entries.emplace_back(i, i, weights[i]);
    for (const Inertia::Gap& gap : gaps) {
      const double stiffness = StiffnessOf(SizeAt(gap, step));
      for (int one : {gap.low, gap.high})
        for (int other : {gap.low, gap.high})
          if (one >= 0 && other >= 0) entries.emplace_back(one, other, one == other ? stiffness : -stiffness);
    }
    Matrix all(weights.size(), weights.size());
    all.setFromTriplets(entries.begin(), entries.end());
    return all;
  }

  // The steps from there that change it by these pulls. Nothing where a gap has closed but for a trace.
  MatrixXd Follow(const VectorXd& step, const MatrixXd& pulls) const {
    if (gaps.empty()) return weights.cwiseInverse().asDiagonal() * pulls;
    const Eigen::SimplicialLDLT<Matrix> factors(StiffnessAt(step));
    return factors.info() == Eigen::Success ? MatrixXd(factors.solve(pulls)) : MatrixXd();
  }

  // As far as each gap keeps a part of its size.
  VectorXd Limited(const VectorXd& from, const VectorXd& to) const {
    double share = 1;
    for (const Inertia::Gap& gap : gaps)
      if (const double size = SizeAt(gap, from), loss = size - SizeAt(gap, to); loss > 0)
        share = std::min(share, 0.8 * size / loss);
    return from + share * (to - from);
  }

 private:
  // In millimetres: what is smaller is mostly a wall, and gives way much less than the rest. Larger gaps are free, so
  // that all moves as little as it takes. It is the same for every drawing, or the way back would lead elsewhere.
  static constexpr double Thin = 10, Stiffness = 10;

  static double PushOf(double size) { return size < Thin ? Stiffness * Thin * (Thin / size - 1) : 0; }

  static double StiffnessOf(double size) { return size < Thin ? Stiffness * Thin * Thin / size / size : 0; }

  static double SizeAt(const Inertia::Gap& gap, const VectorXd& step) {
    return gap.size + (gap.high < 0 ? 0 : step[gap.high]) - (gap.low < 0 ? 0 : step[gap.low]);
  }

  const std::vector<Inertia::Gap>& gaps;
  VectorXd weights;
};

// A place on the way, and how errors run there.
struct Halt {
  VectorXd step, errors = {};
  Matrix middle = {}, slopes = {};  // half way, and here
};

// The step that follows it, by a pull along the slopes half way. Nothing where a gap has closed but for a trace.
VectorXd FollowDensely(const Halt& halt, const Resistance& resistance) {
  const MatrixXd ways = resistance.Follow(halt.step, halt.middle.transpose());
  if (!ways.rows()) return {};
  const VectorXd back = resistance.Follow(halt.step, resistance.PullAt(halt.step));
  Eigen::CompleteOrthogonalDecomposition<MatrixXd> decomposition;
  decomposition.setThreshold(1e-10);
  decomposition.compute(halt.slopes * ways);
  return halt.step - back + ways * decomposition.solve(halt.slopes * back - halt.errors);
}

// The same, when the way and the pull are found together: hardly anything relates two of their numbers. Nothing where
// one error follows from others, but for a trace. A pull for some other errors tells that, as it gets huge.
VectorXd FollowSparsely(const Halt& halt, const Resistance& resistance) {
  constexpr double Huge = 1e8;
  const Index unknowns = halt.slopes.cols(), count = unknowns + halt.slopes.rows();
  std::vector<Eigen::Triplet<double>> entries;
  auto add = [&](const Matrix& part, auto enter) {
    for (Index column = 0; column < part.outerSize(); ++column)
      for (Matrix::InnerIterator entry(part, column); entry; ++entry) enter(entry.row(), entry.col(), entry.value());
  };
  add(resistance.StiffnessAt(halt.step), [&](Index i, Index k, double value) { entries.emplace_back(i, k, value); });
  add(halt.middle, [&](Index i, Index k, double value) { entries.emplace_back(k, unknowns + i, -value); });
  add(halt.slopes, [&](Index i, Index k, double value) { entries.emplace_back(unknowns + i, k, value); });
  Matrix all(count, count);
  all.setFromTriplets(entries.begin(), entries.end());
  const Eigen::SparseLU<Matrix, Eigen::AMDOrdering<int>> factors(all);
  if (factors.info() != Eigen::Success) return {};
  MatrixXd wanted = MatrixXd::Zero(count, 2);
  wanted.col(0) << -resistance.PullAt(halt.step), -halt.errors;
  for (Index i = unknowns; i < count; ++i) wanted(i, 1) = std::sin(double(i));
  const MatrixXd found = factors.solve(wanted);
  if (!(Largest(found.col(1)) < Huge)) return {};
  return halt.step + found.col(0).head(unknowns);
}
}  // namespace

// The step s satisfies s = M^T k for some k, where M are the slopes half way, and leads to the wanted errors. Seen from
// the other end it is the same one. Each round solves this with the slopes that the last one ended with. Such rounds
// may swing to and fro for long, so the best mixture of the last ones tells where the next begins.
// Where gaps resist, M^T k is the pull at the end of the step instead. This tells how far each gap was squeezed, so
// whatever way leads back, it opens again.
bool Glide(System& system, const std::vector<double>& wanted, const Inertia& inertia) {
  if (wanted.empty()) return true;
  constexpr Index Remembered = 8;
  const Resistance resistance(inertia, system.unknowns);
  VectorXd errorsThere = AsVector(wanted), step = VectorXd::Zero(system.unknowns), lastNext, lastTurn;
  MatrixXd nexts(system.unknowns, 0), turns(system.unknowns, 0);  // how both changed from round to round
  system.Keep();
  for (int round = 0; round < 30; ++round) {
    Halt halt{step};
    system.Step(AsNumbers(step / 2));
    halt.middle = SlopesOf(system, errorsThere.size());
    system.Step(AsNumbers(step));
    halt.errors = AsVector(system.Errors()) - errorsThere;
    halt.slopes = SlopesOf(system, errorsThere.size());
    VectorXd next = IsFull(halt.slopes) ? VectorXd() : FollowSparsely(halt, resistance);
    if (!next.size()) next = FollowDensely(halt, resistance);
    if (!next.size()) return false;
    const VectorXd turn = next - step;
    double off = std::max(Largest(turn), Largest(halt.errors));
    if (off <= Precision * system.size) return true;
    if (!(off < 1e3 * system.size)) return false;
    const VectorXd last = step;
    step = next;
    if (round > 0 && inertia.gaps.empty()) {
      Index count = std::min(nexts.cols(), Remembered - 1);
      MatrixXd a(system.unknowns, count + 1), b(system.unknowns, count + 1);
      a << nexts.rightCols(count), next - lastNext;
      b << turns.rightCols(count), turn - lastTurn;
      nexts = a;
      turns = b;
      step -= nexts * turns.completeOrthogonalDecomposition().solve(turn);
    }
    step = resistance.Limited(last, step);
    lastNext = next;
    lastTurn = turn;
  }
  return false;
}

std::vector<std::vector<int>> Group(const std::vector<std::vector<int>>& lists, int count) {
  std::vector<int> leader(lists.empty() ? 0 : std::size_t(count));
  std::iota(leader.begin(), leader.end(), 0);
  auto find = [&](int number) {
    while (leader[number] != number) number = leader[number] = leader[leader[number]];
    return number;
  };
  for (auto& list : lists)
    for (int number : list) leader[find(number)] = find(list[0]);

  std::vector<std::vector<int>> groups;
  std::vector<int> place(leader.size(), -1);
  for (std::size_t i = 0; i < lists.size(); ++i) {
    int* at = lists[i].empty() ? nullptr : &place[find(lists[i][0])];
    int group = at && *at >= 0 ? *at : int(groups.size());
    if (group == int(groups.size())) groups.emplace_back();
    if (at) *at = group;
    groups[group].push_back(int(i));
  }
  return groups;
}
}  // namespace solver
