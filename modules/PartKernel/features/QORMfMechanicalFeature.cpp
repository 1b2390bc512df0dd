#include "PartKernel/features/QORMfMechanicalFeature.h"

#include "PartFacets/interfaces/QORIBasicTool.h"
#include "PartFacets/interfaces/QORIPrtContainer.h"
#include "PartFacets/interfaces/QORIPrtPart.h"
#include "PartKernel/catalog/FeatureNames.h"
#include "PartKernel/catalog/QORKeySetMechMod.h"
#include "PartKernel/dumps/QORMfBRepDump.h"
#include "PartKernel/errors/QORMfUpdateError.h"
#include "PartKernel/features/kept_errors.h"
#include "PartKernel/interfaces/QORIMMNotifier.h"
#include "PartKernel/interfaces/QORIMechanicalTool.h"
#include "PartKernel/interfaces/QORIMfPublicFeature.h"
#include "PartKernel/interfaces/QORIMfTool.h"
#include "PartKernel/interfaces/QORIPrtManagement.h"
#include "PartKernel/interfaces/QORIPrtProceduralView.h"
#include "PartKernel/interfaces/QORIShapeFeatureBody.h"
#include "PartKernel/traces/QORMfTrace.h"
#include "features/QORICutAndPastable.h"
#include "features/QORIDescendants.h"
#include "features/QORIModelEvents.h"
#include "features/QORIPathAccess.h"
#include "features/QORISpecAttrAccess.h"
#include "features/QORIStructureAnalyse.h"
#include "features/journal/Journal.h"
#include "features/paths/QORPathElement.h"
#include "features/update/QORSpecCycleError.h"
#include "knowledge/QORCkeError.h"
#include "knowledge/QORICkeParm.h"
#include "knowledge/literals.h"
#include "system/catalogs.h"

QOR_REGISTER(QORMfMechanicalFeature, DataExtension, "RidadudovaZavuzaz", "MechanicalFeature")
QOR_ANSWERS(QORMfMechanicalFeature, QORISpecObject)
QOR_ANSWERS(QORMfMechanicalFeature, LifeCycleObject)
QOR_ANSWERS(QORMfMechanicalFeature, QORIMechanicalFeature)
QOR_ANSWERS(QORMfMechanicalFeature, QORIUpdateError)
QOR_ANSWERS(QORMfMechanicalFeature, QORIMfRestore)

// --- Update ---

static void Trace(const char* text, const QORISpecObject_var& feature) {
  QORMfTrace::trace << text;
  QORMfBRepDump::DumpFTR(feature, 1);
  QORMfTrace::trace << endl;
}

int QORMfMechanicalFeature::Update(QORIDomain_var domain) {
  QORISpecObject_var self = GetImpl();
  bool traced = QORMfBRepDump::Debug(MFDebug_Update), wasUpToDate = traced && self->IsUpToDate(nullptr);
  int result = 0;
  QORError* error = qor::Guard([&] {
    QORIUpdateError_var errors = self;
    QORMfErrUpdate* stored = errors && errors->TestExistingUpdateError() ? errors->GetUpdateError() : nullptr;
    if (stored && stored->IsAKindOf(QORMfErrUpdateCycle::ClassName())) errors->UnsetUpdateError();
    result = QORSpecObjectExt::Update(domain);
  });
  if (auto* cycle = dynamic_cast<QORSpecCycleError*>(error); cycle && cycle->IsLooped()) {
    QORListValQORISpecObject_var members = cycle->GetCycle();
    Flush(cycle);
    RaiseCycle(members);
  }
  RaiseFormula(error);
  if (error) {
    if (traced) Trace("*** Update Error *** ", self);
    qor::Raise(error);
  }
  QORMfTrace::trace.Margin(0);
  if (traced) Trace(wasUpToDate ? "--- UPDATED ---  " : result ? "*** UPDATE KO *** " : ">>> UPDATE OK <<< ", self);
  return result;
}

static QORMfErrUpdateCycle* NewCycleError(const QORUnicodeString& values = "") {
  auto* error = new QORMfErrUpdateCycle;
  QORUnicodeString text = QORMsgCatalog::BuildMessage("MechModError", "MfErrUpdateCycle");
  error->SetDiagnostic(1, values.IsEmpty() ? text : text + " " + values);
  return error;
}

static QORISpecObject_var ShapeAround(QORISpecObject_var value) {
  while (value && !QORIMfPublicFeature_var(value)) value = value->GetFather();
  return value;
}

// Formulas alone can need each other, too: people know their values, and the shapes that have these.
static QORUnicodeString ListValues(const QORListValQORISpecObject_var& cycle) {
  QORUnicodeString values;
  for (const QORISpecObject_var& member : cycle)
    if (QORISpecObject_var shape = QORICkeParm_var(member) ? ShapeAround(member) : nullptr)
      qor::AddToList(values, cke::ShownPathBelow(member, shape->GetFather()));
  return values;
}

// Each feature gets an error of its own, and that of the first one names the others.
template <class MakeError>
[[noreturn]] static void RaiseOn(const QORISpecObject_var& self, const QORListValQORISpecObject_var& sick,
                                 MakeError make) {
  features::Journal::OfUpdate transaction;
  QORMfErrUpdate* error = make();
  for (const QORISpecObject_var& member : sick) {
    error->AddSickFeature(member);
    KeptErrors::Store(make(), member);
  }
  KeptErrors::Raise(error, self);
}

void QORMfMechanicalFeature::RaiseCycle(const QORListValQORISpecObject_var& cycle) {
  QORISpecObject_var self = GetImpl();
  QORListValQORISpecObject_var sick;
  for (const QORISpecObject_var& member : cycle)
    if (QORIMfPublicFeature_var(member) && !(member == self)) sick.AppendOnce(member);
  QORUnicodeString values = sick.Size() ? QORUnicodeString() : ListValues(cycle);
  if (!sick.Size())
    for (const QORISpecObject_var& member : cycle)
      if (QORISpecObject_var shape = ShapeAround(member); shape && !(shape == self)) sick.AppendOnce(shape);
  if (QORMfBRepDump::Debug(MFDebug_Error)) {
    QORMfTrace::trace << comError;
    Trace(" UPDATE CYCLE *** ", self);
    QORMfBRepDump::DumpFTRS("cycle", cycle);
  }
  RaiseOn(self, sick, [&] { return NewCycleError(values); });
}

void QORMfMechanicalFeature::RaiseFormula(QORError* error) {
  auto* refused = dynamic_cast<QORCkeError*>(error);
  if (!refused || !refused->outputs.Size()) return;
  QORISpecObject_var self = GetImpl();
  QORListValQORISpecObject_var values, sick;
  for (const QORISpecObject_var value : refused->outputs) {
    values.Append(value);
    if (QORISpecObject_var shape = ShapeAround(value); shape && !(shape == self)) sick.AppendOnce(shape);
  }
  QORUnicodeString text = refused->GetNLSMessage() + " " + ListValues(values);
  Flush(error);
  for (const QORIUpdateError_var failed : sick)
    if (failed) failed->UnsetUpdateError();  // else the new error would repeat the text of the old one
  UnsetUpdateError();
  RaiseOn(self, sick, [&] {
    auto* failure = new QORMfErrUpdate;
    failure->SetDiagnostic(1, text);
    return failure;
  });
}

// --- Removal ---

// Whether people work on it, or on something in it.
static bool IsWorkedOn(const QORISpecObject_var& feature, const QORIPrtPart_var& part) {
  return part && qor::IsWithin(part->GetCurrentFeature(), feature);
}

// Where people go on who worked on the feature: behind the one before it, else in the body.
static QORISpecObject_var PlaceOf(const QORISpecObject_var& feature) {
  QORIShapeFeatureBody_var member = feature;
  if (QORISpecObject_var before = member ? member->GetPreviousShape() : nullptr) return before;
  QORISpecObject_var father = feature->GetFather();
  QORIPrtPart_var part = father;
  return part ? QORISpecObject_var(part->GetMainTool()) : father;
}

void QORMfMechanicalFeature::remove(int closing) {
  QORISpecObject_var self = GetImpl();
  if (!closing) {
    if (QORIPrtPart_var part = GetPart(); IsWorkedOn(self, part))
      QORIPrtManagement_var(part)->SetCurrentFeature(PlaceOf(self));
    if (QORIPrtProceduralView_var chain = QORIMechanicalTool_var(GetFather()) ? self : nullptr)
      chain->ExtractFromProceduralView();
    DeleteResults();  // now that it stands for nobody else's
  }
  QORSpecObjectExt::remove(closing);
}

// --- Stored errors ---

void QORMfMechanicalFeature::SetUpdateError(QORMfErrUpdate* error) {
  QORMfUpdateError(GetImpl()).SetUpdateError(error);
}

void QORMfMechanicalFeature::UnsetUpdateError() {
  QORMfErrUpdate* error = GetUpdateError();
  QORMfUpdateError(GetImpl()).UnsetUpdateError();
  KeptErrors::Drop(error);
}

QORMfErrUpdate* QORMfMechanicalFeature::GetUpdateError() { return QORMfUpdateError(GetImpl()).GetUpdateError(); }

QORUnicodeString QORMfMechanicalFeature::GetFullDiagnostic(int indent) {
  return QORMfUpdateError(GetImpl()).GetFullDiagnostic(indent);
}

int QORMfMechanicalFeature::TestExistingUpdateError() { return QORMfUpdateError(GetImpl()).TestExistingUpdateError(); }

// --- Neighbours and fathers ---

static QORIMechanicalFeature_var Neighbour(const QORISpecObject_var& feature, int step) {
  QORISpecAttrAccess_var father = feature->GetFather();
  if (!father) return nullptr;
  auto* children = QORKeySetMechMod::GetKeyMechanicalFeature_FtrList(father);
  int position = father->Locate(children, feature), there = position + step;
  return position && there >= 1 && there <= father->Size(children) ? father->GetSpecObject(children, there) : nullptr;
}

QORIMechanicalFeature_var QORMfMechanicalFeature::GetNext() { return Neighbour(GetImpl(), 1); }

QORIMechanicalFeature_var QORMfMechanicalFeature::GetPrevious() { return Neighbour(GetImpl(), -1); }

// The first and the last member of a body are tied to what comes into the body and what leaves it.
static void ConnectToBody(const QORISpecObject_var& feature, const QORISpecObject_var& neighbour,
                          const QORISpecObject_var& father) {
  QORIMechanicalTool_var body = father;
  QORIMfTool_var plugs = father;
  if (!QORIShapeFeatureBody_var(feature) || !body || !plugs) return;
  QORISpecObject_var last = body->GetLastShapeFeature();
  if (last == neighbour || last == feature) plugs->ConnectToolOutputs(feature);
  if (body->GetFirstShapeFeature() == feature) plugs->ConnectToolInputs(feature);
}

void QORMfMechanicalFeature::InsertAfter(QORIMechanicalFeature_var target) {
  QORISpecObject_var self = GetImpl(), neighbour = target, father = GetFather(),
                     newFather = neighbour ? neighbour->GetFather() : nullptr;
  QORIDescendants_var children = newFather;
  if (!children) return;
  if (!father) {
    children->InsertChild(self, children->GetPosition(neighbour) + 1);
  } else {
    if (!(father == newFather)) ChangeMechanicalFather(newFather);
    int position = children->GetPosition(neighbour);  // that of this feature when it stands before the target now
    children->MoveChild(self, children->GetPosition(self) < position ? position : position + 1);
  }
  ConnectToBody(self, neighbour, newFather);
}

QORIMechanicalFeature_var QORMfMechanicalFeature::GetMechanicalFather() { return GetFather(); }

QORListValQORISpecObject_var QORMfMechanicalFeature::ListMechanicalFathers() {
  QORListValQORISpecObject_var fathers;
  if (QORIMechanicalFeature_var father = GetMechanicalFather()) {
    fathers.Append(father);
    fathers.Append(father->ListMechanicalFathers());
  }
  return fathers;
}

void QORMfMechanicalFeature::ChangeMechanicalFather(QORIMechanicalFeature_var father) {
  QORISpecObject_var self = GetImpl(), oldFather = GetFather(), newFather = father;
  if (!oldFather) {
    if (QORIDescendants_var children = newFather) children->AppendChild(self);
  } else {
    ChangeFather(MaFtrList, newFather, MaFtrList);
    if (!(GetFather() == newFather)) return;  // none can stand below itself
    if (QORIModelEvents_var events = newFather) events->ConnectTo(GetImpl());
  }
  if (QORIMMNotifier_var notifier = newFather) notifier->NotifyNewFather(qor::Unknown(this));
  if (QORIMMNotifier_var notifier = oldFather) notifier->NotifyOldFather(qor::Unknown(this));
}

// --- Parents and children ---

using Analysis = void (QORIStructureAnalyse::*)(const char*, QORListValQORBaseUnknown_var&);

static void Ask(QORIStructureAnalyse_var structure, Analysis question, const char* interfaceName,
                QORListValQORBaseUnknown_var& found) {
  QORMfTrace::trace << " Warning : please use the new interface QORIStructureAnalyse " << endl;
  if (structure) (structure->*question)(interfaceName, found);
}

void QORMfMechanicalFeature::AnalyseParents(const char* interfaceName, QORListValQORBaseUnknown_var& found) {
  Ask(GetImpl(), &QORIStructureAnalyse::AnalyseParents, interfaceName, found);
}

void QORMfMechanicalFeature::AnalyseChildren(const char* interfaceName, QORListValQORBaseUnknown_var& found) {
  Ask(GetImpl(), &QORIStructureAnalyse::AnalyseChildren, interfaceName, found);
}

void QORMfMechanicalFeature::AnalyseDirectParents(const char* interfaceName, QORListValQORBaseUnknown_var& found) {
  Ask(GetImpl(), &QORIStructureAnalyse::AnalyseDirectParents, interfaceName, found);
}

void QORMfMechanicalFeature::AnalyseDirectChildren(const char* interfaceName, QORListValQORBaseUnknown_var& found) {
  Ask(GetImpl(), &QORIStructureAnalyse::AnalyseDirectChildren, interfaceName, found);
}

static QORListValQORISpecObject_var Features(const QORListValQORBaseUnknown_var& objects) {
  QORListValQORISpecObject_var features;
  for (const QORBaseUnknown_var& object : objects) features.Append(object);
  return features;
}

QORListValQORISpecObject_var QORMfMechanicalFeature::ListParents() {
  QORListValQORBaseUnknown_var parents;
  AnalyseParents(QORISpecObject::ClassName(), parents);
  return Features(parents);
}

QORListValQORISpecObject_var QORMfMechanicalFeature::ListChildren() {
  QORListValQORBaseUnknown_var children;
  AnalyseChildren(QORISpecObject::ClassName(), children);
  return Features(children);
}

static int PositionIn(const QORISpecObject_var& father, const QORISpecObject_var& child) {
  QORIDescendants_var children = father;
  return children ? children->GetPosition(child) : 0;
}

// The ancestor that stands directly below the part.
static QORISpecObject_var TopOf(const QORISpecObject_var& feature) {
  QORISpecObject_var top;
  for (auto at = feature->GetFather(); at && !at->IsSubTypeOf(MfPart); at = at->GetFather()) top = at;
  return top;
}

QORListValQORISpecObject_var* QORMfMechanicalFeature::GetACoupleOfChildren(Choice choice, const char*,
                                                                           const QORListValQORBaseUnknown_var& given) {
  auto* chosen = new QORListValQORISpecObject_var;
  QORListValQORISpecObject_var siblings, tops, features = Features(given);
  for (const QORISpecObject_var& feature : features) {
    if (feature->GetFather() == GetFather())
      siblings.Append(feature);
    else if (QORISpecObject_var top = TopOf(feature))
      tops.Append(top);
  }

  auto choose = [choice](const QORListValQORISpecObject_var& list) {
    QORISpecObject_var best;
    int bestPosition = 0;
    for (const QORISpecObject_var& feature : list) {
      int position = PositionIn(feature->GetFather(), feature);
      if (!position || (best && (choice == Last ? position <= bestPosition : position >= bestPosition))) continue;
      best = feature;
      bestPosition = position;
    }
    return best;
  };
  if (QORISpecObject_var sibling = choose(siblings)) chosen->Append(sibling);
  if (QORISpecObject_var top = choose(tops)) {
    int position = 0;
    for (const QORISpecObject_var& feature : features)
      if (feature->GetFather() == top) position = std::max(position, PositionIn(top, feature));
    if (position) chosen->Append(QORIDescendants_var(top)->GetChild(position));
  }
  return chosen;
}

QORListValQORISpecObject_var* QORMfMechanicalFeature::GetLastParents(const char* interfaceName,
                                                                     const QORListValQORBaseUnknown_var& features) {
  return GetACoupleOfChildren(Last, interfaceName, features);
}

QORListValQORISpecObject_var* QORMfMechanicalFeature::GetFirstChildren(const char* interfaceName,
                                                                       const QORListValQORBaseUnknown_var& features) {
  return GetACoupleOfChildren(First, interfaceName, features);
}

// --- Family, path and part ---

void QORMfMechanicalFeature::GetFamily(QORListValQORISpecObject_var& family) {
  if (QORIDescendants_var children = GetImpl()) children->GetAllChildren(QORISpecObject::ClassName(), family);
}

void QORMfMechanicalFeature::ResetAllExternalSpecifications(QORListValQORISpecObject_var& family) {
  QORListValQORISpecObject_var externals;
  QORIMechanicalFeature_var(GetImpl())->GetExternalSpecifications(family, externals);
  QORICutAndPastable_var container = GetFeatContainer();
  if (!container) return;
  QORListValQORBaseUnknown_var removed, boundary;
  for (const QORISpecObject_var& external : externals) boundary.Append(external);
  container->BoundaryRemove(removed, &boundary, nullptr);
  container->Remove(removed, nullptr);
}

QORPathElement* QORMfMechanicalFeature::BuildPathElement(QORPathElement* context, QORBaseUnknown* leaf) {
  QORIPathAccess_var access = GetImpl();
  QORPathElement* path = access ? access->GetPathElement() : nullptr;
  if (!path) return nullptr;
  path->InitToTopElement();
  path->NextChildElement();
  while (path->GetCurrentElement() && !QORIPrtPart_var(path->GetCurrentElement())) path->RemoveElement();
  if (!path->Size()) {  // outside of any part
    path->Release();
    return nullptr;
  }
  if (leaf) path->AddChildElement(leaf);
  if (!context) return path;

  QORBaseUnknown_var part = path->GetTopElement();
  bool above = false;
  context->InitToLeafElement();
  while (QORBaseUnknown* element = context->NextFatherElement()) {
    if (above) path->AddFatherElement(element);
    above = above || element->IsEqual(part);
  }
  return path;
}

QORISpecObject_var QORMfMechanicalFeature::GetPart() const { return qor::PartIn(GetFeatContainer()); }
