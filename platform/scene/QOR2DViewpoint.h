#pragma once
// A view of a plane; y grows upwards.
#include "NumKit/plane/QORMathPoint2Df.h"
#include "scene/QOR2DBoundingBox.h"
#include "scene/QORViewpoint.h"

class QOR2DBagRep;

class QOR2DViewpoint : public QORViewpoint {
  QOR_CLASS(QOR2DViewpoint, QORViewpoint)

  // Free: a person may move and zoom it. Fixed: the origin stays in the middle of the window, and a unit is a
  // millimetre of screen.
  enum ZoomType { Free = 0, Fixed = 1 };

  explicit QOR2DViewpoint(int zoomType = Free);
  ~QOR2DViewpoint() override;

  int GetZoomType() const { return zoomType; }

  // Brings all that it shows, or the box, into a picture of that size.
  void Reframe(float width, float height, float mmInSupportUnit = 0.25f, float ratioWH = 1);
  void Reframe(const QOR2DBoundingBox& box, float width, float height);

  QORMathPoint2Df GetCenter() const { return {look.x, look.y}; }

  void SetCenter(const QORMathPoint2Df& p) { Change(look, {p.x, p.y, look.scale}); }

  float GetScale() const { return look.scale; }  // pixels for one unit

  void SetScale(float scale) { Change(look, {look.x, look.y, scale}); }

  int AddRep(QORRep* rep) override;
  int RemoveRep(QORRep* rep) override;
  QORRep& GetRoot() override;
  qor::View GetView(float width, float height) const override;

 private:
  struct Look {
    float x = 0, y = 0, scale = 1;
    bool operator==(const Look&) const = default;
  };

  Look look;
  int zoomType;
  QOR2DBagRep* root;
};
