#pragma once
// How a class inherits the interfaces that it answers. Each interface brings a root of its own, so the operations of
// the root are led to one place: whichever interface somebody holds, it is the same object with the same count.
#include <type_traits>

#include "system/component/objects.h"

#define QOR_IDENTITY(TO)                                                                       \
  HRESULT QueryInterface(const GUID& i, void** o) override { return TO QueryInterface(i, o); } \
  QORBaseUnknown* QueryInterface(const char* n) override { return TO QueryInterface(n); }      \
  unsigned long AddRef() override { return TO AddRef(); }                                      \
  unsigned long Release() override { return TO Release(); }                                    \
  QORMetaClass* GetMetaObject() const override { return TO GetMetaObject(); }                  \
  int IsAKindOf(const char* n) const override { return TO IsAKindOf(n); }                      \
  QORBaseUnknown* GetImpl(int i = 0) const override { return TO GetImpl(i); }                  \
  void SetImpl(QORBaseUnknown* o) override { TO SetImpl(o); }                                  \
  int IsNull() const override { return TO IsNull(); }                                          \
  int IsEqual(const QORBaseUnknown* o) const override { return TO IsEqual(o); }

namespace qor {
// The usual way: class PadWeight : public qor::Answers<qor::Object, QORIWeight, QORIPrice>. The base may be a class
// that answers interfaces itself.
template <class Base, class... I>
class Answers : public Base, public virtual I... {
 public:
  using Base::AddDelegatedInterface, Base::RemoveDelegatedInterface, Base::ListDelegatedInterface, Base::IsA;
  using Base::Base;
  QOR_IDENTITY(Base::)

  template <class W>
  W* As() {  // W may be the common base of several I
    W* w = nullptr;
    (
        [&] {
          if constexpr (std::is_convertible_v<I*, W*>)
            if (!w) w = static_cast<I*>(this);
        }(),
        ...);
    if constexpr (requires(Base & b) { b.template As<W>(); })
      if (!w) w = Base::template As<W>();
    return w;
  }
};

// An interface whose operations clash with those of class C is answered by an object at its side, which the object of
// class C owns and which passes for it. Register it with QOR_ANSWERS_BY.
template <class I, class C>
class AnswersFor : public I {
 public:
  explicit AnswersFor(C& c) : self(c) {}
  QOR_IDENTITY(self.)
 protected:
  C& self;
};
}  // namespace qor
