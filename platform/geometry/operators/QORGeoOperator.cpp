#include "geometry/operators/QORGeoOperator.h"

#include "geometry/kernel/kernel.h"

void QORGeoOperator::Run() {
  if (done) return;
  qor::kernel::Run([&] { perform(); });
  done = true;
}
