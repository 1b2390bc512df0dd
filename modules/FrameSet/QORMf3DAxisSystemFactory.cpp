#include "FrameSet/interfaces/QORIMf3DAxisSystemFactory.h"

#include "FrameSet/QORKeySetAxisSystem.h"
#include "FrameSet/coordinates.h"
#include "FrameSet/trace.h"
#include "NumKit/QORMathAxis.h"
#include "PartFacets/interfaces/QORIPrtContainer.h"
#include "PartKernel/interfaces/QORIFeaturize.h"
#include "PartKernel/interfaces/QORIMechanicalStartUpsFactory.h"
#include "PartKernel/interfaces/QORIMfBorderRedge.h"
#include "PartKernel/interfaces/QORIMfRedge.h"
#include "PartKernel/interfaces/QORIMfRsur.h"
#include "PartKernel/interfaces/QORIMfWireRedge.h"
#include "PartKernel/interfaces/brep_feature_codes.h"
#include "features/QORICatalogManager.h"
#include "features/QORIDescendants.h"
#include "features/QORISpecAttrAccess.h"
#include "features/startups.h"
#include "knowledge/QORICkeParmFactory.h"

static constexpr const char *StartUp = "AxisSystem", *Catalog = "AxisSystem.feat";
static const qor::CatalogBuilder builder(Catalog, [](const QORIContainer_var& catalog) {
  QORICatalogManager_var(catalog)->OpenCatalog("MechMod.feat", QORIContainer::ClassName());
  QORIMechanicalStartUpsFactory_var(catalog)->CreateStartUpAxisSystem(catalog);
});

class QORMf3DAxisSystemFactory : public qor::Answers<qor::Object, QORIMf3DAxisSystemFactory> {
  QOR_CLASS(QORMf3DAxisSystemFactory, QORBaseUnknown)
  HRESULT CreateAxisSystem(const QORIMf3DAxisSystem_var& source, QORIMf3DAxisSystem_var& created) override;
  HRESULT CreateAxisSystem(const QORICkeParm_var parameters[4][3], QORIMf3DAxisSystem_var& created) override;
  HRESULT CreateAxisSystem(const QORMathAxis& axis, QORIMf3DAxisSystem_var& created) override;
  HRESULT CreateAxisSystem(const QORMathPoint& origin, const QORMathVector& x, const QORMathVector& y,
                           QORIMf3DAxisSystem_var& created) override;

 private:
  QORISpecObject_var FindAxisSystemStartUp();
};
QOR_REGISTER(QORMf3DAxisSystemFactory, DataExtension, "RidadudovaZavuzaz", "QORFeatCont")
QOR_ANSWERS(QORMf3DAxisSystemFactory, QORIMf3DAxisSystemFactory)

QORISpecObject_var QORMf3DAxisSystemFactory::FindAxisSystemStartUp() {
  if (auto known = FindStartUp(QORISpecObject::ClassName(), StartUp, StartUp, GetImpl())) return known;
  axisSystemTrace("Open Catalog");
  QORIContainer_var catalog = QORICatalogManager_var(GetImpl())->OpenCatalog(Catalog, QORIContainer::ClassName());
  return FindStartUp(QORISpecObject::ClassName(), StartUp, StartUp, catalog);
}

HRESULT QORMf3DAxisSystemFactory::CreateAxisSystem(const QORICkeParm_var parameters[4][3],
                                                   QORIMf3DAxisSystem_var& created) {
  created = nullptr;
  QORISpecObject_var startUp = FindAxisSystemStartUp();
  if (!startUp) return E_FAIL;
  QORISpecObject_var feature = qor::Take(startUp->Instanciate("", GetImpl(), 0));
  created = feature;
  created->SetParm(parameters);

  QORISpecAttrAccess_var access = feature;
  access->SetInteger(QORKeySetAxisSystem::GetKeyAxisSystem_Mode(access), 0);
  auto* components = QORKeySetAxisSystem::GetKeyAxisSystem_FtrList(access);
  for (int row = 0; row < frames::Rows; ++row)
    for (int column = 0; column < frames::Columns; ++column) access->Append(components, parameters[row][column]);

  if (HRESULT status = created->SetOriginType(QORAxisSystemCoordinatesPoint)) return status;
  for (int axis = 1; axis <= 3; ++axis)
    if (HRESULT status = created->SetAxisType(axis, QORAxisSystemCoordinatesDirection)) return status;
  if (QORIDescendants_var part = qor::PartIn(GetImpl())) part->AppendChild(feature);
  return S_OK;
}

HRESULT QORMf3DAxisSystemFactory::CreateAxisSystem(const QORMathAxis& axis, QORIMf3DAxisSystem_var& created) {
  QORICkeParmFactory_var factory = GetImpl();
  QORICkeParm_var parameters[4][3];
  const char *rows[] = {"Origin", "XAxis", "YAxis", "ZAxis"}, *columns[] = {"X", "Y", "Z"};
  for (int row = 0; row < frames::Rows; ++row)
    for (int column = 0; column < frames::Columns; ++column) {
      QORUnicodeString name = QORUnicodeString(rows[row]) + columns[column];
      parameters[row][column] = row ? factory->MakeReal(name, 0) : factory->MakeLength(name, 0);
    }
  frames::Write(parameters, axis);
  return CreateAxisSystem(parameters, created);
}

HRESULT QORMf3DAxisSystemFactory::CreateAxisSystem(const QORMathPoint& origin, const QORMathVector& x,
                                                   const QORMathVector& y, QORIMf3DAxisSystem_var& created) {
  QORMathAxis axis;
  axis.SetOrigin(origin);
  axis.SetDirections(x, y, x ^ y);  // parallel vectors leave the canonical directions
  return CreateAxisSystem(axis, created);
}

// --- Copies ---

// A selected face, edge or vertex belongs to one axis system: the copy gets another selection of the same kind.
static QORBaseUnknown_var ForCopy(const QORBaseUnknown_var& element) {
  QORIFeaturize_var selection = element;
  if (!selection) return element;
  if (QORIMfRsur_var(element) || QORIMfRedge_var(element)) return selection->FeaturizeR(MfDuplicateFeature);
  if (QORIMfBorderRedge_var(element)) return selection->FeaturizeBorder(MfDuplicateFeature);
  if (QORIMfWireRedge_var(element)) return selection->FeaturizeWire(MfDuplicateFeature);
  return selection->FeaturizeF(MfDuplicateFeature);
}

HRESULT QORMf3DAxisSystemFactory::CreateAxisSystem(const QORIMf3DAxisSystem_var& source,
                                                   QORIMf3DAxisSystem_var& created) {
  QORIMf3DAxisSystem_var from = source;  // the caller may give one handle for both
  created = nullptr;
  if (!from) return E_INVALIDARG;
  QORMathAxis frame;
  from->GetMathAxis(frame);
  if (HRESULT status = CreateAxisSystem(frame, created)) return status;

  int originType;
  from->GetOriginType(originType);
  if (HRESULT status = created->SetOriginType(originType)) return status;
  for (int axis = 1; axis <= 3; ++axis) {
    QORAxisSystemDirectionType type;
    from->GetAxisType(axis, type);
    if (HRESULT status = created->SetAxisType(axis, type)) return status;
  }

  constexpr int Origin = 0;
  for (int number = Origin; number <= 3; ++number) {
    QORBaseUnknown_var element;
    number == Origin ? from->GetOriginPoint(element) : from->GetAxisDirection(number, element);
    if (!element) continue;
    QORBaseUnknown_var copy = ForCopy(element);
    if (!copy) return E_FAIL;
    HRESULT status = number == Origin ? created->SetOriginPoint(copy) : created->SetAxisDirection(number, copy);
    if (status) return status;
  }
  return S_OK;
}
