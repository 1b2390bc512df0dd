#pragma once
#include "NumKit/QORMath3x3Matrix.h"
#include "NumKit/QORMathPoint.h"
#include "geometry/operators/QORGeoOperator.h"

struct QORMassValues {
  double volume = 0, area = 0;  // mm³, mm²
  QORMathPoint centre;
  QORMath3x3Matrix inertia;  // about the centre, for density 1
};

// Of the solids in a body; a body without any has the centre and the inertia of its faces, and no volume.
class QORMassProperties3D : public QORGeoOperator {
 public:
  explicit QORMassProperties3D(const QORBody_var& body) : body(body) {}

  double volume() {
    Run();
    return values.volume;
  }

  double wetArea() {
    Run();
    return values.area;
  }

  QORMathPoint centreOfGravity() {
    Run();
    return values.centre;
  }

  QORMath3x3Matrix inertia() {
    Run();
    return values.inertia;
  }

 protected:
  void perform() override;

 private:
  QORBody_var body;
  QORMassValues values;
};

QORMassProperties3D* QORDynCreateMassProperties3D(const QORBody_var& body);
