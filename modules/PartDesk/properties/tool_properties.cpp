// How bodies and geometrical sets look. A body that an operation takes in looks like the one that it becomes part of.
#include "PartDesk/interfaces/QORIPrtProperties.h"
#include "PartDesk/properties/QORMechMeshProperty.h"
#include "PartDesk/services/MMUITrace.h"
#include "PartDesk/services/hierarchies.h"
#include "PartFacets/interfaces/QORIBasicTool.h"
#include "PartFacets/interfaces/QORIPrtPart.h"
#include "PartKernel/interfaces/QORIMechanicalTool.h"
#include "PartKernel/interfaces/QORIPrtBooleanOperation.h"
#include "features/QORIDescendants.h"
#include "features/QORIModelEvents.h"
#include "features/QORIProperty.h"
#include "features/notices/notices.h"

namespace {
struct DefaultColor {
  int red, green, blue;

  explicit DefaultColor(QORBaseUnknown* tool)
      : DefaultColor(QORIMechanicalTool_var(tool) ? DefaultColor{210, 210, 255} : DefaultColor{243, 254, 177}) {}

 private:
  DefaultColor(int red, int green, int blue) : red(red), green(green), blue(blue) {}
};
}  // namespace

// The operation that takes the body in; empty for a body that stands for itself.
static QORIPrtBooleanOperation_var FindOperation(QORBaseUnknown* tool) {
  QORIMechanicalTool_var body(tool);
  return body ? body->GetBooleanOperation() : nullptr;
}

// The display stores the defaults on each new body. They are no choice of the user, and what takes the body in decides;
// unless somebody chose the same for a body that was taken in already.
class QORMechToolMeshProperty : public QORMechMeshProperty {
  QOR_CLASS(QORMechToolMeshProperty, QORExtIMeshGraphicProperties)

  void SetColor(int red, int green, int blue) override {
    QORMechMeshProperty::SetColor(red, green, blue);
    if (FindOperation(GetImpl())) Set(qor::Look::MeansColor, 1);
  }

  void SetOpacity(int opacity) override {
    QORMechMeshProperty::SetOpacity(opacity);
    if (FindOperation(GetImpl())) Set(qor::Look::MeansOpacity, 1);
  }

 protected:
  static constexpr int Opaque = 255;

  bool HasOwnColor() override {
    if (!QORMechMeshProperty::HasOwnColor()) return false;
    if (Get(qor::Look::MeansColor)) return true;
    DefaultColor usual(GetImpl());
    return Get(qor::Look::Red) != usual.red || Get(qor::Look::Green) != usual.green ||
           Get(qor::Look::Blue) != usual.blue;
  }

  bool HasOwnOpacity() override {
    return QORMechMeshProperty::HasOwnOpacity() && (Get(qor::Look::Opacity) != Opaque || Get(qor::Look::MeansOpacity));
  }

  int GetFatherColor(int& red, int& green, int& blue) override {
    if (QORIMeshGraphicProperties_var father = FindLookOfOperation()) return father->GetColor(red, green, blue);
    DefaultColor usual(GetImpl());
    red = usual.red;
    green = usual.green;
    blue = usual.blue;
    return 0;
  }

  int GetFatherOpacity() override {
    QORIMeshGraphicProperties_var father = FindLookOfOperation();
    return father ? father->GetOpacity() : Opaque;
  }

 private:
  QORIMeshGraphicProperties_var FindLookOfOperation() const {
    QORIPrtBooleanOperation_var operation = FindOperation(GetImpl());
    return operation ? GetVisuFather(operation) : nullptr;
  }
};
QOR_REGISTER(QORMechToolMeshProperty, DataExtension, "RidadudovaZavuzazUI", "MechanicalTool", "HSXTool")
QOR_ANSWERS(QORMechToolMeshProperty, QORIMeshGraphicProperties)

static void Redisplay(const QORISpecObject_var& feature) {
  QORIModelEvents_var displays = feature;
  QORModifyAttribut notice(feature, feature, QORIMeshGraphicProperties::ClassId(), 0,
                           QORPathElement(feature->GetImpl()));
  if (displays) displays->Dispatch(notice);
}

// A part has no look of its own: who colours it colours all bodies and sets that stand for themselves.
class QORMechPartMeshProperty : public QORExtIMeshGraphicProperties {
  QOR_CLASS(QORMechPartMeshProperty, QORExtIMeshGraphicProperties)

  void SetColor(int red, int green, int blue) override {
    ForEachTool([&](QORIMeshGraphicProperties& look) { look.SetColor(red, green, blue); });
  }

  int GetColor(int& red, int& green, int& blue) override {
    QORIMeshGraphicProperties_var main = MainBody();
    return main ? main->GetColor(red, green, blue) : QORExtIMeshGraphicProperties::GetColor(red, green, blue);
  }

  void SetOpacity(int opacity) override {
    ForEachTool([&](QORIMeshGraphicProperties& look) { look.SetOpacity(opacity); });
  }

  int GetOpacity() override {
    QORIMeshGraphicProperties_var main = MainBody();
    return main ? main->GetOpacity() : QORExtIMeshGraphicProperties::GetOpacity();
  }

 private:
  QORBaseUnknown_var MainBody() const {
    QORIPrtPart_var part = GetImpl();
    return part ? QORBaseUnknown_var(part->GetMainTool()) : nullptr;
  }

  template <class Change>
  void ForEachTool(Change&& change) {
    for (const QORISpecObject_var& tool : qor::ChildrenOf(GetImpl(), QORIBasicTool::ClassName())) {
      QORIMeshGraphicProperties_var look = tool;
      if (!look || FindOperation(tool)) continue;
      change(*look.operator->());
      Redisplay(tool);
    }
  }
};
QOR_REGISTER(QORMechPartMeshProperty, DataExtension, "RidadudovaZavuzazUI", "MechanicalPart")
QOR_ANSWERS(QORMechPartMeshProperty, QORIMeshGraphicProperties)

class QORMechToolEdgeProperty : public QORExtIEdgeGraphicProperties {
  QOR_CLASS(QORMechToolEdgeProperty, QORExtIEdgeGraphicProperties)
};
QOR_REGISTER(QORMechToolEdgeProperty, DataExtension, "RidadudovaZavuzazUI", "MechanicalTool", "HSXTool")
QOR_ANSWERS(QORMechToolEdgeProperty, QORIEdgeGraphicProperties)

class QORMechToolDeleteProperty : public qor::Answers<qor::Object, QORIPrtProperties> {
  QOR_CLASS(QORMechToolDeleteProperty, QORBaseUnknown)
  void DeleteMeshProperty(int withDescendants) override;
};
QOR_REGISTER(QORMechToolDeleteProperty, CodeExtension, "RidadudovaZavuzazUI", "MechanicalTool", "HSXTool")
QOR_ANSWERS(QORMechToolDeleteProperty, QORIPrtProperties)

void QORMechToolDeleteProperty::DeleteMeshProperty(int withDescendants) {
  QORISpecObject_var self = GetImpl();
  propertyTrace("--> QORMechToolDeleteProperty::DeleteMeshProperty ", self);
  if (QORIProperty_var properties = self; properties && properties->is_property_defined(qor::MeshValues)) {
    propertyTrace("Property found for ", self);
    properties->delete_property(qor::MeshValues);
    QORIMeshGraphicProperties_var look = self;
    DefaultColor usual(self);
    if (look && !FindOperation(self)) look->SetColor(usual.red, usual.green, usual.blue);
  }
  QORIDescendants_var below = self;
  if (!withDescendants || !below) return;
  QORListValQORISpecObject_var features;
  below->GetAllChildren(QORIPrtProperties::ClassName(), features);
  for (const QORIPrtProperties_var feature : features) feature->DeleteMeshProperty(withDescendants);
}

// What a part was given went to its bodies and sets.
class QORMechPartDeleteProperty : public qor::Answers<qor::Object, QORIPrtProperties> {
  QOR_CLASS(QORMechPartDeleteProperty, QORBaseUnknown)

  void DeleteMeshProperty(int withDescendants) override {
    for (const QORISpecObject_var& child : qor::ChildrenOf(GetImpl(), QORIPrtProperties::ClassName())) {
      if (FindOperation(child) || !(withDescendants || QORIBasicTool_var(child))) continue;
      QORIPrtProperties_var(child)->DeleteMeshProperty(withDescendants);
      Redisplay(child);
    }
  }
};
QOR_REGISTER(QORMechPartDeleteProperty, CodeExtension, "RidadudovaZavuzazUI", "MechanicalPart")
QOR_ANSWERS(QORMechPartDeleteProperty, QORIPrtProperties)
