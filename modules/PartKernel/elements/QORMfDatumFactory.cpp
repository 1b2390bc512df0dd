#include "PartKernel/elements/QORMfDatumFactory.h"

#include <memory>

#include "NumKit/QORMathPlane.h"
#include "PartFacets/interfaces/QORI3DGeometricalElement.h"
#include "PartFacets/interfaces/QORIMmGeneralSettings.h"
#include "PartFacets/interfaces/QORIPrtContainer.h"
#include "PartKernel/brep/QORMfBRepServices.h"
#include "PartKernel/brep/QORMfReportNamingStructure.h"
#include "PartKernel/brep/QORMfTopoServices.h"
#include "PartKernel/catalog/FeatureNames.h"
#include "PartKernel/import/factory/paths.h"
#include "PartKernel/interfaces/QORIBRepAccess.h"
#include "PartKernel/interfaces/QORIBloc.h"
#include "PartKernel/interfaces/QORIGeometricalElement.h"
#include "PartKernel/interfaces/QORIMMNotifier.h"
#include "PartKernel/interfaces/QORIMechanicalImportFactory.h"
#include "PartKernel/interfaces/QORIPrtContCCPManagement.h"
#include "features/documents/QORDocument.h"
#include "features/notices/graphic_properties.h"
#include "features/startups.h"
#include "geometry/QORBody.h"
#include "geometry/QORINewDuplicate.h"
#include "geometry/QORLine.h"
#include "geometry/QORPlane.h"
#include "geometry/QORPoint.h"
#include "geometry/operators/QORZRKJournalList.h"
#include "knowledge/outside/QORIHSXFactory.h"
#include "naming/QORProcReport.h"
#include "products/QORIProduct.h"

QOR_REGISTER(QORMfDatumFactory, DataExtension, "RidadudovaZavuzaz", "QORPrtCont")
QOR_ANSWERS(QORMfDatumFactory, QORIDatumFactory)

// --- Explicit elements ---

static QORBaseUnknown_var FirstOf(const QORListValQORBaseUnknown_var* geometry) {
  return geometry && geometry->Size() ? (*geometry)[1] : QORBaseUnknown_var();
}

QORISpecObject_var QORMfDatumFactory::CreateDatumPoint(QORListValQORBaseUnknown_var* geometry) {
  QORIHSXFactory_var factory = GetImpl();
  QORPoint_var point = FirstOf(geometry);
  return factory && point ? factory->CreatePoint(point->GetPoint(), "") : nullptr;
}

QORISpecObject_var QORMfDatumFactory::CreateDatumLine(QORListValQORBaseUnknown_var* geometry) {
  QORIHSXFactory_var factory = GetImpl();
  QORLine_var line = FirstOf(geometry);
  if (!factory || !line) return nullptr;
  QORCrvLimits ends = line->limits();
  if (ends.IsEmpty()) ends = {0, 1};  // any two points tell an endless line
  return factory->CreateLine(line->point(ends.low), line->point(ends.high), "");
}

QORISpecObject_var QORMfDatumFactory::CreateDatumPlane(QORListValQORBaseUnknown_var* geometry) {
  QORIHSXFactory_var factory = GetImpl();
  QORPlane_var plane = FirstOf(geometry);
  return factory && plane ? factory->CreatePlane(plane->GetMathPlane(), "") : nullptr;
}

// --- Any datum ---

QORISpecObject_var QORMfDatumFactory::Instanciate(const QORUnicodeString& type, const QORUnicodeString& name) {
  QORISpecObject_var startUp = FindStartUp(QORISpecObject::ClassName(), type, type, GetImpl());
  return startUp ? qor::Take(startUp->Instanciate(name, GetImpl(), 0)) : nullptr;
}

void QORMfDatumFactory::PlaceInTool(const QORISpecObject_var& datum) {
  if (QORIPrtContCCPManagement_var tools = GetImpl()) tools->AddFeatureInTool(datum);
}

// A feature without result yet, of the kind that carries such a result.
QORISpecObject_var QORMfDatumFactory::CreateFor(const QORBaseUnknown_var& result, const QORUnicodeString& name) {
  constexpr int Volume = 3;
  QORBody_var body = result;
  int dimension = body ? QORMfTopoServices::GetLowDimension(body) : -1;
  if (dimension == Volume) return Instanciate(MfSolidGeom, name);
  if (dimension < 0) return Instanciate(MfGeom3D, name);
  QORIHSXFactory_var factory = GetImpl();
  return factory ? factory->CreateElement(dimension) : nullptr;
}

QORISpecObject_var QORMfDatumFactory::CreateDatum(QORListValQORBaseUnknown_var* geometry) {
  return CreateNamedDatum("", geometry);
}

QORISpecObject_var QORMfDatumFactory::CreateNamedDatum(const QORUnicodeString& name,
                                                       QORListValQORBaseUnknown_var* geometry) {
  QORBaseUnknown_var first = FirstOf(geometry);
  if (!first) return nullptr;
  QORBody_var body = first;
  // A body of one edge or vertex is as good as the line or point below it.
  QORListValQORBaseUnknown_var carrier;
  if (QORGeometry_var only = body ? QORMfTopoServices::GetBodyGeometry(body, 1, -1) : nullptr) carrier.Append(only);

  QORISpecObject_var datum;
  if (QORPoint_var(first))
    datum = CreateDatumPoint(geometry);
  else if (QORLine_var(first))
    datum = CreateDatumLine(geometry);
  else if (QORPlane_var(first))
    datum = CreateDatumPlane(geometry);
  else if (QORLine_var(FirstOf(&carrier)))
    datum = CreateDatumLine(&carrier);
  else if (QORPoint_var(FirstOf(&carrier)))
    datum = CreateDatumPoint(&carrier);
  else if ((datum = CreateFor(first, name)))
    if (QORIGeometricalElement_var element = datum) element->CreateScopeAndNodes(geometry);
  if (!datum) return nullptr;
  PlaceInTool(datum);
  datum->SetUpToDate(1);
  return datum;
}

// --- Copies of elements of older models ---

static bool IsOneOf(std::initializer_list<const char*> kinds, const QORINewDuplicate_var& element) {
  for (const char* kind : kinds)
    if (element->GetImpl()->IsAKindOf(kind)) return true;
  return false;
}

template <class I>
static bool Copy(const QORBaseUnknown_var& from, const QORBaseUnknown_var& to) {
  qor::Var<I> source = from, target = to;
  if (source && target) target->SetValue(source);
  return bool(source);
}

// The colour and visibility of lines are good for the edges and faces of a body, too.
template <class I>
static void CopyLook(const QORILineicGraphicProperties_var& lines, const qor::Var<I>& target) {
  int red = 0, green = 0, blue = 0;
  lines->GetColor(red, green, blue);
  target->SetColor(red, green, blue);
  target->SetShowMode(lines->GetShowMode());
  target->SetPickMode(lines->GetPickMode());
}

static void CarryLook(const QORBaseUnknown_var& from, const QORISpecObject_var& to, bool isBody) {
  if (Copy<QORIMeshGraphicProperties>(from, to) || Copy<QORIEdgeGraphicProperties>(from, to) ||
      Copy<QORIPointGraphicProperties>(from, to) || !Copy<QORILineicGraphicProperties>(from, to) || !isBody)
    return;
  QORILineicGraphicProperties_var lines = from;
  if (QORIEdgeGraphicProperties_var edges = to) {
    CopyLook(lines, edges);
    edges->SetLineType(lines->GetLineType());
    edges->SetThickness(lines->GetThickness());
  }
  if (QORIMeshGraphicProperties_var faces = to) CopyLook(lines, faces);
}

namespace {
struct CurrentJournal {  // for operations without one of their own

  explicit CurrentJournal(QORZRKJournalList* journal) { QORZRKJournalList::SetJournal(journal); }

  ~CurrentJournal() { QORZRKJournalList::SetJournal(nullptr); }
};
}  // namespace

QORISpecObject_var QORMfDatumFactory::CreateOldSolid(const QORINewDuplicate_var& element,
                                                     const QORIContainer_var& container,
                                                     QORListValQORBaseUnknown_var* duplicated) {
  QORIPrtContainer_var part = GetImpl();
  QORProcReport report(QORMfFindBrpGraph(part->GetBRepContainer()));
  CurrentJournal journal(report.GetZRKJournal());
  std::unique_ptr<QORListValQORBaseUnknown_var> copies(element->Duplicate(container, duplicated));
  QORBaseUnknown_var body = FirstOf(copies.get());
  if (!body) return nullptr;
  QORISpecObject_var datum = Instanciate(IsOneOf({"QOR__254_0", "QOR_7_1"}, element) ? MfSolidGeom : MfGeom3D, "");
  PlaceInTool(datum);
  QORReportAppliDatum result(QORMfGetDiezele(datum), body);
  report.Store(&result);
  datum->AddDelegatedInterface(body);
  return datum;
}

QORISpecObject_var QORMfDatumFactory::CreateOld(const QORINewDuplicate_var& element, const QORGeometry_var& geometry) {
  static constexpr struct {
    const char* kind;
    QORISpecObject_var (QORMfDatumFactory::*create)(QORListValQORBaseUnknown_var*);
  } kinds[] = {{"QOR_1_1", &QORMfDatumFactory::CreateDatumPoint},
               {"QOR_2_1", &QORMfDatumFactory::CreateDatumLine},
               {"QOR_4_1", &QORMfDatumFactory::CreateDatumPlane}};

  QORListValQORBaseUnknown_var list{geometry};
  for (auto& [kind, create] : kinds) {
    if (!IsOneOf({kind}, element)) continue;
    QORISpecObject_var datum = (this->*create)(&list);
    if (datum) PlaceInTool(datum);
    return datum;
  }
  return CreateDatum(&list);
}

QORListValQORISpecObject_var QORMfDatumFactory::CreateDatumCopies(const QORINewDuplicate_var& element,
                                                                  const QORIContainer_var& container,
                                                                  QORListValQORBaseUnknown_var* duplicated) {
  QORListValQORISpecObject_var datums;
  if (!element) return datums;
  auto add = [&](const QORISpecObject_var& datum, bool isBody) {
    if (!datum) return;
    CarryLook(element, datum, isBody);
    datums.Append(datum);
  };
  bool isOld = IsOneOf({"QORImplementationZALVO"}, element),
       isSimple = IsOneOf({"QOR_1_1", "QOR_2_1", "QOR_4_1", "QOR_1000_1", "QOR_1001_1"}, element);
  if (isOld && !isSimple) {
    add(CreateOldSolid(element, container, duplicated), true);
    return datums;
  }
  std::unique_ptr<QORListValQORBaseUnknown_var> copies(element->Duplicate(container, duplicated));
  if (!copies) return datums;
  for (QORGeometry_var copy : *copies) {
    QORBody_var body = copy;
    QORGeometry_var geometry = body ? QORMfTopoServices::GetBodyGeometry(body, -1) : nullptr;
    add(CreateOld(element, geometry ? geometry : copy), false);
  }
  return datums;
}

QORISpecObject_var QORMfDatumFactory::CreateDatumCopy(const QORINewDuplicate_var& element,
                                                      const QORIContainer_var& container) {
  QORListValQORISpecObject_var datums = CreateDatumCopies(element, container, nullptr);
  return datums.First();
}

// --- Selections in other products ---

QORISpecObject_var QORMfDatumFactory::ImportSelection(QORPathElement* target, QORPathElement* selection) {
  return ImportElement(target, selection,
                       FindOn<QORIBRepAccess>(selection)             ? QORIBRepAccess::ClassName()
                       : FindOn<QORI3DGeometricalElement>(selection) ? QORI3DGeometricalElement::ClassName()
                                                                     : QORGeometry::ClassName());
}

QORISpecObject_var QORMfDatumFactory::ImportElement(QORPathElement* target, QORPathElement* selection,
                                                    const char* interfaceName) {
  QORIProduct_var product = FindOn<QORIProduct>(selection);
  QORIMechanicalImportFactory_var factory = GetImpl();
  if (!product || product == FindOn<QORIProduct>(target) || !factory) return nullptr;

  QORIMmGeneralSettings_var settings = QORDocument::Of(GetImpl());
  bool keepsLink = settings && settings->GetSelectLink(),
       isShown = !settings || settings->GetImportsVisualizationMode() == 1;
  QORISpecObject_var import = keepsLink ? factory->CreateAssociativeImport(selection, interfaceName, target)
                                        : factory->CreateNonAssociativeImport(selection, interfaceName, target);
  // What belongs to another part stands still here, also when nothing leads back there.
  if (QORIBloc_var bloc = keepsLink ? nullptr : import) bloc->SetFixed(Fixed);
  if (!import || isShown) return import;
  if (QORIGraphicProperties_var look = import) look->SetShowAttribut(0);
  int hidden = 1;
  if (QORIMMNotifier_var notifier = import) notifier->NotifyShow(&hidden);
  return import;
}
