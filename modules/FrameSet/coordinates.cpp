#include "FrameSet/coordinates.h"

#include "NumKit/QORMathAxis.h"
#include "knowledge/QORIParmAsStored.h"

QORMathVector frames::Read(const QORICkeParm_var row[Columns]) {
  double values[Columns] = {};
  for (int i = 0; i < Columns; ++i)
    if (QORIParmAsStored_var stored = row[i]) values[i] = stored->Get();
  return QORMathVector(values);
}

void frames::Write(const QORICkeParm_var row[Columns], const QORMathVector& vector) {
  double values[Columns];
  vector.GetCoord(values);
  for (int i = 0; i < Columns; ++i)
    if (QORIParmAsStored_var stored = row[i]) stored->Set(values[i]);
}

void frames::Write(const QORICkeParm_var parameters[Rows][Columns], const QORMathAxis& axis) {
  QORMathVector x, y, z;
  axis.GetDirections(x, y, z);
  Write(parameters[0], axis.GetOrigin());
  Write(parameters[1], x);
  Write(parameters[2], y);
  Write(parameters[3], z);
}
