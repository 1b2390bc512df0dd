#pragma once
// A number in scripts, in the unit of the model.
#include "scripting/ZALVOBase.h"

class ZALVORealParam : public virtual ZALVOBase {
  QOR_INTERFACE(ZALVORealParam, ZALVOBase, "c1e6a2bc-00e9-507e-8314-3248e8317188", "KnowledgeItf")
  static constexpr const char* Alias = "RealParam";  // its name in scripts
  virtual HRESULT get_Value(double& value) = 0;
  virtual HRESULT put_Value(double value) = 0;
};
QOR_HANDLE(ZALVORealParam)
