#pragma once
// The root of all interfaces, and the root of all classes that answer them.
#include <type_traits>
#include <utility>
#include <vector>

#include "system/component/classes.h"

struct QORDelegatedInterface {  // a node of the chain that ListDelegatedInterface gives; holds no reference
  QORBaseUnknown* object;
  QORDelegatedInterface* next;
};

// Every interface derives from this one. It holds no data, and the order of its sixteen operations is fixed.
class QORBaseUnknown {
 public:
  virtual HRESULT QueryInterface(const GUID&, void**) = 0;
  virtual unsigned long AddRef() = 0;
  virtual unsigned long Release() = 0;

  virtual HRESULT GetTypeInfoCount(unsigned*) { return E_NOTIMPL; }

  virtual HRESULT GetTypeInfo(unsigned, unsigned, void**) { return E_NOTIMPL; }

  virtual HRESULT GetIDsOfNames(const GUID&, char16_t**, unsigned, unsigned, long*) { return E_NOTIMPL; }

  virtual HRESULT Invoke(long, const GUID&, unsigned, unsigned short, void*, void*, void*, unsigned*) {
    return E_NOTIMPL;
  }

  virtual QORBaseUnknown* QueryInterface(const char* name) = 0;
  virtual ~QORBaseUnknown() = default;
  virtual QORMetaClass* GetMetaObject() const = 0;

  virtual const char* IsA() const { return GetMetaObject()->name.c_str(); }

  virtual int IsAKindOf(const char*) const = 0;
  virtual QORBaseUnknown* GetImpl(int = 0) const = 0;  // of an extension: the object that it belongs to
  virtual void SetImpl(QORBaseUnknown*) = 0;
  virtual int IsNull() const = 0;
  virtual int IsEqual(const QORBaseUnknown*) const = 0;

  // Another object that answers what this one does not: the plane of a selected face, for example.
  int AddDelegatedInterface(QORBaseUnknown*);  // 0 done, 1 refused
  int RemoveDelegatedInterface(QORBaseUnknown*, int);
  QORDelegatedInterface* ListDelegatedInterface() const;  // a copy: the caller deletes every node
  static QORMetaClass* MetaObject();
};

namespace qor {
struct Events;

// Root of every concrete class, of extensions too. An extension is made at the first query that needs it and lives as
// long as its object; it counts references for the object and is equal to it.
//
// Who answers a query is looked for from the object's own type up to the root: at each type first the extensions
// registered for it, then the class itself. If nobody has exactly that interface, one derived from it will do. A
// condition that refuses ends the search at its type, so that no less specific type answers instead. The delegates are
// asked last, and only when nobody refused.
class Object : public QORBaseUnknown {
  friend QORBaseUnknown;
  friend Events;

 public:
  Object() = default;

  Object(const Object&) : Object() {}  // a copy has its own count, extensions and subscribers

  Object& operator=(const Object&) { return *this; }

  HRESULT QueryInterface(const GUID&, void**) override;
  QORBaseUnknown* QueryInterface(const char*) override;

  unsigned long AddRef() override { return impl ? impl->AddRef() : ++count; }

  unsigned long Release() override;

  QORMetaClass* GetMetaObject() const override { return MetaObject(); }  // a feature answers its late type

  int IsAKindOf(const char*) const override;

  QORBaseUnknown* GetImpl(int = 0) const override { return impl ? impl : const_cast<Object*>(this); }

  void SetImpl(QORBaseUnknown* o) override { impl = dynamic_cast<Object*>(o); }

  int IsNull() const override { return impl ? impl->IsNull() : 0; }

  int IsEqual(const QORBaseUnknown* o) const override { return o && o->GetImpl() == GetImpl(); }

  // The side object of this class, made at the first call (see AnswersFor).
  template <class S, class C>
  S* Side(C& c) {
    for (auto* s : sides)
      if (auto* found = dynamic_cast<S*>(s)) return found;
    auto* s = new S(c);
    sides.push_back(s);
    return s;
  }

  ~Object() override { Drop(); }

 private:
  Object* Existing(QORMetaClass*);
  Object* Extension(QORMetaClass*);
  void Drop();
  void DropEvents();
  static thread_local Object* extended;  // whose extension is being made: its constructor may already ask the object
  unsigned long count = 1;
  Object* impl = std::exchange(extended, nullptr);  // of an extension: its object
  bool dying = false;
  std::vector<std::pair<QORMetaClass*, Object*>> extensions;
  std::vector<QORBaseUnknown*> sides, delegates;
  Events* events = nullptr;  // made at the first subscription
};

// Any object as its root, also where several interfaces lead there.
template <class T>
QORBaseUnknown* Unknown(T* o) {
  if constexpr (std::is_convertible_v<T*, QORBaseUnknown*>)
    return o;
  else
    return static_cast<Object*>(o);
}
}  // namespace qor
