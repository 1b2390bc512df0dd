#include "TolSurf/elements/QORMFRGEFactory.h"

#include <memory>
#include <vector>

#include "PartFacets/interfaces/QORIContainerOfDocument.h"
#include "PartKernel/interfaces/QORIBRepAccess.h"
#include "PartKernel/interfaces/QORIMfBRep.h"
#include "TolSurf/association/QORMathComputeRGE.h"
#include "TolSurf/association/QORTTRSServices.h"
#include "TolSurf/elements/QORMFRGE.h"
#include "features/QORIContainer.h"
#include "features/QORIDescendants.h"
#include "features/QORILinkableObject.h"
#include "features/records/catalogs.h"
#include "geometry/QORGeometry.h"
#include "geometry/QORLine.h"
#include "geometry/QORPlane.h"
#include "geometry/QORPoint.h"
#include "knowledge/outside/QORIHSXFactory.h"
#include "products/QORIConnector.h"
#include "products/QORIMove.h"

QOR_REGISTER(QORMFRGEFactory, DataExtension, "TolSurf", "QORPrtCont", "QORProdCont", "QORTTRSCont")
QOR_ANSWERS(QORMFRGEFactory, QORIRGEFactory)

using MathRGE = std::unique_ptr<QORMathRGE>;

QORMFRGEFactory::QORMFRGEFactory() { QORTTRSTraces::TraceTTRS("QORMFRGEFactory::QORMFRGEFactory() ", 0); }

// The new feature belongs to its container.
static QORMFRGE* MakeRGE(QORMmrTTRSClass type, QORBaseUnknown* container) {
  QORMFRGE* made = NewRGE(type, features::ContainerOf(container));
  if (made) made->Release();
  return made;
}

static void Store(QORMFRGE& rge, int storage, const QORISpecObject_var& element, int position) {
  if (!element) return;
  rge.SelectAttribute(storage == RGEStorage::Referenced ? "ReferencedGeom" : "AgregatedGeom");
  rge.SetSpecObject(element, position);
}

static void SetStorage(QORMFRGE& rge, int storage) {
  rge.SelectAttribute("Type");
  rge.SetInteger(storage, 1);
}

// --- For a geometry ---

// The surface hangs below what moves the feature that made its face.
static void Hang(const QORISpecObject_var& rge, const QORIMfBRep_var& face) {
  QORListValQORBaseUnknown_var selections = face->ResolveBRep(nullptr);
  QORIBRepAccess_var selection = selections.First();
  QORISpecObject_var initial = selection ? selection->GetInitialFeature() : nullptr;
  if (!initial) return;
  QORTTRSTraces::TraceTTRS("==> initial du feature brep =", initial->GetName(), 0);
  QORIMove_var move = initial;
  QORListValQORBaseUnknown_var movables;
  if (move) movables = move->GetMovable();
  if (movables.Size() != 1) return;
  QORISpecObject_var movable = movables[1];
  QORIDescendants_var children = movable;
  if (!children) return;
  QORTTRSTraces::TraceTTRS("==>agregation de ", rge->GetName(), 0);
  QORTTRSTraces::TraceTTRS("==>sous le feature ", movable->GetName(), 0);
  children->AppendChild(rge);
}

HRESULT QORMFRGEFactory::CreateRGE(QORBaseUnknown_var& geometry, QORIRGE_var& rge) {
  QORTTRSTraces::TraceTTRS("QORMFRGEFactory::CreateRGE(Geometry)", 0);
  QORIRGE_var existing;
  QORISpecObject_var element = geometry;
  rge = nullptr;
  if (!element) return E_FAIL;  // only features can be kept and referred to
  if (QORTTRSServices::RetrieveRGE(element, existing) != S_OK) return E_FAIL;
  if (existing) {
    rge = existing;
    return S_OK;
  }
  QORIConnector_var connector = geometry;
  QORBaseUnknown_var reference = connector ? QORBaseUnknown_var(connector->GiveReferenceObject()) : nullptr;
  QORMFRGE* made = MakeRGE(QORTTRSServices::GetTTRSClass(reference ? reference : geometry), GetImpl());
  rge = made;
  if (!made) return E_FAIL;

  QORISpecObject_var self = made;
  QORIMfBRep_var face = geometry;
  SetStorage(*made, face ? RGEStorage::OwnedFace : RGEStorage::Referenced);
  if (!face) {
    Store(*made, RGEStorage::Referenced, element, 1);
    if (QORIDescendants_var children = geometry) children->AppendChild(self);
    return S_OK;
  }
  if (element->GetFather())
    element->ChangeFather("_FtrList", self, "AgregatedGeom");
  else
    Store(*made, RGEStorage::OwnedFace, element, 1);
  Hang(self, face);
  return S_OK;
}

// --- For a point, a line and a plane ---

HRESULT QORMFRGEFactory::CreateRGE(QORPoint_var& point, QORLine_var& line, QORPlane_var& plane, QORIRGE_var& rge,
                                   int owned) {
  QORISpecObject_var itsPoint = point, itsLine = line, itsPlane = plane;
  static constexpr QORMmrTTRSClass none = QORMmrTTRSClass_None;
  static constexpr QORMmrTTRSClass types[] = {
      // 1 for a point, 2 for a line, 4 for a plane
      none, QORMmrTTRSClass_Spherical, QORMmrTTRSClass_Cylindrical, QORMmrTTRSClass_Revolute, QORMmrTTRSClass_Planar,
      none, QORMmrTTRSClass_Prismatic, QORMmrTTRSClass_Complex};
  int present = (itsPoint ? 1 : 0) + (itsLine ? 2 : 0) + (itsPlane ? 4 : 0);
  QORMFRGE* made = MakeRGE(types[present], GetImpl());
  rge = made;
  if (!made) return E_FAIL;
  int storage = owned ? RGEStorage::OwnedDatums : RGEStorage::Referenced;
  bool isSimple = present == 1 || present == 2 || present == 4;
  SetStorage(*made, storage);
  Store(*made, storage, itsPoint, isSimple ? 1 : 2);
  Store(*made, storage, itsLine, isSimple ? 1 : 3);
  Store(*made, storage, itsPlane, isSimple ? 1 : 4);
  return S_OK;
}

QORIHSXFactory_var QORMFRGEFactory::GetShapeFactory() {
  QORILinkableObject_var linkable = GetImpl();
  QORIContainerOfDocument_var document = linkable ? linkable->GetDocument() : nullptr;
  QORIContainer* container = nullptr;
  if (document) document->GetSpecContainer(container);
  return container ? QORIHSXFactory_var(qor::Take(container)) : nullptr;
}

HRESULT QORMFRGEFactory::CreateRGE(QORMathRGE& math, QORIRGE_var& rge) {
  QORIHSXFactory_var shapes = GetShapeFactory();
  if (!shapes) return E_FAIL;
  QORMathPoint itsPoint;
  QORMathLine itsLine;
  QORMathPlane itsPlane;
  QORPoint_var point;
  QORLine_var line;
  QORPlane_var plane;
  if (math.GetMathPoint(itsPoint) == S_OK) point = shapes->CreatePoint(itsPoint, "");
  if (math.GetMathLine(itsLine) == S_OK)
    line = shapes->CreateLine(itsLine.GetOrigin(), itsLine.GetOrigin() + itsLine.GetDirection(), "");
  if (math.GetMathPlane(itsPlane) == S_OK) plane = shapes->CreatePlane(itsPlane, "");
  return CreateRGE(point, line, plane, rge, 1);
}

// --- For several surfaces ---

static MathRGE MathOf(const QORIRGE_var& rge) {
  QORMathRGE* math = nullptr;
  if (rge) rge->GetMathRGE(math);
  return MathRGE(math);
}

HRESULT QORMFRGEFactory::CreateRGE(QORIRGE_var& rge1, QORIRGE_var& rge2, QORIRGE_var& rge12) {
  QORTTRSTraces::TraceTTRS("QORMFRGEFactory::CreateRGE(QORIRGE_var& rge1, QORIRGE_var& rge2, QORIRGE_var& rge12)", 0);
  if (!rge1 || !rge2 || rge1 == rge2) {
    rge12 = rge1 ? QORIRGE_var(rge1) : QORIRGE_var(rge2);
    return rge12 ? S_OK : E_FAIL;
  }
  MathRGE both(QORMathComputeRGE::ComputeRGE(MathOf(rge1).get(), MathOf(rge2).get()));
  return both ? CreateRGE(*both, rge12) : E_FAIL;
}

HRESULT QORMFRGEFactory::CreateRGE(QORListValQORBaseUnknown_var& rges, QORIRGE_var& rge) {
  QORTTRSTraces::TraceTTRS("QORMFRGEFactory::CreateRGE(QORLISTV(QORBaseUnknown_var)& liste,  QORIRGE_var& resultat)",
                           0);
  rges.RemoveDuplicates();
  rge = rges.Size() == 1 ? QORIRGE_var(rges[1]) : nullptr;
  if (rges.Size() == 1) return rge ? S_OK : E_FAIL;
  std::vector<MathRGE> elements;
  QORRawCollPV collection;
  for (const QORBaseUnknown_var& member : rges) {
    elements.push_back(MathOf(member));
    if (!elements.back()) return E_FAIL;
    collection.Append(elements.back().get());
  }
  MathRGE all(QORMathComputeRGE::ComputeRGE(collection));
  return all ? CreateRGE(*all, rge) : E_FAIL;
}
