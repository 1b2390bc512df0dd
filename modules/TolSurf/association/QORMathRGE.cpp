#include "TolSurf/association/QORMathRGE.h"

QORMathRGE* NewMathRGE(QORMmrTTRSClass type, const QORMathPoint& point, const QORMathLine& line,
                       const QORMathPlane& plane) {
  switch (type) {
    case QORMmrTTRSClass_Spherical:
      return new QORMathSphericalRGE(point);
    case QORMmrTTRSClass_Cylindrical:
      return new QORMathCylindricalRGE(line);
    case QORMmrTTRSClass_Planar:
      return new QORMathPlanarRGE(plane);
    case QORMmrTTRSClass_Prismatic:
      return new QORMathPrismaticRGE(line, plane);
    case QORMmrTTRSClass_Revolute:
      return new QORMathRevoluteRGE(point, line);
    case QORMmrTTRSClass_Complex:
      return new QORMathComplexRGE(point, line, plane);
    case QORMmrTTRSClass_None:
      break;
  }
  return nullptr;
}
