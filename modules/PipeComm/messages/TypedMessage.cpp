#include "PipeComm/messages/TypedMessage.h"

#include <cstring>

#include "PipeComm/BigEndian.h"
#include "PipeComm/traces.h"
#include "PipeComm/xco.h"

namespace qor::xco {
static constexpr std::string_view Start = "BXT0", End = "FXT0";
static constexpr int StartSize = 8;  // with the highest number

namespace {
struct Heading {
  int number, length, type;
  char nature[Name::Size];
};

constexpr int HeadingSize = sizeof(Heading);
}  // namespace

static std::size_t Padded(std::size_t size) { return (size + 3) / 4 * 4; }

template <class Plain>
static Plain ValueAt(std::string_view bytes) {
  Plain value;
  std::memcpy(&value, bytes.data(), sizeof value);
  return value;
}

void OutgoingArguments::Put(const Argument& argument) {
  Heading heading{argument.number, int(argument.value.size() + HeadingSize), argument.type, {}};
  argument.nature.CopyTo(heading.nature);
  std::string& entry = encoded[argument.number];
  entry = BytesOf(heading);
  entry += argument.value;
  entry.resize(Padded(entry.size()));
}

std::string OutgoingArguments::Encode() const {
  int highest = encoded.empty() ? 0 : std::max(encoded.rbegin()->first, 0);
  std::string message(Start);
  message += BytesOf(highest);
  for (const auto& [number, entry] : encoded) message += entry;
  return message += End;
}

bool TypedMessage::IsTyped() const { return bytes.starts_with(Start); }

int TypedMessage::HighestNumber() const {
  if (!IsTyped()) return !bytes.empty();
  return bytes.size() < StartSize ? 0 : ValueAt<int>(bytes.substr(Start.size()));
}

// False when it meets something that is no argument.
template <class Visit>
bool TypedMessage::ForEach(Visit visit) const {
  if (!IsTyped()) {
    if (!bytes.empty()) visit(Argument{1, XcoChar, {}, bytes});
    return true;
  }
  if (bytes.size() < StartSize) return false;
  for (std::string_view rest = bytes.substr(StartSize); !rest.starts_with(End);) {
    if (rest.size() < HeadingSize) return false;
    auto heading = ValueAt<Heading>(rest);
    if (heading.number > HighestNumber()) break;
    if (heading.length < HeadingSize || Padded(heading.length) > rest.size()) return false;
    std::string_view value = rest.substr(HeadingSize, heading.length - HeadingSize);
    if (heading.type == XcoInt && value.size() != sizeof(int)) return false;
    visit(Argument{heading.number, heading.type, heading.nature, value});
    rest.remove_prefix(Padded(heading.length));
  }
  return true;
}

bool TypedMessage::IsSound() const {
  return ForEach([](const Argument&) {});
}

std::optional<Argument> TypedMessage::Find(int number) const {
  std::optional<Argument> found;
  ForEach([&](const Argument& argument) {
    if (!found && argument.number == number) found = argument;
  });
  return found;
}

static void DumpArgument(const Argument& argument) {
  Trace("| ARG NO      : %6d                        |\n", argument.number);
  Trace("  ARG TOT. LGT: %6d                        |\n", int(argument.value.size()) + HeadingSize);
  Trace("| ARG NATURE  : %.8s                        |\n", argument.nature.Text());
  Trace("| ARG TYPE    : %6d", argument.type);
  if (argument.type == XcoInt) {
    Trace(" -> INT\n| VALEUR    : %8d                        |", ValueAt<int>(argument.value));
  } else {
    Trace(argument.type == XcoChar ? " -> CHAR\n" : " -> RAW\n");
    for (unsigned char byte : argument.value) Trace(argument.type == XcoChar ? "%c" : "%2x ", byte);
  }
  Trace("\n");
}

void TypedMessage::Dump(const char* title) const {
  constexpr char frame[] = "+---------------------------------------------+\n";
  if (!IsTracing() || !IsTyped()) return;
  Trace("%s| %-43s |\n%s", frame, title, frame);
  Trace("| MESSAGE INIT : %.4s                         |\n", bytes.data());
  Trace("| ARG. MAX     : %4d                         |\n", HighestNumber());
  ForEach(DumpArgument);
  Trace("| QUEUE MSG : %.4s                            |\n%s", bytes.data() + bytes.size() - End.size(), frame);
}
}  // namespace qor::xco
