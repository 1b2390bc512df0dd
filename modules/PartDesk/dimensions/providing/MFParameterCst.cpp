// A parameter of a shape, shown as a dimension where the shape says. Nothing of it is stored but the parameter.
#include "PartDesk/dimensions/providing/QORTempDim.h"
#include "PartDesk/interfaces/QORIMMUIRestore.h"
#include "PartFacets/interfaces/QORIDimVisualization.h"
#include "PartKernel/catalog/QORKeySetMechMod.h"
#include "features/QORIContainer.h"
#include "features/QORIModelEvents.h"
#include "features/QORISpecAttrAccess.h"
#include "features/QORISpecEvents.h"
#include "features/notices/notices.h"
#include "knowledge/QORIParmEvents.h"

class MFParameterCst : public qor::Answers<QORDimCstBase<QORIDimConstraint>, QORIMMUIRestore> {
  QOR_CLASS(MFParameterCst, QORBaseUnknown)
  using Answers::GetElements;

  MFParameterCst() { Restore(); }

  int Restore() override;  // after an undo too

  int GetCstType() override { return Renewed().GetCstType(); }

  QORUnicodeString GetCstMode() override { return Renewed().GetCstMode(); }

  QORICkeParm_var GetValue() override { return Renewed().GetValue(); }

  int ReadStatus() override { return Renewed().ReadStatus(); }

  void GetElements(const QORIContainer_var& container, int& count, QORBaseUnknown_var* elements) override;

  bool GetDimensionFlag() override { return Renewed().GetDimensionFlag(); }

  QORCstDimType* GetDimBehavior() override { return Renewed().GetDimBehavior(); }

  int GetSector() override { return Renewed().GetSector(); }

  QORICkeParm_var* ListValues(int& count) override { return Renewed().ListValues(count); }

  void SetSector(int code) override { Renewed().SetSector(code); }

  bool IsPreview() override { return Renewed().IsPreview(); }

  int ComputeDimMath(QORDimMath& math, bool angular) override {
    return Renewed(QORTempDim::Cached).ComputeDimMath(math, angular);
  }

  int UpdateFlags(int& flags, int mask) override;

  int SetFlags(int flags) override { return Renewed().SetFlags(flags); }

  int SetDimMath(const QORDimMath& math) override { return Renewed().SetDimMath(math); }

  int SetTempCst(const QORDimTempCst& record) override { return Renewed().SetTempCst(record); }

  int SetValue(double value) override { return Renewed().SetValue(value); }

  int SetValues(int count, const QORISpecObject_var* values) override { return Renewed().SetValues(count, values); }

 private:
  QORTempDim& Renewed(int mode = QORTempDim::Always);

  struct Watched {
    QORBaseUnknown_var value;
    long subscription = 0;
  };

  void Watch(Watched& watched, const QORBaseUnknown_var& value);
  void OnValue(const char*, void*, QORNotification*, void*, long);
  void OnDeletion(const char*, void*, QORNotification*, void*, long);

  QORTempDim dimension;
  Watched first, second;  // values that this follows
};
QOR_REGISTER(MFParameterCst, DataExtension, "RidadudovaZavuzazUI", "MFparameter")
QOR_ANSWERS(MFParameterCst, QORIDimConstraint)
QOR_ANSWERS(MFParameterCst, QORIMMUIRestore)

static QORIDimVisualization_var ShapeOf(QORBaseUnknown* parameterFeature) {
  return QORISpecObject_var(parameterFeature)->GetFather();
}

QORTempDim& MFParameterCst::Renewed(int mode) {
  QORISpecAttrAccess_var access = GetImpl();
  QORIDimVisualization_var shape = ShapeOf(GetImpl());
  QORICkeParm_var parameter = access->GetSpecObject(QORKeySetMechMod::GetKeyMFparameterMAvalue(access));
  if (shape && parameter) {
    dimension.Update(shape, parameter, mode);
    Watch(first, dimension.GetRecord().element);
    Watch(second, dimension.GetRecord().secondElement);
  }
  return dimension;
}

void MFParameterCst::GetElements(const QORIContainer_var& container, int& count, QORBaseUnknown_var* elements) {
  count = 0;
  QORIDimVisualization_var shape = container ? ShapeOf(GetImpl()) : nullptr;
  if (!shape) return;
  QORIContainer_var in = container;
  shape->GetElementsWithContainer(GetValue(), elements[0], elements[1], elements[2], in);
  for (int i = 0; i < 3; ++i) count += bool(elements[i]);
}

int MFParameterCst::UpdateFlags(int& flags, int mask) {
  QORDimCstBase::UpdateFlags(flags, mask);
  flags |= QORCstDimCache::OfParameter;
  return 0;
}

// --- Events ---

int MFParameterCst::Restore() {
  const char* deletion = QORISpecEvents_var(GetImpl())->GetDestructionEventName();
  if (!IsSubscribed(qor::Unknown(this), GetImpl(), deletion))
    AddCallback(this, GetImpl(), deletion, &MFParameterCst::OnDeletion);
  return 0;
}

void MFParameterCst::OnDeletion(const char*, void*, QORNotification*, void*, long) {
  Watch(first, nullptr);
  Watch(second, nullptr);
  RemoveSubscriberCallbacks(qor::Unknown(this), GetImpl());
}

void MFParameterCst::Watch(Watched& watched, const QORBaseUnknown_var& value) {
  if (watched.value == value) return;
  if (QORIParmEvents_var former = watched.value) RemoveCallback(qor::Unknown(this), former, watched.subscription);
  watched.value = value;
  if (QORIParmEvents_var events = value)
    watched.subscription = AddCallback(this, events, events->GetValueEventName(), &MFParameterCst::OnValue);
}

void MFParameterCst::OnValue(const char*, void*, QORNotification*, void*, long) {
  QORModify change(GetImpl(), QORModify::ClassId());
  if (QORIModelEvents_var events = GetImpl()) events->Dispatch(change);
}
