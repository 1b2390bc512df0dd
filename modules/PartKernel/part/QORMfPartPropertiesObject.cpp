// Volume, wet area, mass, centre of gravity and inertia of a part: those of its main body. Each question computes them
// anew. Stored are metres and kilograms, the geometry works in millimetres.
#include <cmath>
#include <memory>

#include "PartKernel/catalog/QORKeySetMechMod.h"
#include "PartKernel/features/QORMfMechanicalFeature.h"
#include "PartKernel/interfaces/QORIDensity.h"
#include "PartKernel/interfaces/QORIMechanicalPartProperties.h"
#include "features/QORISpecAttrAccess.h"
#include "features/update/Update.h"
#include "geometry/QORMassProperties3D.h"
#include "geometry/errors.h"
#include "knowledge/QORICkeParm.h"
#include "knowledge/QORIComputedParms.h"
#include "knowledge/QORIParmAsStored.h"
#include "knowledge/outside/QORIMaterialFeature.h"
#include "knowledge/outside/QORIMaterialSupport.h"
#include "knowledge/outside/QORIPositionedMaterial.h"

using Keys = QORKeySetMechMod;

class QORMfPartPropertiesObject
    : public qor::Answers<QORMfMechanicalFeature, QORIMechanicalPartProperties, QORIComputedParms> {
  QOR_CLASS(QORMfPartPropertiesObject, QORMfMechanicalFeature)

  int Build() override { return 0; }  // nothing before somebody asks

  int IsUpToDate(QORIDomain_var) override;

  void ComputeParameters() override {
    Refresh();
    IsUpToDate(nullptr);  // from now on it is asked after any change if a relation reads the mass
  }

  void ComputeProperties(double& density, double& volume, double& mass, double& wetArea,
                         QORRawColldouble& centerOfGravity, QORRawColldouble& inertia) override;

  double GetDensity() override;

  void SetDensity(double) override {}  // that of the part's material

  double GetDensityValue() override { return GetDensity(); }

  QORIParmAsStored_var GetDensityParameter() override { return nullptr; }

  void SetDensityValue(double) override {}

  double GetVolume() override { return Value(GetVolumeParameter()); }

  QORIParmAsStored_var GetVolumeParameter() override { return Refreshed(volumeKey); }

  void SetVolume(double volume) override { Valuate(volumeKey, volume); }

  double GetMass() override { return Value(GetMassParameter()); }

  QORIParmAsStored_var GetMassParameter() override { return Refreshed(massKey); }

  void SetMass(double mass) override { Valuate(massKey, mass); }

  double GetWetArea() override { return Value(GetWetAreaParameter()); }

  QORIParmAsStored_var GetWetAreaParameter() override { return Refreshed(wetAreaKey); }

  void SetWetArea(double area) override { Valuate(wetAreaKey, area); }

  void SetCenterOfGravity(double x, double y, double z) override { Store(centerKey, {x, y, z}); }

  void GetCenterOfGravity(double* x, double* y, double* z) override;

  void SetInertiaMatrix(QORRawColldouble* values) override { Store(inertiaKey, *values); }

  QORRawColldouble* GetInertiaMatrix() override;

 private:
  using Key = QORISpecAttrKey* (*)(QORISpecAttrAccess*);
  static constexpr Key volumeKey = &Keys::GetKeyMechanicalPartPropertiesVolume,
                       massKey = &Keys::GetKeyMechanicalPartPropertiesMass,
                       wetAreaKey = &Keys::GetKeyMechanicalPartPropertiesWetArea,
                       centerKey = &Keys::GetKeyMechanicalPartPropertiesCenterOfGravity,
                       inertiaKey = &Keys::GetKeyMechanicalPartPropertiesInertiaMatrix;

  QORISpecAttrAccess_var Self() const { return GetImpl(); }

  QORIParmAsStored_var Parameter(Key key) const { return Self()->GetSpecObject(key(Self())); }

  static constexpr double Rounding = 1e-12;

  static double Value(const QORIParmAsStored_var& parameter) { return parameter ? parameter->Get() : 0; }

  void Valuate(Key key, double value) {
    if (QORIParmAsStored_var parameter = Parameter(key)) parameter->Set(value);
  }

  void Refresh();
  bool IsDensityLost();

  QORIParmAsStored_var Refreshed(Key key) {
    Refresh();
    return Parameter(key);
  }

  void Store(Key key, const QORRawColldouble& values);
  QORRawColldouble Stored(Key key) const;
};
QOR_REGISTER(QORMfPartPropertiesObject, DataExtension, "RidadudovaZavuzaz", "MechanicalPartProperties")
QOR_ANSWERS(QORMfPartPropertiesObject, QORISpecObject)
QOR_ANSWERS(QORMfPartPropertiesObject, QORIMechanicalPartProperties)
QOR_ANSWERS(QORMfPartPropertiesObject, QORIComputedParms)

void QORMfPartPropertiesObject::Store(Key key, const QORRawColldouble& values) {
  QORISpecAttrAccess_var self = Self();
  for (int i = 1; i <= values.Size(); ++i) self->SetDouble(key(self), values[i], i);
  while (self->Size(key(self)) > values.Size()) self->RemovePosition(key(self), values.Size() + 1);
}

QORRawColldouble QORMfPartPropertiesObject::Stored(Key key) const {
  QORISpecAttrAccess_var self = Self();
  QORRawColldouble values;
  for (int i = 1; i <= self->Size(key(self)); ++i) values.Append(self->GetDouble(key(self), i));
  return values;
}

// Whoever asks does so between the steps of others, also for the mass of a part that is not up to date. So only an
// update says that these properties are: undo would not take back what a question says.
void QORMfPartPropertiesObject::Refresh() {
  double density, volume, mass, wetArea;
  QORRawColldouble centre, inertia;
  ComputeProperties(density, volume, mass, wetArea, centre, inertia);
}

// Its library is missing, and older files do not tell what a litre of it weighed. Whoever computes with the mass goes
// on with the last one, or shapes would shrink to that of nothing.
bool QORMfPartPropertiesObject::IsDensityLost() {
  QORIMaterialSupport_var part = GetFather();
  QORIPositionedMaterial_var lying = part ? qor::Take(part->GetMaterial()) : nullptr;
  return lying && !QORIMaterialFeature_var(qor::Take(lying->GetMaterial())) && !GetDensity();
}

// Nothing leads here from the material, which may lie in another document. So whoever reads the mass has it compared.
int QORMfPartPropertiesObject::IsUpToDate(QORIDomain_var) {
  QORICkeParm_var mass = Parameter(massKey);
  if (!mass || !mass->Relations(QORICkeParm::Readers).Size() || IsDensityLost()) return features::IsUpToDate(Record());
  const double expected = GetDensity() * Value(Parameter(volumeKey));
  return features::IsUpToDate(Record(), std::abs(Value(mass) - expected) <= Rounding * expected);
}

void QORMfPartPropertiesObject::GetCenterOfGravity(double* x, double* y, double* z) {
  Refresh();
  QORRawColldouble centre = Stored(centerKey);
  if (centre.Size() == 3) {
    *x = centre[1];
    *y = centre[2];
    *z = centre[3];
  }
}

QORRawColldouble* QORMfPartPropertiesObject::GetInertiaMatrix() {
  Refresh();
  return new QORRawColldouble(Stored(inertiaKey));
}

double QORMfPartPropertiesObject::GetDensity() {
  QORIDensity_var part = GetFather();
  return part ? part->GetDensity() : 0;
}

// A part without a solid weighs nothing. Where only its update failed, the values stay as they are.
void QORMfPartPropertiesObject::ComputeProperties(double& density, double& volume, double& mass, double& wetArea,
                                                  QORRawColldouble& centerOfGravity, QORRawColldouble& inertia) {
  QORISpecObject_var result = Self()->GetSpecObject(Keys::GetKeyMechanicalPartPropertiesResultIN(Self()));
  QORListValQORBaseUnknown_var bodies = qor::ResultsOf(result, QORBody::ClassName());
  if (!bodies.Size()) {
    if (result && !result->IsUpToDate(nullptr)) return;
    density = GetDensity();
    volume = mass = wetArea = 0;
    for (Key key : {volumeKey, massKey, wetAreaKey}) Valuate(key, 0);
    centerOfGravity.Append({0, 0, 0});
    inertia.Append({0, 0, 0, 0, 0, 0, 0, 0, 0});
    for (Key key : {centerKey, inertiaKey}) Store(key, {});  // nothing has neither
    return;
  }

  std::unique_ptr<QORMassProperties3D> properties(QORDynCreateMassProperties3D(bodies[1]));
  if (QORError* error = qor::Guard([&] { properties->Run(); })) {
    if (!error->IsAKindOf(QOROperatorError::ClassName())) qor::Raise(error);
    return Flush(error);
  }
  volume = properties->volume() * 1e-9;
  wetArea = properties->wetArea() * 1e-6;
  density = GetDensity();
  SetVolume(volume);
  if (!IsDensityLost()) SetMass(density * volume);
  mass = Value(Parameter(massKey));
  SetWetArea(wetArea);

  QORMathPoint centre = properties->centreOfGravity();
  SetCenterOfGravity(centre.GetX() * 1e-3, centre.GetY() * 1e-3, centre.GetZ() * 1e-3);
  QORMath3x3Matrix matrix = properties->inertia();
  QORRawColldouble columns;  // of density 1, whatever the material
  for (auto& column : {matrix.GetFirstColumn(), matrix.GetSecondColumn(), matrix.GetThirdColumn()})
    for (double value : {column.GetX(), column.GetY(), column.GetZ()}) columns.Append(value * 1e-15);
  SetInertiaMatrix(&columns);
  centerOfGravity.Append(Stored(centerKey));
  inertia.Append(columns);
}
