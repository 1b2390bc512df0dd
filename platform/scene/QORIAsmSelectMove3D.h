#pragma once
// Follows the compass in an assembly; goes before QORISelectMove3D.
#include "scene/QORISelectMove3D.h"

class QORIAsmSelectMove3D : public QORISelectMove3D {
  QOR_INTERFACE(QORIAsmSelectMove3D, QORISelectMove3D, "334f93c4-79f8-4575-b7e8-09df762145c0", "ApplicationFrame")
};
QOR_HANDLE(QORIAsmSelectMove3D)
