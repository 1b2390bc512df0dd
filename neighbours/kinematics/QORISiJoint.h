#pragma once
// A joint between two products. Nothing moves here yet: frames, limits and what else describes a movement answer
// E_FAIL.
#include "neighbours/kinematics/QORISiGeom.h"
#include "neighbours/kinematics/QORISiLink.h"
#include "neighbours/kinematics/joint_types.h"

class QORMathAxis;
class QORMathDirection;

class QORISiJoint : public QORBaseUnknown {
  QOR_INTERFACE(QORISiJoint, QORBaseUnknown, "53951ebb-07d8-482a-b517-06fe81b5da3b", "QORKiiKinematicsItf")
  virtual QORSiKiJointType GetType() = 0;
  virtual QORISiLink_var GetPart1() = 0;  // empty when the product is gone
  virtual QORISiLink_var GetPart2() = 0;
  virtual QORISiLink_var GetPart3() = 0;  // of joints between three products, which there are none of
  virtual HRESULT GetFrame1(QORMathAxis& frame) = 0;
  virtual HRESULT GetFrame2(QORMathAxis& frame) = 0;
  virtual HRESULT GetFrame3(QORMathAxis& frame) = 0;
  virtual HRESULT GetFrame4(QORMathAxis& frame) = 0;
  virtual HRESULT GetRatio(double& ratio) = 0;
  virtual HRESULT GetParameter1(double& value) = 0;
  virtual HRESULT GetParameter2(double& value) = 0;
  virtual HRESULT GetUpperLimit1(double& limit) = 0;
  virtual HRESULT GetLowerLimit1(double& limit) = 0;
  virtual HRESULT GetUpperLimit2(double& limit) = 0;
  virtual HRESULT GetLowerLimit2(double& limit) = 0;
  virtual HRESULT SetLowerLimit(int parameter, double limit) = 0;
  virtual HRESULT SetUpperLimit(int parameter, double limit) = 0;
  virtual HRESULT UnsetLowerLimit(int parameter) = 0;
  virtual HRESULT UnsetUpperLimit(int parameter) = 0;
  virtual QORListValQORISiGeom_var GetGeomList() = 0;  // two for each constraint of the joint
  virtual HRESULT GetDirection(QORMathDirection& direction) = 0;
};
QOR_HANDLE(QORISiJoint)
