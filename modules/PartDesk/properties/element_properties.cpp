// How the elements of a part look: solids, surfaces, lines, points. Which properties an element has depends on what it
// is; the conditions tell.
#include "PartDesk/interfaces/QORIPrtProperties.h"
#include "PartDesk/properties/QORMechMeshProperty.h"
#include "PartDesk/properties/face_colors.h"
#include "PartDesk/services/MMUITrace.h"
#include "PartDesk/services/hierarchies.h"
#include "PartFacets/interfaces/QORIBasicTool.h"
#include "PartFacets/interfaces/QORIPrtPart.h"
#include "PartKernel/interfaces/QORIMf3DBehavior.h"
#include "PartKernel/interfaces/QORIMfBRep.h"
#include "PartKernel/interfaces/QORIMfMonoDimResult.h"
#include "PartKernel/interfaces/QORIMfZeroDimResult.h"
#include "PartKernel/interfaces/QORIPrtBooleanOperation.h"
#include "features/LifeCycleObject.h"
#include "features/QORIDescendants.h"
#include "features/QORIProperty.h"
#include "features/journal/Journal.h"
#include "geometry/QORLine.h"
#include "geometry/QORPlane.h"
#include "geometry/QORPoint.h"

// --- Conditions ---

template <class Interface>
static bool Answers(QORBaseUnknown* object) {
  return bool(qor::Var<Interface>(object));
}

static bool Asks(const GUID* asked, const GUID& offered, QORBaseUnknown* object) {
  return *asked == offered && Answers<QORISpecObject>(object);
}

extern "C" {
int QORGeomEltEdgeGPPreCond(QORBaseUnknown* object, const GUID* asked) {
  if (!Asks(asked, QORIEdgeGraphicProperties::ClassId(), object)) return 0;
  QORIMf3DBehavior_var behavior(object);
  bool isSolid = behavior && behavior->IsASolid() >= 0;
  return !isSolid && !Answers<QORPoint>(object) && !Answers<QORIMfMonoDimResult>(object);
}

int QORGeomEltLineicGPPreCond(QORBaseUnknown* object, const GUID* asked) {
  return Asks(asked, QORILineicGraphicProperties::ClassId(), object) &&
         (Answers<QORLine>(object) || Answers<QORIMfMonoDimResult>(object) || Answers<QORPlane>(object));
}

int QORGeomEltPointGPPreCond(QORBaseUnknown* object, const GUID* asked) {
  return Asks(asked, QORIPointGraphicProperties::ClassId(), object) &&
         (Answers<QORPoint>(object) || Answers<QORIMfZeroDimResult>(object));
}

int QORGeomEltMeshGPPreCond(QORBaseUnknown* object, const GUID* asked) {
  return Asks(asked, QORIMeshGraphicProperties::ClassId(), object) && !Answers<QORPoint>(object) &&
         !Answers<QORIMfMonoDimResult>(object);
}

int QORMuiIsASolid() { return 1; }
}

// --- What is stored on the element and nothing more ---

class QORGeomEltEdgeGP : public QORExtIEdgeGraphicProperties {
  QOR_CLASS(QORGeomEltEdgeGP, QORExtIEdgeGraphicProperties)
};
QOR_REGISTER(QORGeomEltEdgeGP, DataExtension, "RidadudovaZavuzazUI", "GeometricalElement3D")
QOR_ANSWERS_IF(QORGeomEltEdgeGP, QORIEdgeGraphicProperties, QORGeomEltEdgeGPPreCond)

class QORGeomEltLineicGP : public QORExtILineicGraphicProperties {
  QOR_CLASS(QORGeomEltLineicGP, QORExtILineicGraphicProperties)
};
QOR_REGISTER(QORGeomEltLineicGP, DataExtension, "RidadudovaZavuzazUI", "GeometricalElement3D")
QOR_ANSWERS_IF(QORGeomEltLineicGP, QORILineicGraphicProperties, QORGeomEltLineicGPPreCond)

class QORGeomEltPointGP : public QORExtIPointGraphicProperties {
  QOR_CLASS(QORGeomEltPointGP, QORExtIPointGraphicProperties)
};
QOR_REGISTER(QORGeomEltPointGP, DataExtension, "RidadudovaZavuzazUI", "GeometricalElement3D")
QOR_ANSWERS_IF(QORGeomEltPointGP, QORIPointGraphicProperties, QORGeomEltPointGPPreCond)

class QORMechGeomSurfGP : public QORExtISurfacicGraphicProperties {
  QOR_CLASS(QORMechGeomSurfGP, QORExtISurfacicGraphicProperties)
};
QOR_REGISTER(QORMechGeomSurfGP, DataExtension, "RidadudovaZavuzazUI", "GeometricalElement3D")
QOR_ANSWERS(QORMechGeomSurfGP, QORISurfacicGraphicProperties)

// --- Faces ---

// A boolean operation looks like the body that it takes in, and passes on to it what it is given.
class QORMechGeomMeshGP : public qor::Answers<QORMechMeshProperty, QORIPrtProperties> {
  QOR_CLASS(QORMechGeomMeshGP, QORExtIMeshGraphicProperties)
  QORMechGeomMeshGP();

  void SetColor(int red, int green, int blue) override {
    QORIMeshGraphicProperties_var operand = GetOperand();
    operand ? operand->SetColor(red, green, blue) : QORMechMeshProperty::SetColor(red, green, blue);
  }

  int GetColor(int& red, int& green, int& blue) override {
    QORIMeshGraphicProperties_var operand = GetOperand();
    return operand ? operand->GetColor(red, green, blue) : QORMechMeshProperty::GetColor(red, green, blue);
  }

  void SetOpacity(int opacity) override {
    QORIMeshGraphicProperties_var operand = GetOperand();
    operand ? operand->SetOpacity(opacity) : QORMechMeshProperty::SetOpacity(opacity);
  }

  int GetOpacity() override {
    QORIMeshGraphicProperties_var operand = GetOperand();
    return operand ? operand->GetOpacity() : QORMechMeshProperty::GetOpacity();
  }

  void DeleteMeshProperty(int withDescendants) override;

 protected:
  int GetFatherColor(int& red, int& green, int& blue) override {
    QORIMeshGraphicProperties_var father = FindLookOfFather();
    return father ? father->GetColor(red, green, blue) : QORExtIMeshGraphicProperties::GetColor(red, green, blue);
  }

  int GetFatherOpacity() override {
    QORIMeshGraphicProperties_var father = FindLookOfFather();
    return father ? father->GetOpacity() : QORExtIMeshGraphicProperties::GetOpacity();
  }

 private:
  // A part answers for its bodies. Planes and axis systems that lie beside them do not look like these.
  QORIMeshGraphicProperties_var FindLookOfFather() const {
    QORISpecObject_var father = GetVisuFather(GetImpl());
    return QORIPrtPart_var(father) ? nullptr : father;
  }

  QORIBasicTool_var GetOperand() const {
    QORIPrtBooleanOperation_var operation = GetImpl();
    return operation ? operation->GetSecondOperand() : nullptr;
  }
};
QOR_REGISTER(QORMechGeomMeshGP, DataExtension, "RidadudovaZavuzazUI", "GeometricalElement3D")
QOR_ANSWERS_IF(QORMechGeomMeshGP, QORIMeshGraphicProperties, QORGeomEltMeshGPPreCond)
QOR_ANSWERS(QORMechGeomMeshGP, QORIPrtProperties)

// An element whose faces or edges alone are hidden is hidden as a whole. To look at it is no step for undo.
QORMechGeomMeshGP::QORMechGeomMeshGP() {
  QORIEdgeGraphicProperties_var edges = GetImpl();
  if (!edges || edges->GetShowMode() == GetShowMode()) return;
  features::Journal::Pause pause;
  GetShowMode() ? SetShowMode(0) : edges->SetShowMode(0);
}

static void RemoveFaceColors(QORBaseUnknown* element) {
  for (const QORISpecObject_var& face : qor::DescendantsOf(element, QORIMfBRep::ClassName())) {
    if (!IsFeatureForColor(face)) continue;
    if (QORISpecObject_var father = face->GetFather())
      father->Remove(face);
    else if (LifeCycleObject_var life = face)
      life->remove(0);
  }
}

void QORMechGeomMeshGP::DeleteMeshProperty(int withDescendants) {
  QORISpecObject_var self = GetImpl();
  propertyTrace("--> ShapeProp::DeleteMeshProperty ", self);
  if (QORIProperty_var properties = self; properties && properties->is_property_defined(qor::MeshValues)) {
    propertyTrace("Property found for ", self);
    properties->delete_property(qor::MeshValues);
  }
  if (!withDescendants) return;
  if (!QORIPrtBooleanOperation_var(self)) return RemoveFaceColors(self);
  if (QORIPrtProperties_var operand = GetOperand()) operand->DeleteMeshProperty(withDescendants);
}
