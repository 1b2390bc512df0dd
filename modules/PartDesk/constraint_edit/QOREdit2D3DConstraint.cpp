// A double click on a constraint, or on a parameter that is shown as a dimension, opens its panel.
#include "PartDesk/constraint_edit/QORComEdit2D3DConstraint.h"
#include "PartDesk/constraint_edit/QORComEditDimConstraint.h"
#include "commands/workshops/QORExtIEdit.h"
#include "knowledge/outside/QORI2DConstraint.h"

class QOREdit2D3DConstraint : public QORExtIEdit {
  QOR_CLASS(QOREdit2D3DConstraint, QORExtIEdit)
  QORCommand* Activate(QORPathElement* path) override;

  QORCommand* GetInPanelEditor(QORCommand*) override { return nullptr; }
};
QOR_REGISTER(QOREdit2D3DConstraint, DataExtension, "RidadudovaZavuzazUI", "Constraint", "ConstraintDYS", "MFparameter")
QOR_ANSWERS(QOREdit2D3DConstraint, QORIEdit)

QORCommand* QOREdit2D3DConstraint::Activate(QORPathElement* path) {
  QORBaseUnknown* worked = QORComEditGenericConstraint::GetWorkedPath().GetLeafElement();
  int context = worked && worked->GetImpl()->IsAKindOf("MechanicalShapeFeature") ? QORComEdit2D3DConstraint::FromShape
                                                                                 : QORComEdit2D3DConstraint::FromPart;
  QORICst_var constraint = GetImpl();
  if (!constraint) {
    QORIDimCst_var dimension = GetImpl();
    return dimension ? new QORComEditDimConstraint(dimension, "QORComEditDimConstraint", QORCommandShared) : nullptr;
  }
  if (QORI2DConstraint_var(constraint)) return new QORComEdit2DConstraint(constraint, path, context);
  if (GetImpl()->IsAKindOf("ConstraintASM")) return new QORComEditASMConstraint(constraint, path, context);
  return new QORComEdit3DConstraint(constraint, path, context);
}
