#pragma once
// Sequences of octets, and the value of a property: nothing, a number or a text.
#include <cstdint>
#include <variant>
#include <vector>

#include "system/text.h"

class _SEQUENCE_octet : public std::vector<std::uint8_t> {
 public:
  using vector::vector;
};

class CORBAAny {
 public:
  CORBAAny() = default;

  CORBAAny(short value) : value(value) {}

  CORBAAny(unsigned long value) : value(value) {}

  CORBAAny(const QORUnicodeString& value) : value(value) {}

  CORBAAny(const char* value) : value(QORUnicodeString(value)) {}

  // Values of scripts; features do not store them.
  CORBAAny(long value) : value(value) {}

  CORBAAny(double value) : value(value) {}

  CORBAAny(bool value) : value(value) {}

  // Empty, 0 or "" when the value is of another type.
  int IsEmpty() const { return value.index() == 0; }

  short GetShort() const { return Get<short>(); }

  unsigned long GetULong() const { return Get<unsigned long>(); }

  QORUnicodeString GetText() const { return Get<QORUnicodeString>(); }

  double GetDouble() const { return Get<double>(); }

  bool GetBoolean() const { return Get<bool>(); }

  bool operator==(const CORBAAny&) const = default;

  using Value = std::variant<std::monostate, short, unsigned long, QORUnicodeString, long, double, bool>;

  const Value& AsVariant() const { return value; }

 private:
  template <class T>
  T Get() const {
    auto* held = std::get_if<T>(&value);
    return held ? *held : T();
  }

  Value value;
};
