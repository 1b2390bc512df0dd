#pragma once
// A constraint in scripts, of a part or of a sketch.
#include <functional>

#include "PartFacets/interfaces/ZALVOConstraint.h"
#include "PartKernel/interfaces/constraint_codes.h"
#include "scripting/QORBaseObject.h"
#include "scripting/QORIGenTrac.h"

QOR_DECLARE(QORICst)

class QORMmCstExt : public qor::Answers<QORBaseObject, ZALVOConstraint, QORIGenTrac> {
  QOR_CLASS(QORMmCstExt, QORBaseObject)
  QORMmCstExt() = default;
  QORMmCstExt(const QORMmCstExt&);  // refused, as is the assignment
  QORMmCstExt& operator=(const QORMmCstExt&);

  HRESULT get_Parent(QORBaseDispatch*& parent) override;
  HRESULT get_Name(BSTR& name) override;
  HRESULT get_Type(QorConstraintType& type) override;
  HRESULT get_Dimension(ZALVODimension*& dimension) override;
  HRESULT get_Mode(QorConstraintMode& mode) override;
  HRESULT put_Mode(QorConstraintMode mode) override;
  HRESULT get_Status(QorConstraintStatus& status) override;
  HRESULT get_Side(QorConstraintSide& side) override;
  HRESULT put_Side(QorConstraintSide side) override;
  HRESULT get_Orientation(QorConstraintOrientation& orientation) override;
  HRESULT put_Orientation(QorConstraintOrientation orientation) override;
  HRESULT get_DistanceConfig(QorConstraintDistConfig& configuration) override;
  HRESULT put_DistanceConfig(QorConstraintDistConfig configuration) override;
  HRESULT get_DistanceDirection(QorConstraintDistDirection& direction) override;
  HRESULT put_DistanceDirection(QorConstraintDistDirection direction) override;
  HRESULT get_AngleSector(QorConstraintAngleSector& sector) override;
  HRESULT put_AngleSector(QorConstraintAngleSector sector) override;
  HRESULT get_ReferenceAxis(QorConstraintRefAxis& axis) override;
  HRESULT put_ReferenceAxis(QorConstraintRefAxis axis) override;
  HRESULT get_ReferenceType(QorConstraintRefType& type) override;
  HRESULT put_ReferenceType(QorConstraintRefType type) override;
  HRESULT GetConstraintVisuLocation(SAFEARRAY& first, SAFEARRAY& second) override;
  HRESULT SetConstraintVisuLocation(double x, double y, double z) override;
  HRESULT GetConstraintElement(long number, ZALVOReference*& element) override;
  HRESULT SetConstraintElement(long number, ZALVOReference* element) override;
  HRESULT Deactivate() override;
  HRESULT Activate() override;
  HRESULT IsInactive(unsigned char& flag) override;
  QORICallTrac2* GiveTrace(QORBaseUnknown* object) override;

  // From the words of scripts to those of the modeler, and back. A value without counterpart raises an internal error,
  // except where another answer is told.
  static int GetIntPartCstType(QorConstraintType type);    // 0: parts have no such constraint
  static int GetIntSketchCstType(QorConstraintType type);  // 255: sketches have no such constraint
  static QorConstraintType GetExternalCstType(int type);   // of a part; an internal angle has none
  static int GetExternalSketchCstType(int type);           // -1: scripts have none
  static QorConstraintStatus GetExternalCstStatus(QORCstStatus status);
  static QORUnicodeString GetInternalCstMode(QorConstraintMode mode);
  static QorConstraintMode GetExternalCstMode(const QORUnicodeString& mode);
  static QORUnicodeString GetInternalCstSide(QorConstraintSide side);
  static QorConstraintSide GetExternalCstSide(const QORUnicodeString& side);
  static QORUnicodeString GetInternalCstOrient(QorConstraintOrientation orientation);
  static QorConstraintOrientation GetExternalCstOrient(const QORUnicodeString& orientation);
  static QORUnicodeString GetInternalCstDistConfig(QorConstraintDistConfig configuration);
  static QorConstraintDistConfig GetExternalCstDistConfig(const QORUnicodeString& configuration);
  static QORUnicodeString GetInternalCstRefAxis(QorConstraintRefAxis axis);
  static QorConstraintRefAxis GetExternalCstRefAxis(const QORUnicodeString& axis);

 private:
  HRESULT With(const char* operation, const std::function<HRESULT(const QORICst_var&)>& work) const;
  template <class Value>
  HRESULT Read(const char* operation, const QORUnicodeString& attribute, Value (*map)(const QORUnicodeString&),
               Value& value) const;
  template <class Value>
  HRESULT Write(const char* operation, const QORUnicodeString& attribute, QORUnicodeString (*map)(Value),
                Value value) const;
};
