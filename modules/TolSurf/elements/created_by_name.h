#pragma once
// Makes objects of a class by its name, which the modeler needs to load and copy them. The extension that does it bears
// the second name:
//   CREATED_BY_NAME(QORMFRGE, QORMFRGECreate)
#include "system/QORICreateInstance.h"

#define CREATED_BY_NAME(C, EXTENSION)                                      \
  class EXTENSION : public qor::Answers<qor::Object, QORICreateInstance> { \
    QOR_CLASS(EXTENSION, QORBaseUnknown)                                   \
    HRESULT CreateInstance(void** made) override {                         \
      *made = qor::Unknown(new C);                                         \
      return S_OK;                                                         \
    }                                                                      \
  };                                                                       \
  QOR_REGISTER(EXTENSION, CodeExtension, "TolSurf", #C)                    \
  QOR_ANSWERS(EXTENSION, QORICreateInstance)
