#include "naming/joints.h"

#include <utility>

namespace qor::naming {
// Nodes stay where they are as long as their graph lives, and those of one scope were made one after the other. So the
// way from one to the next is short.
static constexpr std::intptr_t Grain = alignof(std::max_align_t);

void Joints::Pack() {
  if (all.empty()) return;
  int lastTag = 0;
  std::intptr_t last = 0;
  auto put = [&](const QORBrpObject* node) {
    auto place = reinterpret_cast<std::intptr_t>(node);
    packed.Put((place - std::exchange(last, place)) / Grain);
  };
  for (auto& joint : all) {
    packed.Put(joint.edge.tag - std::exchange(lastTag, joint.edge.tag));
    for (auto* side : joint.sides) put(side);
    packed.Put(joint.pairs.size());
    for (auto& pair : joint.pairs)
      for (auto* node : pair) put(node);
  }
  packed.Close();
  count = all.size();
  std::vector<Joint>().swap(all);
}

std::vector<Joint> Joints::Copy() const {
  if (!count) return all;
  std::vector<Joint> joints(count);
  PackedNumbers::Reader reader(packed);
  int tag = 0;
  std::intptr_t place = 0;
  auto get = [&] { return reinterpret_cast<QORBrpObject*>(place += reader.GetInteger() * Grain); };
  for (auto& joint : joints) {
    joint.edge.tag = tag += int(reader.GetInteger());
    for (auto*& side : joint.sides) side = get();
    joint.pairs.resize(std::size_t(reader.GetInteger()));
    for (auto& pair : joint.pairs)
      for (auto*& node : pair) node = get();
  }
  return joints;
}

const std::vector<Joint>& Joints::Get() const {
  if (count) {
    all = Copy();
    packed = {};
    count = 0;
  }
  return all;
}

std::vector<Joint>& Joints::Edit() {
  Get();
  return all;
}
}  // namespace qor::naming
