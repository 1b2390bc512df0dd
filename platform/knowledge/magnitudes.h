#pragma once
// Magnitudes and units behind QORParmDictionary, and the types of the knowledge language.
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "knowledge/QORICkeMagnitude.h"
#include "knowledge/QORICkeUnit.h"

namespace cke {

// Exponents of metre, kilogram and radian. The last one makes no difference beside others, since a radius times an
// angle is a length. Alone it tells an angle from a bare number, which may stand for anything.
struct Dimension {
  double length = 0, mass = 0, angle = 0;

  bool operator==(const Dimension& other) const { return length == other.length && mass == other.mass; }

  bool IsNone() const { return *this == Dimension(); }

  bool IsBare() const { return IsNone() && !angle; }

  Dimension Times(double power) const { return {length * power, mass * power, angle * power}; }

  friend Dimension operator+(Dimension a, Dimension b) {
    return {a.length + b.length, a.mass + b.mass, a.angle + b.angle};
  }
};

// What a value is.
enum class Kind { Number, Integer, Boolean, Text, Enumeration, Object };

struct UnitRecord {
  const char* symbol;
  const char* magnitude;
  double perMKS;  // how many make one metre, radian, kilogram …
};

struct MagnitudeRecord {
  const char* name;
  Kind kind;
  Dimension dimension;
  const char* modelUnit;  // of the numbers "as stored" and in scripts
  const char* displayUnit;
};

const UnitRecord* FindUnit(const std::string& symbol);
const MagnitudeRecord& RecordOf(const std::string& magnitude);  // as it is written in the table

// A number with its unit, as "20", "20mm" or "0.5 in"; nothing when the text is anything else.
struct Quantity {
  double inMKS;
  const UnitRecord* unit;  // the one without symbol when there is none
};

std::optional<Quantity> ReadQuantity(const std::string& text);

// All types by name in small letters, made on first use and kept for the life of the process.
std::map<std::string, QORICkeType_var>& Types();
std::string Lower(const QORUnicodeString& name);

// A number for people: at most nine digits, so that the noise of a conversion does not show.
std::string Shown(double value);

}  // namespace cke

class QORCkeUnit : public qor::Answers<qor::Object, QORICkeUnit> {
  QOR_CLASS(QORCkeUnit, QORBaseUnknown)

  explicit QORCkeUnit(const cke::UnitRecord& record) : record(record) {}

  QORUnicodeString Symbol() override { return record.symbol; }

  double FromMKS(double value) override { return value * record.perMKS; }

  double ToMKS(double value) override { return value / record.perMKS; }

  const cke::UnitRecord& record;
};

class QORCkeType : public qor::Answers<qor::Object, QORICkeType> {
  QOR_CLASS(QORCkeType, QORBaseUnknown)

  QORCkeType(const QORUnicodeString& name, const QORICkeType_var& superType, const QORUnicodeString& userName)
      : name(name), userName(userName), superType(superType) {}

  QORUnicodeString Name() override { return name; }

  QORUnicodeString UserName() override { return userName; }

  QORICkeType_var SuperType() override { return superType; }

  int IsKindOf(const QORICkeType_var& type) override;

 private:
  QORUnicodeString name, userName;
  QORICkeType_var superType;
};

class QORCkeMagnitude : public qor::Answers<QORCkeType, QORICkeMagnitude> {
  QOR_CLASS(QORCkeMagnitude, QORCkeType)
  explicit QORCkeMagnitude(const cke::MagnitudeRecord& record);

  QORICkeUnit_var Unit() override { return modelUnit; }

  QORICkeUnit_var DisplayUnit() override { return displayUnit; }

  const cke::MagnitudeRecord& record;
  QORICkeUnit_var modelUnit, displayUnit;
};
