#include "features/notices/graphic_properties.h"

#include "features/QORIProperty.h"

QOR_REGISTER(QORMeshGraphicAttribut, Implementation, "SysKernel")
QOR_ANSWERS(QORMeshGraphicAttribut, QORIMeshGraphicProperties)
QOR_REGISTER(QORLineicGraphicAttribut, Implementation, "SysKernel")
QOR_ANSWERS(QORLineicGraphicAttribut, QORILineicGraphicProperties)

using qor::MeshValues;
static const char EdgeValues[] = "EdgeVisuAttr", LineicValues[] = "LineicVisuAttr", PointValues[] = "PointVisuAttr",
                  SurfacicValues[] = "SurfacicVisuAttr", ShowValue[] = "ShowAttribut";

namespace qor {
Look ReadLook(QORBaseUnknown* object, const char* property, Look unless) {
  QORIProperty_var properties(object);
  if (!properties || !properties->is_property_defined(property)) return unless;
  return {properties->get_property_value(property).GetULong()};
}

void WriteLook(QORBaseUnknown* object, const char* property, Look look) {
  if (QORIProperty_var properties(object); properties) properties->define_property(property, look.packed);
}
}  // namespace qor

#define KEPT_AS(CLASS, PROPERTY)                                         \
  QOR_REGISTER(CLASS, DataExtension, "SysKernel")                        \
  qor::Look CLASS::Read() { return qor::ReadLook(GetImpl(), PROPERTY); } \
  void CLASS::Write(qor::Look look) { return qor::WriteLook(GetImpl(), PROPERTY, look); }
KEPT_AS(QORExtIMeshGraphicProperties, MeshValues)
KEPT_AS(QORExtIEdgeGraphicProperties, EdgeValues)
KEPT_AS(QORExtILineicGraphicProperties, LineicValues)
KEPT_AS(QORExtIPointGraphicProperties, PointValues)

void QORExtIPointGraphicProperties::SetValue(const QORIPointGraphicProperties_var& other) {
  if (!other) return;
  TakeCommonValues(other);
  SetPointType(other->GetPointType());
}

QOR_REGISTER(QORExtISurfacicGraphicProperties, DataExtension, "SysKernel")

int QORExtISurfacicGraphicProperties::Get(int part) { return qor::ReadLook(GetImpl(), SurfacicValues, {0}).Get(part); }

void QORExtISurfacicGraphicProperties::Set(int part, int value) {
  qor::Look look = qor::ReadLook(GetImpl(), SurfacicValues, {0});
  look.Set(part, value);
  qor::WriteLook(GetImpl(), SurfacicValues, look);
}

void QORExtISurfacicGraphicProperties::SetValue(const QORISurfacicGraphicProperties_var& other) {
  if (!other) return;
  SetVisualizationMode(other->GetVisualizationMode());
  SetIsoparsNumberInU(other->GetIsoparsNumberInU());
  SetIsoparsNumberInV(other->GetIsoparsNumberInV());
}

static int IsDefined(const QORIProperty_var& properties, const char* name) {
  return properties && properties->is_property_defined(name);
}

int IsMeshPropertyDefined(const QORBaseUnknown_var& object) { return IsDefined(object, MeshValues); }

int IsEdgePropertyDefined(const QORBaseUnknown_var& object) { return IsDefined(object, EdgeValues); }

class QORExtIGraphicProperties : public qor::Answers<qor::Object, QORIGraphicProperties> {
  QOR_CLASS(QORExtIGraphicProperties, QORBaseUnknown)

  void SetShowAttribut(int shown) override {
    if (QORIProperty_var properties(GetImpl()); properties) properties->define_property(ShowValue, short(shown));
  }

  int GetShowAttribut() override {
    QORIProperty_var properties(GetImpl());
    return IsDefined(properties, ShowValue) ? properties->get_property_value(ShowValue).GetShort() : 1;
  }
};
QOR_REGISTER(QORExtIGraphicProperties, CodeExtension, "SysKernel", "QORSpecObject")
QOR_ANSWERS(QORExtIGraphicProperties, QORIGraphicProperties)

// What features answer whose own types say nothing else. The bases themselves answer nothing: a derived class whose
// condition refuses would otherwise fall back on them.
#define DEFAULT_OF(KIND)                                                                  \
  class QORDefault##KIND##Properties : public QORExtI##KIND##GraphicProperties {          \
    QOR_CLASS(QORDefault##KIND##Properties, QORExtI##KIND##GraphicProperties)             \
  };                                                                                      \
  QOR_REGISTER(QORDefault##KIND##Properties, DataExtension, "SysKernel", "QORSpecObject") \
  QOR_ANSWERS(QORDefault##KIND##Properties, QORI##KIND##GraphicProperties)
DEFAULT_OF(Mesh)
DEFAULT_OF(Edge)
DEFAULT_OF(Lineic)
DEFAULT_OF(Point)
DEFAULT_OF(Surfacic)
