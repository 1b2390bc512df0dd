#pragma once
// Draws sample constraints with the present settings, for the option page. Answered by objects of the late type
// "ConstraintOptionsPreview".
#include "system/component.h"

class QOR3DRep;
class QORMathDirection;
class QORMathPoint;

class QORICstVisuPreview : public QORBaseUnknown {
  QOR_INTERFACE(QORICstVisuPreview, QORBaseUnknown, "17cbc25d-ab8b-5d83-bebc-dc4cca53fe08", "RidadudovaZavuzazUI")
  virtual void TouchAll() = 0;  // all constraints there are will be drawn again
  // A new representation for the caller, or null. The value is in millimetres.
  virtual QOR3DRep* BuildPreviewRep(const QORMathPoint& first, const QORMathPoint& second, const QORMathPoint& third,
                                    const QORMathDirection& normal, int type, int option, int valueCount, double value,
                                    double defaultOffset) = 0;
};
QOR_HANDLE(QORICstVisuPreview)
