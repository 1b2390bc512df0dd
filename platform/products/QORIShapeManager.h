#pragma once
// Converts the shapes of one type of file, for whoever shows them.
#include "system/component.h"

QOR_DECLARE(QORILinkableObject)
class QORCacheManager;

class QORIShapeManager : public QORBaseUnknown {
  QOR_INTERFACE(QORIShapeManager, QORBaseUnknown, "b25e51a0-1a3c-5cf1-9d0a-77c4d2c59a13", "QORProductStructure1")
  virtual QORCacheManager* GetCacheManager() = 0;  // null: the usual cache
  virtual HRESULT ConvertDocument(const QORILinkableObject_var& document, const char* output) = 0;
  virtual HRESULT ConvertFile(const char* input, const char* output) = 0;
  virtual QORBaseUnknown* DelegateTo() = 0;  // who does it instead; null: nobody
};
QOR_HANDLE(QORIShapeManager)

// Converts nothing, and is the base of those that do.
class QORPrdDftManager : public qor::Answers<qor::Object, QORIShapeManager> {
 public:
  QORCacheManager* GetCacheManager() override { return nullptr; }

  HRESULT ConvertDocument(const QORILinkableObject_var&, const char*) override { return E_NOTIMPL; }

  HRESULT ConvertFile(const char*, const char*) override { return E_NOTIMPL; }

  QORBaseUnknown* DelegateTo() override { return nullptr; }
};
