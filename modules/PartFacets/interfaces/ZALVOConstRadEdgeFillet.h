#pragma once
// Marks a fillet with the same radius all along its edges.
#include "PartFacets/interfaces/ZALVOShape.h"

class ZALVOConstRadEdgeFillet : public virtual ZALVOShape {
  QOR_INTERFACE(ZALVOConstRadEdgeFillet, ZALVOShape, "dc94c60c-f951-53ac-b13f-8e5401b4c0e3", "PartDesignInterfaces")
  static constexpr const char* Alias = "ConstRadEdgeFillet";  // its name in scripts
};
QOR_HANDLE(ZALVOConstRadEdgeFillet)
