#include "FinishView/pages/QORMatFamilyTabPage.h"

#include <cmath>

#include "FinishModel/shared/trace.h"
#include "FinishView/dialogs/QORMatPropertiesDialog.h"
#include "FinishView/pages/QORMatFamilyTabPageIndicator.h"
#include "FinishView/shared/picked_material.h"
#include "commands/clipboard/QORCCPDropSource.h"
#include "commands/frame/QORApplication.h"
#include "commands/frame/QORFrmWindow.h"
#include "commands/headers/QORCommandHeader.h"
#include "commands/selection/mouse.h"
#include "features/QORIModelEvents.h"
#include "features/notices/QORExtIModelEvents.h"
#include "features/notices/notices.h"
#include "knowledge/outside/QORIDialogView.h"
#include "knowledge/outside/QORILibraryFeature.h"
#include "panels/QORDlgPushItem.h"
#include "panels/QORDlgSeparatorItem.h"
#include "panels/QORDlgTabContainer.h"
#include "scene/QOR2DViewpoint.h"
#include "scene/QORNavigation2DViewer.h"
#include "scene/QORSelector.h"
#include "system/dictionary.h"

QOR_REGISTER(QORMatFamilyTabPage, Implementation, "MaterialUI")

static constexpr char here[] = "QORMatFamilyTabPage";

QORMatFamilyTabPage::QORMatFamilyTabPage(QORDlgTabContainer* container, const QORString& name,
                                         const QORIFamilyFeature_var& shown, const QORUnicodeString& iconInterface,
                                         QORFrmWindow* window, unsigned long style)
    : QORDlgTabPage(container, name, 0x40000 | style),
      interfaces{*qor::FindInterface(iconInterface.ConvertToChar())},
      familyPath(qor::Take(new QORPathElement(shown->GetImpl()))),
      family(shown),
      window(window),
      viewer(new QORNavigation2DViewer(this, "viewer", 0xC0000, 600, 400, 168)) {
  SetTitle(family->GetLabel());
  AttachFourSides(viewer);
  indicator = new QORMatFamilyTabPageIndicator(this, "bgIndicator", viewer->GetMain2DViewpoint(), window != nullptr);
  previousIndicator = viewer->SetIndicator(indicator, QORViewer::Background);
  viewer->SetPreselectionMode(1);
  Show();
  if (!window) HearMouse();
}

// One unit is a pixel, and the origin is the upper left corner.
void QORMatFamilyTabPage::Show() {
  auto* manager = QORVisManager::GetVisManager();
  manager->AttachTo(familyPath, viewer->GetMain2DViewpoint(), interfaces);
  QORIModelEvents_var events = family;
  if (!window) {
    selector = new QORSelector(this, "selector");
    QORAddManipulator notice(family, selector, interfaces[1]);
    events->Dispatch(notice);
    manager->Commit();
  }
  AddCallback(events->GetDispatcher(), QORNotificationDispatcher::GetConnexion(),
              &QORMatFamilyTabPage::ModelModifiedCB);
  float width, height;
  viewer->GetGraphicSize(&width, &height);
  viewer->GetMain2DViewpoint()->Reframe(QOR2DBoundingBox(0, width, -height, 0), width, height);
}

void QORMatFamilyTabPage::HearMouse() {
  using Method = void (QORMatFamilyTabPage::*)(QORCommand*, QORNotification*, void*);

  static const struct {
    QORNotification* (*kind)();
    Method fromSelector, fromIndicator;
  } heard[] = {
      {QORManipulator::GetQORPreactivate, &QORMatFamilyTabPage::InteractiveCB, nullptr},
      {QORManipulator::GetQORActivate, &QORMatFamilyTabPage::InteractiveCB, &QORMatFamilyTabPage::InteractiveCB},
      {QORManipulator::GetQOREndPreactivate, &QORMatFamilyTabPage::InteractiveCB, nullptr},
      {QORManipulator::GetQOREdition, &QORMatFamilyTabPage::InteractiveCB, &QORMatFamilyTabPage::InteractiveCB},
      {QORManipulator::GetQORContext, &QORMatFamilyTabPage::InteractiveCB, &QORMatFamilyTabPage::InteractiveCB},
      {QORManipulator::GetQORBeginPreDrop, &QORMatFamilyTabPage::BeginPreDropRepCB,
       &QORMatFamilyTabPage::BeginPreDropRepCB},
      {QORManipulator::GetQORPreDrop, &QORMatFamilyTabPage::PreDropRepCB, &QORMatFamilyTabPage::PreDropRepCB},
      {QORManipulator::GetQOREndPreDrop, &QORMatFamilyTabPage::EndPreDropRepCB, &QORMatFamilyTabPage::EndPreDropRepCB},
      {QORManipulator::GetQORDrop, &QORMatFamilyTabPage::DropRepCB, &QORMatFamilyTabPage::DropRepCB},
      {QORManipulator::GetQORBeginManipulate, &QORMatFamilyTabPage::BeginManipulateCB,
       &QORMatFamilyTabPage::BeginManipulateCB},
      {QORManipulator::GetQORManipulate, &QORMatFamilyTabPage::ManipulateCB, &QORMatFamilyTabPage::ManipulateCB},
  };

  for (const auto& row : heard) {
    AddAnalyseNotificationCB(selector, row.kind(), row.fromSelector);
    if (row.fromIndicator) AddAnalyseNotificationCB(indicator, row.kind(), row.fromIndicator);
  }
}

QORMatFamilyTabPage::~QORMatFamilyTabPage() { QORMatFamilyTabPage::CleanUp(); }

void QORMatFamilyTabPage::CleanUp() {
  if (!family) return materials::Trace("(", here, "::CleanUp) WARNING: Family is NULL for view '", GetTitle(), "'\n");
  QORIModelEvents_var events = family;
  RemoveSubscriberCallbacks(events->GetDispatcher());
  RemoveAnalyseNotificationCB(indicator);
  viewer->SetIndicator(static_cast<QOR2DIndicator*>(previousIndicator.Get()), QORViewer::Background);
  indicator->SetFather(nullptr);
  std::exchange(indicator, nullptr)->Release();
  if (selector) RemoveAnalyseNotificationCB(selector);
  if (window) window->UnsetViewerSelectable(viewer);

  auto* manager = QORVisManager::GetVisManager();
  QORViewpoint* viewpoint = viewer->GetMain2DViewpoint();
  if (pso) manager->DetachPSOFrom(pso, viewpoint);
  if (hso) manager->DetachHSOFrom(hso, viewpoint);
  if (selector) {
    QORRemoveManipulator notice(family, selector, interfaces[1]);
    events->Dispatch(notice);
    manager->Commit();
  }
  if (dropPreview) manager->DetachFrom(dropPreview, viewpoint, interfaces);
  manager->DetachFrom(familyPath, viewpoint, interfaces);
  if (selector) {
    selector->SetFather(nullptr);
    std::exchange(selector, nullptr)->Release();
  }
  dropPreview = familyPath = nullptr;
  cso = nullptr;
  pso = nullptr;
  hso = nullptr;
  family = nullptr;
}

QORIFamilyFeature* QORMatFamilyTabPage::GetFamily() {
  if (family) family->AddRef();
  return family;
}

void QORMatFamilyTabPage::AttachToPSO(QORPSO* set) {
  auto* manager = QORVisManager::GetVisManager();
  if (pso) manager->DetachPSOFrom(pso, viewer->GetMain2DViewpoint());
  pso = set;
  manager->AttachPSOTo(set, viewer->GetMain2DViewpoint());
}

void QORMatFamilyTabPage::AttachToHSO(QORHSO* set) {
  auto* manager = QORVisManager::GetVisManager();
  if (hso) manager->DetachHSOFrom(hso, viewer->GetMain2DViewpoint());
  hso = set;
  manager->AttachHSOTo(set, viewer->GetMain2DViewpoint());
}

// ---- the mouse in a dialog

QORPathElement_var QORMatFamilyTabPage::PathUnder(QORCommand* manipulator, QORNotification* notification) {
  return qor::Take(manipulator->SendCommandSpecificObject(QORPathElement::ClassName(), notification));
}

void QORMatFamilyTabPage::InteractiveCB(QORCommand* from, QORNotification* notification, void*) {
  if (!cso || !pso) return;
  auto is = [&](const char* kind) { return notification->IsAKindOf(kind) != 0; };
  bool menu = is(QORContext::ClassName());
  if (from == indicator && !menu) return cso->Empty();
  if (is(QOREndPreactivate::ClassName())) return pso->Empty();
  QORPathElement_var path = PathUnder(from, notification);
  if (!path) return;
  if (is(QORPreactivate::ClassName())) return materials::SelectOnly(pso, path);
  materials::SelectOnly(cso, path);
  if (is(QOREdition::ClassName())) PropertiesCB(path);
  if (menu) CreateMenu(static_cast<QORContext*>(notification)->GetContextualMenu(), path);
}

// Items of this page do what it knows; the others only show that they exist.
void QORMatFamilyTabPage::CreateMenu(QORCommand* opened, const QORPathElement_var& path) {
  auto* menu = dynamic_cast<QORDialog*>(opened);
  if (!menu) return;
  using Action = void (QORMatFamilyTabPage::*)(const QORPathElement_var&);

  static const struct {
    const char *name, *header;
    Action action;
  } items[] = {
      {"cutItem", "Cut", nullptr},
      {"copyItem", "Copy", &QORMatFamilyTabPage::CopyCB},
      {"pasteItem", "Paste", nullptr},
      {"pasteSpecialItem", "PasteSpecial", nullptr},
      {"separator1Item", nullptr, nullptr},
      {"deleteItem", "Delete", nullptr},
      {"propertiesItem", "OpenProperty", &QORMatFamilyTabPage::PropertiesCB},
  };

  for (const auto& [name, identifier, action] : items) {
    if (!identifier) {
      new QORDlgSeparatorItem(menu, name);
      continue;
    }
    QORCommandHeader* header = QORCommandHeader::GetHeaderFromList(identifier);
    if (!header) continue;  // its workshop was not opened yet
    auto* item = new QORDlgPushItem(menu, name);
    item->SetTitle(header->GetTitle());
    item->SetShortHelp(header->GetDialogLongHelp());
    item->SetSensitivity(action ? QORDialog::Sensitive : QORDialog::Insensitive);
    if (action)
      Hear(item, item->GetActivateNotification(),
           [this, action, path](QORCommand*, QORNotification*, void*) { (this->*action)(path); });
  }
}

void QORMatFamilyTabPage::CopyCB(const QORPathElement_var& path) {
  QORListPtrQORFormat formats;
  for (const char* name : {"QORMaterialCont", "AsMaterialLink", "QORDrwCont"})
    if (QORFormat* format = QORFormat::GetRegisteredFormat(name)) formats.Append(format);
  QORCCP_Actor actor;
  if (!actor.Initialization() || !actor.Copy({path}, formats))
    materials::Trace("(", here, "::Copy) ERROR: BoundaryExtract failed\n");
}

// ---- a material is dragged out of the dialog

namespace {
// It leaves as a copy, whatever becomes of it: the library keeps its own.
class PageDragSource : public QORCCPDropSource {
 public:
  explicit PageDragSource(const QORPathElement_var& path) : path(path) {}

  int StartDrag() override {
    QORFormat* format = QORFormat::GetRegisteredFormat("QORMaterialCont");
    actor = new QORCCP_Actor(QORCCP_Actor::DragClipboard);
    if (format && actor->Initialization() && actor->Copy({path}, {format})) return 1;
    materials::Trace("(", here, "::StartDrag) ERROR: BoundaryExtract failed\n");
    CancelDrag();
    return 0;
  }

  void EndDrop(unsigned effect) override { QORCCPDropSource::EndDrop(effect ? QORDropCopy : QORDropNone); }

 private:
  QORPathElement_var path;
};
}  // namespace

void QORMatFamilyTabPage::BeginManipulateCB(QORCommand*, QORNotification*, void*) {
  beginPosition = viewer->GetMousePosition();
}

// Only a hand that begins slowly drags.
void QORMatFamilyTabPage::ManipulateCB(QORCommand* from, QORNotification* notification, void*) {
  constexpr float reach = 15;
  QORMathPoint2Df now = viewer->GetMousePosition();
  if (qor::IsDragging() || std::hypot(now.x - beginPosition.x, now.y - beginPosition.y) >= reach) return;
  QORPathElement_var path = PathUnder(from, notification);
  if (path) qor::StartDrag(viewer, qor::Take(new PageDragSource(path)));
}

// ---- a material is dragged over the dialog: it is shown, and never dropped there

void QORMatFamilyTabPage::BeginPreDropRepCB(QORCommand* from, QORNotification* notification, void*) {
  if (!dropPreview)
    if (QORIMaterialFeature_var material = materials::DraggedMaterial(here, nullptr)) {
      dropPreview = qor::Take(new QORPathElement(material->GetImpl()));
      QORVisManager::GetVisManager()->AttachTo(dropPreview, viewer->GetMain2DViewpoint(), interfaces);
    }
  PreDropRepCB(from, notification, nullptr);
}

void QORMatFamilyTabPage::PreDropRepCB(QORCommand*, QORNotification*, void*) {
  if (!dropPreview) return;
  QORMathPoint2Df at = viewer->GetModelCoordinates(viewer->GetMousePosition());
  materials::CenterIcon(dropPreview->GetLeafElement(), at.x, at.y);
}

void QORMatFamilyTabPage::EndPreDropRepCB(QORCommand*, QORNotification*, void*) {
  if (!dropPreview) return;
  QORVisManager::GetVisManager()->DetachFrom(dropPreview, viewer->GetMain2DViewpoint(), interfaces);
  dropPreview = nullptr;
  viewer->Draw();
}

void QORMatFamilyTabPage::DropRepCB(QORCommand* from, QORNotification* notification, void*) {
  EndPreDropRepCB(from, notification, nullptr);
}

// ---- properties

// The properties command of the frame may have just started on the same double click: it has a second to end.
void QORMatFamilyTabPage::PropertiesCB(const QORPathElement_var& path) {
  if (propertyDialog || propertiesPending) return;
  QORCommandHeader* running = QORCommandHeader::GetHeaderFromList("OpenProperty");
  if (!running || !running->GetCommand()) return ShowProperties(path);
  running->StopCommand();
  propertiesPending = true;
  auto createPropertiesCB = [path](QORCommand* page, int, void*) {
    static_cast<QORMatFamilyTabPage*>(page)->ShowProperties(path);
  };
  QORApplication::MainApplication()->AddTimeOut(1000, this, nullptr, createPropertiesCB);
}

void QORMatFamilyTabPage::ShowProperties(const QORPathElement_var& path) {
  propertiesPending = false;
  if (propertyDialog) return;
  auto* dialog = new QORMatPropertiesDialog(this, "materialDialog", 0x41A00);
  propertyDialog = dialog;
  dialog->SetSelection(path, 1);
  dialog->SetVisibility(QORDialog::Shown);
  for (QORNotification* end :
       {dialog->GetOKNotification(), dialog->GetCancelNotification(), dialog->GetWindowCloseNotification()})
    AddAnalyseNotificationCB(dialog, end, &QORMatFamilyTabPage::DeletePropertiesCB);
}

void QORMatFamilyTabPage::DeletePropertiesCB(QORCommand*, QORNotification*, void*) {
  if (!propertyDialog) return;
  propertyDialog->SetVisibility(QORDialog::Hidden);
  propertyDialog->RequestDelayedDestruction();
  propertyDialog = nullptr;
}

// ---- the family changes

void QORMatFamilyTabPage::ModelModifiedCB(const char*, void*, QORNotification* notification, void*, long) {
  auto* about = dynamic_cast<QORModelEntityNotification*>(notification);
  if (!about)
    return materials::Trace("(", here, "::ModelModifiedCB) WARNING: Unhandled notification type (", notification->IsA(),
                            ")\n");
  if (!family || !family->IsEqual(about->GetObject())) return;
  if (about->IsAKindOf(QORDelete::ClassName())) {
    CleanUp();
    RequestDelayedDestruction();
  } else if (about->IsAKindOf(QORModify::ClassName())) {
    SetTitle(family->GetLabel());
  }
}

// ---- who builds it

class QORMatFamilyDialogView : public qor::Answers<qor::Object, QORIDialogView> {
  QOR_CLASS(QORMatFamilyDialogView, QORBaseUnknown)

  QORDlgTabPage* BuildDialog(QORDlgTabContainer* container, const QORUnicodeString& iconInterface,
                             QORFrmWindow* window) override {
    static int pageIDCount = 0;
    if (!container) {
      materials::Trace("(QORMatFamilyDialogView::BuildDialog) ERROR: Unable to build dialog for family\n");
      return nullptr;
    }
    std::string name = "familyPage" + std::to_string(++pageIDCount);
    return new QORMatFamilyTabPage(container, name.c_str(), GetImpl(), iconInterface, window, 0);
  }
};
QOR_REGISTER(QORMatFamilyDialogView, DataExtension, "MaterialUI", "FamilyFeature")
QOR_ANSWERS(QORMatFamilyDialogView, QORIDialogView)
