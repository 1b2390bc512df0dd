#pragma once
// One axis system.
#include "scripting/ZALVOBase.h"

QOR_DECLARE(ZALVOReference)

class ZALVOAxisSystem : public virtual ZALVOBase {
  QOR_INTERFACE(ZALVOAxisSystem, ZALVOBase, "6e1073c2-d7cb-11d3-85a0-00108301432b", "MecModInterfaces")
  static constexpr const char* Alias = "AxisSystem";  // its name in scripts
  virtual HRESULT get_IsCurrent(unsigned char& flag) = 0;
  virtual HRESULT put_IsCurrent(unsigned char flag) = 0;

  virtual HRESULT get_OriginType(long& type) = 0;  // 0 by element, 1 by coordinates
  virtual HRESULT put_OriginType(long type) = 0;
  virtual HRESULT get_OriginPoint(ZALVOReference*& point) = 0;
  virtual HRESULT put_OriginPoint(ZALVOReference* point) = 0;

  // 0 by element, 1 by coordinates, 2 opposite to the element
  virtual HRESULT get_XAxisType(long& type) = 0;
  virtual HRESULT put_XAxisType(long type) = 0;
  virtual HRESULT get_YAxisType(long& type) = 0;
  virtual HRESULT put_YAxisType(long type) = 0;
  virtual HRESULT get_ZAxisType(long& type) = 0;
  virtual HRESULT put_ZAxisType(long type) = 0;

  virtual HRESULT get_XAxisDirection(ZALVOReference*& direction) = 0;
  virtual HRESULT put_XAxisDirection(ZALVOReference* direction) = 0;
  virtual HRESULT get_YAxisDirection(ZALVOReference*& direction) = 0;
  virtual HRESULT put_YAxisDirection(ZALVOReference* direction) = 0;
  virtual HRESULT get_ZAxisDirection(ZALVOReference*& direction) = 0;
  virtual HRESULT put_ZAxisDirection(ZALVOReference* direction) = 0;

  virtual HRESULT GetOrigin(SAFEARRAY& coordinates) = 0;
  virtual HRESULT PutOrigin(const SAFEARRAY& coordinates) = 0;
  virtual HRESULT GetVectors(SAFEARRAY& x, SAFEARRAY& y) = 0;
  virtual HRESULT PutVectors(const SAFEARRAY& x, const SAFEARRAY& y) = 0;
  virtual HRESULT GetXAxis(SAFEARRAY& coordinates) = 0;
  virtual HRESULT PutXAxis(const SAFEARRAY& coordinates) = 0;
  virtual HRESULT GetYAxis(SAFEARRAY& coordinates) = 0;
  virtual HRESULT PutYAxis(const SAFEARRAY& coordinates) = 0;
  virtual HRESULT GetZAxis(SAFEARRAY& coordinates) = 0;
  virtual HRESULT PutZAxis(const SAFEARRAY& coordinates) = 0;
};
QOR_HANDLE(ZALVOAxisSystem)
