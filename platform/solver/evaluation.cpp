// One evaluation of a set: who may move, what holds them, and what is told to the caller.
//
// How a linkage finds its way. Ties that share a moving body are solved together, each time from where the bodies lie,
// along the slopes of what is off (newton.cpp). At first nobody moves who can stay; then only the body that all broken
// ties concern; then bodies that hold each other, as a whole; then all, of which as many as possible are held again. A
// ring of bodies could also be put together on its other side. So a solution to which no way led, a leap, is refused as
// long as more bodies could move instead, and what people laid aside may begin where it was before. Bodies that had to
// go in the end do so one after the other, each only as far as those push it that hold harder. When people drag a body,
// its ring takes another way: step by step, so that it never leaves its side (way.h).
#include <algorithm>
#include <functional>
#include <limits>
#include <memory>
#include <numeric>
#include <optional>
#include <ranges>
#include <set>
#include <tuple>
#include <utility>

#include "solver/descent.h"
#include "solver/newton.h"
#include "solver/session.h"
#include "solver/way.h"

namespace solver {
namespace {
constexpr double Still = 1e-10;  // smaller motions are none
constexpr double Wild = 20;      // so many times as far as the held spot, nothing is to turn
constexpr double Clearly = 3;    // nearer by so many times

// A direct child of the evaluated set, with all that lies below it.
struct Rigid {
  QORSolverNode* node;
  std::vector<QORSolverNode*> leaves;
  std::vector<QORSolverSet*> movers;    // the topmost sets with keys: they are told where the body goes
  std::vector<QORSolverSet*> extended;  // the sets that know where they lie
  int held = 0;                         // as IsFixed tells it
};

void Collect(QORSolverNode* node, bool told, Rigid& rigid) {
  if (node->IsFixed() && (!rigid.held || node->IsFixed() < rigid.held)) rigid.held = node->IsFixed();
  if (node->GetType() != QORSolverTypeSet) return rigid.leaves.push_back(node);
  auto* set = static_cast<QORSolverSet*>(node);
  if (set->GetKey() && !told) {
    rigid.movers.push_back(set);
    told = true;
  }
  if (set->GetExtent()) rigid.extended.push_back(set);
  for (QORSolverNode* child : set->GetChildren()) Collect(child, told, rigid);
}

Point MiddleOf(const QORSolverSet& set) {
  const double* e = set.GetExtent();
  return {e[0], e[1], e[2]};
}

Point AxisOf(const QORSolverSet& set, int number) {
  const double* a = set.GetAxes() + 3 * number;
  return {a[0], a[1], a[2]};
}

// Lines and planes are unbounded: what counts is the point of them that is nearest to the middle of their body.
Element<double> Near(Element<double> element, const Point& middle) {
  Point gap = middle - element.point, along = Dot(gap, element.direction) * element.direction;
  if (HasAxis(element.kind)) element.point = element.point + along;
  if (element.kind == QORSolverTypePlane) element.point = middle - along;
  return element;
}

void CollectActive(const QORSolverSet& set, std::vector<QORSolverConstraint*>& found) {
  found.insert(found.end(), set.GetActive().begin(), set.GetActive().end());
  for (QORSolverNode* child : set.GetChildren())
    if (child->GetType() == QORSolverTypeSet) CollectActive(static_cast<QORSolverSet&>(*child), found);
}

class Evaluation {
 public:
  explicit Evaluation(QORSolverSet& set) : set(set) {
    for (QORSolverNode* child : set.GetChildren()) AddBody(child);
    std::vector<QORSolverConstraint*> active;
    CollectActive(set, active);
    wishes.reserve(active.size());
    for (QORSolverConstraint* constraint : active) AddTie(*constraint);
    Measure();
  }

  void Solve() {
    for (auto& group : Groups()) Settle(group);
    Finish();
  }

  bool SolveAll() {
    if (!ignored.empty()) return false;
    problem.starts = 1;  // a caller whom that fails has more to offer
    for (auto& group : Groups())
      if (!Place(group)) return false;
    Finish();
    return true;
  }

  // The dragged bodies go first; the others follow as far as constraints tie them, and lead back where they must.
  void Drag(Session::Drag& drag) {
    const double* m = drag.matrix;
    Motion wanted{{m[0], m[1], m[2]}, {m[4], m[5], m[6]}, {m[8], m[9], m[10]}, {m[3], m[7], m[11]}};
    problem.keepsDirections = false;  // a door that is drawn aside turns on its hinge
    std::set<int> dragged;
    for (QORSolverNode* node : drag.nodes)
      if (int body = BodyOf(node); body >= 0 && rigids[body].held != 1) dragged.insert(body);
    for (int body : dragged) {
      problem.bodies[body].moving = Reluctant;
      std::erase(order, body);
      if (!IsTied(body)) problem.bodies[body].motion = wanted;
    }
    drag.gone.resize(problem.bodies.size());
    for (size_t i = 0; i < drag.gone.size(); ++i) problem.bodies[i].home = drag.gone[i].Back();
    for (auto& group : Groups()) {
      std::set<int> own;
      for (int tie : group)
        for (int body : problem.ties[tie].bodies)
          if (dragged.count(body)) own.insert(body);
      if (!own.empty()) Follow(group, own, wanted, drag);
    }
    Finish();
    for (size_t i = 0; i < drag.gone.size(); ++i) drag.gone[i] = problem.bodies[i].motion * drag.gone[i];
  }

 private:
  // --- What there is ---

  void AddBody(QORSolverNode* node) {
    Rigid& rigid = rigids.emplace_back(Rigid{node, {}, {}, {}});
    Collect(node, false, rigid);
    bool keyed = std::ranges::any_of(rigid.leaves, [](auto* leaf) { return leaf->GetKey() != nullptr; });
    if (keyed && rigid.movers.empty()) rigid.held = 1;  // nothing could follow its motion
    Body& body = problem.bodies.emplace_back();
    std::vector<Point> places;
    for (QORSolverSet* set : rigid.extended) places.push_back(MiddleOf(*set));
    if (places.empty())
      for (QORSolverNode* leaf : rigid.leaves) places.push_back(ElementOf(*leaf).point);
    for (const Point& place : places) body.centre = body.centre + 1.0 / double(places.size()) * place;
    body.rim = 0;
    for (QORSolverSet* set : rigid.extended)
      body.rim = std::max(body.rim, Length(MiddleOf(*set) - body.centre) + set->GetExtent()[3]);
    for (QORSolverNode* leaf : rigid.leaves)
      body.rim = std::max(body.rim, Length(Near(ElementOf(*leaf), body.centre).point - body.centre));
    if (!rigid.extended.empty())
      for (int i : {0, 1, 2}) body.axes[i] = AxisOf(*rigid.extended.front(), i);
    body.moving = rigid.held != 1;
    if (rigid.held > 1) order.push_back(int(rigids.size()) - 1);
  }

  int BodyOf(const QORSolverNode* node) const {
    while (node && node->GetFather() != &set) node = node->GetFather();
    auto found = std::ranges::find(rigids, node, &Rigid::node);
    return found == rigids.end() ? -1 : int(found - rigids.begin());
  }

  bool IsTied(int body) const {
    return std::ranges::any_of(problem.ties, [&](const Tie& tie) { return std::ranges::count(tie.bodies, body) > 0; });
  }

  void AddTie(QORSolverConstraint& constraint) {
    const Wish& wish = wishes.emplace_back(constraint);
    if (!CanTreat(constraint.GetType(), wish.first.GetType(), wish.second.GetType()))
      return constraint.GetKey() ? ignored.push_back(constraint.GetKey()) : void();
    if (wish.measures) return;
    QORSolverNode* leaves[] = {&wish.first, &wish.second, wish.hinge ? wish.hinge : &wish.first};
    Tie tie{&wish, {}, {}, {}, {}, false};
    Element<double>* elements[] = {&tie.first, &tie.second, &tie.hinge};
    for (int i : {0, 1, 2}) {
      tie.bodies[i] = i < 2 || wish.hinge ? BodyOf(leaves[i]) : -1;
      *elements[i] = ElementOf(*leaves[i]);
      if (tie.bodies[i] >= 0) *elements[i] = Near(*elements[i], problem.bodies[tie.bodies[i]].centre);
    }
    problem.ties.push_back(tie);
  }

  void Measure() {
    // Softest first, then last loaded first: what was placed earlier stays.
    std::ranges::stable_sort(order, [&](int a, int b) {
      return rigids[a].held != rigids[b].held ? rigids[a].held > rigids[b].held : a > b;
    });
    for (Body& body : problem.bodies) problem.size = std::max(problem.size, body.rim);
    for (Tie& tie : problem.ties) {
      problem.size = std::max({problem.size, Length(tie.second.point - tie.first.point), tie.first.size,
                               tie.second.size, tie.wish->value.value_or(0)});
      tie.parallelAxes = std::ranges::any_of(wishes, [&](const Wish& other) {
        return other.constraint.GetType() == QORSolverParallel && &other.first == &tie.wish->first &&
               &other.second == &tie.wish->second;
      });
      if (tie.wish->isUndecided) tie.sense = SenseBesideOthers(tie);
      if (tie.wish->isUndecided && !tie.sense) tie.sense = SenseCarried(tie);
    }
    // A body that is but a point turns for nothing.
    for (Body& body : problem.bodies)
      if (body.rim < 1e-6 * problem.size) body.rim = problem.size;
  }

  // The bore of a lever looks where the face below tells it to look: where directions are parallel in both bodies, one
  // sense follows from the other. 0: from none.
  int SenseBesideOthers(const Tie& tie) const {
    for (const Tie& other : problem.ties) {
      const int told = other.wish->solution.sense;
      for (bool swapped : {false, true}) {
        if (!told || other.bodies[swapped] != tie.bodies[0] || other.bodies[!swapped] != tie.bodies[1]) continue;
        const Element<double>&first = swapped ? other.second : other.first,
              &second = swapped ? other.first : other.second;
        const double alike = Dot(first.direction, tie.first.direction) * Dot(second.direction, tie.second.direction);
        if (std::abs(alike) > 1 - 1e-6) return alike > 0 ? told : -told;
      }
    }
    return 0;
  }

  // A pin goes along with the plate that was tipped, also by more than a right angle, where the other sense is nearer.
  // Who was turned himself comes to lie in the nearer one. 0: that one.
  int SenseCarried(const Tie& tie) const {
    const int turned = tie.wish->lastTurned, sense = tie.wish->lastSense < 0 ? -1 : 1;
    if (!turned) return 0;
    const int carrier = tie.bodies[turned - 1], carried = tie.bodies[2 - turned];
    auto moves = [&](int body) { return body >= 0 && problem.bodies[body].moving > 0; };
    if (!moves(carried) || (moves(carrier) && carrier > carried)) return 0;  // what came first stays
    const double alike = sense * Dot(tie.first.direction, tie.second.direction);
    return alike < 0 ? sense : 0;
  }

  static void Hold(Body& body, const Point& spot, double swinging) {
    body.rim += Length(spot - body.centre);
    body.centre = spot;
    body.swinging = swinging;
  }

  // --- Solving ---

  std::vector<std::vector<int>> Groups() const {
    std::vector<int> all(problem.ties.size());
    std::iota(all.begin(), all.end(), 0);
    return Split(problem, all);
  }

  // Whether a body lies the other way round now though only places were wrong: it left the side on which it was.
  bool HaveTurnedOver(const std::vector<Body>& last, const std::vector<int>& ties) {
    bool hasTurned = false;
    for (size_t i = 0; i < last.size(); ++i) {
      if (Length((problem.bodies[i].motion * last[i].motion.Back()).GetRotation()) <= 1.7) continue;
      if (WasTurned(int(i), ties)) continue;  // it comes back
      // A line that only tells to which side an angle counts stays: else nobody would have to move for another angle.
      if (rigids[i].movers.empty()) return true;
      hasTurned = true;
    }
    if (!hasTurned) return false;
    const auto now = problem.bodies;
    problem.bodies = last;
    bool wasDirected = HoldDirections(problem, ties);
    problem.bodies = now;
    return wasDirected;
  }

  std::vector<int> ListReleasable(const std::vector<int>& ties) const {
    std::vector<int> found;
    for (int body : order)
      if (std::ranges::any_of(ties, [&](int tie) { return std::ranges::count(problem.ties[tie].bodies, body) > 0; }))
        found.push_back(body);
    return found;
  }

  // Holds as many bodies as possible of those that are fixed if possible. False: even without them the ties cannot
  // hold. More bodies move rather than that one turns over, or that a linkage folds to its other side.
  bool Place(const std::vector<int>& ties, Miss* miss = nullptr) {
    bool hasLeapt = false;
    if (PlaceFewest(ties, miss, &hasLeapt)) return true;
    if (!hasLeapt) return false;
    const std::vector<Tie> open = problem.ties;
    KeepSenses(ties);
    const bool holds = PlaceFewest(ties, miss);
    problem.ties = open;
    return holds;
  }

  // A linkage may fold where no way leads on, but nobody turns round for that: the runner of an umbrella would rather
  // stand the wrong way round on its tube than tell that its struts are too short. So axes that held along each other
  // keep their sense.
  void KeepSenses(const std::vector<int>& ties) {
    for (int number : ties) {
      Tie& tie = problem.ties[number];
      const PresentTie present(problem, tie);
      const bool areAlong = Length(Cross(present.first.direction, present.second.direction)) < Acceptable;
      if (tie.wish->isUndecided && !tie.wish->isNew && areAlong) tie.sense = present.condition.solution.sense;
    }
  }

  // Refuses solutions that are far from the start and to which no way led, and tells that in the last argument. Without
  // it, takes them as well. What people turned or laid aside comes back on whatever way.
  bool PlaceFewest(const std::vector<int>& ties, Miss* miss, bool* refusesLeaps = nullptr) {
    const std::vector<int> releasable = ListReleasable(ties);
    auto start = problem.bodies;
    const auto comesBack = [&](int body) { return rigids[body].node->GetWayBack() || WasTurned(body, ties); };
    const bool mayRefuse = !releasable.empty() && std::ranges::none_of(releasable, comesBack);
    std::vector<Body> turnedOver;
    std::optional<Loose> loose;
    auto attempt = [&](auto&& isReleased, Miss* missed) {
      problem.bodies = start;
      for (size_t i = 0; i < releasable.size(); ++i) problem.bodies[releasable[i]].moving = isReleased(i);
      const bool holds = SolveFromBoth(ties, missed);
      if (loose ? !SolveFromLoose(*loose, ties, holds, start) : !holds) return false;
      if (refusesLeaps && mayRefuse && problem.hasLeapt) {
        *refusesLeaps = true;
        return false;
      }
      if (!HaveTurnedOver(start, ties)) return true;
      if (turnedOver.empty()) turnedOver = problem.bodies;
      return false;
    };
    auto upTo = [](size_t count) { return [count](size_t i) { return i < count; }; };
    size_t fails = 0, works = releasable.size();
    Miss stuck(problem);
    if (attempt(upTo(0), works ? &stuck : miss)) return true;
    if (works > 1) {  // mostly one is enough, and quick
      size_t one = FindConcerned(releasable, ties, stuck);
      Miss closest(problem);
      if (one < works && attempt([one](size_t i) { return i == one; }, &closest)) return true;
      problem.bodies = start;
      if (one < works && HangsLoose(releasable[one], ties)) loose = {releasable[one], closest.motions[releasable[one]]};
      if (!one) fails = 1;
    }
    problem.bodies = start;
    // Who only asks whether the ties can hold does without it.
    if (works > 1 && miss && PlaceWholes(releasable, ties)) return true;
    if (!works || !attempt(upTo(works), miss)) {
      problem.bodies = turnedOver.empty() ? start : turnedOver;
      return !turnedOver.empty();
    }
    auto best = problem.bodies;
    while (works - fails > 1) {
      size_t next = std::min(std::max<size_t>(2 * fails, 1), (fails + works) / 2);
      bool solved = attempt(upTo(next), nullptr);
      (solved ? works : fails) = next;
      if (solved) best = problem.bodies;
    }
    std::vector<bool> goes(works, true);
    for (size_t i = works; i-- > 0;) {
      problem.bodies = best;
      if (!CouldStay(releasable[i], ties)) continue;
      goes[i] = false;
      if (attempt([&](size_t other) { return other < works && goes[other]; }, nullptr))
        best = problem.bodies;
      else
        goes[i] = true;
    }
    problem.bodies = best;
    return true;
  }

  // Bodies that went along but could still go elsewhere, like a lid whose strut only has to get longer.
  bool CouldStay(int body, const std::vector<int>& ties) {
    return !IsStill(problem.bodies[body]) && !CoursesOf(problem, ties, {body}).empty();
  }

  // From where the bodies lie, slopes may lead to the other side of a ring, or nowhere. So those that people laid aside
  // also begin where they were before. They stay on that side unless they were laid clearly nearer to another one.
  bool SolveFromBoth(const std::vector<int>& ties, Miss* miss) {
    const auto start = problem.bodies;
    const bool holds = solver::Solve(problem, ties, miss);
    if (holds && !HasRing(problem, ties)) return true;
    const auto found = problem.bodies;
    problem.bodies = start;
    if (SolveFromBefore(ties) && (!holds || WayOfLaid(start, problem.bodies) < Clearly * WayOfLaid(start, found)))
      return true;
    problem.bodies = found;
    return holds;
  }

  // A body that hangs loose on others, as a prop on its pin, when a new tie is to hold it: where it comes closest to
  // that without anybody else.
  struct Loose {
    int body;
    Motion closest;
  };

  bool HangsLoose(int body, std::vector<int> ties) {
    if (std::ranges::none_of(ties, [&](int tie) { return problem.ties[tie].wish->isNew && IsTorn(tie); })) return false;
    std::erase_if(ties, [&](int tie) { return IsTorn(tie) || !std::ranges::count(problem.ties[tie].bodies, body); });
    const auto start = problem.bodies;
    for (size_t i = 0; i < start.size(); ++i) problem.bodies[i].moving = int(i) == body;
    const size_t courses = ties.empty() ? 0 : CoursesOf(problem, ties, {body}).size();
    problem.bodies = start;
    return courses == 1 || courses == 2;  // it turns on its pin, and may slide along that
  }

  // It turns round itself rather than that those fold over who stood well. So the others go from there as well, and
  // take the shorter one of their ways.
  bool SolveFromLoose(const Loose& loose, const std::vector<int>& ties, bool holds, const std::vector<Body>& start) {
    if (!problem.bodies[loose.body].moving) return holds;
    const auto found = problem.bodies;
    for (size_t i = 0; i < start.size(); ++i) problem.bodies[i].motion = start[i].motion;
    problem.bodies[loose.body].motion = loose.closest;
    auto wayOfOthers = [&](const std::vector<Body>& there) {
      double way = 0;
      for (size_t i = 0; i < start.size(); ++i)
        if (int(i) != loose.body) way += WayOf(start[i], start[i].motion, there[i].motion);
      return way;
    };
    if (solver::Solve(problem, ties) && (!holds || wayOfOthers(problem.bodies) < (1 - Tied) * wayOfOthers(found)))
      return true;
    problem.bodies = found;
    return holds;
  }

  // From there, bodies shift towards where they were laid, as far as the ties let them.
  bool SolveFromBefore(const std::vector<int>& ties) {
    std::vector<Motion> laid;
    bool isKnown = false;
    for (size_t i = 0; i < rigids.size(); ++i) {
      Body& body = problem.bodies[i];
      laid.push_back(body.motion);
      const double* m = rigids[i].node->GetWayBack();
      if (!m || !body.moving) continue;
      body.motion = {{m[0], m[3], m[6]}, {m[1], m[4], m[7]}, {m[2], m[5], m[8]}, {m[9], m[10], m[11]}};
      isKnown |= !IsStill(body);
    }
    if (!isKnown || !solver::Solve(problem, ties)) return false;
    ShiftBack(problem, ties, laid);
    return true;
  }

  double WayOfLaid(const std::vector<Body>& from, const std::vector<Body>& to) const {
    double way = 0;
    for (size_t i = 0; i < from.size(); ++i)
      if (rigids[i].node->GetWayBack()) way += WayOf(from[i], from[i].motion, to[i].motion);
    return way;
  }

  // Bodies that hold each other go as a whole where it is enough to shift them: a stand rises with its floor, though
  // its legs could fold as well. Only those turn that people turned before.
  bool PlaceWholes(const std::vector<int>& releasable, const std::vector<int>& ties) {
    const std::vector<int> leaders = ListLeaders(releasable, ties);
    std::set<int> turned;
    for (int body : releasable)
      if (WasTurned(body, ties)) turned.insert(leaders[body]);
    if (turned.empty() && !HoldDirections(problem, ties)) return false;
    std::vector<int> outside;
    auto leaderOf = [&](int body) { return body < 0 ? body : leaders[body]; };
    for (int tie : ties) {
      const auto& bodies = problem.ties[tie].bodies;
      if (leaderOf(bodies[0]) != leaderOf(bodies[1]))
        outside.push_back(tie);
      else if (IsTorn(tie))
        return false;
    }
    if (outside.size() == ties.size()) return false;
    const Problem apart = std::exchange(problem, Joined(problem, leaders));
    problem.starts = 1;
    const bool holds = Place(outside);
    const std::vector<Body> wholes = std::exchange(problem, apart).bodies;
    for (int body : releasable) {
      problem.bodies[body].moving = wholes[leaders[body]].moving;
      problem.bodies[body].motion = wholes[leaders[body]].motion * problem.bodies[body].motion;
    }
    return holds && std::ranges::all_of(releasable, [&](int i) { return !Turns(i) || turned.count(leaders[i]); });
  }

  // For each body the first one of those with which it holds together: all ties between two of them hold.
  std::vector<int> ListLeaders(const std::vector<int>& releasable, const std::vector<int>& ties) const {
    std::set<std::pair<int, int>> tied, torn;
    for (int tie : ties) {
      const auto& bodies = problem.ties[tie].bodies;
      (IsTorn(tie) ? torn : tied).insert(std::minmax(bodies[0], bodies[1]));
    }
    auto canGo = [&](int body) { return std::ranges::count(releasable, body) > 0; };
    std::vector<std::vector<int>> links;
    for (int body : releasable) links.push_back({body});
    for (auto& [one, other] : tied)
      if (!torn.count({one, other}) && canGo(one) && canGo(other)) links.push_back({one, other});
    std::vector<int> leaders(problem.bodies.size());
    std::iota(leaders.begin(), leaders.end(), 0);
    for (std::vector<int>& whole : Group(links, int(leaders.size()))) {
      std::erase_if(whole, [&](int link) { return links[link].size() > 1; });
      for (int link : whole) leaders[links[link][0]] = links[whole.back()][0];
    }
    return leaders;
  }

  bool Turns(int body) const { return Length(problem.bodies[body].motion.GetRotation()) > Acceptable; }

  // By people, since its ties held.
  bool WasTurned(int body, const std::vector<int>& ties) const {
    return std::ranges::any_of(ties, [&](int tie) {
      const int element = problem.ties[tie].wish->lastTurned;
      return element && problem.ties[tie].bodies[element - 1] == body;
    });
  }

  // The place of the first body that all ties concern that do not hold; behind the last one when there is none. A body
  // that holds harder than others stays where these are enough.
  size_t FindConcerned(const std::vector<int>& bodies, const std::vector<int>& ties, const Miss& miss) const {
    auto holdsOrConcerns = [&](int tie, int body) {
      return miss.errors[tie] <= Acceptable * problem.size || std::ranges::count(problem.ties[tie].bodies, body) > 0;
    };
    auto concernsAll = [&](int body) {
      if (rigids[body].held != rigids[bodies.front()].held) return false;
      return std::ranges::all_of(ties, [&](int tie) { return holdsOrConcerns(tie, body); });
    };
    return size_t(std::ranges::find_if(bodies, concernsAll) - bodies.begin());
  }

  // Leaves out what cannot hold, softest first.
  bool Settle(std::vector<int>& ties) {
    const auto start = problem.bodies;
    bool whole = true;
    for (Miss miss(problem); !Place(ties, &miss); whole = false) {
      auto failing = Clash(ties, miss);
      for (int tie : failing) Report(KeyOf(tie));
      int worst = *std::ranges::max_element(failing, {},
                                            [&](int tie) { return std::pair(problem.ties[tie].wish->priority, tie); });
      ties = Without(ties, worst);
    }
    auto placed = problem.bodies;
    if (PushOn(start, ties))
      for (size_t i = 0; i < placed.size(); ++i) placed[i].motion = problem.bodies[i].motion;
    problem.bodies = placed;
    return whole;
  }

  // Bodies that all had to go share their ways: where a bed rises and a shelf beside the post on it gets thicker, the
  // shelf would sink for the cup on it. And one that people moved away goes back, as that is often enough for all to
  // hold. So each goes alone, only as far as those push it that hold harder, and who was torn off it follows. False:
  // they can't be placed one after the other, as in a ring, or are free and have no order. Those that have to turn do
  // so together, but nobody turns along who need not.
  bool PushOn(const std::vector<Body>& start, const std::vector<int>& ties) {
    std::set<int> open;
    for (int body : ListReleasable(ties))
      if (!IsStill(problem.bodies[body])) open.insert(body);
    if (open.empty()) return false;
    auto countTurning = [this](const std::set<int>& bodies) {
      return std::ranges::count_if(bodies, [this](int body) { return Turns(body); });
    };
    const auto turning = countTurning(open);
    problem.bodies = start;
    const std::set<int> moved = open, followers = ListFollowers(open, ties);
    open.insert(followers.begin(), followers.end());
    if (open.size() < 2) return false;
    for (Body& body : problem.bodies) body.moving = 0;
    const int starts = std::exchange(problem.starts, 1);
    bool hold = true;
    while (hold && !open.empty()) {
      const int next = FindNext(open, followers, ties);
      std::vector<int> pushing;
      std::ranges::copy_if(ties, std::back_inserter(pushing), [&](int tie) { return OnlyOneOf(open, tie) == next; });
      problem.bodies[next].moving = 1;
      hold = pushing.empty() || solver::Solve(problem, pushing);
      problem.bodies[next].moving = 0;
      open.erase(next);
    }
    problem.starts = starts;
    const auto left = countTurning(moved);
    return hold && (left == 0 || left < turning) && ErrorOf(problem, ties) <= Acceptable * problem.size &&
           !HaveTurnedOver(start, ties);
  }

  // Who came later than the moved bodies and was torn off them, with all that came later still and is tied to these.
  std::set<int> ListFollowers(const std::set<int>& moved, const std::vector<int>& ties) {
    std::set<int> earlier, followers;
    for (int body : ListReleasable(ties) | std::views::reverse) {
      const auto leads = [&](int tie) {
        const auto& tied = problem.ties[tie].bodies;
        if (!std::ranges::count(tied, body)) return false;
        if (std::ranges::any_of(tied, [&](int one) { return followers.count(one) > 0; })) return true;
        return std::ranges::any_of(tied, [&](int one) { return moved.count(one) && earlier.count(one); }) &&
               IsTorn(tie);
      };
      if (!moved.count(body) && std::ranges::any_of(ties, leads)) followers.insert(body);
      earlier.insert(body);
    }
    return followers;
  }

  // Followers come last. Of those that hold hardest, first who was torn off others that stay, then whom these hold,
  // then who came first.
  int FindNext(const std::set<int>& open, const std::set<int>& followers, const std::vector<int>& ties) const {
    std::set<int> held, torn;
    for (int tie : ties) (IsTorn(tie) ? torn : held).insert(OnlyOneOf(open, tie));
    return *std::ranges::min_element(open, {}, [&](int body) {
      return std::tuple(followers.count(body), rigids[body].held, !torn.count(body), !held.count(body));
    });
  }

  bool IsTorn(int tie) const { return ErrorOf(problem, {tie}) > Acceptable * problem.size; }

  // Of the bodies the one that the tie holds to others; -1 when it holds none or several of them.
  int OnlyOneOf(const std::set<int>& bodies, int tie) const {
    int only = -1;
    for (int body : problem.ties[tie].bodies) {
      if (body == only || !bodies.count(body)) continue;
      if (only >= 0) return -1;
      only = body;
    }
    return only;
  }

  // The others; what the caller made for one of his constraints goes together.
  std::vector<int> Without(std::vector<int> ties, int gone) const {
    void* key = KeyOf(gone);
    std::erase_if(ties, [&](int tie) { return tie == gone || (key && KeyOf(tie) == key); });
    return ties;
  }

  void* KeyOf(int tie) const { return problem.ties[tie].wish->constraint.GetKey(); }

  // Answers those that clash with each other: without any of them the rest would hold. Where all come closest to
  // holding, only those give way that clash or hang on to others that do; from there it is not far to a solution.
  std::vector<int> Clash(const std::vector<int>& ties, const Miss& miss) {
    std::vector<int> clash;
    for (int tie : ties)
      if (miss.errors[tie] > 1e-6 * problem.size) clash.push_back(tie);
    if (clash.empty()) return ties;
    if (clash.size() > 24) return clash;  // each further look costs another solve
    Problem whole = problem;
    for (size_t i = 0; i < miss.motions.size(); ++i) problem.bodies[i].motion = miss.motions[i];
    problem.starts = 2;
    for (int tie : std::vector(clash)) {
      auto rest = Without(clash, tie);
      if (!rest.empty() && rest.size() < clash.size() && !Place(rest)) clash = rest;
      for (size_t i = 0; i < miss.motions.size(); ++i) problem.bodies[i].motion = miss.motions[i];
    }
    problem = std::move(whole);
    return clash;
  }

  // The dragged bodies go towards the place where they are wanted, and the others follow, until something holds them.
  void Follow(std::vector<int>& ties, const std::set<int>& dragged, const Motion& wanted, Session::Drag& drag) {
    Settle(ties);
    int starts = std::exchange(problem.starts, 1), rounds = std::exchange(problem.rounds, 8);  // it is never far
    const std::vector<int> carriers = ListCarriers(problem, ties, dragged);
    auto hangs = [&](int body) { return body >= 0 && carriers[body] != body; };
    std::vector<int> led;
    std::ranges::copy_if(ties, std::back_inserter(led),
                         [&](int tie) { return std::ranges::none_of(problem.ties[tie].bodies, hangs); });
    const auto start = problem.bodies;
    Lead(led, dragged, wanted, drag);
    if (AreHeld(ties) || !StayBehind(ties, carriers))
      for (size_t i = 0; i < carriers.size(); ++i)
        problem.bodies[i].motion =
            problem.bodies[carriers[i]].motion * start[carriers[i]].motion.Back() * start[i].motion;
    // Who only draws a body aside doesn't ask for any turn.
    if (dragged.size() == 1 && Length(wanted.GetRotation()) < Still) {
      std::vector<Motion> homes;
      for (const Body& body : problem.bodies) homes.push_back(body.home);
      TakeBackCommonTurn(problem, ties, homes, *dragged.begin());
    }
    problem.starts = starts;
    problem.rounds = rounds;
  }

  // Whether something that doesn't move holds one of the bodies.
  bool AreHeld(const std::vector<int>& ties) const {
    return std::ranges::any_of(ties, [&](int tie) {
      return std::ranges::any_of(problem.ties[tie].bodies, [&](int i) { return i >= 0 && !problem.bodies[i].moving; });
    });
  }

  // What hangs on another body goes along with it, as it lies. But where nothing is held, nobody knows who hangs on
  // whom: who can stay does, and the others keep their directions.
  bool StayBehind(const std::vector<int>& ties, const std::vector<int>& carriers) {
    const auto last = problem.bodies;
    for (size_t i = 0; i < carriers.size(); ++i)
      if (carriers[i] == int(i)) problem.bodies[i].moving = 0;
    const bool keeps = std::exchange(problem.keepsDirections, true), holds = solver::Solve(problem, ties);
    problem.keepsDirections = keeps;
    for (size_t i = 0; i < last.size(); ++i) problem.bodies[i].moving = last[i].moving;
    return holds;
  }

  void Lead(const std::vector<int>& ties, const std::set<int>& dragged, const Motion& wanted, Session::Drag& drag) {
    auto place = [&](double moving) { return Place(ties, dragged, moving); };
    auto way = [&] { return Way(problem, ties, dragged, wanted, drag.heading, place); };
    auto go = [&](bool swings) { swings&& MoveAlone(dragged, ties) ? way().Go() : way().GoFreely(); };
    if (HasRing(problem, ties)) {
      // A ring that nothing holds just shifts along. Turned at once, it could fold to its other side.
      const bool shifts = Length(wanted.GetRotation()) < Still && !AreHeld(ties);
      if (shifts && GoAllTheWay(ties, dragged, wanted)) return;
      LetSwing(ties, dragged, wanted, drag.grip ? OnPin(*drag.grip, ties, dragged) : drag.grip, true);
      return way().Go();
    }
    if (GoAllTheWay(ties, dragged, wanted)) return;
    const bool swings = LetSwing(ties, dragged, wanted, drag.grip);
    go(swings);
    if (!swings && LetSwing(ties, dragged, wanted, drag.grip))
      go(true);
    else if (!swings && drag.grip)
      TrySwing(dragged, wanted, *drag.grip, [&] { go(true); });
  }

  // Whether the ties hold them to nothing else that moves, as a lever on its post.
  bool MoveAlone(const std::set<int>& bodies, const std::vector<int>& ties) const {
    return std::ranges::all_of(ties, [&](int tie) {
      return std::ranges::all_of(problem.ties[tie].bodies,
                                 [&](int i) { return i < 0 || problem.bodies[i].moving == 0 || bodies.count(i) > 0; });
    });
  }

  // People who take a pin a little beside its axis mean the pin. Held there, it would spin to reach a bit farther, like
  // one more link, and the others could go past the end of their way. So it is held on the axis about which it can turn
  // while all others stand.
  Point OnPin(const Point& grip, const std::vector<int>& ties, const std::set<int>& dragged) {
    const auto start = problem.bodies;
    const int held = *dragged.begin();
    for (size_t i = 0; i < start.size(); ++i)
      if (!dragged.count(int(i))) problem.bodies[i].moving = 0;
    for (int i : dragged) Hold(problem.bodies[i], grip, 1);
    Point aside;
    for (const Course& course : CoursesOf(problem, ties, dragged)) {
      const Point turn = 1 / problem.bodies[held].rim * course.pace[held].turn;
      const Point toAxis = 1 / std::max(Dot(turn, turn), 1e-20) * Cross(turn, course.pace[held].shift);
      if (Wild * Length(toAxis) < problem.size && Length(toAxis) > Length(aside)) aside = toAxis;
    }
    problem.bodies = start;
    return grip + aside;
  }

  // Mostly the others can follow.
  bool GoAllTheWay(const std::vector<int>& ties, const std::set<int>& dragged, const Motion& wanted) {
    const auto start = problem.bodies;
    for (int i : dragged) problem.bodies[i].motion = wanted;
    const bool keeps = std::exchange(problem.keepsDirections, true);
    const bool holds = Place(ties, dragged, 0);
    problem.keepsDirections = keeps;
    if (holds) return true;
    problem.bodies = start;
    return false;
  }

  // What people hold at a spot turns about that where the spot follows better so, as a lever does. A plate that can
  // slide keeps its direction. So does what would whirl about, its far end many times as fast as the spot gains by it:
  // a long rod that is held near its own axis. In a ring all are whirled about near the end of their way, and what is
  // held there only slides where nobody else has to turn.
  bool LetSwing(const std::vector<int>& ties, const std::set<int>& dragged, const Motion& wanted,
                const std::optional<Point>& grip, bool inRing = false) {
    const int held = *dragged.begin();
    const Point way = grip ? wanted(*grip) - problem.bodies[held].motion(*grip) : Point();
    if (Length(way) < 1e-6 * problem.size) return false;
    const auto start = problem.bodies;
    auto follow = [&](double swinging) {
      std::vector<Pace> asked(problem.bodies.size());
      for (int i : dragged) {
        problem.bodies[i] = start[i];
        Hold(problem.bodies[i], *grip, swinging);
        asked[i].shift = way;
      }
      return Allowed(problem, ties, asked);
    };
    const std::vector<Pace> all = follow(Reluctant);
    const Pace straight = all[held], swung = follow(1)[held];
    const double asked = Dot(way, way), gain = Dot(swung.shift - straight.shift, way);
    const bool follows = gain > 0.01 * Dot(straight.shift, way);
    const bool whirls =
        gain > 1e-3 * asked && Length(swung.turn - straight.turn) > Wild * Length(swung.shift - straight.shift);
    auto turns = [&](const Pace& pace) { return Length(pace.turn) >= 1e-3 * Length(straight.shift); };
    if (inRing ? follows || std::ranges::any_of(all, turns)
               : follows && !whirls && Dot(swung.shift, way) > 1e-8 * asked)
      return true;
    problem.bodies = start;
    return false;
  }

  // An arm that is folded nearly flat would whirl about as it sets out, but opens however little it is drawn. So what
  // counts is where it ends.
  void TrySwing(const std::set<int>& dragged, const Motion& wanted, const Point& grip,
                const std::function<void()>& go) {
    const auto start = problem.bodies;
    const Body& held = problem.bodies[*dragged.begin()];
    auto left = [&] { return Length(wanted(grip) - held.motion(grip)); };
    const double whole = left();
    if (whole < 1e-6 * problem.size) return;
    for (int i : dragged) Hold(problem.bodies[i], grip, 1);
    const Motion before = held.motion;
    go();
    const double gain = whole - left(), turn = held.rim * Length((held.motion * before.Back()).GetRotation());
    if (gain < 0.1 * whole || turn > Wild * gain) problem.bodies = start;
  }

  // The same while the dragged bodies give way as easily as that.
  bool Place(const std::vector<int>& ties, const std::set<int>& dragged, double moving) {
    const double given = problem.bodies[*dragged.begin()].moving;
    for (int i : dragged) problem.bodies[i].moving = moving;
    bool holds = Place(ties);
    for (int i : dragged) problem.bodies[i].moving = given;
    return holds;
  }

  // --- Telling ---

  void Report(void* key) {
    if (!key || std::ranges::find(failed, key) != failed.end()) return;
    Trace("cannot hold ", key);
    failed.push_back(key);
  }

  void** NewArray(const std::vector<void*>& keys) const {
    auto** array = new void*[keys.size()];
    std::ranges::copy(keys, array);
    return array;
  }

  // Nothing has moved yet when these functions throw.
  void TellFailures() {
    if (int count = int(ignored.size()); count && Current().ignored) {
      void** keys = NewArray(ignored);
      Current().ignored(set.GetKey(), count, keys);
    }
    if (failed.empty() || !Current().status) return;
    int count = int(failed.size());
    auto* statuses = new QOR_dim_status[count];
    auto solution = problem.bodies;
    for (int i = 0; i < count; ++i) statuses[i] = HoldsAlone(failed[i]) ? QOR_DIM_CONTRADICTS : QOR_DIM_IMPOSSIBLE;
    problem.bodies = solution;
    void** keys = NewArray(failed);
    Current().status(set.GetKey(), count, keys, statuses);
  }

  bool HoldsAlone(void* key) {
    std::vector<int> alone;
    for (size_t i = 0; i < problem.ties.size(); ++i)
      if (KeyOf(int(i)) == key) alone.push_back(int(i));
    for (Body& body : problem.bodies) body.motion = {};
    return Place(alone);
  }

  static bool IsStill(const Body& body) {
    const Motion& m = body.motion;
    return Length(m(body.centre) - body.centre) < Still && Length(m.x - Point(1, 0, 0)) < Still &&
           Length(m.y - Point(0, 1, 0)) < Still;
  }

  void Finish() {
    TellFailures();
    std::vector<size_t> moved;
    for (size_t i = 0; i < rigids.size(); ++i)
      if (!IsStill(problem.bodies[i])) moved.push_back(i);
    for (size_t i : moved) {
      for (QORSolverNode* leaf : rigids[i].leaves) MoveLeaf(*leaf, problem.bodies[i].motion);
      for (QORSolverSet* set : rigids[i].extended) {
        Point middle = problem.bodies[i].motion(MiddleOf(*set));
        set->SetExtent(&middle.x, set->GetExtent()[3]);
        Point axes[3];
        for (int k : {0, 1, 2}) axes[k] = problem.bodies[i].motion.Turn(AxisOf(*set, k));
        set->SetAxes(&axes->x);
      }
    }
    if (!Current().transform) return;
    for (size_t i : moved) {
      const Motion& m = problem.bodies[i].motion;
      const double rows[3][4] = {
          {m.x.x, m.x.y, m.x.z, m.shift.x}, {m.y.x, m.y.y, m.y.z, m.shift.y}, {m.z.x, m.z.y, m.z.z, m.shift.z}};
      for (QORSolverSet* mover : rigids[i].movers) {
        Trace("moves ", mover->GetKey());
        Current().transform(rows, mover->GetKey());
      }
    }
  }

  static void MoveLeaf(QORSolverNode& leaf, const Motion& motion) {
    Element<double> e = ElementOf(leaf);
    Point p = motion(e.point), d = motion.Turn(e.direction);
    bool directed = HasDirection(leaf.GetType());
    double numbers[7] = {p.x, p.y, p.z, directed ? d.x : e.size, d.y, d.z, e.size};
    leaf.SetMath(numbers);
  }

  QORSolverSet& set;
  std::vector<Rigid> rigids;
  std::vector<Wish> wishes;
  Problem problem;
  std::vector<int> order;  // bodies fixed if possible, in the order of their release
  std::vector<void*> ignored, failed;
};

// Marks of what was moved live as long as the evaluation.
struct Running {
  explicit Running(Session& session) : session(session), before(std::exchange(session.moved, &moved)) {}

  ~Running() {
    if (Session::Top() == &session) session.moved = before;
  }

  Session& session;
  std::unordered_set<const void*> moved, *before;
};
}  // namespace
}  // namespace solver

int QORSolverSet::Evaluate(int mode) {
  solver::Session& session = solver::Session::Needed();
  solver::Running running(session);
  solver::Trace(mode == 1 ? "DRAG " : "SOLVE ", GetKey());
  solver::Evaluation evaluation(*this);
  if (mode == AllOrNothing) return evaluation.SolveAll() ? 0 : 1;
  if (mode == 1 && session.drag && session.drag->set == this)
    evaluation.Drag(*session.drag);
  else
    evaluation.Solve();
  return 0;
}
