#pragma once
// The exported function fctCreate<Class> through which a header makes its command.
//   QOR_COMMAND(QORPrtUpdateCom, QORString*)   from a constructor that takes what the pointer is converted to
//   QOR_COMMAND(QORCom3DAxisSystem)            from a constructor without arguments
#include <new>
#include <string>
#include <type_traits>

#include "commands/dialogs/QORCommand.h"

namespace qor {
inline bool IsText(void* argument, const char* text) { return argument && *static_cast<QORString*>(argument) == text; }

// The argument is a pointer for pointer types, and points to the value for all others. The text "NULL" stands for no
// text. Null when memory is exhausted.
template <class C, class... Argument>
QORCommand* NewCommand([[maybe_unused]] void* argument) {
  try {
    if constexpr (sizeof...(Argument) == 0)
      return new C;
    else
      return [argument]<class A>(std::type_identity<A>) {
        if constexpr (std::is_same_v<A, QORString*>)
          return new C(IsText(argument, "NULL") ? nullptr : static_cast<A>(argument));
        else if constexpr (std::is_pointer_v<A>)
          return new C(static_cast<A>(argument));
        else
          return new C(argument ? *static_cast<A*>(argument) : A());
      }(std::type_identity<Argument>()...);
  } catch (const std::bad_alloc&) {
    return nullptr;
  }
}

// Which commands take a text: a script has nothing else to give, and others would follow it as a pointer to their own.
template <class... Argument>
constexpr bool TakesText = (std::is_same_v<Argument, QORString*> || ...);

struct ArgumentKind {
  ArgumentKind(const char* commandClass, bool text);
  static bool IsText(const std::string& commandClass);  // once its library is loaded
};
}  // namespace qor

#define QOR_COMMAND(C, ...)                                                                                 \
  extern "C" QORCommand* fctCreate##C(void* a) { return qor::NewCommand<C __VA_OPT__(, ) __VA_ARGS__>(a); } \
  static const qor::ArgumentKind argumentOf##C(#C, qor::TakesText<__VA_ARGS__>);                            \
  static const QORFillDictionary fillCommand##C(#C, fctCreate##C);
