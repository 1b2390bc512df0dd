#include "BondDesk/services/ties.h"

#include "PartFacets/constraint_vocabulary.h"
#include "PartKernel/interfaces/QORICst.h"
#include "PartKernel/interfaces/QORIMechanicalProperties.h"
#include "PartKernel/selection/element_comparison.h"
#include "knowledge/outside/QORI2DConstraint.h"
#include "knowledge/outside/QORI2DImportOperator.h"
#include "knowledge/outside/QORI2DImportedGeometry.h"
#include "knowledge/outside/sketch_codes.h"

// A sketch has an image of its own for each constraint on something outside.
static QORBaseUnknown_var SourceOf(const QORBaseUnknown_var& element) {
  QORI2DImportedGeometry_var image = element;
  return image ? image->GetImportOperator()->GetInputs().First() : element;
}

static bool IsSame(const QORBaseUnknown_var& one, const QORBaseUnknown_var& other) {
  return AreElementsEqual(SourceOf(one), SourceOf(other));
}

// Horizontal and vertical lines have a direction of the axis as their second element, which people need not select.
static bool IsAlongAxis(const QORI2DConstraint_var& constraint) {
  const int type = constraint ? constraint->GetType2D() : 0;
  return type == QOR2DCstType_Horizontal || type == QOR2DCstType_Vertical;
}

QORListValQORBaseUnknown_var FindTies(const QORListValQORISpecObject_var& constraints,
                                      const QORBaseUnknown_var& element1, const QORBaseUnknown_var& element2,
                                      const QORBaseUnknown_var& element3) {
  QORListValQORBaseUnknown_var found, deactivated;
  for (const QORICst_var constraint : constraints) {
    if (!constraint || !(constraint->GetCstMode() == QORCstVal_Mode_Constrained)) continue;
    QORBaseUnknown_var first, second, third;
    constraint->GetElements(first, second, third);
    if (!element2 && IsAlongAxis(constraint)) second = nullptr;
    const bool isAsSelected = IsSame(first, element1) && IsSame(second, element2);
    if ((isAsSelected || (IsSame(first, element2) && IsSame(second, element1))) && IsSame(third, element3))
      (qor::IsInactive(constraint) ? deactivated : found).Append(constraint);
  }
  found.Append(deactivated);
  return found;
}
