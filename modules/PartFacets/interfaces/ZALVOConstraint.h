#pragma once
// One constraint.
#include "PartFacets/interfaces/constraint_script_codes.h"
#include "scripting/ZALVOBase.h"

QOR_DECLARE(ZALVODimension)
QOR_DECLARE(ZALVOReference)

class ZALVOConstraint : public virtual ZALVOBase {
  QOR_INTERFACE(ZALVOConstraint, ZALVOBase, "cac0042a-6bd0-11d1-a280-0000f87546fd", "MecModInterfaces")
  static constexpr const char* Alias = "Constraint";  // its name in scripts
  virtual HRESULT get_Type(QorConstraintType& type) = 0;
  virtual HRESULT get_Dimension(ZALVODimension*& dimension) = 0;
  virtual HRESULT get_Mode(QorConstraintMode& mode) = 0;
  virtual HRESULT put_Mode(QorConstraintMode mode) = 0;
  virtual HRESULT get_Side(QorConstraintSide& side) = 0;
  virtual HRESULT put_Side(QorConstraintSide side) = 0;
  virtual HRESULT get_Orientation(QorConstraintOrientation& orientation) = 0;
  virtual HRESULT put_Orientation(QorConstraintOrientation orientation) = 0;
  virtual HRESULT get_DistanceConfig(QorConstraintDistConfig& configuration) = 0;
  virtual HRESULT put_DistanceConfig(QorConstraintDistConfig configuration) = 0;
  virtual HRESULT get_DistanceDirection(QorConstraintDistDirection& direction) = 0;
  virtual HRESULT put_DistanceDirection(QorConstraintDistDirection direction) = 0;
  virtual HRESULT get_AngleSector(QorConstraintAngleSector& sector) = 0;
  virtual HRESULT put_AngleSector(QorConstraintAngleSector sector) = 0;
  virtual HRESULT get_ReferenceAxis(QorConstraintRefAxis& axis) = 0;
  virtual HRESULT put_ReferenceAxis(QorConstraintRefAxis axis) = 0;
  virtual HRESULT get_ReferenceType(QorConstraintRefType& type) = 0;
  virtual HRESULT put_ReferenceType(QorConstraintRefType type) = 0;
  virtual HRESULT get_Status(QorConstraintStatus& status) = 0;

  virtual HRESULT GetConstraintVisuLocation(SAFEARRAY& first, SAFEARRAY& second) = 0;
  virtual HRESULT SetConstraintVisuLocation(double x, double y, double z) = 0;
  virtual HRESULT GetConstraintElement(long number, ZALVOReference*& element) = 0;  // number: 1 to 3
  virtual HRESULT SetConstraintElement(long number, ZALVOReference* element) = 0;

  virtual HRESULT Deactivate() = 0;
  virtual HRESULT Activate() = 0;
  virtual HRESULT IsInactive(unsigned char& flag) = 0;
};
QOR_HANDLE(ZALVOConstraint)
