#pragma once
#include "geometry/QORDomain.h"
QOR_DECLARE(QORWire)

// A domain of edges.
class QORWire : public virtual QORDomain {
  QOR_INTERFACE(QORWire, QORDomain, "afca7161-6de3-45c2-ab6c-1f2959b982a9", "QORTopologicalObjects")
};
QOR_HANDLE(QORWire)
