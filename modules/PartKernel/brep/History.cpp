// Which feature made an edge or a vertex, and which of several features comes first in the history of the part. Bodies
// hold chains of shapes; a boolean operation in one body consumes another one with all its history.
#include "PartKernel/brep/QORMfBRepUtils.h"
#include "PartKernel/errors/MfAssert.h"
#include "PartKernel/interfaces/QORIMfShapeAccess.h"
#include "PartKernel/interfaces/QORIMfSolidBodyAccess.h"
#include "PartKernel/interfaces/QORIPrtBooleanOperation.h"
#include "PartKernel/interfaces/QORIRSur.h"
#include "PartKernel/interfaces/QORIShapeFeatureBody.h"
#include "PartKernel/interfaces/QORISlaveGeometry.h"
#include "features/QORIDescendants.h"

using Utils = QORMfBRepUtils;
using Feature = QORISpecObject_var;

static void AddOnce(const Feature& feature, Utils::Features& features) {
  if (!features.Locate(feature)) features.Append(feature);
}

// --- Who made an edge or a vertex ---

void Utils::ListLastFeaturesOfFaces(const QORIRSur_var& face1, const QORIRSur_var& face2, Features& features) {
  MfAssert(face1, "RSur1 != NULL_var");
  MfAssert(face2, "RSur2 != NULL_var");
  for (const QORIRSur_var& face : {face1, face2})
    for (QORIBRepAccess* elementary : face->ListModificationAccesses())
      AddOnce(qor::Take(elementary)->GetLastFeature(), features);
}

void Utils::ListNextShapes(const Feature& feature, Features& shapes) {
  QORIShapeFeatureBody_var shape = feature;
  while (shape && (shape = shape->GetNextShape())) shapes.Append(shape);
}
static Utils::Features NextShapesOf(const Feature& feature) {
  QORISlaveGeometry_var slave = feature;
  Utils::Features shapes;
  Utils::ListNextShapes(slave && slave->IsSlave() ? slave->IsSlaveTo() : feature, shapes);
  return shapes;
}
static bool IsCombination(const Feature& feature) { return bool(QORIPrtBooleanOperation_var(feature)); }

// Where two ways through the history first meet: in a shape or its result, or in an operation that combines bodies.
static Feature FindMeeting(const Utils::Features& way1, const Utils::Features& way2) {
  for (const Feature& shape1 : way1)
    for (const Feature& shape2 : way2) {
      Feature result = Utils::GetResultFeature(shape1);
      if (shape1 == shape2 || result == Utils::GetResultFeature(shape2)) return result;
      if (IsCombination(shape1)) return shape1;
      if (IsCombination(shape2)) return shape2;
    }
  return nullptr;
}
// The same when the feature has no shapes behind it.
static Feature FindOn(const Utils::Features& way, const Feature& feature) {
  for (const Feature& shape : way) {
    if (feature == shape) return Utils::GetResultFeature(feature);
    if (feature == Utils::GetResultFeature(shape)) return feature;
    if (IsCombination(shape)) return shape;
  }
  return nullptr;
}
Feature Utils::GetInitialFeatureOfFedge(const Feature& feature1, const Feature& feature2) {
  if (feature1 == feature2) return feature1;
  Features next1 = NextShapesOf(feature1), next2 = NextShapesOf(feature2);
  Feature initial;
  if (next1.Size() && next2.Size()) {
    next1.InsertAt(1, feature1);
    next2.InsertAt(1, feature2);
    initial = FindMeeting(next1, next2);
  } else {
    initial = next1.Size() ? FindOn(next1, feature2) : FindOn(next2, feature1);
  }
  if (!initial) qor::Raise(new QORMfErrInternalError("initial feature not found for this Fedge"));
  return initial;
}

// The feature that ends its body, when all others lead to it; else the first one.
Feature Utils::GetInitialFeatureOfFvertex(const Features& features) {
  MfAssert(features.Size() >= 1, "nbFeatures >= 1");
  Feature initial = features[1], last;
  if (std::ranges::any_of(features, [&](const Feature& feature) { return feature != initial; })) {
    Features next;
    int countOfLast = 0;
    for (const Feature& feature : features) {
      int before = next.Size();
      ListNextShapes(feature, next);
      if (next.Size() > before) continue;
      last = feature;
      ++countOfLast;
    }
    if (last && std::ranges::count(next, last) == features.Size() - countOfLast) initial = last;
  }
  if (!initial) qor::Raise(new QORMfErrInternalError("initial feature not found for this Fvertex"));
  return initial;
}

// --- Order ---

static bool FindBody(const Feature& shape, Feature& body) {
  QORIMfSolidBodyAccess_var access = shape;
  QORBaseUnknown_var found;
  if (access) access->GetSolidBody(found);
  if (found) body = found;
  return bool(access);
}
void Utils::GetToolContext(const Feature& feature, Feature& shape, Feature& tool, Feature& usingShape,
                           Feature& usingTool) {
  if (!shape) shape = GetReferenceFeature(feature);
  Feature body;
  bool hasBody = FindBody(shape, body);
  if (!tool) tool = body;
  QORIMfShapeAccess_var users = tool;
  if (!hasBody || !users) return;

  Features operations;
  users->GetShapeFeatures(operations);
  if (operations.Size() > 1) qor::Raise(new QORMfErrInternalError("le Tool a plusieurs shapes"));
  usingShape = operations.Size() ? operations[1] : nullptr;
  if (!usingShape) return;
  MfAssert(usingShape != shape, "ShapeInPreviousTool!=Shape");
  if (FindBody(usingShape, usingTool)) MfAssert(usingTool != tool, "PreviousTool!=Tool");
}

namespace {
// A feature stands in a body, the operation that consumes that body in another one, and so on.
struct Place {
  Feature tool, shape;
  int Position() const { return QORIDescendants_var(tool)->GetPosition(shape); }
};
std::vector<Place> PlacesOf(const Feature& feature) {
  std::vector<Place> places;
  for (Feature current = feature; current;) {
    MfAssert(places.size() < 100, "count<100");  // bodies that consume each other
    Feature shape, tool, usingShape, usingTool;
    Utils::GetToolContext(current, shape, tool, usingShape, usingTool);
    if (!tool) break;
    places.push_back({tool, shape});
    current = usingShape;
  }
  return places;
}
}  // namespace

// In the innermost body that both belong to. There, an operation comes after all that it combines.
int Utils::CompareFeatures(const Feature& feature1, const Feature& feature2) {
  std::vector<Place> places1 = PlacesOf(feature1), places2 = PlacesOf(feature2);
  for (const Place& place1 : places1)
    for (const Place& place2 : places2) {
      if (place1.tool != place2.tool) continue;
      int order = place2.Position() - place1.Position();
      return order ? order : int(places1.size()) - int(places2.size());
    }
  return 0;
}

// Features of separate bodies cannot be compared and keep their order.
int Utils::SortFeatures(const Features& features, Features& sorted) {
  std::vector<Feature> order;
  Features distinct = features;
  distinct.RemoveDuplicates();
  for (const Feature& feature : distinct) {
    auto isLater = [&](const Feature& other) { return CompareFeatures(feature, other) > 0; };
    order.insert(std::ranges::find_if(order, isLater), feature);
  }
  for (const Feature& feature : order) sorted.Append(feature);
  return distinct.Size();
}
int Utils::GetEarliestFeature(const Features& features, Feature& earliest) {
  Features sorted;
  QORError* error = qor::Guard([&] { SortFeatures(features, sorted); });
  if (error && !error->IsAKindOf(QORMfErrAssertFailed::ClassName())) qor::Raise(error);
  Flush(error);
  earliest = !error && sorted.Size() ? sorted[1] : nullptr;
  return earliest ? features.Locate(earliest) : 0;
}
