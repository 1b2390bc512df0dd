// Drawings as people make them get dimensions, and these other values: plates with bores and windows, brackets, slots,
// stairs, shafts, and outlines that lean or are round. Whatever moves, each dimension is exact then. RANDOM_DRAWINGS is
// the number of drawings of a long run, FIRST_DRAWING the seed of the first one.
//
// SETTLED_DRAWINGS names a file to which all are written after each change. Whoever changes a rule about what moves
// writes it before and after, and looks at each difference.
#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <fstream>
#include <map>
#include <random>
#include <set>
#include <sstream>

#include "NumKit/QORMathConstants.h"
#include "PartKernel/errors/QORMfErrUpdate.h"
#include "features/QORIAlias.h"
#include "features/QORIDescendants.h"
#include "knowledge/outside/QORI2DAxis.h"
#include "knowledge/outside/QORI2DConstraint.h"
#include "neighbours/sketch/feature/QORSktConstraint.h"
#include "neighbours/sketch/place/position.h"
#include "neighbours/testing/Workpiece.h"

namespace {
using neighbours::Constraint, neighbours::Drawn;

struct Corner {
  double x, y, radius = 0;  // by which it is rounded
  bool isHollow = false;    // cut out as a quarter of a circle instead
  double rise = 0;          // of the side after it, which is an arc then: outwards, or as a groove
};

class Draughtsman : public Workpiece {
 public:
  explicit Draughtsman(int seed) : seed(seed), random(unsigned(seed)) {}

  void TestBody() override {}

  void Draw();
  void Tie();

  bool HasDimensions() const { return !dimensions.empty(); }

  void Change(int step, std::ostream& settled);
  std::string TypeInBothOrders();

 private:
  using Values = std::vector<std::pair<Constraint, double>>;

  int Below(int end) { return int(random() % unsigned(end)); }

  double Between(int low, int high) { return low + Below(high - low + 1); }

  QORMathPoint2D Place(double x, double y) const;

  double Typed(double number) const { return decimals ? std::round(number * decimals) / decimals : number; }

  void Line(double x1, double y1, double x2, double y2);
  void Circle(double x, double y, double radius);
  void Arc(double x, double y, double radius, double from, double to);
  void Outline(const std::vector<Corner>& corners);
  void Side(const QORMathPoint2D& from, const QORMathPoint2D& to, double rise);
  void Slot(double x1, double y1, double x2, double y2, double radius);

  void Arch(std::vector<Corner>& corners);
  void Plate();
  void Bracket();
  void Channel();
  void Strap();
  void Stairs();
  void Shaft();
  void Leaning();
  void Pins();
  void Bend();

  bool Suits(int type, const Feature& a, const Feature& b, const Feature& c = {}) const;
  void TieDirections();
  void LieOnOther();
  void Lay();
  double ChooseValue(const Constraint& constraint);
  Values ChooseValues();
  void MoveBelow();
  neighbours::Numbers Places() const;
  neighbours::Numbers Type(const Values& values);
  std::string Settle();
  void Write(std::ostream& settled, const std::string& told) const;

  const int seed;
  std::mt19937 random;
  const Feature sketch = NewSketch();
  const QORI2DWFFactory_var draw = sketch;
  double angle = 0, shiftX = 0, shiftY = 0, decimals = 0;
  std::vector<Feature> elements, dimensions;
  std::vector<Feature> fixed;  // to which people measure
  std::vector<Feature> below;  // lines of another drawing
  std::map<std::string, double> formerValues;
};

QORMathPoint2D Draughtsman::Place(double x, double y) const {
  const double c = std::cos(angle), s = std::sin(angle);
  return {Typed(shiftX + c * x - s * y), Typed(shiftY + s * x + c * y)};
}

void Draughtsman::Line(double x1, double y1, double x2, double y2) {
  elements.push_back(draw->CreateLine(Place(x1, y1), Place(x2, y2)));
}

void Draughtsman::Circle(double x, double y, double radius) {
  elements.push_back(draw->CreateCircle(Place(x, y), radius));
}

void Draughtsman::Arc(double x, double y, double radius, double from, double to) {
  from = Typed(from + angle), to = Typed(to + angle);
  elements.push_back(draw->CreateArc(Place(x, y), Typed(radius), from, to > from ? to : to + QOR2PI));
}

void Draughtsman::Outline(const std::vector<Corner>& corners) {
  std::vector<std::array<QORMathPoint2D, 2>> ends;  // of the rounding at each corner
  const std::size_t count = corners.size();
  auto at = [&](std::size_t i) { return QORMathPoint2D(corners[i % count].x, corners[i % count].y); };
  std::vector<std::array<double, 5>> arcs(count);
  for (std::size_t i = 0; i < count; ++i) {
    QORMathVector2D back = at(i + count - 1) - at(i), on = at(i + 1) - at(i);
    back = back / back.Norm(), on = on / on.Norm();
    const double half = std::acos(std::clamp(back * on, -1.0, 1.0)) / 2, radius = corners[i].radius;
    const bool isHollow = corners[i].isHollow;
    const double way = isHollow ? radius : radius / std::tan(half);
    ends.push_back({at(i) + way * back, at(i) + way * on});
    if (!radius) continue;
    const QORMathVector2D inwards = back + on;
    const QORMathPoint2D centre = isHollow ? at(i) : at(i) + radius / std::sin(half) / inwards.Norm() * inwards;
    auto angleOf = [&](const QORMathPoint2D& end) {
      return std::atan2(end.GetY() - centre.GetY(), end.GetX() - centre.GetX());
    };
    const bool isLeft = ((back ^ on) < 0) != isHollow;
    arcs[i] = {centre.GetX(), centre.GetY(), radius, angleOf(ends[i][!isLeft]), angleOf(ends[i][isLeft])};
  }
  for (std::size_t i = 0; i < count; ++i) {
    const auto &from = ends[i][1], &to = ends[(i + 1) % count][0];
    if (from.DistanceTo(to) > 1e-6) Side(from, to, corners[i].rise);
    if (auto& [x, y, radius, start, end] = arcs[(i + 1) % count]; radius > 0) Arc(x, y, radius, start, end);
  }
}

void Draughtsman::Side(const QORMathPoint2D& from, const QORMathPoint2D& to, double rise) {
  if (!rise) return Line(from.GetX(), from.GetY(), to.GetX(), to.GetY());
  const QORMathVector2D half = (to - from) / 2, outwards = QORMathVector2D(half.GetY(), -half.GetX()) / half.Norm();
  const double radius = (half * half / rise + rise) / 2;  // below 0 where it is a groove
  const QORMathPoint2D centre = from + half + (rise - radius) * outwards;
  auto angleOf = [&](const QORMathPoint2D& end) {
    return std::atan2(end.GetY() - centre.GetY(), end.GetX() - centre.GetX());
  };
  const auto &first = rise > 0 ? from : to, &last = rise > 0 ? to : from;
  Arc(centre.GetX(), centre.GetY(), std::abs(radius), angleOf(first), angleOf(last));
}

void Draughtsman::Slot(double x1, double y1, double x2, double y2, double radius) {
  const double way = std::atan2(y2 - y1, x2 - x1), x = radius * std::sin(way), y = radius * std::cos(way);
  Line(x1 + x, y1 - y, x2 + x, y2 - y);
  Arc(x2, y2, radius, way - QORPIBY2, way + QORPIBY2);
  Line(x2 - x, y2 + y, x1 - x, y1 + y);
  Arc(x1, y1, radius, way + QORPIBY2, way + 3 * QORPIBY2);
}

// The upper side of a plate is round, or has a shallow groove in its middle.
void Draughtsman::Arch(std::vector<Corner>& corners) {
  const Corner right = corners[2], left = corners[3];
  if (Below(2)) {
    corners[2].rise = Between(5, 15);
    return;
  }
  const double middle = (left.x + right.x) / 2, half = Between(5, 15);
  corners.insert(corners.begin() + 3, {{middle + half, left.y, 0, false, -Between(2, 5)}, {middle - half, left.y}});
}

// With bores at its corners or anywhere, windows and slots.
void Draughtsman::Plate() {
  const double w = 10 * Between(6, 20), h = 10 * Between(4, 12), x = Below(2) ? 0 : -w / 2, y = Below(2) ? 0 : -h / 2;

  enum { Plain, Rounded, RoundedAnyhow, Cut, Hollow, Arched } form = decltype(form)(Below(6));

  std::vector<Corner> corners;
  for (auto [across, up] : {std::pair(0, 0), {1, 0}, {1, 1}, {0, 1}}) {
    const bool isPlain = form == Plain || form == Arched || (form != Rounded && Below(2));
    const double size = isPlain ? 0 : Between(5, 15), cx = x + across * w, cy = y + up * h;
    if (form != Cut || isPlain) {
      const double radius = form == Rounded ? 10 : form == Hollow ? size / 2 : size;
      corners.push_back({cx, cy, radius, form == Hollow});
      continue;
    }
    const Corner level{cx + (across ? -size : size), cy}, upright{cx, cy + (up ? -size : size)};
    corners.push_back(across == up ? upright : level);
    corners.push_back(across == up ? level : upright);
  }
  if (form == Arched) Arch(corners);
  Outline(corners);
  const double edge = 10;
  if (Below(2))
    for (auto [across, up] : {std::pair(0, 0), {1, 0}, {1, 1}, {0, 1}})
      if (Below(3)) Circle(x + edge + across * (w - 2 * edge), y + edge + up * (h - 2 * edge), 3);
  const double left = x + 20, right = x + w - 20, low = y + 15, high = y + h - 15;
  switch (Below(5)) {
    case 0:
      return Circle(x + w / 2, y + h / 2, Between(3, 8));
    case 1:
      return Outline({{left, low}, {right, low}, {right, high}, {left, high}});
    case 2:
      return Slot(left + 5, y + h / 2, right - 5, y + h / 2, 5);
    case 3:
      Circle(left, low, 4);
      return Circle(right, high, 4);
  }
}

// Two legs, with a gusset or a rounding between them.
void Draughtsman::Bracket() {
  const double w = 10 * Between(5, 15), h = 10 * Between(5, 15), t = Between(4, 12), inner = Between(1, 3) * 5;
  switch (Below(3)) {
    case 0:
      Outline({{0, 0}, {w, 0}, {w, t}, {t, t}, {t, h}, {0, h}});
      break;
    case 1:
      Outline({{0, 0}, {w, 0}, {w, t}, {t + inner, t}, {t, t + inner}, {t, h}, {0, h}});
      break;
    case 2:
      Outline({{0, 0, inner + t}, {w, 0}, {w, t}, {t, t, inner}, {t, h}, {0, h}});
  }
  if (Below(2)) Circle(t / 2, h - 8, 1.5);
  if (Below(2)) Circle(w - 8, t / 2, 1.5);
}

void Draughtsman::Channel() {
  const double w = 10 * Between(5, 15), h = 10 * Between(3, 10), t = Between(4, 12);
  if (Below(2))
    Outline({{0, 0}, {w, 0}, {w, h}, {w - t, h}, {w - t, t}, {t, t}, {t, h}, {0, h}});
  else  // a beam
    Outline({{0, 0},
             {w, 0},
             {w, t},
             {w / 2 + t / 2, t},
             {w / 2 + t / 2, h},
             {w / 2 - t / 2, h},
             {w / 2 - t / 2, t},
             {0, t}});
}

void Draughtsman::Strap() {
  const double length = 10 * Between(4, 20), radius = Between(6, 18);
  Slot(0, 0, length, 0, radius);
  if (Below(2)) Circle(0, 0, radius / 2);
  if (Below(2)) Circle(length, 0, radius / 2);
}

void Draughtsman::Stairs() {
  std::vector<Corner> corners = {{0, 0}};
  double x = 0, y = 0;
  for (int steps = 2 + Below(4); steps > 0; --steps) {
    corners.push_back({x, y += Between(5, 25)});
    corners.push_back({x += Between(5, 25), y});
  }
  corners.push_back({x, 0});
  Outline(corners);
}

void Draughtsman::Shaft() {
  std::vector<Corner> corners = {{0, 0}};
  double x = 0, last = 0;
  for (int steps = 2 + Below(4); steps > 0; --steps) {
    double radius = Between(4, 20);
    if (radius == last) radius += 2;
    corners.push_back({x, last = radius});
    corners.push_back({x += Between(8, 40), radius});
  }
  if (Below(2)) {
    corners.back().x -= 2;
    corners.push_back({x, last - 2});
  }
  corners.push_back({x, 0});
  Outline(corners);
  if (Below(2)) neighbours::MakeAxis(sketch, Place(0, 0), Place(x, 0));
}

void Draughtsman::Leaning() {
  const double w = 10 * Between(4, 12), h = 10 * Between(3, 8), lean = 5 * Between(1, 8), r = Between(10, 40);
  std::vector<Corner> sides;
  switch (Below(4)) {
    case 0:
      return Outline({{0, 0}, {w, 0}, {w + lean, h}, {lean, h}});
    case 1:
      return Outline({{0, 0}, {w + 2 * lean, 0}, {w + lean, h}, {lean, h}});
    case 2:
      return Outline({{0, 0}, {w, 0}, {w, h}, {lean, h}});
    case 3:
      for (int i = 0; i < 6; ++i) sides.push_back({r * std::cos(i * QORPI / 3), r * std::sin(i * QORPI / 3)});
      return Outline(sides);
  }
}

void Draughtsman::Pins() {
  const double w = 10 * Between(3, 10), h = 10 * Between(3, 10), radius = Between(3, 8);
  Circle(0, 0, radius);
  Circle(w, 0, radius);
  if (Below(2)) Circle(w, h, radius);
  if (Below(2)) Circle(0, h, radius);
}

// Part of a ring, with straight or round ends.
void Draughtsman::Bend() {
  const double radius = Between(20, 60), t = Between(4, 12), from = 0.1 * Between(0, 5),
               to = from + 0.1 * Between(5, 20);
  auto at = [](double r, double way) { return std::pair(r * std::cos(way), r * std::sin(way)); };
  Arc(0, 0, radius + t, from, to);
  const auto [x1, y1] = at(radius + t, to);
  const auto [x2, y2] = at(radius, to);
  const auto [x3, y3] = at(radius, from);
  const auto [x4, y4] = at(radius + t, from);
  const bool isRound = Below(2);
  if (isRound)
    Arc((x1 + x2) / 2, (y1 + y2) / 2, t / 2, to, to + QORPI);
  else
    Line(x1, y1, x2, y2);
  Arc(0, 0, radius, from, to);
  if (isRound)
    Arc((x3 + x4) / 2, (y3 + y4) / 2, t / 2, from + QORPI, from + QOR2PI);
  else
    Line(x3, y3, x4, y4);
}

void Draughtsman::Draw() {
  if (!Below(4)) angle = QORDegreeToRadian * Between(5, 85);
  if (!Below(3)) shiftX = Between(-60, 60), shiftY = Between(-60, 60);
  if (!Below(3)) decimals = 1000;
  constexpr void (Draughtsman::*kinds[])() = {
      &Draughtsman::Plate,  &Draughtsman::Plate, &Draughtsman::Bracket, &Draughtsman::Channel, &Draughtsman::Strap,
      &Draughtsman::Stairs, &Draughtsman::Shaft, &Draughtsman::Leaning, &Draughtsman::Pins,    &Draughtsman::Bend};
  (this->*kinds[Below(int(std::size(kinds)))])();
  if (Below(2)) Shape("Pad", sketch, 10);  // which is to keep its holes
}

// What people would dimension as it is: a distance of lines that run along each other, an angle of others.
bool Draughtsman::Suits(int type, const Feature& a, const Feature& b, const Feature& c) const {
  const Drawn one = neighbours::ReadDrawn(a), other = neighbours::ReadDrawn(b), third = neighbours::ReadDrawn(c);
  const neighbours::Relation& relation = *neighbours::FindRelation(type);
  if (a == b || !relation.Suits(one, other, third)) return false;
  const neighbours::Numbers now = relation.Measure(one, other, third);
  const bool isEven = std::ranges::all_of(now, [&](double one) { return std::abs(one - now[0]) < 1e-3; });
  if (relation.value == neighbours::Relation::Angle) return std::sin(now[0]) > 0.05;
  return isEven && (relation.value == neighbours::Relation::None ? std::abs(now[0]) < 1e-3 : now[0] > 0.5);
}

// Whoever is careful tells what is level, upright or smooth before he gives dimensions.
void Draughtsman::TieDirections() {
  const QORI2DAxis_var axis = QORISketch_var(sketch)->GetAxis();
  for (std::size_t i = 0; i < elements.size(); ++i) {
    const Feature& one = elements[i];
    for (auto& [type, along] :
         {std::pair(QOR2DCstType_Horizontal, axis->GetHDirection()), {QOR2DCstType_Vertical, axis->GetVDirection()}})
      if (neighbours::ReadDrawn(one).shape == Drawn::Line && Suits(type, one, along))
        draw->CreateConstraint(one, nullptr, nullptr, type, 0, 0);
    const Feature& next = elements[(i + 1) % elements.size()];
    if (Suits(QOR2DCstType_Tangent, one, next)) draw->CreateConstraint(one, next, nullptr, QOR2DCstType_Tangent, 0, 0);
  }
}

// On a plate, from whose sides it is measured.
void Draughtsman::LieOnOther() {
  const Feature plate = NewSketch();
  const QORI2DWFFactory_var drawing = plate;
  const QORMathPoint2D corners[] = {{-80, -60}, {120, -60}, {120, 90}, {-80, 90}};
  for (int i = 0; i < 4; ++i) {
    below.push_back(drawing->CreateLine(corners[i], corners[(i + 1) % 4]));
    fixed.push_back(draw->ImportGeometry(below.back()));
  }
}

// Whoever drew roughly lays a side on an axis.
void Draughtsman::Lay() {
  for (const Feature& one : elements)
    for (const Feature& axis : fixed)
      if (!Below(6) && Suits(QOR2DCstType_Distance, one, axis) && neighbours::ReadDrawn(one).shape == Drawn::Line &&
          neighbours::ReadDrawn(axis).shape == Drawn::Line)
        return void(draw->CreateConstraint(one, axis, nullptr, QOR2DCstType_On, 0, 0));
}

void Draughtsman::Tie() {
  const QORI2DAxis_var axis = QORISketch_var(sketch)->GetAxis();
  fixed = {axis->GetOrigin(), axis->GetHDirection(), axis->GetVDirection()};
  if (!Below(3)) TieDirections();
  if (!Below(5)) LieOnOther();
  if (!Below(5)) Lay();
  auto any = [&](const std::vector<Feature>& some) { return some[std::size_t(Below(int(some.size())))]; };
  constexpr int types[] = {QOR2DCstType_Distance, QOR2DCstType_Distance,  QOR2DCstType_Distance, QOR2DCstType_Distance,
                           QOR2DCstType_Distance, QOR2DCstType_Length,    QOR2DCstType_Length,   QOR2DCstType_Radius,
                           QOR2DCstType_Radius,   QOR2DCstType_Angle,     QOR2DCstType_Parallel, QOR2DCstType_On,
                           QOR2DCstType_Symmetry, QOR2DCstType_Concentric};
  std::set<std::tuple<int, std::string, std::string>> known;
  const std::size_t count = std::size_t(1 + Below(5));
  if (!Below(12)) draw->CreateConstraint(any(elements), nullptr, nullptr, QOR2DCstType_Reference, 0, 0);
  for (int tries = 0; tries < 100 && dimensions.size() < count; ++tries) {
    const int type = types[Below(int(std::size(types)))], chosen = neighbours::FindRelation(type)->chosen;
    const Feature a = any(elements),
                  b = chosen < 2               ? nullptr
                      : chosen > 2 || Below(3) ? any(elements)
                                               : any(fixed),
                  c = chosen < 3 ? nullptr : fixed[std::size_t(1 + Below(2))];
    if (!Suits(type, a, b, c)) continue;
    auto name = [](const Feature& one) { return one ? std::string(one->GetName().ToUtf8()) : ""; };
    if (!known.insert({type, std::min(name(a), name(b)), std::max(name(a), name(b))}).second) continue;
    const Feature made = draw->CreateConstraint(a, b, c, type, 0, 0);
    if (made && neighbours::ReadConstraint(made).parameter) dimensions.push_back(made);
  }
  Settle();  // people see it before they type other values
}

// What was refused, or nothing.
std::string Draughtsman::Settle() {
  sketch->MarkForRebuild();
  const std::string error = TextOfError<QORMfErrUpdate>([&] { sketch->Update(nullptr); });
  return error == "no error" ? "" : error;
}

void Draughtsman::Write(std::ostream& settled, const std::string& told) const {
  auto write = [&](double number) {
    char text[40];
    std::snprintf(text, sizeof text, " %.7f", number);
    settled << (std::strtod(text, nullptr) == 0 ? " 0" : text);
  };
  settled << told;
  const QORMathPoint origin = neighbours::PlaneOfAxis(neighbours::AxisOf(sketch)).GetOrigin();
  for (double number : {origin.GetX(), origin.GetY(), origin.GetZ()}) write(number);
  for (const Feature& element : elements) {
    settled << " |";
    for (double number : neighbours::ReadDrawn(element).numbers) write(number);
  }
  settled << std::endl;
}

// Sometimes wrong for once, and corrected the next time.
double Draughtsman::ChooseValue(const Constraint& constraint) {
  const double before = constraint.GetValue();
  double& former = formerValues.try_emplace(constraint.feature->GetName().ToUtf8(), before).first->second;
  if (former != before && !Below(4)) return std::exchange(former, before);
  former = before;
  if (constraint.relation->value == neighbours::Relation::Angle)
    return before + QORDegreeToRadian * 5 * (Below(2) ? Between(1, 4) : -Between(1, 4));
  const auto isLine = [](const Feature& one) { return neighbours::ReadDrawn(one).shape == Drawn::Line; };
  const bool canMeet = constraint.relation->Has(neighbours::Relation::KeepsApart) && !constraint.elements[2] &&
                       !isLine(constraint.elements[0]) && !isLine(constraint.elements[1]);
  if (canMeet && !Below(15)) return 0;
  return std::max(1.0, std::round(before * std::pow(2, (Below(2) ? Between(1, 10) : -Between(1, 10)) / 10)));
}

// New values by dimension: mostly one. Some people had typed all of them in another unit.
Draughtsman::Values Draughtsman::ChooseValues() {
  Values wanted;
  if (!Below(30)) {
    const double factor = Below(2) ? 25.4 : 0.1;
    for (const Feature& one : dimensions)
      if (const Constraint read = neighbours::ReadConstraint(one); read.relation->value == neighbours::Relation::Length)
        wanted.emplace_back(read, factor * read.GetValue());
    return wanted;
  }
  for (int count = Below(5) ? 1 : 2; count > 0; --count) {
    const Constraint read = neighbours::ReadConstraint(dimensions[std::size_t(Below(int(dimensions.size())))]);
    wanted.emplace_back(read, ChooseValue(read));
  }
  return wanted;
}

// What lies below the drawing gets another size.
void Draughtsman::MoveBelow() {
  const double x = Between(-15, 40), y = Between(-15, 40);
  for (const Feature& line : below) {
    neighbours::Numbers numbers = neighbours::ReadDrawn(line).numbers;
    for (std::size_t i = 0; i < numbers.size(); ++i)
      if (numbers[i] > 0) numbers[i] += i % 2 ? y : x;
    neighbours::WriteDrawn(line, numbers);
  }
}

// In space, as the whole sketch may move instead of what is drawn in it.
neighbours::Numbers Draughtsman::Places() const {
  const QORMathPlane plane = neighbours::PlaneOfAxis(neighbours::AxisOf(sketch));
  neighbours::Numbers places;
  for (const Feature& element : elements) {
    const Drawn drawn = neighbours::ReadDrawn(element);
    if (drawn.shape == Drawn::Circle) places.push_back(drawn.Radius());
    for (int i = 0; i < int(drawn.numbers.size() / 2); ++i) {
      const QORMathPoint place = plane.GetOrigin() + drawn.At(i).GetX() * plane.GetFirstDirection() +
                                 drawn.At(i).GetY() * plane.GetSecondDirection();
      places.insert(places.end(), {place.GetX(), place.GetY(), place.GetZ()});
    }
  }
  return places;
}

// One after the other. Answers where all lies then, or nothing when the last one is refused.
neighbours::Numbers Draughtsman::Type(const Values& values) {
  std::string refused;
  for (auto& [constraint, value] : values) {
    constraint.SetValue(value);
    refused = Settle();
  }
  return refused.empty() ? Places() : neighbours::Numbers();
}

// New values are typed one after the other, then the former ones, and the same from the last to the first. Answers
// after what the drawing is another one than before, or nothing.
std::string Draughtsman::TypeInBothOrders() {
  const auto isSame = [](const neighbours::Numbers& some, const neighbours::Numbers& others) {
    return std::ranges::equal(some, others, [](double a, double b) { return std::abs(a - b) < 1e-3; });
  };
  if (!Settle().empty()) return "";
  const neighbours::Numbers before = Places();
  Values values, former;
  for (const Feature& one : dimensions) {
    const Constraint read = neighbours::ReadConstraint(one);
    if (values.size() == 3 || !Below(3)) continue;
    former.emplace_back(read, read.GetValue());
    values.emplace_back(read, ChooseValue(read));
  }
  const neighbours::Numbers there = Type(values);
  std::string told;
  if (!isSame(Type(former), before)) told += " back";
  std::ranges::reverse(values);
  if (!isSame(Type(values), there)) told += " again";
  std::ranges::reverse(former);
  if (!isSame(Type(former), before)) told += " back again";
  if (below.empty()) return told;
  std::vector<neighbours::Numbers> plate;
  for (const Feature& line : below) plate.push_back(neighbours::ReadDrawn(line).numbers);
  MoveBelow();
  Settle();
  for (std::size_t i = 0; i < below.size(); ++i) neighbours::WriteDrawn(below[i], plate[i]);
  Settle();
  return isSame(Places(), before) ? told : told + " below";
}

void Draughtsman::Change(int step, std::ostream& settled) {
  std::string told = std::to_string(seed) + "." + std::to_string(step);
  Values before;
  if (!below.empty() && !Below(3)) {
    MoveBelow();
    told += " below";
  } else {
    for (auto& [constraint, value] : ChooseValues()) {
      before.emplace_back(constraint, constraint.GetValue());
      constraint.SetValue(value);
      told += " " + qor::AliasOf(constraint.feature).ToUtf8() + " " + std::to_string(before.back().second) + " to " +
              std::to_string(value);
    }
  }
  const std::string refused = Settle();
  Write(settled, told + (refused.empty() ? "" : " ! " + refused));
  if (!refused.empty()) {
    while (!before.empty()) {
      before.back().first.SetValue(before.back().second);
      before.pop_back();
    }
    Settle();
    return;
  }
  const double exact = decimals ? 0.005 : 5e-4;  // what was typed roughly may say the same twice, but for a trace
  for (const Feature& one : dimensions) {
    const Constraint read = neighbours::ReadConstraint(one);
    EXPECT_NEAR(read.Measure()[0], read.GetValue(), exact) << told << ": " << qor::AliasOf(one).ToUtf8();
  }
}
}  // namespace

static void Work(int seed, std::ostream& settled) {
  Draughtsman person(seed);
  person.Draw();
  person.Tie();
  for (int step = 0; step < 5 && person.HasDimensions(); ++step) person.Change(step, settled);
}

// The seeds from the first one to that after the last one.
static std::pair<int, int> Seeds() {
  auto number = [](const char* name, int usual) { return std::getenv(name) ? std::atoi(std::getenv(name)) : usual; };
  const int first = number("FIRST_DRAWING", 1);
  return {first, first + number("RANDOM_DRAWINGS", 40)};
}

TEST(Drawings, HaveTheirDimensionsWhateverMoves) {
  const auto [first, last] = Seeds();
  std::ofstream settled(std::getenv("SETTLED_DRAWINGS") ? std::getenv("SETTLED_DRAWINGS") : "/dev/null");
  for (int seed = first; seed < last; ++seed) Work(seed, settled);
}

static void ExpectOrderIsFree(int seed) {
  Draughtsman person(seed);
  person.Draw();
  person.Tie();
  EXPECT_EQ(person.TypeInBothOrders(), "") << seed;
}

TEST(Drawings, AreTheSameInWhicheverOrderValuesAreTyped) {
  const auto [first, last] = Seeds();
  for (int seed = first; seed < last; ++seed) ExpectOrderIsFree(seed);
}

// The sides of a bent bar tell two directions equally well. Its sketch comes back to where it was all the same.
TEST(Drawings, GoBackAsTheyCame) { ExpectOrderIsFree(790); }

// The axis of a channel went along with it. What stays there still hangs on where it was drawn.
TEST(Drawings, MeasureFromWhereTheyWereDrawn) { ExpectOrderIsFree(62); }

// The inner side of a curved slot gets wider than the outer one was: its round ends do not shrink to nothing.
TEST(Drawings, CurvedSlotsKeepTheirEnds) {
  std::ostringstream settled;
  Work(3630, settled);
  EXPECT_EQ(settled.str().find('!'), std::string::npos) << settled.str();
}
