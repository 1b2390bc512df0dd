// Topological journals in the trace, and cards: the state of a feature as a line of numbers for programs that compare.
#include <cstring>
#include <memory>
#include <sstream>

#include "PartKernel/brep/QORMfBRepServices.h"
#include "PartKernel/brep/QORMfBRepUtils.h"
#include "PartKernel/dumps/lines.h"
#include "PartKernel/errors/mf_assert.h"
#include "PartKernel/interfaces/QORIBRepAccess.h"
#include "PartKernel/interfaces/QORIGeometricalElement.h"
#include "PartKernel/interfaces/QORIMechanicalImport.h"
#include "PartKernel/interfaces/QORIMechanicalProperties.h"
#include "PartKernel/interfaces/QORIUpdateError.h"
#include "PartKernel/selection/brep_decoding.h"
#include "features/QORIContainer.h"
#include "features/QORINamingContext.h"
#include "geometry/QORBody.h"
#include "geometry/operators/QORZRKJournalList.h"
#include "naming/QORBrpGraph.h"
#include "naming/QORNamingReference.h"

using namespace dumps;

// --- Journals ---

char* QORMfBRepDump::CastJournalTopo(QORZRKJournalList* journal) {
  if (!journal) return nullptr;
  std::ostringstream stream;
  journal->print(stream, 0);
  std::string text = stream.str();
  char* copy = new char[text.size() + 1];
  std::memcpy(copy, text.c_str(), text.size() + 1);
  return copy;
}

void QORMfBRepDump::DumpJournalTopo(QORZRKJournalList* journal) {
  static constexpr const char* title = "------------ DumpJournalTopo -------------";
  std::unique_ptr<char[]> text(CastJournalTopo(journal));
  if (!text) return Write(" Dump Journal Topo : *** Empty ***", endl);
  Write(enter, title, endl, text.get(), endl, leave, title, endl);
}

// --- Cards ---

namespace {
class Card {
 public:
  explicit Card(const QORISpecObject_var& feature) : text("$" + QORMfBRepDump::GetDiezeleString(feature)) {}

  void Add(const QORUnicodeString& field) { text += " " + field; }

  void Flag(bool value) { AddNumber(value, "%1i"); }

  void Count(int value) { AddNumber(value, "%5i"); }

  QORUnicodeString text;

 private:
  void AddNumber(int value, const char* format) {
    QORUnicodeString field;
    QORMfBRepDump::DumpInt(value, format, field);
    Add(field);
  }
};

QORBody_var BodyOf(const QORBrpScope* scope) {
  return scope && scope->GetNbAssociatedObjects() ? scope->GetAssociatedObject(1) : nullptr;
}

QORUnicodeString CardOf(const QORISpecObject_var& feature, const QORBrpScope* inGraph) {
  Card card(feature);
  card.Add(QORMfBRepDump::GetDiezeleString(feature->GetFather()));
  QORIUpdateError_var errors = feature;
  card.Flag(errors && errors->TestExistingUpdateError());
  card.Flag(feature->IsUpToDate(nullptr));
  card.Flag(qor::IsInactive(feature));
  QORIMechanicalImport_var import = feature;
  card.Flag(bool(import));
  card.Flag(import && import->IsImported());
  card.Flag(import && import->IsResultSynchronized());
  card.Flag(false);  // reserved, like the counts after the bodies
  QORIGeometricalElement_var element = feature;
  const QORBrpScope* own = element ? element->GetScope() : nullptr;
  for (const QORBrpScope* scope : {inGraph, own}) {
    card.Flag(scope);
    card.Count(scope ? scope->GetNbNodes() : 0);
  }
  for (const QORBrpScope* scope : {inGraph, own}) {
    card.Flag(bool(BodyOf(scope)));
    card.Count(0);
  }
  return card.text;
}

QORUnicodeString LineOf(const QORISpecObject_var& feature) {
  MfAssert(feature, "!!feature");
  return "#" + QORMfBRepDump::GetDiezeleString(feature);
}

QORUnicodeString Fault(const char* text) { return QORUnicodeString(" *** ERROR *** ") + text; }
}  // namespace

QORMfCheckCode QORMfBRepDump::DumpFeatureCarte(const QORISpecObject_var& feature, QORBrpGraph* graph,
                                               QORUnicodeString& card, QORListValQORUnicodeString& lines, int kind) {
  enum { WithNodes = 2, WithCells };

  MfAssert(feature, "!!feature");
  QORError* error = qor::Guard([&] {
    QORBrpScope* scope = graph ? graph->FindScope(QORMfGetDiezele(feature)) : nullptr;
    card = CardOf(feature, scope);
    for (int i = 1; kind == WithNodes && scope && i <= scope->GetNbNodes(); ++i)
      lines.Append(DumpNodeCarte(feature, scope->GetNode(i)));
    QORBody_var body = kind == WithCells ? BodyOf(scope) : nullptr;
    if (!body) return;
    for (const QORCell_var& cell : body->cells(-1)) lines.Append(DumpSelectCarte(feature, QORBRepDecode(cell, scope)));
  });
  if (error) WriteLine(comError, "QORMfCheckFeatureString ");
  if (error) Write(endl);
  Flush(error);
  return CheckOK;
}

QORUnicodeString QORMfBRepDump::DumpNodeCarte(const QORISpecObject_var& feature, QORBrpObject* node) {
  QORUnicodeString line = LineOf(feature);
  MfAssert(node, "node");
  QORINamingContext_var context = feature->GetFeatContainer();
  if (!context) return line + Fault("Invalide Node (namingContext KO)");
  QORBrpLocation* location = node->GetLocation();
  if (!location) return line + Fault("Invalide Node (location KO)");
  auto reference = qor::Take(location->GetNamingReference(context));
  if (!reference) return line + Fault("Invalide Node (namingReference KO)");
  return line + " " + reference->PrintableName().GetPrintable();
}

QORUnicodeString QORMfBRepDump::DumpSelectCarte(const QORISpecObject_var& feature,
                                                const QORIBRepAccess_var& selection) {
  QORUnicodeString line = LineOf(feature);
  if (!QORINamingContext_var(feature->GetFeatContainer()))
    return line + Fault("Invalide SelectObject (namingContext KO)");
  if (!selection) return line + Fault("Invalide Selecting Object");
  auto reference = qor::Take(selection->GetNamingReference());
  if (!reference) return line;
  line += " " + reference->PrintableName().GetPrintable();
  QORISpecObject_var last = selection->GetLastFeature();
  for (const QORISpecObject_var& related :
       {selection->GetInitialFeature(), selection->GetReferenceInitialFeature(), last,
        last ? QORMfBRepUtils::GetReferenceFeature(last) : nullptr, selection->GetSelectingFeature(),
        selection->GetReferenceSelectingFeature()})
    line += " " + GetDiezeleString(related);
  return line;
}
