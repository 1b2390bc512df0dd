#include "PartKernel/clipboard/drop_motion.h"

DropMotion& GetDropMotion() {
  static DropMotion motion = [](auto&...) { return std::nullopt; };
  return motion;
}

TakenMiddle& GetTakenMiddle() {
  static TakenMiddle taken = [](auto&, const QORMathPoint& middle) { return middle; };
  return taken;
}
