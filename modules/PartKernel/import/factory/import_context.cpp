// Imports and the assembly: what may be imported, what has been, and from where to where it moves.

#include "NumKit/QORMathTransformation.h"
#include "PartFacets/interfaces/QORI3DGeometricalElement.h"
#include "PartFacets/interfaces/QORIMmGeneralSettings.h"
#include "PartFacets/interfaces/QORIPrtPart.h"
#include "PartKernel/catalog/FeatureNames.h"
#include "PartKernel/errors/QORMfErrors.h"
#include "PartKernel/import/factory/QORMfImportFactory.h"
#include "PartKernel/import/factory/paths.h"
#include "PartKernel/import/links/import_trace.h"
#include "PartKernel/import/links/references.h"
#include "PartKernel/interfaces/QORIBRepAccess.h"
#include "PartKernel/interfaces/QORIMechanicalImport.h"
#include "PartKernel/interfaces/QORIMfContextualPart.h"
#include "features/QORIConnectable.h"
#include "features/QORIPathAccess.h"
#include "features/QORISpecAttrAccess.h"
#include "features/documents/QORDocument.h"
#include "features/paths/QORPathElement.h"
#include "geometry/QORGeometry.h"
#include "products/QORIConnector.h"
#include "products/QORIMovable.h"
#include "products/QORIProduct.h"
#include "products/services.h"

QOR_IMPORT_TRACE(contextTrace);

using Feature = QORISpecObject_var;

// --- What may be imported ---

HRESULT QORMfImportFactory::CheckSelection(Path* selection, Path* active) {
  if (QORBaseUnknown_var leaf = selection ? selection->GetLeafElement() : nullptr) {
    QORIMmGeneralSettings_var settings = QORDocument::Of(GetImpl());
    bool isGeometry = QORGeometry_var(leaf) || QORI3DGeometricalElement_var(leaf),
         needsLink = settings && settings->GetSelectLink() == 1;
    if (!isGeometry || (needsLink && !QORILinkableObject_var(leaf))) qor::Raise(new QORMfErrImportCreation);
  }
  Feature selected = FindOn<QORIPrtPart>(selection), edited = active ? Feature(FindOn<QORIPrtPart>(active)) : Part();
  if (!selected) return S_OK;
  if (edited == selected) qor::Raise(new QORMfErrSelfExternalizeImport);
  CheckCycle({selected}, edited);
  return S_OK;
}

// Goes on to the parts from which the parts of the list import, until it has met all of them.
void QORMfImportFactory::CheckCycle(QORListValQORISpecObject_var parts, const Feature& edited) const {
  for (int i = 1; i <= parts.Size(); ++i) {
    QORListValQORISpecObject_var sources;
    if (QORIMfContextualPart_var part = parts[i]) part->ListRelatedParts(sources);
    if (sources.Locate(edited)) qor::Raise(new QORMfErrSelfDescendingImport);
    parts.Append(sources);
    parts.RemoveDuplicates();
  }
}

// --- What has been imported ---

static bool LeadsThrough(const QORPathElement& path, const QORIConnectable_var& product) {
  QORPathElement steps(path);
  steps.InitToLeafElement();
  while (QORBaseUnknown* object = product ? steps.NextFatherElement() : nullptr)
    if (product == object) return true;
  return false;
}

// The same face of another instance is another element.
static bool Designates(const QORIConnector_var& source, const QORPathElement& selection) {
  if (!source) return false;
  QORMathTransformation identity;
  QORListValQORBaseUnknown_var picked = source->Evaluate(QORIBRepAccess::ClassName(), &identity);
  QORBaseUnknown_var leaf = selection.GetLeafElement();
  QORIBRepAccess_var element = picked.First();
  bool isSame = element ? QORIBRepAccess_var(leaf) && element->IsSame(leaf)
                        : QORI3DGeometricalElement_var(leaf) && source->GiveReferenceObject() == leaf;
  return isSame && LeadsThrough(selection, source->GiveAssociatedConnectable());
}

QORListValQORISpecObject_var QORMfImportFactory::ListImportsOf(Path* selection) const {
  QORListValQORISpecObject_var imports, found;
  if (QORIMfContextualPart_var part = Part()) part->ListImports(imports);
  for (const QORIMechanicalImport_var import : imports)
    if (import && Designates(import->GetRelayFeature(), *selection)) found.Append(import);
  return found;
}

Feature QORMfImportFactory::FindExistingImport(Path* selection) { return ListImportsOf(selection).First(); }

Feature QORMfImportFactory::FindExistingImport(Path* selection, Path* active) {
  QORIProduct_var product = QORIPrtPart_var(Part())->GetRootProduct();
  for (int context = 0, last = product ? product->ContextCount() : 0; context <= last; ++context)
    if (QORPathElement_var seen = SeenIn(context, selection, active))
      for (const Feature& import : ListImportsOf(seen)) {
        QORISpecAttribute_var link = import->GetAttribute(MaExternalSpecification);
        if (ContextOfInput(product, InputOfLink(link->GetSpecObject())) == context) return import;
      }
  return nullptr;
}

// --- Contexts ---

static QORIProduct_var TopProduct(const QORPathElement* path) {
  QORPathElement steps(path);
  steps.InitToTopElement();
  while (QORBaseUnknown_var object = steps.NextChildElement())
    if (QORIProduct_var product = object) return product;
  return nullptr;
}

// An import lies where its source stands to the part in one context. What is picked in another assembly, or beside
// another instance of the part, belongs to that context only if it stands there in the same way.
QORPathElement_var QORMfImportFactory::SeenIn(int context, Path* selection, Path* active) {
  if (!context) return GetCommonProduct(selection, active) ? nullptr : selection;
  QORIProduct_var edited = GetContextProduct(active);
  return edited && selection ? PrdFindBeside(edited->ContextInstance(context), *selection, edited) : nullptr;
}

// A link stands in the assembly of its context, which must be saved with what people work on. Else the part gets a new
// context.
int QORMfImportFactory::ChooseContext(Path* selection, Path* active, QORPathElement_var& seen) {
  QORIProduct_var edited = GetContextProduct(active);
  const int next = edited ? edited->ContextCount() + 1 : 1;
  for (int context = 1; context < next; ++context) {
    seen = SeenIn(context, selection, active);
    if (seen && PrdTestCycle(TopProduct(selection), TopProduct(seen), 1)) return context;
  }
  seen = selection;
  return next;
}

// --- Products and places ---

// The part edited is that of the factory when nobody says as which instance it is edited.
static QORPathElement_var PathOr(QORPathElement* path, const QORBaseUnknown_var& object) {
  return path ? QORPathElement_var(path) : qor::PathOf(object);
}

QORIProduct_var QORMfImportFactory::GetCommonProduct(Path* selection, Path* active) {
  if (!Part() || !selection) return nullptr;
  QORPathElement_var edited = PathOr(active, Part());
  if (!edited || FindOn<QORIPrtPart>(selection) == FindOn<QORIPrtPart>(edited)) return nullptr;
  QORIProduct_var top = TopProduct(selection);
  if (top && top == TopProduct(edited)) return top;
  contextTrace(" -> pas de produit commun ");
  return nullptr;
}

QORIProduct_var QORMfImportFactory::GetContextProduct(Path* active) {
  return FindOn<QORIProduct>(PathOr(active, Part()));
}

QORIProduct_var QORMfImportFactory::GetSelectedProduct(Path* selection) { return FindOn<QORIProduct>(selection); }

QORMathTransformation QORMfImportFactory::ComputePositioningMatrix(Path* selection, Path* active) {
  if (!GetCommonProduct(selection, active)) return {};
  QORIMovable_var source = GetSelectedProduct(selection);
  int status = 0;
  return source ? source->PlaceIn(GetContextProduct(active), status, 1) : QORMathTransformation();
}

QORMathTransformation QORMfImportFactory::ComputePositioningMatrixFromProduct(Path* selection,
                                                                              QORIProduct_var product) {
  QORPathElement_var path = qor::PathOf(product);
  if (!GetCommonProduct(selection, path)) return {};
  QORIMovable_var source = GetSelectedProduct(selection);
  int status = 0;
  return source ? source->PlaceIn(product, status, 1) : QORMathTransformation();
}
