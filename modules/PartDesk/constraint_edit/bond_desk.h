#pragma once
// What the edition of constraints takes from BondDesk. That library is built on this one, so its functions are found by
// their names; without it, elements are taken as they are picked.
#include "system/component.h"

QOR_DECLARE(QORI2DWFGeometry)
QOR_DECLARE(QORISketch)
class QORPathElementAgent;

extern "C" {
// 1 when nothing between these sketch elements can be held, only measured.
int CstUI_ComputeReferenceMode(const QORI2DWFGeometry_var& element1, const QORI2DWFGeometry_var& element2,
                               const QORI2DWFGeometry_var& element3);
// New agents that take what can become an element of a constraint: of one in a sketch, or of one in space.
QORPathElementAgent* NewQOR2DImportAgent(const QORISketch_var& sketch, const char* name);
QORPathElementAgent* NewQORFeatureImportAgent(const char* name);
}

namespace qor {
bool IsReferenceOnly(const QORI2DWFGeometry_var& element1, const QORI2DWFGeometry_var& element2,
                     const QORI2DWFGeometry_var& element3);
QORPathElementAgent* NewElementAgent(const QORISketch_var& sketch, const char* name);  // empty: in space
}  // namespace qor
