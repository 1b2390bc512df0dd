#pragma once
// Measures how much room there is under what is drawn.
#include "NumKit/QORMathBox.h"
#include "scene/render/QORRender.h"

namespace qor {
class BoxRender : public QORRender {
 public:
  explicit BoxRender(const QORViewpoint& viewpoint) : QORRender(viewpoint, 1, 1) {}

  QORMathBox box;

 protected:
  void PutSegments(std::span<const QORMathPointf> ends) override { Add(ends); }

  void PutTriangles(std::span<const QORMathPointf> points, std::span<const QORMathVectorf>,
                    std::span<const int>) override {
    Add(points);
  }

  void PutMarker(const QORMathPointf& at, int) override { Add({&at, 1}); }

 private:
  void Add(std::span<const QORMathPointf> points) {
    for (auto& point : points)
      if (HasPlace(point)) box.AddInside(QORMathPoint(point.x, point.y, point.z));
  }
};
}  // namespace qor
