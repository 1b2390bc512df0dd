#include "PartKernel/brep/feature_scope.h"

#include "PartKernel/brep/QORMfBRepServices.h"
#include "PartKernel/dumps/QORMfBRepDump.h"
#include "PartKernel/elements/QORMfGeometricalElement.h"
#include "PartKernel/errors/mf_assert.h"
#include "PartKernel/interfaces/QORINamingPart.h"
#include "PartKernel/traces/QORMfTrace.h"
#include "naming/QORBrpGraph.h"

static void TraceFeature(unsigned long mask, const char* text, const QORISpecObject_var& feature) {
  if (!QORMfBRepDump::Debug(mask)) return;
  QORMfTrace::trace << text;
  QORMfBRepDump::DumpFTR(feature, 0);
  QORMfTrace::trace << endl;
}

static void TraceScope(const char* text, const QORISpecObject_var& feature, QORBrpScope* scope) {
  TraceFeature(MFDebug_Scope, text, feature);
  if (QORMfBRepDump::Debug(MFDebug_Scope)) QORMfBRepDump::DumpScope("Impl", feature, scope);
}

QORBrpScope* FeatureScope::Find(const QORISpecObject_var& feature, const QORBrpGraph* graph) {
  return graph ? graph->FindScope(QORMfGetDiezele(feature)) : nullptr;
}

QORBrpScope* FeatureScope::Create(const QORISpecObject_var& feature, QORBrpGraph* graph) {
  if (!graph) MfRefuse("cannot get QORBrpGraph");
  QORBrpScope* scope = graph->CreateScope(QORMfGetDiezele(feature));
  TraceScope("*** Create Scope *** ", feature, scope);
  return scope;
}

// Selections lead to the nodes of the scope, so the part lets go of them first.
void FeatureScope::Delete(const QORISpecObject_var& feature, QORBrpGraph* graph) {
  QORBrpScope* scope = Find(feature, graph);
  if (!scope) return;
  QORError* error = qor::Guard([&] {
    QORMfGeometricalElement::FormerResults former(scope);
    QORIMechanicalFeature_var member = feature;
    if (QORINamingPart_var part = member ? member->GetPart() : nullptr) part->UnsetBRepAccessesInScope(scope);
    TraceScope("*** Delete Scope *** ", feature, scope);
    graph->DeleteScope(scope);
    former.RemoveUnused();
  });
  if (error) TraceFeature(MFDebug_Error, "*** ERROR *** ", feature);
  Flush(error);
}
