#pragma once
// Handles hold a reference to an object, and ask it for an interface when they are made from a handle or pointer of
// another kind: QORIWeight_var weight = object. A handle is false when it holds nothing, when the object did not answer
// or when it became invalid since, as a removed feature does; two are equal when they lead to the same object.
#include <cstddef>
#include <type_traits>
#include <utility>

#include "system/component/objects.h"

namespace qor {
// What a pointer leads to that can become a handle: no text and no void.
template <class T>
concept ClassType = !std::is_fundamental_v<T>;

[[noreturn]] void RefuseCall(const char* interface);  // an error for whoever calls a handle that holds nothing
}  // namespace qor

class QORBaseUnknown_var {
 public:
  QORBaseUnknown_var(std::nullptr_t = nullptr) {}

  template <qor::ClassType T>
  QORBaseUnknown_var(T* o) {
    Hold(qor::Unknown(o), nullptr);
  }

  QORBaseUnknown_var(const QORBaseUnknown_var& o) { Hold(o.p, o.from); }

  QORBaseUnknown_var& operator=(const QORBaseUnknown_var& o) {
    Hold(o.p, o.from);
    return *this;
  }

  ~QORBaseUnknown_var() { Hold(nullptr, nullptr); }

  QORBaseUnknown* operator->() const {
    if (!p) [[unlikely]]
      qor::RefuseCall("object");
    return p;
  }

  QORBaseUnknown* Get() const { return p; }  // null when it holds nothing, as for all who take it as a pointer

  operator QORBaseUnknown*() const { return p; }

  int operator!() const { return !p || p->IsNull(); }

  explicit operator bool() const { return !!*this; }

  friend bool operator==(const QORBaseUnknown_var& a, const QORBaseUnknown_var& b) {
    return !a ? !b : a.p->IsEqual(b.p);
  }

  template <class T>
  friend bool operator==(const QORBaseUnknown_var& a, T* b) {
    return a == QORBaseUnknown_var(b);
  }

  friend bool operator==(const QORBaseUnknown_var& a, std::nullptr_t) { return !a; }

 protected:
  void Hold(QORBaseUnknown* o, QORBaseUnknown* f) {
    for (auto* x : {o, f})
      if (x) x->AddRef();
    typed = nullptr;
    for (auto* x : {std::exchange(p, o), std::exchange(from, f)})
      if (x) x->Release();
  }

  void CastTo(const QORBaseUnknown_var& o, const GUID& id) {
    auto ask = [&](QORBaseUnknown* x) {
      void* q = nullptr;
      if (x) x->QueryInterface(id, &q);
      return static_cast<QORBaseUnknown*>(q);
    };
    auto *asked = o.from ? o.from : o.p, *r = ask(asked);
    bool own = r && r->GetImpl() == asked->GetImpl();
    if (o.from && !own)
      // What was asked may delegate elsewhere by now, but p stays p.
      if (auto* same = ask(o.p)) {
        if (r) r->Release();
        r = same;
      }
    Hold(r, r && !own ? asked : nullptr);
    if (r) r->Release();
  }

  QORBaseUnknown* p = nullptr;
  // The object that delegated to p, if any. Later queries ask it first: so the plane of a selected face still leads
  // back to the selection.
  QORBaseUnknown* from = nullptr;
  mutable void* typed = nullptr;  // p as the handle's own interface, found at the first use
};

inline const QORBaseUnknown_var NULL_var;

namespace qor {
template <class I>
I* Down(QORBaseUnknown* p) {  // from a virtual base there is no static way down
  if constexpr (requires { static_cast<I*>(p); })
    return static_cast<I*>(p);
  else
    return dynamic_cast<I*>(p);
}

// QORIWeight_var is Var<QORIWeight>.
template <class I>
class Var : public QORBaseUnknown_var {
 public:
  Var(std::nullptr_t = nullptr) {}

  Var(I* i) { Hold(i, nullptr); }  // held without a query

  template <ClassType T>
  Var(T* o) {
    CastTo(o, I::ClassId());
  }

  Var(const QORBaseUnknown_var& o) { CastTo(o, I::ClassId()); }

  I* operator->() const {
    I* called = Get();
    if (!called) [[unlikely]]
      RefuseCall(I::ClassName());
    return called;
  }

  I* Get() const { return static_cast<I*>(typed || !p ? typed : typed = Down<I>(p)); }

  operator I*() const { return Get(); }
};
}  // namespace qor
