#pragma once
// What an older step left behind, for undo: objects that nobody looks at any more, in a small part of their memory.
#include "geometry/kernel/packed_shapes.h"
#include "geometry/kernel/stream.h"

namespace qor::kernel {
class PackedObjects {
 public:
  // Takes those out of the list that nobody else holds and that can be made anew, equal in all.
  PackedObjects(const QORZRKContainer&, std::vector<Ref<QORZRKObject>>& removed);

  std::vector<Record> Unpack(const QORZRKContainer&) const;

 private:
  PackedNumbers numbers;  // of the records, without shapes
  PackedShapes shapes;
};
}  // namespace qor::kernel
