#include "PartKernel/clipboard/element_places.h"

#include "PartFacets/interfaces/QORI3DGeometricalElement.h"
#include "PartFacets/interfaces/QORIBasicTool.h"
#include "PartFacets/interfaces/QORIPrtContainer.h"
#include "PartFacets/interfaces/QORIPrtPart.h"
#include "PartKernel/catalog/FeatureNames.h"
#include "PartKernel/import/factory/paths.h"
#include "PartKernel/interfaces/QORICst.h"
#include "PartKernel/interfaces/QORIHSXTool.h"
#include "PartKernel/interfaces/QORIMechanicalFeature.h"
#include "PartKernel/interfaces/QORIMechanicalRootFactory.h"
#include "PartKernel/interfaces/QORIMechanicalTool.h"
#include "features/QORIContainer.h"
#include "features/QORIDescendants.h"

using Feature = QORISpecObject_var;

static bool IsEmpty(const QORIMechanicalTool_var& body) { return body && !body->GetFirstShapeFeature(); }

static Feature BodyForSolid(const Feature& solid) {
  QORIMechanicalTool_var main = QORIPrtPart_var(qor::PartOf(solid))->GetMainTool();
  return IsEmpty(main) ? main : QORIMechanicalRootFactory_var(solid->GetFeatContainer())->CreateTool("");
}

// The one that is worked in, else the first set that is not for imports.
static Feature ToolForElement(const Feature& element) {
  QORIPrtPart_var part = qor::PartOf(element);
  if (Feature current = part->GetCurrentTool()) return current;
  QORListValQORISpecObject_var sets = qor::DescendantsOf(part, QORIHSXTool::ClassName());
  sets.RemoveValue(part->GetBodyForExternalReferences());
  return sets.Size()
             ? sets[1]
             : QORIMechanicalRootFactory_var(element->GetFeatContainer())->InsertHSXTool("", part->GetMainTool(), 0);
}

static void AppendTo(const QORIDescendants_var& tool, const Feature& element) {
  if (tool) tool->AppendChild(element);
}

void PlacePastedElement(const Feature& element, QORPathElement* path) {
  if (!qor::PartOf(element)) return;
  if (element->IsSubTypeOf(MfSolidGeom.ConvertToChar())) {
    QORIMechanicalTool_var pointed = FindOn<QORIMechanicalTool>(path);
    return AppendTo(IsEmpty(pointed) ? Feature(pointed) : BodyForSolid(element), element);
  }
  Feature pointed = FindAnyOn<QORI3DGeometricalElement, QORIBasicTool>(path);
  bool isTool = !!QORIBasicTool_var(pointed);
  if (pointed && !isTool && QORIBasicTool_var(pointed->GetFather()))
    return QORIMechanicalFeature_var(element)->InsertAfter(pointed);
  bool isForImports = pointed == QORIPrtPart_var(qor::PartOf(element))->GetBodyForExternalReferences();
  AppendTo(isTool && !isForImports ? pointed : ToolForElement(element), element);
}

void PlacePastedConstraint(const Feature& constraint) {
  QORIPrtPart_var part = qor::PartOf(constraint);
  if (!part || constraint->GetFather()) return;
  Feature current = part->GetCurrentTool();
  AppendTo(current ? current : Feature(part->GetMainTool()), constraint);
  QORICst_var holding = constraint;
  holding->SetCstMode(holding->GetCstMode());  // finds anew what moves with its elements
}
