#include "solver/constraints.h"

#include "solver/session.h"

using solver::Case, solver::Element, solver::Session, solver::Wish;

QORSolverConstraint::QORSolverConstraint(void* key, int type, QORSolverNode* first, QORSolverNode* second, int, int)
    : key(key), type(type), first(first), second(second) {
  if (key && solver::Current().reserveConstraint) solver::Current().reserveConstraint(key);
  Session& session = Session::Needed();
  session.constraints.emplace_back(this);
  if (key) session.constraintsOf[key].push_back(this);
}

namespace solver {
Element<double> ElementOf(const QORSolverNode& leaf) {
  const double* m = leaf.GetMath();
  const Point direction(m[3], m[4], m[5]), flat = std::abs(m[5]) < 0.6 ? Point(0, 0, 1) : Point(1, 0, 0);
  return {leaf.GetType(),
          {m[0], m[1], m[2]},
          direction,
          leaf.GetType() == QORSolverTypeSphere ? m[3] : m[6],
          Unit(Cross(direction, flat))};
}

// Whether the outward normals of two surfaces matter, one of which is round.
static bool Orients(int type, int a, int b) {
  if (type == QORSolverCoincidence) return a == QORSolverTypeCircle || b == QORSolverTypeCircle;
  auto hasNormal = [](int kind) { return IsSurface(kind) || kind == QORSolverTypeCone; };
  return (type == QORSolverDistance || type == QORSolverTangency) && hasNormal(a) && hasNormal(b) &&
         (a != QORSolverTypePlane || b != QORSolverTypePlane);
}

Wish::Wish(const QORSolverConstraint& c)
    : constraint(c),
      first(*c.first),
      second(*c.second),
      hinge(c.hinge),
      priority(c.priority),
      value(c.value),
      lastSense(c.lastAlign),
      lastTurned(c.lastTurned),
      isNew(c.isNew),
      measures(!c.value && (c.type == QORSolverDistance || c.type == QORSolverAngle)) {
  const Callbacks& ask = Current();
  int a = first.GetType(), b = second.GetType();
  bool offset = c.type == QORSolverDistance || c.type == QORSolverTangency;
  bool planes = a == QORSolverTypePlane && b == QORSolverTypePlane;
  bool senses = HasDirection(a) && HasDirection(b) && c.type != QORSolverAngle && c.type != QORSolverPerpendicular &&
                (!offset || planes);
  bool orients = Orients(c.type, a, b), sides = c.type == QORSolverDistance && (IsSurface(a) || IsSurface(b));

  auto asked = [&](const std::optional<int>& wish, bool matters, auto&& answer) {
    return !matters ? 0 : wish ? *wish : c.key ? answer() : 0;
  };
  solution.sense = asked(c.align, senses, [&] {
    QOR_ALIGNED answer = ask.alignment ? ask.alignment(c.key) : QOR_ALIGNED_UNSPECIFIED;
    return answer == QOR_ALIGNED_OPPOSITE ? -1 : int(answer);
  });
  isUndecided = senses && !solution.sense;
  solution.orientation =
      orients ? asked(c.orientation, true, [&] { return ask.orientation ? int(ask.orientation(c.key)) : 0; }) : -1;
  // The side of the second surface says the same as that of the first; it is the other one when the normals look the
  // same way.
  int side = c.halfSpace[0].value_or(0), facing = planes ? solution.sense : solution.orientation;
  if (!side) side = -facing * c.halfSpace[1].value_or(0);
  bool told = c.halfSpace[0] || c.halfSpace[1];
  solution.side = asked(told ? std::optional(side) : std::nullopt, sides,
                        [&] { return ask.halfSpace ? int(ask.halfSpace(c.key, first.GetKey())) : 0; });
}

Condition Wish::ConditionAt(double size) const {
  Condition condition{.type = constraint.GetType(), .value = value.value_or(0), .solution = solution, .hinge = {}};
  condition.parallelAxes = constraint.GetType() == QORSolverCoincidence;  // lines that coincide
  if (hinge) condition.hinge = ElementOf(*hinge).direction;
  condition.size = size;
  return condition;
}

// --- Reading the present position ---

static constexpr double AngleTolerance = M_PI / 180 * 1e-6;

namespace {
struct Reading {
  double value;
  int side, orientation;  // 0: there is none
  bool plain;             // not measured through an element to its far side
};
}  // namespace

// The distances that the present position can stand for, the least one first.
static std::vector<Reading> Distances(const Element<double>& a, const Element<double>& b) {
  std::vector<Reading> found;
  if (b.kind == QORSolverTypePlane && a.kind != QORSolverTypePlane) {
    found = Distances(b, a);
    for (Reading& reading : found) reading.side *= -reading.orientation;
    return found;
  }
  bool plane = a.kind == QORSolverTypePlane, surface = IsSurface(a.kind) || IsSurface(b.kind);
  double gap = plane ? Dot(a.direction, b.point - a.point) : Length(Between(a, b, false));
  double firstRadius = IsRound(a.kind) ? a.size : 0, secondRadius = IsRound(b.kind) ? b.size : 0;
  for (int sign : {1, -1})
    for (int orientation : {-1, 1})
      for (int side : {1, -1}) {
        if ((plane && sign < 0) || (orientation > 0 && !(IsSurface(a.kind) && IsRound(b.kind)))) continue;
        double value = side * (sign * gap - firstRadius + orientation * secondRadius);
        if (value > -1e-9 && (surface || side > 0))
          found.push_back({std::max(value, 0.0), surface ? side : 0, orientation, sign > 0});
      }
  std::ranges::stable_sort(found, [](auto& x, auto& y) { return x.plain != y.plain ? x.plain : x.value < y.value; });
  return found;
}

static bool Fits(int wish, int present) { return !wish || !present || wish == present; }

static bool Fits(const Wish& wish, const Reading& reading) {
  return Fits(wish.solution.side, reading.side) && Fits(wish.solution.orientation, reading.orientation);
}

// 0 where they stand square to each other.
static int SenseOf(const Element<double>& a, const Element<double>& b) {
  double cosine = HasDirection(a.kind) && HasDirection(b.kind) ? Dot(a.direction, b.direction) : 0;
  return cosine > Tied ? 1 : cosine < -Tied ? -1 : 0;
}

// One sign serves the normals of two surfaces and the directions of their axes. Between two cylinders that face each
// other along equal axes it would turn one of them over, so it stays open: facing is what holds without a wish.
static int SignOf(int orientation, const Element<double>& a, const Element<double>& b) {
  bool cylinders = a.kind == QORSolverTypeCylinder && b.kind == QORSolverTypeCylinder;
  return cylinders && orientation < 0 && SenseOf(a, b) > 0 ? 0 : orientation;
}

struct Present {
  const Wish wish;
  const Element<double> a = ElementOf(wish.first), b = ElementOf(wish.second);
  const double tolerance = Session::Needed().tolerance;
  // At this distance a direction that is off by the tolerance of angles is off by that of lengths.
  const Condition condition = wish.ConditionAt(tolerance / AngleTolerance);
  const bool oriented = Orients(condition.type, a.kind, b.kind);

  double current = 0;
  int orientation = SenseOf(a, b), side = 0, invalid = QORSolverConstraint::Valid;
  std::vector<Reading> cases;  // all that fit, when there are several

  explicit Present(const QORSolverConstraint& constraint) : wish(constraint) {
    if (!CanTreat(condition.type, a.kind, b.kind))
      invalid = QORSolverConstraint::Invalid;
    else if (condition.type == QORSolverDistance)
      ReadDistance();
    else if (condition.type == QORSolverAngle)
      ReadAngle();
    else
      ReadCondition();
  }

 private:
  bool Holds(const Condition& asked, const Case& wishes) const {
    Condition nearest = asked;
    nearest.solution = Nearest(asked, wishes, a, b);
    return ErrorOf(nearest, a, b) <= tolerance;
  }

  void ReadCondition() {
    invalid = Holds(condition, wish.solution) ? QORSolverConstraint::Valid
              : Holds(condition, {0, 0, 0})   ? QORSolverConstraint::OtherSide
                                              : QORSolverConstraint::Invalid;
    if (oriented) orientation = SignOf(Nearest(condition, {0, 0, 0}, a, b).orientation, a, b);
  }

  void ReadAngle() {
    Condition zero = condition;
    zero.value = 0;
    zero.size = 1;
    WriteEquations(zero, a, b, [&](double angle) { current = angle < 0 ? angle + 2 * M_PI : angle; });
    if (wish.value && ErrorOf(condition, a, b) > tolerance) invalid = QORSolverConstraint::OtherValue;
    orientation = 1;
    side = 1;
  }

  void ReadDistance() {
    auto readings = Distances(a, b);
    auto find = [&](bool wished, bool exact) {
      auto found = std::ranges::find_if(readings, [&](const Reading& reading) {
        return (wished ? Fits(wish, reading) : reading.plain) &&
               (!exact || std::abs(reading.value - *wish.value) <= tolerance);
      });
      return found == readings.end() ? nullptr : &*found;
    };
    bool exact = wish.value.has_value();
    const Reading* reading = find(true, exact);
    if (!reading && (reading = find(false, exact))) invalid = QORSolverConstraint::OtherSide;
    if (!reading) {
      invalid = QORSolverConstraint::OtherValue;
      reading = find(true, false) ? find(true, false) : find(false, false);
    }
    current = reading->value;
    side = reading->side;
    if (oriented) orientation = SignOf(reading->orientation, a, b);

    if (!invalid && !Fits(wish.solution.sense, SenseOf(a, b))) invalid = QORSolverConstraint::OtherSide;
    Condition present = condition;
    present.value = current;
    if (!Holds(present, {0, reading->side, reading->orientation}))
      invalid = QORSolverConstraint::Invalid;  // directions
    if (IsRound(a.kind) && IsRound(b.kind))
      std::ranges::copy_if(readings, std::back_inserter(cases),
                           [&](auto& other) { return other.plain && Fits(wish, other); });
  }
};
}  // namespace solver

using solver::Present;

void QORSolverConstraint::GetInformation(int& typeOut, double& specified, double& current, int& orientationOut,
                                         int& side, int& invalid, int& several, int& extra) const {
  Present present(*this);
  typeOut = type;
  current = present.current;
  specified = value.value_or(current);
  orientationOut = present.orientation;
  side = present.side;
  invalid = present.invalid;
  several = present.cases.size() > 1;
  extra = 0;
}

int QORSolverConstraint::GivePossibleSetOfInformation(double* values, int* orientations, int* halfSpaces) const {
  Present present(*this);
  if (present.cases.size() < 2) {
    *values = present.current;
    *orientations = present.orientation;
    *halfSpaces = present.side;
    return 1;
  }
  int count = 0;
  for (auto& one : present.cases) {
    if (count == 4) break;
    values[count] = one.value;
    orientations[count] = solver::SignOf(one.orientation, present.a, present.b);
    halfSpaces[count++] = one.side;
  }
  return count;
}
