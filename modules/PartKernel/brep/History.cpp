// Which feature made an edge or a vertex, and which of several features comes first in the history of the part. Bodies
// hold chains of shapes; a boolean operation in one body consumes another one with all its history.
#include "PartKernel/brep/QORMfBRepUtils.h"
#include "PartKernel/errors/mf_assert.h"
#include "PartKernel/interfaces/QORIMfShapeAccess.h"
#include "PartKernel/interfaces/QORIMfSolidBodyAccess.h"
#include "PartKernel/interfaces/QORIRSur.h"
#include "PartKernel/interfaces/QORIShapeFeatureBody.h"
#include "features/QORIDescendants.h"

using Feature = QORISpecObject_var;

static void AddOnce(const Feature& feature, QORMfBRepUtils::Features& features) { features.AppendOnce(feature); }

void QORMfBRepUtils::ListLastFeaturesOfFaces(const QORIRSur_var& face1, const QORIRSur_var& face2, Features& features) {
  MfAssert(face1, "RSur1 != NULL_var");
  MfAssert(face2, "RSur2 != NULL_var");
  for (const QORIRSur_var& face : {face1, face2})
    for (QORIBRepAccess* elementary : face->ListModificationAccesses())
      AddOnce(qor::Take(elementary)->GetLastFeature(), features);
}

void QORMfBRepUtils::ListNextShapes(const Feature& feature, Features& shapes) {
  QORIShapeFeatureBody_var shape = feature;
  while (shape && (shape = shape->GetNextShape())) shapes.Append(shape);
}

// --- Order ---

static bool FindBody(const Feature& shape, Feature& body) {
  QORIMfSolidBodyAccess_var access = shape;
  QORBaseUnknown_var found;
  if (access) access->GetSolidBody(found);
  if (found) body = found;
  return bool(access);
}

void QORMfBRepUtils::GetToolContext(const Feature& feature, Feature& shape, Feature& tool, Feature& usingShape,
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
  usingShape = operations.First();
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
    QORMfBRepUtils::GetToolContext(current, shape, tool, usingShape, usingTool);
    if (!tool) break;
    places.push_back({tool, shape});
    current = usingShape;
  }
  return places;
}

// The shapes that stand for two features in the innermost body that holds both, if there is one. Above 0: the first one
// is earlier. An operation comes after all that it combines.
struct Comparison {
  Feature shape1, shape2;
  int order = 0;
};

Comparison Compare(const Feature& feature1, const Feature& feature2) {
  std::vector<Place> places1 = PlacesOf(feature1), places2 = PlacesOf(feature2);
  for (const Place& place : places1) {
    auto other = std::ranges::find(places2, place.tool, &Place::tool);
    if (other == places2.end()) continue;
    int order = other->Position() - place.Position();
    return {place.shape, other->shape, order ? order : int(places1.size()) - int(places2.size())};
  }
  return {};
}
}  // namespace

int QORMfBRepUtils::CompareFeatures(const Feature& feature1, const Feature& feature2) {
  return Compare(feature1, feature2).order;
}

// Features of separate bodies cannot be compared and keep their order.
int QORMfBRepUtils::SortFeatures(const Features& features, Features& sorted) {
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

int QORMfBRepUtils::GetEarliestFeature(const Features& features, Feature& earliest) {
  Features sorted;
  QORError* error = qor::Guard([&] { SortFeatures(features, sorted); });
  if (error && !error->IsAKindOf(QORMfErrAssertFailed::ClassName())) qor::Raise(error);
  Flush(error);
  earliest = !error && sorted.Size() ? sorted[1] : nullptr;
  return earliest ? features.Locate(earliest) : 0;
}

// --- Who made an edge or a vertex ---

// The shape from which on the part has the faces of both features, or empty.
static Feature FindMeeting(const Feature& feature1, const Feature& feature2) {
  Comparison found = Compare(feature1, feature2);
  return found.order > 0 ? found.shape2 : found.shape1;
}

// Features that differ make it together, so the place to look for it is a result.
Feature QORMfBRepUtils::GetInitialFeatureOfFedge(const Feature& feature1, const Feature& feature2) {
  if (feature1 == feature2) return feature1;
  Feature shape = FindMeeting(feature1, feature2);
  if (!shape) qor::Raise(new QORMfErrInternalError("initial feature not found for this Fedge"));
  return GetResultFeature(shape);
}

// The first feature when its faces never meet the others.
Feature QORMfBRepUtils::GetInitialFeatureOfFvertex(const Features& features) {
  MfAssert(features.Size() >= 1, "nbFeatures >= 1");
  Feature initial = features[1], shape = initial;
  bool haveOneMaker = std::ranges::all_of(features, [&](const Feature& feature) { return feature == initial; });
  for (const Feature& feature : features)
    if (shape) shape = FindMeeting(shape, feature);
  if (shape && !haveOneMaker) initial = GetResultFeature(shape);
  if (!initial) qor::Raise(new QORMfErrInternalError("initial feature not found for this Fvertex"));
  return initial;
}
