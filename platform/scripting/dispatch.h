#pragma once
// Tables that make the operations of scripting interfaces callable by name. Next to an interface, in a source file:
//   QOR_OPERATIONS(ZALVOBody, &I::get_Shapes, &I::get_Sketches, &I::get_HybridBodies)
// Parameters by value and constant references are inputs, other references are outputs.
#include <algorithm>
#include <functional>
#include <string>
#include <tuple>
#include <vector>

#include "scripting/QORBaseDispatch.h"
#include "system/at_load.h"

namespace qor {

// Where a call picks one of several by its place or name, an object that is given stands for its name. So lines of the
// log can pick what an earlier one made, whatever it is called this time.
Variant AsIndex(const VARIANT&);

// The reason of the last failure, as far as somebody told it. Whoever turns an error into a status leaves it here.
std::string& WhyCallFailed();
// Leaves the reason, and answers the status.
HRESULT FailCall(const std::string& why, HRESULT status = E_FAIL);

// One parameter of an operation while it is called.
template <class P>
class Parameter {
  using Value = std::remove_cvref_t<P>;
  using Face = std::remove_pointer_t<Value>;
  static constexpr bool isObject = std::is_pointer_v<Value> && !std::is_same_v<Value, BSTR>;

 public:
  static constexpr bool isOutput = std::is_lvalue_reference_v<P> && !std::is_const_v<std::remove_reference_t<P>>;

  bool Read(const VARIANT& given) {
    if constexpr (std::is_same_v<Value, VARIANT>) {
      index = AsIndex(given);
      value = index;
    } else if constexpr (std::is_same_v<Value, SAFEARRAY>) {
      if (given.kind != VARIANT::Array) return false;
      value = *given.array;
    } else if constexpr (std::is_same_v<Value, BSTR>) {
      if (given.kind != VARIANT::Text) return false;
      value = given.text;
    } else if constexpr (isObject) {
      if (given.kind != VARIANT::Object) return false;
      value = ReadObject(given.object);
      return value || !given.object;
    } else if constexpr (std::is_same_v<Value, double>) {
      if (given.kind != VARIANT::Real && given.kind != VARIANT::Integer) return false;
      value = given.kind == VARIANT::Real ? given.real : double(given.integer);
    } else if constexpr (std::is_same_v<Value, unsigned char>) {
      if (given.kind != VARIANT::Boolean) return false;
      value = given.boolean;
    } else {  // numbers and enumerations
      if (given.kind != VARIANT::Integer) return false;
      value = Value(given.integer);
      return long(value) == given.integer;
    }
    return true;
  }

  static std::string GetWanted() {
    if constexpr (std::is_same_v<Value, SAFEARRAY>) return "a list";
    if constexpr (std::is_same_v<Value, BSTR>) return "a text";
    if constexpr (std::is_same_v<Value, double>) return "a number";
    if constexpr (std::is_same_v<Value, unsigned char>) return "true or false";
    if constexpr (isObject) return std::string("a ") + Face::ClassName();
    return "a whole number";
  }

  // Hands over what the operation put out.
  Variant Take() {
    Variant taken;
    if constexpr (std::is_same_v<Value, VARIANT>) {
      std::swap(static_cast<VARIANT&>(taken), value);
    } else if constexpr (std::is_same_v<Value, SAFEARRAY>) {
      taken.kind = VARIANT::Array;
      taken.array = new SAFEARRAY(value);
    } else if constexpr (std::is_same_v<Value, BSTR>) {
      taken.kind = VARIANT::Text;
      taken.text = value;
    } else if constexpr (isObject) {
      taken.kind = VARIANT::Object;
      taken.object = value;
    } else if constexpr (std::is_same_v<Value, double>) {
      taken.kind = VARIANT::Real;
      taken.real = value;
    } else if constexpr (std::is_same_v<Value, unsigned char>) {
      taken.kind = VARIANT::Boolean;
      taken.boolean = value;
    } else {
      taken.kind = VARIANT::Integer;
      taken.integer = long(value);
    }
    return taken;
  }

  Value value{};

 private:
  // A pointer that has the interface itself is passed on: asking its object might give another extension.
  Value ReadObject(QORBaseUnknown* object) {
    if (auto* own = dynamic_cast<Value>(object)) return own;
    void* answer = nullptr;
    if (!object || object->QueryInterface(Face::ClassId(), &answer) != S_OK) return nullptr;
    auto* unknown = static_cast<QORBaseUnknown*>(answer);
    queried = unknown;
    unknown->Release();
    return Down<Face>(unknown);
  }

  QORBaseUnknown_var queried;
  Variant index;
};

struct Operation {
  std::string name;
  std::vector<bool> outputs;  // by place
  // Calls the operation with its inputs, which are as many as it takes; gives the outputs.
  std::function<HRESULT(QORBaseDispatch*, const VARIANT* inputs, std::vector<Variant>& outputs, unsigned& badInput)>
      call;

  unsigned InputCount() const { return unsigned(std::count(outputs.begin(), outputs.end(), false)); }
};

template <class I, class... P>
Operation Callable(HRESULT (I::*method)(P...)) {
  auto call = [method](QORBaseDispatch* object, const VARIANT* inputs, std::vector<Variant>& outputs, unsigned& bad) {
    std::tuple<Parameter<P>...> places;
    return std::apply(
        [&](auto&... place) {
          [[maybe_unused]] unsigned next = 0;
          [[maybe_unused]] auto read = [&](auto& one) {
            if (one.isOutput) return true;
            bad = next;
            if (one.Read(inputs[next++])) return true;
            FailCall("value " + std::to_string(next) + " must be " + one.GetWanted());
            return false;
          };
          if (!(read(place) && ...)) return E_INVALIDARG;
          HRESULT status = (dynamic_cast<I*>(object)->*method)(place.value...);
          [[maybe_unused]] auto take = [&](auto& one) {
            if (one.isOutput) outputs.push_back(one.Take());
          };
          if (status >= 0) (take(place), ...);
          return status;
        },
        places);
  };
  return {{}, {Parameter<P>::isOutput...}, call};
}

// The operations of one interface.
struct OperationTable {
  QORMetaClass* face;
  const char* alias;  // name of the interface in scripts
  bool (*answeredBy)(QORBaseDispatch*);
  std::vector<Operation> operations;
  long firstNumber;
};

void EnterOperations(QORMetaClass* face, const char* alias, bool (*answeredBy)(QORBaseDispatch*),
                     std::vector<Operation> operations, const char* names);

template <class I, class... Method>
void EnterInterface(const char* names, Method... method) {
  const char* alias = nullptr;
  if constexpr (requires { I::Alias; }) alias = I::Alias;
  auto answeredBy = [](QORBaseDispatch* object) { return dynamic_cast<I*>(object) != nullptr; };
  EnterOperations(I::MetaObject(), alias, answeredBy, {Callable(method)...}, names);
}

// Tables of all interfaces that the object's own class answers, most derived first.
const std::vector<const OperationTable*>& TablesOf(QORBaseDispatch* object);
const OperationTable* FindTable(long number);  // null: no such operation

// Calls an operation by its name. Several outputs come as one array.
HRESULT Call(QORBaseDispatch* object, const char* name, const std::vector<Variant>& inputs = {},
             Variant* result = nullptr);

}  // namespace qor

#define QOR_OPERATIONS(FACE, ...)                                    \
  QOR_AT_LOAD {                                                      \
    using I = FACE;                                                  \
    qor::EnterInterface<I>(#__VA_ARGS__ __VA_OPT__(, ) __VA_ARGS__); \
  };
