#include "scripting/dispatch.h"

#include <cmath>
#include <map>
#include <memory>
#include <sstream>
#include <typeindex>

#include "features/QORISpecObject.h"
#include "scripting/ExecutionLog.h"
#include "system/errors.h"

namespace qor {
namespace {
struct Registry {  // tables come with the libraries that are loaded, in any order
  std::vector<std::unique_ptr<OperationTable>> tables;
  std::map<std::type_index, std::vector<const OperationTable*>> byClass;
  long numbers = 0;
};

Registry& registry() {
  static auto* made = new Registry;
  return *made;
}

int Depth(const QORMetaClass* face) {
  int depth = 0;
  while ((face = face->base)) ++depth;
  return depth;
}

// "&I::get_Name, &I::put_Name" holds the names of the methods in their order.
void GiveNames(std::vector<Operation>& operations, const char* names) {
  std::istringstream text(names);
  for (Operation& operation : operations) {
    std::string method;
    std::getline(text, method, ',');
    operation.name = method.substr(method.rfind(':') + 1);
  }
}
}  // namespace

void EnterOperations(QORMetaClass* face, const char* alias, bool (*answeredBy)(QORBaseDispatch*),
                     std::vector<Operation> operations, const char* names) {
  GiveNames(operations, names);
  Registry& all = registry();
  long first = all.numbers;
  all.numbers += long(operations.size());
  all.tables.emplace_back(new OperationTable{face, alias, answeredBy, std::move(operations), first});
  all.byClass.clear();
}

const std::vector<const OperationTable*>& TablesOf(QORBaseDispatch* object) {
  auto [place, isNew] = registry().byClass.try_emplace(typeid(*object));
  auto& found = place->second;
  if (isNew) {
    for (auto& table : registry().tables)
      if (table->answeredBy(object)) found.push_back(table.get());
    std::stable_sort(found.begin(), found.end(), [](auto* a, auto* b) { return Depth(a->face) > Depth(b->face); });
  }
  return found;
}

const OperationTable* FindTable(long number) {
  for (auto& table : registry().tables)
    if (number >= table->firstNumber && number < table->firstNumber + long(table->operations.size()))
      return table.get();
  return nullptr;
}
}  // namespace qor

HRESULT QORBaseDispatch::GetIDsOfNames(const GUID&, char16_t** names, unsigned count, unsigned, long* numbers) {
  HRESULT status = S_OK;
  for (unsigned i = 0; i < count; ++i) {
    std::string name = QORUnicodeString(names[i]).ToUtf8();
    numbers[i] = -1;
    for (auto* table : qor::TablesOf(this)) {
      auto& operations = table->operations;
      auto found = std::find_if(operations.begin(), operations.end(), [&](auto& o) { return o.name == name; });
      if (found == operations.end()) continue;
      numbers[i] = table->firstNumber + (found - operations.begin());
      break;
    }
    if (numbers[i] < 0) status = E_INVALIDARG;
  }
  return status;
}

namespace {
const char Gone[] = "gone: it was deleted, or its document is closed";

// Where the operation tells no reason, its values may.
std::string FindReason(const qor::Arguments& given, HRESULT status) {
  for (unsigned i = 0; i < given.count; ++i) {
    if (given.values[i].kind != VARIANT::Object) continue;
    const std::string value = "value " + std::to_string(i + 1) + " is ";
    if (!given.values[i].object) return value + "null";
    if (given.values[i].object->IsNull()) return value + Gone;
  }
  if (status == E_INVALIDARG && given.count) return "it does not take such values";
  return status == E_NOTIMPL || status == E_NOINTERFACE ? "the object has none" : "";
}

// Such as 0 / 0 in the script: what takes it would be lost.
bool HoldsNoNumber(const VARIANT& value) {
  if (value.kind == VARIANT::Array)
    return std::any_of(value.array->values, value.array->values + value.array->count, HoldsNoNumber);
  return value.kind == VARIANT::Real && !std::isfinite(value.real);
}
}  // namespace

HRESULT QORBaseDispatch::Invoke(long number, const GUID&, unsigned, unsigned short, void* arguments, void* result,
                                void*, unsigned* badArgument) {
  static const qor::Arguments none;
  auto& given = arguments ? *static_cast<const qor::Arguments*>(arguments) : none;
  const qor::OperationTable* table = qor::FindTable(number);
  if (!table || !table->answeredBy(this)) return E_INVALIDARG;
  const qor::Operation& operation = table->operations[number - table->firstNumber];
  unsigned bad = 0;
  if (const unsigned count = operation.InputCount(); given.count != count)
    return qor::FailCall("it takes " + std::to_string(count) + (count == 1 ? " value" : " values") + ", not " +
                             std::to_string(given.count),
                         E_INVALIDARG);
  if (std::any_of(given.values, given.values + given.count, HoldsNoNumber))
    return qor::FailCall("\"nan\" and \"inf\" are no numbers", E_INVALIDARG);
  if (IsNull()) return qor::FailCall(std::string("the object is ") + Gone);

  qor::LoggedCall logged(this, *table, operation, given.values);
  std::vector<qor::Variant> outputs;
  HRESULT status = E_FAIL;
  QORError* error = qor::Guard([&] { status = operation.call(this, given.values, outputs, bad); });
  if (error) qor::WhyCallFailed() = error->GetNLSMessage().ToUtf8();
  Flush(error);
  if (status == E_INVALIDARG && badArgument) *badArgument = bad;
  if (status < 0 && qor::WhyCallFailed().empty()) qor::WhyCallFailed() = FindReason(given, status);

  qor::Variant value;
  if (outputs.size() == 1) value = outputs[0];
  if (outputs.size() > 1) value = qor::Variant(qor::VariantArray(outputs));
  logged.End(status, value);
  if (status >= 0 && result) CopyVariant(value, *static_cast<VARIANT*>(result));
  return status;
}

namespace qor {
Variant AsIndex(const VARIANT& given) {
  QORISpecObject_var feature = given.kind == VARIANT::Object ? QORBaseUnknown_var(given.object) : nullptr;
  return feature ? Variant(feature->GetName()) : Variant(given);
}

std::string& WhyCallFailed() {
  static auto* why = new std::string;
  return *why;
}

HRESULT FailCall(const std::string& why, HRESULT status) {
  WhyCallFailed() = why;
  return status;
}

HRESULT Call(QORBaseDispatch* object, const char* name, const std::vector<Variant>& inputs, Variant* result) {
  std::u16string characters = QORUnicodeString(name).Characters();
  char16_t* names[] = {characters.data()};
  long number = -1;
  WhyCallFailed().clear();
  if (object->GetIDsOfNames(GUID(), names, 1, 0, &number) != S_OK)
    return FailCall("the object has no such operation", E_INVALIDARG);
  std::vector<VARIANT> plain(inputs.begin(), inputs.end());
  Arguments arguments{plain.data(), unsigned(plain.size())};
  return object->Invoke(number, GUID(), 0, 0, &arguments, result ? &result->Out() : nullptr, nullptr, nullptr);
}
}  // namespace qor
