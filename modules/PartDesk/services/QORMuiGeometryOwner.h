#pragma once
// Which features answer for a geometrical element.
#include "features/QORISpecObject.h"

class QORMuiGeometryOwner {
 public:
  explicit QORMuiGeometryOwner(QORBaseUnknown* object) : object(object) {}

  QORISpecObject_var GetFederatingFeature();  // the highest one below the nearest father that federates
  QORISpecObject_var GetDisplayedFeature();   // the one that stands for it in the display; empty when it is not shown
  int IsSolid();

 private:
  QORBaseUnknown_var object;
};
