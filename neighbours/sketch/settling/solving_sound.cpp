// What must not happen on the way, nor at its end.
#include "neighbours/sketch/settling/Solving.h"

#include <algorithm>
#include <cmath>

namespace neighbours {
// How much of a step leaves each line and circle a part of its size. Beyond nothing a line would point the other way.
double Solving::Share(const std::vector<double>& step) const {
  double share = 1;
  auto moved = [&](int place) {
    int unknown = unknownOf[std::size_t(place)];
    return unknown < 0 ? 0 : step[std::size_t(unknown)];
  };
  for (int element : moving) {
    auto& [shape, places] = picture.elements[std::size_t(element)];
    double square = 0, shorter = 0;
    auto add = [&](double size, double growth) {
      square += size * size;
      shorter -= size * growth;
    };
    if (shape == Drawn::Circle) add(kept[std::size_t(places[2])], moved(places[2]));
    for (std::size_t i = 0; i < 2 && shape == Drawn::Line; ++i)
      add(kept[std::size_t(places[i + 2])] - kept[std::size_t(places[i])], moved(places[i + 2]) - moved(places[i]));
    if (shorter > 0) share = std::min(share, 0.8 * square / shorter);
  }
  return share;
}

std::vector<Drawn> Solving::Look() const {
  std::vector<Drawn> seen;
  for (int element : moving) seen.push_back(picture.Look(element));
  return seen;
}

static double SweepOf(const Drawn& arc) { return arc.Limits().high - arc.Limits().low; }

// Of an arc, the smaller one of its radius and the distance of its ends.
static double SizeOf(const Drawn& drawn) {
  if (drawn.shape == Drawn::Point) return 1;
  if (drawn.shape == Drawn::Line) return drawn.At(0).DistanceTo(drawn.At(1));
  return drawn.shape == Drawn::Circle ? drawn.Radius() : std::min(drawn.Radius(), drawn.At(1).DistanceTo(drawn.At(2)));
}

static bool IsThere(const Drawn& drawn) { return SizeOf(drawn) > Joined; }

int Solving::FindVanished() const {
  auto found = std::ranges::find_if(moving, [&](int element) { return !IsThere(picture.Look(element)); });
  return found == moving.end() ? -1 : *found;
}

// A drawing that is turned inside out is no solution: two lines keep the angle between them, but one of them points the
// other way now, or an arc became the rest of its circle. Nor is one in which the bottom of a groove lies on the other
// side of its axis.
bool Solving::IsInsideOut(const std::vector<Drawn>& before) const {
  if (std::ranges::any_of(conditions, [this](int condition) { return HasCrossed(condition); })) return true;
  std::vector<Drawn> now = Look();
  std::vector<QORMathVector2D> turns = {{1, 0}};  // that of the plane
  for (std::size_t i = 0; i < now.size(); ++i) {
    const Drawn &a = before[i], &b = now[i];
    if (a.shape == Drawn::Arc && std::abs(SweepOf(a) - SweepOf(b)) > QORPI) return true;
    if (a.shape != Drawn::Line) continue;
    QORMathVector2D from = a.Along(), to = b.Along();
    turns.push_back(1 / from.Norm() / to.Norm() * QORMathVector2D(from * to, from ^ to));
  }
  return std::ranges::any_of(turns, [&](auto& one) {
    return std::ranges::any_of(turns, [&](auto& other) { return one * other < 0 && std::abs(one ^ other) < 1e-6; });
  });
}

// What is only a thousandth as large would have to be nothing, unless what is left of the errors is nothing beside it.
bool Solving::IsSound(const std::vector<Drawn>& before) {
  double off = 0;
  for (double error : Errors()) off = std::max(off, std::abs(error));
  for (std::size_t i = 0; i < moving.size(); ++i)
    if (double now = SizeOf(picture.Look(moving[i])); now < 1e-3 * SizeOf(initial[i]) && off > solver::Acceptable * now)
      return false;
  return FindVanished() < 0 && (mayBeInsideOut || !IsInsideOut(before));
}

// In one part of the way no line turns round, and no arc becomes the rest of its circle. The ends of a line that does
// not turn at all may pass each other, as those of a shoulder do between two radii.
bool Solving::LeadsOn(const std::vector<Drawn>& before) const {
  std::vector<Drawn> now = Look();
  for (std::size_t i = 0; i < now.size(); ++i) {
    const Drawn &a = before[i], &b = now[i];
    if (a.shape == Drawn::Line) {
      QORMathVector2D from = a.Along(), to = b.Along();
      if (from * to <= 0 && std::abs(from ^ to) > 1e-6 * from.Norm() * std::max(to.Norm(), Joined)) return false;
    } else if (!IsThere(b)) {
      return false;
    }
    if (a.shape == Drawn::Arc && std::abs(SweepOf(a) - SweepOf(b)) > QORPI) return false;
  }
  return true;
}
}  // namespace neighbours
