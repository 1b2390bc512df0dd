#pragma once
// A view of space. Right after its making it looks down from above.
#include <array>
#include <memory>
#include <optional>

#include "NumKit/QORMathBox.h"
#include "NumKit/QORMathDirectionf.h"
#include "NumKit/QORMathPointf.h"
#include "scene/QORViewpoint.h"

class QOR3DBagRep;
class QOR4x4Matrix;
class QORI3DCamera;

class QOR3DViewpoint : public QORViewpoint {
  QOR_CLASS(QOR3DViewpoint, QORViewpoint)

  enum Projection { Perspective = 0, Parallel = 1 };

  QOR3DViewpoint();
  // Near and far have no effect: nothing before the eye is cut off, save in perspective.
  QOR3DViewpoint(const QORMathPointf& origin, const QORMathDirectionf& sight, const QORMathDirectionf& up,
                 float nearest = 1, float farthest = 10000, int projection = Parallel);
  ~QOR3DViewpoint() override;
  QOR3DViewpoint& operator=(const QOR3DViewpoint& other);  // looks from there; keeps what it shows

  // The point and the directions are independent of each other; the target is what a person turns about.
  QORMathPointf GetOrigin() const { return Point(look.origin); }

  QORMathPointf GetTarget() const { return Point(look.target); }

  QORMathDirectionf GetSight() const { return Direction(look.sight); }

  QORMathDirectionf GetUpDirection() const { return Direction(look.up); }

  void SetOrigin(const QORMathPointf& p) { Set(&Look::origin, p); }

  void SetTarget(const QORMathPointf& p) { Set(&Look::target, p); }

  void SetSightDirection(const QORMathDirectionf& d) { Set(&Look::sight, d); }

  void SetUpDirection(const QORMathDirectionf& d) { Set(&Look::up, d); }

  void SetProjectionType(int projection) { Set(&Look::projection, int(projection == Parallel)); }

  int GetProjectionType() const { return look.projection; }

  // Parallel: millimetres of screen for one of the model. Perspective: the angle seen from bottom to top, in radians.
  void SetZoom(float zoom) { Set(&Look::zoom, zoom); }

  float GetZoom() const { return look.zoom; }

  void SetAngle(float angle) { Set(&Look::angle, angle); }

  float GetAngle() const { return look.angle; }

  void Multiply(const QOR4x4Matrix& motion);  // moves the viewer and the target
  void Reframe(float width, float height);    // all that it shows comes into a picture of that size
  void Reframe(const QORMathBox& box, float width, float height);

  // What the view follows. What only shows where other things lie counts where it is no larger, or where it is alone.
  struct Content {
    QORMathBox room;
    bool isBare;           // nothing else has a size
    double largestAround;  // of what only shows where others lie, all that is larger does not count
  };

  Content MeasureContent() const;
  // How far it reaches from the middle of such a picture: 1 at the border, more where it is not all in sight.
  float GetReach(const Content& content, float width, float height) const;

  void SetUnmoved() { unmoved = look; }

  bool IsUnmoved() const { return unmoved == look; }  // nobody looked elsewhere since, or since it was framed on all

  int AddRep(QORRep* rep) override;
  int RemoveRep(QORRep* rep) override;
  QORRep& GetRoot() override;
  qor::View GetView(float width, float height) const override;

 private:
  using Triple = std::array<float, 3>;

  struct Look {
    Triple origin{0, 0, 500}, target{0, 0, 0}, sight{0, 0, -1}, up{0, 1, 0};
    int projection = Parallel;
    float zoom = 1, angle = 0.5236f;
    bool operator==(const Look&) const = default;
  };

  static QORMathPointf Point(const Triple& t) { return QORMathPointf(t.data()); }

  static QORMathDirectionf Direction(const Triple& t) { return QORMathDirectionf(t.data()); }

  template <class T>
  void Set(Triple Look::*part, const T& given) {
    Look changed = look;
    changed.*part = {given.x, given.y, given.z};
    Change(look, changed);
  }

  template <class T>
  void Set(T Look::*part, T given) {
    Look changed = look;
    changed.*part = given;
    Change(look, changed);
  }

  Look look;
  std::optional<Look> unmoved;
  QOR3DBagRep* root;
};
