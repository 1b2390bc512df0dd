#pragma once
// A tolerancing surface.
#include "PartFacets/interfaces/tolerancing_codes.h"
#include "system/component.h"

QOR_DECLARE(QORIRGE)

class QORITTRS : public QORBaseUnknown {
  QOR_INTERFACE(QORITTRS, QORBaseUnknown, "ebd7cdd4-c5be-11d2-bdb6-0004ac961c60", "MecModInterfaces")
  virtual HRESULT GetTTRSClass(QORMmrTTRSClass& type) = 0;
  virtual HRESULT GetMRGE(QORIRGE_var& element) = 0;
  virtual QORMmrTTRSType GetNature() = 0;
  virtual HRESULT GetComponents(QORListValQORBaseUnknown_var& components) = 0;
  virtual HRESULT AddComponent(QORBaseUnknown_var& component) = 0;
  virtual HRESULT RemoveComponent(QORBaseUnknown_var& component) = 0;
  virtual HRESULT GetConstructedRGEs(QORListValQORBaseUnknown_var& elements) = 0;
  virtual HRESULT AddConstructedRGE(QORIRGE_var& element) = 0;
  virtual HRESULT RemoveConstructedRGE(QORIRGE_var& element) = 0;
  virtual int IsValid() = 0;
  virtual int GetFeatureOfSize() = 0;
  virtual HRESULT SetFeatureOfSize(int flag) = 0;
};
QOR_HANDLE(QORITTRS)
