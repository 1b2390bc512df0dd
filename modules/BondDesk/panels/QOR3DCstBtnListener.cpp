#include "BondDesk/panels/QOR3DCstBtnListener.h"

#include "BondDesk/services/constraint_services.h"
#include "BondDesk/services/possible_constraints.h"
#include "PartDesk/updates/QORPrtUpdateCom.h"
#include "PartFacets/constraint_vocabulary.h"
#include "PartFacets/interfaces/QORIPrtPart.h"
#include "PartKernel/solving/loading/solver_callbacks.h"
#include "neighbours/sketch/feature/QORSktEditorToolbox.h"

void QOR3DCstBtnListener::Initialize() {
  QORBaseUnknown_var active;
  QORSktEditorToolbox::GetUIActiveObject(QORIPrtPart::ClassId(), active);
  QORISpecObject_var part = active;
  if (!part) return;
  factory = part->GetFeatContainer();
  analysis = part->GetFeatContainer();
}

QORICst_var QOR3DCstBtnListener::Create(const QORChangeCstData& data) {
  const QORMfPossibleCst* possible = data.GetPossibleCst();
  if (!possible || !factory) return nullptr;
  int type = TypeOfConstraints(possible->GetCstData());
  QORBaseUnknown_var first = possible->GetElement(1), second = possible->GetElement(2), third = possible->GetElement(3);
  bool drives = CanDriveElements(analysis, type, first, second, third);
  QORICst_var made =
      factory->CreatePossibleConstraint(possible, drives ? QORCstVal_Mode_Constrained : QORCstVal_Mode_Measured);
  if (made) new QORPrtUpdateCom(made, 1, 1, 0, QORPrtUpdateCom::RunsAtOnce);
  return made;
}

void QOR3DCstBtnListener::Delete(QORChangeCstData& data) {
  QORICst_var constraint = data.GetCst();
  QORBaseUnknown_var elements[3];
  constraint->GetElements(elements[0], elements[1], elements[2]);
  for (QORBaseUnknown_var& element : elements)
    if (element) element = CstUI_BRepDuplicator(element);
  data.SetElements(elements[0], elements[1], elements[2]);
  CstUI_FEDelete(constraint);
}
