#pragma once
#include "geometry/QORPCurve.h"
QOR_DECLARE(QORPLine)

class QORPLine : public virtual QORPCurve {
  QOR_INTERFACE(QORPLine, QORPCurve, "45a656f4-6dbe-44af-9ef2-a61acc96fee9", "QORGeometricObjects")
};
QOR_HANDLE(QORPLine)
