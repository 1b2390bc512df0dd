// Which constraint type looks how: by its code, or by its name in the catalog "QORCstGenericTypeBehavior".
#include <functional>
#include <map>

#include "PartDesk/dimensions/placing/dimension_types.h"
#include "PartDesk/dimensions/placing/filter_groups.h"
#include "PartFacets/interfaces/QORIDimBehavior.h"
#include "PartKernel/interfaces/QORICstData.h"
#include "features/QORISpecObject.h"
#include "system/catalogs.h"
#include "system/traces.h"

// Types are made once and live as long as the program.
QORCstDimType* QORCstDimType::Error() {
  static auto* error = new QORCstDimError;
  return error;
}

QORCstDimType* QORCstDimType::Radius() { return new QORCstDimRadius; }

QORCstDimType* QORCstDimType::MajorRadius() { return new QORCstDimEllipseRadius(true); }

QORCstDimType* QORCstDimType::MinorRadius() { return new QORCstDimEllipseRadius(false); }

QORCstDimType* QORCstDimType::CylinderRadius() { return new QORCstDimCylinderRadius; }

QORCstDimType* QORCstDimType::GetCstDimType(int typeCode) {
  static const auto& types = *new std::map<int, QORCstDimType*>{{2, new QORCstDimDistance},
                                                                {5, new QORCstDimTangency},
                                                                {6, new QORCstDimLength},
                                                                {7, new QORCstDimAngle},
                                                                {9, new QORCstDimParallel},
                                                                {11, new QORCstDimPerpendicular},
                                                                {13, Radius()},
                                                                {16, new QORCstDimChamfer}};
  auto found = GetCstDimCode(typeCode) ? types.find(typeCode) : types.end();
  return found == types.end() ? Error() : found->second;
}

namespace qor {
using MakeType = std::function<QORCstDimType*(const QORString& argument)>;

static MakeType OfCode(int code) {
  return [code](const QORString&) { return QORCstDimType::GetCstDimType(code); };
}

static MakeType Calling(QORCstDimType* (*make)()) {
  return [make](const QORString&) { return make(); };
}

template <class Type>
static QORCstDimType* New(const QORString&) {
  return new Type;
}

template <class Type>
static QORCstDimType* NewWithIcon(const QORString& icon) {
  return new Type(icon);
}

static const std::map<QORString, MakeType>& Representations() {
  static const std::map<QORString, MakeType> all = {
      {"Dim_Distance", OfCode(2)},
      {"Dim_Tangent", OfCode(5)},
      {"Dim_Length", OfCode(6)},
      {"Dim_Angle", OfCode(7)},
      {"Dim_Perpend", OfCode(11)},
      {"Dim_Parallel", OfCode(9)},
      {"Dim_Chamfer", OfCode(16)},
      {"Dim_AngleBiSector", New<QORCstDimAngleBiSector>},
      {"Dim_AngleMonoSector", New<QORCstDimAngleMonoSector>},
      {"Dim_Radius", Calling(QORCstDimType::Radius)},
      {"Dim_CylinderRadius", Calling(QORCstDimType::CylinderRadius)},
      {"Dim_MajorRadius", Calling(QORCstDimType::MajorRadius)},
      {"Dim_MinorRadius", Calling(QORCstDimType::MinorRadius)},
      {"Dim_Error", Calling(QORCstDimType::Error)},
      {"Dim_IconicTwoElements", NewWithIcon<QORCstDimIconicTwoElements>},
      {"Dim_IconicOneElement", NewWithIcon<QORCstDimIconicOneElement>},
      {"Dim_IconicNElements", NewWithIcon<QORCstDimIconicNElements>},
      {"Dim_Concentric", NewWithIcon<QORCstDimConcentric>},
  };
  return all;
}

static QORCstDimType* MakeDimensionType(const QORString& constraintType) {
  auto read = [&](const char* resource) {
    return QORString(QORMsgCatalog::BuildMessage("QORCstGenericTypeBehavior", constraintType + resource));
  };
  auto found = Representations().find(read(".RepresentationType"));
  if (found == Representations().end()) return nullptr;
  QORCstDimType* type = found->second(read(".Argument"));
  type->SetTypeFiltering(FindFilterGroup(read(".FilteringGroup")));
  return type;
}

QORCstDimType* FindDimensionType(const QORString& constraintType) {
  static auto& known = *new std::map<QORString, QORCstDimType*>;
  auto [entry, isNew] = known.try_emplace(constraintType, nullptr);
  if (isNew) entry->second = MakeDimensionType(constraintType);
  return entry->second;
}
}  // namespace qor

// A constraint type without a line in the catalog looks like the one that it was derived from.
class QORCstGenericTypeBehavior : public qor::Answers<qor::Object, QORIDimBehavior> {
  QOR_CLASS(QORCstGenericTypeBehavior, QORBaseUnknown)

  QORCstDimType* GetDimType() override {
    if (!type) type = Find();
    return type;
  }

 private:
  QORCstDimType* Find() const;
  QORCstDimType* type = nullptr;
};
QOR_REGISTER(QORCstGenericTypeBehavior, DataExtension, "RidadudovaZavuzazUI", "ConstraintType")
QOR_ANSWERS(QORCstGenericTypeBehavior, QORIDimBehavior)

QORCstDimType* QORCstGenericTypeBehavior::Find() const {
  QORISpecObject_var self = GetImpl();
  if (QORCstDimType* own = qor::FindDimensionType(self->GetType())) return own;
  QORICstData_var data = GetImpl();
  QORISpecObject_var father = data ? data->GetStartUp() : nullptr;
  QORIDimBehavior_var behavior = father == self ? nullptr : father;
  QORCstDimType* inherited = behavior ? behavior->GetDimType() : nullptr;
  if (!inherited && QORDevelopmentStage(0)) std::abort();
  return inherited ? inherited : QORCstDimType::Error();
}
