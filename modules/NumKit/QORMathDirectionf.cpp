#include "NumKit/QORMathDirectionf.h"

void QORMathDirectionf::Normalize() {
  QORMathVectorf v(x, y, z);
  v.Normalize();
  x = v.x;
  y = v.y;
  z = v.z;
}

void QORMathDirectionf::Dump(std::ostream* stream) const { QORMathVectorf(*this).Dump(stream); }
