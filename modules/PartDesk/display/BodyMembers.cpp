#include "PartDesk/display/BodyMembers.h"

#include <algorithm>
#include <memory>

#include "PartDesk/interfaces/QORIMmuShowManage.h"
#include "PartDesk/services/QORMMUIServices.h"
#include "PartDesk/services/QORMuiGeometryOwner.h"
#include "PartDesk/services/hierarchies.h"
#include "PartKernel/interfaces/QORIMechanicalCCP.h"
#include "PartKernel/interfaces/QORIMechanicalProperties.h"
#include "PartKernel/interfaces/QORIMechanicalTool.h"
#include "PartKernel/interfaces/QORIPrtBooleanOperation.h"
#include "PartKernel/interfaces/QORIShapeFeatureBody.h"
#include "PartKernel/interfaces/QORIShapeFeatureProperties.h"
#include "PartKernel/interfaces/QORIUpdateError.h"
#include "PartKernel/structure/QORMmSpecRelations.h"
#include "PartPrefs/settings/QORMMTreeViewSettings.h"
#include "knowledge/outside/QORISketch.h"

using Feature = QORISpecObject_var;

// --- Bodies around a feature ---

static Feature NearestBody(Feature feature) {
  while (feature && !QORIMechanicalTool_var(feature)) {
    Feature father = GetVisuFather(feature);
    feature = father ? father : feature->GetFather();
  }
  return feature;
}

static Feature BodyAbove(const Feature& feature) {
  return QORMMUIServices(feature).VisuFather(QORIMechanicalTool::ClassId());
}

Feature FindOutermostBody(const Feature& feature) {
  Feature body = QORIMechanicalTool_var(feature) ? feature : BodyAbove(feature);
  while (Feature above = body ? BodyAbove(body) : nullptr) body = above;
  return body;
}

// --- Errors ---

static bool HasError(const Feature& feature) {
  QORIUpdateError_var errors = feature;
  return errors && errors->GetUpdateError();
}

// Also the error of something that the shape is made from.
static bool CannotBeBuilt(const Feature& member) {
  if (HasError(member)) return !qor::IsInactive(member);
  QORIMechanicalCCP_var sources = QORIShapeFeatureBody_var(member) ? member : nullptr;
  if (!sources) return false;
  auto specifications = sources->GiveMeYourFavoriteSpecifications();
  return std::ranges::any_of(specifications, HasError);
}

// --- The walk ---
//
// Goes through the members in their order. What comes before the current feature can make up the solid, what comes
// behind it cannot. The walk is behind from the first of these on:
//   - a member within which the current feature lies, or a shape made from the sketch that is current;
//   - a shape that cannot be built: nothing that follows has a solid;
//   - what follows the current feature. Only a current sketch that the body does not show ends nothing.
// In the end all candidates go when the body shows no solid at all.

BodyMembers::BodyMembers(const Feature& body, int isOperationBehind) : body(body) {
  QORMMUIServices services(body);
  current = services.CurrentFeature();
  toCurrent = services.SonAndParentOfCurrent();
  if (QORISketch_var(current) && QORIMechanicalTool_var(body)) {
    std::unique_ptr<QORListValQORBaseUnknown_var> pointing(
        QORMmSpecRelations(current).GetPointingElements(QORIShapeFeatureBody::ClassId(), MmInputLinks));
    users = pointing ? *pointing : QORListValQORBaseUnknown_var{current->GetFather()};
  }
  for (const Feature& member : ListVisuChildren(body)) {
    if (member == toCurrent && !(member == current)) place = Behind;
    if (QORMuiGeometryOwner(member).IsSolid())
      AddSolid(member);
    else
      beside.Append(member);
    if (member == current && place == Before && EndsSolid(member)) place = Behind;
  }
  if (!ShowsSolid(isOperationBehind)) candidates.RemoveAll();
}

void BodyMembers::AddSolid(const Feature& member) {
  if (QORIPrtBooleanOperation_var(member)) operations.push_back({member, place == Behind});
  bool isMadeFromCurrent = users.Locate(member);
  if (isMadeFromCurrent && member == toCurrent) inWork = member;
  const bool fails = CannotBeBuilt(member);
  if (isMadeFromCurrent || fails) place = Behind;
  if (QORIShapeFeatureProperties_var drawn = fails ? member : nullptr)  // that has no picture but its sketch
    beside.Append(drawn->GiveMeYourFavoriteSketches());
  if (place == Before) candidates.Append(member);
}

bool BodyMembers::EndsSolid(const Feature& member) const {
  QORIMmuShowManage_var sketches = QORISketch_var(member) ? body : nullptr;
  return !sketches || sketches->IsChildShown(member);
}

// A body that another one takes in shows nothing of its own, unless people work in it or before the operation.
bool BodyMembers::ShowsSolid(int isOperationBehind) const {
  if (NearestBody(current) == body) return true;
  Feature outermost = FindOutermostBody(current);
  bool hidesOthers = QORMMTreeViewSettings::GetTreeViewSettings()->GetVisuLocalTool() && outermost &&
                     outermost == FindOutermostBody(body);
  QORIMechanicalTool_var shapes = body;
  bool isTakenIn = shapes && shapes->GetBooleanOperation();
  return !hidesOthers && (!isTakenIn || isOperationBehind);
}
