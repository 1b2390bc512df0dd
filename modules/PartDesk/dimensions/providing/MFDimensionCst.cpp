// A feature that holds a whole dimension: what it measures, its value and where it stands.
#include <algorithm>

#include "PartDesk/dimensions/placing/QORDimCstBase.h"
#include "PartFacets/interfaces/QORIDimBehavior.h"
#include "PartKernel/catalog/QORKeySetMechMod.h"
#include "PartKernel/interfaces/QORICstData.h"
#include "PartKernel/solving/services/constraint_types.h"
#include "features/QORISpecAttrAccess.h"
#include "knowledge/QORICkeParm.h"
#include "knowledge/QORICkeParmFactory.h"

class MFDimensionCst : public QORDimCstBase<QORIDimConstraint> {
  QOR_CLASS(MFDimensionCst, QORBaseUnknown)
  using QORDimCstBase::GetElements;
  using Keys = QORKeySetMechMod;

  int GetCstType() override;

  QORUnicodeString GetCstMode() override { return Access()->GetString(Key(Keys::GetKeyMFdimensionMADmode)); }

  QORICkeParm_var GetValue() override { return Access()->GetSpecObject(Key(Keys::GetKeyMFdimensionMADvalue), 1); }

  int ReadStatus() override { return CstStatus_True; }

  void GetElements(const QORIContainer_var&, int& count, QORBaseUnknown_var*) override { count = 0; }

  bool GetDimensionFlag() override;
  QORCstDimType* GetDimBehavior() override;

  int GetSector() override { return 0; }

  QORICkeParm_var* ListValues(int& count) override;

  void SetSector(int) override {}

  int ComputeDimMath(QORDimMath& math, bool) override;
  int UpdateFlags(int& flags, int mask) override;
  int SetFlags(int flags) override;
  int SetDimMath(const QORDimMath& math) override;

  int SetTempCst(const QORDimTempCst&) override { return 0; }

  int SetValue(double value) override;
  int SetValues(int count, const QORISpecObject_var* values) override;

 private:
  QORISpecAttrAccess_var Access() const { return GetImpl(); }

  QORISpecAttrKey* Key(QORISpecAttrKey* (*find)(QORISpecAttrAccess*)) const { return find(Access()); }

  QORISpecObject_var Type() const { return Access()->GetSpecObject(Key(Keys::GetKeyMFdimensionMADtype)); }
};
QOR_REGISTER(MFDimensionCst, DataExtension, "RidadudovaZavuzazUI", "MFdimension")
QOR_ANSWERS(MFDimensionCst, QORIDimConstraint)

int MFDimensionCst::GetCstType() {
  QORICstData_var data = Type();
  QORISpecObject_var startUp = data ? data->GetStartUp() : nullptr;
  return startUp ? QORFIntCstType(startUp->GetName()) : 0;
}

QORCstDimType* MFDimensionCst::GetDimBehavior() {
  QORIDimBehavior_var behavior = Type();
  return behavior ? behavior->GetDimType() : nullptr;
}

// --- Flags ---

bool MFDimensionCst::GetDimensionFlag() {
  int flags = 0;
  UpdateFlags(flags, QORCstDimCache::Dimension);
  return flags & QORCstDimCache::Dimension;
}

int MFDimensionCst::UpdateFlags(int& flags, int mask) {
  QORDimCstBase::UpdateFlags(flags, mask);
  flags |= mask & Access()->GetInteger(Key(Keys::GetKeyMFdimensionMADflags));
  return 0;
}

int MFDimensionCst::SetFlags(int flags) {
  Access()->SetInteger(Key(Keys::GetKeyMFdimensionMADflags), flags);
  return 0;
}

// --- Values ---

QORICkeParm_var* MFDimensionCst::ListValues(int& count) {
  QORISpecAttrKey* key = Key(Keys::GetKeyMFdimensionMADvalue);
  count = Access()->Size(key);
  auto* values = new QORICkeParm_var[std::size_t(count)];
  for (int i = 0; i < count; ++i) values[i] = Access()->GetSpecObject(key, i + 1);
  return values;
}

int MFDimensionCst::SetValue(double value) {
  QORICkeParmFactory_var factory = QORISpecObject_var(GetImpl())->GetFeatContainer();
  bool isAngle = GetCstType() == CstType_Angle;
  QORISpecObject_var made = isAngle ? factory->MakeAngle("value", value) : factory->MakeLength("value", value);
  return SetValues(1, &made);
}

// The dimension owns its values: those that it no longer has are deleted.
int MFDimensionCst::SetValues(int count, const QORISpecObject_var* values) {
  QORISpecAttrKey* key = Key(Keys::GetKeyMFdimensionMADvalue);
  for (int i = Access()->Size(key); i > 0; --i) {
    QORISpecObject_var former = Access()->GetSpecObject(key, i);
    bool stays = std::find(values, values + count, former) != values + count;
    if (stays)
      Access()->RemovePosition(key, i);
    else
      QORISpecObject_var(GetImpl())->Remove(former);
  }
  for (int i = 0; i < count; ++i) Access()->Append(key, values[i]);
  return 0;
}

// --- Geometry ---

namespace {
// The order in which the numbers are stored, three for each.
constexpr QORMathPoint QORDimMath::*storedPoints[] = {&QORDimMath::firstPoint, &QORDimMath::secondPoint,
                                                      &QORDimMath::centre};
constexpr QORMathDirection QORDimMath::*storedDirections[] = {&QORDimMath::firstWitness, &QORDimMath::secondWitness,
                                                              &QORDimMath::axis};
constexpr int storedNumbers = 18;
}  // namespace

int MFDimensionCst::ComputeDimMath(QORDimMath& math, bool) {
  QORISpecAttrAccess_var access = Access();
  QORISpecAttrKey* key = Key(Keys::GetKeyMFdimensionMADmath);
  if (access->Size(key) != storedNumbers) return 0;
  int place = 0;
  auto next = [&] { return access->GetDouble(key, ++place); };
  for (auto point : storedPoints) {
    double x = next(), y = next(), z = next();
    math.*point = QORMathPoint(x, y, z);
  }
  for (auto direction : storedDirections) {
    double x = next(), y = next(), z = next();
    math.*direction = QORMathDirection(x, y, z);
  }
  return 0;
}

int MFDimensionCst::SetDimMath(const QORDimMath& math) {
  QORISpecAttrAccess_var access = Access();
  QORISpecAttrKey* key = Key(Keys::GetKeyMFdimensionMADmath);
  while (access->Size(key) > storedNumbers) access->RemovePosition(key, access->Size(key));
  int place = 0;
  auto write = [&](const auto& triple) {
    double numbers[3];
    triple.GetCoord(numbers);
    for (double number : numbers) access->SetDouble(key, number, ++place);
  };
  for (auto point : storedPoints) write(math.*point);
  for (auto direction : storedDirections) write(math.*direction);
  return 0;
}
