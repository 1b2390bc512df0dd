#pragma once
// Mark of graphical annotations.
#include "system/component.h"

class QORIDimGraphicalAnnotation : public QORBaseUnknown {
  QOR_INTERFACE(QORIDimGraphicalAnnotation, QORBaseUnknown, "b528da4a-616b-1021-8612-08006909900e", "MecModInterfaces")
};
QOR_HANDLE(QORIDimGraphicalAnnotation)
