#pragma once
// Base of everything that a geometry container owns.
#include <ostream>
#include <string>
#include <utility>
#include <vector>

#include "geometry/QORGeoFactory.h"
#include "geometry/QORGeometry.h"

class QORZRKContainer;

namespace qor::kernel {
struct Record;
}

class QORZRKObject : public qor::Object {
  QOR_CLASS(QORZRKObject, QORBaseUnknown)
  ~QORZRKObject() override;

  int IsNull() const override { return !alive; }

  // What the object is built on. It holds a reference on each of them and is held by none of them.
  virtual std::vector<QORZRKObject*> Uses() const { return {}; }

  virtual void Write(qor::kernel::Record&) const {}

  virtual void Rest() {}  // it leaves the model, and may drop what can be found out again

  QORZRKContainer* container = nullptr;
  int number = 0;                // its tag
  int users = 0;                 // living objects that are built on it
  bool leavesWithUsers = false;  // it was taken back while they still needed it
  bool kept = false;             // made on its own for a caller, so it stays when the last object that uses it goes
  bool isWanted = false;         // undo will ask for it, though it may be gone by then
  bool alive = true;  // a removed object stays in memory for undo and for the handles on it, which read as empty
};

namespace qor::kernel {
// Counts references on objects of one class.
template <class T>
class Ref {
 public:
  Ref() = default;

  Ref(T* object) : object(object) {
    if (object) object->AddRef();
  }

  Ref(const Ref& other) : Ref(other.object) {}

  Ref(Ref&& other) noexcept : object(std::exchange(other.object, nullptr)) {}

  Ref& operator=(Ref other) {
    std::swap(object, other.object);
    return *this;
  }

  ~Ref() {
    if (object) object->Release();
  }

  T* operator->() const { return object; }

  operator T*() const { return object; }

 private:
  T* object = nullptr;
};

// Takes over the first reference of a new object.
template <class T>
Ref<T> Owned(T* object) {
  Ref<T> ref(object);
  object->Release();
  return ref;
}

// A handle without a query.
template <class I, class T>
Var<I> HandleOf(T* object) {
  return object ? Var<I>(static_cast<I*>(object)) : Var<I>();
}

// The object behind a handle, null when it is of another class.
template <class T>
T* Behind(const QORBaseUnknown_var& handle) {
  return handle ? dynamic_cast<T*>(handle->GetImpl()) : nullptr;
}

// What an object uses, removed or not, when that is an object of a container and no feature or selection.
inline std::vector<QORZRKObject*> Used(const QORBaseUnknown_var& handle) {
  QORBaseUnknown* held = handle.Get();
  auto* object = held ? dynamic_cast<QORZRKObject*>(held->GetImpl()) : nullptr;
  return object ? std::vector{object} : std::vector<QORZRKObject*>();
}

QORListValQORIZRKObject_var HandlesOf(const std::vector<QORZRKObject*>&);
QORGeoFactory_var FactoryOf(const QORZRKObject&);
void Remove(QORZRKObject&);
void Describe(const QORZRKObject&, std::ostream&);

// The common part of every class below it: what QORIZRKObject asks, told from the data of the base.
template <class... I>
class KernelObject : public Answers<QORZRKObject, I...> {
 public:
  int tag() override { return this->number; }

  QORGeoFactory_var factory() override { return FactoryOf(*this); }

  QORListValQORIZRKObject_var children() override { return HandlesOf(this->Uses()); }

  void dump(std::ostream& stream) override { Describe(*this, stream); }

  void remove(int = 0) override { Remove(*this); }
};
}  // namespace qor::kernel
