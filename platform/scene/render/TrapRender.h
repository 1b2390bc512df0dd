#pragma once
// Finds what lies wholly within an area of the picture, also behind something else.
#include <array>
#include <set>

#include "scene/render/QORRender.h"
#include "scene/representations/QORRep.h"

namespace qor {
class TrapRender : public QORRender {
 public:
  // The area is left, bottom, right and top, in pixels.
  TrapRender(const QORViewpoint& viewpoint, float width, float height, const std::array<float, 4>& area)
      : QORRender(viewpoint, width, height), area(area) {}

  struct Item {
    std::vector<QORRep*> reps;  // the outermost first
    int subElement;
    Kind kind;
    bool isInside;
  };

  // In the order drawn.
  std::vector<Item> TakeItems() { return std::move(items); }

  // Lines and points on faces tell nothing of a solid that these do not: they are left out.
  std::vector<Item> TakeSolids() {
    std::set<std::vector<QORRep*>> solid;
    for (const Item& item : items)
      if (item.kind == Kind::Face) solid.insert(item.reps);
    std::erase_if(items, [&](const Item& item) { return item.kind != Kind::Face && solid.count(item.reps); });
    return std::move(items);
  }

 protected:
  bool Enters(const QORRep& rep) override { return rep.GetGraphicAttributeSet().IsPickable(); }

  bool Takes(Kind kind) override {
    if (!GetCurrentAttribute().IsPickable()) return false;
    bool isNew = items.empty() || items.back().subElement != GetSubElement() || items.back().kind != kind ||
                 items.back().reps != GetReps();
    if (isNew) items.push_back({GetReps(), GetSubElement(), kind, true});
    return true;
  }

  void PutSegments(std::span<const QORMathPointf> ends) override { Add(ends); }

  void PutTriangles(std::span<const QORMathPointf> points, std::span<const QORMathVectorf>,
                    std::span<const int>) override {
    Add(points);
  }

  void PutMarker(const QORMathPointf& at, int) override { Add({&at, 1}); }

  void PutText(const QORMathPointf& at, const std::u16string&, int, int) override { Add({&at, 1}); }

  void PutImage(const QORMathPointf& at, const QORPixelImage&, float, float, float, float) override { Add({&at, 1}); }

 private:
  void Add(std::span<const QORMathPointf> points) {
    for (const QORMathPointf& point : points) items.back().isInside &= IsInside(GetView().ToEye(point));
  }

  bool IsInside(const QORMathPointf& seen) const {
    if (GetView().perspective && seen.z <= 0) return false;
    QORMathPointf at = GetView().ToPicture(seen);
    return at.x >= area[0] && at.y >= area[1] && at.x <= area[2] && at.y <= area[3];
  }

  std::array<float, 4> area;
  std::vector<Item> items;
};
}  // namespace qor
