#pragma once
#include "scene/QOR3DRep.h"

class QOR3DPointRep : public QOR3DRep {
  QOR_CLASS(QOR3DPointRep, QOR3DRep)
  static constexpr bool CreatedByName = false;

  explicit QOR3DPointRep(const QORMathPointf& point, int symbol = 1) : point(point), symbol(symbol) {}  // QOR3DMarkerGP

  void SetPoint(const QORMathPointf& given) {
    point = given;
    ComputeBoundingElement(1);
  }

  const QORMathPointf& GetPoint() const { return point; }

  void Draw(QORRender& render) override;

 protected:
  QORMathBox Measure() const override;

 private:
  QORMathPointf point;
  int symbol;
};
