#pragma once
#include "geometry/QORBody.h"
#include "geometry/QORFace.h"
#include "geometry/QORGeoFactory.h"
#include "geometry/QORSurface.h"
class QORMathAxis;
class QORZRKJournalList;

// Carries a body between a cylinder and a plane: unfolds what is bent round the cylinder, or wraps what is flat on it.
class QORMapOperCyl {
 public:
  enum Mode { Unfold = 0, Fold = 1 };

  QORMapOperCyl() = default;
  QORMapOperCyl(const QORMapOperCyl&) = default;
  QORMapOperCyl& operator=(const QORMapOperCyl&) = default;
  virtual ~QORMapOperCyl();

  virtual void Run() = 0;
  virtual QORBody* GetResult() = 0;  // null before Run; no reference for the caller
};

// The third direction of the cylinder's frame is its axis, the first points to where the flat side begins. On the flat
// side, the first direction of its frame leads away from the axis, the second round it: the angle, in radians, becomes
// the length. The journal gets one item for each face. Faces may be given a surface that they shall lie on when they
// are unfolded.
//
// Null without a factory. Raises QORInputError for another mode and for an angle or a length of 0; Run does so for
// bodies that cannot be carried over.
QORMapOperCyl* CreateQORMapOperCyl(const QORGeoFactory_var& factory, const QORBody_var& body, int mode,
                                   const QORMathAxis& cylinder, const QORMathAxis& plane, double angle, double length,
                                   QORZRKJournalList* journal = nullptr, QORListPtrQORFace* facesIn = nullptr,
                                   QORListPtrQORFace* facesOut = nullptr, QORListPtrQORFace* laidFaces = nullptr,
                                   QORListPtrQORSurface* laidOn = nullptr);

void Remove(QORMapOperCyl*& mapping);  // deletes the operator, if there is one, and empties the pointer
