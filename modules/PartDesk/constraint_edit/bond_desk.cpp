#include "PartDesk/constraint_edit/bond_desk.h"

#include "commands/agents/QORPathElementAgent.h"
#include "knowledge/outside/QORI2DWFGeometry.h"
#include "knowledge/outside/QORISketch.h"
#include "system/processes.h"

template <class Function>
static Function* FindInBondDesk(const char* name) {
  return reinterpret_cast<Function*>(QORGetEntryPoint("BondDesk", name));
}

bool qor::IsReferenceOnly(const QORI2DWFGeometry_var& element1, const QORI2DWFGeometry_var& element2,
                          const QORI2DWFGeometry_var& element3) {
  static auto* compute = FindInBondDesk<decltype(CstUI_ComputeReferenceMode)>("CstUI_ComputeReferenceMode");
  return compute && compute(element1, element2, element3) == 1;
}

QORPathElementAgent* qor::NewElementAgent(const QORISketch_var& sketch, const char* name) {
  static auto* inSketch = FindInBondDesk<decltype(NewQOR2DImportAgent)>("NewQOR2DImportAgent");
  static auto* inSpace = FindInBondDesk<decltype(NewQORFeatureImportAgent)>("NewQORFeatureImportAgent");
  if (sketch && inSketch) return inSketch(sketch, name);
  if (!sketch && inSpace) return inSpace(name);
  return new QORPathElementAgent(name);
}
