#include "PartDesk/dimensions/providing/QORTempDim.h"

#include "NumKit/QORMathConstants.h"
#include "PartDesk/dimensions/drawing/QORCstDimRep.h"
#include "PartDesk/dimensions/placing/QORDimLineStyle.h"
#include "PartFacets/interfaces/QORIDimTextStyle.h"
#include "PartFacets/interfaces/QORIDimVisualization.h"
#include "knowledge/QORICkeInst.h"

QOR_REGISTER(QORTempDim, Implementation, "RidadudovaZavuzazUI", "QORNull")
QOR_ANSWERS(QORTempDim, QORIDimConstraint)

QORICkeParm_var* QORTempDim::ListValues(int& count) {
  auto* values = new QORICkeParm_var[2]{record.element, record.secondElement};
  count = bool(values[0]) + bool(values[1]);
  return values;
}

int QORTempDim::ComputeDimMath(QORDimMath& math, bool) {
  math = geometry;
  return 0;
}

int QORTempDim::SetDimMath(const QORDimMath& math) {
  geometry = math;
  return 0;
}

int QORTempDim::SetTempCst(const QORDimTempCst& newRecord) {
  record = newRecord;
  FollowType();
  return 0;
}

int QORTempDim::SetValues(int count, const QORISpecObject_var* values) {
  if (count >= 1) record.element = values[0];
  if (count >= 2) record.secondElement = values[1];
  return 0;
}

void QORTempDim::FollowType() {
  QORICkeParm_var value = record.element;
  if (record.type == CstType_Angle && value && value->Value()->AsReal() > QORPI) geometry.layout.reserved = 0;
  if (record.type == CstType_Radius) geometry.layout.keepsBisector = 1;
  type = QORCstDimType::GetCstDimType(record.type);
}

void QORTempDim::Update(const QORIDimVisualization_var& visualization, QORICkeParm_var parameter, int mode) {
  if (QORCstDimRep::IsBatch()) return;  // what is dragged stands where the mouse has it
  QORISpecObject_var feature = visualization;
  if (mode & Cached && feature && feature->GetFather()) {
    int built = feature->GetUpdateStamp();
    if (built == stamp) return;
    stamp = built;
  }
  visualization->GetQuickTempDimension(parameter, record, geometry, mode);
  FollowType();
}

// --- Previews ---

// The constraint holds its style, the style only knows it: else neither would ever go.
class QORVolatileStyle : public qor::Answers<QORDimLineStyle, QORIDimDimensionStyle, QORIDimTextStyle> {
  QOR_CLASS(QORVolatileStyle, QORDimStyle)
  static constexpr bool CreatedByName = false;

  explicit QORVolatileStyle(QORIDimCst* constraint) : constraint(constraint) {}

  void Forget() { constraint = nullptr; }

  QORIDimLineStyle_var GetLineStyle() override { return GetImpl(); }

  QORIDimLineStyle_var GetSecondLineStyle() override { return GetImpl(); }

  QORIDimLineStyle_var GetThirdLineStyle() override { return GetImpl(); }

  QORIDimTextStyle_var GetTextStyle() override { return GetImpl(); }

  QORIDimTextStyle_var GetSecondTextStyle() override { return GetImpl(); }

  QORIDimCst_var GetDimCst() override { return constraint; }

  double GetVerticalOffset() override { return 10; }

  void GetTextOffsets(double& center, double& verticalCallout) override {
    center = 0;
    verticalCallout = 0;
  }

 private:
  QORIDimCst* constraint;
};
QOR_REGISTER(QORVolatileStyle, Implementation, "RidadudovaZavuzazUI", "QORNull")
QOR_ANSWERS(QORVolatileStyle, QORIDimStyle)
QOR_ANSWERS(QORVolatileStyle, QORIDimDimensionStyle)
QOR_ANSWERS(QORVolatileStyle, QORIDimTextStyle)
QOR_ANSWERS(QORVolatileStyle, QORIDimLineStyle)

class QORVolatileConstraint : public QORTempDim {
  QOR_CLASS(QORVolatileConstraint, QORTempDim)
  static constexpr bool CreatedByName = false;

  QORVolatileConstraint() : own(new QORVolatileStyle(this)) { style = qor::Take(qor::Unknown(own)); }

  ~QORVolatileConstraint() override { own->Forget(); }

 private:
  QORVolatileStyle* own;  // what the style handle keeps
};
QOR_REGISTER(QORVolatileConstraint, Implementation, "RidadudovaZavuzazUI", "QORNull")

QORCstDimRep* QORCstDimRep::BuildVolatileRep(const QORDimTempCst& constraint, const QORDimMath& geometry) {
  QORIDimConstraint_var made = qor::Take(qor::Unknown(new QORVolatileConstraint));
  made->SetDimMath(geometry);
  made->SetTempCst(constraint);
  return Build(made, 0);
}
