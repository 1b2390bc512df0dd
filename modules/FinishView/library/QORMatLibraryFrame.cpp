#include "FinishView/library/QORMatLibraryFrame.h"

#include <algorithm>

#include "FinishModel/shared/trace.h"
#include "FinishView/pages/QORMatFamilyTabPage.h"
#include "FinishView/shared/picked_material.h"
#include "commands/frame/QORFrmEditor.h"
#include "commands/frame/QORFrmWindow.h"
#include "features/QORIModelEvents.h"
#include "features/QORISpecObject.h"
#include "features/notices/QORExtIModelEvents.h"
#include "features/notices/notices.h"
#include "knowledge/outside/QORIDialogView.h"
#include "scene/QORNavigation2DViewer.h"

QOR_REGISTER(QORMatLibraryFrame, Implementation, "MaterialUI")

QORMatLibraryFrame::QORMatLibraryFrame(QORDialog* parent, const QORString& name, const QORILibraryFeature_var& library,
                                       QORCSO* set, const QORUnicodeString& iconInterface, QORFrmWindow* window,
                                       unsigned long style)
    : QORDlgFrame(parent, name, style), iconInterface(iconInterface), window(window), cso(set), root(library) {
  if (root) {
    MakeTabs();
    BuildPages();
  }
  if (!pages.empty()) {
    current = pages.front();
    Connect();
    materials::SelectOnly(cso, materials::PathTo(qor::Take(current->GetFamily())));
  }
  if (root)
    AddCallback(QORIModelEvents_var(root)->GetDispatcher(), QORNotificationDispatcher::GetConnexion(),
                &QORMatLibraryFrame::ModelModifiedCB);
  AddCallback(cso, QORCSOChangeNotification::ClassName(), &QORMatLibraryFrame::CSOModifiedCB);
}

QORMatLibraryFrame::~QORMatLibraryFrame() { QORMatLibraryFrame::CleanUp(); }

void QORMatLibraryFrame::CleanUp() {
  if (!root)
    return materials::Trace("(QORMatLibraryFrame::CleanUp) WARNING: Root feature is NULL for view '", GetTitle(),
                            "'\n");
  RemoveSubscriberCallbacks(QORIModelEvents_var(root)->GetDispatcher());
  RemoveSubscriberCallbacks(cso);
  DropPages();
  cso = nullptr;
  pso = nullptr;
  hso = nullptr;
  root = nullptr;
}

void QORMatLibraryFrame::MakeTabs() {
  if (tabs) return;
  tabs = new QORDlgTabContainer(this, "tabContainer", 0x80000);
  AttachFourSides(tabs);
  AddAnalyseNotificationCB(tabs, tabs->GetTabSelectNotification(), &QORMatLibraryFrame::TabSelectedCB);
}

void QORMatLibraryFrame::AttachToPSO(QORPSO* set) {
  pso = set;
  for (auto* page : pages) page->AttachToPSO(set);
}

void QORMatLibraryFrame::AttachToHSO(QORHSO* set) {
  hso = set;
  for (auto* page : pages) page->AttachToHSO(set);
}

// ---- pages

QORMatFamilyTabPage* QORMatLibraryFrame::BuildPage(const QORIFamilyFeature_var& family) {
  QORIDialogView_var view = family;
  auto* page = static_cast<QORMatFamilyTabPage*>(view->BuildDialog(tabs, iconInterface, window));
  page->AttachToCSO(cso);
  if (pso) page->AttachToPSO(pso);
  if (hso) page->AttachToHSO(hso);
  return page;
}

// A damaged library may have an empty place among its families.
void QORMatLibraryFrame::BuildPages() {
  for (int i = 1; i <= root->GetFamilyCount(); ++i)
    if (QORIFamilyFeature_var family = qor::Take(root->GetFamily(i))) pages.push_back(BuildPage(family));
}

void QORMatLibraryFrame::DropPages() {
  Disconnect();
  current = nullptr;
  for (auto* page : std::exchange(pages, {})) {
    page->CleanUp();
    page->RequestDelayedDestruction();
  }
}

QORMatLibraryFrame::Pages::iterator QORMatLibraryFrame::FindPage(const QORIFamilyFeature_var& family) {
  return std::ranges::find_if(pages, [&](auto* page) {
    QORIFamilyFeature_var shown = qor::Take(page->GetFamily());
    return shown && family && shown->IsEqual(family);
  });
}

QORMatFamilyTabPage* QORMatLibraryFrame::GetSelectedPage() const {
  return dynamic_cast<QORMatFamilyTabPage*>(tabs ? tabs->GetSelectedPage() : nullptr);
}

void QORMatLibraryFrame::InsertFamily(const QORIFamilyFeature_var& family) {
  MakeTabs();
  Disconnect();
  pages.push_back(current = BuildPage(family));
  Connect();
}

// The page goes by itself.
void QORMatLibraryFrame::RemoveFamily(const QORIFamilyFeature_var& family) {
  auto found = FindPage(family);
  if (found == pages.end()) return;
  bool wasCurrent = *found == current;
  if (wasCurrent) {
    Disconnect();
    away = family;
  }
  auto next = pages.erase(found);
  if (pages.empty()) {
    current = nullptr;
  } else if (wasCurrent) {
    cso->Empty();
    current = next == pages.end() ? pages.back() : *next;
  }
}

void QORMatLibraryFrame::Connect() {
  if (window && current) window->SetViewerSelectable(current->GetViewer());
}

void QORMatLibraryFrame::Disconnect() {
  if (!window || !current) return;
  window->UnsetViewerSelectable(current->GetViewer());
  if (window->GetViewer() == current->GetViewer()) window->SetViewer(nullptr);
}

void QORMatLibraryFrame::Show(QORMatFamilyTabPage* page) {
  if (page != current) Disconnect();
  current = page;
  Connect();
  if (QORFrmEditor* editor = window ? window->GetEditor() : nullptr; editor && page)
    editor->SetActivePath(*materials::PathTo(qor::Take(page->GetFamily())).operator->());
}

// ---- what is shown and what is selected

void QORMatLibraryFrame::TabSelectedCB(QORCommand*, QORNotification*, void*) {
  QORMatFamilyTabPage* chosen = GetSelectedPage();
  QORIFamilyFeature_var selected = materials::Selected<QORIFamilyFeature>(cso);
  QORIFamilyFeature_var shown = chosen ? qor::Take(chosen->GetFamily()) : nullptr;
  Show(chosen);
  if (!shown || (selected && selected->IsEqual(shown))) return;
  if (QORILibraryFeature_var library = qor::Take(shown->GetLibrary()))
    materials::SelectOnly(cso, materials::PathTo(shown));
}

void QORMatLibraryFrame::CSOModifiedCB(const char*, void*, QORNotification*, void*, long) {
  if (!cso || !cso->GetSize()) return;
  if (QORIFamilyFeature_var family = materials::Selected<QORIFamilyFeature>(cso)) {
    auto page = FindPage(family);
    if (page == pages.end() || *page == current) return;
    tabs->SetSelectedPage(*page, 0);
    return Show(*page);
  }
  if (!current) return;
  QORIFamilyFeature_var family = qor::Take(current->GetFamily());
  for (int i = 1; i <= cso->GetSize(); ++i) {
    if (!materials::Selected<QORIMaterialFeature>(cso, i)) continue;
    auto* path = static_cast<QORPathElement*>(cso->operator[](i)->GetImpl());
    path->InitToTopElement();
    path->NextChildElement();
    path->AddFatherElement(family->GetImpl());
    path->InitToTopElement();
    path->NextChildElement();
    if (QORILibraryFeature_var library = qor::Take(family->GetLibrary())) path->AddFatherElement(library->GetImpl());
  }
}

void QORMatLibraryFrame::UpdateView() {
  if (transactions) {
    updatePending = true;
  } else if (current) {
    tabs->SetSelectedPage(current, 1);
  } else {
    cso->Empty();
  }
}

// ---- the library changes

// All pages are made anew, and people go on where they were. Undo takes the page of a family away before it tells that
// the family is another one.
void QORMatLibraryFrame::Rebuild() {
  QORIFamilyFeature_var shown = current ? qor::Take(current->GetFamily()) : nullptr,
                        before = std::exchange(away, nullptr);
  DropPages();
  MakeTabs();
  BuildPages();
  if (!pages.empty()) current = pages.back();
  for (auto& family : {shown, before})
    if (auto page = FindPage(family); page != pages.end()) current = *page;
  Connect();
  UpdateView();
}

void QORMatLibraryFrame::ModelModifiedCB(const char*, void*, QORNotification* notification, void*, long) {
  if (!root)
    return materials::Trace("(QORMatLibraryFrame::ModelModifiedCB) WARNING: Root feature is NULL for view '",
                            GetTitle(), "'\n");
  auto is = [&](const char* kind) { return notification->IsAKindOf(kind) != 0; };
  if (is(QORBeginTransaction::ClassName())) {
    ++transactions;
    return;
  }
  if (is(QOREndTransaction::ClassName())) {
    transactions = std::max(0, transactions - 1);
    if (!transactions && std::exchange(updatePending, false)) UpdateView();
    return;
  }
  bool created = is(QORCreate::ClassName()), modified = is(QORModify::ClassName()), gone = is(QORDelete::ClassName());
  if (!created && !modified && !gone)
    return materials::Trace("(QORMatLibraryFrame::ModelModifiedCB) WARNING: Unhandled notification type (",
                            notification->IsA(), ")\n");
  QORISpecObject_var feature = static_cast<QORModelEntityNotification*>(notification)->GetObject();
  if (!feature) return;
  if (feature->IsEqual(root)) {
    if (gone) CleanUp();
    if (modified) Rebuild();
  } else if (QORIFamilyFeature_var family = feature) {
    // Undo removes the page of a family that it changes, and then only tells that the family is another one.
    if (modified && FindPage(family) == pages.end()) return Rebuild();
    if (modified) return;
    created ? InsertFamily(family) : RemoveFamily(family);
    UpdateView();
  } else if (gone && feature->GetType() == "MaterialFeature") {
    UpdateView();
  }
}
