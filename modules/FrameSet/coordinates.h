#pragma once
// The coordinates of an axis system: twelve parameters, a row for the origin and one for each axis. They are read and
// written in the unit of the model.
#include "NumKit/QORMathPoint.h"
#include "NumKit/QORMathVector.h"
#include "knowledge/QORICkeParm.h"

class QORMathAxis;

namespace frames {
constexpr int Rows = 4, Columns = 3;

QORMathVector Read(const QORICkeParm_var row[Columns]);
void Write(const QORICkeParm_var row[Columns], const QORMathVector& values);

inline QORMathPoint ReadPoint(const QORICkeParm_var row[Columns]) { return QORMathO + Read(row); }

inline void Write(const QORICkeParm_var row[Columns], const QORMathPoint& point) { Write(row, point - QORMathO); }

void Write(const QORICkeParm_var parameters[Rows][Columns], const QORMathAxis& axis);
}  // namespace frames
