#pragma once
#include "geometry/QORMassProperties3D.h"
#include "geometry/kernel/bodies.h"

namespace qor::kernel {
const QORMassValues& MassOf(QORZRKBody&);  // kept by the body
double VolumeOf(const TopoDS_Shape&);      // of its solids
}  // namespace qor::kernel
