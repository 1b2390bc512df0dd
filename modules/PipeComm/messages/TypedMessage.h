#pragma once
// Numbered arguments in the data of one segment: "BXT0", the highest number, the arguments in ascending order, "FXT0".
// Each argument is its number, its length with this heading, type and nature, then its value padded to four bytes.
// Integers are in the order of the sender's machine.
#include <map>
#include <optional>
#include <string>

#include "PipeComm/Name.h"

namespace qor::xco {
struct Argument {
  int number, type;
  Name nature;
  std::string_view value;
};

class OutgoingArguments {
 public:
  void Put(const Argument&);  // copies it, in place of the one of that number
  std::string Encode() const;

 private:
  std::map<int, std::string> encoded;
};

// Looks at bytes that belong to somebody else. Those that do not begin like a typed message are argument 1.
class TypedMessage {
 public:
  explicit TypedMessage(std::string_view bytes = {}) : bytes(bytes) {}

  bool IsSound() const;
  int HighestNumber() const;
  std::optional<Argument> Find(int number) const;
  void Dump(const char* title) const;  // to the trace

 private:
  bool IsTyped() const;
  template <class Visit>
  bool ForEach(Visit) const;

  std::string_view bytes;
};
}  // namespace qor::xco
