#include "ProjectOps/cylinder/QORMapOperCyl.h"

#include "ProjectOps/cylinder/QORMapOperCylCx2.h"

QORMapOperCyl::~QORMapOperCyl() = default;

QORMapOperCyl* CreateQORMapOperCyl(const QORGeoFactory_var& factory, const QORBody_var& body, int mode,
                                   const QORMathAxis& cylinder, const QORMathAxis& plane, double angle, double length,
                                   QORZRKJournalList* journal, QORListPtrQORFace* facesIn, QORListPtrQORFace* facesOut,
                                   QORListPtrQORFace* laidFaces, QORListPtrQORSurface* laidOn) {
  if (!factory) return nullptr;
  return new QORMapOperCylCx2(factory, body, mode, cylinder, plane, angle, length, journal, facesIn, facesOut,
                              laidFaces, laidOn);
}

void Remove(QORMapOperCyl*& mapping) {
  delete mapping;
  mapping = nullptr;
}
