#pragma once
// The numeric core of all solving: brings errors to zero by moving as little as it takes. Whoever has conditions tells
// their errors and exact slopes; what moves, bodies or corners of a drawing, is his affair.
#include <functional>
#include <memory>
#include <vector>

namespace solver {
struct Slope {
  int error, unknown;
  double value;
};

class System {
 public:
  virtual ~System() = default;
  virtual std::vector<double> Errors() = 0;  // here, in lengths; always as many
  virtual std::vector<Slope> Slopes() = 0;   // here; those of one pair add up

  virtual void Keep() = 0;                                 // steps lead on from here
  virtual void Step(const std::vector<double>& step) = 0;  // from the place that was kept

  // How much of a step slopes can be trusted for.
  virtual double Share(const std::vector<double>&) const { return 1; }

  int unknowns = 0;
  double size = 1;  // errors count as parts of it
};

// Errors as parts of the size: where to stop, and what may be left when elements that nothing can move, or conditions
// that say the same twice, are not exact themselves.
inline constexpr double Precision = 1e-11, Acceptable = 1e-8;

// A system whose steps count by what they do to some measures as well: the smallest step is the one that changes these
// least. Their slopes are asked for at each place from which a step leads on.
class Elastic : public System {
 public:
  Elastic(System& system, std::function<std::vector<Slope>()> measures);
  ~Elastic() override;

  std::vector<double> Errors() override { return system.Errors(); }

  std::vector<Slope> Slopes() override;

  void Keep() override { system.Keep(); }

  void Step(const std::vector<double>& step) override;
  double Share(const std::vector<double>& step) const override;

 private:
  struct Spread;
  System& system;
  std::function<std::vector<Slope>()> measures;
  std::unique_ptr<Spread> spread;  // from the unknowns here to those of the system
};

// Follows the slopes to the nearest place where all errors vanish, or come as close to it as slopes lead. Answers the
// largest that is left.
double Descend(System&, int rounds = 100);

// Of a step, what changes no error here as far as these run straight; with more damping also what hardly changes any.
// Spare is the number of errors that follow from others: one that nearly does counts in part.
std::vector<double> Allowed(System&, const std::vector<double>& step, double* spare = nullptr, double damping = 1e-13);

// One way in which steps that change no error move some of the unknowns. The step has length 1, and the speed tells how
// much of that is theirs.
struct Lead {
  double speed;
  std::vector<double> step;
};

// All such ways, each at right angles to the others, the slowest first.
std::vector<Lead> LeadsOf(System&, const std::vector<int>& unknowns);

// Of these errors, those that steps can change as they like while all others stay. The rest follows from them.
std::vector<int> ListLeading(System&, const std::vector<int>& errors);

// What steps are measured by, besides their length.
struct Inertia {
  // Between two unknowns, of which -1 is one that stays: how far the second one lies beyond the first one.
  struct Gap {
    int low, high;
    double size;
  };

  std::vector<double> weights;  // of the unknowns; nothing: all count the same
  std::vector<Gap> gaps;        // resist the more the smaller they are, and never close
};

// Goes to the place where the errors are the wanted ones, along the slopes half way. So the way back leads to where it
// began, and what turns keeps its length. False when that leads nowhere; the system is then somewhere on the way.
bool Glide(System&, const std::vector<double>& wanted, const Inertia& = {});

// Puts together what has something in common: of each list of numbers below the count, the group of its place.
std::vector<std::vector<int>> Group(const std::vector<std::vector<int>>& lists, int count);
}  // namespace solver
