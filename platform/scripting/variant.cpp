#include "scripting/variant.h"

#include <algorithm>
#include <cstring>

#include "features/CORBAAny.h"

namespace {
using Length = std::uint32_t;  // bytes of the text, in front of its first character
constexpr std::size_t Front = sizeof(Length);
}  // namespace

BSTR AllocText(std::u16string_view characters) {
  std::size_t bytes = characters.size() * sizeof(char16_t);
  char* block = new char[Front + bytes + sizeof(char16_t)]();
  Length length = Length(bytes);
  std::memcpy(block, &length, Front);
  if (bytes) std::memcpy(block + Front, characters.data(), bytes);
  return reinterpret_cast<BSTR>(block + Front);
}

BSTR AllocText(const QORUnicodeString& text) { return AllocText(std::u16string_view(text.Characters())); }

void FreeText(BSTR text) {
  if (text) delete[](reinterpret_cast<char*>(text) - Front);
}

long TextLength(const char16_t* text) {
  Length bytes = 0;
  if (text) std::memcpy(&bytes, reinterpret_cast<const char*>(text) - Front, Front);
  return bytes / sizeof(char16_t);
}

QORUnicodeString TextOf(const char16_t* text) {
  return text ? QORUnicodeString(std::u16string(text, TextLength(text))) : QORUnicodeString();
}

void CopyVariant(const VARIANT& from, VARIANT& to) {
  to = from;
  switch (from.kind) {
    case VARIANT::Text:
      to.text = AllocText(std::u16string_view(from.text, TextLength(from.text)));
      break;
    case VARIANT::Object:
      if (to.object) to.object->AddRef();
      break;
    case VARIANT::Array:
      to.array = new SAFEARRAY;
      if (from.array) BuildFromVariantArray(from.array->values, int(from.array->count), *to.array);
      break;
    default:
      break;
  }
}

void ClearVariant(VARIANT& value) {
  VARIANT old = std::exchange(value, VARIANT());
  if (old.kind == VARIANT::Text) FreeText(old.text);
  if (old.kind == VARIANT::Object && old.object) old.object->Release();
  if (old.kind == VARIANT::Array && old.array) {
    ClearArray(*old.array);
    delete old.array;
  }
}

void ClearArray(SAFEARRAY& array) {
  SAFEARRAY old = std::exchange(array, SAFEARRAY());
  for (long i = 0; i < old.count; ++i) ClearVariant(old.values[i]);
  delete[] old.values;
}

HRESULT BuildFromVariantArray(const VARIANT* values, int count, SAFEARRAY& array) {
  if (count < 0 || (count && !values)) return E_INVALIDARG;
  SAFEARRAY built{count, new VARIANT[count]};
  for (int i = 0; i < count; ++i) CopyVariant(values[i], built.values[i]);
  array = built;
  return S_OK;
}

HRESULT ConvertSafeArrayVariant(const SAFEARRAY& array, VARIANT* values, int count) {
  if (!values || array.count != count) return E_INVALIDARG;
  std::copy_n(array.values, count, values);
  return S_OK;
}

HRESULT BuildAnyFromVariant(const VARIANT& value, CORBAAny& any) {
  switch (value.kind) {
    case VARIANT::Empty:
      any = CORBAAny();
      return S_OK;
    case VARIANT::Integer:
      any = CORBAAny(value.integer);
      return S_OK;
    case VARIANT::Real:
      any = CORBAAny(value.real);
      return S_OK;
    case VARIANT::Boolean:
      any = CORBAAny(value.boolean);
      return S_OK;
    case VARIANT::Text:
      any = CORBAAny(TextOf(value.text));
      return S_OK;
    default:
      return E_INVALIDARG;  // objects and arrays are no single values
  }
}

HRESULT ConvertAnyToVariant(const CORBAAny& any, VARIANT& value) {
  struct {
    qor::Variant operator()(std::monostate) { return {}; }

    qor::Variant operator()(const QORUnicodeString& text) { return text; }

    qor::Variant operator()(double number) { return number; }

    qor::Variant operator()(bool flag) { return flag; }

    qor::Variant operator()(long number) { return number; }

    qor::Variant operator()(short number) { return long(number); }

    qor::Variant operator()(unsigned long number) { return long(number); }
  } convert;

  CopyVariant(std::visit(convert, any.AsVariant()), value);
  return S_OK;
}

namespace qor {
Variant::Variant(QORBaseUnknown* value) {
  kind = Object;
  object = value;
  if (value) value->AddRef();
}

Variant::Variant(const SAFEARRAY& value) {
  kind = Array;
  array = new SAFEARRAY;
  BuildFromVariantArray(value.values, int(value.count), *array);
}

static bool Same(const VARIANT& a, const VARIANT& b) {
  if (a.kind != b.kind) return false;
  switch (a.kind) {
    case VARIANT::Empty:
      return true;
    case VARIANT::Integer:
      return a.integer == b.integer;
    case VARIANT::Real:
      return a.real == b.real;
    case VARIANT::Boolean:
      return a.boolean == b.boolean;
    case VARIANT::Text:
      return TextOf(a.text) == TextOf(b.text);
    case VARIANT::Object:
      return a.object == b.object || (a.object && a.object->IsEqual(b.object));
    case VARIANT::Array:
      return std::equal(a.array->values, a.array->values + a.array->count, b.array->values,
                        b.array->values + b.array->count, Same);
  }
  return false;
}

bool operator==(const Variant& a, const Variant& b) { return Same(a, b); }

VariantArray::VariantArray(const std::vector<Variant>& items) {
  count = long(items.size());
  values = new VARIANT[items.size()];
  for (long i = 0; i < count; ++i) CopyVariant(items[i], values[i]);
}
}  // namespace qor
