// Children of a body. The first member of its chain of shape features takes what comes into the body, the last one
// makes what the body gives out.
#include "PartKernel/catalog/FeatureNames.h"
#include "PartKernel/interfaces/QORIMechanicalTool.h"
#include "PartKernel/interfaces/QORIMfTool.h"
#include "PartKernel/interfaces/QORIShapeFeatureBody.h"
#include "PartKernel/interfaces/QORIShapeInOutPlugs.h"
#include "PartKernel/part/QORMfRootDescendants.h"

class QORMfToolDescendants : public qor::Answers<QORMfRootDescendants, QORIMfTool> {
  QOR_CLASS(QORMfToolDescendants, QORMfRootDescendants)
  void ConnectToolOutputs(const QORISpecObject_var& child) override;
  void ConnectToolInputs(const QORISpecObject_var& child) override;

 protected:
  void OnAdded(const QORISpecObject_var& child) override;
  void OnRemoved(const QORISpecObject_var& child) override;
  void OnMoved(const QORISpecObject_var& child) override;

 private:
  QORISpecObject_var Self() const { return GetImpl(); }

  bool IsLastShape(const QORISpecObject_var& child);
  void UpdateToolOutputs();
};
QOR_REGISTER(QORMfToolDescendants, DataExtension, "RidadudovaZavuzaz", "MechanicalTool")
QOR_ANSWERS(QORMfToolDescendants, QORIDescendants)
QOR_ANSWERS(QORMfToolDescendants, QORINewDescendants)
QOR_ANSWERS(QORMfToolDescendants, QORIMfTool)

// Plugs that the feature lacks are listed as empty ones.
using Plugs = int (QORIShapeInOutPlugs::*)(QORListValQORISpecAttribute_var&);

static QORListValQORISpecAttribute_var ListPlugs(const QORISpecObject_var& feature, Plugs which) {
  QORListValQORISpecAttribute_var all, plugs;
  if (QORIShapeInOutPlugs_var face = feature) (face->*which)(all);
  for (const QORISpecAttribute_var& plug : all)
    if (plug) plugs.Append(plug);
  return plugs;
}

void QORMfToolDescendants::ConnectToolOutputs(const QORISpecObject_var& child) {
  if (!QORIShapeFeatureBody_var(child)) return;
  QORISpecAttribute_var result = Self()->GetAttribute(MaResultOUT);
  QORListValQORISpecAttribute_var plugs = ListPlugs(child, &QORIShapeInOutPlugs::GetPlugsOUT);
  if (!plugs.Size()) result->SetSpecObject(child);
  for (int i = 1; i <= plugs.Size(); ++i) {
    QORISpecAttribute_var output = i == 1 ? result : Self()->GetAttribute(plugs[i]->GetName());
    if (!output) output = Self()->AddAttribute(plugs[i]->GetName(), tk_specobject, sp_OUT);
    output->Refer(plugs[i]);
  }
}

void QORMfToolDescendants::ConnectToolInputs(const QORISpecObject_var& child) {
  if (!QORIShapeFeatureBody_var(child)) return;
  for (const QORISpecAttribute_var& plug : ListPlugs(child, &QORIShapeInOutPlugs::GetPlugsIN))
    if (QORISpecAttribute_var input = Self()->GetAttribute(plug->GetName())) plug->Refer(input);
}

bool QORMfToolDescendants::IsLastShape(const QORISpecObject_var& child) {
  QORUnicodeString family = GetFamilyOfChild(child);
  for (int i = GetNumberOfChildrenInFamily(family); i > 0; --i) {
    QORISpecObject_var other = GetChildInFamily(i, family);
    if (other == child) return true;
    if (QORIShapeFeatureBody_var(other)) return false;
  }
  return false;
}

void QORMfToolDescendants::OnAdded(const QORISpecObject_var& child) {
  QORMfRootDescendants::OnAdded(child);
  QORIShapeFeatureBody_var shape = child;
  if (!shape) return;
  if (IsLastShape(child)) ConnectToolOutputs(child);
  if (!shape->GetPreviousShape()) ConnectToolInputs(child);
}

// Neighbours within the chain are tied by whoever moves or removes a member.
void QORMfToolDescendants::UpdateToolOutputs() {
  QORISpecObject_var last = QORIMechanicalTool_var(GetImpl())->GetLastShapeFeature();
  if (last)
    ConnectToolOutputs(last);
  else
    Self()->GetAttribute(MaResultOUT)->ClearValue();
}

void QORMfToolDescendants::OnRemoved(const QORISpecObject_var& child) {
  QORMfRootDescendants::OnRemoved(child);
  UpdateToolOutputs();
}

void QORMfToolDescendants::OnMoved(const QORISpecObject_var& child) {
  QORMfRootDescendants::OnMoved(child);
  UpdateToolOutputs();
}
