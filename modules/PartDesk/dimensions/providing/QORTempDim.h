#pragma once
// A dimension that is only in memory: that of a parameter, or of a constraint that is still being made.
#include "PartDesk/dimensions/placing/QORDimCstBase.h"
#include "PartKernel/constraints/dimensions/QORDimTempCst.h"
#include "knowledge/QORICkeParm.h"

QOR_DECLARE(QORIDimVisualization)

class QORTempDim : public QORDimCstBase<QORIDimConstraint> {
  QOR_CLASS(QORTempDim, QORBaseUnknown)
  using QORDimCstBase::GetElements;

  // Bit 0 of a mode leaves the dimension alone as long as its feature was not built again.
  enum UpdateMode { Cached = 1, Always = 2 };

  void Update(const QORIDimVisualization_var& visualization, QORICkeParm_var parameter, int mode);

  const QORDimTempCst& GetRecord() const { return record; }

  int GetCstType() override { return record.type; }

  QORUnicodeString GetCstMode() override { return record.mode; }

  QORICkeParm_var GetValue() override { return record.element; }

  int ReadStatus() override { return record.status; }

  void GetElements(const QORIContainer_var&, int& count, QORBaseUnknown_var*) override { count = 0; }

  bool GetDimensionFlag() override { return record.isDimension; }

  QORCstDimType* GetDimBehavior() override { return type; }

  int GetSector() override { return record.GetSector(); }

  QORICkeParm_var* ListValues(int& count) override;

  void SetSector(int) override {}

  bool IsPreview() override { return record.GetPreview(); }

  QORIDimDimensionStyle_var GetDimensionStyle() override { return style; }

  int ComputeDimMath(QORDimMath& math, bool) override;

  int SetFlags(int) override { return 0; }

  int SetDimMath(const QORDimMath& math) override;
  int SetTempCst(const QORDimTempCst& newRecord) override;

  int SetValue(double) override { return 0; }

  int SetValues(int count, const QORISpecObject_var* values) override;

 protected:
  QORIDimDimensionStyle_var style;

 private:
  void FollowType();

  QORDimTempCst record;
  QORDimMath geometry;
  QORCstDimType* type = QORCstDimType::Error();
  int stamp = -1;  // of the feature, when it was asked last
};
