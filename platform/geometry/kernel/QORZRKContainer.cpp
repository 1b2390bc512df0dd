#include "geometry/kernel/QORZRKContainer.h"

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
  for (auto* object : known) {
    object->alive = false;
    object->container = nullptr;
  }
  known.clear();
  cells.Clear();
  surfaces.clear();
  transactions.clear();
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
  known.insert(&object);
  if (!object.number) object.number = ++lastTag;
}

void QORZRKContainer::Renumber(QORZRKObject& object, int tag) {
  Ref<QORZRKObject> kept(&object);
  living.erase(object.number);
  object.number = tag;
  living.insert_or_assign(tag, &object);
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
    if (!--used->users && used->leavesWithUsers) TakeOut(*used);
}

void QORZRKContainer::ListBodies() {
  if (!std::exchange(hasUnlistedBodies, false)) return;
  for (auto* object : known)
    if (auto* body = dynamic_cast<QORZRKBody*>(object)) body->List();
}

void QORZRKContainer::Forget(QORZRKObject& object) { known.erase(&object); }

QORZRKObject* QORZRKContainer::Find(int tag) const {
  auto found = living.find(tag);
  return found == living.end() ? nullptr : +found->second;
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

std::vector<QORZRKContainer::Event>* QORZRKContainer::Log(int transaction) {
  auto found = transactions.find(transaction);
  return found == transactions.end() ? nullptr : &found->second;
}

void QORZRKContainer::Note(QORZRKObject& object, bool entered) {
  if (auto* log = Log(open)) log->push_back({&object, entered});
}

int QORZRKContainer::NewTransaction() {
  open = ++newest;
  transactions[open];
  return open;
}

void QORZRKContainer::CommitTransaction(int) {
  if (auto* log = Log(std::exchange(open, 0))) DropPassing(*log);
}

// An operation leaves much behind that it needed only on its way. What came and went within one transaction is nothing
// to undo, and most of the memory.
void QORZRKContainer::DropPassing(std::vector<Event>& log) {
  std::unordered_set<const QORZRKObject*> met, passing;
  for (auto& event : log)
    if (met.insert(event.object).second && event.entered && !event.object->alive) passing.insert(event.object);
  std::vector<Event> kept;
  kept.reserve(log.size() -
               std::size_t(std::ranges::count_if(log, [&](auto& e) { return passing.contains(e.object); })));
  for (auto& event : log)
    if (!passing.contains(event.object)) kept.push_back(event);
  log.swap(kept);
}

void QORZRKContainer::AbortTransaction(int number) {
  if (open == number) open = 0;
  auto* log = Log(number);
  if (!log) return;
  for (auto event = log->rbegin(); event != log->rend(); ++event)
    event->entered ? Withdraw(*event->object) : Place(*event->object);
}

void QORZRKContainer::RedoTransaction(int number) {
  auto* log = Log(number);
  if (!log) return;
  for (auto& event : *log) event.entered ? Place(*event.object) : Withdraw(*event.object);
}

void QORZRKContainer::ForgetTransaction(int number) { transactions.erase(number); }

int QORZRKContainer::IsEmptyTransaction(int number) {
  auto* log = Log(number);
  return !log || log->empty();
}
