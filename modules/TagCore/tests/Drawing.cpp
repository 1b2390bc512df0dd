#include "TagCore/tests/Drawing.h"

#include "commands/frame/QORFrmLayout.h"
#include "scene/QORFrm3DCamera.h"
#include "scene/QORFrmCameraEvents.h"
#include "scene/QORIMarkerWorkbench.h"

class ProductMarks : public qor::Answers<qor::Object, QORIMarkerWorkbench> {
  QOR_CLASS(ProductMarks, QORBaseUnknown)
};
QOR_REGISTER(ProductMarks, DataExtension, "Test", "PRDWorkshop_mark")
QOR_ANSWERS(ProductMarks, QORIMarkerWorkbench)

Drawing::Drawing() {
  Play("new QORProduct Frame.QORProduct");
  controller = qor::Take(new QORMarkerController(&Viewer(), QORMarkerController::Over3D));
}

Drawing::~Drawing() {
  controller->DetachController();
  controller = nullptr;
  if (QORFrmEditor::GetCurrentEditor()) Play("close");
}

void Drawing::Play(const std::string& lines) {
  std::istringstream script(lines);
  EXPECT_TRUE(driver.Play(script, "test")) << std::exchange(log, std::ostringstream()).str();
}

std::vector<unsigned char> Drawing::Picture() {
  const QORPixelImage& image = Viewer().GetImage();
  return {image.GetPixels(), image.GetPixels() + image.GetWidth() * image.GetHeight() * image.GetBytesPerPixel()};
}

QORICamera_var Drawing::AddCamera(const char* name) {
  QORICamera_var made;
  Input([&] {
    QORI3DCamera_var look = qor::Take<QORI3DCamera>(new QORFrm3DCamera);
    look->SetCameraName(name);
    look->TakeFrom(&Viewer());
    made = QORIPersistentCamera_var(Document())->AddCamera(look);
  });
  return made;
}

void Drawing::Look(const QORICamera_var& camera) {
  Input([&] {
    camera->ApplyTo(&Viewer());
    QORFrmLayout::GetCurrentLayout()->GetCallbackManager()->DispatchCallbacks(QORFrmCameraEvents::CAMERA_ACTIVATED,
                                                                              nullptr, camera.Get());
  });
}

void Drawing::Draw(QOR2DMarkerType type, const QORRawColldouble& positions, const char* text) {
  Input([&] { controller->AddMarker(type, positions, positions.Size() / 2, text); });
}

std::string Drawing::Read(const QORICamera_var& camera) {
  log.str("");
  Play("show markers " + camera->GetCameraName().ToUtf8());
  std::string text = log.str();
  return text.substr(0, text.find_last_not_of('\n') + 1);
}
