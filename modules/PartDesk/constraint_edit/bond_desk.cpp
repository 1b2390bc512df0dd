#include "PartDesk/constraint_edit/bond_desk.h"

#include "PartDesk/services/QORMMUIServices.h"
#include "PartKernel/interfaces/QORIFeaturize.h"
#include "PartKernel/interfaces/brep_feature_codes.h"
#include "commands/agents/QORPathElementAgent.h"
#include "knowledge/outside/QORI2DProperties.h"
#include "knowledge/outside/QORI2DWFGeometry.h"
#include "knowledge/outside/QORISketch.h"
#include "system/errors.h"
#include "system/processes.h"

// --- Until BondDesk is there ---

static bool IsLocked(const QORI2DProperties_var& element) {
  return element && element->GetElementType() & (EltType_NOMODIFY | EltType_PHANTOM);
}

// Takes elements of the sketch, or features and what was selected on a solid of the part.
class ElementAgent : public QORPathElementAgent {
 public:
  ElementAgent(const QORISketch_var& sketch, const char* name) : QORPathElementAgent(name), sketch(sketch) {}

 protected:
  QORPathElement* CheckPath(QORPathElement* path, int) override {
    QORI2DWFGeometry_var drawn = qor::Take(path->SearchObject(QORI2DWFGeometry::ClassName()));
    return !sketch || (drawn && drawn->GetSketch() == sketch) ? path : nullptr;
  }

  // A face, edge or vertex becomes a feature.
  QORPathElement* ProcessPath(QORPathElement* path, int) override {
    QORIFeaturize_var picked = sketch ? nullptr : qor::Take(path->SearchObject(QORIFeaturize::ClassName()));
    if (!picked || QORISpecObject_var(picked)) return path;
    QORISpecObject_var feature;
    Flush(qor::Guard([&] { feature = picked->FeaturizeF(MfFunctionalFeaturization | MfTemporaryBody); }));
    return feature ? QORMMUIServices(feature).MakePathElement(nullptr) : nullptr;
  }

 private:
  QORISketch_var sketch;
};

// --- With it ---

template <class Function>
static Function* FindInBondDesk(const char* name) {
  return reinterpret_cast<Function*>(QORGetEntryPoint("BondDesk", name));
}

bool qor::IsReferenceOnly(const QORI2DWFGeometry_var& element1, const QORI2DWFGeometry_var& element2,
                          const QORI2DWFGeometry_var& element3) {
  static auto* compute = FindInBondDesk<decltype(CstUI_ComputeReferenceMode)>("CstUI_ComputeReferenceMode");
  if (compute) return compute(element1, element2, element3) == 1;
  return IsLocked(element1) && (!element2 || (IsLocked(element2) && (!element3 || IsLocked(element3))));
}

QORPathElementAgent* qor::NewElementAgent(const QORISketch_var& sketch, const char* name) {
  static auto* inSketch = FindInBondDesk<decltype(NewQOR2DImportAgent)>("NewQOR2DImportAgent");
  static auto* inSpace = FindInBondDesk<decltype(NewQORFeatureImportAgent)>("NewQORFeatureImportAgent");
  if (sketch && inSketch) return inSketch(sketch, name);
  if (!sketch && inSpace) return inSpace(name);
  return new ElementAgent(sketch, name);
}
