#include "neighbours/sketch/settling/followers.h"

#include <algorithm>
#include <cmath>
#include <map>

#include "neighbours/sketch/settling/Directions.h"
#include "neighbours/sketch/settling/Figures.h"

namespace neighbours {
namespace {
class Following {
 public:
  Following(const Picture& picture, const std::vector<int>& conditions);

  bool CanFollow(int figure) const;

  std::vector<std::vector<int>> conditionsOf;  // by figure

 private:
  const Picture& picture;
  const Figures figures;
  std::map<int, std::vector<Picture::Slant>> slants;  // by condition
};

Following::Following(const Picture& picture, const std::vector<int>& conditions) : picture(picture), figures(picture) {
  conditionsOf.resize(figures.All().size());
  for (int condition : conditions) {
    slants[condition] = picture.MeasureSlopes(picture.conditions[std::size_t(condition)]);
    for (int element : picture.conditions[std::size_t(condition)].elements) {
      if (element < 0) continue;
      std::vector<int>& its = conditionsOf[std::size_t(figures.Of(element))];
      if (its.empty() || its.back() != condition) its.push_back(condition);
    }
  }
}

// All that is asked of it holds, and each condition has something of the figure to itself that can bring it to hold
// again.
bool Following::CanFollow(int figure) const {
  constexpr double Own = 0.01;
  std::map<int, std::size_t> unknowns;  // by place
  for (int element : figures.All()[std::size_t(figure)])
    for (int place : picture.FreePlacesOf(element)) unknowns.try_emplace(place, unknowns.size());
  Directions known;
  for (int condition : conditionsOf[std::size_t(figure)])
    for (auto& [off, slopes] : slants.at(condition)) {
      Numbers direction(unknowns.size());
      for (auto& [place, slope] : slopes)
        if (const auto own = unknowns.find(place); own != unknowns.end()) direction[own->second] = slope;
      const double length = neighbours::LengthOf(direction);
      for (double& slope : direction) slope /= length;
      if (std::abs(off) > Joined || !(length > Own) || !known.Add(direction, Own)) return false;
    }
  return true;
}
}  // namespace

// The figures that were drawn last mostly depend on those before them.
std::vector<int> WithoutFollowers(const Picture& picture, std::vector<int> conditions) {
  Following following(picture, conditions);
  for (std::size_t before = 0; before != conditions.size();) {
    before = conditions.size();
    for (std::size_t i = following.conditionsOf.size(); i-- > 0;) {
      const std::vector<int> gone = following.conditionsOf[i];
      if (gone.empty() || !following.CanFollow(int(i))) continue;
      auto isGone = [&](int condition) { return std::ranges::count(gone, condition) > 0; };
      for (std::vector<int>& its : following.conditionsOf) std::erase_if(its, isGone);
      std::erase_if(conditions, isGone);
    }
  }
  return conditions;
}
}  // namespace neighbours
