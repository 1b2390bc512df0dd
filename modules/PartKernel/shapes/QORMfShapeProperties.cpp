// What a change of activity does to shape features. The outputs of an inactive one stand for its inputs, so that the
// body's chain passes it over; its own results wait in attributes beside the outputs.

#include "PartKernel/catalog/FeatureNames.h"
#include "PartKernel/elements/QORMf3DGeomEltProperties.h"
#include "PartKernel/errors/QORMfErrors.h"
#include "PartKernel/interfaces/QORIGeometricalElement.h"
#include "PartKernel/interfaces/QORIShapeInOutPlugs.h"
#include "PartKernel/shapes/Activity.h"
#include "PartKernel/shapes/result_solid.h"
#include "features/QORIDescendants.h"
#include "features/stored_values.h"

class QORMfShapeProperties : public QORMf3DGeomEltProperties {
  QOR_CLASS(QORMfShapeProperties, QORMf3DGeomEltProperties)
  int ApplyActivation() override;
  int ApplyInactivation() override;

 private:
  struct Plugs {
    QORListValQORISpecAttribute_var inputs, outputs;  // in pairs
  };

  Plugs GetPlugs() const;
  QORISpecObject_var FindResult() const;
};
QOR_REGISTER(QORMfShapeProperties, DataExtension, "RidadudovaZavuzaz", "MechanicalShapeFeature")
QOR_ANSWERS(QORMfShapeProperties, QORIMechanicalActivity)

static QORUnicodeString BackupName(const QORISpecAttribute_var& output) {
  return "_MechModInactive" + output->GetName();
}

QORMfShapeProperties::Plugs QORMfShapeProperties::GetPlugs() const {
  Plugs plugs;
  QORIShapeInOutPlugs_var(GetImpl())->GetPlugsINOUT(plugs.inputs, plugs.outputs);
  if (plugs.inputs.Size() != plugs.outputs.Size())
    qor::Raise(new QORMfErrInternalError("Software Error : please check the implementation of method GetInOutPlugs "));
  return plugs;
}

int QORMfShapeProperties::ApplyInactivation() {
  QORISpecObject_var self = GetImpl();
  Plugs plugs = GetPlugs();
  for (int i = 1; i <= plugs.outputs.Size(); ++i) {
    const QORISpecAttribute_var& output = plugs.outputs[i];
    QORUnicodeString name = BackupName(output);
    if (self->GetAttribute(name)) {  // the output shows somebody else's results already; a copy has another input
      output->Refer(plugs.inputs[i]);
      continue;
    }
    QORISpecAttribute_var backup = output->GetType() == tk_list
                                       ? self->AddAttribute(name, tk_list, tk_specobject, sp_NEUTRAL)
                                       : self->AddAttribute(name, tk_specobject, sp_NEUTRAL);
    for (const QORISpecObject_var& result : qor::FeaturesIn(output)) {
      QORIGeometricalElement_var element = result;
      if (!element) continue;
      ClearResult(result);
      element->SetScope(nullptr);
      backup->SetSpecObject(result);
    }
    output->Refer(plugs.inputs[i]);
  }
  NotifyActivity(self, 0);
  return 0;
}

int QORMfShapeProperties::ApplyActivation() {
  QORISpecObject_var self = GetImpl();
  Plugs plugs = GetPlugs();
  for (const QORISpecAttribute_var& output : plugs.outputs) {
    if (QORISpecAttribute_var backup = self->GetAttribute(BackupName(output))) {
      output->ClearValue();
      for (const QORISpecObject_var& result : qor::FeaturesIn(backup)) output->SetSpecObject(result);
      self->RemoveAttribute(backup);
    } else if (output->GetName() == MaResultOUT && plugs.outputs.Size() == 1) {
      if (QORISpecObject_var result = FindResult()) output->SetSpecObject(result);
    } else {
      qor::Raise(new QORMfErrInternalError(" The backup  has been lost .. HELP !!!"));
    }
  }
  NotifyActivity(self, 1);
  return 0;
}

QORISpecObject_var QORMfShapeProperties::FindResult() const {
  for (const QORISpecObject_var& feature : qor::DescendantsOf(GetImpl(), QORIGeometricalElement::ClassName()))
    if (feature->IsSubTypeOf(MfSolidGeom)) return feature;
  return nullptr;
}
