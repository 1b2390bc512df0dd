#pragma once
// Values that cross the scripting interfaces. The plain types VARIANT, BSTR and SAFEARRAY appear in signatures; the
// classes of namespace qor own what those point to, and convert to them.
#include <concepts>
#include <initializer_list>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "system/component.h"
#include "system/text.h"

class CORBAAny;

// A kind is kept exactly as it was given: 5 is never 5.0, and true is never 1.
struct VARIANT {
  enum Kind : unsigned short { Empty, Integer, Real, Boolean, Text, Object, Array };

  Kind kind = Empty;

  union {
    long integer = 0;
    double real;
    bool boolean;
    BSTR text;
    QORBaseUnknown* object;  // the scripting interface as it was handed out
    SAFEARRAY* array;
  };
};

// An array of values. Copying the descriptor shares the values: one of the copies frees them.
struct SAFEARRAY {
  long count = 0;
  VARIANT* values = nullptr;
};

// Texts are UTF-16 with their length in front; a null pointer is an empty text.
BSTR AllocText(std::u16string_view);
BSTR AllocText(const QORUnicodeString&);
void FreeText(BSTR);
long TextLength(const char16_t* text);
QORUnicodeString TextOf(const char16_t* text);

void CopyVariant(const VARIANT& from, VARIANT& to);  // to is overwritten, not freed
void ClearVariant(VARIANT&);
void ClearArray(SAFEARRAY&);

// Conversions used by the scripting objects: a status is returned, and a failure leaves the output untouched.
HRESULT BuildAnyFromVariant(const VARIANT&, CORBAAny&);
HRESULT ConvertAnyToVariant(const CORBAAny&, VARIANT&);
HRESULT BuildFromVariantArray(const VARIANT* values, int count, SAFEARRAY& array);    // copies the values
HRESULT ConvertSafeArrayVariant(const SAFEARRAY& array, VARIANT* values, int count);  // the values stay the array's

class IEnumVARIANT : public QORBaseUnknown {
  QOR_INTERFACE(IEnumVARIANT, QORBaseUnknown, "f504d929-2cb7-5419-b493-88ebcdc93d5f", "SysKernel")
  virtual HRESULT Next(unsigned long count, VARIANT* values, unsigned long* fetched) = 0;  // S_FALSE: fewer were left
  virtual HRESULT Skip(unsigned long count) = 0;
  virtual HRESULT Reset() = 0;
  virtual HRESULT Clone(IEnumVARIANT*& copy) = 0;
};
QOR_HANDLE(IEnumVARIANT)

namespace qor {
// A text to pass as BSTR, or to receive one: object->get_Name(text.Out()).
class ScriptText {
 public:
  ScriptText() = default;

  ScriptText(const QORUnicodeString& characters) : text(AllocText(characters)) {}

  ScriptText(const char* utf8) : ScriptText(QORUnicodeString(utf8)) {}

  ScriptText(ScriptText&& other) noexcept : text(std::exchange(other.text, nullptr)) {}

  ScriptText& operator=(ScriptText&& other) noexcept {
    std::swap(text, other.text);
    return *this;
  }

  ~ScriptText() { FreeText(text); }

  operator BSTR() const { return text; }

  BSTR& Out() {
    FreeText(std::exchange(text, nullptr));
    return text;
  }

  QORUnicodeString Get() const { return TextOf(text); }

 private:
  BSTR text = nullptr;
};

// A value that owns what it points to. Pass it as VARIANT; receive one through Out().
class Variant : public VARIANT {
 public:
  Variant() = default;

  Variant(const VARIANT& other) { CopyVariant(other, *this); }

  Variant(const Variant& other) : Variant(static_cast<const VARIANT&>(other)) {}

  Variant(Variant&& other) noexcept { Swap(other); }

  Variant(int value) : Variant(long(value)) {}

  Variant(long value) {
    kind = Integer;
    integer = value;
  }

  Variant(double value) {
    kind = Real;
    real = value;
  }

  Variant(std::same_as<bool> auto value) {
    kind = Boolean;
    boolean = value;
  }

  Variant(const QORUnicodeString& value) {
    kind = Text;
    text = AllocText(value);
  }

  Variant(const char* value) : Variant(QORUnicodeString(value)) {}

  Variant(QORBaseUnknown* value);
  Variant(const SAFEARRAY& value);

  ~Variant() { ClearVariant(*this); }

  Variant& operator=(Variant other) noexcept {
    Swap(other);
    return *this;
  }

  VARIANT& Out() {
    ClearVariant(*this);
    return *this;
  }

  QORUnicodeString GetText() const { return kind == Text ? TextOf(text) : QORUnicodeString(); }

  friend bool operator==(const Variant&, const Variant&);  // the same kind and value; texts and arrays by content

 private:
  void Swap(Variant& other) noexcept { std::swap(static_cast<VARIANT&>(*this), static_cast<VARIANT&>(other)); }
};

// An array that owns its values. Pass it as SAFEARRAY; receive one through Out().
class VariantArray : public SAFEARRAY {
 public:
  VariantArray() = default;

  VariantArray(std::initializer_list<Variant> items) : VariantArray(std::vector<Variant>(items)) {}

  explicit VariantArray(const std::vector<Variant>& items);

  VariantArray(const SAFEARRAY& other) { BuildFromVariantArray(other.values, int(other.count), *this); }

  VariantArray(const VariantArray& other) : VariantArray(static_cast<const SAFEARRAY&>(other)) {}

  ~VariantArray() { ClearArray(*this); }

  VariantArray& operator=(VariantArray other) noexcept {
    std::swap(static_cast<SAFEARRAY&>(*this), static_cast<SAFEARRAY&>(other));
    return *this;
  }

  SAFEARRAY& Out() {
    ClearArray(*this);
    return *this;
  }

  const VARIANT& operator[](long place) const { return values[place - 1]; }  // places count from 1
};
}  // namespace qor
