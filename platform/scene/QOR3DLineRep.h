#pragma once
#include "scene/QOR3DRep.h"

class QOR3DLineRep : public QOR3DRep {
  QOR_CLASS(QOR3DLineRep, QOR3DRep)
  static constexpr bool CreatedByName = false;

  QOR3DLineRep(const QORMathPointf& from, const QORMathPointf& to) : ends{from, to} {}

  explicit QOR3DLineRep(const float* data) : ends{QORMathPointf(data), QORMathPointf(data + 3)} {}  // two points

  const QORMathPointf& GetEnd(int number) const { return ends[number]; }  // 0 or 1

  void Draw(QORRender& render) override;

 protected:
  QORMathBox Measure() const override;

 private:
  QORMathPointf ends[2];
};
