#include "neighbours/sketch/settling/Figures.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <numeric>

#include "knowledge/outside/sketch_codes.h"
#include "solver/descent.h"

namespace neighbours {
static std::vector<int> ListElements(const Picture& picture) {
  std::vector<int> all(picture.elements.size());
  std::iota(all.begin(), all.end(), 0);
  return all;
}

static std::vector<QORMathPoint2D> ListPlaces(const Drawn& drawn) {
  if (drawn.shape == Drawn::Point) return {drawn.At(0)};
  const QORCrvLimits limits = drawn.Limits();
  std::vector<QORMathPoint2D> places;
  for (double part : {0.0, 0.25, 0.5, 0.75, 1.0})
    places.push_back(drawn.Evaluate(limits.low + part * (limits.high - limits.low)));
  return places;
}

Figures::Figures(const Picture& picture) : Figures(picture, ListElements(picture)) {}

Figures::Figures(const Picture& picture, const std::vector<int>& elements) : numbers(picture.elements.size(), -1) {
  std::vector<std::vector<int>> places;
  for (int element : elements) places.push_back(picture.elements[std::size_t(element)].places);
  figures = solver::Group(places, int(picture.numbers.size()));
  for (auto& figure : figures) {
    QORMathBox2D& extent = extents.emplace_back();
    for (int& element : figure) {
      element = elements[std::size_t(element)];
      numbers[std::size_t(element)] = int(extents.size()) - 1;
      for (const QORMathPoint2D& place : ListPlaces(picture.Look(element))) extent.AddInside(place);
    }
  }
}

bool Figures::LiesAround(int outer, int inner) const {
  const QORMathVector2D low = ExtentOf(inner).GetLow() - ExtentOf(outer).GetLow(),
                        high = ExtentOf(outer).GetHigh() - ExtentOf(inner).GetHigh();
  return std::min({low.GetX(), low.GetY(), high.GetX(), high.GetY()}) > 0;
}

bool Figures::LiesAroundAny(int outer) const {
  for (int i = 0; i < int(figures.size()); ++i)
    if (LiesAround(outer, i)) return true;
  return false;
}

bool Figures::StandsOn(const Picture& picture, int figure, int edge) const {
  const Drawn line = picture.Look(edge);
  const bool isEndless = picture.endless.contains(edge);
  const double length = line.shape == Drawn::Line ? line.Limits().high : 0;
  const QORMathVector2D along = length > 0 ? 1 / length * line.Along() : QORMathVector2D(1, 0);
  QORMathBox2D extent;  // along the edge and across it
  for (int element : figures[std::size_t(figure)])
    for (const QORMathPoint2D& place : ListPlaces(picture.Look(element))) {
      const QORMathVector2D way = place - line.At(0);
      extent.AddInside({isEndless ? 0 : along * way, along ^ way});
    }
  const QORMathPoint2D low = extent.GetLow(), high = extent.GetHigh();
  return std::max(low.GetX() - length, low.GetY()) < Joined && std::min(high.GetX(), high.GetY()) > -Joined;
}

bool Figures::IsSizedFrom(const Picture& picture, int edge, int element) const {
  const Numbers apart = picture.Measure({FindRelation(QOR2DCstType_Distance), {edge, element, -1}});
  return !apart.empty() && std::abs(apart[0]) > Joined && StandsOn(picture, Of(element), edge);
}

std::vector<Picture::Condition> FindJoints(const Picture& picture, double trace) {
  std::vector<Picture::Condition> joints;
  std::map<std::pair<int, int>, std::vector<int>> corners;  // those that end there
  for (int i = 0; i < int(picture.elements.size()); ++i) {
    auto& [shape, places] = picture.elements[std::size_t(i)];
    for (std::size_t k = shape == Drawn::Arc ? 2 : 0; shape != Drawn::Circle && k < places.size(); k += 2) {
      auto& others = corners[{places[k], places[k + 1]}];
      for (int other : others) {
        Picture::Condition joint{FindRelation(QOR2DCstType_Tangent), {other, i, -1}};
        const Numbers askew = picture.Measure(joint);
        if (askew.empty() || std::abs(askew[0]) >= trace) continue;
        joint.value = askew[0];
        joints.push_back(joint);
      }
      others.push_back(i);
    }
  }
  return joints;
}
}  // namespace neighbours
