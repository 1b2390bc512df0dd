#pragma once
// What the tree shows of an object of a part when it follows the order in which the part was built.
#include "tree/QORINavigateObject.h"

class QORIPartNavigate : public virtual QORINavigateObject {
  QOR_INTERFACE(QORIPartNavigate, QORINavigateObject, "c21b1a17-79aa-5d9e-a9a0-3582c3bfc986", "RidadudovaZavuzazUI")
};
QOR_HANDLE(QORIPartNavigate)
