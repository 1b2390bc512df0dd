// How a container keeps what undo can bring back. A part of a hundred shapes leaves some megabytes behind with each
// change of an early one. The last steps stay as they are, older ones are packed until somebody turns them.
#include "geometry/kernel/QORZRKContainer.h"
#include "geometry/kernel/kernel.h"
#include "geometry/kernel/packed_objects.h"
#include "system/errors.h"

using namespace qor::kernel;
using qor::PackedNumbers;

struct qor::kernel::PackedLog {
  PackedNumbers events;                 // their tags, those of what came below 0
  PackedObjects objects;                // that are gone since
  std::vector<Ref<QORZRKObject>> kept;  // others of them, which had to stay as they are
};

// The transaction was made or turned just now, and may soon be turned again: only the latest stay as they are.
void QORZRKContainer::PackOlder(int number) {
  constexpr std::size_t Newest = 12;
  std::erase(unpacked, number);
  if (IsEmptyTransaction(number)) return;
  unpacked.push_back(number);
  if (unpacked.size() <= Newest) return;
  Pack(*FindLog(unpacked.front()));
  unpacked.erase(unpacked.begin());
}

// Of an object that is there after the transaction, the model or a later transaction takes care. Only what is gone
// belongs to this one.
void QORZRKContainer::Pack(Log& log) {
  PackedNumbers events;
  std::unordered_map<QORZRKObject*, bool> isGone;
  int lastTag = 0;
  events.Put(int(log.events.size()));
  for (auto& [object, entered] : log.events) {
    events.Put(object->number - std::exchange(lastTag, object->number));
    events.Put(int(entered));
    auto [state, isFirst] = isGone.emplace(object, entered == log.undone);
    if (!log.undone) state->second = !entered;
  }
  events.Close();
  std::vector<Ref<QORZRKObject>> gone;
  for (auto& event : log.events)
    if (std::exchange(isGone[event.object], false)) gone.push_back(event.object);
  std::vector<Event>().swap(log.events);
  PackedObjects objects(*this, gone);
  gone.shrink_to_fit();
  log.packed.reset(new PackedLog{std::move(events), std::move(objects), std::move(gone)});
}

// Objects are made within a transaction that is taken back at once: then they are as they were, removed. While none is
// open, its number 0 is that of the open one.
void QORZRKContainer::Unpack(Log& log) {
  if (!log.packed) return;
  constexpr int Passing = 0;
  int outer = std::exchange(open, Passing), last = lastTag;
  Log& made = transactions[Passing];
  QORError* error = qor::Guard([&] { Run([&] { MakeObjects(*this, last, log.packed->objects.Unpack(*this)); }); });
  open = outer;
  TakeBack(made.events);
  // What has no record, as nobody knew it any more, is made anew with a number of its own, which it keeps.
  auto finish = [&] {
    transactions.erase(Passing);
    while (lastTag > last && !FindKnown(lastTag)) --lastTag;
  };
  if (error) {
    finish();
    qor::Raise(error);
  }

  PackedNumbers::Reader events(log.packed->events);
  int tag = 0;
  for (auto left = events.GetInteger(); left > 0; --left) {
    tag += int(events.GetInteger());
    bool entered = events.GetInteger();
    if (auto* object = FindKnown(tag)) log.events.push_back({object, entered});
  }
  log.packed.reset();
  finish();
}
