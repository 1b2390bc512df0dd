#include "geometry/kernel/round_faces.h"

#include <ElSLib.hxx>
#include <GeomLib.hxx>
#include <Geom_ConicalSurface.hxx>
#include <Geom_CylindricalSurface.hxx>
#include <algorithm>
#include <cmath>

#include "geometry/kernel/kernel.h"

using namespace qor::kernel;

namespace {
struct Corner {
  int number;   // among the points of the face
  double u, v;  // its place on the surface: the angle about the axis, the way along it
};

using Chain = std::vector<Corner>;

constexpr double Same = 1e-9;  // angle

// The turn continues from one point of a border to the next, also where angles begin anew.
void Unroll(Chain& border) {
  for (std::size_t i = 1; i < border.size(); ++i)
    border[i].u += QOR2PI * std::round((border[i - 1].u - border[i].u) / QOR2PI);
}

// How often the border runs round the axis: 1 forwards, -1 back, 0 when it turns back before.
int TurnsOf(const Chain& border) { return int(std::round((border.back().u - border.front().u) / QOR2PI)); }

// A border round the axis, up to where it meets its own begin, which is as near to the angle as can be.
Chain RingFrom(Chain ring, double angle) {
  auto distance = [&](const Corner& corner) { return std::abs(std::remainder(corner.u - angle, QOR2PI)); };
  std::ranges::rotate(ring, std::ranges::min_element(ring, {}, distance));
  ring.front().u += QOR2PI * std::round((angle - ring.front().u) / QOR2PI);
  Unroll(ring);
  ring.push_back(ring.front());
  ring.back().u += QOR2PI;
  return ring;
}

// The two sides of a strip, in the direction of growing angles. The material lies above the first and below the second.
struct Strip {
  Chain low, high;
};

// One border around a piece: its ends are single corners or straight lines along the axis.
bool Part(Chain border, Strip& strip) {
  auto [first, last] = std::ranges::minmax(border, {}, &Corner::u);
  auto isAt = [](double end) { return [=](const Corner& corner) { return std::abs(corner.u - end) < Same; }; };
  auto atFirst = isAt(first.u), atLast = isAt(last.u);
  if (std::ranges::count_if(border, atFirst) > 2 || std::ranges::count_if(border, atLast) > 2) return false;
  // Forwards below and back above: so the low side begins with the last corner at the first end.
  for (std::size_t i = 0; i <= border.size() && !(atFirst(border.front()) && !atFirst(border[1])); ++i)
    std::ranges::rotate(border, border.begin() + 1);
  auto turn = std::ranges::find_if(border, atLast);
  strip.low.assign(border.begin(), turn + 1);
  strip.high.assign(turn + 1 != border.end() && atLast(turn[1]) ? turn + 1 : turn, border.end());
  if (!atFirst(strip.high.back())) strip.high.push_back(border.front());
  std::ranges::reverse(strip.high);
  return true;
}

bool Find(std::vector<Chain>& borders, Strip& strip) {
  for (Chain& border : borders) {
    if (border.size() < 3) return false;
    Unroll(border);
  }
  if (borders.size() == 1) return !TurnsOf(borders[0]) && Part(std::move(borders[0]), strip);
  if (borders.size() != 2) return false;
  if (TurnsOf(borders[0]) < 0) std::swap(borders[0], borders[1]);
  if (TurnsOf(borders[0]) != 1 || TurnsOf(borders[1]) != -1) return false;
  std::ranges::reverse(borders[1]);
  double start = borders[0].front().u;
  strip = {RingFrom(std::move(borders[0]), start), RingFrom(std::move(borders[1]), start)};
  return true;
}

// Goes along both sides, always on that which is behind. All triangles turn the same way, so together they cover just
// what lies between the sides; false when one does not.
bool Fill(const Strip& strip, std::vector<std::array<int, 3>>& triangles) {
  auto low = strip.low.begin(), high = strip.high.begin();
  auto put = [&](const Corner& a, const Corner& b, const Corner& c) {
    if (a.number == b.number || b.number == c.number || c.number == a.number) return true;  // the strip ends in a point
    triangles.push_back({a.number, b.number, c.number});
    return (b.u - a.u) * (c.v - a.v) - (b.v - a.v) * (c.u - a.u) > 0;
  };
  while (low + 1 != strip.low.end() || high + 1 != strip.high.end()) {
    bool isLowNext = high + 1 == strip.high.end() || (low + 1 != strip.low.end() && low[1].u <= high[1].u);
    if (isLowNext ? !put(low[0], low[1], *high) : !put(*low, high[1], high[0])) return false;
    ++(isLowNext ? low : high);
  }
  return true;
}
}  // namespace

bool qor::kernel::AddNormal(QORBodyMesh::Figure& drawn, const Handle(Geom_Surface) & surface, const gp_Pnt2d& at) {
  gp_Dir normal;
  const int trouble = GeomLib::NormEstim(surface, at, Precision::Confusion(), normal);
  drawn.normals.push_back(Math(normal));
  return trouble < 2;
}

void qor::kernel::DirectTips(QORBodyMesh::Figure& drawn, const std::vector<int>& tips) {
  for (int tip : tips) {
    QORMathVector sum(0, 0, 0);
    for (auto& [a, b, c] : drawn.triangles)
      if (a == tip || b == tip || c == tip)
        sum = sum + ((drawn.points[b] - drawn.points[a]) ^ (drawn.points[c] - drawn.points[a]));
    if (sum.Norm() > 0) drawn.normals[tip] = sum;
  }
}

bool qor::kernel::IsRound(const QORZRKFace& face) {
  auto& surface = face.carrier->surface;
  return surface->IsKind(STANDARD_TYPE(Geom_CylindricalSurface)) || surface->IsKind(STANDARD_TYPE(Geom_ConicalSurface));
}

bool qor::kernel::FillRound(QORZRKFace& face, const std::vector<std::size_t>& ends) {
  auto surface = Handle(Geom_ElementarySurface)::DownCast(face.carrier->surface);
  auto cone = Handle(Geom_ConicalSurface)::DownCast(surface);
  auto& drawn = *face.drawn->figure;
  drawn.normals.reserve(drawn.points.size());
  std::vector<Chain> borders(1);
  std::vector<int> tips;
  for (std::size_t i = 0; i < drawn.points.size(); ++i) {
    if (i == ends[borders.size() - 1]) borders.emplace_back();
    gp_Pnt point = Kernel(drawn.points[i]);
    double u, v;
    if (cone)
      ElSLib::ConeParameters(cone->Position(), cone->RefRadius(), cone->SemiAngle(), point, u, v);
    else
      ElSLib::CylinderParameters(surface->Position(), 1, point, u, v);
    borders.back().push_back({int(i), u, v});
    if (!AddNormal(drawn, surface, {u, v})) tips.push_back(int(i));
  }
  Strip strip;
  if (!Find(borders, strip) || !Fill(strip, drawn.triangles)) return false;
  DirectTips(drawn, tips);
  return true;
}
