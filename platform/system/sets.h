#pragma once
// Sets behind all set names of the suite: each value once, in the order in which they came. Positions count from 1.
#include "system/lists.h"
#include "system/text.h"

template <class T>
class QORSetVal {
 public:
  QORSetVal() = default;

  QORSetVal(std::initializer_list<T> values) {
    for (const T& value : values) Add(value);
  }

  void Add(const T& value) { items.AppendOnce(value); }

  void RemoveAll() { items.RemoveAll(); }

  int Locate(const T& value) const { return items.Locate(value); }

  int Size() const { return items.Size(); }

  const T& operator[](int position) const { return items[position]; }

  auto begin() const { return items.begin(); }

  auto end() const { return items.end(); }

  bool operator==(const QORSetVal&) const = default;

 private:
  QORListVal<T> items;
};

using QORSetValQORUnicodeString = QORSetVal<QORUnicodeString>;
