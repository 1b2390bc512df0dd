// The samples on the option page of constraints: dimensions of nothing, drawn as all others are.
#include "PartDesk/dimensions/drawing/QORCstDimRep.h"
#include "PartKernel/constraints/dimensions/QORDimMath.h"
#include "PartKernel/constraints/dimensions/QORDimTempCst.h"
#include "PartPrefs/pages/QORICstVisuPreview.h"
#include "knowledge/QORICkeParmFactory.h"
#include "knowledge/QORParmDictionary.h"
#include "system/errors.h"

// What the page makes and asks.
class ConstraintOptionsPreview : public qor::Object {
  QOR_CLASS(ConstraintOptionsPreview, QORBaseUnknown)
};
QOR_REGISTER(ConstraintOptionsPreview, Implementation, "RidadudovaZavuzazUI")

class QORCstBuildVolatileRep : public qor::Answers<qor::Object, QORICstVisuPreview> {
  QOR_CLASS(QORCstBuildVolatileRep, QORBaseUnknown)

  void TouchAll() override { QORCstDimRep::TouchAll(); }

  QOR3DRep* BuildPreviewRep(const QORMathPoint& first, const QORMathPoint& second, const QORMathPoint& third,
                            const QORMathDirection& normal, int type, int option, int valueCount, double value,
                            double defaultOffset) override;
};
QOR_REGISTER(QORCstBuildVolatileRep, DataExtension, "RidadudovaZavuzazUI", "ConstraintOptionsPreview")
QOR_ANSWERS(QORCstBuildVolatileRep, QORICstVisuPreview)

// Empty when it cannot be made: the dimension then shows that its value is not known.
static QORICkeParm_var MakeSampleValue(const char* name, double millimetres) {
  QORICkeParm_var made;
  Flush(qor::Guard([&] { made = QORParmDictionary::GetVolatileFactory()->MakeLength(name, millimetres / 1000); }));
  return made;
}

QOR3DRep* QORCstBuildVolatileRep::BuildPreviewRep(const QORMathPoint& first, const QORMathPoint& second,
                                                  const QORMathPoint& third, const QORMathDirection& normal, int type,
                                                  int option, int valueCount, double value, double defaultOffset) {
  QORDimTempCst constraint(type, nullptr, 0, 1);
  constraint.status = option;
  if (valueCount == 2) constraint.secondElement = MakeSampleValue("value2", value);
  if (valueCount == 1 || valueCount == 2) constraint.element = MakeSampleValue("value", value);

  QORDimMath geometry;
  geometry.firstPoint = first;
  geometry.secondPoint = second;
  geometry.centre = third;
  geometry.axis = normal;
  geometry.SetDefaultOffset(defaultOffset);
  if (type == CstType_Parallel || type == CstType_Length) {
    geometry.firstWitness = (second - first) ^ normal;
  } else {
    geometry.firstWitness = first - third;
    geometry.secondWitness = second - third;
  }
  return QORCstDimRep::BuildVolatileRep(constraint, geometry);
}
