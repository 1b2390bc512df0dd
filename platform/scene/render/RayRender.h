#pragma once
// Finds where a ray meets what is drawn.
#include "scene/Picked.h"
#include "scene/render/PixelRender.h"

class QORViewer;

namespace qor {
class RayRender : public QORRender {
 public:
  RayRender(const QORViewpoint& viewpoint, float width, float height, float x, float y)
      : QORRender(viewpoint, width, height) {
    GetView().GetRay(x, y, origin, direction);
  }

  RayRender(const QORViewpoint& viewpoint, const QORMathPointf& from, const QORMathVectorf& along)
      : QORRender(viewpoint, 1, 1), origin(from), direction(along) {}

  QORMathPointf origin;
  QORMathVectorf direction;

  bool facesOnly = false;

  bool met = false;
  QORMathPointf point;
  QORMathVectorf normal;      // towards the viewer
  bool fromBehind = false;    // the face shows its back
  std::vector<QORRep*> reps;  // that it belongs to, the outermost first
  int subElement = 0;

 protected:
  bool Takes(Kind kind) override { return !facesOnly || kind == Kind::Face; }

  bool Enters(const QORRep& rep) override { return rep.GetGraphicAttributeSet().IsPickable(); }

  void PutSegments(std::span<const QORMathPointf> ends) override;
  void PutTriangles(std::span<const QORMathPointf> points, std::span<const QORMathVectorf> normals,
                    std::span<const int> corners) override;

  void PutMarker(const QORMathPointf& at, int) override { Take(at, 0, 0); }

  void PutText(const QORMathPointf& at, const std::u16string&, int, int) override { Take(at, 0, 0); }

  void PutImage(const QORMathPointf& at, const QORPixelImage&, float, float, float, float) override { Take(at, 0, 0); }

 private:
  // The nearest to the ray counts, then the nearest to the viewer; true when it is this one.
  bool Take(const QORMathPointf& at, float besides, float along);
  float besides = 0, along = 0;
};

// What is told of a pick: the item of the picture of picks is met exactly.
Picked Meet(QORViewer& viewer, float x, float y, QORViewpoint* viewpoint, const ItemRender::Item* item);
// What a ray through space meets first; only faces count.
Picked MeetRay(QORViewpoint& viewpoint, const QORMathPoint& from, const QORMathVector& along);
}  // namespace qor
