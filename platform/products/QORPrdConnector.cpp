// Connectors of products.
#include <cstring>

#include "NumKit/plane/QORMathDirection2D.h"
#include "NumKit/plane/QORMathPoint2D.h"
#include "features/QORIConnectable.h"
#include "features/QORINamingContext.h"
#include "features/QORISpecObject.h"
#include "features/records/attributes.h"
#include "features/records/catalogs.h"
#include "geometry/QORGeometryTmp.h"
#include "geometry/placed.h"
#include "knowledge/outside/QORI2DAxis.h"
#include "knowledge/outside/QORI2DCircle.h"
#include "knowledge/outside/QORI2DLine.h"
#include "knowledge/outside/QORI2DPoint.h"
#include "knowledge/outside/QORI2DWFGeometry.h"
#include "knowledge/outside/QORISketch.h"
#include "products/QORIConnector.h"
#include "products/QORIMovable.h"
#include "products/QORIMove.h"
#include "products/QORIProduct.h"
#include "products/model.h"

using features::Feature, products::Attribute;

// What is drawn in a sketch, where that was built last. A circle stands for its axis, as a round edge does.
static QORGeometry_var DrawnInSpace(const QORI2DWFGeometry_var& drawn) {
  const QORISketch_var sketch = drawn ? drawn->GetSketch() : nullptr;
  const QORPlane_var built = sketch ? qor::ResultsOf(sketch->GetAxis(), QORPlane::ClassName()).First() : nullptr;
  if (!built) return nullptr;
  const QORMathPlane plane = built->GetMathPlane();
  QORMathPoint2D place;
  auto inSpace = [&] { return plane.EvalPoint(place.GetX(), place.GetY()); };
  if (const QORI2DPoint_var point = drawn) {
    point->GetPoint(place);
    return qor::PlacedPoint(inSpace());
  }
  if (const QORI2DCircle_var circle = drawn) {
    circle->GetCenter(place);
    return qor::PlacedLine(inSpace(), plane.GetNormal());
  }
  const QORI2DLine_var line = drawn;
  if (!line) return nullptr;
  QORMathDirection2D direction;
  line->GetLine(place, direction);
  double x, y;
  direction.GetCoord(x, y);
  return qor::PlacedLine(inSpace(), QORMathDirection(x * plane.GetFirstDirection() + y * plane.GetSecondDirection()));
}

class QORPrdConnector : public qor::Answers<qor::Object, QORIConnector, QORIMove> {
  QOR_CLASS(QORPrdConnector, QORBaseUnknown)

  QORIConnectable_var GiveAssociatedConnectable() override { return Product(); }

  // Features are linked. What a person picked on one is found again by its identifier in the content of the product.
  void SetConnectorElement(const QORILinkableObject_var& element) override {
    _SEQUENCE_octet identifier;
    Feature* feature = dynamic_cast<Feature*>(element ? element->GetImpl() : nullptr);
    features::WriteLink(Record(), Attribute().target, feature, 0);
    if (feature)
      identifier = element->GetName_B(QORILinkableObject::StoredName);
    else if (element)
      element->GetIdentifier(identifier);
    features::WriteOctets(Record(), Attribute().shapeConnector, identifier);
  }

  // Who needs a face as it was picked evaluates that.
  QORILinkableObject_var GiveReferenceObject() override { return Resolve(ResolveMode::Surface); }

  QORUnicodeString GiveConnectorType() override { return {}; }

  QORListValQORBaseUnknown_var* ListConnections() override { return nullptr; }

  QORListValQORBaseUnknown_var* ListFamilies() override { return nullptr; }

  QORMathTransformation* GiveContext() override {
    Feature* product = products::ReadPath(Record());
    return new QORMathTransformation(product ? products::WorldPlace(*product) : QORMathTransformation());
  }

  QORListValQORBaseUnknown_var Evaluate(const char* interfaceName, QORMathTransformation* transformation) override {
    QORListValQORBaseUnknown_var found;
    QORBaseUnknown_var object = Resolve(ModeFor(interfaceName));
    QORGeometry_var geometry = object;
    if (!geometry) geometry = DrawnInSpace(object);
    QORBaseUnknown_var instance =
        geometry && transformation ? qor::Take(qor::Unknown(GetInstance(geometry, *transformation))) : nullptr;
    for (auto& source : {instance, object})
      if (QORBaseUnknown_var face =
              source && !found.Size() ? qor::Take(source->QueryInterface(interfaceName)) : nullptr)
        found.Append(face);
    return found;
  }

  // Constraints of an assembly move what stands right below its root.
  void Move(const QORMathTransformation& motion) override {
    int status = 0;
    if (QORIMovable_var movable = Holder()) movable->MoveBy(motion, nullptr, status, 1);
  }

  QORListValQORBaseUnknown_var GetMovable() override {
    return Holder() ? QORListValQORBaseUnknown_var{Holder()} : QORListValQORBaseUnknown_var();
  }

 private:
  Feature& Record() const { return *static_cast<Feature*>(GetImpl()); }

  static int ModeFor(const char* interfaceName) {
    if (!std::strcmp(interfaceName, QORGeometry::ClassName())) return ResolveMode::Surface;
    if (!std::strcmp(interfaceName, QORISpecObject::ClassName())) return ResolveMode::Feature;
    return ResolveMode::Exact;
  }

  QORBaseUnknown_var Resolve(int mode) {
    QORIProduct_var product = Product();
    if (!product) return nullptr;  // what it held is no longer in the assembly
    if (Feature* feature = features::ReadExternal(Record(), Attribute().target, 0)) return feature;
    QORINamingContext_var names = product->ContentOf(0);
    if (!names) return nullptr;
    auto identifier = features::Read<_SEQUENCE_octet>(Record(), Attribute().shapeConnector, 0);
    return qor::Take(names->ResolveConnector(identifier, mode, QORILinkableObject::ClassName()));
  }

  QORBaseUnknown_var Product() const { return products::ReadPath(Record()); }

  QORBaseUnknown_var Holder() const { return Record().father; }
};
QOR_REGISTER(QORPrdConnector, DataExtension, "QORProductStructure1", "CONNECTOR")
QOR_ANSWERS(QORPrdConnector, QORIConnector)
QOR_ANSWERS(QORPrdConnector, QORIMove)
