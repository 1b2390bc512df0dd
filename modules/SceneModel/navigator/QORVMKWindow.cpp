#include "SceneModel/navigator/QORVMKWindow.h"

#include "SceneModel/navigator/view_model.h"
#include "commands/frame/QORFrmEditor.h"
#include "commands/frame/QORFrmLayout.h"
#include "features/QORIDocEvents.h"
#include "features/QORISpecObject.h"
#include "scene/QOR3DViewpoint.h"
#include "scene/QORFrmCameraEvents.h"
#include "scene/QORIVMKGeoVisu.h"

QOR_REGISTER(QORVMKWindow, Implementation, "Navigator")
QOR_ANSWERS(QORVMKWindow, QORIVMKElemWindow)

QORVMKWindow::QORVMKWindow(QORBaseUnknown* shown, QORFrmEditor* editor) : Answers("QORVMKWindow", shown, editor) {
  if (QORIDocEvents_var events = QORBaseUnknown_var(editor->GetDocument()))
    ::AddCallback(this, events, events->GetAfterUndoRedoEvent(), &QORVMKWindow::OnUndo);
  ::AddCallback(this, editor->GetCSO(), QORCSOChangeNotification::ClassName(), &QORVMKWindow::OnSelection);
}

QORVMKWindow::~QORVMKWindow() {
  if (controller) controller->DetachController();
}

QORFrmWindow* QORVMKWindow::DuplicateWindow() {
  auto* copy = new QORVMKWindow(GetShownObject(), GetEditor());
  copy->SetBaseName(GetBaseName());
  return copy;
}

void QORVMKWindow::DeleteWindow() {
  if (controller) controller->DetachController();
  controller = nullptr;
  QORFrmGraphAnd3DWindow::DeleteWindow();
}

// The viewer is made when the window is current: displays ask for it.
void QORVMKWindow::AddCommand() {
  if (controller) return;
  controller = qor::Take(new QORMarkerController(GetViewer(), QORMarkerController::Over3D));
  if (QORBaseUnknown_var view = navigator::FindViewModel(GetEditor()->GetDocument())) ShowView(view);
}

QORBaseUnknown_var QORVMKWindow::GiveRootElement() {
  QORDocument_var document = GetEditor()->GetDocument();
  if (QORBaseUnknown_var found = navigator::FindViewModel(document)) return found;
  QORBaseUnknown_var made = navigator::MakeViewModel(document);
  for (QORFrmWindow* window : GetEditor()->GetWindows())
    if (auto* other = dynamic_cast<QORVMKWindow*>(window)) other->ShowView(made);
  return made;
}

void QORVMKWindow::ShowView(const QORBaseUnknown_var& viewModel) {
  QORPathElement path(GetShownObject());
  path.AddChildElement(viewModel);
  QORVisManager::GetVisManager()->AttachTo(&path, GetViewer()->GetMain3DViewpoint(), {QORIVMKGeoVisu::ClassId()});
}

void QORVMKWindow::OnUndo(const char*, void*, QORNotification*, void*, long) {
  if (auto* current = QORMarkerController::GetCurrentController()) current->UndoRedoCB();
  navigator::Redraw(navigator::FindViewModel(GetEditor()->GetDocument()));
}

void QORVMKWindow::OnSelection(const char*, void*, QORNotification*, void*, long) {
  QORFrmLayout* layout = QORFrmLayout::GetCurrentLayout();
  QORCSO& selection = *GetEditor()->GetCSO();
  if (!layout || layout->GetCurrentWindow() != this || selection.GetSize() != 1) return;
  auto* path = dynamic_cast<QORPathElement*>(selection[1]->GetImpl());
  if (QORICamera_var camera = path ? QORBaseUnknown_var(path->GetLeafElement()) : nullptr)
    layout->GetCallbackManager()->DispatchCallbacks(QORFrmCameraEvents::CAMERA_SELECTED, nullptr, camera.Get());
}
