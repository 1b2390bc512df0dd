#pragma once
// Constraints between elements of one sketch. They are features of the same making as those between elements in space.
#include <array>

#include "PartKernel/constraints/feature/QORMfCstPRT.h"
#include "knowledge/QORICkeParm.h"
#include "knowledge/outside/QORI2DConstraint.h"
#include "knowledge/outside/QORI2DCstDiagnostic.h"
#include "neighbours/sketch/feature/elements.h"
#include "neighbours/sketch/settling/Relation.h"

namespace neighbours {
struct Constraint {
  QORISpecObject_var feature;          // none as long as it is not made
  const Relation* relation = nullptr;  // null for kinds that sketches do not know
  std::array<QORISpecObject_var, 3> elements;
  QORICkeParm_var parameter;  // of kinds that have a value
  bool isActive = true;       // else it waits, with its value
  bool drives = true;         // else it measures, or waits
  int sector = 0;             // of an angle: which of the four that its lines make

  Numbers Measure() const {
    return relation->Measure(ReadDrawn(elements[0]), ReadDrawn(elements[1]), ReadDrawn(elements[2]));
  }

  // As measured, in millimetres or radians: of an angle that between the lines as drawn, whatever the sector. 0 without
  // a parameter.
  double GetValue() const;
  void SetValue(double value) const;
  double InSector(double angle) const;  // from the angle as drawn to that of the sector
};

Constraint ReadConstraint(const QORISpecObject_var& feature);

// A new constraint below the sketch, with the value that it measures now. Empty when the elements cannot have it.
QORISpecObject_var MakeConstraint(const QORISpecObject_var& sketch, const Constraint& made);
}  // namespace neighbours

class QORSktConstraint : public qor::Answers<QORMfCstPRT, QORI2DConstraint, QORI2DCstDiagnostic> {
  QOR_CLASS(QORSktConstraint, QORMfCstPRT)
  QORISketch_var GetSketch() override;
  // What lies beside a line, or at an angle to it, can lie on its other side as well.
  int CanSwap() override;
  HRESULT Swap() override;
  int GetType2D() override;
  // The last solution of the sketch failed, and this one does not hold.
  int IsOverConstrained() override;
  // What was brought into the sketch for this constraint alone goes with it: people do not see it.
  void remove(int closing) override;
  // People who work in the sketch see at once what a new value does to it.
  void UpdateDYSConstraint() override;

 protected:
  void Measure(QORCstStatus& status, double& distanceOrAngle) const override;

 private:
  bool HasFailed() const;  // the last solution of its sketch
};
