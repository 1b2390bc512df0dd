#include "commands/clipboard/QORCCP_Actor.h"

#include <algorithm>
#include <memory>
#include <unordered_map>
#include <vector>

#include "commands/clipboard/QORCCPDropTarget.h"
#include "commands/frame/QORFrmEditor.h"
#include "commands/headers/QORICmdAvailabilityMng.h"
#include "commands/history/turn.h"
#include "features/QORIAlias.h"
#include "features/QORIContainer.h"
#include "features/QORICutAndPastable.h"
#include "features/QORIDescendants.h"
#include "features/QORIDocEvents.h"
#include "features/QORISpecObject.h"
#include "features/QORISuccession.h"
#include "features/documents/QORDocument.h"
#include "products/QORIProduct.h"
#include "system/catalogs.h"
#include "system/errors.h"

QOR_REGISTER(QORCCP_Actor, Implementation, "ApplicationFrame")
QOR_REGISTER(QORCCPDropSource, Implementation, "ApplicationFrame")
QOR_REGISTER(QORCCPDropTarget, Implementation, "ApplicationFrame")

namespace {
struct Content {
  QORFormat* format;
  QORBaseUnknown_var object;
  int group;              // those of one container have the same
  bool standsIn = false;  // for what was selected; only for people who choose it
};

std::vector<Content>& ContentOf(int clipboard) {
  static std::vector<Content> contents[2];
  return contents[clipboard == QORCCP_Actor::DragClipboard];
}

QORISpecObject_var FeatureOf(const QORBaseUnknown_var& element) {
  auto* path = element ? dynamic_cast<QORPathElement*>(element->GetImpl()) : nullptr;
  return path ? qor::Take(path->Search(QORISpecObject::ClassId())) : element;
}

// The objects by the container that holds them: each container cuts and copies its own.
struct Group {
  QORICutAndPastable_var container;
  QORListValQORBaseUnknown_var objects;
};

std::vector<Group> ByContainer(const QORListValQORBaseUnknown_var& objects) {
  std::vector<Group> groups;
  for (const auto& object : objects) {
    QORISpecObject_var feature = FeatureOf(object);
    QORICutAndPastable_var container = feature ? QORBaseUnknown_var(feature->GetFeatContainer()) : nullptr;
    if (!container) continue;
    auto group = std::find_if(groups.begin(), groups.end(), [&](Group& g) { return g.container == container; });
    if (group == groups.end()) group = groups.insert(groups.end(), Group{container, {}});
    group->objects.Append(object);
  }
  return groups;
}

using EventName = const char* (QORIDocEvents::*)();

// Once for each document that the features lie in.
void Publish(const QORListValQORBaseUnknown_var& features, EventName name, int transfer) {
  struct Told {
    QORDocument* document;
    QORListValQORBaseUnknown_var features;
  };

  std::vector<Told> documents;
  for (const auto& feature : features) {
    QORDocument* document = QORDocument::Of(feature);
    if (!document) continue;
    auto told = std::find_if(documents.begin(), documents.end(), [&](Told& t) { return t.document == document; });
    if (told == documents.end()) told = documents.insert(documents.end(), Told{document, {}});
    told->features.Append(feature);
  }
  for (const Told& told : documents) {
    QORIDocEvents_var events = QORBaseUnknown_var(told.document);
    QORSpecNotification notification(told.features, QORSpecNotification::Transfer(transfer));
    if (events) GetDefaultCallbackManager(told.document)->DispatchCallbacks((events->*name)(), &notification, nullptr);
  }
}
}  // namespace

QORCCP_Actor::QORCCP_Actor(int clipboard, QORFrmEditor* editor) : clipboard(clipboard), editor(editor) {}

int QORCCP_Actor::Initialization() {
  if (!editor) editor = QORFrmEditor::GetCurrentEditor();
  objects.RemoveAll();
  return editor != nullptr;
}

static bool IsBelow(const QORPathElement& path, const QORPathElement& other) {
  QORPathElement a(path), b(other);
  if (b.Size() >= a.Size()) return false;
  a.InitToTopElement();
  b.InitToTopElement();
  while (QORBaseUnknown* object = b.NextChildElement())
    if (!object->IsEqual(a.NextChildElement())) return false;
  return true;
}

// Thousands may be selected, so each path looks for those that end at one of its fathers.
int QORCCP_Actor::ReadCSO(int flag) {
  objects.RemoveAll();
  if (!editor) return 0;
  QORCSO& cso = *editor->GetCSO();
  auto pathAt = [&](int i) { return dynamic_cast<QORPathElement*>(cso[i]->GetImpl()); };
  std::unordered_multimap<QORBaseUnknown*, QORPathElement*> endingAt;
  for (int i = 1; flag && i <= cso.GetSize(); ++i)
    if (QORPathElement* path = pathAt(i)) endingAt.emplace(path->GetLeafElement(), path);
  auto isBelowAny = [&](const QORPathElement& path) {
    QORPathElement walk(path);
    walk.InitToLeafElement();
    walk.NextFatherElement();
    while (QORBaseUnknown* father = walk.NextFatherElement())
      for (auto [at, end] = endingAt.equal_range(father); at != end; ++at)
        if (IsBelow(path, *at->second)) return true;
    return false;
  };
  for (int i = 1; i <= cso.GetSize(); ++i)
    if (QORPathElement* path = pathAt(i); !path || !isBelowAny(*path)) objects.Append(cso[i]);
  return objects.Size() > 0;
}

static std::vector<QORCCP_Actor::CutCheck>& CutChecks() {
  static std::vector<QORCCP_Actor::CutCheck> checks;
  return checks;
}

void QORCCP_Actor::AddCutCheck(CutCheck check) { CutChecks().push_back(check); }

static QORICutAndPastable_var ContainerBelow(const QORPathElement_var& path) {
  QORISpecObject_var below = FeatureOf(path);
  return below ? QORBaseUnknown_var(below->GetFeatContainer()) : nullptr;
}

bool QORCCP_Actor::MayCut(const QORPathElement* destination) const {
  return std::ranges::all_of(CutChecks(), [&](CutCheck mayCut) { return mayCut(objects, destination); });
}

static QORPathElement PathTo(const QORBaseUnknown_var& object) {
  auto* path = dynamic_cast<QORPathElement*>(object->GetImpl());
  return path ? QORPathElement(*path) : QORPathElement(object);
}

// What cannot be copied has no other place, nor has a set, such as that of the cameras.
static bool HasPlaces(const QORBaseUnknown_var& selected) {
  QORBaseUnknown_var object = PathTo(selected).GetLeafElement();
  QORICmdAvailabilityMng_var rights = object;
  return !QORIContainer_var(object) && (!rights || rights->IsAvailable("Copy", nullptr));
}

static bool CanComeBack(const Group& group, QORFormat* format) {
  QORListValQORBaseUnknown_var boundary;
  return group.container->ListExtractFormats().Locate(format) && group.container->ListPasteFormats().Locate(format) &&
         group.container->BoundaryExtract(boundary, &group.objects, format);
}

// One paste has one format: what that does not bring would be left out.
static bool CanComeBack(const std::vector<Group>& groups) {
  return groups.empty() || std::ranges::any_of(groups[0].container->ListPasteFormats(), [&](QORFormat* format) {
           return std::ranges::all_of(groups, [&](const Group& group) { return CanComeBack(group, format); });
         });
}

// What was copied before goes: nobody means that by his next paste.
bool QORCCP_Actor::MayCopy(bool cuts) {
  bool areSeveral = objects.Size() > 1;
  if ((!cuts && !areSeveral) || !std::ranges::all_of(objects, HasPlaces)) return true;
  if (CanComeBack(ByContainer(objects))) return true;
  ContentOf(clipboard).clear();
  qor::TellUser(QORMsgCatalog::BuildMessage("QORCCPEditHeader", areSeveral ? "NotTogether" : "NotAlone"));
  return false;
}

int QORCCP_Actor::CanCut() { return !ByContainer(objects).empty(); }

int QORCCP_Actor::CanCopy() { return CanCut(); }

// What went, with its fathers; nothing when all stay.
static QORListValQORBaseUnknown_var TakeAway(std::vector<Group> groups) {
  QORListValQORBaseUnknown_var touched;
  bool done = false;
  for (Group& group : groups) {
    QORListValQORBaseUnknown_var boundary;
    if (!group.container->BoundaryRemove(boundary, &group.objects, nullptr) || !boundary.Size()) continue;
    for (const auto& gone : boundary) {
      touched.Append(gone);
      QORISpecObject_var feature = gone;
      if (QORISpecObject_var father = feature ? feature->GetFather() : nullptr; father) touched.Append(father);
    }
    done |= group.container->Remove(boundary, nullptr) != 0;
  }
  touched.RemoveDuplicates();
  return done ? touched : QORListValQORBaseUnknown_var();
}

int QORCCP_Actor::Cut() {
  QORListValQORBaseUnknown_var touched = TakeAway(ByContainer(objects));
  if (touched.Size()) Publish(touched, &QORIDocEvents::GetCutDeleteEvent, QORSpecNotification::CutCopyPaste);
  return touched.Size() > 0;
}

static bool HasArrived(const QORBaseUnknown_var& object, const qor::CopyTrail& trail) {
  return std::ranges::any_of(trail.GetPasted(), [feature = FeatureOf(object)](const auto& pair) {
    return feature == pair.original && !pair.copy->IsNull();
  });
}

int QORCCP_Actor::FinishMove(const qor::CopyTrail& trail) {
  if (!std::ranges::all_of(objects, [&](const auto& object) { return HasArrived(object, trail); })) return 0;
  std::vector<Group> groups = ByContainer(objects);
  std::vector<std::function<void()>> confirmations;
  for (const Group& group : groups) {
    QORISuccession_var succession = group.container;
    QORListValQORBaseUnknown_var originals, copies, leaving;
    group.container->BoundaryRemove(leaving, &group.objects, nullptr);  // with what goes along
    for (const auto& object : group.objects) leaving.AppendOnce(FeatureOf(object));
    for (const auto& [original, copy] : trail.GetPasted()) {
      bool isDragged =
          std::ranges::any_of(leaving, [&](const auto& object) { return qor::IsWithin(original, object); });
      if (!isDragged || copy->IsNull()) continue;  // on another sketch, a shape loses the copy of its own
      originals.Append(original);
      copies.Append(copy);
    }
    if (!succession || !copies.Size()) continue;
    confirmations.push_back(succession->LeadOver(originals, copies));
  }
  QORListValQORBaseUnknown_var touched = TakeAway(groups);
  if (!touched.Size()) return 0;
  for (const auto& confirm : confirmations) confirm();
  Publish(touched, &QORIDocEvents::GetCutDeleteEvent, QORSpecNotification::CutCopyPaste);
  return 1;
}

int QORCCP_Actor::Copy() { return Copy(objects, {}); }

// Of a shape there is also a copy of the component that its part is. A part itself has no other copy.
static bool StandsIn(const QORListValQORBaseUnknown_var& copied, const Group& group) {
  QORIProduct_var component = copied.First();
  QORBaseUnknown_var part = component ? component->ContentOf(0) : nullptr;
  return component && std::ranges::none_of(group.objects, [&](const auto& object) {
           QORISpecObject_var selected = FeatureOf(object);
           return QORIProduct_var(selected) || selected == part;
         });
}

// No formats stand for all that the container has.
int QORCCP_Actor::Copy(const QORListValQORBaseUnknown_var& chosen, const QORListPtrQORFormat& formats) {
  auto& content = ContentOf(clipboard);
  content.clear();
  int number = 0;
  for (Group& group : ByContainer(chosen)) {
    ++number;
    for (QORFormat* format : formats.Size() ? formats : group.container->ListExtractFormats()) {
      QORListValQORBaseUnknown_var boundary;
      if (!group.container->BoundaryExtract(boundary, &group.objects, format)) continue;
      bool standsIn = StandsIn(boundary, group);
      if (QORBaseUnknown_var copy = group.container->Extract(boundary, format); copy)
        content.push_back({format, copy, number, standsIn});
    }
  }
  return !content.empty();
}

int QORCCP_Actor::CanPaste() { return editor && !ContentOf(clipboard).empty(); }

// An entry of the tree that only gathers others is none.
static bool IsPlace(const QORBaseUnknown_var& selected) { return !!FeatureOf(selected); }

QORPathElement QORCCP_Actor::GetTarget() const {
  auto first = std::ranges::find_if(objects, IsPlace);
  return first == objects.end() ? editor->GetUIActiveObject() : PathTo(*first);
}

// What was copied from several containers comes as a whole or not at all: nobody misses what is left out.
static bool HasAll(const std::vector<Content>& contents, QORFormat* format, bool mayStandIn) {
  return !contents.empty() && std::ranges::all_of(contents, [&](const Content& one) {
    return std::ranges::any_of(contents, [&](const Content& other) {
      return other.group == one.group && other.format == format && (mayStandIn || !other.standsIn);
    });
  });
}

QORListPtrQORFormat QORCCP_Actor::ListFormatsFor(const QORPathElement& target, Choice choice) const {
  QORListPtrQORFormat formats;
  if (QORICutAndPastable_var container = ContainerBelow(qor::Take(new QORPathElement(target))); container)
    for (QORFormat* format : container->ListPasteFormats())
      if (HasAll(ContentOf(clipboard), format, choice == Choice::People)) formats.Append(format);
  return formats;
}

// People who point at a component mean its part when that can take what was copied.
QORPathElement QORCCP_Actor::LeadIntoPart(const QORPathElement& target) const {
  QORPathElement within(target);
  QORIProduct_var component = QORBaseUnknown_var(target.GetLeafElement());
  if (component) within.AddChildElement(component->ContentOf(0));
  return ListFormatsFor(within, Choice::None).Size() ? within : target;
}

QORListPtrQORFormat QORCCP_Actor::ListPasteFormats(Choice choice) const {
  return editor ? ListFormatsFor(LeadIntoPart(GetTarget()), choice) : QORListPtrQORFormat();
}

bool QORCCP_Actor::MayPaste(Choice choice) const {
  if (ListPasteFormats(choice).Size()) return true;
  qor::TellUser(QORMsgCatalog::BuildMessage("QORCCPEditHeader", "NotPasted"));
  return false;
}

bool QORCCP_Actor::CanPasteOn(const QORPathElement& target) const {
  return ListFormatsFor(LeadIntoPart(target), Choice::None).Size();
}

// Most of what is pasted goes to the first object, materials lie on each.
int QORCCP_Actor::Paste(QORFormat* format) {
  if (!CanPaste()) return 0;
  QORListValQORBaseUnknown_var targets;
  for (const auto& object : objects)
    if (IsPlace(object)) targets.Append(qor::Take(new QORPathElement(LeadIntoPart(PathTo(object)))));
  return PasteInto(LeadIntoPart(GetTarget()), &targets, QORSpecNotification::CutCopyPaste, format);
}

int QORCCP_Actor::PasteOn(const QORPathElement& target, int transfer, QORFormat* format) {
  QORPathElement place = LeadIntoPart(target);
  QORListValQORBaseUnknown_var targets{qor::Take(new QORPathElement(place))};
  return PasteInto(place, &targets, transfer, format);
}

static QORListValQORBaseUnknown_var TopMembers(const QORIContainer_var& container) {
  QORListValQORBaseUnknown_var top;
  for (const auto& member : container->ListMembers(QORISpecObject::ClassName()))
    if (QORISpecObject_var feature = member; !feature->GetFather()) top.Append(member);
  return top;
}

int QORCCP_Actor::PasteInto(const QORPathElement& place, QORListValQORBaseUnknown_var* targets, int transfer,
                            QORFormat* chosen) {
  QORListPtrQORFormat formats = ListFormatsFor(place, chosen ? Choice::People : Choice::None);
  QORFormat* format = chosen || !formats.Size() ? chosen : formats[1];
  if (!formats.Locate(format)) return 0;
  QORPathElement_var path = qor::Take(new QORPathElement(place));
  QORListValQORBaseUnknown_var pasted, features;
  for (const Content& content : std::vector(ContentOf(clipboard)))  // one for each container that something came from
    if (content.format == format && (chosen || !content.standsIn))
      pasted.Append(QORICutAndPastable_var(FeatureOf(path))->Paste(TopMembers(content.object), targets, format));
  for (const auto& one : pasted)
    if (QORISpecObject_var feature = FeatureOf(one); feature) features.Append(feature);
  Publish(features, &QORIDocEvents::GetPasteEvent, transfer);
  return pasted.Size() > 0;
}

int QORCCP_Actor::UpgradeCSO() {
  if (!editor) return 0;
  for (QORSO* set : {static_cast<QORSO*>(editor->GetCSO()), static_cast<QORSO*>(editor->GetHSO()),
                     static_cast<QORSO*>(editor->GetPSO())})
    set->RemoveDeadElements();
  return 1;
}

QORBaseUnknown* QORCCP_Actor::GetClipboard(QORFormat* format) {
  for (const Content& one : ContentOf(clipboard))
    if (one.format == format) {
      one.object->AddRef();
      return one.object;
    }
  return nullptr;
}

void QORCCP_Actor::EndServerDrag(unsigned) { ContentOf(DragClipboard).clear(); }

// ---- drag and drop

QORCCPDropSource::~QORCCPDropSource() {
  if (actor) actor->Release();
}

// What derived sources add to an end is for drags that people saw begin.
int QORCCPDropSource::StartDrag() {
  QORCCPDropSource::CancelDrag();
  actor = new QORCCP_Actor(QORCCP_Actor::DragClipboard, editor);
  trail = std::make_unique<qor::CopyTrail>();
  bool isRead = actor->Initialization() && actor->ReadCSO(1);
  if (isRead && std::ranges::all_of(actor->GetObjects(), HasPlaces) && actor->CanCopy() && actor->Copy()) return 1;
  QORCCPDropSource::CancelDrag();
  return 0;
}

int QORCCPDropSource::Holds(const QORPathElement& path) const {
  for (const auto& one : actor ? actor->GetObjects() : QORListValQORBaseUnknown_var())
    if (QORISpecObject_var feature = FeatureOf(one); feature && QORPathElement(path).FindElement(feature)) return 1;
  return 0;
}

int QORCCPDropSource::Holds(const GUID& interfaceId) const {
  for (const auto& one : actor ? actor->GetObjects() : QORListValQORBaseUnknown_var())
    if (QORPathElement alone(FeatureOf(one)); qor::Take(alone.Search(interfaceId))) return 1;
  return 0;
}

int QORCCPDropSource::MayMove(const QORPathElement& target) const {
  return !actor || !actor->CanPasteOn(target) || actor->MayCut(&target);
}

QORUnicodeString QORCCPDropSource::ListNames() const {
  QORUnicodeString names;
  for (const auto& one : actor ? actor->GetObjects() : QORListValQORBaseUnknown_var())
    qor::AddToList(names, qor::AliasOf(FeatureOf(one)));
  return names;
}

// What was dropped elsewhere and stays here as well was not moved.
void QORCCPDropSource::EndDrop(unsigned effect) {
  if (!actor) return;
  qor::Var<QORCCP_Actor> ending = qor::Take(std::exchange(actor, nullptr));
  std::unique_ptr<qor::CopyTrail> copied = std::move(trail);
  bool isLeft = effect == QORDropMove && !ending->FinishMove(*copied);
  ending->UpgradeCSO();
  ending->EndServerDrag(effect);
  if (editor) editor->GetCSO()->ShowAlone();  // previews may have hidden what is selected
  if (isLeft) qor::Raise(new QORInputError("NotMoved", "QORCCPEditHeader"));
}

void QORCCPDropSource::CancelDrag() { QORCCPDropSource::EndDrop(QORDropNone); }

// What was asked for, if it is allowed; else the first that is.
static unsigned Allowed(unsigned allowed, unsigned effect) {
  for (unsigned one : {effect, unsigned(QORDropMove), unsigned(QORDropCopy), unsigned(QORDropLink)})
    if (one & allowed) return one;
  return QORDropNone;
}

void QORCCPDropTarget::DragEnter(QORCommand*, unsigned, const Point&, unsigned allowed, unsigned& effect) {
  effect = Allowed(allowed, effect);
}

void QORCCPDropTarget::DragOver(QORCommand*, unsigned, const Point&, unsigned allowed, unsigned& effect) {
  effect = Allowed(allowed, effect);
}

void QORCCPDropTarget::Drop(QORCommand*, unsigned, const Point&, unsigned allowed, unsigned& effect) {
  effect = Allowed(allowed, effect);
}

void QORCCPDropTarget::DragLeave(QORCommand*) {}

void QORCCPDropTarget::DragOverRep(QORCommand*, unsigned, QORPathElement* path, unsigned allowed, unsigned& effect) {
  effect = path ? Allowed(allowed, effect) : unsigned(QORDropNone);
}

void QORCCPDropTarget::DropOverRep(QORCommand*, unsigned, QORPathElement* path, unsigned allowed, unsigned& effect) {
  effect = path ? Allowed(allowed, effect) : unsigned(QORDropNone);
  if (effect == QORDropNone) return;
  int transfer = effect == QORDropMove   ? QORSpecNotification::Moved
                 : effect == QORDropLink ? QORSpecNotification::Linked
                                         : QORSpecNotification::Copied;
  QORCCP_Actor actor(QORCCP_Actor::DragClipboard, editor);
  qor::CopyTrail::ExpectMove(effect == QORDropMove);
  if (!actor.Initialization() || !actor.CanPasteOn(*path))
    qor::TellUser(QORMsgCatalog::BuildMessage("QORCCPEditHeader", "NotDropped"));
  else if (actor.PasteOn(*path, transfer))
    return;
  effect = QORDropNone;
}
