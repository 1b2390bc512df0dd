// The solver access of constraint features: value, mode and attributes come from the feature.
#include "NumKit/QORMathVector.h"
#include "PartFacets/constraint_vocabulary.h"
#include "PartKernel/interfaces/QORICst.h"
#include "PartKernel/solving/blocs/solve_state.h"
#include "PartKernel/solving/loading/QORCppLoadInSolver.h"
#include "PartKernel/solving/services/QORMfStatic.h"
#include "PartKernel/solving/services/constraint_geometry.h"
#include "features/QORISpecObject.h"
#include "knowledge/QORICkeInst.h"
#include "knowledge/QORICkeParm.h"
#include "products/QORIPrdTurnWatch.h"
#include "system/errors.h"

class QORMfCstSolverAccessExt : public qor::Answers<QORCppLoadInSolver, QORIPrdTurnWatch> {
  QOR_CLASS(QORMfCstSolverAccessExt, QORCppLoadInSolver)

  int GetRealValue(double* value) override {
    *value = Constraint()->GetRealValue();
    return 0;
  }

  int SetRealValue(double value) override {
    Constraint()->SetRealValue(value);
    return 0;
  }

  int GetValue(QORICkeParm_var& value) override {
    value = Constraint()->GetValue();
    return 0;
  }

  int SetValue(QORICkeParm_var value) override {
    Constraint()->SetValue(value);
    return 0;
  }

  int GetMode(QORUnicodeString& mode) override {
    mode = Constraint()->GetCstMode();
    return 0;
  }

  int GetOrientation(int* orientation) override;
  int GetParallelism(int* parallelism) override;
  int GetSide(int* side) override;
  int GetRefAxis(int* axis) override;

  int GetHinge(double* x, double* y, double* z) override;
  int SetHinge(double x, double y, double z) override;
  int GetLastSense() override;
  void SetLastSense(int sense) override;
  int GetLastTurned() override;
  void ForgetTurned() override;

  bool HasHeld() override { return QORISpecObject_var(GetImpl())->GetUpdateStamp() > 0; }

  void BeforeTurn(const QORBaseUnknown_var& connector) override;

 private:
  struct Meaning {
    const QORUnicodeString& value;
    int code;
  };

  QORICst_var Constraint() const { return GetImpl(); }

  int Read(const QORUnicodeString& attribute, std::initializer_list<Meaning> meanings, int* code) const;
};
QOR_REGISTER(QORMfCstSolverAccessExt, DataExtension, "RidadudovaZavuzaz", "Constraint")
QOR_ANSWERS(QORMfCstSolverAccessExt, QORISolverAccess)
QOR_ANSWERS(QORMfCstSolverAccessExt, QORILoadForUpdate)
QOR_ANSWERS(QORMfCstSolverAccessExt, QORIPrdTurnWatch)

// 0 without the attribute. A value that is not listed, "undefined" for example, leaves the code as the caller set it.
int QORMfCstSolverAccessExt::Read(const QORUnicodeString& attribute, std::initializer_list<Meaning> meanings,
                                  int* code) const {
  QORICkeParm_var parameter = Constraint()->GetCstAttr(attribute);
  if (!parameter) *code = 0;
  QORUnicodeString value = parameter ? parameter->Value()->AsText() : QORUnicodeString();
  for (const Meaning& meaning : meanings)
    if (value == meaning.value) *code = meaning.code;
  return 0;
}

int QORMfCstSolverAccessExt::GetOrientation(int* orientation) {
  return Read(QORCstAttr_Orientation, {{QORCstVal_Orient_Same, 1}, {QORCstVal_Orient_Opposite, -1}}, orientation);
}

int QORMfCstSolverAccessExt::GetParallelism(int* parallelism) {
  return Read(QORCstAttr_Parallelism,
              {{QORCstVal_Parallelism_NoParallel, CstParallelism::NoParallel},
               {QORCstVal_Parallelism_Same, CstParallelism::Same},
               {QORCstVal_Parallelism_Opposite, CstParallelism::Opposite}},
              parallelism);
}

int QORMfCstSolverAccessExt::GetSide(int* side) {
  return Read(QORCstAttr_Side,
              {{QORCstVal_Side_Positive, CstSide::Positive},
               {QORCstVal_Side_Signed_FromValue, CstSide::FromValue},
               {QORCstVal_Side_Signed_FromOppositeValue, CstSide::FromOppositeValue},
               {QORCstVal_Side_Negative, CstSide::Negative}},
              side);
}

int QORMfCstSolverAccessExt::GetRefAxis(int* axis) {
  return Read(QORCstAttr_RefAxis, {{QORCstVal_RefAxis_1, 1}, {QORCstVal_RefAxis_2, 2}, {QORCstVal_RefAxis_3, 3}}, axis);
}

int QORMfCstSolverAccessExt::GetHinge(double* x, double* y, double* z) {
  QORISpecAttribute_var hinge = QORISpecObject_var(GetImpl())->GetAttribute("hinge");
  if (!hinge || hinge->Size() < 3) return E_FAIL;
  *x = hinge->GetDouble(1);
  *y = hinge->GetDouble(2);
  *z = hinge->GetDouble(3);
  return 0;
}

int QORMfCstSolverAccessExt::SetHinge(double x, double y, double z) {
  TracedCall call("SetHinge", x, y, z);
  QORISpecAttribute_var hinge = QORISpecObject_var(GetImpl())->AddAttribute("hinge", tk_list, tk_double, sp_NEUTRAL);
  if (!hinge) return E_FAIL;
  int position = 0;
  for (double number : {x, y, z}) hinge->SetDouble(number, ++position);
  return 0;
}

int QORMfCstSolverAccessExt::GetLastSense() {
  QORISpecAttribute_var sense = QORISpecObject_var(GetImpl())->GetAttribute("lastSense");
  return sense ? sense->GetInteger() : 0;
}

// Most axes look the same way: only others, and those that once did otherwise, need an attribute.
void QORMfCstSolverAccessExt::SetLastSense(int sense) {
  QORISpecObject_var constraint = GetImpl();
  if (sense == (GetLastSense() < 0 ? -1 : 1)) return;
  constraint->AddAttribute("lastSense", tk_integer, sp_NEUTRAL)->SetInteger(sense);
}

// Of a line or cylinder; 0 for others, and for one that is lost.
static QORMathVector AxisOf(const QORBaseUnknown_var& element) {
  double numbers[6] = {};
  Flush(qor::Guard([&] {
    const QORBaseUnknown_var positioned = QORFGetPositionedObject(element);
    const QORFeatureType kind = KindOfElement(positioned);
    if (kind == QORFeatureType_Line || kind == QORFeatureType_Cylinder) QORFGetBlocMath(positioned, kind, numbers);
  }));
  return QORMathVector(numbers + 3);
}

int QORMfCstSolverAccessExt::GetLastTurned() {
  QORISpecAttribute_var turned = QORISpecObject_var(GetImpl())->GetAttribute("lastTurned");
  return turned ? turned->GetInteger() : 0;
}

void QORMfCstSolverAccessExt::ForgetTurned() {
  if (GetLastTurned()) QORISpecObject_var(GetImpl())->GetAttribute("lastTurned")->SetInteger(0);
}

// Since they were solved, people may have turned one of the elements round. Axes that only pass by each other on the
// way of a drag do not count. What the solver turns follows what people did.
void QORMfCstSolverAccessExt::BeforeTurn(const QORBaseUnknown_var& connector) {
  const QORMathVector first = AxisOf(Constraint()->GetElement1()), second = AxisOf(Constraint()->GetElement2());
  const int turned = connector == Constraint()->GetElement1() ? 1 : 2;
  const double cosine = first * second;
  if (turned != GetLastTurned() && std::abs(cosine) > 1 - 1e-9) SetLastSense(cosine < 0 ? -1 : 1);
  if (BlocSolve::solving || first.Norm() == 0 || second.Norm() == 0 || turned == GetLastTurned()) return;
  QORISpecObject_var(GetImpl())->AddAttribute("lastTurned", tk_integer, sp_NEUTRAL)->SetInteger(turned);
}
