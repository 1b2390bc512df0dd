#pragma once
// Features and selections answer geometric interfaces without being geometry themselves. What makes no sense for them
// is refused when it is called by its position. A text says so with one letter for each position.
#include <initializer_list>
#include <string_view>

struct RefusedOperation {
  char letter;
  const char* text;  // of the internal error
};

// 'x' is impossible, 'n' not yet implemented; '.' does nothing or has an answer of its own, like all behind the end.
int AnswerByPosition(std::string_view operations, int position, std::initializer_list<RefusedOperation> others = {});
