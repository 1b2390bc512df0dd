#pragma once
// What a class or an interface says about itself, once in its body and once in a source file. component.h shows it all
// in one example.
#include <type_traits>

#include "system/component/answers.h"
#include "system/component/handles.h"

namespace qor {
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
}  // namespace qor

template <class T>
class QORListVal;
template <class T>
class QORListPtr;
using QORListValQORBaseUnknown_var = QORListVal<QORBaseUnknown_var>;

// --- An interface ---

// This line stands in the body of the interface.
#define QOR_INTERFACE(I, BASE, ID, FRAMEWORK)                                                      \
 public:                                                                                           \
  static constexpr GUID Id = ID##_id;                                                              \
  static QORMetaClass* MetaObject() {                                                              \
    static auto* m = fct_RetrieveMetaObject(#I, Interface, BASE::MetaObject(), {}, FRAMEWORK, Id); \
    return m;                                                                                      \
  }                                                                                                \
  static const GUID& ClassId() { return MetaObject()->id; }                                        \
  static const char* ClassName() { return #I; }
// Its handle and its lists, for headers that only name the interface. Include system/lists.h to use a list.
#define QOR_DECLARE(I)                             \
  class I;                                         \
  using I##_var = qor::Var<I>;                     \
  using QORListVal##I##_var = QORListVal<I##_var>; \
  using QORListPtr##I = QORListPtr<I*>;
// This one stands behind the interface, and declares its identifier as well.
#define QOR_HANDLE(I) QOR_DECLARE(I) inline GUID IID_##I = I::Id;

// --- A class ---

// This line stands in the body of the class. The base is the class that it derives from, else QORBaseUnknown.
#define QOR_CLASS(C, BASE)                                  \
 public:                                                    \
  using Super = BASE;                                       \
  static QORMetaClass* MetaObject();                        \
  static const GUID& ClassId() { return MetaObject()->id; } \
  static const char* ClassName() { return #C; }             \
  [[maybe_unused]] static QORBaseUnknown* CreateItself();   \
  QORMetaClass* GetMetaObject() const override { return MetaObject(); }
// Its source says what it is: an Implementation, or an extension (DataExtension, CodeExtension) and the late types that
// it extends.
#define QOR_REGISTER(C, KIND, FRAMEWORK, ...)                                                                \
  QORMetaClass* C::MetaObject() {                                                                            \
    static auto* m =                                                                                         \
        fct_RetrieveMetaObject(#C, KIND, Super::MetaObject(), {__VA_ARGS__}, FRAMEWORK, {}, qor::Create<C>); \
    return m;                                                                                                \
  }                                                                                                          \
  QORBaseUnknown* C::CreateItself() { return qor::Create<C>(); }                                             \
  [[maybe_unused]] static QORMetaClass* const registered##C = C::MetaObject();

// --- What a class answers ---

#define QOR_PAIR(C, I, FACE, CONDITION)                                       \
  extern "C" QORBaseUnknown* CreateTIE##I##C(qor::Object* o) { return FACE; } \
  static const QORFillDictionary fill##I##C(C::MetaObject(), I::MetaObject(), CreateTIE##I##C, CONDITION);
// There is one line for each interface, behind QOR_REGISTER; those of the base class are inherited. It exports a
// function, so it stands outside of unnamed namespaces.
#define QOR_ANSWERS(C, I) QOR_PAIR(C, I, static_cast<C*>(o)->As<I>(), nullptr)
// The class answers this interface only while the condition holds.
#define QOR_ANSWERS_IF(C, I, CONDITION) QOR_PAIR(C, I, static_cast<C*>(o)->As<I>(), CONDITION)
// The class answers through an object at its side, derived from qor::AnswersFor.
#define QOR_ANSWERS_BY(C, I, SIDE) QOR_PAIR(C, I, o->Side<SIDE>(*static_cast<C*>(o)), nullptr)
