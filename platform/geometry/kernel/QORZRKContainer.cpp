#include "geometry/kernel/QORZRKContainer.h"

#include <ranges>
#include <unordered_set>

#include "features/documents/QORElementAdhesion.h"

using namespace qor::kernel;

QOR_REGISTER(QORZRKContainer, DataExtension, "QORGeometricObjects", "ZRKGeom")
QOR_ANSWERS(QORZRKContainer, QORGeoFactory)
QOR_ANSWERS(QORZRKContainer, QORIBasicBodyFactory)
QOR_ANSWERS(QORZRKContainer, QORIStream)
QOR_ANSWERS(QORZRKContainer, QORIUndoTransaction)
QOR_ANSWERS(QORZRKContainer, QORINamingContext)

// When a document closes, its geometry reads as empty at once, whoever still holds the container.
class QORZRKContainerRemoval : public QORElementAdhesion {
  QOR_CLASS(QORZRKContainerRemoval, QORElementAdhesion)

  void remove(int closing) override {
    QORGeoFactory_var factory = GetImpl();
    if (auto* geometry = dynamic_cast<QORZRKContainer*>(factory.Get())) geometry->Clear();
    QORElementAdhesion::remove(closing);
  }
};
QOR_REGISTER(QORZRKContainerRemoval, DataExtension, "QORGeometricObjects", "ZRKGeom")
QOR_ANSWERS(QORZRKContainerRemoval, LifeCycleObject)

QORGeoFactory_var qor::CreateGeoFactory() {
  auto* container = new QORZRKContainer;
  QORGeoFactory_var factory = HandleOf<QORGeoFactory>(container);
  container->Release();
  return factory;
}

// What handles still hold reads as empty from now on.
void QORZRKContainer::Clear() {
  for (auto& [tag, object] : known) {
    object->alive = false;
    object->container = nullptr;
  }
  known.clear();
  cells.Clear();
  surfaces.clear();
  transactions.clear();
  unpacked.clear();
  strays.clear();
  open = 0;
  living.clear();
}

static long live = 0;

long qor::LiveGeoFactories() { return live; }

QORZRKContainer::QORZRKContainer() { ++live; }

QORZRKContainer::~QORZRKContainer() {
  Clear();
  --live;
}

void QORZRKContainer::Number(QORZRKObject& object) {
  object.container = this;
  if (!object.number) object.number = ++lastTag;
  known.insert_or_assign(object.number, &object);
}

void QORZRKContainer::Renumber(QORZRKObject& object, int tag) {
  Ref<QORZRKObject> kept(&object);
  living.erase(object.number);
  known.erase(object.number);
  object.number = tag;
  living.insert_or_assign(tag, &object);
  known.insert_or_assign(tag, &object);
}

void QORZRKContainer::Enter(QORZRKObject& object) {
  Number(object);
  for (auto* used : object.Uses())
    if (!used->alive) Enter(*used);  // a cell comes back with a shape that was kept
  Place(object);
  Note(object, true);
}

void QORZRKContainer::Remove(QORZRKObject& object) {
  if (object.container != this || !living.count(object.number)) return;  // gone, or a part that goes with its owner
  Ref<QORZRKObject> kept(&object);
  TakeOut(object);
  Note(object, false);
  for (auto* used : object.Uses())
    if (!used->users && !used->kept) Remove(*used);
}

// Undo and redo meet objects that came or went outside of any transaction: these stay as they are. Two documents may
// also take back their steps on one part in another order: what an object is built on is there as long as the object.
void QORZRKContainer::Place(QORZRKObject& object) {
  object.leavesWithUsers = false;
  if (living.count(object.number)) return;
  object.alive = true;
  living.insert_or_assign(object.number, &object);
  for (auto* used : object.Uses()) {
    if (!used->alive) {
      Place(*used);
      used->leavesWithUsers = true;
    }
    ++used->users;
  }
}

void QORZRKContainer::Withdraw(QORZRKObject& object) {
  if (object.users)
    object.leavesWithUsers = true;
  else
    TakeOut(object);
}

void QORZRKContainer::TakeOut(QORZRKObject& object) {
  if (!living.count(object.number)) return;
  object.alive = false;
  object.Rest();
  living.erase(object.number);
  for (auto* used : object.Uses())
    if (!--used->users && used->leavesWithUsers) {
      if (used->isWanted) strays.push_back(used);
      TakeOut(*used);
    }
}

void QORZRKContainer::ListBodies() {
  if (!std::exchange(hasUnlistedBodies, false)) return;
  for (auto& [tag, object] : known)
    if (auto* body = dynamic_cast<QORZRKBody*>(object)) body->List();
}

void QORZRKContainer::Forget(QORZRKObject& object) { known.erase(object.number); }

QORZRKObject* QORZRKContainer::Find(int tag) const {
  auto found = living.find(tag);
  return found == living.end() ? nullptr : +found->second;
}

QORZRKObject* QORZRKContainer::FindKnown(int tag) const {
  auto found = known.find(tag);
  return found == known.end() ? nullptr : found->second;
}

QORIZRKObject_var QORZRKContainer::find(int tag) { return QORIZRKObject_var(Find(tag)); }

void QORZRKContainer::remove(const QORIZRKObject_var& object, int) {
  if (auto* own = Behind<QORZRKObject>(object)) Remove(*own);
}

void QORZRKContainer::disown(const QORIZRKObject_var& object) {
  auto* own = Behind<QORZRKObject>(object);
  if (!own) return;
  own->kept = false;
  if (!own->users) Remove(*own);
}

// Transactions.

QORZRKContainer::Log* QORZRKContainer::FindLog(int transaction) {
  auto found = transactions.find(transaction);
  return found == transactions.end() ? nullptr : &found->second;
}

void QORZRKContainer::Note(QORZRKObject& object, bool entered) {
  if (auto* log = FindLog(open)) {
    log->events.push_back({&object, entered});
    object.isWanted = true;
  } else if (!entered && object.isWanted) {
    strays.push_back(&object);
  }
}

int QORZRKContainer::NewTransaction() {
  open = ++newest;
  transactions[open];
  return open;
}

void QORZRKContainer::CommitTransaction(int) {
  int number = std::exchange(open, 0);
  if (auto* log = FindLog(number)) DropPassing(log->events);
  PackOlder(number);
}

// An operation leaves much behind that it needed only on its way. What came and went within one transaction is nothing
// to undo, and most of the memory.
void QORZRKContainer::DropPassing(std::vector<Event>& log) {
  std::unordered_set<const QORZRKObject*> met, passing;
  for (auto& event : log)
    if (met.insert(event.object).second && event.entered && !event.object->alive) {
      passing.insert(event.object);
      event.object->isWanted = false;
    }
  std::vector<Event> kept;
  kept.reserve(log.size() -
               std::size_t(std::ranges::count_if(log, [&](auto& e) { return passing.contains(e.object); })));
  for (auto& event : log)
    if (!passing.contains(event.object)) kept.push_back(event);
  log.swap(kept);
}

void QORZRKContainer::TakeBack(const std::vector<Event>& events) {
  for (auto event = events.rbegin(); event != events.rend(); ++event)
    event->entered ? Withdraw(*event->object) : Place(*event->object);
}

// Windows may turn their steps in another order than they were made. What an object is built on went at the same time
// or later: so that has to be back first, and the other way round.
void QORZRKContainer::AbortTransaction(int number) {
  if (open == number) open = 0;
  auto* log = FindLog(number);
  if (!log) return;
  for (auto& [later, other] : transactions | std::views::reverse)
    if (later >= number && !other.undone) Unpack(other);
  TakeBack(log->events);
  log->undone = true;
  PackOlder(number);
}

void QORZRKContainer::RedoTransaction(int number) {
  auto* log = FindLog(number);
  if (!log) return;
  for (auto& [earlier, other] : transactions)
    if (earlier <= number && other.undone) Unpack(other);
  for (auto& event : log->events) event.entered ? Place(*event.object) : Withdraw(*event.object);
  log->undone = false;
  PackOlder(number);
}

void QORZRKContainer::ForgetTransaction(int number) {
  std::erase(unpacked, number);
  if (auto* log = FindLog(number))
    for (auto& event : log->events) event.object->isWanted &= event.object->alive;
  transactions.erase(number);
}

int QORZRKContainer::IsEmptyTransaction(int number) {
  auto* log = FindLog(number);
  return !log || (log->events.empty() && !log->packed);
}
