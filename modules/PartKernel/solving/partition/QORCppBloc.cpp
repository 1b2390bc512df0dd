// Blocs into which a part is split for the time of a solve. They store nothing: what is asked of one goes to the
// element that it was made for.
#include "PartKernel/interfaces/QORIAncestry.h"
#include "PartKernel/interfaces/QORIBlocFactory.h"
#include "PartKernel/interfaces/QORICst.h"
#include "PartKernel/interfaces/QORIOutsideContext.h"
#include "PartKernel/solving/partition/QORMfPartition.h"
#include "PartKernel/solving/partition/partition_table.h"
#include "features/LifeCycleObject.h"
#include "features/QORISpecObject.h"
#include "products/QORIMove.h"
#include "system/errors.h"

class QORCppBloc
    : public qor::Answers<qor::Object, QORIBloc, QORIAncestry, QORIMove, QORIOutsideContext, LifeCycleObject> {
  QOR_CLASS(QORCppBloc, QORBaseUnknown)
  using Objects = QORListValQORBaseUnknown_var;

  void remove(int) override { Release(); }

  // Constraints and blocs: it has none.
  void AddCst(QORICst_var) override {}

  Objects ListCsts() override { return {}; }

  Objects ListInternalCsts() override { return {}; }

  Objects ListExternalCsts(Objects&, QORBaseUnknown_var) override { return {}; }

  void AddBloc(QORIBloc_var) override {}

  Objects ListBlocs() override { return {}; }

  Objects ListInternalBlocs() override { return {}; }

  void UnsetFatherBloc() override {}

  int Solve(QORListValQORICst_var&, QORIDomain_var) override { return 0; }

  int Solve(QORIDomain_var) override { return 0; }

  void ListConnectedCsts(Objects&, Objects&) const override {}

  void ListConnectedDrivingCsts(Objects&, Objects&) const override {}

  Objects GetCstsOnElement(Objects&, const QORBaseUnknown_var&) override { return {}; }

  Objects GetCstsOnElement(int, Objects&, const QORBaseUnknown_var&) override { return {}; }

  Objects GetCstsOnElement(const QORUnicodeString&, Objects&, const QORBaseUnknown_var&) override { return {}; }

  Objects GetCstsOnElement(const QORUnicodeString&, int, Objects&, const QORBaseUnknown_var&) override { return {}; }

  QORBlocRigid IsRigid() override { return QORBlocRigid_Rigid; }

  void SetRigid(QORBlocRigid) override {}

  // States and place: those of the element.
  QORBlocFix IsFixed() override;
  void SetFixed(QORBlocFix state) override;
  QORIBloc_var GetFatherBloc() override;
  Objects ListFatherBlocs() override;
  void Move(const QORMathTransformation& motion) override;

  Objects GetMovable() override { return {qor::Unknown(this)}; }

  Objects GetAncestry() const override;
  HRESULT IsOutsideContext() override;

 private:
  QORBaseUnknown_var Element() const { return QORMfPartitionFindBloc(GetImpl()).element; }
};
QOR_REGISTER(QORCppBloc, Implementation, "RidadudovaZavuzaz")
QOR_ANSWERS(QORCppBloc, QORIBloc)
QOR_ANSWERS(QORCppBloc, QORIAncestry)
QOR_ANSWERS(QORCppBloc, QORIMove)
QOR_ANSWERS(QORCppBloc, QORIOutsideContext)
QOR_ANSWERS(QORCppBloc, LifeCycleObject)

QORBlocFix QORCppBloc::IsFixed() {
  QORIBloc_var element = Element();
  return element ? element->IsFixed() : Unfixed;
}

void QORCppBloc::SetFixed(QORBlocFix state) {
  if (QORIBloc_var element = Element()) element->SetFixed(state);
}

QORIBloc_var QORCppBloc::GetFatherBloc() {
  QORIBloc_var element = Element();
  return element ? element->GetFatherBloc() : nullptr;
}

QORCppBloc::Objects QORCppBloc::ListFatherBlocs() {
  QORIBloc_var element = Element();
  return element ? element->ListFatherBlocs() : Objects();
}

void QORCppBloc::Move(const QORMathTransformation& motion) {
  if (QORIMove_var element = Element()) element->Move(motion);
}

// The part's own geometry comes first and is carried by nothing. The part tells the ancestry of the current bloc.
QORCppBloc::Objects QORCppBloc::GetAncestry() const {
  PartitionedBloc found = QORMfPartitionFindBloc(GetImpl());
  QORIAncestry_var element = found.followsSibling ? found.element : nullptr;
  if (!element) return {};
  QORMfPartitionSetCurrentBloc(GetImpl());
  Objects ancestry;
  QORError* error = qor::Guard([&] { ancestry = element->GetAncestry(); });
  QORMfPartitionSetCurrentBloc(nullptr);
  if (error) qor::Raise(error);
  return ancestry;
}

HRESULT QORCppBloc::IsOutsideContext() {
  QORIOutsideContext_var element = Element();
  return element ? element->IsOutsideContext() : E_FAIL;
}

// A bloc of a partition is not split any further.
class QORCppBlocPartitionExt : public QORMfPartition {
  QOR_CLASS(QORCppBlocPartitionExt, QORMfPartition)

  HRESULT GetPartition(QORBaseUnknown_var, QORListValQORIBloc_var& found) override {
    found.RemoveAll();
    return S_OK;
  }

  HRESULT GetPartitionOfElement(QORBaseUnknown_var, QORIBloc_var& bloc) override {
    bloc = nullptr;
    return S_OK;
  }

  HRESULT ResetPartition() override { return S_OK; }

  int IsAPartition(QORIBloc_var& sourceBloc, QORBaseUnknown_var& element) override {
    PartitionedBloc found = QORMfPartitionFindBloc(GetImpl());
    sourceBloc = found.owner;
    element = found.element;
    return bool(found.owner);
  }
};
QOR_REGISTER(QORCppBlocPartitionExt, DataExtension, "RidadudovaZavuzaz", "QORCppBloc")
QOR_ANSWERS(QORCppBlocPartitionExt, QORIPartition)

class QORCppBlocFactory : public qor::Answers<qor::Object, QORIBlocFactory> {
  QOR_CLASS(QORCppBlocFactory, QORBaseUnknown)

  QORIBloc_var CreateBloc() override { return qor::Take(qor::Unknown(new QORCppBloc)); }
};
QOR_REGISTER(QORCppBlocFactory, DataExtension, "RidadudovaZavuzaz", "MechanicalFeature", "ASMPRODUCT")
QOR_ANSWERS(QORCppBlocFactory, QORIBlocFactory)
