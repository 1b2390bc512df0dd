#pragma once
// A growable set of numbers with a cursor. Elements count from 0.
#include <vector>

class QORMathSetOfLongs {
 public:
  explicit QORMathSetOfLongs(long capacity = 0);
  QORMathSetOfLongs(long count, const long* elements);
  QORMathSetOfLongs(const QORMathSetOfLongs&);  // of an empty set: without its capacity
  QORMathSetOfLongs& operator=(const QORMathSetOfLongs&);

  long GetNumberOfElements() const { return count; }

  long GetMaxNumberOfElements() const { return long(elements.size()); }

  // for (set.Beginning(); set.Next();) … set.GetElement() …
  void Beginning() { cursor = 0; }

  int Next() { return cursor <= count && ++cursor <= count; }

  long GetElement() const;
  void SetElement(long value);

  long GetElement(long index) const;
  void SetElement(long value, long index);  // outside: nothing
  long* GetElements() const;                // a new array for the caller, null when empty
  void AddElement(long value);
  void InsertElement(long value, long index);  // before that element
  void AddSet(const QORMathSetOfLongs& other, unsigned char skipFirst = 0);
  void AutoInvert();
  int Find(long value) const;

  void Reset() {
    count = 0;
    cursor = 0;
  }

 private:
  long& AtCursor(const char* operation) const;
  void MakeRoom();

  long count = 0, cursor = 0;  // the cursor stands on element number cursor - 1
  std::vector<long> elements;  // its size is the capacity
};
