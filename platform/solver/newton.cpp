#include "solver/newton.h"

#include <algorithm>
#include <iterator>
#include <limits>
#include <numeric>
#include <optional>
#include <set>
#include <utility>

#include "solver/descent.h"

namespace solver {
double WayOf(const Body& body, const Motion& from, const Motion& to) {
  return std::hypot(Length(to(body.centre) - from(body.centre)), body.rim * Length((to * from.Back()).GetRotation()));
}

std::vector<std::vector<int>> Split(const Problem& problem, const std::vector<int>& ties) {
  std::vector<std::vector<int>> bodies;
  for (int tie : ties) {
    auto& moving = bodies.emplace_back();
    for (int body : problem.ties[tie].bodies)
      if (body >= 0 && problem.bodies[body].moving > 0) moving.push_back(body);
  }
  auto groups = Group(bodies, int(problem.bodies.size()));
  for (auto& group : groups)
    for (int& place : group) place = ties[place];
  return groups;
}

bool HasRing(const Problem& problem, const std::vector<int>& ties) {
  std::set<int> bodies;
  std::set<std::pair<int, int>> pairs;
  auto movable = [&](int body) { return body >= 0 && problem.bodies[body].moving > 0 ? body : -1; };
  for (int tie : ties) {
    int first = movable(problem.ties[tie].bodies[0]), second = movable(problem.ties[tie].bodies[1]);
    bodies.insert({first, second});
    if (first != second) pairs.insert(std::minmax(first, second));
  }
  return !pairs.empty() && pairs.size() >= bodies.size();
}

namespace {
Element<double> At(const Problem& problem, const Element<double>& element, int body) {
  if (body < 0) return element;
  const Motion& motion = problem.bodies[body].motion;
  return {element.kind, motion(element.point), motion.Turn(element.direction), element.size,
          motion.Turn(element.beside)};
}
}  // namespace

PresentTie::PresentTie(const Problem& problem, const Tie& tie)
    : first(At(problem, tie.first, tie.bodies[0])),
      second(At(problem, tie.second, tie.bodies[1])),
      condition(tie.wish->ConditionAt(problem.size)) {
  condition.parallelAxes |= tie.parallelAxes;
  if (tie.wish->hinge) condition.hinge = At(problem, tie.hinge, tie.bodies[2]).direction;
  Case wishes = tie.wish->solution;
  if (!wishes.sense) wishes.sense = tie.sense;
  condition.solution = Nearest(condition, wishes, first, second);
}

namespace {
// Places bodies one after another, each where it fits those before it, or comes closest to that. Those that fit already
// go first: what was turned over is laid back, and the others stay.
void PlaceInTurn(Problem& problem, const std::vector<int>& ties, std::vector<int> waiting) {
  std::vector<std::vector<int>> tiesOf(problem.bodies.size());
  std::vector<double> errors(problem.ties.size()), moving(problem.bodies.size());
  for (int body : waiting) moving[body] = std::exchange(problem.bodies[body].moving, 0);
  const std::vector<double> before = moving;
  auto waits = [&](int body) { return body >= 0 && moving[body] > 0; };
  auto measure = [&](int tie) {
    PresentTie present(problem, problem.ties[tie]);
    errors[tie] = ErrorOf(present.condition, present.first, present.second);
  };
  for (int tie : ties) {
    measure(tie);
    for (int body : std::set<int>(std::begin(problem.ties[tie].bodies), std::end(problem.ties[tie].bodies)))
      if (waits(body)) tiesOf[body].push_back(tie);
  }
  auto isReady = [&](int tie, int body) {  // nothing else that it holds waits
    return std::ranges::none_of(problem.ties[tie].bodies, [&](int other) { return other != body && waits(other); });
  };
  auto misfit = [&](int body) {  // to what is placed, then to all
    double placed = -1, all = 0;
    for (int tie : tiesOf[body]) {
      if (isReady(tie, body)) placed = std::max(placed, errors[tie]);
      all = std::max(all, errors[tie]);
    }
    return std::pair(placed < 0 ? std::numeric_limits<double>::infinity() : placed, all);
  };
  while (!waiting.empty()) {
    int next = *std::ranges::min_element(waiting, {}, misfit);
    std::erase(waiting, next);
    std::vector<int> own;
    std::ranges::copy_if(tiesOf[next], std::back_inserter(own), [&](int tie) { return isReady(tie, next); });
    problem.bodies[next].moving = std::exchange(moving[next], 0);
    Miss miss(problem);
    if (!Solve(problem, own, &miss)) problem.bodies[next].motion = miss.motions[next];
    problem.bodies[next].moving = 0;
    std::ranges::for_each(tiesOf[next], measure);
  }
  for (size_t i = 0; i < before.size(); ++i)
    if (before[i] > 0) problem.bodies[i].moving = before[i];
}

// A rotation by that angle, about another axis for each number. From there slopes may lead on where they led nowhere.
Point Askew(double angle, int number) {
  double around = 2.399963 * number, up = std::cos(1.7 * around), flat = std::sqrt(1 - up * up);
  return angle * Point(flat * std::cos(around), flat * std::sin(around), up);
}

double Dot(const std::vector<double>& a, const std::vector<double>& b) {
  return std::inner_product(a.begin(), a.end(), b.begin(), 0.0);
}

double LengthOf(const std::vector<double>& step) { return std::sqrt(Dot(step, step)); }

class Run : public System {
 public:
  Run(Problem& problem, const std::vector<int>& ties) : problem(problem), ties(ties), place(problem.bodies.size(), -1) {
    for (int tie : ties)
      for (int body : problem.ties[tie].bodies)
        if (body >= 0 && problem.bodies[body].moving > 0 && place[body] < 0) {
          place[body] = int(moving.size());
          moving.push_back(body);
        }
    start = Motions();
    unknowns = int(6 * moving.size());
    size = problem.size;
  }

  // Bodies keep their directions where shifts are enough: nobody wants a plate tilted by a degree that could have moved
  // aside. But not at any price: where planes that are nearly parallel meet lies far away from all that was asked for.
  // Where directions don't hold, bodies first turn where they stand. All at once, a face would swing about the far
  // place that it is to reach.
  bool Shift() {
    Choose();
    double asked = 0;
    for (double error : Errors()) asked += std::abs(error);
    if (!TurnInPlace()) return false;
    turns = false;
    bool solved = Descend(*this, problem.rounds) <= Acceptable * problem.size && !HasMoved(5 * asked);
    turns = true;
    return solved;
  }

  bool HoldsDirections() {
    Choose();
    LeavePlaces();
    return std::ranges::none_of(Errors(), [&](double error) { return IsLeft(error); });
  }

  std::vector<Pace> Allow(const std::vector<Pace>& wanted, double* spare, double damping) {
    Choose();
    std::vector<double> step;
    for (int i : moving) {
      const Body& body = problem.bodies[i];
      for (const Point& part : {1 / body.Turning() * wanted[i].turn, 1 / body.moving * wanted[i].shift})
        step.insert(step.end(), {part.x, part.y, part.z});
    }
    return PacesOf(solver::Allowed(*this, step, spare, damping));
  }

  std::vector<Course> FindCourses(const std::set<int>& bodies) {
    Choose();
    std::vector<int> theirs;
    for (int body : bodies)
      for (int k = problem.bodies[body].swinging > 0 ? 3 : 0; k < 6 && place[body] >= 0; ++k)
        theirs.push_back(6 * place[body] + k);
    std::vector<Course> courses;
    for (const Lead& lead : LeadsOf(*this, theirs)) courses.push_back({lead.speed, PacesOf(lead.step)});
    return courses;
  }

  void ShiftBack(const std::vector<Motion>& from) {
    Choose();
    for (size_t i = 0; i < moving.size(); ++i) {
      const Point& centre = problem.bodies[moving[i]].centre;
      start[i].shift = start[i].shift + from[moving[i]](centre) - start[i](centre);
    }
    turns = false;
    GoBack();
    turns = true;
  }

  // Goes all the way there in small steps. False: it leads nowhere, and the bodies stay.
  bool FollowWay() {
    if (!CanTurnOver()) return false;
    Choose();
    if (!Fade()) return false;
    GoBack();
    return true;
  }

  // Senses and sides that are open are chosen by the position; another one may lead further when this one does not.
  bool Solve(Miss* miss) {
    double least = std::numeric_limits<double>::infinity();
    int starts = moving.size() > 20 ? std::min(problem.starts, 2) : problem.starts;  // seconds each, in the end
    for (int attempt = 0; attempt < starts; ++attempt) {
      bool inTurn = attempt == 1 && moving.size() > 1;
      for (size_t i = 0; i < moving.size(); ++i) {
        Body& body = problem.bodies[moving[i]];
        body.motion = start[i];
        if (!attempt || inTurn) continue;
        Point turn = Askew(0.4 + 0.45 * (attempt - 1), attempt + 7 * int(i));
        body.motion = Motion::Rotation(turn, start[i](body.centre)) * start[i];
      }
      if (inTurn) PlaceInTurn(problem, ties, moving);
      Choose();
      double error = Descend(*this, problem.rounds);
      bool solved = error <= Acceptable * problem.size;
      const bool isFar = CanTurnOver() && (!solved || HaveTurned(start, 0.2)), isLed = isFar && !attempt && Fade();
      solved |= isLed;
      if (solved && problem.keepsDirections) GoBack();
      if (solved && attempt) TurnOverStraight();
      if (solved) problem.hasLeapt |= isFar && !isLed;
      if (solved) return true;
      if (miss && error < least) Tell(*miss);
      least = std::min(least, error);
      if (moving.empty()) break;
    }
    for (size_t i = 0; i < moving.size(); ++i) problem.bodies[moving[i]].motion = start[i];
    return false;
  }

 private:
  std::vector<Motion> Motions() const {
    std::vector<Motion> motions;
    for (int body : moving) motions.push_back(problem.bodies[body].motion);
    return motions;
  }

  void Choose() {
    conditions.clear();
    for (int i : ties) conditions.push_back(PresentTie(problem, problem.ties[i]).condition);
  }

  void Follow() {  // the hinges
    for (size_t i = 0; i < ties.size(); ++i) {
      const Tie& tie = problem.ties[ties[i]];
      if (tie.wish->hinge) conditions[i].hinge = At(problem, tie.hinge, tie.bodies[2]).direction;
    }
  }

  std::vector<double> Errors() override {
    Follow();
    std::vector<double> errors;
    for (size_t i = 0; i < ties.size(); ++i) {
      const Tie& tie = problem.ties[ties[i]];
      WriteEquations(conditions[i], At(problem, tie.first, tie.bodies[0]), At(problem, tie.second, tie.bodies[1]),
                     [&](double error) { errors.push_back(later.count(int(errors.size())) ? 0 : error); });
    }
    for (size_t i = 0; i < wanted.size(); ++i) errors[i] -= wanted[i];
    if (turn) errors[*turn] = std::remainder(errors[*turn], 2 * M_PI * problem.size);
    return errors;
  }

  void Put(const std::vector<Motion>& motions) {
    for (size_t i = 0; i < moving.size(); ++i) problem.bodies[moving[i]].motion = motions[i];
  }

  bool HaveTurned(const std::vector<Motion>& from, double far) const {
    for (size_t i = 0; i < moving.size(); ++i)
      if (Length((problem.bodies[moving[i]].motion * from[i].Back()).GetRotation()) > far) return true;
    return false;
  }

  // Drags look after that themselves, and who allows few starts is in a hurry.
  bool CanTurnOver() const { return problem.keepsDirections && problem.starts > 2 && HasRing(problem, ties); }

  // Goes to where that share of the first errors is left. Not when that is far from the last place. Answers by how much
  // that was missed: nothing, or more than is acceptable.
  double GoTo(double share, const std::vector<double>& first, const std::vector<Motion>& last) {
    wanted = first;
    for (double& error : wanted) error *= share;
    double missed = Descend(*this, 8);
    if (HaveTurned(last, 0.2)) missed = std::numeric_limits<double>::infinity();
    if (missed <= Acceptable * problem.size) return 0;
    Put(last);
    return missed;
  }

  // Two errors of one tie can tell of the same turn, one as an angle and one as the distance of a point that is turned.
  // They vanish together, but not evenly. So on the way only one of them counts.
  void LeaveThoseThatFollow() {
    wanted.clear();
    later.clear();
    const std::vector<double> errors = Errors();
    std::vector<int> open;
    for (size_t i = 0; i < errors.size(); ++i)
      if (IsLeft(errors[i])) open.push_back(int(i));
    const std::vector<int> leading = ListLeading(*this, open);
    later.insert(open.begin(), open.end());
    for (int error : leading) later.erase(error);
  }

  // Answers what is wrong where the way begins. Half a turn has no slope, as either way round is as long, until the
  // bodies get a push.
  std::vector<double> SetOut() {
    wanted.clear();
    later.clear();
    if (LeaveHalfTurns()) PushOnWay();
    LeaveThoseThatFollow();
    return Errors();
  }

  // From here all errors of those ties don't count. False: there are none.
  bool LeaveHalfTurns() {
    const std::vector<double> errors = Errors();
    std::vector<bool> hasSlope(errors.size());
    for (const Slope& slope : Slopes())
      if (std::abs(slope.value) > 1e-9) hasSlope[size_t(slope.error)] = true;
    size_t row = 0;
    for (size_t i = 0; i < ties.size(); ++i) {
      const Tie& tie = problem.ties[ties[i]];
      const size_t begin = row;
      bool isHalf = false;
      WriteEquations(conditions[i], At(problem, tie.first, tie.bodies[0]), At(problem, tie.second, tie.bodies[1]),
                     [&](double) {
                       isHalf |= IsLeft(errors[row]) && !hasSlope[row];
                       ++row;
                     });
      for (size_t own = begin; isHalf && own < row; ++own) later.insert(int(own));
    }
    return !later.empty();
  }

  // By some way that the ties leave open.
  void PushOnWay() {
    const auto last = Motions();
    const std::vector<double> errors = Errors();
    Push(1);
    std::vector<double> step = Homeward();
    Put(last);
    step = solver::Allowed(*this, step);
    double most = 0;
    for (size_t i = 0; i < moving.size(); ++i) most = std::max(most, Length(PartsOf(step, i).first));
    for (double& number : step) number *= most > 1e-6 ? 0.05 / most : 0;
    Keep();
    Step(step);
    GoTo(1, errors, last);
  }

  // Lets the errors fade little by little. So bars come to lie on the side to which a way leads, and the way back leads
  // to where they were. False: the bodies stay.
  bool Fade() {
    const auto before = Motions();
    Put(start);
    const std::vector<double> first = SetOut();
    const auto out = Motions();
    bool leads = FadeTo(0, 1, first);
    turn = leads ? std::nullopt : FindTurn(first);
    if (turn) {
      Put(out);
      leads = FadeTo(0, 1 - 2 * M_PI * problem.size / std::abs(first[*turn]), first);
      turn.reset();
    }
    wanted.clear();
    later.clear();
    if (leads && Descend(*this, 8) > Acceptable * problem.size) leads = false;
    if (!leads) Put(before);
    return leads;
  }

  // A crank that cannot turn the short way may come there the other way round. Answers which error tells of its turn;
  // none where there are others.
  std::optional<size_t> FindTurn(const std::vector<double>& first) {
    const auto isLeft = [&](double error) { return IsLeft(error); };
    if (std::ranges::count_if(first, isLeft) != 1) return {};
    const auto open = size_t(std::ranges::find_if(first, isLeft) - first.begin());
    turns = false;
    const bool isShift =
        std::ranges::any_of(Slopes(), [&](const Slope& slope) { return slope.value != 0 && slope.error == int(open); });
    turns = true;
    return isShift ? std::nullopt : std::optional(open);
  }

  // Where all lie in one line, they get a push to go on. On a way that is bent, half a step misses its aim by less than
  // half as much. Otherwise smaller steps are as vain, and with hundreds of bodies each of them takes long.
  bool FadeTo(double share, double left, const std::vector<double>& first) {
    constexpr double Any = std::numeric_limits<double>::infinity(), Less = 1 - 1e-4;
    double step = 0.125, last = Any;  // by how much the last step missed, as a part of it
    for (int pushes = 0; left != share && pushes <= 2;) {
      const double next = std::clamp(share, left - step, left + step);
      const double missed = GoTo(next, first, Motions()) / std::abs(next - left);
      const bool holds = missed == 0, isVain = missed > Less * last;
      if (holds) left = next;
      last = holds ? Any : missed;
      step *= holds ? 1.5 : 0.5;
      if (step > 1e-5 && !isVain) continue;
      Push(++pushes);
      GoTo(left, first, Motions());
      step = 0.02;
      last = Any;
    }
    return left == share;
  }

  // The steps that would lead all bodies to their start.
  std::vector<double> Homeward() const {
    std::vector<double> step;
    for (size_t i = 0; i < moving.size(); ++i) {
      const Body& body = problem.bodies[moving[i]];
      const Point turn = (start[i] * body.motion.Back()).GetRotation(),
                  shift = start[i](body.centre) - body.motion(body.centre);
      for (const Point& part : {body.rim / body.Turning() * turn, 1 / body.moving * shift})
        step.insert(step.end(), {part.x, part.y, part.z});
    }
    return step;
  }

  double WayFrom(const std::vector<Motion>& from) const {
    double way = 0;
    for (size_t i = 0; i < moving.size(); ++i) {
      const Body& body = problem.bodies[moving[i]];
      way = std::hypot(way, WayOf(body, from[i], body.motion));
    }
    return way;
  }

  // What the conditions leave open stays as it was: bodies go back as near to their start as they may. Slopes that are
  // bent had led them on, also far along a pin. Where bars are stretched, a step only seems to lead on: it would bring
  // them just past that, and from there they fold to their other side.
  void GoBack() {
    const double near = 1e-7 * problem.size;
    std::vector<double> home = Homeward(), back = solver::Allowed(*this, home);
    double next = 1;  // part of the way back
    for (int round = 0; round < 20 && next * LengthOf(back) > near; ++round) {
      const auto last = Motions();
      const double part = next * Share(back);
      std::vector<double> step = back;
      for (double& number : step) number *= part;
      Keep();
      Step(step);
      const auto stepped = Motions();
      const bool holds = Descend(*this, 8) <= Acceptable * problem.size;
      const double length = LengthOf(step);
      if (holds && length < 0.1 * problem.size && WayFrom(stepped) > 0.5 * length) return Put(last);
      const std::vector<double> left = Homeward();
      if (!holds || LengthOf(left) >= LengthOf(home)) {
        Put(last);
        next = 0.3 * part;
        continue;
      }
      home = left;
      const std::vector<double> there = solver::Allowed(*this, home);
      const double all = Dot(back, back);
      next = part * all / std::max(all - Dot(back, there), 0.3 * part * all);
      back = there;
    }
  }

  // A body that had to turn over to fit could often do so about any axis across. It takes one of its own, if that leads
  // no farther: a link that goes into a fork doesn't come to lie askew.
  void TurnOverStraight() {
    if (moving.size() != 1) return;
    Body& body = problem.bodies[moving[0]];
    const Motion found = body.motion;
    if (Length((found * start[0].Back()).GetRotation()) < M_PI - Tied) return;
    const double way = WayOf(body, start[0], found);
    for (const Point& axis : body.axes) {
      body.motion = Motion::Rotation(M_PI * start[0].Turn(axis), start[0](body.centre)) * start[0];
      Choose();
      if (Descend(*this, problem.rounds) > Acceptable * problem.size) continue;
      GoBack();
      if (WayOf(body, start[0], body.motion) < way + Tied * problem.size) return;
    }
    body.motion = found;
  }

  void Push(int number) {
    for (int i : moving) {
      Body& body = problem.bodies[i];
      body.motion = Motion::Rotation(Askew(0.05, number + i), body.motion(body.centre)) * body.motion;
    }
  }

  bool IsLeft(double error) const { return std::abs(error) > Acceptable * problem.size; }

  // From here only those errors count that no shift changes, such as those of directions.
  void LeavePlaces() {
    turns = false;
    for (const Slope& slope : Slopes())
      if (slope.value != 0) later.insert(slope.error);
    turns = true;
  }

  bool TurnInPlace() {
    LeavePlaces();
    shifts = false;
    bool holds = std::ranges::none_of(Errors(), [&](double error) { return IsLeft(error); });
    if (!holds) {
      holds = Descend(*this, problem.rounds) <= Acceptable * problem.size;
      if (holds) GoBack();
    }
    shifts = true;
    later.clear();
    return holds;
  }

  // Whether a body is further away from its start than that.
  bool HasMoved(double far) const {
    for (size_t i = 0; i < moving.size(); ++i)
      if (const Body& body = problem.bodies[moving[i]]; Length(body.motion(body.centre) - start[i](body.centre)) > far)
        return true;
    return false;
  }

  void Tell(Miss& miss) {
    for (size_t i = 0; i < ties.size(); ++i) {
      const Tie& tie = problem.ties[ties[i]];
      miss.errors[ties[i]] =
          ErrorOf(conditions[i], At(problem, tie.first, tie.bodies[0]), At(problem, tie.second, tie.bodies[1]));
    }
    for (int body : moving) miss.motions[body] = problem.bodies[body].motion;
  }

  // The element with its slopes: a small turn about the centre of its body, measured at its rim, and a shift.
  Element<Dual> WithSlopes(const Element<double>& given, int body, int offset) const {
    Element<double> e = At(problem, given, body);
    Element<Dual> sloped{e.kind, Vector<Dual>(e.point), Vector<Dual>(e.direction), e.size, Vector<Dual>(e.beside)};
    if (body < 0 || place[body] < 0) return sloped;
    const Body& moved = problem.bodies[body];
    Point arm = 1 / moved.rim * (e.point - moved.motion(moved.centre));
    auto cross = [&](Vector<Dual>& v, const Point& a) {  // axis x a, by the axis
      v.x.slopes[offset + 1] = a.z;
      v.x.slopes[offset + 2] = -a.y;
      v.y.slopes[offset + 0] = -a.z;
      v.y.slopes[offset + 2] = a.x;
      v.z.slopes[offset + 0] = a.y;
      v.z.slopes[offset + 1] = -a.x;
    };
    cross(sloped.point, arm);
    cross(sloped.direction, 1 / moved.rim * e.direction);
    cross(sloped.beside, 1 / moved.rim * e.beside);
    sloped.point.x.slopes[offset + 3] = 1;
    sloped.point.y.slopes[offset + 4] = 1;
    sloped.point.z.slopes[offset + 5] = 1;
    return sloped;
  }

  std::vector<Slope> Slopes() override {
    std::vector<Slope> slopes;
    int row = 0;
    for (size_t i = 0; i < ties.size(); ++i) {
      const Tie& tie = problem.ties[ties[i]];
      WriteEquations(conditions[i], WithSlopes(tie.first, tie.bodies[0], 0), WithSlopes(tie.second, tie.bodies[1], 6),
                     [&](const Dual& error) {
                       for (int element : {0, 1}) {
                         int body = tie.bodies[element];
                         if (body < 0 || place[body] < 0 || later.count(row)) continue;
                         const double turning = problem.bodies[body].Turning(), moving = problem.bodies[body].moving;
                         for (int k = turns ? 0 : 3; k < (shifts ? 6 : 3); ++k)
                           slopes.push_back(
                               {row, 6 * place[body] + k, (k < 3 ? turning : moving) * error.slopes[6 * element + k]});
                       }
                       ++row;
                     });
    }
    return slopes;
  }

  void Keep() override { kept = Motions(); }

  void Step(const std::vector<double>& step) override {
    for (size_t i = 0; i < moving.size(); ++i) {
      Body& body = problem.bodies[moving[i]];
      auto [turn, shift] = PartsOf(step, i);
      body.motion = Motion::Rotation(turn, kept[i](body.centre)) * kept[i];
      body.motion.shift = body.motion.shift + shift;
    }
  }

  // What one body does in a step.
  std::pair<Point, Point> PartsOf(const std::vector<double>& step, size_t i) const {
    const Body& body = problem.bodies[moving[i]];
    const double* s = &step[6 * i];
    return {body.Turning() / body.rim * Point(s[0], s[1], s[2]), body.moving * Point(s[3], s[4], s[5])};
  }

  std::vector<Pace> PacesOf(const std::vector<double>& step) const {
    std::vector<Pace> paces(problem.bodies.size());
    for (size_t i = 0; i < moving.size(); ++i) {
      auto [turn, shift] = PartsOf(step, i);
      paces[moving[i]] = {problem.bodies[moving[i]].rim * turn, shift};
    }
    return paces;
  }

  // When bodies have turned by a radian, slopes say nothing any more.
  double Share(const std::vector<double>& step) const override {
    double turn = 1;
    for (size_t i = 0; i < moving.size(); ++i) turn = std::max(turn, Length(PartsOf(step, i).first));
    return 1 / turn;
  }

  Problem& problem;
  const std::vector<int>& ties;
  std::vector<int> moving, place;  // bodies that move here, and where each stands among them
  std::vector<Motion> start, kept;
  std::vector<Condition> conditions;
  bool turns = true, shifts = true;  // what bodies may do
  std::set<int> later;               // errors that don't count yet
  std::vector<double> wanted;        // errors to go to; none: zero
  std::optional<size_t> turn;        // the error that may pass half a turn
};
}  // namespace

double ErrorOf(const Problem& problem, const std::vector<int>& ties) {
  double largest = 0;
  for (int tie : ties) {
    PresentTie present(problem, problem.ties[tie]);
    largest = std::max(largest, ErrorOf(present.condition, present.first, present.second));
  }
  return largest;
}

std::vector<Pace> Allowed(Problem& problem, const std::vector<int>& ties, const std::vector<Pace>& wanted,
                          double* spare, double damping) {
  return Run(problem, ties).Allow(wanted, spare, damping);
}

std::vector<Course> CoursesOf(Problem& problem, const std::vector<int>& ties, const std::set<int>& bodies) {
  return Run(problem, ties).FindCourses(bodies);
}

bool HoldDirections(Problem& problem, const std::vector<int>& ties) { return Run(problem, ties).HoldsDirections(); }

void ShiftBack(Problem& problem, const std::vector<int>& ties, const std::vector<Motion>& start) {
  Run(problem, ties).ShiftBack(start);
}

void Push(Problem& problem, const std::vector<int>& ties, double angle) {
  std::set<int> bodies;
  for (int tie : ties) bodies.insert(std::begin(problem.ties[tie].bodies), std::end(problem.ties[tie].bodies));
  for (int i : bodies)
    if (i >= 0 && problem.bodies[i].moving > 0) {
      Body& body = problem.bodies[i];
      body.motion = Motion::Rotation(Askew(angle, i), body.motion(body.centre)) * body.motion;
    }
}

// Whether people turned one of the bodies by hand: it comes back alone, and takes nobody along.
static bool WereTurned(const Problem& problem, const std::vector<int>& ties) {
  return std::ranges::any_of(ties, [&](int number) {
    const Tie& tie = problem.ties[number];
    const int body = tie.wish->lastTurned ? tie.bodies[tie.wish->lastTurned - 1] : -1;
    return body >= 0 && problem.bodies[body].moving > 0;
  });
}

// A crank that is set to the other side takes its linkage along on the way. If it turned over at once, the others would
// have to look for it there, and could come to lie on their other side.
static bool SolveGroup(Problem& problem, const std::vector<int>& ties, Miss* miss) {
  if (problem.keepsDirections) {
    const std::vector<Body> start = problem.bodies;
    if (TurnOver(problem, ties) && !WereTurned(problem, ties)) {
      const std::vector<Body> turned = problem.bodies;
      problem.bodies = start;
      if (Run(problem, ties).FollowWay()) return true;
      problem.bodies = turned;
    }
  }
  Run run(problem, ties);
  return (problem.keepsDirections && run.Shift()) || run.Solve(miss);
}

// Where nobody tells the sense of a line, the one was chosen that was nearest for that line alone. If a body turned by
// more than a right angle, there may be a shorter way for all of its ties. Faces stay as they are: parts that touch
// from outside would come to lie in each other.
static void Shorten(Problem& problem, const std::vector<int>& ties, const std::vector<Motion>& start) {
  // Of two ways that are as long, one that stands it on its head counts as the longer one, unless it hung like that
  // before. A pin that only its bore holds goes along with that, wherever its head comes to be.
  auto turnOf = [&](int number) {
    if (number < 0) return 0.0;
    const Body& body = problem.bodies[number];
    const Motion& before = start[size_t(number)];
    auto isOnHead = [&](const Motion& motion) { return motion.Turn(body.axes[2]).z < -0.5; };
    const bool topples = ties.size() > 1 && body.moving > 0 && isOnHead(body.motion) && !isOnHead(before);
    return Length((body.motion * before.Back()).GetRotation()) + (topples ? 3 * Tied : 0);
  };
  // What held before needs no other sense.
  auto held = [&](const Tie& tie) {
    auto at = [&](int element) {
      const Point& direction = (element ? tie.second : tie.first).direction;
      return tie.bodies[element] < 0 ? direction : start[size_t(tie.bodies[element])].Turn(direction);
    };
    return Length(Cross(at(0), at(1))) < Acceptable;
  };
  const int starts = std::exchange(problem.starts, 1);
  for (int number : ties) {
    Tie& tie = problem.ties[number];
    if (!tie.wish->isUndecided || tie.sense || tie.first.kind == QORSolverTypePlane || held(tie)) continue;
    for (int sense : {1, -1}) {
      auto longest = [&] { return std::max(turnOf(tie.bodies[0]), turnOf(tie.bodies[1])); };
      const double turn = longest();
      if (turn < M_PI / 2 + Tied) break;
      const std::vector<Body> found = problem.bodies;
      for (int other : ties)
        for (int body : problem.ties[other].bodies)
          if (body >= 0) problem.bodies[body].motion = start[body];
      tie.sense = sense;
      if (!SolveGroup(problem, ties, nullptr) || longest() > turn - Tied) problem.bodies = found;
      tie.sense = 0;
    }
  }
  problem.starts = starts;
}

bool Solve(Problem& problem, const std::vector<int>& ties, Miss* miss) {
  problem.hasLeapt = false;
  std::vector<Motion> start;
  for (Body& body : problem.bodies) start.push_back(body.motion);
  bool solved = true;
  for (auto& group : Split(problem, ties)) {
    const bool holds = SolveGroup(problem, group, miss);
    if (holds && problem.keepsDirections) {
      Shorten(problem, group, start);
      TakeBackCommonTurn(problem, group, start);
    }
    solved = holds && solved;
  }
  if (!solved)
    for (size_t i = 0; i < start.size(); ++i) problem.bodies[i].motion = start[i];
  return solved;
}

Problem Joined(const Problem& apart, const std::vector<int>& leaders) {
  Problem joined = apart;
  for (Tie& tie : joined.ties) {
    Element<double>* elements[] = {&tie.first, &tie.second, &tie.hinge};
    for (int i : {0, 1, 2}) {
      *elements[i] = At(apart, *elements[i], tie.bodies[i]);
      if (tie.bodies[i] >= 0) tie.bodies[i] = leaders[tie.bodies[i]];
    }
  }
  for (Body& body : joined.bodies) {
    body.centre = body.motion(body.centre);
    for (Point& axis : body.axes) axis = body.motion.Turn(axis);
    body.motion = {};
  }
  for (size_t i = 0; i < leaders.size(); ++i) {
    const Body& body = joined.bodies[i];
    Body& leader = joined.bodies[leaders[i]];
    leader.rim = std::max(leader.rim, Length(body.centre - leader.centre) + body.rim);
  }
  return joined;
}
}  // namespace solver
