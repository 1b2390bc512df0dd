#pragma once
// What stands behind parameters: where their state is kept, and what kind of value they have.
#include "features/QORISpecAttrAccess.h"
#include "features/QORISpecObject.h"
#include "knowledge/expression.h"

namespace cke {

// The state of a parameter, by the names of the attributes that keep it.
enum class Slot {
  Type,    // name of its type in the dictionary
  Number,  // in metres, radians, kilograms; 1 and 0 of a boolean
  Text,
  Object,
  Access,
  Hidden,
  Kind,
  Naming,    // the object that names it: a measured value depends on it
  Relation,  // the active relation that computes it
  Toleranced,
  Minimum,
  Maximum,
  Step,  // of the manipulator, 0 when there is none
  Lower,
  Upper,
  LowerOn,
  UpperOn,
  Count
};

struct SlotRecord {
  const char* name;
  TCKind kind;
  QORAttrInOut quality;
};

const SlotRecord& RecordOf(Slot);

// Integers are kept as numbers.
class Memory {
 public:
  virtual ~Memory() = default;
  virtual Value Get(Slot) = 0;
  virtual void Set(Slot, const Value&) = 0;
};

// Of a parameter that is a feature.
class FeatureMemory : public Memory {
 public:
  explicit FeatureMemory(QORBaseUnknown* feature) : feature(feature) {}

  Value Get(Slot) override;
  void Set(Slot, const Value&) override;

 private:
  static const QORISpecAttrKey* KeyOf(Slot, const QORISpecAttrAccess_var&);
  QORBaseUnknown* feature;
};

// What a parameter of this type holds.
struct ValueType {
  QORICkeType_var type;
  QORICkeMagnitude_var magnitude;  // empty for objects and enumerations
  const MagnitudeRecord* record = nullptr;
  Kind kind = Kind::Object;
};

ValueType FindValueType(const QORUnicodeString& name);

// Names from below the publisher down to the feature, with a backslash between; without publisher from below the top
// feature. Only its own name when it stands elsewhere.
QORUnicodeString PathBelow(const QORISpecObject_var& feature, const QORBaseUnknown_var& publisher);

// The same as people see them in trees and on dimensions.
QORUnicodeString ShownName(const QORISpecObject_var& feature);
QORUnicodeString ShownPathBelow(const QORISpecObject_var& feature, const QORBaseUnknown_var& publisher);

// A parameter without feature; it lives as long as its handles. Without a type it takes a bare number.
QORICkeParm_var MakeVolatile(const QORICkeType_var& type, const Value& value, const QORUnicodeString& name = "");

HRESULT Valuate(const QORICkeParm_var& parameter, const Value& value);

// Before somebody reads the parameters: some follow the model only when they are asked for.
void ComputeThoseAskedFor(const QORListValQORBaseUnknown_var& parameters);

// Why nobody can write a value that a relation computes; empty when people can, and without a parameter.
std::string WhyComputed(const QORICkeParm_var& parameter);

// Makes the call by which scripts switch what this is the activity of; false when they have none. Null until a library
// knows such calls.
extern bool (*switchByScript)(const QORICkeParm_var& activity, bool on);

// The value as a text that gives it back exactly; numbers in metres, radians and kilograms.
QORUnicodeString Written(const QORICkeParm_var& parameter);
// What the text means for the parameter: "0.02", "20mm", "true". Throws a QORCkeError.
Value Read(const QORUnicodeString& text, const QORICkeParm_var& parameter);

}  // namespace cke
