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

BodyMembers::BodyMembers(const Feature& body, int isBehind) : body(body) {
  QORMMUIServices services(body);
  current = services.CurrentFeature();
  toCurrent = services.SonAndParentOfCurrent();
  QORIMechanicalTool_var shapes = body;
  if (QORISketch_var(current) && shapes) {
    std::unique_ptr<QORListValQORBaseUnknown_var> pointing(
        QORMmSpecRelations(current).GetPointingElements(QORIShapeFeatureBody::ClassId(), MmInputLinks));
    users = pointing ? *pointing : QORListValQORBaseUnknown_var{current->GetFather()};
  }
  for (const Feature& member : ListVisuChildren(body)) Add(member);

  // A body that another one takes in shows nothing of its own, unless people work in it or before the operation.
  bool isAtWork = NearestBody(current) == body, isTakenIn = shapes && shapes->GetBooleanOperation();
  Feature outermost = FindOutermostBody(current);
  bool hidesOthers = QORMMTreeViewSettings::GetTreeViewSettings()->GetVisuLocalTool() && outermost &&
                     outermost == FindOutermostBody(body);
  bool stays = isAtWork || (!hidesOthers && (!isTakenIn || isBehind));
  if (!stays) candidates.RemoveAll();
}

void BodyMembers::Add(const Feature& member) {
  bool isCurrent = member == current;
  if (!isCurrent && toCurrent && member == toCurrent) past = true;
  if (QORMuiGeometryOwner(member).IsSolid())
    AddSolid(member);
  else
    beside.Append(member);
  if (!isCurrent || past) return;
  QORIMmuShowManage_var sketches = QORISketch_var(member) ? body : nullptr;
  past = !sketches || sketches->IsChildShown(member);
}

void BodyMembers::AddSolid(const Feature& member) {
  if (QORIPrtBooleanOperation_var(member)) operations.push_back({member, past});
  if (users.Locate(member)) {
    past = true;
    if (toCurrent && member == toCurrent) inWork = member;
  }
  past = past || CannotBeBuilt(member);
  if (!past) candidates.Append(member);
}
