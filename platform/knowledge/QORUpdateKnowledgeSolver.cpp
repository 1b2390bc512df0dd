#include "knowledge/QORUpdateKnowledgeSolver.h"

#include <set>

#include "features/QORIDescendants.h"
#include "knowledge/QORICkeNaming.h"
#include "knowledge/QORICkeParm.h"
#include "knowledge/QORICkeRelation.h"
#include "system/errors.h"

namespace {
// Relations stand in the relation sets of the part and of its parameter sets.
void ListRelations(const QORISpecObject_var& father, QORListValQORISpecObject_var& relations) {
  QORListValQORISpecObject_var children;
  if (QORIDescendants_var descendants = father; !!descendants)
    descendants->GetDirectChildren(QORISpecObject::ClassName(), children);
  for (const QORISpecObject_var& child : children) {
    if (child->IsSubTypeOf("Relation")) relations.Append(child);
    if (child->IsSubTypeOf("RelationSet") || child->IsSubTypeOf("ParameterSet")) ListRelations(child, relations);
  }
}

// Does it read, directly or through other parameters, a feature that is out of date?
bool WaitsForGeometry(const QORICkeRelation_var& relation, std::set<QORBaseUnknown*>& seen) {
  if (!relation || !seen.insert(relation->GetImpl()).second) return false;
  QORListValQORBaseUnknown_var inputs = relation->Inputs();
  inputs.Append(relation->Activity());
  for (auto& input : inputs) {
    QORICkeParm_var parameter = input;
    QORISpecObject_var feature = !parameter ? input : QORBaseUnknown_var(parameter->Naming());
    if (!!feature && !feature->IsUpToDate(nullptr)) return true;
    if (!!parameter && WaitsForGeometry(parameter->Driver(), seen)) return true;
  }
  return false;
}
}  // namespace

void QORUpdateKnowledgeSolver::Send(const QORISpecObject_var& part) {
  if (part->IsUpToDate(nullptr)) return;
  QORListValQORISpecObject_var relations;
  ListRelations(part, relations);
  QORError* first = nullptr;
  for (const QORISpecObject_var& relation : relations) {
    std::set<QORBaseUnknown*> seen;
    if (relation->IsUpToDate(nullptr) || WaitsForGeometry(relation, seen)) continue;
    QORError* error = qor::Guard([&] { relation->Update(nullptr); });
    if (error && first) Flush(error);
    if (!first) first = error;
  }
  if (first) qor::Raise(first);
}
