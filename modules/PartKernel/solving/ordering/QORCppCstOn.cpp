#include "PartKernel/solving/ordering/QORCppCstOn.h"

#include "PartFacets/constraint_vocabulary.h"
#include "PartFacets/interfaces/QORISlidingSketch.h"
#include "PartKernel/interfaces/QORICstFactory.h"
#include "PartKernel/solving/loading/QORCppLoadInSolver.h"
#include "PartKernel/solving/services/QORMfStatic.h"
#include "features/QORISpecObject.h"
#include "knowledge/outside/QORISketch.h"
#include "knowledge/outside/QORISketchElement.h"
#include "products/QORIMove.h"

QOR_REGISTER(QORCppCstOn, Implementation, "RidadudovaZavuzaz")

using Objects = QORListValQORBaseUnknown_var;

Objects QORCppCstOn::GetBloc1() const { return qor::MovablesOf(elements[0]); }

void QORCppCstOn::SlideSketch() {
  TracedCall call("SlideSketch", elements[1]);
  QORISketchElement_var axis = elements[1];
  if (axis) sketch = axis->GetSketch(QORISketch::ClassId());
  if (QORISlidingSketch_var sliding = sketch) {
    slides = true;
    sliding->BeginSliding();
  }
  blocs2 = {sketch};
}

void QORCppCstOn::ReleaseSlidingSketch() {
  if (!slides) return;
  slides = false;
  if (QORISlidingSketch_var sliding = sketch) sliding->EndSliding();
  sketch = nullptr;
}

// --- How they are loaded into the solver ---

class QORCppCstSolverAccessExt : public QORCppLoadInSolver {
  QOR_CLASS(QORCppCstSolverAccessExt, QORCppLoadInSolver)

  QORCppCstSolverAccessExt() {
    QORICst_var constraint = GetImpl();
    if (!constraint) return;
    SetElements(constraint->GetElements());
    SetCstType(constraint->GetCstType());
  }

  int GetOrientation(int* value) override { return Give(orientation, value); }

  int SetOrientation(int value) override { return Keep("SetOrientation", orientation, value); }

  int GetSide(int* value) override { return Give(side, value); }

  int SetSide(int value) override { return Keep("SetSide", side, value); }

  int GetParallelism(int* value) override { return Give(parallelism, value); }

  int SetParallelism(int value) override { return Keep("SetParallelism", parallelism, value); }

 private:
  static int Give(int own, int* value) {
    *value = own;
    return 0;
  }

  static int Keep(const char* name, int& own, int value) {
    TracedCall call(name, value);
    own = value;
    call.End(value);
    return 0;
  }

  int orientation = 0, side = 0, parallelism = 0;
};
QOR_REGISTER(QORCppCstSolverAccessExt, DataExtension, "RidadudovaZavuzaz", "QORCppCst")
QOR_ANSWERS(QORCppCstSolverAccessExt, QORISolverAccess)

class QORCppCstOnSolverAccessExt : public QORCppLoadInSolver {
  QOR_CLASS(QORCppCstOnSolverAccessExt, QORCppLoadInSolver)

  QORCppCstOnSolverAccessExt() {
    QORMfStatic::TraceCst("Constructeur QORCppCstOnSolverAccessExt", 0);
    QORICst_var constraint = GetImpl();
    if (!constraint) return;
    SetElements(constraint->GetElements());
    SetCstType(constraint->GetCstType());
  }

  ~QORCppCstOnSolverAccessExt() override { QORMfStatic::TraceCst("Destructeur QORCppCstOnSolverAccessExt", 0); }

  int GetRealValue(double* value) override {
    *value = 0;
    return 0;
  }

  int GetMode(QORUnicodeString& mode) override {
    mode = QORCstVal_Mode_Constrained;
    return 0;
  }

  int GetOrientation(int* value) override {
    *value = 0;
    return 0;
  }

  int GetAuxiliary(int* value) override {
    *value = 0;
    return 0;
  }
};
QOR_REGISTER(QORCppCstOnSolverAccessExt, DataExtension, "RidadudovaZavuzaz", "QORCppCstOn")
QOR_ANSWERS(QORCppCstOnSolverAccessExt, QORISolverAccess)
QOR_ANSWERS(QORCppCstOnSolverAccessExt, QORILoadForUpdate)

// --- Factory ---

static QORICst_var Hand(QORCppCst* made) { return qor::Take(qor::Unknown(made)); }

class QORCppCstFactory : public qor::Answers<qor::Object, QORICstFactory> {
  QOR_CLASS(QORCppCstFactory, QORBaseUnknown)
  using Element = const QORBaseUnknown_var&;

  QORICst_var CreateStdConstraint(int, Element element1, Element element2, Element element3, double,
                                  QORUnicodeString) override {
    return Hand(new QORCppCstToValid(element1, element2, element3));
  }

  QORICst_var CreateStdConstraint(int, Element support, Element axis, double, QORUnicodeString) override {
    auto* on = new QORCppCstOn(support, axis);
    QORICst_var held = Hand(on);
    on->SlideSketch();
    return held;
  }

  QORICst_var CreateStdConstraint(int type, Element element, double, QORUnicodeString) override {
    return Hand(new QORCppCst(type, element));
  }

  QORICst_var CreateUserConstraint(Element, Element element1, Element element2, double, QORUnicodeString) override {
    return Hand(new QORCppCstOn(element1, element2));
  }

  // Nothing else can be made without a document.
  QORICst_var CreateConstraint(int, Element, Element, const QORICkeParm_var&, QORUnicodeString) override {
    return nullptr;
  }

  QORICst_var CreateUserConstraint(Element, Element, Element, Element, double, QORUnicodeString) override {
    return nullptr;
  }

  QORICst_var CreateUserConstraint(Element, Element, Element, Element, const QORICkeParm_var&,
                                   QORUnicodeString) override {
    return nullptr;
  }

  QORICst_var CreateUserConstraint(Element, Element, Element, const QORICkeParm_var&, QORUnicodeString) override {
    return nullptr;
  }

  QORICst_var CreateUserConstraint(Element, Element, double, QORUnicodeString) override { return nullptr; }

  QORICst_var CreateUserConstraint(Element, Element, const QORICkeParm_var&, QORUnicodeString) override {
    return nullptr;
  }

  QORICst_var CreatePossibleConstraint(const QORMfPossibleCst*, QORUnicodeString) override { return nullptr; }

  QORIBloc_var BuildBloc(QORBaseUnknown_var) override { return nullptr; }

  QORIBloc_var BuildBlocAncestry(QORBaseUnknown_var) override { return nullptr; }

  QORIBloc_var BuildBlocs(int, QORBaseUnknown_var, QORBaseUnknown_var, QORBaseUnknown_var, QORIBloc_var&, QORIBloc_var&,
                          QORIBloc_var&) override {
    return nullptr;
  }
};
QOR_REGISTER(QORCppCstFactory, DataExtension, "RidadudovaZavuzaz", "MechanicalFeature", "ASMPRODUCT")
QOR_ANSWERS(QORCppCstFactory, QORICstFactory)
