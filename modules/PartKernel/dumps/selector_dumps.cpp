// What selectors and connectors stand for, as a naming reference that people can read.
#include "PartKernel/brep/QORMfBRepServices.h"
#include "PartKernel/dumps/lines.h"
#include "PartKernel/interfaces/QORIBRepAccess.h"
#include "PartKernel/interfaces/QORIGeometricalElement.h"
#include "PartKernel/interfaces/QORIMfBRep.h"
#include "PartKernel/selection/QORMfBRepResolve.h"
#include "PartKernel/selection/brep_labels.h"
#include "features/QORIContainer.h"
#include "features/QORINamingContext.h"
#include "naming/QORNamingReference.h"
#include "naming/QORReportSelect.h"

using namespace dumps;

// A selector that goes back to the object that gave it, however its use ends.
template <class Owner>
static void DumpSelectorOf(const Owner& owner, const QORISpecObject_var& inContainerOf) {
  QORReportSelect* selector = owner->GetSelector();
  QORError* error = qor::Guard([&] {
    QORINamingContext_var context = inContainerOf ? inContainerOf->GetFeatContainer() : nullptr;
    if (selector && context)
      QORMfBRepDump::DumpSelector(selector, context);
    else
      WriteLine(red, "*** WARNING *** ", yellow, " Selector : ***NullPointer***");
  });
  owner->ReleaseSelector(selector);
  if (error) qor::Raise(error);
}

void QORMfBRepDump::DumpLabel(const QORBaseUnknown_var& object) {
  Guarded("QORMfBRepDump::DumpLabel ", [&] {
    if (QORIBRepAccess_var selection = object) {
      QORISpecObject_var part = selection->GetNamingContext(QORISpecObject::ClassName());
      if (!part) WriteLine(red, "*** WARNING *** ", yellow, "part : ***NullPointer***");
      DumpSelectorOf(selection, part);
    } else if (QORIMfBRep_var brep = object) {
      DumpSelectorOf(brep, brep);
    } else {
      WriteLine(red, "*** WARNING *** ", yellow, " Selector : ***NullPointer***");
    }
  });
}

static void RefuseSelector(const char* missing) { WriteLine(comError, "Dump Selector (", missing, ")"); }

void QORMfBRepDump::DumpSelector(QORReportSelect* selector, const QORINamingContext_var& context) {
  if (!selector) return RefuseSelector("Selector : *** NullPointer ***");
  bool isDone = Guarded("Dump Selector", [&] {
    auto reference = qor::Take(QORMfBRepResolve::GetNamingReference(selector, context));
    if (!reference) return RefuseSelector("Selector : *** namingReference ***");
    DumpJN("selector : ", reference);
  });
  if (!isDone) Write(endl);
}

void QORMfBRepDump::DumpSelector(QORReportSelect* selector, QORBrpScope* scope) {
  if (!selector) return RefuseSelector("Selector : *** NullPointer ***");
  if (!scope) return RefuseSelector("scope : *** NullPointer ***");
  Guarded("Dump Selector", [&] {
    QORISpecObject_var feature = FeatureOf(scope);
    if (!feature) return RefuseSelector("feature : *** NullPointer ***");
    QORINamingContext_var context = feature->GetFeatContainer();
    if (!context) return RefuseSelector("namingContext : *** NullPointer ***");
    DumpSelector(selector, context);
  });
}

void QORMfBRepDump::DumpConnector(const QORBaseUnknown_var& object, const QORUnicodeString& label) {
  if (!object) return WriteLine("feature de resolution  : *** Null Pointer *** ");
  bool isDone = Guarded("Dump Connector", [&] {
    QORISpecObject_var feature = object;
    Write(comment, "feature de resolution  <", static_cast<const void*>(object->GetImpl()),
          "> : ", feature ? feature->GetName() : "", "  #", QORMfGetDiezele(feature), green, " (", object->IsA(), ",",
          object->GetImpl()->IsA(), ")");
    QORIGeometricalElement_var element = feature;
    if (QORBrpScope* scope = element ? element->GetScope() : nullptr)
      Write("  (scope : *", scope->GetBrpEle(), ")", endl);
    else
      Write(" (", comError, " scope NULL)", endl);
    QORINamingContext_var context = feature ? feature->GetFeatContainer() : nullptr;
    QORUnicodeString name, letter;  // stored labels begin with a letter for what is meant of the element
    if (QORMfDecodeMechanicalExtendedLabel(label, name, letter)) name = label;
    auto reference = qor::Take(context ? QORMfBRepResolve::GetNamingReference(name, context) : nullptr);
    if (reference) DumpJN("label : ", reference);
  });
  if (!isDone) Write(endl);
}
