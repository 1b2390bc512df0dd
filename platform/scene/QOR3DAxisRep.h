#pragma once
// Three arrows from an origin. Lengths are in millimetres of screen, so an axis system is as large at any zoom.
#include "scene/QOR3DRep.h"
#include "scene/representations/QOR4x4Matrix.h"

class QOR3DAxisRep : public QOR3DRep {
  QOR_CLASS(QOR3DAxisRep, QOR3DRep)
  static constexpr bool CreatedByName = false;

  explicit QOR3DAxisRep(const QOR4x4Matrix& place, int length = 20, int head = 5)
      : place(place), length(length), head(head) {}

  const QOR4x4Matrix& GetPlace() const { return place; }

  int GetLength() const { return length; }

  int GetHead() const { return head; }

  void Draw(QORRender& render) override;

 protected:
  QORMathBox Measure() const override;

 private:
  QOR4x4Matrix place;
  int length, head;
};
