#include "scene/displays/QORVisManager.h"

#include <algorithm>
#include <deque>

#include "commands/history/turn.h"
#include "commands/selection/QORXSO.h"
#include "features/QORISpecObject.h"
#include "features/notices/QORExtIModelEvents.h"
#include "features/notices/notices.h"
#include "features/paths/QORPathElement.h"
#include "scene/QORI2DGeoVisu.h"
#include "scene/QORViewpoint.h"
#include "scene/displays/QORExtIVisu.h"
#include "scene/displays/QORRepPath.h"
#include "scene/manipulators/QORManipulator.h"
#include "scene/viewers/QORViewer.h"

QOR_REGISTER(QORVisManager, Implementation, "Visualization")

namespace {
struct Attachment {
  QORPathElement_var path;
  QORViewpoint* viewpoint;
  QORVisManager::Interfaces interfaces;
  qor::Weak<QORCommand> father;

  QORBaseUnknown* Leaf() const { return path->GetLeafElement(); }

  bool Is(const QORPathElement_var& other, QORViewpoint* there) const { return viewpoint == there && path == other; }
};

// What a set lays over a viewpoint; made anew when something changed and it is to be drawn.
struct Overlay {
  qor::Var<QORXSO> set;
  QORViewpoint* viewpoint;
  QORVisManager::Look look;
  std::vector<QORRepPath_var> looks;
  bool outdated = true;
};

QORIVisu* DisplayOf(QORBaseUnknown* object, const QORVisManager::Interfaces& interfaces) {
  for (auto& interfaceId : interfaces)
    if (QORIVisu* display = qor::FindDisplay(object, interfaceId)) return display;
  return nullptr;
}
}  // namespace

struct QORVisManager::State {
  std::vector<Attachment> attachments;
  std::vector<Overlay> overlays;

  // Displays are not asked again while one of them works; notices wait as copies, since their senders go on.
  int inDisplays = 0;
  std::deque<qor::Var<QORModelNotification>> waiting;

  Interfaces AllInterfaces() const {
    Interfaces all;
    for (auto& attachment : attachments) all.Append(attachment.interfaces);
    all.RemoveDuplicates();
    return all;
  }

  void Serve(const QORModelNotification&);
  void Ask(const std::function<void()>& work);
  void BuildLooks(Overlay&);
  QORIVisu* FindStart(QORPathElement& path, const QORViewpoint*) const;
};

QORVisManager::QORVisManager() : state(*new State) {}

QORVisManager* QORVisManager::GetVisManager() {
  static auto* manager = new QORVisManager;
  return manager;
}

// ---- attaching

int QORVisManager::AttachTo(QORPathElement* path, QORViewpoint* viewpoint, const Interfaces& interfaces,
                            QORCommand* father, int, int, int) {
  if (!path || !viewpoint || !path->GetLeafElement()) return 0;
  if (auto* set = dynamic_cast<QORXSO*>(path->GetLeafElement())) return AttachISOTo(set, viewpoint);
  auto& all = state.attachments;
  QORPathElement_var kept = qor::Take(new QORPathElement(*path));
  if (std::any_of(all.begin(), all.end(), [&](auto& one) { return one.Is(kept, viewpoint); })) return 1;
  all.push_back({kept, viewpoint, interfaces, father});
  QORIModelEvents_var events(path->GetLeafElement());
  const char* connexion = QORNotificationDispatcher::GetConnexion();
  if (QORNotificationDispatcher* dispatcher = events ? events->GetDispatcher() : nullptr)
    if (!IsSubscribed(this, dispatcher, connexion)) AddCallback(dispatcher, connexion, &QORVisManager::OnNotice);
  QORIVisu* display = DisplayOf(path->GetLeafElement(), interfaces);
  if (display) state.Ask([&] { viewpoint->AddRep(display->GetRep()); });
  return display && display->GiveRep();
}

int QORVisManager::DetachFrom(QORPathElement* path, QORViewpoint* viewpoint, const Interfaces&) {
  if (!path) return 0;
  if (auto* set = dynamic_cast<QORXSO*>(path->GetLeafElement())) return DetachISOFrom(set, viewpoint);
  auto& all = state.attachments;
  QORPathElement_var meant(path);
  auto found = std::find_if(all.begin(), all.end(), [&](auto& one) { return one.Is(meant, viewpoint); });
  if (found == all.end()) return 0;
  Attachment gone = *found;
  all.erase(found);
  QORIVisu* display = DisplayOf(gone.Leaf(), gone.interfaces);
  if (QORRep_var rep = display ? display->GiveRep() : nullptr) {
    viewpoint->RemoveRep(rep);
    // What is shown nowhere hears of no change any more: whoever shows it next makes it anew.
    if (!rep->HasLivingParent()) rep->Destroy();
  }
  if (std::none_of(all.begin(), all.end(), [&](auto& one) { return one.Leaf() == gone.Leaf(); }))
    if (QORIModelEvents_var events(gone.Leaf()); events && events->GetDispatcher())
      RemoveSubscriberCallbacks(events->GetDispatcher());
  return 1;
}

int QORVisManager::DetachFrom(QORViewpoint* viewpoint) {
  int count = 0;
  for (auto& one : std::vector(state.attachments))
    if (one.viewpoint == viewpoint) count += DetachFrom(one.path, viewpoint, one.interfaces);
  std::erase_if(state.overlays, [&](auto& one) { return one.viewpoint == viewpoint; });
  return count;
}

int QORVisManager::AttachSet(QORXSO* set, QORViewpoint* viewpoint, Look look) {
  if (!set || !viewpoint) return 0;
  state.overlays.push_back({set, viewpoint, look, {}, true});
  if (!IsSubscribed(this, set, QORXSOChangeNotification::ClassName()))
    AddCallback(set, QORXSOChangeNotification::ClassName(), &QORVisManager::OnSet);
  viewpoint->Touch();
  return 1;
}

int QORVisManager::DetachSet(QORXSO* set, QORViewpoint* viewpoint) {
  auto gone =
      std::erase_if(state.overlays, [&](auto& one) { return (QORXSO*)one.set == set && one.viewpoint == viewpoint; });
  if (gone) viewpoint->Touch();
  return gone > 0;
}

int QORVisManager::AttachHSOTo(QORXSO* set, QORViewpoint* viewpoint) { return AttachSet(set, viewpoint, Selected); }

int QORVisManager::AttachPSOTo(QORXSO* set, QORViewpoint* viewpoint) { return AttachSet(set, viewpoint, Preselected); }

int QORVisManager::AttachISOTo(QORXSO* set, QORViewpoint* viewpoint) { return AttachSet(set, viewpoint, Plain); }

int QORVisManager::DetachHSOFrom(QORXSO* set, QORViewpoint* viewpoint) { return DetachSet(set, viewpoint); }

int QORVisManager::DetachPSOFrom(QORXSO* set, QORViewpoint* viewpoint) { return DetachSet(set, viewpoint); }

int QORVisManager::DetachISOFrom(QORXSO* set, QORViewpoint* viewpoint) { return DetachSet(set, viewpoint); }

void QORVisManager::OnSet(const char*, void*, QORNotification*, void*, long) { OutdateOverlays(); }

void QORVisManager::OutdateOverlays() {
  for (auto& overlay : state.overlays) {
    overlay.outdated = true;
    if (QORViewer* viewer = overlay.viewpoint->GetViewer()) viewer->TouchOverlays();
  }
}

// ---- notices

void QORVisManager::OnNotice(const char*, void*, QORNotification* notice, void*, long) {
  if (notice) Receive(*notice);
}

void QORVisManager::Receive(QORNotification& received) {
  auto* notice = dynamic_cast<QORModelNotification*>(&received);
  if (!notice || notice->IsServed()) return;
  notice->SetServed();
  if (state.inDisplays) return state.waiting.push_back(qor::Take(notice->Clone()));
  state.Ask([&] { state.Serve(*notice); });
  OutdateOverlays();
}

// Runs work of displays, then serves the notices that came meanwhile.
void QORVisManager::State::Ask(const std::function<void()>& work) {
  struct Inside {
    explicit Inside(int& depth) : depth(depth) { ++depth; }

    ~Inside() { --depth; }

    int& depth;
  } inside(inDisplays);

  qor::Guarded(work);
  while (inDisplays == 1 && !waiting.empty()) {
    auto next = waiting.front();
    waiting.pop_front();
    qor::Guarded([&] { Serve(*next.operator->()); });
  }
}

// The display of each family that shows the object is told once, wherever it is shown.
void QORVisManager::State::Serve(const QORModelNotification& notice) {
  if (auto* about = dynamic_cast<const qor::ManipulatorNotice*>(&notice)) {
    if (auto* manipulator = dynamic_cast<QORManipulator*>(about->GetManipulator()))
      dynamic_cast<const QORAddManipulator*>(about) ? manipulator->AttachTo(about->GetObject())
                                                    : manipulator->DetachFrom(about->GetObject());
    return;
  }
  auto* about = dynamic_cast<const QORModelEntityNotification*>(&notice);
  if (!about) return;
  auto* creation = dynamic_cast<const QORCreate*>(about);
  QORBaseUnknown* changed = creation ? creation->GetFather() : about->GetObject();
  for (auto& interfaceId : AllInterfaces())
    if (QORIVisu* display = qor::FindDisplay(changed, interfaceId); display && display->GiveRep())
      display->ModifyRep(notice);
}

// ---- commit

// The new representation of a living object takes the places of the destroyed one; the places of others close.
static void Succeed(QORRep& rep) {
  QORExtIVisu* display = rep.HasLivingParent() ? rep.GetDisplay() : nullptr;
  QORRep* successor = display && !display->GetImpl()->IsNull() ? display->GetRep() : nullptr;
  if (successor != &rep) rep.LeaveParents(successor);
}

void QORVisManager::Commit() {
  if (state.inDisplays) return;
  for (auto destroyed = QORRep::TakeDestroyed(); !destroyed.empty(); destroyed = QORRep::TakeDestroyed()) {
    state.Ask([&] {
      for (QORRep* rep : destroyed) Succeed(*rep);
    });
    OutdateOverlays();
  }
  // What had nothing to show when it was attached may have something by now.
  for (auto& one : std::vector(state.attachments))
    if (QORIVisu* display = DisplayOf(one.Leaf(), one.interfaces); display && !display->GiveRep())
      state.Ask([&] { one.viewpoint->AddRep(display->GetRep()); });
}

void QORVisManager::DrawViewpoint(QORViewpoint* viewpoint) {
  if (viewpoint && viewpoint->GetViewer()) viewpoint->GetViewer()->Draw();
}

// ---- displays of others

QORRep* QORVisManager::GetChildRep(QORBaseUnknown* child, const GUID& interfaceId) {
  QORIVisu* display = qor::FindDisplay(child, interfaceId);
  return display ? display->GetRep() : nullptr;
}

int QORVisManager::BuildChildHighlightLook(QORBaseUnknown* child, const GUID& interfaceId, QORPathElement& path,
                                           QORRepPath& reps) {
  QORIVisu* display = qor::FindDisplay(child, interfaceId);
  if (!display) return 0;
  path.FindElement(child);
  return display->BuildHighlightLook(path, reps);
}

// ---- what lies over the scene

// The display that the look of a path starts from, with the cursor on its object. Paths may begin above what the
// viewpoint shows, or somewhere below it.
QORIVisu* QORVisManager::State::FindStart(QORPathElement& path, const QORViewpoint* viewpoint) const {
  Interfaces interfaces;
  for (auto& attachment : attachments) {
    if (attachment.viewpoint != viewpoint) continue;
    if (path.FindElement(attachment.Leaf())) return DisplayOf(attachment.Leaf(), attachment.interfaces);
    interfaces.Append(attachment.interfaces);
  }
  if (!interfaces.Size()) interfaces = {QORI3DGeoVisu::ClassId(), QORI2DGeoVisu::ClassId()};
  path.InitToTopElement();
  while (QORBaseUnknown* object = path.NextChildElement())
    if (QORIVisu* display = DisplayOf(object, interfaces)) return display;
  return nullptr;
}

void QORVisManager::State::BuildLooks(Overlay& overlay) {
  overlay.looks.clear();
  for (int i = 1; i <= overlay.set->GetSize(); ++i) {
    QORBaseUnknown* element = overlay.set->operator[](i);
    auto* given = dynamic_cast<QORPathElement*>(element->GetImpl());
    QORPathElement path = given ? QORPathElement(*given) : QORPathElement(element);
    QORIVisu* display = FindStart(path, overlay.viewpoint);
    if (!display) continue;
    QORRepPath* look = overlay.looks.emplace_back(qor::Take(new QORRepPath(overlay.viewpoint)));
    look->SetContext(1);
    overlay.look != Plain ? display->BuildHighlightLook(path, *look) : display->BuildRepPath(path, *look);
    look->CompleteToRoot();
  }
}

void QORVisManager::ForEachOverlay(const QORViewpoint* viewpoint,
                                   const std::function<void(QORRepPath&, int look)>& work) {
  for (auto& overlay : state.overlays) {
    if (overlay.viewpoint != viewpoint) continue;
    if (std::exchange(overlay.outdated, false)) state.Ask([&] { state.BuildLooks(overlay); });
    for (QORRepPath* look : overlay.looks) work(*look, overlay.look);
  }
}

// ---- picks

QORPathElement* QORVisManager::Decode(QORRepPath& picked, QORCommand** father) {
  picked.InitToTopRep();
  while (QORRep* rep = picked.NextChildRep())
    for (auto& attachment : state.attachments) {
      if (attachment.viewpoint != picked.GetViewpoint()) continue;
      QORIVisu* display = DisplayOf(attachment.Leaf(), attachment.interfaces);
      if (!display || display->GiveRep() != rep) continue;
      QORPathElement path((QORPathElement*)attachment.path);
      path.InitToLeafElement();
      path.NextFatherElement();
      path.RemoveElement();
      display->DecodeGraphic(picked, path);
      if (father) *father = attachment.father;
      return new QORPathElement(path);
    }
  return nullptr;
}
