#pragma once
// The density of a material: a feature of its own that the material carries under the identifier "Density".
#include "knowledge/outside/QORIMaterialFeature.h"

namespace neighbours {
double DensityOf(const QORIMaterialFeature_var& material);               // in kg/m3; 0 when nobody gave one
void SetDensity(const QORIMaterialFeature_var& material, double value);  // told to whoever shows the material
}  // namespace neighbours
