#pragma once
// Lists behind all list names of the suite. Positions count from 1.
#include <algorithm>
#include <memory>
#include <utility>
#include <vector>

class QORUnicodeString;

namespace qor {
[[noreturn]] void RefusePosition(int position, int size);  // an error for whoever asks a list for what it does not have
}

template <class T>
class QORListVal {
 public:
  QORListVal() = default;

  QORListVal(std::initializer_list<T> values) : items(values) {}

  int Size() const { return int(items.size()); }

  T& operator[](int position) { return items[Index(position)]; }

  const T& operator[](int position) const { return items[Index(position)]; }

  auto begin() { return items.begin(); }

  auto end() { return items.end(); }

  auto begin() const { return items.begin(); }

  auto end() const { return items.end(); }

  T First() const { return items.empty() ? T() : items[0]; }  // an empty value of an empty list

  void Append(const T& value) { items.push_back(value); }

  void AppendOnce(const T& value) {  // unless the list has it
    if (!Locate(value)) Append(value);
  }

  void Append(const QORListVal& other) {
    for (int i = 0, n = other.Size(); i < n; ++i) items.push_back(other.items[i]);  // other may be this list
  }

  void InsertAt(int position, const T& value) { InsertAfter(position - 1, value); }

  void InsertAfter(int position, const T& value) {  // 0 is before the first one
    items.insert(items.begin() + (position ? Index(position) + 1 : 0), value);
  }

  void Replace(int position, const T& value) { items[Index(position)] = value; }

  // Position of the first equal value at or behind start, 0 when there is none.
  int Locate(const T& value, int start = 1) const {
    for (int i = std::max(start, 1); i <= Size(); ++i)
      if (items[i - 1] == value) return i;
    return 0;
  }

  int RemoveValue(const T& value) {
    int position = Locate(value);
    if (position) RemovePosition(position);
    return position;
  }

  void RemovePosition(int position) { items.erase(items.begin() + Index(position)); }

  void Remove(const QORListVal& values) {
    QORListVal gone = values;
    std::erase_if(items, [&](const T& item) { return gone.Locate(item) != 0; });
  }

  void RemoveAll() { items.clear(); }

  // Keeps the first of equal values, answers how many went; those go into removed.
  int RemoveDuplicates(QORListVal* removed = nullptr) {
    QORListVal kept;
    int count = 0;
    for (const T& item : items) {
      if (!kept.Locate(item)) {
        kept.Append(item);
      } else {
        ++count;
        if (removed) removed->Append(item);
      }
    }
    items = std::move(kept.items);
    return count;
  }

  template <class Work>
  void Apply(Work&& work) {
    for (T& item : items) work(item);
  }

  // 0 when both hold equal values in the same order.
  int Compare(const QORListVal& other) const { return *this == other ? 0 : 1; }

  bool operator==(const QORListVal& other) const {
    return Size() == other.Size() &&
           std::equal(begin(), end(), other.begin(), [](const T& a, const T& b) { return bool(a == b); });
  }

  // Walks a from its end: callers rely on that order.
  static void Intersection(const QORListVal& a, const QORListVal& b, QORListVal& common) {
    QORListVal found;
    for (int i = a.Size(); i >= 1; --i)
      if (b.Locate(a[i])) found.Append(a[i]);
    common = std::move(found);
  }

 protected:
  int Index(int position) const {
    if (position < 1 || position > Size()) [[unlikely]]
      qor::RefusePosition(position, Size());
    return position - 1;
  }

  std::vector<T> items;
};

// Lists of plain pointers and numbers: nothing is owned or counted.
template <class T>
class QORListPtr : public QORListVal<T> {
 public:
  using QORListVal<T>::QORListVal;
};

template <class T>
class QORRawColl : public QORListVal<T> {
 public:
  using QORListVal<T>::QORListVal;
};

namespace qor {
// The items of a list that was made for the caller, and may be null.
template <class List>
List TakeList(List* made) {
  std::unique_ptr<List> held(made);
  return held ? std::move(*held) : List();
}
}  // namespace qor

using QORListValQORUnicodeString = QORListVal<QORUnicodeString>;
using QORRawCollint = QORRawColl<int>;
using QORRawColldouble = QORRawColl<double>;
using QORRawCollfloat = QORRawColl<float>;
using QORRawCollPV = QORRawColl<void*>;
