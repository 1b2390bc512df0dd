// How a part document is edited: in an editor of its own, which checks that there is something to edit, and a window
// that shows the part from a fixed place.

#include "PartDesk/document/opening.h"
#include "PartDesk/dragging/QORMMDropSource.h"
#include "PartDesk/dragging/QORMMDropTarget.h"
#include "PartDesk/services/MMUITrace.h"
#include "PartFacets/interfaces/QORIContainerOfDocument.h"
#include "PartFacets/interfaces/QORIPrtContainer.h"
#include "PartFacets/interfaces/QORIPrtPart.h"
#include "commands/frame/DocumentEditor.h"
#include "commands/frame/QORFrmEditor.h"
#include "commands/frame/QORFrmLayout.h"
#include "commands/frame/QORIDocumentEdit.h"
#include "commands/frame/QORISaveLoadError.h"
#include "commands/frame/QORSaveLoadError.h"
#include "commands/history/QORRecord.h"
#include "features/QORICompoundContainer.h"
#include "features/QORISpecObject.h"
#include "features/QORInit.h"
#include "features/documents/QORDocument.h"
#include "features/documents/QORSession.h"
#include "scene/QORFrm3DCamera.h"
#include "scene/QORI3DGeoVisu.h"
#include "scene/QORIPersistentCamera.h"
#include "scene/displays/QORVisManager.h"
#include "scene/viewers/QORPrint3DRepImage.h"
#include "system/environment.h"

// ---- the editor

class QORPartEditor : public qor::DocumentEditor {
  QOR_CLASS(QORPartEditor, QORBaseUnknown)
  QORFrmEditor* GetEditor() override;

 private:
  void Equip(QORFrmEditor& editor) override;
  QORIContainer_var Features() const;
  const char* FindFault() const;
  void Report(const char* key) const;
  void SetDefaultCamera() const;
};
QOR_REGISTER(QORPartEditor, DataExtension, "RidadudovaZavuzazUI", "QORPart")
QOR_ANSWERS(QORPartEditor, QORIEditor)

QORIContainer_var QORPartEditor::Features() const {
  QORIContainerOfDocument_var containers = GetImpl();
  QORIContainer* features = nullptr;
  if (containers) containers->GetSpecContainer(features);
  return qor::Take(features);
}

const char* QORPartEditor::FindFault() const {
  QORIPrtContainer_var container = Features();
  if (!container || !container->GetPart()) return "ERR_0001";
  QORIContainer* results = nullptr;
  if (QORIContainerOfDocument_var(GetImpl())->GetResultContainer(results) != S_OK) return "ERR_0002";
  results->Release();
  return nullptr;
}

void QORPartEditor::Report(const char* key) const {
  QORSession::GetPtrSession()->SetLoadError(1);
  QORISaveLoadError_var errors = QORBaseUnknown_var(QORSession::GetPtrSession());
  if (!errors) return;
  constexpr int severe = 1;
  auto* error = new QORSaveLoadError(severe, key, "QORMMSaveLoadError");
  QORUnicodeString name = Document().GetDisplayName();
  error->SetNLSParameters(1, &name);
  errors->AddError(error);
}

QORFrmEditor* QORPartEditor::GetEditor() {
  documentTrace("QORPartEditor::GetEditor");
  if (const char* fault = FindFault()) {
    Report(fault);
    return nullptr;
  }
  return DocumentEditor::GetEditor();
}

void QORPartEditor::Equip(QORFrmEditor& editor) {
  editor.SetDropSource(qor::Take(new QORMMDropSource(&editor)));
  editor.SetDropTarget(qor::Take(new QORMMDropTarget(&editor)));
  SetDefaultCamera();
}

void QORPartEditor::SetDefaultCamera() const {
  QORIPersistentCamera_var cameras = GetImpl();
  if (!QORFrmLayout::GetCurrentLayout() || !cameras) return;
  constexpr double distance = 500;
  const QORMathPoint target(0, 0, 0);
  const QORMathDirection sight(-0.823004, -0.367891, -0.432807), up(-0.394435, -0.178172, 0.901486);
  auto* camera = new QORFrm3DCamera("DefaultPrtCamera", target, sight, up);
  QORBaseUnknown_var held = qor::Take(static_cast<qor::Object*>(camera));
  QORRecord* record = QORRecord::GetMain();
  // One that comes from its file is seen as a whole.
  bool isTested = record && (record->IsCapture() || record->IsReplay()) && QORGetEnvValue("PRTREFRAME");
  camera->ReframeCamera(isTested || Document().HasFile());
  if (!isTested) {
    camera->SetOrigin(target - distance * QORMathVector(sight));
    camera->SetTarget(target);
    camera->SetCameraType(QORICamera::Perspective);
  }
  cameras->SetCamera(held);
}

// ---- the window

class QORPartEdit : public qor::Answers<qor::Object, QORIDocumentEdit> {
  QOR_CLASS(QORPartEdit, QORBaseUnknown)

  void Activate() override { documentTrace("QORPartEdit::Activate"); }

  void Deactivate() override { documentTrace("QORPartEdit::Deactivate"); }

  QORFrmWindow* CreateDefaultWindow(QORFrmEditor* editor) override;
  void* MemoryDraw(const char* format, int width, int height) override;
  QORPathElement GetActiveObject() override;

 private:
  QORISpecObject_var FindPart() const;
};
QOR_REGISTER(QORPartEdit, DataExtension, "RidadudovaZavuzazUI", "QORPart")
QOR_ANSWERS(QORPartEdit, QORIDocumentEdit)

QORISpecObject_var QORPartEdit::FindPart() const {
  auto* document = static_cast<QORDocument*>(GetImpl());
  if (IsPartialLoad())
    if (QORICompoundContainer_var compound = document->GetCompoundContainer()) compound->GetContainer("QORPrtCont");
  QORInit_var init = GetImpl();
  return qor::PartIn(init ? qor::Take(init->GetRootContainer(QORIContainer::ClassName())) : nullptr);
}

QORFrmWindow* QORPartEdit::CreateDefaultWindow(QORFrmEditor* editor) {
  documentTrace("QORPartEdit::CreateDefaultWindow");
  QORUnicodeString name = static_cast<QORDocument*>(GetImpl())->GetDisplayName();
  name.ReplaceSubString(".QORPart", "");
  QORISpecObject_var part = FindPart();
  auto* layout = QORFrmLayout::GetCurrentLayout();
  if (!part || !layout) return nullptr;
  auto* window = new QORFrmGraphAnd3DWindow("QORFrmWindow", part->GetImpl(), editor, 0, 0, -1);
  window->SetBaseName(name);
  layout->AddWindow(window);
  return window;
}

QORPathElement QORPartEdit::GetActiveObject() {
  documentTrace("QORPartEdit::GetActiveObject");
  QORISpecObject_var part = FindPart();
  return part ? QORPathElement(part->GetImpl()) : QORPathElement();
}

static void LookThrough(const QORI3DCamera_var& camera, QOR3DViewpoint& viewpoint) {
  if (camera->GetCameraType() == QORICamera::Perspective) {
    viewpoint.SetProjectionType(QOR3DViewpoint::Perspective);
    viewpoint.SetAngle(float(camera->GetViewAngle()));
  } else {
    viewpoint.SetProjectionType(QOR3DViewpoint::Parallel);
    viewpoint.SetZoom(float(camera->GetZoom()));
  }
  viewpoint.SetOrigin(QORMathPointf(camera->GetOrigin()));
  viewpoint.SetSightDirection(QORMathDirectionf(camera->GetSightDirection()));
  viewpoint.SetUpDirection(QORMathDirectionf(camera->GetUpDirection()));
  viewpoint.SetTarget(QORMathPointf(camera->GetTarget()));
}

// A new image; its format is RGB, or has opacity too.
void* QORPartEdit::MemoryDraw(const char* format, int width, int height) {
  QORISpecObject_var part = FindPart();
  QORIVisu* display = part ? qor::FindDisplay(part, QORI3DGeoVisu::ClassId()) : nullptr;
  if (!display) return nullptr;
  QORPathElement_var path = qor::Take(new QORPathElement(part->GetImpl()));
  QOR3DViewpoint attached;
  QORVisManager& manager = *QORVisManager::GetVisManager();
  manager.AttachTo(path, &attached, {QORI3DGeoVisu::ClassId()});
  QORRep* rep = display->GiveRep();
  if (!rep) rep = display->GetRep();
  QORPixelImage* drawn = nullptr;
  if (rep) {
    QORPrint3DRepImage image(rep, width, height);
    QORIPersistentCamera_var cameras = GetImpl();
    if (QORI3DCamera_var camera = cameras ? cameras->GetCamera() : nullptr) LookThrough(camera, *image.GetViewpoint());
    drawn = image.RenderFormat(std::string_view(format) == "RGB" ? QORPixelImage::RGB : QORPixelImage::RGBA, 0);
  }
  manager.DetachFrom(path, &attached, {QORI3DGeoVisu::ClassId()});
  return drawn;
}
