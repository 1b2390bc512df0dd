#pragma once
// A rounding or chamfer changes little of a large body, while the kernel goes through all that it gets dozens of times.
// So it gets what lies near the edges (see reach.h), and the rest is put back afterwards.
#include "geometry/QORBodyOperations.h"

namespace qor::kernel {
// Rounds or cuts these edges, in the whole body or in a part of it.
using DressBody = std::function<QORBody_var(const QORBody_var&, QORZRKJournalList*)>;

QORBody_var DressNearby(const QORGeoFactory_var&, const QORBody_var&, const QORListValQORCell_var& edges, double size,
                        QORZRKJournalList*, const DressBody&);
}  // namespace qor::kernel
