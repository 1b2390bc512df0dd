#pragma once
// The part.
// FoldplateFactory, FoldplateParameters, AnnotationSets and UserSurfaces always answer E_FAIL.
#include "scripting/ZALVOBase.h"

QOR_DECLARE(ZALVOAxisSystems)
QOR_DECLARE(ZALVOBodies)
QOR_DECLARE(ZALVOBody)
QOR_DECLARE(ZALVOConstraints)
QOR_DECLARE(ZALVOFactory)
QOR_DECLARE(ZALVOGeometricElement)
QOR_DECLARE(ZALVOGeometricElements)
QOR_DECLARE(ZALVOHybridBodies)
QOR_DECLARE(ZALVOOriginElements)
QOR_DECLARE(ZALVOParameters)
QOR_DECLARE(ZALVOReference)
QOR_DECLARE(ZALVORelations)

class ZALVOPart : public virtual ZALVOBase {
  QOR_INTERFACE(ZALVOPart, ZALVOBase, "d402d912-39a4-11d1-a26c-0000f87546fd", "MecModInterfaces")
  static constexpr const char* Alias = "Part";  // its name in scripts
  virtual HRESULT get_MainBody(ZALVOBody*& body) = 0;
  virtual HRESULT put_MainBody(ZALVOBody* body) = 0;
  virtual HRESULT get_InWorkObject(ZALVOBase*& object) = 0;
  virtual HRESULT put_InWorkObject(ZALVOBase* object) = 0;

  virtual HRESULT get_Bodies(ZALVOBodies*& bodies) = 0;
  virtual HRESULT get_HybridBodies(ZALVOHybridBodies*& sets) = 0;
  virtual HRESULT get_ShapeFactory(ZALVOFactory*& factory) = 0;
  virtual HRESULT get_HybridShapeFactory(ZALVOFactory*& factory) = 0;
  virtual HRESULT get_FoldplateFactory(ZALVOFactory*& factory) = 0;
  virtual HRESULT get_FoldplateParameters(QORBaseDispatch*& parameters) = 0;
  virtual HRESULT get_GeometricElements(ZALVOGeometricElements*& elements) = 0;
  virtual HRESULT get_Constraints(ZALVOConstraints*& constraints) = 0;
  virtual HRESULT get_Relations(ZALVORelations*& relations) = 0;
  virtual HRESULT get_Parameters(ZALVOParameters*& parameters) = 0;
  virtual HRESULT get_AnnotationSets(QORBaseDispatch*& sets) = 0;
  virtual HRESULT get_UserSurfaces(QORBaseDispatch*& surfaces) = 0;
  virtual HRESULT get_AxisSystems(ZALVOAxisSystems*& axisSystems) = 0;
  virtual HRESULT get_OriginElements(ZALVOOriginElements*& origin) = 0;
  virtual HRESULT get_Density(double& density) = 0;

  virtual HRESULT CreateReferenceFromName(BSTR name, ZALVOReference*& reference) = 0;
  virtual HRESULT CreateReferenceFromGeometry(ZALVOGeometricElement* element, ZALVOReference*& reference) = 0;
  virtual HRESULT CreateReferenceFromObject(ZALVOBase* object, ZALVOReference*& reference) = 0;
  virtual HRESULT FindObjectByName(BSTR name, ZALVOBase*& object) = 0;

  virtual HRESULT Update() = 0;
  virtual HRESULT UpdateObject(ZALVOBase* object) = 0;
  virtual HRESULT IsUpToDate(ZALVOBase* object, unsigned char& flag) = 0;
  virtual HRESULT Inactivate(ZALVOBase* object) = 0;
  virtual HRESULT Activate(ZALVOBase* object) = 0;
  virtual HRESULT IsInactive(ZALVOBase* object, unsigned char& flag) = 0;
  virtual HRESULT CreateReferenceFromBRepName(BSTR name, ZALVOBase* context, ZALVOReference*& reference) = 0;
  virtual HRESULT GetCustomerFactory(BSTR interfaceName, ZALVOFactory*& factory) = 0;
};
QOR_HANDLE(ZALVOPart)
