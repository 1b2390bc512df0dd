#include "BondDesk/panels/QOR2DCstBtnListener.h"

#include "BondDesk/services/constraint_services.h"
#include "BondDesk/services/sketch_constraints.h"
#include "PartFacets/constraint_vocabulary.h"
#include "neighbours/sketch/feature/QORSktEditorToolbox.h"

void QOR2DCstBtnListener::Initialize() {
  QORBaseUnknown_var active;
  QORSktEditorToolbox::GetActiveSketchForm(QORISketch::ClassId(), active);
  sketch = active;
  factory = active;
}

QORICst_var QOR2DCstBtnListener::Create(const QORChangeCstData& data) {
  if (!factory) return nullptr;
  int type = data.Get2DCstType();
  bool measures = data.GetCstMode() == QORCstVal_Mode_Measured;
  QORICst_var made = factory->CreateConstraint(data.GetElement1(), nullptr, data.GetElement2(), nullptr,
                                               data.GetElement3(), nullptr, nullptr, type, measures, 1);
  if (made) ShowDiameterOfCircle(made, type, data.GetElement1());
  return made;
}

// What the constraint brought into the sketch goes with it. A new one will bring it in again.
void QOR2DCstBtnListener::Delete(QORChangeCstData& data) {
  QORICst_var constraint = data.GetCst();
  QORBaseUnknown_var elements[3], sources[3];
  constraint->GetElements(elements[0], elements[1], elements[2]);
  for (int i = 0; i < 3; ++i) sources[i] = elements[i] ? GiveConstraintElement(elements[i]) : nullptr;
  data.SetElements(sources[0], sources[1], sources[2]);
  CstUI_FEDelete(constraint);
}

void QOR2DCstBtnListener::AfterDeletion() {
  if (sketch) sketch->Reevaluate();
}
