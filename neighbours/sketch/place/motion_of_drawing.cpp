#include "neighbours/sketch/place/motion_of_drawing.h"

#include <algorithm>
#include <cmath>

#include "NumKit/QORMathLine.h"
#include "neighbours/sketch/feature/settle_sketch.h"
#include "neighbours/sketch/settling/Upright.h"

namespace neighbours {
static constexpr double Askew = 1e-6;  // in radians; less is what solving leaves

std::array<QORMathVector2D, 2> AxesOf(const std::vector<Drawn>& drawing) {
  const double leaning = FindLeaning(drawing);
  const QORMathVector2D h(std::cos(leaning), std::sin(leaning));
  return {h, {-h.GetY(), h.GetX()}};
}

// Along each axis as far as all points went there, and nothing where one stayed or some went to other sides.
static QORMathVector2D WayBetween(const std::vector<Drawn>& before, const std::vector<Drawn>& now) {
  QORMathVector2D shared;
  for (const QORMathVector2D& axis : AxesOf(before)) {
    std::vector<double> ways;
    for (std::size_t i = 0; i < now.size(); ++i)
      for (int k = 0; k < int(now[i].numbers.size() / 2); ++k) ways.push_back((now[i].At(k) - before[i].At(k)) * axis);
    if (ways.empty()) return shared;
    const auto [least, most] = std::ranges::minmax(ways);
    shared = shared + std::clamp(0., least, most) * axis;
  }
  return shared;
}

// The sides of lines, and the radii to the ends of arcs.
static std::vector<QORMathVector2D> DirectionsIn(const std::vector<Drawn>& drawing) {
  std::vector<QORMathVector2D> directions;
  for (const Drawn& drawn : drawing)
    for (int i = 1; i < int(drawn.numbers.size() / 2); ++i) directions.push_back(drawn.At(i) - drawn.At(0));
  return directions;
}

static std::vector<QORMathVector2D> BetweenCentres(const std::vector<Drawn>& drawing) {
  std::vector<QORMathVector2D> apart;
  for (const Drawn& drawn : drawing) apart.push_back(drawn.At(0) - drawing.front().At(0));
  return apart;
}

// By which angle all of it turned; 0 when not all did. Only whole circles tell it by their centres, and only when these
// go on lying to each other as they did.
static double TurnBetween(const std::vector<Drawn>& before, const std::vector<Drawn>& now) {
  auto from = DirectionsIn(before), to = DirectionsIn(now);
  const bool areCircles = from.empty();
  if (areCircles) from = BetweenCentres(before), to = BetweenCentres(now);
  if (from.empty()) return 0;
  const auto longest = std::size_t(std::ranges::max_element(from, {}, &QORMathVector2D::Norm) - from.begin());
  if ((to[longest] - from[longest]).Norm() < Joined) return 0;  // centres that coincide tell no angle
  const double turn = std::atan2(from[longest] ^ to[longest], from[longest] * to[longest]);
  const QORMathVector2D h(std::cos(turn), std::sin(turn)), v(-h.GetY(), h.GetX());
  for (std::size_t i = 0; i < from.size(); ++i) {
    const QORMathVector2D turned = from[i].GetX() * h + from[i].GetY() * v;
    const bool isAside = std::abs(turned ^ to[i]) > Joined * to[i].Norm() || turned * to[i] < 0;
    if (areCircles ? (turned - to[i]).Norm() > Joined : isAside) return 0;
  }
  return std::abs(turn) < Askew ? 0 : turn;
}

static QORMathVector InPlane(const QORMathVector2D& way) { return {way.GetX(), way.GetY(), 0}; }

// What turned and changed as well keeps its place to the point that went least, such as the hinge of a lug.
static QORMathTransformation MotionBetween(const std::vector<Drawn>& before, const std::vector<Drawn>& now) {
  const double turn = TurnBetween(before, now);
  if (!turn) return QORMathTransformation(InPlane(WayBetween(before, now)));
  QORMathPoint2D pivot = before.front().At(0), there = now.front().At(0);
  for (std::size_t i = 0; i < now.size(); ++i)
    for (int k = 0; k < int(now[i].numbers.size() / 2); ++k)
      if (now[i].At(k).DistanceTo(before[i].At(k)) < there.DistanceTo(pivot) - Joined)
        pivot = before[i].At(k), there = now[i].At(k);
  const QORMathPoint centre(pivot.GetX(), pivot.GetY(), 0);
  return QORMathTransformation(InPlane(there - pivot)) * QORMathTransformation(turn, QORMathLine(centre, QORMathK));
}

// To one of these drawings from that before it. Of three the second one is the reference: who returns there goes back
// exactly as he came, or the sketch would lie elsewhere each time.
static QORMathTransformation StepTo(std::size_t next, const Drawings& drawings) {
  return next == 1 ? MotionBetween(drawings[1], drawings[0]).Inverse()
                   : MotionBetween(drawings[next - 1], drawings[next]);
}

static bool Carries(const QORMathTransformation& motion, const std::vector<Drawn>& before,
                    const std::vector<Drawn>& now) {
  for (std::size_t i = 0; i < now.size(); ++i)
    for (int k = 0; k < int(now[i].numbers.size() / 2); ++k) {
      const QORMathPoint2D from = before[i].At(k), to = now[i].At(k);
      const QORMathPoint arrived = motion * QORMathPoint(from.GetX(), from.GetY(), 0);
      if (arrived.DistanceTo(QORMathPoint(to.GetX(), to.GetY(), 0)) > Joined) return false;
    }
  return true;
}

QORMathTransformation MotionOf(const Drawings& drawings) {
  QORMathTransformation motion;
  for (std::size_t i = 1; i < drawings.size(); ++i) motion = StepTo(i, drawings) * motion;
  return motion;
}

QORMathTransformation MotionWithin(const Drawings& whole, const Drawings& some) {
  QORMathTransformation motion, along;
  for (std::size_t i = 1; i < some.size(); ++i) {
    const QORMathTransformation step = StepTo(i, whole);
    const bool wentAlong = Carries(step, some[i - 1], some[i]);
    motion = (wentAlong ? step : StepTo(i, some)) * motion;
    along = step * along;
  }
  return along.Inverse() * motion;
}

bool KeepsUpright(const std::vector<Drawn>& before, const std::vector<Drawn>& now) {
  return std::ranges::equal(before, now, [](const Drawn& one, const Drawn& other) {
    return one.shape != Drawn::Line || one.IsStraight() == other.IsStraight();
  });
}

bool Turns(const QORMathTransformation& motion) {
  return (motion.GetMatrix().GetFirstColumn() - QORMathI).Norm() > Askew;
}

bool IsStill(const QORMathTransformation& motion) { return !Turns(motion) && motion.GetVector().Norm() < Joined; }
}  // namespace neighbours
