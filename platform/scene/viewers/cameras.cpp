// Cameras: records of views, and those that a document keeps as features.

#include "commands/frame/QORFrmEditor.h"
#include "commands/frame/QORFrmLayout.h"
#include "commands/workshops/QORExtIEdit.h"
#include "features/LifeCycleObject.h"
#include "features/QORICatalogManager.h"
#include "features/QORICompoundContainer.h"
#include "features/QORIDocRoots.h"
#include "features/QORIFactoryOfContainers.h"
#include "features/QORIRedrawEvent.h"
#include "features/documents/QORDocument.h"
#include "features/records/Feature.h"
#include "features/records/QORSpecObjectExt.h"
#include "features/startups.h"
#include "scene/QOR3DViewpoint.h"
#include "scene/QORFrm3DCamera.h"
#include "scene/QORFrmCameraEvents.h"
#include "scene/QORIPersistentCamera.h"
#include "scene/viewers/QORViewer.h"

QOR_REGISTER(QORFrm3DCamera, Implementation, "Visualization")
QOR_ANSWERS(QORFrm3DCamera, QORI3DCamera)
QOR_ANSWERS(QORFrm3DCamera, QORIReframeCamera)

static QORMathDirection Wide(const QORMathDirectionf& d) {
  QORMathDirection wide;
  d.GetValue(wide);
  return wide;
}

static QORMathPoint Wide(const QORMathPointf& p) {
  QORMathPoint wide;
  p.GetValue(wide);
  return wide;
}

static void Show(QORI3DCamera& camera, QORViewer& viewer) {
  QOR3DViewpoint& view = *viewer.GetMain3DViewpoint();
  view.BeginModification();
  view.SetProjectionType(camera.GetCameraType() == QORICamera::Parallel ? QOR3DViewpoint::Parallel
                                                                        : QOR3DViewpoint::Perspective);
  view.SetZoom(float(camera.GetZoom()));
  view.SetAngle(float(camera.GetViewAngle()));
  view.SetOrigin(QORMathPointf(camera.GetOrigin()));
  view.SetTarget(QORMathPointf(camera.GetTarget()));
  view.SetSightDirection(QORMathDirectionf(camera.GetSightDirection()));
  view.SetUpDirection(QORMathDirectionf(camera.GetUpDirection()));
  view.EndModification();
  viewer.KeepView();
}

static void Remember(QORI3DCamera& camera, QORViewer& viewer) {
  viewer.KeepView();
  const QOR3DViewpoint& view = *viewer.GetMain3DViewpoint();
  camera.SetCameraType(view.GetProjectionType() == QOR3DViewpoint::Parallel ? QORICamera::Parallel
                                                                            : QORICamera::Perspective);
  camera.SetZoom(view.GetZoom());
  camera.SetViewAngle(view.GetAngle());
  camera.SetOrigin(Wide(view.GetOrigin()));
  camera.SetTarget(Wide(view.GetTarget()));
  camera.SetSightDirection(Wide(view.GetSight()));
  camera.SetUpDirection(Wide(view.GetUpDirection()));
}

void QORFrm3DCamera::ApplyTo(QORViewer* viewer) {
  Show(*this, *viewer);
  if (reframing) viewer->Reframe();
}

void QORFrm3DCamera::TakeFrom(QORViewer* viewer) { Remember(*this, *viewer); }

// ---- kept by documents

static const char Container[] = "QORCameraCont", Catalog[] = "Camera.feat", Type[] = "QORCamera3D";
static const qor::CatalogBuilder catalog(Catalog, [](const QORIContainer_var& container) {
  CreateStartUp(Type, Type, "QORISpecObject", container, "", nullptr)
      ->AddAttribute("Look", tk_list, tk_double, sp_NEUTRAL);
});

static void Publish(const char* event, const QORICamera_var& camera) {
  if (auto* layout = QORFrmLayout::GetCurrentLayout())
    layout->GetCallbackManager()->DispatchCallbacks(event, nullptr, camera.Get());
}

static void RedrawInTrees(const QORBaseUnknown_var& object) {
  if (QORIRedrawEvent_var trees = object) trees->Redraw();
}

class QORCameraFeature : public qor::Answers<qor::Object, QORI3DCamera> {
  QOR_CLASS(QORCameraFeature, QORBaseUnknown)

  QORUnicodeString GetCameraName() override { return QORISpecObject_var(GetImpl())->GetName(); }

  void SetCameraName(const QORUnicodeString& name) override {
    QORISpecObject_var feature(GetImpl());
    if (feature->GetName() == name) return;
    feature->SetName(name);
    Publish(QORFrmCameraEvents::CAMERA_RENAMED, QORBaseUnknown_var(GetImpl()));
    RedrawInTrees(feature);
  }

  int GetCameraType() override { return int(Read(Projection)[0]); }

  void SetCameraType(int type) override { Write(Projection, {double(type)}); }

  void ApplyTo(QORViewer* viewer) override { Show(*this, *viewer); }

  void TakeFrom(QORViewer* viewer) override { Remember(*this, *viewer); }

  QORMathPoint GetOrigin() override { return QORMathPoint(&Read(Origin)[0]); }

  QORMathDirection GetSightDirection() override { return QORMathVector(&Read(Sight)[0]); }

  QORMathDirection GetUpDirection() override { return QORMathVector(&Read(Up)[0]); }

  QORMathPoint GetTarget() override { return QORMathPoint(&Read(Target)[0]); }

  void SetOrigin(const QORMathPoint& p) override { Write(Origin, {p.GetX(), p.GetY(), p.GetZ()}); }

  void SetSightDirection(const QORMathDirection& d) override { Write(Sight, {d.GetX(), d.GetY(), d.GetZ()}); }

  void SetUpDirection(const QORMathDirection& d) override { Write(Up, {d.GetX(), d.GetY(), d.GetZ()}); }

  void SetTarget(const QORMathPoint& p) override { Write(Target, {p.GetX(), p.GetY(), p.GetZ()}); }

  double GetZoom() override { return Read(Zoom)[0]; }

  void SetZoom(double zoom) override { Write(Zoom, {zoom}); }

  double GetViewAngle() override { return Read(Angle)[0]; }

  void SetViewAngle(double angle) override { Write(Angle, {angle}); }

 private:
  enum Part { Projection, Zoom, Angle, Origin, Sight = 6, Up = 9, Target = 12, All = 15 };  // places in the list

  features::Feature& Record() const { return *static_cast<features::Feature*>(GetImpl()); }

  features::Doubles Read(Part from) const {
    auto* look = std::get_if<features::Doubles>(&Record().Read(features::NameOf("Look")));
    features::Doubles all = look ? *look : features::Doubles();
    all.resize(All);
    return {all.begin() + from, all.end()};
  }

  void Write(Part from, const features::Doubles& values) {
    features::Doubles all = Read(Projection);
    std::copy(values.begin(), values.end(), all.begin() + from);
    Record().Write(features::NameOf("Look"), std::move(all));
  }
};
QOR_REGISTER(QORCameraFeature, DataExtension, "Visualization", "QORCamera3D")
QOR_ANSWERS(QORCameraFeature, QORI3DCamera)

class QORCameraLifeCycle : public QORSpecObjectExt {
  QOR_CLASS(QORCameraLifeCycle, QORSpecObjectExt)

  void remove(int closing) override {
    if (!closing) Publish(QORFrmCameraEvents::CAMERA_DELETED, QORBaseUnknown_var(GetImpl()));
    QORSpecObjectExt::remove(closing);
  }
};
QOR_REGISTER(QORCameraLifeCycle, DataExtension, "Visualization", "QORCamera3D")
QOR_ANSWERS(QORCameraLifeCycle, LifeCycleObject)

// A double click looks through it. That is done then: left selected, it would be what the next command works on.
class QORCameraEdit : public QORExtIEdit {
  QOR_CLASS(QORCameraEdit, QORExtIEdit)

  // The view comes first: whoever hears of the camera may stop at the next change of it.
  QORCommand* Activate(QORPathElement* path) override {
    if (QORFrmEditor* editor = QORFrmEditor::GetCurrentEditor(); editor && path) editor->GetCSO()->RemoveElement(path);
    QORICamera_var camera(GetImpl());
    if (QORViewer* viewer = QORViewer::GetCurrentViewer()) camera->ApplyTo(viewer);
    Publish(QORFrmCameraEvents::CAMERA_ACTIVATED, camera);
    return nullptr;
  }
};
QOR_REGISTER(QORCameraEdit, DataExtension, "Visualization", "QORCamera3D")
QOR_ANSWERS(QORCameraEdit, QORIEdit)

class QORDocumentCameras : public qor::Answers<qor::Object, QORIPersistentCamera> {
  QOR_CLASS(QORDocumentCameras, QORBaseUnknown)

  QORICamera_var GetCamera() override { return ofWindows; }

  void SetCamera(const QORICamera_var& camera) override { ofWindows = camera; }

  QORListValQORICamera_var GetCameras() override {
    QORListValQORICamera_var all;
    if (QORIContainer_var container = Find())
      for (const auto& camera : container->ListMembers(QORICamera::ClassName())) all.Append(camera);
    return all;
  }

  QORICamera_var AddCamera(const QORICamera_var& camera) override {
    QORI3DCamera_var from = camera;
    if (!from) return nullptr;
    QORIContainer_var container = Find();
    if (!container)
      container = QORIFactoryOfContainers_var(Document().GetCompoundContainer())
                      ->CreateContainer(Container, "QORIContainer", "QORFeatCont");
    QORICatalogManager_var(container)->OpenCatalog(Catalog, "QORIContainer");
    QORISpecObject_var startUp = FindStartUp("QORISpecObject", Type, Type, container);
    QORI3DCamera_var made = qor::Take(startUp->Instanciate(from->GetCameraName(), container, 0));
    made->SetCameraType(from->GetCameraType());
    made->SetZoom(from->GetZoom());
    made->SetViewAngle(from->GetViewAngle());
    made->SetOrigin(from->GetOrigin());
    made->SetTarget(from->GetTarget());
    made->SetSightDirection(from->GetSightDirection());
    made->SetUpDirection(from->GetUpDirection());
    Publish(QORFrmCameraEvents::CAMERA_CREATED, made);
    RedrawTrees(container);
    return made;
  }

  void RemoveCamera(const QORICamera_var& camera) override {
    if (LifeCycleObject_var feature = camera) feature->remove(0);
  }

 private:
  QORDocument& Document() const { return *static_cast<QORDocument*>(GetImpl()); }

  QORIContainer_var Find() const {
    return QORICompoundContainer_var(Document().GetCompoundContainer())->GetContainer(Container);
  }

  void RedrawTrees(const QORIContainer_var& cameras) const {
    RedrawInTrees(cameras);
    QORIDocRoots_var holder(GetImpl());
    QORListValQORBaseUnknown_var roots = qor::RootsOf(holder);
    if (roots.Size()) RedrawInTrees(roots[1]);  // which may not know the container yet
  }

  QORICamera_var ofWindows;
};
QOR_REGISTER(QORDocumentCameras, DataExtension, "Visualization", "QORDocument")
QOR_ANSWERS(QORDocumentCameras, QORIPersistentCamera)
