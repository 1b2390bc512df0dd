#include "solver/way.h"

#include <algorithm>
#include <cmath>

namespace solver {
namespace {
constexpr double Nothing = 1e-9;      // of the size: no way is left
constexpr double Farthest = 0.4;      // radians in one round
constexpr double BeforeLimit = 5e-4;  // how slow the dragged bodies are where they wait, as a part of all that moves
constexpr double NearLimit = 0.1;     // the same where one can be near
constexpr double Crossed = 0.3;       // so near to a crossing of two ways, the next drag could take either
constexpr int Tries = 12;             // in a row, each with a smaller step

using Paces = std::vector<Pace>;

double Dot(const Paces& a, const Paces& b) {
  double sum = 0;
  for (size_t i = 0; i < a.size(); ++i) sum += Dot(a[i].turn, b[i].turn) + Dot(a[i].shift, b[i].shift);
  return sum;
}

// A body that turns takes its centre along an arc. Tells where that ends, by how it sets out.
Point Bend(const Point& turn, const Point& shift) {
  double angle = Length(turn);
  if (angle < 1e-7) return shift + 0.5 * Cross(turn, shift);
  double across = (1 - std::cos(angle)) / (angle * angle), along = (angle - std::sin(angle)) / (angle * angle * angle);
  return shift + across * Cross(turn, shift) + along * Cross(turn, Cross(turn, shift));
}

Point Unbend(const Point& turn, const Point& way) {
  double angle = Length(turn);
  if (angle < 1e-7) return way - 0.5 * Cross(turn, way);
  double along = (1 - angle / 2 / std::tan(angle / 2)) / (angle * angle);
  return way - 0.5 * Cross(turn, way) + along * Cross(turn, Cross(turn, way));
}

// Of the body that goes farthest.
double FarthestWay(const std::vector<Body>& from, const std::vector<Body>& to) {
  double farthest = 0;
  for (size_t i = 0; i < from.size(); ++i) farthest = std::max(farthest, WayOf(from[i], from[i].motion, to[i].motion));
  return farthest;
}

// The same paces when the bodies have gone on by that share: where a body shifts turns with it.
Paces Turned(Paces paces, const std::vector<Body>& bodies, double share) {
  for (size_t i = 0; i < paces.size(); ++i)
    paces[i].shift = Motion::Rotation(share / bodies[i].rim * paces[i].turn, {}).Turn(paces[i].shift);
  return paces;
}

// Whether one more condition nearly follows from the others.
bool IsNearCrossing(double spare) { return spare - std::floor(spare) > 0.01 && spare - std::floor(spare) < 0.9999; }

bool AreAlong(const Paces& a, const Paces& b) {
  if (a.size() != b.size()) return false;
  const double common = Dot(a, b);
  return common * common > 0.99 * Dot(a, a) * Dot(b, b);
}
}  // namespace

Motion GoalOf(const Body& body, const Motion& wanted) {
  if (!body.swinging) return wanted;
  Motion goal = body.motion;
  goal.shift = goal.shift + wanted(body.centre) - goal(body.centre);
  return goal;
}

double Way::Left() const {
  double sum = 0;
  for (int i : dragged) sum += WayOf(problem.bodies[i], problem.bodies[i].motion, GoalOf(problem.bodies[i], wanted));
  return sum;
}

// How the dragged bodies would go on if they were free: straight, or about an axis, as people draw a crank.
Paces Way::Asked(bool bent) const {
  Paces asked(problem.bodies.size());
  for (int i : dragged) {
    const Body& body = problem.bodies[i];
    const Motion goal = GoalOf(body, wanted);
    Point turn = (goal * body.motion.Back()).GetRotation(), way = goal(body.centre) - body.motion(body.centre);
    asked[i] = {body.rim * turn, bent ? Unbend(turn, way) : way};
  }
  return asked;
}

double Way::DotOfDragged(const Paces& a, const Paces& b) const {
  double sum = 0;
  for (int i : dragged) {
    sum += Dot(a[i].shift, b[i].shift);
    if (!problem.bodies[i].swinging) sum += Dot(a[i].turn, b[i].turn);
  }
  return sum;
}

// What the ties allow of it, while the dragged bodies give way as easily as that.
Paces Way::AllowedOf(const Paces& paces, double moving, double* spare) {
  const double given = problem.bodies[*dragged.begin()].moving;
  for (int i : dragged) problem.bodies[i].moving = moving;
  Paces allowed = Allowed(problem, ties, paces, spare);
  for (int i : dragged) problem.bodies[i].moving = given;
  return allowed;
}

void Way::Advance(const Paces& pace, double share) {
  for (size_t i = 0; i < pace.size(); ++i) {
    Body& body = problem.bodies[i];
    Point turn = share / body.rim * pace[i].turn;
    body.motion = Motion::Rotation(turn, body.motion(body.centre)) * body.motion;
    body.motion.shift = body.motion.shift + Bend(turn, share * pace[i].shift);
  }
}

// What the ties allow while those bodies keep their directions.
Paces Way::AllowedWithout(const std::vector<int>& turning, const Paces& asked) {
  const auto start = problem.bodies;
  for (int i : turning) problem.bodies[i].rim *= 1000;  // so they hardly turn
  Paces allowed = AllowedOf(asked, Reluctant);
  problem.bodies = start;
  for (int i : turning) allowed[i].turn = 0.001 * allowed[i].turn;
  return allowed;
}

// Whether the bodies come out where that pace leads. Slopes alone don't tell it where ways cross.
bool Way::IsWay(const Paces& pace) {
  const auto start = problem.bodies;
  const double small = 1e-3 * problem.size;
  Advance(pace, small / std::sqrt(Dot(pace, pace)));
  const auto led = problem.bodies;
  const bool holds = place(1) && FarthestWay(led, problem.bodies) < 0.01 * small;
  problem.bodies = start;
  return holds;
}

// Where several ways cross, such as that of bars which stay parallel and that of bars which cross each other, bodies
// take the one on which the others keep their directions: all that can do so together, and don't just stand still.
Paces Way::KeepDirections(const Paces& asked, Paces pace) {
  const double drawn = std::sqrt(DotOfDragged(pace, pace));
  if (drawn < Reluctant * std::sqrt(Dot(pace, pace))) return pace;
  std::vector<int> kept, others;
  for (size_t i = 0; i < pace.size(); ++i)
    if (!dragged.count(int(i))) others.push_back(int(i));
  std::vector<Paces> paces = {pace};
  while (!others.empty()) {
    auto next = std::ranges::max_element(others, {}, [&](int i) { return Length(paces.back()[i].turn); });
    const int most = *next;
    if (Length(paces.back()[most].turn) < 1e-6 * drawn) break;
    others.erase(next);
    kept.push_back(most);
    Paces other = AllowedWithout(kept, asked);
    const bool stands = Length(other[most].turn) > 0.01 * Length(other[most].shift);
    if (stands || DotOfDragged(other, other) < 0.9 * drawn * drawn) {
      kept.pop_back();
      continue;
    }
    for (int i : kept) other[i].turn = {};
    paces.push_back(other);
  }
  while (paces.size() > 1 && !IsWay(paces.back())) paces.pop_back();
  return paces.back();
}

// At a dead centre no slope leads on, until the others get a push.
void Way::Push() {
  solver::Push(problem, ties, 0.05);
  place(1);
}

// The ways in which the dragged bodies can go.
std::vector<Course> Way::Courses() {
  const double given = problem.bodies[*dragged.begin()].moving;
  for (int i : dragged) problem.bodies[i].moving = 1;
  std::vector<Course> found = CoursesOf(problem, ties, dragged);
  for (int i : dragged) problem.bodies[i].moving = given;
  return found;
}

// That of the dragged bodies on a course where the step ended, which is negative behind a limit: seen from where the
// step began, they go the other way there while the others go on.
double Way::SpeedOf(const Course& there) const {
  double alike = 0;
  for (const Course& one : courses)
    alike += Dot(one.pace, there.pace) * DotOfDragged(one.pace, there.pace) / (one.speed * there.speed);
  return alike < -0.1 ? -there.speed : there.speed;
}

// The same for the course that is most like that one, which is then replaced by it.
double Way::FollowCourse(Paces& pace) {
  const std::vector<Course> there = Courses();
  if (there.size() < courses.size()) return 0;
  auto likeness = [&](const Course& one) { return std::abs(Dot(one.pace, pace)); };
  const Course& next = *std::ranges::max_element(there, {}, likeness);
  const bool isTurned = Dot(next.pace, pace) < 0;
  pace = next.pace;
  if (isTurned)
    for (Pace& one : pace) one = {-1.0 * one.turn, -1.0 * one.shift};
  return SpeedOf(next);
}

// How far the bodies can go on that course until they wait before a limit.
double Way::RoomOn(const Course& course, double sense) {
  const auto start = problem.bodies;
  const double probe = 0.5 * course.speed * problem.size;
  Advance(course.pace, sense * probe);
  Paces there = course.pace;
  const double slows = place(1) ? course.speed - FollowCourse(there) : course.speed;
  problem.bodies = start;
  const bool leads = slows > 1e-4 * course.speed;
  return leads ? std::max(0.0, course.speed - 2 * BeforeLimit) / slows * probe
               : std::numeric_limits<double>::infinity();
}

// Whether a dragged body only turns in itself on that course, many times as fast as the spot gains by it: a long rod
// that is held beside its own axis.
bool Way::IsRolling(const Course& course) const {
  double own = 0;
  for (int i : dragged) own += Dot(course.pace[i].turn, course.pace[i].turn);
  return courses.size() > 1 && course.speed < 0.05 && own > 0.98;
}

// Where bodies come to a limit, the others would go ever faster for what little is left to gain there. They go there,
// and the dragged ones go on along it.
void Way::MindLimit() {
  courses = Courses();
  for (const Course& course : courses) {
    const double along = Dot(pace, course.pace);
    if (course.speed > NearLimit || std::abs(along) < Nothing * problem.size) continue;
    const double sense = along < 0 ? -1 : 1, room = IsRolling(course) ? 0 : RoomOn(course, sense),
                 less = std::max(0.0, std::abs(along) - room);
    for (size_t i = 0; i < pace.size(); ++i) {
      pace[i].turn = pace[i].turn - sense * less * course.pace[i].turn;
      pace[i].shift = pace[i].shift - sense * less * course.pace[i].shift;
    }
  }
}

// Leads bodies back that went past a limit, to a trace before it. They go on the course that hardly moves the dragged
// ones.
bool Way::StayBeforeLimit(double part) {
  for (const Course& past : Courses()) {
    double now = SpeedOf(past);
    if (courses.empty() || now >= std::min(BeforeLimit, courses.front().speed)) continue;
    Paces back = past.pace;
    double way = std::copysign((2 * BeforeLimit - now) * problem.size, -Dot(back, pace));
    for (int times = 0; now < BeforeLimit || now > 3 * BeforeLimit; ++times) {
      way = std::clamp(way, -part * speed, part * speed);
      Advance(back, way);
      if (times == 10 || !place(1)) return false;
      const double last = std::exchange(now, FollowCourse(back));
      way *= (2 * BeforeLimit - now) / (now - last);
    }
  }
  return true;
}

// Chooses how all bodies go on from here. False: nothing leads on.
bool Way::Choose(int round) {
  isBent = isBent && Length(wanted.GetRotation()) > 1e-9;
  asked = Asked(isBent);
  pace = AllowedOf(asked, Reluctant, &spare);
  if (isBent && DotOfDragged(pace, asked) < 0.99 * Dot(asked, asked)) {
    isBent = false;
    asked = Asked(false);
    pace = AllowedOf(asked, Reluctant);
  }
  // Where the dragged bodies hardly give way, a crossing seems nearer than it is.
  if (IsNearCrossing(spare)) AllowedOf(asked, 1, &spare);
  if (tries == 2 || (!round && !AreAlong(pace, heading))) pace = KeepDirections(asked, pace);
  MindLimit();
  speed = std::sqrt(Dot(pace, pace));
  return speed > std::max(1e-6 * left, Nothing * problem.size);
}

// How much of the pace the next step may be: bodies don't turn far.
double Way::ShareOfStep() const {
  double turn = 0;
  for (size_t i = 0; i < pace.size(); ++i) turn = std::max(turn, Length(pace[i].turn) / problem.bodies[i].rim);
  return std::min({share, Farthest / turn, 0.3 * problem.size / speed, farthest / speed});
}

// How far the bodies have turned elsewhere than between where the way led at first and where it leads on, as a part of
// the step. A long step may pass a crossing and end on the other way.
double Way::Swerve(const std::vector<Body>& last, const Paces& turned, double part) {
  const Paces next = AllowedOf(turned, Reluctant);
  double sum = 0;
  for (size_t i = 0; i < pace.size(); ++i) {
    const Body& body = problem.bodies[i];
    const Point gone = body.rim * (body.motion * last[i].motion.Back()).GetRotation();
    const Point off = gone - 0.5 * part * (pace[i].turn + next[i].turn);
    sum += Dot(off, off);
  }
  return std::sqrt(sum) / (part * speed);
}

// Whether the ties hold near where the way led.
bool Way::AreWhereLed(const std::vector<Body>& last, const std::vector<Body>& led) const {
  return FarthestWay(led, problem.bodies) <= 0.3 * FarthestWay(last, led) + 1e-7 * problem.size;
}

// Goes that far, and lets the ties hold there. False: the bodies came out elsewhere than the way led.
bool Way::Step(double part) {
  const auto last = problem.bodies;
  Advance(pace, part);
  const auto led = problem.bodies;
  const bool swings = problem.bodies[*dragged.begin()].swinging > 0;  // and so can't be held in a direction
  const bool canFollow = !swings && DotOfDragged(pace, asked) > 0.9 * Dot(asked, asked);
  if (canFollow && part == 1)
    for (int i : dragged) problem.bodies[i].motion = wanted;
  bool holds = canFollow && place(0);
  if (!holds) {
    problem.bodies = led;
    holds = place(1);
  }
  if (!holds || !AreWhereLed(last, led)) return false;
  const Paces turned = Turned(pace, problem.bodies, part);
  on = AllowedOf(turned, 1, &spareThere);
  double turn = 0;
  for (size_t i = 0; i < pace.size(); ++i) turn = std::max(turn, part * Length(pace[i].turn) / problem.bodies[i].rim);
  kept = Dot(on, on) / (speed * speed);
  if (turn > 0.1 && Swerve(last, turned, part) > 0.05) return false;
  // Near a crossing both ways are close to each other: only a small step tells them apart.
  if (kept < (Crossing() > 0.02 ? 0.9999 : 0.98 - 5 * turn * turn)) return false;
  if (Crossing() > Crossed) on = turned;  // the slopes there say little
  return StayBeforeLimit(part);
}

// Where two ways cross, one more condition follows from the others. How near that is, from 0 to 1; not asked of a step
// that begins there.
double Way::Crossing() const { return spareThere - std::floor(spare + 0.6); }

// Whether a drag that begins where the step ended goes on the same way. So it is where others keep their directions on
// it, but would turn on the other one.
bool Way::LeadsOn() {
  Paces asked(on.size());
  for (int i : dragged) asked[i] = on[i];
  const Paces any = Allowed(problem, ties, asked, nullptr, 1e-9);
  const double little = 0.01 * std::sqrt(DotOfDragged(on, on));
  for (size_t i = 0; i < on.size(); ++i)
    if (!dragged.count(int(i)) && Length(on[i].turn) < 0.1 * little && Length(any[i].turn) > little)
      return AreAlong(KeepDirections(asked, any), on);
  return false;
}

// How far the body turns that turns farthest, in radians.
static double FarthestTurn(const Problem& problem, const std::vector<Pace>& pace) {
  double farthest = 0;
  for (size_t i = 0; i < pace.size(); ++i) farthest = std::max(farthest, Length(pace[i].turn) / problem.bodies[i].rim);
  return farthest;
}

// How the bodies would go back to where they were when people took hold. Half way round, no side is the nearer one.
Paces Way::Homeward() const {
  Paces paces;
  for (const Body& body : problem.bodies) {
    const Motion back = body.home * body.motion.Back();
    const Point turn(back.z.y - back.y.z, back.x.z - back.z.x, back.y.x - back.x.y);
    paces.push_back({0.5 * body.rim * turn, body.home(body.centre) - body.motion(body.centre)});
  }
  for (int i : dragged) paces[i] = {problem.bodies[i].swinging > 0 ? paces[i].turn : Point(), {}};
  return paces;
}

// The square of all ways from there.
double Way::FromHome() const {
  double sum = 0;
  for (const Body& body : problem.bodies) {
    const Motion back = body.home * body.motion.Back();
    const Point way = body.home(body.centre) - body.motion(body.centre);
    sum += Dot(way, way) + body.rim * body.rim * (3 - back.x.x - back.y.y - back.z.z);
  }
  return sum;
}

// While the dragged bodies wait, the others go as near to where they were as the ties let them. So it doesn't matter on
// which way all came here, and they are back in the end. How far the slopes can be trusted follows from how they
// change: first on a trace of the way, then from step to step.
void Way::LieNearHome() {
  constexpr double Waiting = 1e-9;
  Paces back = AllowedOf(Homeward(), Waiting);
  if (std::sqrt(Dot(back, back)) < 1e-6 * problem.size) return;
  double spare = 0;
  AllowedOf(back, 1, &spare);
  if (IsNearCrossing(spare)) return;  // what seems free there is another way
  double next = 0;                    // part of the way back; 0: not known yet
  for (int round = 0; round < 30; ++round) {
    const double all = Dot(back, back), length = std::sqrt(all), most = 0.3 / FarthestTurn(problem, back);
    if (length < 1e-6 * problem.size || (next > 0 && next * length < 1e-6 * problem.size)) return;
    const auto last = problem.bodies;
    const double far = FromHome(), part = next > 0 ? std::min(next, most) : 1e-4 * problem.size / length;
    Advance(back, part);
    const auto led = problem.bodies;
    if (next > 0 && (!place(Waiting) || !AreWhereLed(last, led) || FromHome() >= far)) {
      problem.bodies = last;
      next = 0.2 * part;
      continue;
    }
    const Paces there = AllowedOf(Homeward(), Waiting);
    const bool isTrace = next == 0;
    next = part * all / std::max(all - Dot(back, there), 0.1 * part * all);
    if (isTrace)
      problem.bodies = last;
    else
      back = there;
  }
}

void Way::Go() {
  const auto start = problem.bodies;
  const double whole = left = Left();
  double back = 1e-5 * problem.size;  // from a crossing, at least
  bool isPushed = false;
  for (int round = 0; round < 100 && left > Nothing * problem.size; ++round) {
    const auto last = problem.bodies;
    if (!Choose(round)) {
      if (round || !courses.empty()) break;
      Push();
      isPushed = true;
      left = Left();
      continue;
    }
    const double part = ShareOfStep();
    if (!Step(part)) {
      problem.bodies = last;
      if (++tries > Tries) break;
      farthest = 0.35 * part * speed;
      continue;
    }
    if (Crossing() > Crossed && !LeadsOn()) {
      problem.bodies = last;
      if (part * speed < 10 * back) break;
      share = part - back / speed;
      back *= 1.5;
      continue;
    }
    tries = 0;
    // The dragged bodies are closest where nothing of the way that is left lies along theirs.
    const double first = DotOfDragged(pace, asked), next = DotOfDragged(on, Asked(isBent));
    const double best = part * first / std::max(first - next, 1e-3 * first), now = Left();
    if (!(now < left * (1 - 1e-12))) {
      problem.bodies = last;
      if (part * speed < std::max(Nothing * problem.size, 1e-5 * left)) break;  // no less could be seen
      share = std::clamp(best, 0.1 * part, 0.7 * part);
      continue;
    }
    if (left > 0.01 * whole) heading = kept > 0.99 ? on : pace;
    share = first > 0.99 * Dot(asked, asked) || std::abs(best - 1) < 0.1 ? 1 : std::clamp(best, 0.25, 2.0);
    farthest = 2 * part * speed;
    if (left - now < 1e-6 * left) break;
    left = now;
  }
  if (isPushed && left > whole * (1 - 1e-6)) problem.bodies = start;
  LieNearHome();
}

// Follows the slopes for as long as they lead closer. Where the others would whirl about to let the dragged bodies go
// straight, or didn't get closer by it, these give way more easily. All turn much on a way that is longer than they
// are: so only a part of that counts. Answers whether that led anywhere.
bool Way::Approach() {
  constexpr double easiest = 100;
  double reach = 0;
  for (const Body& body : problem.bodies)
    if (body.moving > 0) reach = std::max(reach, 2 * body.rim);
  const double whole = left = Left();
  double moving = Reluctant;
  for (int round = 0; round < 60 && left > Nothing * problem.size && moving < easiest; ++round) {
    const auto last = problem.bodies;
    pace = AllowedOf(Asked(false), moving);
    const double most = Farthest * std::max(1.0, left / reach);
    while (FarthestTurn(problem, pace) > most && moving < easiest) pace = AllowedOf(Asked(false), moving *= 3);
    if (std::sqrt(Dot(pace, pace)) < 1e-6 * left) break;
    Advance(pace, std::min(1.0, Farthest / FarthestTurn(problem, pace)));
    if (const double now = place(Reluctant) ? Left() : left; now < left * (1 - 1e-10)) {
      left = now;
      moving = std::max(Reluctant, moving / 9);
      continue;
    }
    problem.bodies = last;
    moving *= 3;
  }
  return left < 0.99 * whole;
}

// No slope leads on from where an arm is folded flat, or lies in one line with its post and the mouse. So the hand goes
// round that place: first towards one beside its way.
void Way::GoFreely() {
  Approach();
  const double whole = left;
  if (whole < 1e-6 * problem.size) return;
  const auto start = problem.bodies;
  const Body& held = start[*dragged.begin()];
  const Point way = wanted(held.centre) - held.motion(held.centre);
  for (const Point& axis : {Point(0, 0, 1), Point(0, 1, 0)}) {
    Motion beside = wanted;
    beside.shift = beside.shift + 0.3 * Cross(way, axis);
    const bool goesRound = Way(problem, ties, dragged, beside, heading, place).Approach();
    if (goesRound) Approach();
    if (goesRound && left < 0.99 * whole) return;
    problem.bodies = start;
  }
}
}  // namespace solver
