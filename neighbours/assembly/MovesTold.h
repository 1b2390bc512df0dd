#pragma once
// With QORTraces=ASSEMBLY, each step of an update tells which components it moved, and how far.
#include <vector>

#include "products/model.h"

namespace neighbours {
class MovesTold {
 public:
  explicit MovesTold(products::Feature& assembly);
  void Tell(const char* step);  // that has ended

 private:
  products::Feature& assembly;
  std::vector<QORMathTransformation> places;  // none when nobody listens
};
}  // namespace neighbours
