#include "PartKernel/constraints/dimensions/QORDimSolution.h"

#include "PartKernel/interfaces/constraint_codes.h"
#include "features/QORISpecObject.h"
#include "knowledge/QORICkeInst.h"
#include "knowledge/QORICkeParm.h"

QORDimSolution::QORDimSolution(const QORDimSolution& other) : container(other.container), context(other.context) {
  for (auto& record : other.records) QORDimSolution::AddDimMath(*record);
}

// One record as displays take it. It lives on without the solution. Records without a dimension answer nothing.
class QORDimVolatileRepresentation : public qor::Answers<qor::Object, QORIDimRepresentation> {
  QOR_CLASS(QORDimVolatileRepresentation, QORBaseUnknown)
  QORDimVolatileRepresentation() = default;

  explicit QORDimVolatileRepresentation(const QORDimMath& record) : record(record) {}

  QORIDimCst_var GetDimCst() override {
    QORIDimCst_var dimension;
    QORBaseUnknown_var element1, element2, element3;
    record.GetElements(dimension, element1, element2, element3);
    return dimension;
  }

  int GetElements(QORIContainer_var container, QORBaseUnknown_var& element1, QORBaseUnknown_var& element2,
                  QORBaseUnknown_var& element3) override {
    if (QORIDimCst_var dimension = GetDimCst()) dimension->GetElements(container, element1, element2, element3);
    return 0;
  }

  QORUnicodeString GetCstMode() override {
    QORIDimCst_var dimension = GetDimCst();
    return dimension ? dimension->GetCstMode() : QORUnicodeString();
  }

  int GetCstType() override {
    QORIDimCst_var dimension = GetDimCst();
    return dimension ? dimension->GetCstType() : 0;
  }

  int ReadStatus() override {
    QORIDimCst_var dimension = GetDimCst();
    return dimension ? dimension->ReadStatus() : int(CstStatus_ERROR);
  }

  QORMathPlane GetPlane() override { return QORMathPlane(record.centre, record.axis); }

  int GetRealValue(int, double& value) override {
    QORIDimCst_var dimension = GetDimCst();
    QORICkeParm_var parameter = dimension ? dimension->GetValue() : nullptr;
    if (parameter) value = parameter->Value()->AsReal();
    return 0;
  }

  int GetElementList(int, QORListValQORBaseUnknown_var& elements) override {
    QORIDimCst_var dimension;
    QORBaseUnknown_var all[3];
    record.GetElements(dimension, all[0], all[1], all[2]);
    for (const QORBaseUnknown_var& element : all)
      if (element) elements.Append(element);
    return 0;
  }

  QORDimMath& GetDimMath(int, QORDimMath& math) override { return math = record; }

  int IsVolatile() override { return 1; }

  void ReservedRepresentationOperation(int) override {}

  int IsPersistent() override { return 0; }

  int ReservedRepresentationQuery(int) override { return 0; }

 private:
  QORDimMath record;
};
QOR_REGISTER(QORDimVolatileRepresentation, Implementation, "RidadudovaZavuzaz", "QORDimMath")
QOR_ANSWERS(QORDimVolatileRepresentation, QORIDimRepresentation)

void QORDimSolution::GetDimRepresentation(int index, QORIDimRepresentation_var& representation) const {
  representation = qor::Take(qor::Unknown(new QORDimVolatileRepresentation(GetDimMath(index))));
}
