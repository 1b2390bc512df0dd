#pragma once
// The scope in which a feature for selected cells keeps what it found. It bears the number of the feature, and belongs
// to the naming graph of the part; without a graph there is none.
#include "system/component.h"

QOR_DECLARE(QORISpecObject)
class QORBrpGraph;
class QORBrpScope;

namespace FeatureScope {
QORBrpScope* Find(const QORISpecObject_var& feature, const QORBrpGraph* graph);
QORBrpScope* Create(const QORISpecObject_var& feature, QORBrpGraph* graph);
void Delete(const QORISpecObject_var& feature, QORBrpGraph* graph);  // with the results that only it has; never fails
}  // namespace FeatureScope
