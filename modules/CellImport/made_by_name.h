#pragma once
// Objects of a class are made by the name of its late type, whoever asks for that:
//   MADE_BY_NAME(QORIDEASShapeMng, "ShapeMng_mf1")
#include "system/QORICreateInstance.h"

#define MADE_BY_NAME(C, TYPE)                                              \
  class C##Create : public qor::Answers<qor::Object, QORICreateInstance> { \
    QOR_CLASS(C##Create, QORBaseUnknown)                                   \
    HRESULT CreateInstance(void** made) override {                         \
      *made = qor::Unknown(new C);                                         \
      return S_OK;                                                         \
    }                                                                      \
  };                                                                       \
  QOR_REGISTER(C##Create, CodeExtension, "RoamsceneFormats", TYPE)         \
  QOR_ANSWERS(C##Create, QORICreateInstance)
