#pragma once
#include "geometry/QORMassProperties3D.h"
#include "geometry/kernel/bodies.h"

namespace qor::kernel {
const QORMassValues& MassOf(QORZRKBody&);  // kept by the body
// Summed up quickly: good enough to judge results by. Operations hand it on to what they make, so that it is summed up
// only once.
double VolumeOf(QORZRKBody&);
}  // namespace qor::kernel
