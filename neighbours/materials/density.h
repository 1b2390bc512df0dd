#pragma once
// The density of a material: a feature of its own that the material carries under the identifier "Density".
#include "knowledge/outside/QORIMaterialFeature.h"
#include "knowledge/outside/QORIPositionedMaterial.h"

namespace neighbours {
double DensityOf(const QORIMaterialFeature_var& material);  // in kg/m3; 0 when nobody gave one
// As it lies on a part. What it weighed is remembered there, since its library may be missing the next time.
double DensityWhereItLies(const QORIPositionedMaterial_var& lying);
void SetDensity(const QORIMaterialFeature_var& material, double value);  // told to whoever shows the material
}  // namespace neighbours
