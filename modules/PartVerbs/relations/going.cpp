#include "PartVerbs/relations/going.h"

#include <algorithm>

#include "PartFacets/interfaces/QORIBasicTool.h"
#include "PartFacets/interfaces/QORIPrtContainer.h"
#include "PartFacets/interfaces/QORIPrtPart.h"
#include "PartKernel/interfaces/QORIBRepAccess.h"
#include "PartKernel/interfaces/QORICst.h"
#include "PartKernel/interfaces/QORIMechanicalFeature.h"
#include "PartKernel/interfaces/QORIMechanicalImport.h"
#include "PartVerbs/interfaces/object_sets.h"
#include "PartVerbs/relations/QORMcoRelationsAnalyse.h"
#include "features/QORIContainer.h"
#include "features/QORICutAndPastable.h"
#include "features/QORIDescendants.h"
#include "knowledge/QORICkeParm.h"
#include "knowledge/QORICkeRelation.h"
#include "knowledge/QORIParmPublisher.h"
#include "knowledge/QORParmDictionary.h"
#include "knowledge/outside/QORISketch.h"
#include "products/QORIConnector.h"
#include "products/services.h"
#include "system/errors.h"

using Objects = QORListValQORBaseUnknown_var;

Objects QORMcoWithContent(const Objects& features) {
  Objects all = features;
  for (const QORBaseUnknown_var& tool : features)
    if (QORIBasicTool_var(tool))
      for (const QORISpecObject_var& member : qor::DescendantsOf(tool)) all.Append(member->GetImpl());
  return QORMcoWithout(all, {});
}

// Each container knows what it takes along. One that refuses takes nothing.
Objects QORMcoListGoing(const Objects& features) {
  Objects going = features;
  for (const QORISpecObject_var feature : features) {
    QORICutAndPastable_var container = feature ? QORBaseUnknown_var(feature->GetFeatContainer()) : nullptr;
    if (!container) continue;
    Objects boundary, one{feature->GetImpl()};
    Flush(qor::Guard([&] { container->BoundaryRemove(boundary, &one, nullptr); }));
    for (const QORBaseUnknown_var& gone : boundary)
      if (gone) going.Append(gone->GetImpl());
  }
  return QORMcoWithContent(going);
}

bool QORMcoCanAllGo(const Objects& features) {
  Objects containers, boundary;
  for (const QORISpecObject_var feature : features)
    if (feature && feature->IsSubTypeOf("MechanicalFeature")) containers.AppendOnce(feature->GetFeatContainer());
  for (const QORICutAndPastable_var container : containers)
    if (container) Flush(qor::Guard([&] { container->BoundaryRemove(boundary, &features, nullptr); }));
  return std::ranges::all_of(features, [&](const QORISpecObject_var& feature) {
    return !feature || !feature->IsSubTypeOf("MechanicalFeature") ||
           std::ranges::any_of(boundary, [&](const QORBaseUnknown_var& gone) { return qor::IsWithin(feature, gone); });
  });
}

// A sketch outlives its shape, and with it what was dimensioned there.
static bool IsInSketchThatStays(const QORISpecObject_var& parameter, const QORMcoObjectSet& going) {
  for (QORISpecObject_var above = parameter; above && !going.Has(above); above = above->GetFather())
    if (QORISketch_var(above)) return true;
  return false;
}

Objects QORMcoListComputed(const Objects& features) {
  Objects going = QORMcoListGoing(features), owners;
  const QORMcoObjectSet gone(going);
  for (const QORIParmPublisher_var publisher : going) {
    if (!publisher) continue;
    for (const QORICkeParm_var& parameter : QORParmDictionary::VisibleParms(publisher, true)) {
      if (IsInSketchThatStays(parameter, gone)) continue;
      for (const QORICkeRelation_var relation : parameter->Relations(QORICkeParm::Readers)) {
        if (!relation || !relation->IsActive()) continue;
        for (const QORBaseUnknown_var& computed : relation->Outputs()) {
          QORBaseUnknown_var owner;
          if (QORMcoRelationsAnalyse(computed).FindRepresentative(owner) == S_OK) owners.Append(owner);
        }
      }
    }
  }
  return QORMcoWithout(owners, gone);
}

// A linked copy keeps its last shape, and the update tells that its source is gone. A sketch stands for the constraints
// in it, but stays without one of its lines.
Objects QORMcoListUsers(const Objects& features, const Objects& named) {
  Objects users, bereft;
  for (const QORBaseUnknown_var& gone : QORMcoListGoing(features)) {
    Objects ofThis;
    QORMcoRelationsAnalyse(gone).ListChildren(ofThis, QORMcoRelationsAnalyse::DirectOnly);
    for (const QORBaseUnknown_var& user : ofThis)
      if (!QORISketch_var(user) || !qor::IsWithin(gone, user)) users.Append(user);
  }
  for (const QORBaseUnknown_var& user : QORMcoWithout(users, QORMcoObjectSet(named)))
    if (!QORIMechanicalImport_var(user)) bereft.Append(user);
  return bereft;
}

// Only those that stay are asked for their own children: what goes may be a body with hundreds of shapes.
Objects QORMcoListBereft(const Objects& features, const Objects& named) {
  Objects users = QORMcoListUsers(features, named), bereft;
  QORMcoRelationsAnalyse::ComputeChildren(users, bereft, QORMcoRelationsAnalyse::AllLevels);
  bereft.Append(users);
  return QORMcoWithout(bereft, QORMcoObjectSet(named));
}

static bool IsPickedOn(const QORBaseUnknown_var& element, const QORMcoObjectSet& going) {
  QORIBRepAccess_var picked = element;
  QORListValQORISpecObject_var features;
  if (picked)
    features = picked->GetNecessaryFeatures();
  else
    features.Append(element);
  return std::ranges::any_of(features, [&](const QORISpecObject_var& feature) { return going.Has(feature); });
}

static void AddHolding(const QORISpecObject_var& component, const QORMcoObjectSet& going, Objects& holding) {
  for (const QORISpecAttribute_var& way : qor::LinksTo(component, QORIConnector::ClassName(), "Path")) {
    QORISpecObject_var connector = way->GetOwner();
    if (!IsPickedOn(QORIConnector_var(connector)->GiveReferenceObject(), going)) continue;
    for (const QORISpecAttribute_var& link : qor::LinksTo(connector, QORICst::ClassName()))
      holding.AppendOnce(link->GetOwner());
  }
}

Objects QORMcoListHolding(const Objects& features) {
  Objects all = QORMcoListGoing(features), parts, holding;
  QORMcoObjectSet going(all);
  for (const QORISpecObject_var feature : features)
    if (feature) parts.AppendOnce(qor::PartOf(feature));
  for (const QORIPrtPart_var part : parts)
    for (const QORIProduct_var instance :
         QORProdListAllVisualizableInstances(part ? part->GetRootProduct() : QORISpecObject_var()))
      if (QORIProduct_var above = instance->FatherOf())
        AddHolding(instance->ComponentIn(above->ReferenceOf()), going, holding);
  return holding;
}
