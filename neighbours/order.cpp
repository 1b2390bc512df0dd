#include "neighbours/order.h"

#include <algorithm>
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
#include "neighbours/build_step.h"
#include "system/errors.h"

// Who is in an update cycle already has no relatives. So has a shape with a constraint on its own faces.
static QORListValQORBaseUnknown_var ParentsOf(const QORIStructureAnalyse_var& element, const char* interfaceName) {
  QORListValQORBaseUnknown_var parents;
  if (element) Flush(qor::Guard([&] { element->AnalyseParents(interfaceName, parents); }));
  return parents;
}

static QORListValQORISpecObject_var MadeFrom(const QORBaseUnknown_var& element) {
  if (QORIBRepAccess_var picked = element) return picked->GetNecessaryFeatures();
  if (QORIMfBRep_var selected = element) return selected->GetNecessaryFeatures();
  if (QORIMechanicalTool_var body = element) return {body->GetLastShapeFeature()};
  return {element};
}

// A linked copy shows all that its body becomes, also by what is still to be made there.
static bool IsCopyOfBodyWith(const QORISpecObject_var& feature, const QORISpecObject_var& source,
                             const QORListValQORBaseUnknown_var& parents) {
  return QORIMechanicalImport_var(source) && std::ranges::any_of(parents, [&](const QORISpecObject_var& parent) {
           return QORIShapeFeatureBody_var(parent) && qor::IsWithin(feature, parent->GetFather());
         });
}

// The parents of a shape leave out the shapes before it and the body that it takes in. It builds on these all the same.
static bool NeedAny(QORListValQORISpecObject_var needed, const QORISpecObject_var& feature) {
  std::unordered_set<QORBaseUnknown*> seen;
  for (int i = 1; i <= needed.Size(); ++i) {
    QORISpecObject_var source = needed[i];
    if (!source || !seen.insert(source->GetImpl()).second) continue;
    if (qor::IsWithin(source, feature)) return true;
    const QORListValQORBaseUnknown_var parents = ParentsOf(source, "QORBaseUnknown");
    if (parents.Locate(feature) || IsCopyOfBodyWith(feature, source, parents)) return true;
    for (const QORISpecObject_var parent : parents)
      if (QORIShapeFeatureBody_var(parent)) needed.Append(parent);
    if (QORISlaveGeometry_var result = source) needed.Append(result->IsSlaveTo());
    if (QORIShapeFeatureBody_var shape = source) needed.Append(shape->GetPreviousShape());
    if (QORIPrtBooleanOperation_var operation = source) needed.Append(MadeFrom(operation->GetSecondOperand()));
  }
  return false;
}

QORUnicodeString neighbours::WhyNotMadeFrom(const QORBaseUnknown_var& element, const QORISpecObject_var& feature) {
  if (!feature || !NeedAny(MadeFrom(element), feature)) return "";
  return "This comes after " + feature->GetDisplayName() + ", which cannot be made from it";
}

// A sketch belongs to the shape that was made from it. What it stands on, and what was projected into it, does not. Of
// these its parents leave out what comes after the shape.
static QORListValQORISpecObject_var BelowSketch(const QORISpecObject_var& sketch) {
  QORListValQORISpecObject_var below;
  for (const QORISpecObject_var parent : ParentsOf(sketch, QORIShapeFeatureBody::ClassName())) below.Append(parent);
  for (const QORISpecObject_var& selection : qor::DescendantsOf(sketch, QORIMfBRep::ClassName()))
    below.Append(MadeFrom(selection));
  return below;
}

void neighbours::RequireOrder(const QORBaseUnknown_var& element, const QORISpecObject_var& made) {
  QORListValQORISpecObject_var needed;
  for (const QORISpecObject_var& source : MadeFrom(element)) {
    if (source && qor::IsWithin(source, made))
      needed.Append(BelowSketch(source));
    else
      needed.Append(source);
  }
  if (NeedAny(needed, made))
    Refuse("This is built after the place where you work, so nothing can be made from it here.");
}

QORListValQORBaseUnknown_var neighbours::ListImportsBelow(const QORBaseUnknown_var& element) {
  QORListValQORBaseUnknown_var imports;
  for (const QORISpecObject_var& maker : MadeFrom(element)) {
    if (QORIMechanicalImport_var(maker))
      imports.Append(maker);
    else
      imports.Append(ParentsOf(maker, QORIMechanicalImport::ClassName()));
  }
  return imports;
}
