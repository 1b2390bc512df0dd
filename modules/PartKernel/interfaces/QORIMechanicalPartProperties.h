#pragma once
// Mass properties of the part.
// In metres and kilograms.
#include "system/component.h"
#include "system/lists.h"

QOR_DECLARE(QORIParmAsStored)

class QORIMechanicalPartProperties : public QORBaseUnknown {
  QOR_INTERFACE(QORIMechanicalPartProperties, QORBaseUnknown, "115fb736-1667-11d2-a1cb-00805fc71400",
                "RidadudovaZavuzaz")
  // appends 3 and 9 values
  virtual void ComputeProperties(double& density, double& volume, double& mass, double& wetArea,
                                 QORRawColldouble& centerOfGravity, QORRawColldouble& inertia) = 0;

  virtual double GetDensity() = 0;
  virtual void SetDensity(double density) = 0;

  virtual double GetVolume() = 0;
  virtual QORIParmAsStored_var GetVolumeParameter() = 0;
  virtual void SetVolume(double volume) = 0;

  virtual double GetMass() = 0;
  virtual QORIParmAsStored_var GetMassParameter() = 0;
  virtual void SetMass(double mass) = 0;

  virtual double GetDensityValue() = 0;
  virtual QORIParmAsStored_var GetDensityParameter() = 0;
  virtual void SetDensityValue(double density) = 0;

  virtual double GetWetArea() = 0;
  virtual QORIParmAsStored_var GetWetAreaParameter() = 0;
  virtual void SetWetArea(double wetArea) = 0;

  virtual void SetCenterOfGravity(double x, double y, double z) = 0;
  virtual void GetCenterOfGravity(double* x, double* y, double* z) = 0;

  virtual void SetInertiaMatrix(QORRawColldouble* values) = 0;
  virtual QORRawColldouble* GetInertiaMatrix() = 0;  // new list, the caller deletes it
};
QOR_HANDLE(QORIMechanicalPartProperties)
