// Writes at a point of the model: a pick in the viewer tells where, then a panel asks for the text. Further picks move
// it as long as the panel is open.
#include <algorithm>

#include "TagCore/interfaces/QORI2DMarker.h"
#include "TagCore/interfaces/QORI3DMarkable.h"
#include "TagCore/interfaces/QORIPersistent3DMarker.h"
#include "TagCore/model/catalog.h"
#include "TagCore/model/events.h"
#include "TagCore/model/model_events.h"
#include "TagCore/model/text_panel.h"
#include "TagCore/space/QORMarker3DTextRep.h"
#include "TagCore/traces.h"
#include "commands/agents/QORPathElementAgent.h"
#include "commands/dialogs/QORStateCommand.h"
#include "commands/frame/QORFrmLayout.h"
#include "commands/frame/QORFrmWindow.h"
#include "commands/workshops/factory.h"
#include "features/QORIModelEvents.h"
#include "features/QORIProperty.h"
#include "features/QORIRedrawEvent.h"
#include "features/QORISpecObject.h"
#include "features/notices/graphic_properties.h"
#include "scene/QORI3DGeoVisu.h"
#include "scene/QORIVMKElemWindow.h"
#include "scene/QORIVMKViewModel.h"
#include "scene/displays/QORGraphicPathElement.h"
#include "scene/viewers/QORViewer.h"
#include "system/errors.h"

class QORMarker3DTextCmd : public QORStateCommand {
  QOR_CLASS(QORMarker3DTextCmd, QORStateCommand)

  QORMarker3DTextCmd() : QORStateCommand("", 64, QORCommandShared) {
    QORMarkerInitCatalog();
    if (Storage()) Storage()->GetMarkerContainer();
  }

  ~QORMarker3DTextCmd() override {
    Enter("~QORMarker3DTextCmd");
    if (dialog) dialog->RequestDelayedDestruction();
  }

  void BuildGraph() override;
  int Cancel(QORCommand* from, QORNotification* notification) override;

  const char* GetResourceFilename(int level) override {
    return level ? QORStateCommand::GetResourceFilename(level - 1) : "QORMarker3DTextCmd";
  }

 private:
  static void Enter(const char* method) { markerMethods("-->Enter QORMarker3DTextCmd::", method); }

  static QORIPersistent3DMarker_var Storage() { return markers::GetEditedDocument(); }

  bool IsInViewer(QORDialogAgent*, void*);
  static bool IsValidViewer(const QORViewer* viewer);
  void NeedViewer();  // without it the command ends
  void TakePick();
  bool InitMarkerData();
  void Store();
  void Announce(const QORI3DMarker_var& marker);

  int OpenDialog(void*);
  int TheModifyEnd(void*);
  int TheModifyPosition(void*);
  int TheApply(void*);
  int TheOKEnd(void*);
  int TheCancelEnd(void*);

  bool isInNavigator = false, hasPlace = false;
  QORBaseUnknown_var root;  // what the navigator's window shows
  QORPathElementAgent* element = nullptr;
  QORPathElement_var pickedPath;
  QORRawColldouble position;
  double size = 100;  // radius of what the text is put on
  QORMathPointf anchor;
  qor::Var<QORMarker3DTextRep> preview;
  qor::Weak<QORViewer> viewer;
  qor::Weak<QORDlgDialog> dialog;
  QORDlgEditor* editor = nullptr;
  QORUnicodeString text = " ";
};
QOR_REGISTER(QORMarker3DTextCmd, Implementation, "Marker")
QOR_COMMAND(QORMarker3DTextCmd)

void QORMarker3DTextCmd::BuildGraph() {
  Enter("BuildGraph");
  if (!Storage()) return RequestDelayedDestruction();  // a document without markers
  auto [panel, line, ok, cancel, apply, close, modify] = markers::TextDialog("QORMarker3DTextCmd");
  dialog = panel;
  editor = line;

  element = new QORPathElementAgent("Element", QORI3DMarkable::ClassName(), QORDialogAgent::PickAndShow);
  element->SetFilter(this, &QORMarker3DTextCmd::IsInViewer);
  AddCSOClient(element);

  QORDialogState *point = GetInitialState("State0"), *write = AddDialogState("State1");
  point->AddDialogAgent(element);
  for (QORDialogAgent* agent : std::initializer_list<QORDialogAgent*>{cancel, ok, apply, modify, close, element})
    write->AddDialogAgent(agent);

  using Step = int (QORMarker3DTextCmd::*)(void*);

  const struct {
    QORDialogState *from, *to;
    QORDialogAgent* agent;
    Step step;
  } transitions[] = {
      {point, write, element, &QORMarker3DTextCmd::OpenDialog},
      {write, write, modify, &QORMarker3DTextCmd::TheModifyEnd},
      {write, write, element, &QORMarker3DTextCmd::TheModifyPosition},
      {write, write, apply, &QORMarker3DTextCmd::TheApply},
      {write, nullptr, ok, &QORMarker3DTextCmd::TheOKEnd},
      {write, nullptr, cancel, &QORMarker3DTextCmd::TheCancelEnd},
      {write, nullptr, close, &QORMarker3DTextCmd::TheCancelEnd},
  };

  for (auto& [from, to, agent, step] : transitions) AddTransition(from, to, IsOutputSetCondition(agent), Action(step));
}

int QORMarker3DTextCmd::Cancel(QORCommand* from, QORNotification* notification) {
  Enter("Cancel");
  if (dialog) dialog->RequestDelayedDestruction();
  dialog = nullptr;
  if (preview && IsValidViewer(viewer)) viewer->RemoveRep(preview);
  preview = nullptr;
  return QORStateCommand::Cancel(from, notification);
}

// ---- where

// Neither a node of the tree nor what is drawn over the view has a place in space.
bool QORMarker3DTextCmd::IsInViewer(QORDialogAgent*, void*) {
  Enter("IsInViewer");
  auto* path = dynamic_cast<QORGraphicPathElement*>(element->GetValue());
  markerDetails(path ? "On a selectionne dans le viewer" : "On a selectionne dans le graph");
  return path && !qor::Take(path->Search(QORI2DMarker::ClassId()));
}

// Its window may have been closed meanwhile.
bool QORMarker3DTextCmd::IsValidViewer(const QORViewer* viewer) {
  Enter("IsValidViewer");
  QORFrmLayout* layout = QORFrmLayout::GetCurrentLayout();
  if (!viewer || !layout) return false;
  return std::ranges::any_of(layout->GetWindows(), [=](QORFrmWindow* window) { return window->GetViewer() == viewer; });
}

void QORMarker3DTextCmd::NeedViewer() {
  if (IsValidViewer(viewer)) return;
  RequestDelayedDestruction();
  auto* lost = new QORError("WindowClosed", "QORMarker3DTextCmd");
  lost->SetNLSParameters(1, &editor->GetText());
  qor::Raise(lost);
}

void QORMarker3DTextCmd::TakePick() {
  pickedPath = element->GetValue();
  hasPlace = InitMarkerData();
  element->InitializeAcquisition();
}

// Of the picked object, or of the nearest above it whose picture has a size.
static double FindSize(QORPathElement path, QORBaseUnknown* picked, double otherwise) {
  for (path.FindElement(picked); picked; picked = path.NextFatherElement())
    if (QORIVisu* display = qor::FindDisplay(picked, QORI3DGeoVisu::ClassId()))
      if (auto* shown = dynamic_cast<QOR3DRep*>(display->GetRep()))
        if (QOR3DBoundingSphere around = shown->GetBoundingElement(); !around.IsEmpty() && !around.IsInfinite())
          return around.GetRadius();
  return otherwise;
}

bool QORMarker3DTextCmd::InitMarkerData() {
  Enter("InitMarkerData");
  auto* path = dynamic_cast<QORGraphicPathElement*>(pickedPath.Get());
  if (!path) {
    markerDetails("On a selectionne dans le graph");
    return false;
  }
  markerDetails("On a effectivement selectionne dans le viewer");
  if (QORGraphicElementIntersection_var place = qor::Take(path->Search(QORGraphicElementIntersection::ClassId())))
    anchor = QORMathPointf(place->GetIntersection());
  position = {anchor.x, anchor.y, anchor.z};
  for (int i = 1; i <= position.Size(); ++i) markerDetails("position ", i, " :", int(position[i]));
  size = FindSize(*path, element->GetElementValue(), size);
  return true;
}

int QORMarker3DTextCmd::OpenDialog(void*) {
  Enter("OpenDialog");
  QORFrmWindow* window = QORFrmLayout::GetCurrentLayout()->GetCurrentWindow();
  isInNavigator = window->IsAKindOf("QORVMKWindow");
  markerDetails(isInNavigator ? " QORMarker3DTextCmd : QORVMKWindow" : "QORMarker3DTextCmd : QORVMKWindow");
  if (QORIVMKElemWindow_var navigator = window; isInNavigator && navigator) root = navigator->GiveRootElement();
  viewer = window->GetViewer();
  preview = qor::Take(new QORMarker3DTextRep(text, QORMathPointf(), QORMarker3DTextRep::Color));
  preview->SetShowMode(1);
  viewer->AddRep(preview);
  TakePick();
  dialog->SetVisibility(QORDialog::Shown);
  text = editor->GetText();
  return 1;
}

int QORMarker3DTextCmd::TheModifyPosition(void*) {
  Enter("TheModifyPosition");
  NeedViewer();
  TakePick();
  text = editor->GetText();
  return 1;
}

// ---- what

int QORMarker3DTextCmd::TheModifyEnd(void*) {
  Enter("TheModifyEnd");
  NeedViewer();
  Enter("TheModifyEnd");
  text = editor->GetText();
  return 1;
}

int QORMarker3DTextCmd::TheApply(void*) {
  Enter("TheApply");
  NeedViewer();
  text = editor->GetText();
  if (!hasPlace) return 1;
  markerDetails("draw de la rep temporaire");
  preview->Modify(text, anchor);
  preview->SetShowMode(0);
  viewer->Draw();
  return 1;
}

int QORMarker3DTextCmd::TheOKEnd(void*) {
  Enter("TheOKEnd");
  dialog->SetVisibility(QORDialog::Hidden);
  NeedViewer();
  if (hasPlace) Store();
  return 1;
}

void QORMarker3DTextCmd::Store() {
  QORIPersistent3DMarker_var storage = Storage();
  QORI3DMarker_var marker = storage ? qor::Take(storage->CreateMarker()) : nullptr;
  if (!marker) return;
  marker->SetText(text);
  marker->SetMarkerType(QORI3DMarker::Text);
  marker->SetPosition(position);
  marker->SetBSphere(size);
  if (QORIProperty_var properties = marker)
    properties->define_property("LineicVisuAttr", QORLineicGraphicAttribut().GetValue());
  Announce(marker);
}

void QORMarker3DTextCmd::Announce(const QORI3DMarker_var& marker) {
  QORBaseUnknown_var container = QORISpecObject_var(marker)->GetFeatContainer();
  if (isInNavigator) {
    marker->SetRoot(root);
    if (QORIVMKViewModel_var view = root) {
      markerDetails("Rajout dans le ViewModel");
      view->AddObject(marker);
      if (QORIModelEvents_var events = root) events->ConnectTo(marker->GetImpl());
    } else {
      markerDetails("PROBLEME dans le ViewModel");
    }
    if (QORIRedrawEvent_var tree = container) tree->Redraw();  // which hears of the view model only
  }
  markers::Publish3D(QOR3DMarkerEvents::MARKER_3D_MODIFIED(), marker);
  if (!isInNavigator) QORMarkerCreateModelEvent(marker->GetImpl(), nullptr);
  QORMarkerModifSpecEvent(container);
}

int QORMarker3DTextCmd::TheCancelEnd(void*) {
  Enter("TheCancelEnd");
  dialog->SetVisibility(QORDialog::Hidden);
  return 1;
}
