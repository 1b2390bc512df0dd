#pragma once
// Edges beside merged faces.
#include <array>
#include <vector>

#include "naming/associated.h"
#include "system/packed_numbers.h"
class QORBrpObject;

namespace qor::naming {
// An inner edge beside a face that was merged from several: the nodes that really meet there. Without them the face
// would answer for one of its names with the edges of another.
struct Joint {
  Associated edge;
  QORBrpObject* sides[2];  // the nodes of its faces
  std::vector<std::array<QORBrpObject*, 2>> pairs;
};

// Those of one scope. Scopes that were replaced only wait for an undo, and there are many of them.
class Joints {
 public:
  const std::vector<Joint>& Get() const;
  std::vector<Joint>& Edit();
  std::vector<Joint> Copy() const;  // leaves packed ones so
  void Pack();

 private:
  mutable std::vector<Joint> all;
  mutable PackedNumbers packed;  // instead
  mutable std::size_t count = 0;
};
}  // namespace qor::naming
