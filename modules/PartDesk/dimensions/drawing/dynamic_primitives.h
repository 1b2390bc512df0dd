#pragma once
// Figures that keep their size on the screen and turn towards the viewer. Lengths are in millimetres of screen.
#include "NumKit/QORMathDirectionf.h"
#include "scene/QORDynamicGP.h"

class DimTextLine;

// Tips at both points, or at the first alone, that point away from each other along the direction. On short lines they
// stand outside and point inwards; outward says so for long ones.
class DimArrowsGP : public QORDynamicGP {
  QOR_CLASS(DimArrowsGP, QORDynamicGP)
  static constexpr bool CreatedByName = false;

  DimArrowsGP(const QORMathPointf& first, const QORMathPointf& second, const QORMathDirectionf& direction, float length,
              float halfWidth, bool outward, bool both)
      : first(first),
        second(second),
        direction(direction),
        length(length),
        halfWidth(halfWidth),
        outward(outward),
        both(both) {}

  void ImmediateDraw(QORRender& render, const QORViewpoint& viewpoint) override;

 private:
  QORMathPointf first, second;
  QORMathDirectionf direction;
  float length, halfWidth;
  bool outward, both;
};

// A dimension line or arc. It leaves room for the text that stands on it.
class DimOpenLineGP : public QORDynamicGP {
  QOR_CLASS(DimOpenLineGP, QORDynamicGP)
  static constexpr bool CreatedByName = false;

  DimOpenLineGP(std::vector<QORMathPointf> points, const DimTextLine& line) : points(std::move(points)), line(line) {}

  void ImmediateDraw(QORRender& render, const QORViewpoint& viewpoint) override;

 private:
  std::vector<QORMathPointf> points;
  const DimTextLine& line;  // that holds it
};

class DimTextFrameGP : public QORDynamicGP {
  QOR_CLASS(DimTextFrameGP, QORDynamicGP)
  static constexpr bool CreatedByName = false;

  explicit DimTextFrameGP(const DimTextLine& line) : line(line) {}

  void ImmediateDraw(QORRender& render, const QORViewpoint& viewpoint) override;

 private:
  const DimTextLine& line;  // that holds it
};

class DimLeaderGP : public QORDynamicGP {
  QOR_CLASS(DimLeaderGP, QORDynamicGP)
  static constexpr bool CreatedByName = false;

  DimLeaderGP(const QORMathPointf& point, const QORMathDirectionf& direction, const DimTextLine& line)
      : point(point), direction(direction), line(line) {}

  const QORMathPointf& GetPoint() const { return point; }

  void ImmediateDraw(QORRender& render, const QORViewpoint& viewpoint) override;

 private:
  void DrawElbow(QORRender& render) const;
  QORMathPointf FindBend(const qor::View& view) const;
  QORMathPointf point;
  QORMathDirectionf direction;
  const DimTextLine& line;  // that holds it
};

// The square at a right angle between two directions.
class DimCornerGP : public QORDynamicGP {
  QOR_CLASS(DimCornerGP, QORDynamicGP)
  static constexpr bool CreatedByName = false;

  DimCornerGP(const QORMathDirectionf& a, const QORMathDirectionf& b, const QORMathPointf& at) : a(a), b(b), at(at) {}

  void ImmediateDraw(QORRender& render, const QORViewpoint& viewpoint) override;

 private:
  QORMathDirectionf a, b;
  QORMathPointf at;
};

// Two short lines side by side along the direction, and the line between the points.
class DimTicksGP : public QORDynamicGP {
  QOR_CLASS(DimTicksGP, QORDynamicGP)
  static constexpr bool CreatedByName = false;

  DimTicksGP(const QORMathPointf& first, const QORMathPointf& second, const QORMathDirectionf& direction,
             float halfLength, float halfSpacing)
      : first(first), second(second), direction(direction), halfLength(halfLength), halfSpacing(halfSpacing) {}

  void ImmediateDraw(QORRender& render, const QORViewpoint& viewpoint) override;

 private:
  QORMathPointf first, second;
  QORMathDirectionf direction;
  float halfLength, halfSpacing;
};

// From the measured points to somewhat beyond the dimension line.
class DimExtensionsGP : public QORDynamicGP {
  QOR_CLASS(DimExtensionsGP, QORDynamicGP)
  static constexpr bool CreatedByName = false;

  struct Extension {
    QORMathPointf point, end;
  };

  DimExtensionsGP(const Extension& first, const Extension& second, float gap, float overrun)
      : extensions{first, second}, gap(gap), overrun(overrun) {}

  void ImmediateDraw(QORRender& render, const QORViewpoint& viewpoint) override;

 private:
  Extension extensions[2];
  float gap, overrun;
};
