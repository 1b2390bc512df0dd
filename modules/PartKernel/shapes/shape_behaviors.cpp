// Where an element stands: in a body, in an open body, or on its own as a datum; who works on a body and which body
// holds a solid.
#include "PartKernel/interfaces/QORIGeometricalElement.h"
#include "PartKernel/interfaces/QORIHSXTool.h"
#include "PartKernel/interfaces/QORIMechanicalImport.h"
#include "PartKernel/interfaces/QORIMechanicalTool.h"
#include "PartKernel/interfaces/QORIMf3DBehavior.h"
#include "PartKernel/interfaces/QORIMfHiddenGeomElt.h"
#include "PartKernel/interfaces/QORIMfShapeAccess.h"
#include "PartKernel/interfaces/QORIMfSolidBodyAccess.h"
#include "PartKernel/interfaces/QORISlaveGeometry.h"
#include "PartKernel/traces/TraceLines.h"
#include "features/QORIProperty.h"
#include "features/QORISpecObject.h"
#include "geometry/QORBody.h"

static TraceLines behaviorTrace("MMBehavior", "QORMfShape trace");

static HRESULT Answer(bool yes) { return yes ? S_OK : E_FAIL; }

class QORMf3DBehaviorImpl : public qor::Answers<qor::Object, QORIMf3DBehavior> {
  QOR_CLASS(QORMf3DBehaviorImpl, QORBaseUnknown)

  HRESULT IsASolid() override {
    bool isSolid = bool(QORIMechanicalTool_var(Father()));
    behaviorTrace(" (QORMf3DBehaviorImpl::IsASolid) ", QORISpecObject_var(GetImpl()),
                  isSolid ? " est un feature Shapewright" : " n est pas un feature Shapewright");
    return Answer(isSolid);
  }

  HRESULT IsAShape() override {
    bool isShape = bool(QORIHSXTool_var(Father()));
    behaviorTrace(QORISpecObject_var(GetImpl()), isShape ? " est un feature HSX" : " n est pas un feature HSX");
    return Answer(isShape);
  }

  HRESULT IsADatum() override;

 private:
  QORISpecObject_var Father() const { return QORISpecObject_var(GetImpl())->GetFather(); }
};
QOR_REGISTER(QORMf3DBehaviorImpl, CodeExtension, "RidadudovaZavuzaz", "GeometricalElement3D")
QOR_ANSWERS(QORMf3DBehaviorImpl, QORIMf3DBehavior)

HRESULT QORMf3DBehaviorImpl::IsADatum() {
  behaviorTrace("IsADatum ", QORISpecObject_var(GetImpl()));
  QORIProperty_var properties = GetImpl();
  for (const char* mark : {"FromGen7ToJW", "datum_property_to_be_deleted", "FromArtToShape"})
    if (properties->is_property_defined(mark)) return S_OK;
  if (QORISlaveGeometry_var slave = GetImpl()) return Answer(!slave->IsSlaveTo());
  if (QORIMechanicalImport_var(GetImpl())) return S_OK;
  return Answer(!QORBody_var(QORIGeometricalElement_var(GetImpl())->GetGeometryResult()));
}

class QORMfShapeBehaviorImpl : public QORMf3DBehaviorImpl {
  QOR_CLASS(QORMfShapeBehaviorImpl, QORMf3DBehaviorImpl)

  HRESULT IsADatum() override { return E_FAIL; }
};
QOR_REGISTER(QORMfShapeBehaviorImpl, CodeExtension, "RidadudovaZavuzaz", "MechanicalShapeFeature")
QOR_ANSWERS(QORMfShapeBehaviorImpl, QORIMf3DBehavior)

// --- Bodies ---

class QORMfShapeAccessImpl : public qor::Answers<qor::Object, QORIMfShapeAccess> {
  QOR_CLASS(QORMfShapeAccessImpl, QORBaseUnknown)

  HRESULT GetShapeFeatures(QORListValQORISpecObject_var& features) override {
    static TraceLines trace("ShpToolAccess", "QORMfShape trace");
    trace("-> recuperation du shape feature :", QORISpecObject_var(GetImpl()));
    QORIMechanicalTool_var body = GetImpl();
    if (!body) return E_FAIL;
    if (QORISpecObject_var operation = body->GetBooleanOperation()) {
      features.Append(operation);
      trace("\t on vient d ajouter l operation booleenne :", operation);
    }
    return S_OK;
  }
};
QOR_REGISTER(QORMfShapeAccessImpl, CodeExtension, "RidadudovaZavuzaz", "MechanicalTool")
QOR_ANSWERS(QORMfShapeAccessImpl, QORIMfShapeAccess)

// What people see in place of the feature: itself, unless it is hidden.
static QORISpecObject_var Visible(const QORISpecObject_var& feature) {
  QORIMfHiddenGeomElt_var hidden = feature;
  if (!hidden) return feature;
  QORISpecObject_var visible;
  hidden->GetVisibleElement(visible);
  return visible;
}

class QORMfSolidBodyAccessImpl : public qor::Answers<qor::Object, QORIMfSolidBodyAccess> {
  QOR_CLASS(QORMfSolidBodyAccessImpl, QORBaseUnknown)

  HRESULT GetSolidBody(QORBaseUnknown_var& body) override {
    static TraceLines trace("ShpeToolAccess", "QORMfShape trace");
    QORISpecObject_var solid = GetImpl();
    trace("-> recuperation du solid body :", solid);
    QORISlaveGeometry_var slave = QORIMfHiddenGeomElt_var(solid) ? nullptr : solid;
    QORISpecObject_var seen = Visible(slave ? slave->IsSlaveTo() : solid);
    if (!seen) {
      trace("-> impossible de rechercher le feature associe ");
      return E_FAIL;
    }
    trace("-> recherche du pere de :", seen);
    QORIMechanicalTool_var father = seen->GetFather();
    if (!father) return E_FAIL;
    trace(" -> le MechanicalTool recupere est : ", QORISpecObject_var(father));
    body = father;
    return S_OK;
  }
};
QOR_REGISTER(QORMfSolidBodyAccessImpl, CodeExtension, "RidadudovaZavuzaz", "Solid")
QOR_ANSWERS(QORMfSolidBodyAccessImpl, QORIMfSolidBodyAccess)
