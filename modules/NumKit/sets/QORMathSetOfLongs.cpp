#include "NumKit/sets/QORMathSetOfLongs.h"

#include <algorithm>

#include "NumKit/QORMathErrors.h"

[[noreturn]] static void Raise(QORMathInputError::Number number, const char* first, const char* second) {
  auto* error = new QORMathInputError(number);
  error->SetParameters(2, first, second);
  qor::Raise(error);
}

QORMathSetOfLongs::QORMathSetOfLongs(long capacity) : elements(std::max(capacity, 0L)) {}

QORMathSetOfLongs::QORMathSetOfLongs(long count, const long* values) : count(count), elements(values, values + count) {}

QORMathSetOfLongs::QORMathSetOfLongs(const QORMathSetOfLongs& other) : count(other.count), cursor(other.cursor) {
  if (count) elements = other.elements;
}

QORMathSetOfLongs& QORMathSetOfLongs::operator=(const QORMathSetOfLongs& other) {
  if (this == &other) return *this;
  if (elements.size() < other.elements.size()) elements = std::vector<long>(other.count);
  std::copy_n(other.elements.begin(), other.count, elements.begin());
  count = other.count;
  cursor = other.cursor;
  return *this;
}

long& QORMathSetOfLongs::AtCursor(const char* operation) const {
  if (cursor < 1 || cursor > count) Raise(QORMathInputError::InvalidGetUse, "Next", operation);
  return const_cast<long&>(elements[cursor - 1]);
}

long QORMathSetOfLongs::GetElement() const { return AtCursor("GetPoint"); }

void QORMathSetOfLongs::SetElement(long value) { AtCursor("ReplacePoint") = value; }

long QORMathSetOfLongs::GetElement(long index) const {
  if (index < 0 || index >= count) Raise(QORMathInputError::InvalidIndex, "Wrong Index", "GetElement");
  return elements[index];
}

void QORMathSetOfLongs::SetElement(long value, long index) {
  if (index >= 0 && index < count) elements[index] = value;
}

long* QORMathSetOfLongs::GetElements() const {
  if (!count) return nullptr;
  long* copy = new long[count];
  std::copy_n(elements.begin(), count, copy);
  return copy;
}

void QORMathSetOfLongs::MakeRoom() {
  if (count == GetMaxNumberOfElements()) elements.resize(std::max(1L, 2 * count));
}

void QORMathSetOfLongs::AddElement(long value) { InsertElement(value, count); }

void QORMathSetOfLongs::InsertElement(long value, long index) {
  if (index < 0 || index > count)
    Raise(QORMathInputError::InvalidFunctionCall, "QORMathSetOfLongs::InsertElement",
          "with an index between 0 and the set number of points");
  MakeRoom();
  std::copy_backward(elements.begin() + index, elements.begin() + count, elements.begin() + count + 1);
  elements[index] = value;
  ++count;
}

void QORMathSetOfLongs::AddSet(const QORMathSetOfLongs& other, unsigned char skipFirst) {
  long first = skipFirst ? 1 : 0, added = other.count - first;
  if (added <= 0) return;
  if (GetMaxNumberOfElements() < count + added) elements.resize(count + added);
  std::copy_n(other.elements.begin() + first, added, elements.begin() + count);
  count += added;
}

void QORMathSetOfLongs::AutoInvert() { std::reverse(elements.begin(), elements.begin() + count); }

int QORMathSetOfLongs::Find(long value) const {
  return std::find(elements.begin(), elements.begin() + count, value) != elements.begin() + count;
}
