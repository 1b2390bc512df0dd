#pragma once
// Marks a fillet whose radius varies along its edges.
#include "PartFacets/interfaces/ZALVOShape.h"

class ZALVOVarRadEdgeFillet : public virtual ZALVOShape {
  QOR_INTERFACE(ZALVOVarRadEdgeFillet, ZALVOShape, "f1d5ceb4-903b-4474-b10b-77373a76fd2b", "PartDesignInterfaces")
  static constexpr const char* Alias = "VarRadEdgeFillet";  // its name in scripts
};
QOR_HANDLE(ZALVOVarRadEdgeFillet)
