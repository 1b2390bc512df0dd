#pragma once
// Holds an implementation object by its own class, dead or alive: handles take a dead feature for null.
#include <utility>

namespace features {
template <class T>
class Ref {
 public:
  Ref(T* object = nullptr) : object(object) {
    if (object) object->AddRef();
  }

  Ref(const Ref& other) : Ref(other.object) {}

  Ref(Ref&& other) noexcept : object(std::exchange(other.object, nullptr)) {}

  Ref& operator=(Ref other) noexcept {
    std::swap(object, other.object);
    return *this;
  }

  ~Ref() {
    if (object) object->Release();
  }

  T* operator->() const { return object; }

  T& operator*() const { return *object; }

  operator T*() const { return object; }

 private:
  T* object;
};

// For an object fresh from new, whose first reference goes to the holder.
template <class T>
Ref<T> Own(T* made) {
  Ref<T> held(made);
  made->Release();
  return held;
}
}  // namespace features
