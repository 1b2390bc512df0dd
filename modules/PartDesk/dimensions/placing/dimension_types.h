#pragma once
// The looks that constraints have as dimensions.
#include "PartDesk/dimensions/placing/QORCstDimType.h"

namespace qor {
// Which type the catalog gives to a constraint type such as "CstType_Distance"; null when it names none.
QORCstDimType* FindDimensionType(const QORString& constraintType);
double LineOffsetInForce(const QORCstDimOffsets& offsets, const QORDimMath& geometry);  // 0 stands for the default
}  // namespace qor

class QORCstDimError : public QORCstDimType {
  QOR_CLASS(QORCstDimError, QORCstDimType)
  QORDim_LineGP* MakeInit(QORCstDimCache& cache) const override;
};

// What most types with a value share: no frame, and one text for each way to show the value.
class QORCstDimValued : public QORCstDimType {
  QOR_CLASS(QORCstDimValued, QORCstDimType)

  QORString NLSKeyToString(bool flag) const override { return flag ? FirstValueKey() : SecondValueKey(); }

  virtual QORString FirstValueKey() const { return "Half_value"; }

  virtual QORString SecondValueKey() const { return "Full_value"; }

  int Border() const override { return 0; }

  void EvaluatePosition(QORCstDimCache& cache) const override { PlaceByStyle(cache); }
};

// --- Along a line ---

class QORCstDimDistance : public QORCstDimValued {
  QOR_CLASS(QORCstDimDistance, QORCstDimValued)

  QORString Name() const override { return "Distance"; }

  QORDim_LineGP* MakeInit(QORCstDimCache& cache) const override;
  void AdjustToExactPoint(QORCstDimCache& cache) const override;
  void EvaluatePositionDelta(const QORCstDimOffsets& offsets, QORCstDimCache& cache) const override;
};

class QORCstDimLength : public QORCstDimDistance {
  QOR_CLASS(QORCstDimLength, QORCstDimDistance)

  QORString Name() const override { return "Length"; }

  void AdjustToExactPoint(QORCstDimCache&) const override {}
};

class QORCstDimParallelLine : public QORCstDimDistance {
  QOR_CLASS(QORCstDimParallelLine, QORCstDimDistance)

  QORString Name() const override { return "Parallel"; }

  QORDim_LineGP* MakeInit(QORCstDimCache& cache) const override;
};

class QORCstDimParallel : public QORCstDimType {  // lines along an axis of their sketch have a look of their own
  QOR_CLASS(QORCstDimParallel, QORCstDimType)

  QORString Name() const override { return "Parallel"; }

  QORCstDimType* RealType(const QORIDimCst_var& constraint) override;
};

class QORCstDimTangency : public QORCstDimType {
  QOR_CLASS(QORCstDimTangency, QORCstDimType)

  QORString Name() const override { return "Tangency"; }

  bool IsManipulable(const QORIDimCst_var&) const override { return false; }

  QORDim_LineGP* MakeInit(QORCstDimCache& cache) const override;
  void EvaluatePosition(QORCstDimCache& cache) const override;
};

class QORCstDimChamfer : public QORCstDimType {
  QOR_CLASS(QORCstDimChamfer, QORCstDimType)

  QORString Name() const override { return "Chamfer"; }

  int Border() const override { return 0; }

  QORDim_LineGP* MakeInit(QORCstDimCache& cache) const override;
};

// --- Around a centre ---

class QORCstDimAngleBase : public QORCstDimValued {
  QOR_CLASS(QORCstDimAngleBase, QORCstDimValued)
  void GetRawPosition(QORCstDimCache& cache) const override;
  void EvaluatePositionDelta(const QORCstDimOffsets& offsets, QORCstDimCache& cache) const override;
  void ComputeCacheDrag(QORCstDimCache& cache, const QORMathPoint& point, QORCstDimOffsets& offsets,
                        int part) const override;

  virtual double AdjustOffset(double radius) const { return radius; }

  virtual bool HasSector() const { return true; }

  virtual int GetSectorCode(QORCstDimCache& cache) const;
  virtual double GetAngleValue(QORCstDimCache& cache) const;  // in radians
};

class QORCstDimAngle : public QORCstDimAngleBase {
  QOR_CLASS(QORCstDimAngle, QORCstDimAngleBase)

  QORString Name() const override { return "Angle"; }

  QORDim_LineGP* MakeInit(QORCstDimCache& cache) const override;
};

class QORCstDimAngleBiSector : public QORCstDimAngle {  // the sectors across from each other are one
  QOR_CLASS(QORCstDimAngleBiSector, QORCstDimAngle)

  int GetSectorCode(QORCstDimCache& cache) const override { return QORCstDimAngle::GetSectorCode(cache) & ~4; }
};

class QORCstDimAngleMonoSector : public QORCstDimAngle {
  QOR_CLASS(QORCstDimAngleMonoSector, QORCstDimAngle)

  int GetSectorCode(QORCstDimCache&) const override { return 0; }
};

class QORCstDimPerpendicular : public QORCstDimAngleBase {
  QOR_CLASS(QORCstDimPerpendicular, QORCstDimAngleBase)

  QORString Name() const override { return "Perpendicular"; }

  QORDim_LineGP* MakeInit(QORCstDimCache& cache) const override;
  void GetRawPosition(QORCstDimCache& cache) const override;

  void AdjustToExactPoint(QORCstDimCache&) const override {}

  bool IsManipulable(const QORIDimCst_var&) const override { return false; }

  double AdjustOffset(double) const override { return 0; }

  bool HasSector() const override { return false; }

  double GetAngleValue(QORCstDimCache&) const override { return QORPIBY2; }
};

// --- Radii, shown from the centre or across as diameters ---

class QORCstDimRadiusBase : public QORCstDimValued {
  QOR_CLASS(QORCstDimRadiusBase, QORCstDimValued)

  QORString FirstValueKey() const override { return "Radius_value"; }

  QORString SecondValueKey() const override { return "Diameter_value"; }

  int Border() const override { return 1; }

  double GetMagnitude(QORCstDimCache& cache) const override { return cache.GetDimensionFlag() ? 1 : 2; }
};

class QORCstDimRadius : public QORCstDimRadiusBase {
  QOR_CLASS(QORCstDimRadius, QORCstDimRadiusBase)

  QORString Name() const override { return "Radius"; }

  QORDim_LineGP* MakeInit(QORCstDimCache& cache) const override;
  void GetRawPosition(QORCstDimCache& cache) const override;

  void AdjustToExactPoint(QORCstDimCache&) const override {}

  void EvaluatePositionDelta(const QORCstDimOffsets& offsets, QORCstDimCache& cache) const override;
  void ComputeCacheDrag(QORCstDimCache& cache, const QORMathPoint& point, QORCstDimOffsets& offsets,
                        int part) const override;
  QORMathVector GetDeltaVector(QORCstDimCache& cache) const override;
};

class QORCstDimCylinderRadius : public QORCstDimRadiusBase {
  QOR_CLASS(QORCstDimCylinderRadius, QORCstDimRadiusBase)

  QORString Name() const override { return "Length"; }

  QORDim_LineGP* MakeInit(QORCstDimCache& cache) const override;
  void AdjustToExactPoint(QORCstDimCache& cache) const override;  // a diameter reaches to the other side
  void EvaluatePositionDelta(const QORCstDimOffsets& offsets, QORCstDimCache& cache) const override;
};

class QORCstDimEllipseRadius : public QORCstDimRadiusBase {
  QOR_CLASS(QORCstDimEllipseRadius, QORCstDimRadiusBase)

  explicit QORCstDimEllipseRadius(bool major = true) : major(major) {}

  QORString Name() const override { return major ? "MajorRadius" : "MinorRadius"; }

  QORDim_LineGP* MakeInit(QORCstDimCache& cache) const override;
  void GetRawPosition(QORCstDimCache& cache) const override;

  void AdjustToExactPoint(QORCstDimCache&) const override {}

  void EvaluatePositionDelta(const QORCstDimOffsets& offsets, QORCstDimCache& cache) const override;

 private:
  bool major;
};

// --- Icons at the elements ---

class QORCstDimIconicBase : public QORCstDimType {
  QOR_CLASS(QORCstDimIconicBase, QORCstDimType)

  explicit QORCstDimIconicBase(const QORString& icon = "") : icon(icon) {}

  QORString Name() const override { return icon; }

  int HasIconicLook() const override { return 1; }

  QORDim_LineGP* MakeInit(QORCstDimCache& cache) const override;
  void GetRawPosition(QORCstDimCache& cache) const override;

  void EvaluatePosition(QORCstDimCache& cache) const override { GetRawPosition(cache); }

  void ComputeCacheDrag(QORCstDimCache& cache, const QORMathPoint& point, QORCstDimOffsets& offsets,
                        int part) const override;

 protected:
  virtual void AddMore(QORDim_LineGP&, QORCstDimCache&) const {}

  QORString icon;
};

class QORCstDimIconicTwoElements : public QORCstDimIconicBase {
  QOR_CLASS(QORCstDimIconicTwoElements, QORCstDimIconicBase)
  using QORCstDimIconicBase::QORCstDimIconicBase;
};

class QORCstDimIconicNElements : public QORCstDimIconicBase {
  QOR_CLASS(QORCstDimIconicNElements, QORCstDimIconicBase)
  using QORCstDimIconicBase::QORCstDimIconicBase;

 protected:
  void AddMore(QORDim_LineGP& line, QORCstDimCache& cache) const override;
};

class QORCstDimIconicOneElement : public QORCstDimIconicBase {
  QOR_CLASS(QORCstDimIconicOneElement, QORCstDimIconicBase)
  using QORCstDimIconicBase::QORCstDimIconicBase;
  void GetRawPosition(QORCstDimCache& cache) const override;
};

class QORCstDimConcentric : public QORCstDimIconicBase {
  QOR_CLASS(QORCstDimConcentric, QORCstDimIconicBase)
  using QORCstDimIconicBase::QORCstDimIconicBase;

 protected:
  void AddMore(QORDim_LineGP& line, QORCstDimCache& cache) const override;
};
