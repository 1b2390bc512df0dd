#include "knowledge/literals.h"

#include <array>

#include "features/QORIAlias.h"
#include "knowledge/QORCkeError.h"
#include "knowledge/QORICkeInst.h"
#include "knowledge/QORIComputedParms.h"
#include "knowledge/QORParmDictionary.h"
#include "knowledge/VolatileLiteral.h"
#include "system/numbers.h"

namespace cke {

const SlotRecord& RecordOf(Slot slot) {
  static constexpr SlotRecord records[] = {
      {"Type", tk_string, sp_NEUTRAL},        {"Number", tk_double, sp_NEUTRAL},
      {"Text", tk_string, sp_NEUTRAL},        {"Object", tk_specobject, sp_NEUTRAL},
      {"UserAccess", tk_integer, sp_NEUTRAL}, {"Hidden", tk_integer, sp_NEUTRAL},
      {"Kind", tk_integer, sp_NEUTRAL},       {"Naming", tk_specobject, sp_IN},
      {"Relation", tk_specobject, sp_IN},     {"Toleranced", tk_integer, sp_NEUTRAL},
      {"Minimum", tk_double, sp_NEUTRAL},     {"Maximum", tk_double, sp_NEUTRAL},
      {"Step", tk_double, sp_NEUTRAL},        {"Lower", tk_double, sp_NEUTRAL},
      {"Upper", tk_double, sp_NEUTRAL},       {"LowerOn", tk_integer, sp_NEUTRAL},
      {"UpperOn", tk_integer, sp_NEUTRAL},
  };
  static_assert(std::size(records) == int(Slot::Count));
  return records[int(slot)];
}

Value FeatureMemory::Get(Slot slot) {
  QORISpecAttrAccess_var access = feature;
  const QORISpecAttrKey* key = KeyOf(slot, access);
  switch (RecordOf(slot).kind) {
    case tk_double:
      return access->GetDouble(key);
    case tk_integer:
      return long(access->GetInteger(key));
    case tk_string:
      return access->GetString(key);
    default:
      return QORBaseUnknown_var(access->GetSpecObject(key));
  }
}

void FeatureMemory::Set(Slot slot, const Value& value) {
  QORISpecAttrAccess_var access = feature;
  const QORISpecAttrKey* key = KeyOf(slot, access);
  switch (RecordOf(slot).kind) {
    case tk_double:
      access->SetDouble(key, std::get<double>(value));
      break;
    case tk_integer:
      access->SetInteger(key, int(std::get<long>(value)));
      break;
    case tk_string:
      access->SetString(key, std::get<QORUnicodeString>(value));
      break;
    default: {
      auto& object = std::get<QORBaseUnknown_var>(value);
      !object ? access->Unset(key) : (void)access->SetSpecObject(key, object);
    }
  }
}

// One key serves all features for the life of the process.
const QORISpecAttrKey* FeatureMemory::KeyOf(Slot slot, const QORISpecAttrAccess_var& access) {
  static auto* keys = new std::array<QORISpecAttrKey_var, int(Slot::Count)>;
  QORISpecAttrKey_var& key = (*keys)[int(slot)];
  if (!key) key = access->GetKey(RecordOf(slot).name);
  return key;
}

ValueType FindValueType(const QORUnicodeString& name) {
  ValueType found{QORParmDictionary::FindType(name), {}, nullptr, Kind::Object};
  found.magnitude = found.type;
  if (auto* magnitude = dynamic_cast<QORCkeMagnitude*>(static_cast<QORICkeMagnitude*>(found.magnitude))) {
    found.record = &magnitude->record;
    found.kind = found.record->kind;
  } else if (!!found.type && found.type->IsKindOf(QORParmDictionary::FindType("String"))) {
    found.kind = Kind::Enumeration;
  }
  return found;
}

template <class NameOf>
static QORUnicodeString NamesBelow(const QORISpecObject_var& feature, const QORBaseUnknown_var& publisher,
                                   NameOf nameOf) {
  QORUnicodeString name = nameOf(feature), path = name;
  for (QORISpecObject_var father = feature->GetFather(); !!father;) {
    QORISpecObject_var next = father->GetFather();
    if (publisher == nullptr ? !next : publisher == father) return path;
    path = nameOf(father) + "\\" + path;
    father = next;
  }
  return name;
}

QORUnicodeString PathBelow(const QORISpecObject_var& feature, const QORBaseUnknown_var& publisher) {
  return NamesBelow(feature, publisher, [](auto& one) { return one->GetName(); });
}

// The alias of a parameter may name others, too.
QORUnicodeString ShownName(const QORISpecObject_var& feature) {
  QORUnicodeString alias = QORICkeParm_var(feature) ? QORUnicodeString() : qor::AliasOf(feature);
  return alias.IsEmpty() ? feature->GetDisplayName() : alias;
}

QORUnicodeString ShownPathBelow(const QORISpecObject_var& feature, const QORBaseUnknown_var& publisher) {
  return NamesBelow(feature, publisher, ShownName);
}

QORICkeParm_var MakeVolatile(const QORICkeType_var& type, const Value& value, const QORUnicodeString& name) {
  QORBaseUnknown_var made =
      qor::Take(qor::Unknown(new VolatileLiteral(name, !type ? QORUnicodeString("Real") : type->Name())));
  Valuate(made, value);
  return made;
}

HRESULT Valuate(const QORICkeParm_var& parameter, const Value& value) {
  struct {
    const QORICkeParm_var& parameter;

    HRESULT operator()(std::monostate) { return S_OK; }

    HRESULT operator()(bool flag) { return parameter->PutBoolean(flag ? QORCke::True : QORCke::False); }

    HRESULT operator()(long number) { return parameter->PutReal(double(number)); }

    HRESULT operator()(double number) { return parameter->PutReal(number); }

    HRESULT operator()(const QORUnicodeString& text) { return parameter->PutText(text); }

    HRESULT operator()(const QORBaseUnknown_var& object) { return parameter->PutObject(object); }
  } put{parameter};

  return std::visit(put, value);
}

void ComputeThoseAskedFor(const QORListValQORBaseUnknown_var& parameters) {
  QORListValQORBaseUnknown_var sources;
  for (const QORISpecObject_var parameter : parameters)
    if (!!parameter) sources.AppendOnce(parameter->GetFather());
  for (const QORIComputedParms_var source : sources)
    if (!!source) source->ComputeParameters();
}

bool (*switchByScript)(const QORICkeParm_var& activity, bool on) = nullptr;

std::string WhyComputed(const QORICkeParm_var& parameter) {
  if (!parameter || !parameter->IsReadOnly()) return "";
  return "\"" + parameter->ShownName().ToUtf8() + "\" is computed: change what it is computed from, or its formula";
}

QORUnicodeString Written(const QORICkeParm_var& parameter) {
  if (TypeOf(parameter).kind != Type::Number) return parameter->Value()->AsText();
  return qor::WriteNumber(parameter->Value()->AsReal());
}

Value Read(const QORUnicodeString& text, const QORICkeParm_var& parameter) {
  Type wanted = TypeOf(parameter);
  if (wanted.kind == Type::Text) return text;
  if (wanted.kind == Type::Boolean && (text == "true" || text == "false")) return text == "true";
  std::optional<Quantity> quantity = ReadQuantity(text.ToUtf8());
  if (wanted.kind != Type::Number || !quantity ||
      !Fits({Type::Number, RecordOf(quantity->unit->magnitude).dimension}, parameter))
    QORCkeError::Refuse("\"" + text.ToUtf8() + "\" is no value of the parameter");
  return quantity->inMKS;
}

// --- Parameters in formulas ---

Type TypeOf(const QORBaseUnknown_var& input) {
  QORICkeParm_var parameter = input;
  if (!parameter) return {Type::Object, {}};
  ValueType type = FindValueType(parameter->Type()->Name());
  switch (type.kind) {
    case Kind::Number:
    case Kind::Integer:
      return {Type::Number, type.record->dimension};
    case Kind::Boolean:
      return {Type::Boolean, {}};
    case Kind::Object:
      return {Type::Object, {}};
    default:
      return {Type::Text, {}};
  }
}

bool Fits(const Type& result, const QORICkeParm_var& output) {
  Type wanted = TypeOf(output);
  return result.kind == wanted.kind && (result.dimension.IsBare() || result.dimension == wanted.dimension);
}
}  // namespace cke
