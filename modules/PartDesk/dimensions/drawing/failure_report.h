#pragma once
// Tells developers why a dimension is missing; see the variables "QORDevelopment", "CstNotif" and
// "ConstraintCoreOnException".
class QORCstDimCache;
class QORError;

namespace qor {
void ReportDimensionFailure(const char* step, const QORError& error, QORCstDimCache& cache);
}
