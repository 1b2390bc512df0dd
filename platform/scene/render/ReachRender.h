#pragma once
// Finds how far what is drawn reaches from the middle of the picture: 1 at the border, more where it is not all in
// sight.
#include <algorithm>
#include <cmath>
#include <functional>
#include <limits>

#include "scene/render/QORRender.h"
#include "scene/render/font.h"

namespace qor {
class ReachRender : public QORRender {
 public:
  using Choice = std::function<bool(const QORRep&)>;

  ReachRender(const QORViewpoint& viewpoint, float width, float height, Choice isLeftOut)
      : QORRender(viewpoint, width, height), isLeftOut(std::move(isLeftOut)) {}

  float reach = 0;

 protected:
  // Once something is out of sight, nobody asks how far all else reaches.
  bool Enters(const QORRep& rep) override { return reach <= 1 && !isLeftOut(rep); }

  void PutSegments(std::span<const QORMathPointf> ends) override { Add(ends); }

  void PutTriangles(std::span<const QORMathPointf> points, std::span<const QORMathVectorf>,
                    std::span<const int>) override {
    Add(points);
  }

  void PutMarker(const QORMathPointf& at, int) override { Add({&at, 1}); }

  void PutText(const QORMathPointf& at, const std::u16string& text, int anchor, int) override {
    const float width = float(LetterWidth * int(text.size())), left = -width * float(anchor % 3) / 2;
    Add({&at, 1}, left);
    Add({&at, 1}, left + width);
  }

 private:
  void Add(std::span<const QORMathPointf> points, float right = 0) {
    for (const QORMathPointf& point : points)
      if (HasPlace(point)) reach = std::max(reach, ReachOf(GetView().ToEye(point), right));
  }

  float ReachOf(const QORMathPointf& seen, float right) const {
    if (GetView().perspective && seen.z <= 0) return std::numeric_limits<float>::infinity();
    const QORMathPointf pixel = GetView().ToPicture(seen);
    return std::max(std::abs(2 * (pixel.x + right) / GetWidth() - 1), std::abs(2 * pixel.y / GetHeight() - 1));
  }

  Choice isLeftOut;
};
}  // namespace qor
