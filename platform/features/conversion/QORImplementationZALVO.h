#pragma once
// What stands behind an element of a model of the older generation, and that model.
#include "system/component.h"
#include "system/text.h"

class ZALVOModel {
 public:
  explicit ZALVOModel(const QORUnicodeString& path) : path(path) {}

  const QORUnicodeString& GetPathName() const { return path; }

 private:
  QORUnicodeString path;
};

class QORImplementationZALVO : public qor::Object {
  QOR_CLASS(QORImplementationZALVO, QORBaseUnknown)

  explicit QORImplementationZALVO(const ZALVOModel* model = nullptr) : model(model) {}

  const ZALVOModel* GetModel() const { return model; }  // borrowed; null when it was closed

 private:
  const ZALVOModel* model;
};
