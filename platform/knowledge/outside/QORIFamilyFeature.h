#pragma once
// A family of a library: its materials, counted from 1.
#include "system/component.h"
#include "system/text.h"

QOR_DECLARE(QORILibraryFeature)
QOR_DECLARE(QORIMaterialFeature)

class QORIFamilyFeature : public QORBaseUnknown {
  QOR_INTERFACE(QORIFamilyFeature, QORBaseUnknown, "0db669c5-5d8a-5036-8be3-c021867040ca", "MaterialInterfaces")
  virtual QORUnicodeString GetLabel() = 0;
  virtual void SetLabel(const QORUnicodeString& label) = 0;
  virtual QORILibraryFeature* GetLibrary() = 0;  // with a reference for the caller, or null
  virtual int GetMaterialCount() = 0;
  virtual void SetMaterial(const QORIMaterialFeature_var& material, int index) = 0;  // 0 appends
  virtual void RemoveMaterial(const QORIMaterialFeature_var& material) = 0;          // the material is deleted
  virtual QORIMaterialFeature* GetMaterial(int index) = 0;  // with a reference for the caller, or null
};
QOR_HANDLE(QORIFamilyFeature)
