#include "PartDesk/constraint_edit/QORCstPrtReconnectFilter.h"

#include "PartFacets/constraint_vocabulary.h"
#include "commands/agents/QORPathElementAgent.h"
#include "features/QORISpecObject.h"
#include "knowledge/outside/QORI2DConstraint.h"
#include "knowledge/outside/QORI2DConstraintAnalysis.h"
#include "knowledge/outside/QORISketch.h"

QORCstPrtReconnectFilter::QORCstPrtReconnectFilter(const QORICst_var& constraint)
    : constraint(constraint), mode(constraint->GetCstMode()), type(constraint->GetCstObjectType()) {}

int QORCstPrtReconnectFilter::GetStatus() {
  QORBaseUnknown_var candidate = GetCommand() ? GetCommand()->GetElementValue() : nullptr;
  if (!candidate || number <= 0 || !constraint || !type) return 0;
  QORListValQORBaseUnknown_var elements = constraint->GetElements();
  if (elements.Size() < number) return 0;
  elements.Replace(number, candidate);
  return QORI2DConstraint_var(constraint) ? IsAllowedInSketch(elements) : IsAllowedInSpace(elements);
}

bool QORCstPrtReconnectFilter::IsAllowedInSketch(const QORListValQORBaseUnknown_var& elements) const {
  QORI2DConstraint_var inSketch = constraint;
  QORI2DConstraintAnalysis_var analysis = inSketch->GetSketch();
  if (!analysis) return true;
  auto at = [&](int position) { return position <= elements.Size() ? elements[position] : QORBaseUnknown_var(); };
  int allowed = 0;
  QORI2DConstraint_var existing;
  HRESULT status = analysis->CheckDefinition(at(1), at(2), at(3), inSketch->GetType2D(), allowed, existing);
  return status != S_OK || allowed;
}

// What was picked on a solid becomes a feature only when it is taken; the constraint then judges it itself.
bool QORCstPrtReconnectFilter::IsAllowedInSpace(const QORListValQORBaseUnknown_var& elements) const {
  if (!QORISpecObject_var(elements[number])) return true;
  bool drives = mode == QORCstVal_Mode_Constrained;
  switch (type->ValidElements(elements, 3)) {
    case NoConstraint:
      return false;
    case MeasuredOnly:
      return !drives;
    case ConstrainedOnly:
      return drives;
    default:
      return true;
  }
}
