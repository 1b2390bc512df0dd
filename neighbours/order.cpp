#include "neighbours/order.h"

#include <unordered_set>

#include "PartFacets/interfaces/QORIBasicTool.h"
#include "PartKernel/interfaces/QORIBRepAccess.h"
#include "PartKernel/interfaces/QORIMechanicalImport.h"
#include "PartKernel/interfaces/QORIMechanicalTool.h"
#include "PartKernel/interfaces/QORIMfBRep.h"
#include "PartKernel/interfaces/QORIPrtBooleanOperation.h"
#include "PartKernel/interfaces/QORIShapeFeatureBody.h"
#include "PartKernel/interfaces/QORISlaveGeometry.h"
#include "features/QORIDescendants.h"
#include "features/QORIStructureAnalyse.h"

static QORListValQORISpecObject_var MadeFrom(const QORBaseUnknown_var& element) {
  if (QORIBRepAccess_var picked = element) return picked->GetNecessaryFeatures();
  if (QORIMfBRep_var selected = element) return selected->GetNecessaryFeatures();
  if (QORIMechanicalTool_var body = element) return {body->GetLastShapeFeature()};
  return {element};
}

// The parents of a shape leave out the shapes before it and the body that it takes in. It builds on these all the same.
static bool Needs(const QORBaseUnknown_var& element, const QORISpecObject_var& feature) {
  QORListValQORISpecObject_var needed = MadeFrom(element);
  std::unordered_set<QORBaseUnknown*> seen;
  for (int i = 1; i <= needed.Size(); ++i) {
    QORISpecObject_var source = needed[i];
    if (!source || !seen.insert(source->GetImpl()).second) continue;
    if (qor::IsWithin(source, feature)) return true;
    QORListValQORBaseUnknown_var parents;
    if (QORIStructureAnalyse_var structure = source) structure->AnalyseParents("QORBaseUnknown", parents);
    if (parents.Locate(feature)) return true;
    for (const QORISpecObject_var parent : parents)
      if (QORIShapeFeatureBody_var(parent)) needed.Append(parent);
    if (QORISlaveGeometry_var result = source) needed.Append(result->IsSlaveTo());
    if (QORIShapeFeatureBody_var shape = source) needed.Append(shape->GetPreviousShape());
    if (QORIPrtBooleanOperation_var operation = source) needed.Append(MadeFrom(operation->GetSecondOperand()));
  }
  return false;
}

QORUnicodeString neighbours::WhyNotMadeFrom(const QORBaseUnknown_var& element, const QORISpecObject_var& feature) {
  if (!feature || !Needs(element, feature)) return "";
  return "This comes after " + feature->GetDisplayName() + ", which cannot be made from it";
}

QORListValQORBaseUnknown_var neighbours::ListImportsBelow(const QORBaseUnknown_var& element) {
  QORListValQORBaseUnknown_var imports;
  for (const QORISpecObject_var& maker : MadeFrom(element)) {
    if (QORIMechanicalImport_var(maker))
      imports.Append(maker);
    else if (QORIStructureAnalyse_var structure = maker)
      structure->AnalyseParents(QORIMechanicalImport::ClassName(), imports);
  }
  return imports;
}
