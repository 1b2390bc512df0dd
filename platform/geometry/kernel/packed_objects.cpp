#include "geometry/kernel/packed_objects.h"

#include <algorithm>
#include <tuple>
#include <unordered_set>

#include "geometry/kernel/bodies.h"

namespace qor::kernel {
static unsigned long CountHolders(QORZRKObject& object) {
  object.AddRef();
  return object.Release();
}

// What has no record of its own, since it comes back with this object.
static QORZRKObject* PartOf(const QORZRKObject& object) {
  if (auto* vertex = dynamic_cast<const QORZRKVertex*>(&object)) return vertex->point;
  if (auto* edge = dynamic_cast<const QORZRKEdge*>(&object)) return edge->carrier;
  return nullptr;
}

static bool CanBeMadeAnew(const Record& record) {
  switch (record.kind) {
    case Kind::Surface:  // unless it was bent from another one
      return record.links.empty();
    case Kind::Vertex:  // unless it was made from other points
      return record.links.size() == 1;
    case Kind::Edge:
    case Kind::Face:
    case Kind::Volume:
    case Kind::Domain:
    case Kind::Body:
      return true;
    default:
      return false;
  }
}

// Once an object has gone, those that it was built on may have no other holder left either.
static std::vector<Record> TakeOut(std::vector<Ref<QORZRKObject>>& removed) {
  std::vector<Record> records;
  std::unordered_set<const QORZRKObject*> listed(removed.begin(), removed.end()), parts;
  auto take = [&](Ref<QORZRKObject>& object) {
    if (CountHolders(*object) > 1) return false;
    if (parts.contains(object)) return true;
    QORZRKObject* part = PartOf(*object);
    if (part && (!listed.contains(part) || CountHolders(*part) > 2)) return false;
    Record record;
    record.tag = object->number;
    record.kept = object->kept;
    object->Write(record);
    if (!CanBeMadeAnew(record)) return false;
    if (part) parts.insert(part);
    records.push_back(std::move(record));
    return true;
  };
  for (bool more = true; std::exchange(more, false);)
    for (auto& object : removed)
      if (object && take(object)) {
        object = nullptr;
        more = true;
      }
  std::erase_if(removed, [](auto& object) { return !object; });
  std::ranges::sort(records, {}, [](auto& record) { return std::tuple(record.kind, record.tag); });
  return records;
}

// Answers their shapes, which the records let go.
static std::vector<TopoDS_Shape> PackRecords(std::vector<Record>&& records, PackedNumbers& numbers) {
  std::vector<TopoDS_Shape> shapes;
  int lastTag = 0;
  auto putTag = [&](int tag) { numbers.Put(tag - std::exchange(lastTag, tag)); };
  numbers.Put(int(records.size()));
  for (auto& record : records) {
    numbers.Put(int(record.kind));
    putTag(record.tag);
    numbers.Put(int(record.kept));
    numbers.Put(int(record.links.size()));
    for (int link : record.links) putTag(link);
    numbers.Put(int(record.values.size()));
    for (double value : record.values) numbers.Put(value);
    shapes.push_back(std::exchange(record.shape, {}));
  }
  numbers.Close();
  return shapes;
}

PackedObjects::PackedObjects(const QORZRKContainer& container, std::vector<Ref<QORZRKObject>>& removed)
    : shapes(container, PackRecords(TakeOut(removed), numbers)) {}

std::vector<Record> PackedObjects::Unpack(const QORZRKContainer& container) const {
  PackedNumbers::Reader reader(numbers);
  int tag = 0;
  auto getTag = [&] { return tag += int(reader.GetInteger()); };
  std::vector<Record> records(std::size_t(reader.GetInteger()));
  auto all = shapes.Unpack(container);
  auto shape = all.begin();
  for (auto& record : records) {
    record.kind = Kind(reader.GetInteger());
    record.tag = getTag();
    record.kept = reader.GetInteger();
    record.links.resize(std::size_t(reader.GetInteger()));
    for (int& link : record.links) link = getTag();
    record.values.resize(std::size_t(reader.GetInteger()));
    for (double& value : record.values) value = reader.GetMeasure();
    record.shape = *shape++;
  }
  return records;
}
}  // namespace qor::kernel
