// Constraints in a bloc and around it: those that lie inside, those that lead out, and all that they join.
#include "PartFacets/constraint_vocabulary.h"
#include "PartKernel/dumps/QORMfBRepDump.h"
#include "PartKernel/interfaces/QORIMechanicalProperties.h"
#include "PartKernel/solving/blocs/QORMfMFBloc.h"
#include "PartKernel/solving/blocs/solve_errors.h"
#include "PartKernel/solving/loading/solver_callbacks.h"
#include "PartKernel/solving/services/constraint_geometry.h"
#include "PartKernel/traces/QORMfTrace.h"
#include "products/QORIMove.h"

using Objects = QORListValQORBaseUnknown_var;

// --- Blocs above and below ---

Objects QORMfMFBloc::ListInternalCsts() {
  TracedCall call("ListInternalCsts", GetImpl());
  Objects constraints = ListCsts();
  for (const QORIBloc_var bloc : ListBlocs()) constraints.Append(bloc->ListInternalCsts());
  return call.Answer(constraints);
}

Objects QORMfMFBloc::ListInternalBlocs() {
  TracedCall call("ListInternalBlocs", GetImpl());
  Objects blocs = ListBlocs(), direct = blocs;
  for (const QORIBloc_var bloc : direct) blocs.Append(bloc->ListInternalBlocs());
  return call.Answer(blocs);
}

int QORMfMFBloc::LocateInListInternalBlocs(const QORIBloc_var& bloc) {
  TracedCall call("LocateInListInternalBlocs", GetImpl(), bloc);
  Objects direct = ListBlocs();
  if (int position = direct.Locate(bloc)) return position;
  for (int i = direct.Size(); i >= 1; --i)
    if (int position = QORIBloc_var(direct[i])->ListInternalBlocs().Locate(bloc)) return position;
  return 0;
}

Objects QORMfMFBloc::ListFatherBlocs() {
  TracedCall call("ListFatherBlocs", GetImpl());
  Objects fathers;
  for (QORIBloc_var father = GetFatherBloc(); father; father = father->GetFatherBloc()) fathers.Append(father);
  return call.Answer(fathers);
}

// --- Constraints that lead out ---

namespace {
// Constraints, each with the element on its other side; that is empty when there is none.
struct Links {
  void Append(const QORBaseUnknown_var& constraint, const QORBaseUnknown_var& outside) {
    constraints.Append(constraint);
    outsides.Append(outside);
  }

  // Takes out the pairs for which the test answers false.
  template <class Test>
  void Keep(Test&& test) {
    for (int i = constraints.Size(); i >= 1; --i) {
      if (test(QORICst_var(constraints[i]), outsides[i])) continue;
      constraints.RemovePosition(i);
      outsides.RemovePosition(i);
    }
  }

  Objects constraints, outsides;
};
}  // namespace

static Objects SetElements(const QORICst_var& constraint) {
  Objects elements = constraint->GetElements(), given;
  for (const QORBaseUnknown_var& element : elements)
    if (element) given.Append(element);
  return given;
}

static void KeepMode(Links& links, const QORUnicodeString& mode) {
  links.Keep([&](const QORICst_var& constraint, auto&) { return constraint->GetCstMode() == mode; });
}

static void KeepCount(Links& links, int elements) {
  links.Keep([&](const QORICst_var& constraint, auto&) { return SetElements(constraint).Size() == elements; });
}

// A bloc tied to a part of itself is not tied to the outside.
static void RemoveCstsOnSubElem(const QORBaseUnknown_var& bloc, Links& links) {
  if (links.constraints.Size() != links.outsides.Size())
    qor::Raise(new QORMfErrInternalError("Invalid temporary data structure"));
  links.Keep([&](const QORICst_var& constraint, const QORBaseUnknown_var& outside) {
    Objects elements = SetElements(constraint);
    if (elements.Size() != 2) return true;
    if (!elements.Locate(outside)) qor::Raise(new QORMfErrInternalError("Unconnected constraint"));
    QORBaseUnknown_var other = elements[1] == outside ? elements[2] : elements[1];
    QORIMove_var move = other;
    return other == bloc || !move || !move->GetMovable().Locate(bloc);
  });
}

static int PositionAbove(const QORBaseUnknown_var& bloc, const QORBaseUnknown_var& element) {
  Objects above = QORFFsurListFatherBlocs(element);
  return QORFLocateFsur(above, above.Size(), bloc);
}

bool QORMfMFBloc::Passes(const QORBaseUnknown_var& filter, const Objects& elements) {
  return !filter || elements.Locate(filter) || QORFLocateFsur(elements, elements.Size(), filter);
}

Objects QORMfMFBloc::ListExternalCsts(Objects& outsideElements, QORBaseUnknown_var filter) {
  TracedCall call("ListExternalCsts", GetImpl(), filter);
  outsideElements.RemoveAll();
  QORBaseUnknown_var self = GetImpl();
  Links links;
  Objects above = QORFFsurListFatherBlocs(self);
  QORIBloc_var top = above.Size() ? above[above.Size()] : nullptr;
  if (!top) return {};
  for (const QORICst_var constraint : top->ListInternalCsts()) {
    QORBaseUnknown_var element1, element2, element3;
    constraint->GetElements(element1, element2, element3);
    if (!element1) continue;
    if (element2) {
      if (!Passes(filter, {element1, element2})) continue;
      bool holds1 = PositionAbove(self, element1), holds2 = PositionAbove(self, element2);
      if (holds1 != holds2) links.Append(constraint, holds1 ? element2 : element1);
      continue;
    }
    int type = constraint->GetCstType();
    if (filter || (type != CstType_Reference && type != CstType_ParallelAxis && type != CstType_PerpendAxis)) continue;
    int position = PositionAbove(self, element1);
    if (position && position < PositionAbove(constraint->GetRootBloc(), element1)) links.Append(constraint, nullptr);
  }
  outsideElements = links.outsides;
  return call.Answer(links.constraints);
}

// --- All that constraints join ---

static Links ListIncidentCsts(const QORIBloc_var& bloc, bool drivingOnly) {
  Links links;
  links.constraints = bloc->ListExternalCsts(links.outsides, nullptr);
  RemoveCstsOnSubElem(bloc, links);
  if (!drivingOnly) return links;
  KeepMode(links, QORCstVal_Mode_Constrained);
  links.Keep([](const auto& constraint, auto&) { return !qor::IsInactive(constraint); });
  return links;
}

static void ListConnected(const QORIBloc_var& start, bool drivingOnly, Objects& constraints, Objects& blocs) {
  Objects open{start};
  blocs.Append(start);
  while (open.Size()) {
    QORIBloc_var bloc = open[open.Size()];
    open.RemovePosition(open.Size());
    if (!bloc) continue;
    Links links = ListIncidentCsts(bloc, drivingOnly);
    for (const QORBaseUnknown_var& constraint : links.constraints) constraints.AppendOnce(constraint);
    for (const QORBaseUnknown_var& outside : links.outsides) {
      if (!outside || QORFLocateFsur(blocs, blocs.Size(), outside)) continue;
      blocs.Append(outside);
      open.Append(outside);
    }
  }
}

void QORMfMFBloc::ListConnectedCsts(Objects& constraints, Objects& blocs) const {
  TracedCall call("ListConnectedCsts", GetImpl());
  ListConnected(GetImpl(), false, constraints, blocs);
}

void QORMfMFBloc::ListConnectedDrivingCsts(Objects& constraints, Objects& blocs) const {
  TracedCall call("ListConnectedDrivingCsts", GetImpl());
  ListConnected(GetImpl(), true, constraints, blocs);
}

// --- Constraints on an element ---

static Links LinksOnElement(QORMfMFBloc& bloc, const QORBaseUnknown_var& element) {
  Links outer, links;
  outer.constraints = bloc.ListExternalCsts(outer.outsides, element);
  RemoveCstsOnSubElem(bloc.GetImpl(), outer);
  for (const QORBaseUnknown_var& constraint : bloc.ListInternalCsts()) links.Append(constraint, nullptr);
  links.constraints.Append(outer.constraints);
  links.outsides.Append(outer.outsides);
  return links;
}

static Objects Give(const Links& links, Objects& outsideElements) {
  outsideElements = links.outsides;
  return links.constraints;
}

Objects QORMfMFBloc::GetCstsOnElement(Objects& outsideElements, const QORBaseUnknown_var& element) {
  TracedCall call("GetCstsOnElement", element);
  return call.Answer(Give(LinksOnElement(*this, element), outsideElements));
}

Objects QORMfMFBloc::GetCstsOnElement(int numberOfElements, Objects& outsideElements,
                                      const QORBaseUnknown_var& element) {
  TracedCall call("GetCstsOnElement", element);
  Links links = LinksOnElement(*this, element);
  KeepCount(links, numberOfElements);
  return call.Answer(Give(links, outsideElements));
}

Objects QORMfMFBloc::GetCstsOnElement(const QORUnicodeString& mode, Objects& outsideElements,
                                      const QORBaseUnknown_var& element) {
  TracedCall call("GetCstsOnElement", element);
  Links links = LinksOnElement(*this, element);
  KeepMode(links, mode);
  return call.Answer(Give(links, outsideElements));
}

Objects QORMfMFBloc::GetCstsOnElement(const QORUnicodeString& mode, int numberOfElements, Objects& outsideElements,
                                      const QORBaseUnknown_var& element) {
  TracedCall call("GetCstsOnElement", element);
  Links links = LinksOnElement(*this, element);
  KeepMode(links, mode);
  KeepCount(links, numberOfElements);
  return call.Answer(Give(links, outsideElements));
}

// --- Dump ---

void QORMfMFBloc::Dump(int level) {
  QORMfStatic::SetTraceCstOff();
  if (level >= 10)
    QORFDumpBloc(GetImpl(), level);
  else if (level)
    QORMfBRepDump::DumpFeature(GetImpl(), level);
  else
    QORMfTrace::trace << " <<" << QORMfStatic::GetTraceName(GetImpl()) << ">> ";
  QORMfStatic::SetTraceCstOn();
}
