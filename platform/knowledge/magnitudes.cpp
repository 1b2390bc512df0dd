#include "knowledge/magnitudes.h"

#include <algorithm>
#include <charconv>
#include <cmath>

#include "NumKit/QORMathConstants.h"
#include "features/QORISpecObject.h"
#include "knowledge/QORParmDictionary.h"
#include "knowledge/expression.h"

namespace cke {
namespace {
constexpr UnitRecord units[] = {
    {"m", "Length", 1},
    {"mm", "Length", 1e3},
    {"cm", "Length", 1e2},
    {"km", "Length", 1e-3},
    {"in", "Length", 1 / 0.0254},
    {"ft", "Length", 1 / 0.3048},
    {"rad", "Angle", 1},
    {"deg", "Angle", QORRadianToDegree},
    {"m2", "Area", 1},
    {"cm2", "Area", 1e4},
    {"mm2", "Area", 1e6},
    {"m3", "Volume", 1},
    {"cm3", "Volume", 1e6},
    {"mm3", "Volume", 1e9},
    {"kg", "Mass", 1},
    {"g", "Mass", 1e3},
    {"kg_m3", "Density", 1},
    {"kgxm2", "InertiaMoment", 1},
    {"", "Real", 1},
};
constexpr MagnitudeRecord magnitudes[] = {
    {"Real", Kind::Number, {}, "", ""},
    {"Integer", Kind::Integer, {}, "", ""},
    {"Boolean", Kind::Boolean, {}, "", ""},
    {"String", Kind::Text, {}, "", ""},
    {"Length", Kind::Number, {1, 0}, "mm", "mm"},
    {"Angle", Kind::Number, {0, 0, 1}, "deg", "deg"},
    {"Area", Kind::Number, {2, 0}, "m2", "m2"},
    {"Volume", Kind::Number, {3, 0}, "m3", "m3"},
    {"Mass", Kind::Number, {0, 1}, "kg", "kg"},
    {"Density", Kind::Number, {-3, 1}, "kg_m3", "kg_m3"},
    {"InertiaMoment", Kind::Number, {2, 1}, "kgxm2", "kgxm2"},
    {"InertiaMatrix", Kind::Number, {2, 1}, "kgxm2", "kgxm2"},
};

}  // namespace

std::string Lower(const QORUnicodeString& name) {
  QORUnicodeString lower = name;
  lower.ToLower();
  return lower.ToUtf8();
}

std::map<std::string, QORICkeType_var>& Types() {
  static auto* all = [] {
    auto* made = new std::map<std::string, QORICkeType_var>;
    for (const MagnitudeRecord& record : magnitudes)
      (*made)[Lower(record.name)] = qor::Take((new QORCkeMagnitude(record))->As<QORICkeType>());
    return made;
  }();
  return *all;
}

const UnitRecord* FindUnit(const std::string& symbol) {
  for (const UnitRecord& unit : units)
    if (symbol == unit.symbol) return &unit;
  return nullptr;
}

const MagnitudeRecord& RecordOf(const std::string& magnitude) {
  return *std::find_if(std::begin(magnitudes), std::end(magnitudes), [&](auto& m) { return magnitude == m.name; });
}

std::optional<Quantity> ReadQuantity(const std::string& given) {
  std::string text = QORUnicodeString(given).Strip().ToUtf8();
  double number = 0;
  auto read = std::from_chars(text.data(), text.data() + text.size(), number);
  if (read.ec != std::errc() || !std::isfinite(number)) return std::nullopt;
  const UnitRecord* unit = FindUnit(QORUnicodeString(read.ptr).Strip().ToUtf8());
  return unit ? std::optional(Quantity{number / unit->perMKS, unit}) : std::nullopt;
}

std::string Shown(double value) {
  char text[40];
  value += 0.0;  // no "-0"
  return {text, std::to_chars(text, text + sizeof text, value, std::chars_format::general, 9).ptr};
}

QORICkeType_var TypeFor(const Type& type) {
  if (type.kind == Type::Boolean) return QORParmDictionary::FindType("Boolean");
  if (type.kind == Type::Text) return QORParmDictionary::FindType("String");
  if (type.kind == Type::Object || type.dimension.IsNone()) return nullptr;
  for (const MagnitudeRecord& record : magnitudes)
    if (record.dimension == type.dimension) return QORParmDictionary::FindType(record.name);
  return nullptr;
}
}  // namespace cke

QOR_REGISTER(QORCkeUnit, Implementation, "KnowledgeItf")
QOR_ANSWERS(QORCkeUnit, QORICkeUnit)
QOR_REGISTER(QORCkeType, Implementation, "KnowledgeItf")
QOR_ANSWERS(QORCkeType, QORICkeType)
QOR_REGISTER(QORCkeMagnitude, Implementation, "KnowledgeItf")
QOR_ANSWERS(QORCkeMagnitude, QORICkeMagnitude)

int QORCkeType::IsKindOf(const QORICkeType_var& type) {
  if (type == static_cast<QORICkeType*>(this)) return 1;
  return !superType ? 0 : superType->IsKindOf(type);
}

static QORICkeUnit_var MakeUnit(const char* symbol) {
  return qor::Take((new QORCkeUnit(*cke::FindUnit(symbol)))->As<QORICkeUnit>());
}

QORCkeMagnitude::QORCkeMagnitude(const cke::MagnitudeRecord& record)
    : Answers(record.name, nullptr, record.name),
      record(record),
      modelUnit(MakeUnit(record.modelUnit)),
      displayUnit(MakeUnit(record.displayUnit)) {}

QORICkeMagnitude_var QORParmDictionary::FindMagnitude(const QORUnicodeString& name) { return FindType(name); }

QORICkeType_var QORParmDictionary::LengthType() { return FindType("Length"); }

QORICkeType_var QORParmDictionary::AngleType() { return FindType("Angle"); }
