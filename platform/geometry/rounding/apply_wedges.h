#pragma once
#include "geometry/QORBodyOperations.h"
#include "geometry/operators/QORZRKJournalList.h"
#include "geometry/rounding/Wedge.h"

namespace qor::kernel {
// Takes wedges from a body, or adds them. Empty when more would have to go or come. With planes, the flat faces that
// show afterwards are placed by them.
QORBody_var ApplyWedges(const QORGeoFactory_var&, Combination, const QORBody_var&, const std::vector<Wedge>&,
                        QORZRKJournalList&, const PlaneOfSource&);
}  // namespace qor::kernel
