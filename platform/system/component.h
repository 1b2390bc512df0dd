#pragma once
// The component model: objects that answer interfaces through extensions found in a dictionary.
#include <cstdint>
#include <string>
#include <utility>
#include <vector>
using HRESULT = std::int32_t;
inline constexpr HRESULT S_OK = 0, E_NOTIMPL = HRESULT(0x80004001), E_NOINTERFACE = HRESULT(0x80004002);
inline constexpr HRESULT S_FALSE = 1, E_FAIL = HRESULT(0x80004005), E_INVALIDARG = HRESULT(0x80070057);
using BSTR = char16_t*;
struct VARIANT;
struct SAFEARRAY;
class QORBaseDispatch;

struct GUID {
  std::uint32_t a;
  std::uint16_t b, c;
  std::uint8_t d[8];
  auto operator<=>(const GUID&) const = default;
};

consteval GUID operator""_id(const char* s, std::size_t) {
  auto hex = [&](int at, int n) {
    std::uint32_t v = 0;
    for (; n--; ++at) v = v * 16 + (s[at] <= '9' ? s[at] - '0' : s[at] - 'a' + 10);
    return v;
  };
  GUID g{hex(0, 8), std::uint16_t(hex(9, 4)), std::uint16_t(hex(14, 4)), {}};
  for (int i = 0; i < 8; ++i) g.d[i] = std::uint8_t(hex(19 + 2 * i + (i > 1), 2));
  return g;
}
class QORBaseUnknown;
class QORCommand;

namespace qor {
class Object;
struct Events;
using Face = QORBaseUnknown* (*)(Object*);
using Condition = int (*)(QORBaseUnknown*, const GUID*);
using CommandFactory = QORCommand* (*)(void*);
}  // namespace qor

enum ENUMTypeOfClass { Implementation = 1, DataExtension = 2, CodeExtension = 3, Interface = 7 };

struct QORMetaClass {
  std::string name, framework;
  ENUMTypeOfClass kind;
  QORMetaClass* base;
  GUID id;
  qor::Object* (*create)();
  void SetExtensionOf(const char* type);
};

QORMetaClass* fct_RetrieveMetaObject(const char* name, ENUMTypeOfClass, QORMetaClass* base,
                                     std::vector<const char*> types, const char* framework, GUID = {},
                                     qor::Object* (*create)() = nullptr);
QORMetaClass* fct_FindMetaObject(const char* name);  // null when no deliverable has it

struct QORFillDictionary {
  QORFillDictionary(QORMetaClass* c, QORMetaClass* i, qor::Face, qor::Condition);
  QORFillDictionary(const char* commandClass, qor::CommandFactory);
};

struct QORDelegatedInterface {  // a node of the chain that ListDelegatedInterface gives; holds no reference
  QORBaseUnknown* object;
  QORDelegatedInterface* next;
};

class QORBaseUnknown {  // no data; the sixteen operations in their order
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
  virtual QORBaseUnknown* GetImpl(int = 0) const = 0;
  virtual void SetImpl(QORBaseUnknown*) = 0;
  virtual int IsNull() const = 0;
  virtual int IsEqual(const QORBaseUnknown*) const = 0;
  int AddDelegatedInterface(QORBaseUnknown*);  // 0 done, 1 refused
  int RemoveDelegatedInterface(QORBaseUnknown*, int);
  QORDelegatedInterface* ListDelegatedInterface() const;  // a copy: the caller deletes every node
  static QORMetaClass* MetaObject();
};

namespace qor {
class Object : public QORBaseUnknown {  // root of every concrete class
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
  Object* impl = std::exchange(extended, nullptr);
  bool dying = false;
  std::vector<std::pair<QORMetaClass*, Object*>> extensions;
  std::vector<QORBaseUnknown*> sides, delegates;
  Events* events = nullptr;  // made at the first subscription
};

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

template <class Base, class... I>
class Answers : public Base, public virtual I... {  // many interfaces, one identity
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

template <class I, class C>
class AnswersFor : public I {  // a side object, where names clash
 public:
  explicit AnswersFor(C& c) : self(c) {}
  QOR_IDENTITY(self.)
 protected:
  C& self;
};

// Errors, notifications and others that nobody creates by name say "static constexpr bool CreatedByName = false;".
template <class C>
Object* Create() {
  if constexpr (requires { requires !C::CreatedByName; })
    return nullptr;
  else if constexpr (std::is_default_constructible_v<C>)
    return new C;
  else
    return nullptr;
}

// A new object of a class or late type, null when there is none; the caller owns its reference.
QORBaseUnknown* CreateByName(const char* type);
// The function that makes a command of this class, null when there is none.
CommandFactory FindCommandFactory(const char* commandClass);

// A class that extends a late type, and the deliverable that still has to be loaded for it (else an empty text).
struct Extender {
  std::string className, library;
};

// All classes that extend the type with an interface derived from the one given; loads nothing.
std::vector<Extender> FindExtenders(const char* type, const GUID& interfaceId);

template <class T>
QORBaseUnknown* Unknown(T* o) {
  if constexpr (std::is_convertible_v<T*, QORBaseUnknown*>)
    return o;
  else
    return static_cast<Object*>(o);
}
}  // namespace qor

class QORBaseUnknown_var {
 public:
  QORBaseUnknown_var(std::nullptr_t = nullptr) {}
  template <class T>

  requires(!std::is_fundamental_v<T>) QORBaseUnknown_var(T* o) { Hold(qor::Unknown(o), nullptr); }

  QORBaseUnknown_var(const QORBaseUnknown_var& o) { Hold(o.p, o.from); }

  QORBaseUnknown_var& operator=(const QORBaseUnknown_var& o) {
    Hold(o.p, o.from);
    return *this;
  }

  ~QORBaseUnknown_var() { Hold(nullptr, nullptr); }

  QORBaseUnknown* operator->() const { return p; }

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
      if (auto* same = ask(o.p)) {
        if (r) r->Release();
        r = same;
      }  // p stays p when asked delegates elsewhere by now
    Hold(r, r && !own ? asked : nullptr);
    if (r) r->Release();
  }

  QORBaseUnknown *p = nullptr, *from = nullptr;  // from: the object that delegated to p; later queries ask it first
  mutable void* typed = nullptr;                 // p as the handle's own interface, found at the first use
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

template <class I>
class Var : public QORBaseUnknown_var {
 public:
  Var(std::nullptr_t = nullptr) {}

  Var(I* i) { Hold(i, nullptr); }  // held without a query
  template <class T>

  requires(!std::is_fundamental_v<T>) Var(T* o) { CastTo(o, I::ClassId()); }

  Var(const QORBaseUnknown_var& o) { CastTo(o, I::ClassId()); }

  I* operator->() const { return static_cast<I*>(typed || !p ? typed : typed = Down<I>(p)); }

  operator I*() const { return operator->(); }
};
}  // namespace qor

#define QOR_INTERFACE(I, BASE, ID, FRAMEWORK)                                                      \
 public:                                                                                           \
  static constexpr GUID Id = ID##_id;                                                              \
  static QORMetaClass* MetaObject() {                                                              \
    static auto* m = fct_RetrieveMetaObject(#I, Interface, BASE::MetaObject(), {}, FRAMEWORK, Id); \
    return m;                                                                                      \
  }                                                                                                \
  static const GUID& ClassId() { return MetaObject()->id; }                                        \
  static const char* ClassName() { return #I; }
template <class T>
class QORListVal;
template <class T>
class QORListPtr;
using QORListValQORBaseUnknown_var = QORListVal<QORBaseUnknown_var>;
#define QOR_DECLARE(I)                             \
  class I;                                         \
  using I##_var = qor::Var<I>;                     \
  using QORListVal##I##_var = QORListVal<I##_var>; \
  using QORListPtr##I = QORListPtr<I*>;
#define QOR_HANDLE(I) QOR_DECLARE(I) inline GUID IID_##I = I::Id;
#define QOR_CLASS(C, BASE)                                  \
 public:                                                    \
  using Super = BASE;                                       \
  static QORMetaClass* MetaObject();                        \
  static const GUID& ClassId() { return MetaObject()->id; } \
  static const char* ClassName() { return #C; }             \
  [[maybe_unused]] static QORBaseUnknown* CreateItself();   \
  QORMetaClass* GetMetaObject() const override { return MetaObject(); }
#define QOR_REGISTER(C, KIND, FRAMEWORK, ...)                                                                \
  QORMetaClass* C::MetaObject() {                                                                            \
    static auto* m =                                                                                         \
        fct_RetrieveMetaObject(#C, KIND, Super::MetaObject(), {__VA_ARGS__}, FRAMEWORK, {}, qor::Create<C>); \
    return m;                                                                                                \
  }                                                                                                          \
  QORBaseUnknown* C::CreateItself() { return qor::Create<C>(); }                                             \
  [[maybe_unused]] static QORMetaClass* const registered##C = C::MetaObject();
#define QOR_PAIR(C, I, FACE, CONDITION)                                       \
  extern "C" QORBaseUnknown* CreateTIE##I##C(qor::Object* o) { return FACE; } \
  static const QORFillDictionary fill##I##C(C::MetaObject(), I::MetaObject(), CreateTIE##I##C, CONDITION);
#define QOR_ANSWERS(C, I) QOR_PAIR(C, I, static_cast<C*>(o)->As<I>(), nullptr)
#define QOR_ANSWERS_IF(C, I, CONDITION) QOR_PAIR(C, I, static_cast<C*>(o)->As<I>(), CONDITION)
#define QOR_ANSWERS_BY(C, I, SIDE) QOR_PAIR(C, I, o->Side<SIDE>(*static_cast<C*>(o)), nullptr)
