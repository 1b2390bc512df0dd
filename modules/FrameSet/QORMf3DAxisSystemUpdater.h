#pragma once
// Makes an orthonormal frame of what a user gave of an axis system. Everything passes through its parameters.
// types: of the origin, then of the three axes. elements: those that count, in the same order, the others are empty.
// reference: the frame that tells what nobody gave.
#include "FrameSet/interfaces/QORIMf3DAxisSystem.h"

class QORMf3DAxisSystemUpdater {
 public:
  // Copies what an element says into a row. An axis given by a point runs from the origin to the point.
  static HRESULT UpdateLiteralsFromGeometry(const QORBaseUnknown_var& element, QORAxisSystemDirectionType type,
                                            const QORICkeParm_var row[3], double originX, double originY,
                                            double originZ);
  // An origin that nobody gave lies where the planes and lines of the axes meet, or close to the reference.
  static HRESULT BuildImplicitOrigin(const int types[4], const QORBaseUnknown_var elements[4],
                                     const QORMathAxis& reference, const QORICkeParm_var parameters[4][3]);
  // Turns the second of two axes until it is orthogonal to the first, and computes those that nobody gave.
  // isDirect as of QORIMf3DAxisSystem; not orthogonal, together with E_INVALIDARG: the axes span no orthonormal frame.
  static HRESULT BuildOrthogonalAxisSystem(const int types[4], const QORBaseUnknown_var elements[4],
                                           const QORMathAxis& reference, const QORICkeParm_var parameters[4][3],
                                           int& isDirect);
  // Takes the former axes along with those that have an element, where their coordinates would be in the way:
  // right-handed or left-handed, as they were. E_INVALIDARG, and all stays: they were no orthonormal frame, or all have
  // elements.
  static HRESULT TurnAlong(const QORBaseUnknown_var elements[4], const QORMathVector former[3],
                           const QORICkeParm_var parameters[4][3], int& isDirect);
};
