#include "PartKernel/import/factory/QORMfImportFactory.h"

#include <string_view>

#include "PartFacets/interfaces/QORI3DGeometricalElement.h"
#include "PartFacets/interfaces/QORIBasicTool.h"
#include "PartFacets/interfaces/QORIPrtContainer.h"
#include "PartFacets/interfaces/QORIPrtPart.h"
#include "PartKernel/catalog/FeatureNames.h"
#include "PartKernel/clipboard/inputs.h"
#include "PartKernel/errors/QORMfErrors.h"
#include "PartKernel/errors/mf_assert.h"
#include "PartKernel/import/factory/QORIMfBodyFactory.h"
#include "PartKernel/import/factory/Unfinished.h"
#include "PartKernel/import/factory/paths.h"
#include "PartKernel/import/links/copied_faces.h"
#include "PartKernel/import/links/import_trace.h"
#include "PartKernel/interfaces/QORIBRepAccess.h"
#include "PartKernel/interfaces/QORIGeometricalElement.h"
#include "PartKernel/interfaces/QORIMMNotifier.h"
#include "PartKernel/interfaces/QORIMechanicalExport.h"
#include "PartKernel/interfaces/QORIMfBiDimResult.h"
#include "PartKernel/interfaces/QORIMfMonoDimResult.h"
#include "PartKernel/interfaces/QORIMfScopeAccess.h"
#include "PartKernel/interfaces/QORIMfTriDimResult.h"
#include "PartKernel/interfaces/QORIMfZeroDimResult.h"
#include "PartKernel/interfaces/QORIPrtContCCPManagement.h"
#include "PartKernel/interfaces/QORIPrtManagement.h"
#include "PartKernel/interfaces/QORIREdge.h"
#include "PartKernel/interfaces/QORIRSur.h"
#include "features/QORIContainer.h"
#include "features/QORIDescendants.h"
#include "features/QORIProperty.h"
#include "features/startups.h"
#include "geometry/QORBody.h"
#include "geometry/QORINewDuplicate.h"

QOR_REGISTER(QORMfImportFactory, DataExtension, "RidadudovaZavuzaz", "QORPrtCont")
QOR_ANSWERS(QORMfImportFactory, QORIMechanicalImportFactory)
QOR_ANSWERS(QORMfImportFactory, QORIMfInternalImportFactory)

QOR_IMPORT_TRACE(factoryTrace);

static constexpr const char* ToBeDeleted = "component_to_be_deleted";

using Feature = QORISpecObject_var;

Feature QORMfImportFactory::Part() const { return qor::PartIn(GetImpl()); }

QORIMfBodyFactory_var QORMfImportFactory::Bodies() const { return GetImpl(); }

// --- What is wanted ---

namespace {
enum class Kind { None, SubElement, Element, Body, Copy, Geometry };
}

static Kind KindOf(std::string_view wanted) {
  static const std::pair<const char*, Kind> kinds[] = {{QORIBRepAccess::ClassName(), Kind::SubElement},
                                                       {QORIRSur::ClassName(), Kind::SubElement},
                                                       {QORIREdge::ClassName(), Kind::SubElement},
                                                       {QORIGeometricalElement::ClassName(), Kind::Element},
                                                       {QORI3DGeometricalElement::ClassName(), Kind::Element},
                                                       {QORIMfZeroDimResult::ClassName(), Kind::Element},
                                                       {QORIMfMonoDimResult::ClassName(), Kind::Element},
                                                       {QORIMfBiDimResult::ClassName(), Kind::Element},
                                                       {QORIMfTriDimResult::ClassName(), Kind::Element},
                                                       {QORIBasicTool::ClassName(), Kind::Body},
                                                       {QORINewDuplicate::ClassName(), Kind::Copy},
                                                       {QORGeometry::ClassName(), Kind::Geometry}};
  for (auto& [name, kind] : kinds)
    if (wanted == name) return kind;
  return Kind::None;
}

// Whatever goes wrong on the way, the caller learns that the import failed.
Feature QORMfImportFactory::CreateImport(Path* selection, const char* wanted, int associative, Path* active) {
  auto create = [&]() -> Feature {
    switch (KindOf(wanted)) {
      case Kind::SubElement:
        return CreateImportFromSubElement(selection, associative, active);
      case Kind::Element:
        return CreateImportFromGeometricalElement(selection, associative, 1, active, 1);
      case Kind::Body:
        return CreateImportFromTool(selection, associative, 1, active);
      case Kind::Copy:  // keeps no link
        return associative ? nullptr : CreateImportFromGeometry(selection, 0, active);
      case Kind::Geometry:
        return CreateImportFromGeometry(selection, associative, active);
      case Kind::None:
        return nullptr;
    }
    return nullptr;
  };
  Feature import;
  QORError* error = qor::Guard([&] {
    Unfinished made;
    import = made.Add(create());
    Finish(import);
    made.Keep();
  });
  if (!error) {
    factoryTrace("Import of ", FindOn<QORISpecObject>(selection), " : ", import);
    return import;
  }
  factoryTrace("Import of ", FindOn<QORISpecObject>(selection), " failed: ", error->GetNLSMessage());
  Flush(error);
  qor::Raise(new QORMfErrImportCreation);
}

Feature QORMfImportFactory::CreateAssociativeImport(Path* selection, const char* wantedInterface, Path* active) {
  CheckSelection(selection, active);
  if (Feature existing = FindExistingImport(selection, active)) return existing;
  return CreateImport(selection, wantedInterface, 1, active);
}

Feature QORMfImportFactory::CreateNonAssociativeImport(Path* selection, const char* wantedInterface, Path* active) {
  if (!FindOn<QORGeometry>(selection) && !FindOn<QORI3DGeometricalElement>(selection))
    qor::Raise(new QORMfErrInternalError(" Invalid Selection"));
  Feature import = CreateImport(selection, wantedInterface, 0, active);
  if (import) import->Dump(0);
  return import;
}

// An imported body comes with copies of what its source consists of. They are marked, for a paste to take them away;
// here nobody else does.
static void TakeOutCopies(const Feature& body) {
  for (const Feature& component : qor::ChildrenOf(body))
    if (QORIProperty_var properties = component; properties && properties->is_property_defined(ToBeDeleted))
      body->Remove(component);
}

static void TraceStatus(const char* step, const Feature& import) {
  factoryTrace("Import after ", step, " : ", import,
               [&] { return import->IsUpToDate(nullptr) ? " is up to date" : " is not up to date"; });
}

void QORMfImportFactory::Finish(const Feature& import) const {
  if (!import) return;
  if (QORIBasicTool_var(import)) {
    TakeOutCopies(import);
    if (!import->GetFather()) QORIDescendants_var(Part())->AppendChild(import);
  }
  TraceStatus("creation", import);
  import->Update(nullptr);
  TraceStatus("update", import);
  if (QORIMMNotifier_var notifier = import) notifier->NotifyCreate();
}

// --- Imports of what has geometry but is no feature ---

Feature QORMfImportFactory::CreateImportFromSubElement(Path* selection, int associative, Path* active) {
  QORIBRepAccess_var element = FindOn<QORIBRepAccess>(selection);
  const QORMathTransformation place = ComputePositioningMatrix(selection, active);
  Feature import =
      ImportBody(Bodies()->CreateBodyFromSubElement(element, place), element, selection, associative, active);
  if (import && associative) GetFaceCopied()(import, element, place);
  return import;
}

Feature QORMfImportFactory::CreateImportFromGeometry(Path* selection, int associative, Path* active) {
  QORGeometry_var geometry = FindOn<QORGeometry>(selection);
  QORBody_var body = Bodies()->CreateBodyFromGeometry(geometry, ComputePositioningMatrix(selection, active));
  QORBaseUnknown_var solid = selection ? qor::Take(selection->SearchObject("QORISolidComponent")) : nullptr;
  return ImportBody(body, solid ? solid : QORBaseUnknown_var(geometry), selection, associative, active);
}

Feature QORMfImportFactory::ImportBody(const QORBody_var& body, const QORBaseUnknown_var& source, Path* selection,
                                       int associative, Path* active) {
  MfAssert(body, "!!body");
  Unfinished made;
  Feature import = made.Add(InstantiateFromBody(body, source));
  if (!import) return nullptr;
  if (associative) BuildAssociativity(import, LinkInAssembly(selection, active, made), selection);
  if (QORIMfScopeAccess_var names = import) names->CreateScopeAndNodes(body);
  Place(import, made);
  made.Keep();
  return import;
}

// Imports have a set of their own, which comes with the first one.
void QORMfImportFactory::Place(const Feature& import, Unfinished& made) const {
  QORIPrtPart_var part = Part();
  bool hadSet = part && part->GetBodyForExternalReferences();
  QORIPrtContCCPManagement_var(GetImpl())->AddFeatureInTool(import);
  if (part && !hadSet) made.Add(part->GetBodyForExternalReferences());
}

// --- Imports of features ---

Feature QORMfImportFactory::CreateImportFromGeometricalElement(Path* selection, int associative, int withResult,
                                                               Path* active, int insert) {
  Feature reference = FindOn<QORI3DGeometricalElement>(selection);
  if (!reference) return nullptr;
  Unfinished made;
  Feature import = made.Add(CreateImportFromReference(selection, associative, active, insert));
  if (withResult) {
    QORMathTransformation move = ComputePositioningMatrix(selection, active);
    AssociateResultToImportedElement(reference, &move, import);
  }
  made.Keep();
  return import;
}

Feature QORMfImportFactory::CreateImportFromReference(Path* selection, int associative, Path* active, int insert) {
  Feature reference = FindOn<QORI3DGeometricalElement>(selection);
  Unfinished made;
  Feature import = made.Add(InstantiateFromReference(reference));
  if (!import) return nullptr;
  if (associative) {
    Feature input =
        GetCommonProduct(selection, active) ? LinkInAssembly(selection, active, made) : CreateLocalInput(selection);
    if (made.Add(input)) BuildAssociativity(import, input, selection);
  }
  if (insert == 1) Place(import, made);
  made.Keep();
  return import;
}

// --- Imports of bodies ---

static void MarkCopies(const Feature& body) {
  for (const Feature& component : qor::ChildrenOf(body)) {
    QORSpecChangeReference(component, nullptr, 0);
    if (QORIProperty_var properties = component) properties->define_property(ToBeDeleted, short(1));
  }
}

Feature QORMfImportFactory::CreateImportFromTool(Path* selection, int associative, int, Path* active) {
  Feature source = FindOn<QORIBasicTool>(selection), part = Part();
  if (!source) return nullptr;
  Unfinished made;
  Feature body = made.Add(qor::Take(source->Instanciate(" ", GetImpl(), 0)));
  if (associative != 1) QORSpecChangeReference(body, nullptr, 0);
  MarkCopies(body);

  QORListValQORBaseUnknown_var exported;
  if (QORIMechanicalExport_var exports = source) exports->ListExportableFeatures(exported);
  QORISpecAttribute_var imports;
  if (exported.Size() && associative == 1)
    imports = body->AddAttribute(MaListOfImports, tk_list, tk_specobject, sp_NEUTRAL);

  Feature former = QORIPrtPart_var(part)->GetCurrentFeature();
  made.Add([=] { QORIPrtManagement_var(part)->SetCurrentFeature(former); });
  QORIPrtManagement_var(part)->SetCurrentFeature(body);
  for (const QORBaseUnknown_var& feature : exported) {
    QORPathElement_var path = qor::Take(new QORPathElement(selection));
    path->InitToTopElement();
    path->AddChildElement(feature);
    Feature import = CreateImportFromGeometricalElement(path, 1, 1, active, 0);
    if (!import) {
      factoryTrace("    >> la creation de l import a echoue ");
      continue;
    }
    if (imports) imports->SetSpecObject(import);
    QORIDescendants_var(body)->AppendChild(import);
  }
  made.Keep();
  return body;
}
