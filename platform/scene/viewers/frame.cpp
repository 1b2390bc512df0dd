// What the application frame needs of displays, entered when this library is loaded.
#include "commands/frame/QORApplication.h"
#include "commands/frame/QORFrmEditor.h"
#include "commands/frame/QORFrmLayout.h"
#include "commands/history/turn.h"
#include "commands/scenarios/driver.h"
#include "commands/scenarios/mouse.h"
#include "commands/workshops/factory.h"
#include "features/QORISpecObject.h"
#include "features/documents/QORDocument.h"
#include "panels/QORDialog.h"
#include "scene/QOR3DViewpoint.h"
#include "scene/QORI3DCompass.h"
#include "scene/QORI3DGeoVisu.h"
#include "scene/QORIPersistentCamera.h"
#include "scene/QORNavigation3DViewer.h"
#include "scene/displays/QORVisManager.h"
#include "scene/manipulators/QOR3DManipulator.h"
#include "scene/manipulators/compass.h"
#include "scene/render/RayRender.h"

namespace {
// The window has its viewer before objects are shown: their displays ask for it.
QORViewer* MakeViewer(QORFrmWindow* window) {
  QORDialog* frame = window->GetViewerFrame();
  auto* viewer = new QORNavigation3DViewer(frame, "viewer");
  if (frame) frame->AttachFourSides(viewer);
  if (!frame) viewer->SetFather(window);
  window->SetViewer(viewer);

  QOR3DViewpoint* space = viewer->GetMain3DViewpoint();
  space->SetSightDirection({-0.577f, -0.577f, -0.577f});
  space->SetUpDirection({0, 0, 1});
  auto* manager = QORVisManager::GetVisManager();
  QORFrmEditor* editor = window->GetEditor();
  if (editor) {
    manager->AttachHSOTo(editor->GetHSO(), space);
    manager->AttachPSOTo(editor->GetPSO(), space);
    manager->AttachISOTo(editor->GetISO(), space);
    if (auto* compass = dynamic_cast<QORCompass*>(editor->GetCompass())) viewer->AddRep(compass->GetRep());
  }
  if (auto* shows = dynamic_cast<QORFrmGraphAnd3DWindow*>(window)) {
    QORPathElement_var path = qor::Take(new QORPathElement(shows->GetShownObject()));
    manager->AttachTo(path, space, {QORI3DGeoVisu::ClassId()});
  }
  QORIPersistentCamera_var cameras(editor ? editor->GetDocument() : nullptr);
  if (QORICamera_var camera = cameras ? cameras->GetCamera() : nullptr)
    camera->ApplyTo(viewer);
  else
    viewer->Reframe();
  return viewer;
}

[[maybe_unused]] const bool entered = [] {
  QORFrmWindow::GetMakers().viewer = MakeViewer;
  QORInteractiveApplication::EnterPainter(QORViewer::DrawAll);
  return true;
}();

QORViewer& Viewer() {
  if (QORViewer* viewer = QORViewer::GetCurrentViewer()) return *viewer;
  throw qor::ScriptError("there is no viewer");
}
}  // namespace

// ---- commands

// Brings what is highlighted into view, or all when nothing is.
class QORReframeOnHSOCommand : public QORCommand {
 public:
  QORReframeOnHSOCommand() : QORCommand(nullptr, "QORReframeOnHSOCommand") {
    RequestDelayedDestruction();
    if (QORViewer* viewer = QORViewer::GetCurrentViewer()) viewer->ReframeOnOverlays();
  }
};
QOR_COMMAND(QORReframeOnHSOCommand)

// Puts the compass on the first selected object that can be moved.
class QOREditTranslationCommand : public QORCommand {
 public:
  QOREditTranslationCommand() : QORCommand(nullptr, "QOREditTranslationCommand") {
    RequestDelayedDestruction();
    QORFrmEditor* editor = QORFrmEditor::GetCurrentEditor();
    QORI3DCompass* compass = editor ? editor->GetCompass() : nullptr;
    for (int i = 1; compass && i <= editor->GetCSO()->GetSize(); ++i)
      if (auto* path = dynamic_cast<QORPathElement*>((*editor->GetCSO())[i]->GetImpl()); path && compass->PutOn(path))
        return;
  }
};
QOR_COMMAND(QOREditTranslationCommand)

// ---- words of scenarios

namespace qor {
static void ReadNumbers(const Driver::Words& words, std::size_t from, std::span<double> numbers) {
  if (words.size() < from + numbers.size()) throw ScriptError("a number is missing");
  for (double& number : numbers) number = Driver::ReadNumber(words[from++]);
}

// "pick through x y z dx dy dz" takes what a ray from that point meets first; all else is as the frame has it.
static const Driver::Word pickPath = Driver::GetWord("pick");

static void Pick(Driver& driver, const Driver::Words& words) {
  if (words.empty() || words[0] != "through") return pickPath(driver, words);
  double ray[6];
  ReadNumbers(words, 1, ray);
  Picked picked = MeetRay(*Viewer().GetMain3DViewpoint(), QORMathPoint(ray), QORMathVector(ray + 3));
  if (!picked.path) throw ScriptError("the ray meets nothing");
  Pointed at;
  at.path = picked.path;
  at.placed = true;
  picked.point.GetCoord(at.point);
  std::copy_n(ray + 3, 3, at.sight);
  if (words.size() > 7) at.modifier = words[7] == "add" ? -1 : words[7] == "toggle" ? 1 : 0;
  Click(at);
}
QOR_WORD(pick, "[path] [at x y z] [normal x y z] [add | toggle], or through x y z dx dy dz [add | toggle]", Pick)

// Twelve numbers are the columns of a rotation and a translation, three a translation alone.
static void Drag(Driver&, const Driver::Words& words) {
  auto* manipulator = words.empty() ? nullptr : QORManipulator::Find(words[0]);
  auto* inSpace = dynamic_cast<QOR3DManipulator*>(manipulator);
  if (!inSpace) throw ScriptError("there is no such manipulator");
  double numbers[12] = {1, 0, 0, 0, 1, 0, 0, 0, 1};
  words.size() == 4 ? ReadNumbers(words, 1, std::span(numbers).subspan(9)) : ReadNumbers(words, 1, numbers);
  Turn::Get().Input([&] { inSpace->Drag(QORMathTransformation(numbers, 12)); });
}
QOR_WORD(drag, "manipulator, then a translation or the columns of a rotation and a translation", Drag)

QOR_WORD(image, "file, .png or .bmp", [](Driver&, const Driver::Words& words) {
  if (words.empty()) throw ScriptError("the name of a file is missing");
  if (!Viewer().GetImage().WriteToFile(words[0].c_str())) throw ScriptError("the file cannot be written");
})
}  // namespace qor
