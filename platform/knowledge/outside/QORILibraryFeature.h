#pragma once
// The root of a library of materials: its families, counted from 1.
#include "system/component.h"

QOR_DECLARE(QORIFamilyFeature)

class QORILibraryFeature : public QORBaseUnknown {
  QOR_INTERFACE(QORILibraryFeature, QORBaseUnknown, "e411afdb-da95-5aa4-8756-58ddd3e93dbf", "MaterialInterfaces")
  virtual int GetFamilyCount() = 0;
  virtual void SetFamily(const QORIFamilyFeature_var& family, int index) = 0;  // 0 appends
  virtual void RemoveFamily(const QORIFamilyFeature_var& family) = 0;          // the family is deleted
  virtual QORIFamilyFeature* GetFamily(int index) = 0;  // with a reference for the caller, or null
};
QOR_HANDLE(QORILibraryFeature)
