#include "PartDesk/constraint_edit/QORCstFrame.h"

#include <map>

#include "PartFacets/constraint_vocabulary.h"
#include "PartFacets/interfaces/ZALVOConstraint.h"
#include "PartKernel/interfaces/QORICstData.h"
#include "scripting/QORIExecLogEnv.h"
#include "system/errors.h"

QOR_REGISTER(QORCstFrmNotification, Implementation, "RidadudovaZavuzazUI")

QORCstFrame::QORCstFrame(const QORICst_var& constraint, QORDialog* parent, const QORString& name, unsigned long style,
                         QORCommand* command)
    : QORDlgFrame(parent, name, style), constraint(constraint), command(command) {
  AddResourcePath("QORCstEditPanel", QORString("QORCstEditPanel.") + name);
  if (command) notification.emplace(this);
}

void QORCstFrame::AskForChange() {
  if (notification)
    SendNotification(command, &*notification);
  else
    AcceptConstraintModification();
}

QORISpecObject_var QORCstFrame::GetTypeFeature() const {
  return QORICstData_var(constraint->GetCstObjectType())->GetStartUp();
}

bool QORCstFrame::IsAngle() const {
  QORUnicodeString type = GetTypeFeature()->GetName();
  return type == QORCstVal_Type_Angle || type == QORCstVal_Type_AnglePlanar;
}

namespace {
// How scripts set an attribute: values count from 0, in the order given, and the last number stands for all others.
struct Setter {
  const char* method;
  std::vector<QORUnicodeString> values;
};
}  // namespace

static const Setter* FindSetter(const QORUnicodeString& attribute) {
  static const std::pair<QORUnicodeString, Setter> setters[] = {
      {QORCstAttr_Mode, {"put_Mode", {QORCstVal_Mode_Constrained}}},
      {QORCstAttr_Side,
       {"put_Side",
        {QORCstVal_Side_Positive, QORCstVal_Side_Negative, QORCstVal_Side_Signed_FromValue,
         QORCstVal_Side_Signed_FromOppositeValue}}},
      {QORCstAttr_Orientation, {"put_Orientation", {QORCstVal_Orient_Same, QORCstVal_Orient_Opposite}}},
      {QORCstAttr_AngSector,
       {"put_AngleSector", {QORCstVal_AngSector_1, QORCstVal_AngSector_2, QORCstVal_AngSector_3}}},
  };
  for (auto& [name, setter] : setters)
    if (name == attribute) return &setter;
  return nullptr;
}

// An item without a method, as that of the dimension, adds nothing to the log.
void QORCstFrame::JournalizeAction(const QORUnicodeString& attribute, const QORUnicodeString& value) {
  QORICallTrac2* call = QORIExecLogEnv::QueryActiveLog2();
  if (!call) return;
  Flush(qor::Guard([&] {
    ZALVOConstraint_var script = constraint;
    call->SetInterface(ZALVOConstraint::ClassName());
    const Setter* setter = FindSetter(attribute);
    if (!setter) return;
    auto& values = setter->values;
    call->SetMethod(setter->method, 0);
    call->SetReceiver(script);
    call->SetInteger(1, long(std::ranges::find(values, value) - values.begin()));
  }));
  QORIExecLogEnv::InsertLogItem(call);
}
