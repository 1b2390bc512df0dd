// Markers over a viewer: what is seen of them, and when.
#include "TagCore/model/events.h"
#include "TagCore/tests/Drawing.h"
#include "commands/frame/QORApplicationFrame.h"
#include "commands/headers/QORCommandHeader.h"
#include "features/QORILineicGraphicProperties.h"
#include "features/QORISpecAttribute.h"
#include "scene/QOR2DBagRep.h"
#include "scene/QOR2DCustomRep.h"
#include "scene/QOR2DPolylineGP.h"
#include "scene/QOR3DViewpoint.h"
#include "scene/QORFrmCameraEvents.h"
#include "scene/QORI2DGeoVisu.h"
#include "scene/QORI2dVMKGeoVisu.h"
#include "scene/QORIEditMove2D.h"
#include "scene/manipulators/QOR2DManipulatorAgent.h"

namespace {
std::string Toolbar() {
  QORApplicationFrame& frame = *QORApplicationFrame::GetFrame();
  QORCmdWorkbench* workbench = frame.GetWorkshop(frame.GetCurrentWorkshopName())->GetCurrentWorkbench();
  auto* toolbar = static_cast<QORCmdContainer*>(workbench->GetChild("VMKNavigatorMarker2DToolBar"));
  std::string names;
  for (QORCmdAccess* entry = toolbar ? toolbar->GetChild() : nullptr; entry; entry = entry->GetNext())
    names += entry->GetName().Characters().substr(strlen("ScenewalkMarker")) + " ";
  return names;
}

// The points of what is drawn, as far as it consists of points.
std::vector<std::pair<float, float>> Shape(const QORI2DMarker_var& marker) {
  std::vector<std::pair<float, float>> points;
  for (QORRep* child : QORI2DGeoVisu_var(marker)->GetRep()->GetChildren())
    for (auto& p : dynamic_cast<QOR2DPolylineGP*>(static_cast<QOR2DCustomRep*>(child)->GetGP(1))->GetPoints())
      points.emplace_back(p.x, p.y);
  return points;
}

// Pixels right of and above the middle.
bool IsWhite(int x, int y) {
  const QORPixelImage& image = Drawing::Viewer().GetImage();
  const unsigned char* pixel = image.GetPixel(image.GetWidth() / 2 + x, image.GetHeight() / 2 + y);
  return pixel[0] == 255 && pixel[1] == 255 && pixel[2] == 255;
}
}  // namespace

TEST_F(Drawing, MarkersAreSeenThroughTheirCamera) {
  EXPECT_EQ(Toolbar(), "");
  QORICamera_var a = AddCamera("A");
  EXPECT_EQ(Toolbar(), "Line Pen Circle Arrow Rectangle Text Delete ");
  std::vector<unsigned char> bare = Picture();
  Draw(QOR2DMarkerLine, {10, 10, 30, 10});
  EXPECT_TRUE(IsWhite(80, 40));
  std::vector<unsigned char> drawn = Picture();

  Input([] { Viewer().TurnView(0.1f, 0); });
  EXPECT_FALSE(IsWhite(80, 40));
  EXPECT_EQ(Toolbar(), "");
  EXPECT_FALSE(controller->GetCurrentCamera());
  Draw(QOR2DMarkerLine, {0, 0, 1, 1});
  EXPECT_EQ(Read(a), "line 10 10 30 10") << "there was no camera to draw on";

  QORICamera_var b = AddCamera("B");
  EXPECT_FALSE(IsWhite(80, 40));
  Draw(QOR2DMarkerLine, {10, -10, 30, -10});
  Look(a);
  EXPECT_EQ(Picture(), drawn);
  Play("undo");  // the line on B
  controller->UndoRedoCB();
  Look(b);
  EXPECT_FALSE(IsWhite(80, -40));
  Look(a);
  Input([&] { QORIPersistent2DMarker_var(Document())->RemoveMarker(controller->GetListMarkers()[1]); });
  EXPECT_EQ(Picture(), bare);
  Play("undo");
  controller->UndoRedoCB();
  EXPECT_EQ(Picture(), drawn);

  AddCamera("C");
  Play("undo\nredo\nundo");
  controller->UndoRedoCB();
  EXPECT_EQ(Toolbar(), "") << "the camera is gone";
}

// The camera that goes or gets a new name need not be the one that was looked through last.
TEST_F(Drawing, CamerasTakeOnlyTheirOwnMarkersAlong) {
  QORICamera_var a = AddCamera("A");
  Draw(QOR2DMarkerLine, {1, 1, 2, 2});
  QORICamera_var b = AddCamera("B");
  Draw(QOR2DMarkerLine, {3, 3, 4, 4});
  Draw(QOR2DMarkerLine, {5, 5, 6, 6});
  Look(a);
  Input([&] {
    b->SetCameraName("C");
    controller->RenameMarkers(b);
  });
  QORIPersistent2DMarker_var storage = Document();
  EXPECT_EQ(storage->GetMarkersOfCameraName("C").Size(), 2);
  EXPECT_EQ(QORISpecObject_var(storage->GetMarkers(b)[1])->GetName(), "Marker - C");
  Input([&] { QORIPersistentCamera_var(Document())->RemoveCamera(b); });
  EXPECT_EQ(storage->GetMarkersOfCameraName("C").Size(), 0);
  EXPECT_EQ(Read(a), "line 1 1 2 2");
  EXPECT_EQ(controller->GetCurrentCamera(), (QORICamera*)a);
  Play("undo");
  EXPECT_EQ(Read(QORIPersistentCamera_var(Document())->GetCameras()[2]), "line 3 3 4 4, line 5 5 6 6");
  Input([&] { QORIPersistentCamera_var(Document())->RemoveCamera(a); });
  EXPECT_EQ(Toolbar(), "");
}

// Whoever renames a camera selects it first.
TEST_F(Drawing, OlderMarkersKnowTheNameOfTheirCameraOnly) {
  QORICamera_var camera = AddCamera("A");
  Draw(QOR2DMarkerLine, {1, 1, 2, 2});
  QORISpecObject_var(controller->GetListMarkers()[1])->GetAttribute("MarkerFather")->ClearValue();
  Input([&] {
    QORFrmLayout::GetCurrentLayout()->GetCallbackManager()->DispatchCallbacks(QORFrmCameraEvents::CAMERA_SELECTED,
                                                                              nullptr, camera.Get());
  });
  Input([&] { camera->SetCameraName("B"); });
  EXPECT_EQ(Read(camera), "line 1 1 2 2");
  Play("undo\nundo");
  EXPECT_EQ(Read(camera), "") << "selecting is no step";
}

TEST_F(Drawing, FiguresFollowTheirPoints) {
  AddCamera("A");
  using Points = std::vector<std::pair<float, float>>;

  const struct {
    QOR2DMarkerType type;
    QORRawColldouble positions;
    Points shape;
  } cases[] = {
      {QOR2DMarkerArrow, {0, 0, 10, 0}, {{0, 0}, {8, 0}, {8, -1}, {10, 0}, {8, 1}, {8, 0}}},
      {QOR2DMarkerPen, {1, 2, 3, 4, 5, 6, 7}, {{1, 2}, {3, 4}, {5, 6}}},
      {QOR2DMarkerRectangle, {1, 2, 3, 4}, {{1, 2}, {3, 2}, {3, 4}, {1, 4}}},
      {QOR2DMarkerLine, {1, 2, 3}, {}},
      {QOR2DMarkerCircle, {}, {}},
      {QOR2DMarkerText, {1}, {}},
  };

  for (auto& [type, positions, shape] : cases) {
    Draw(type, positions);
    QORListValQORI2DMarker_var all = controller->GetListMarkers();
    EXPECT_EQ(Shape(all[all.Size()]), shape) << type;
  }
}

TEST_F(Drawing, LookOfMarkers) {
  AddCamera("A");
  Draw(QOR2DMarkerLine, {1, 1, 2, 2});
  QORI2DMarker_var marker = controller->GetListMarkers()[1];
  QORILineicGraphicProperties_var look = marker;
  look->SetColor(255, 255, 254);
  look->SetLineType(64);
  look->SetThickness(16);
  look->SetPickMode(0);
  look->SetShowMode(0);
  QORI2DGeoVisu_var display = marker;
  display->UnreferenceRep();
  const auto* drawn = static_cast<QOR2DCustomRep*>(display->GetRep()->GetChildren()[0]);
  const QORGraphicAttributeSet& set = drawn->GetGPAttributeSet(1);
  EXPECT_EQ(set.first, 0xFF01'4109u);
  EXPECT_EQ(set.second, 0xFFFF'FEFFu);

  // Drawn in a window of the navigator, it is seen only there.
  EXPECT_FALSE(QORI2dVMKGeoVisu_var(marker)->GetRep());
  marker->SetRoot(QORBaseUnknown_var(controller->GetCurrentCamera()));
  display->UnreferenceRep();
  EXPECT_FALSE(display->GetRep());
  const auto* there = static_cast<QOR2DCustomRep*>(QORI2dVMKGeoVisu_var(marker)->GetRep()->GetChildren()[0]);
  EXPECT_EQ(there->GetGPAttributeSet(1).first, 0xFF01'4101u);
}

TEST_F(Drawing, PickedMarkersAreFoundBelowTheRoot) {
  AddCamera("A");
  Draw(QOR2DMarkerLine, {10, 10, 30, 10});
  float width, height;
  Viewer().GetGraphicSize(&width, &height);
  Viewer().PressButton(width / 2 + 80, height / 2 + 40);
  Viewer().ReleaseButton(width / 2 + 80, height / 2 + 40);
  QORCSO& selection = *QORFrmEditor::GetCurrentEditor()->GetCSO();
  ASSERT_EQ(selection.GetSize(), 1);
  auto* path = dynamic_cast<QORPathElement*>(selection[1]->GetImpl());
  EXPECT_EQ(path->Size(), 4);
  EXPECT_EQ(QORI2DMarker_var(QORBaseUnknown_var(path->GetLeafElement())), controller->GetListMarkers()[1]);
  Viewer().OpenMenu(width / 2 + 80, height / 2 + 40);
  Play("show menu\nescape");
  EXPECT_NE(log.str().find("(Copy)"), std::string::npos) << log.str();
  Input([] { Viewer().TurnView(0.1f, 0); });
  EXPECT_EQ(selection.GetSize(), 0);
}

namespace {
struct Counter : QOREventSubscriber {
  void OnEvent(const char*, void*, QORNotification*, void*, long) { ++count; }

  int count = 0;
};

// Pixels right of and above the middle; the first is where the button goes down.
void Drag(const std::vector<std::pair<float, float>>& places) {
  float width, height;
  QORViewer& viewer = Drawing::Viewer();
  viewer.GetGraphicSize(&width, &height);
  auto [x, y] = *places.begin();
  viewer.PressButton(width / 2 + x, height / 2 + y);
  for (auto [toX, toY] : places) viewer.MovePointer(width / 2 + toX, height / 2 + toY);
  std::tie(x, y) = places.end()[-1];
  viewer.ReleaseButton(width / 2 + x, height / 2 + y);
  viewer.Draw();
}
}  // namespace

TEST_F(Drawing, SelectedMarkersAreMovedAndStretched) {
  QORICamera_var camera = AddCamera("A");
  Draw(QOR2DMarkerLine, {10, 10, 30, 20});
  Counter counter;
  counter.AddCallback(controller->GetControllerManager(), QOR2DMarkerEvents::MARKER_2D_MODIFIED(), &Counter::OnEvent);
  Drag({{80, 60}});
  EXPECT_EQ(QORFrmEditor::GetCurrentEditor()->GetCSO()->GetSize(), 1);
  EXPECT_EQ(counter.count, 0);
  Drag({{80, 60}, {85, 60}, {90, 60}, {95, 60}, {100, 60}});
  EXPECT_EQ(Read(camera), "line 15 10 35 20");
  EXPECT_EQ(counter.count, 1);
  Play("undo");
  EXPECT_EQ(Read(camera), "line 10 10 30 20");
  controller->UndoRedoCB();
  Viewer().Draw();
  Drag({{120, 80}, {140, 90}, {160, 100}});
  EXPECT_EQ(Read(camera), "line 10 10 40 25") << "its end is back under the mouse, and the other one stays";
  Drag({{40, 40}, {20, 30}});
  EXPECT_EQ(Read(camera), "line 5 7.5 40 25");
}

TEST_F(Drawing, HandlesStandAroundMarkers) {
  AddCamera("A");

  const struct {
    QOR2DMarkerType type;
    QORRawColldouble positions;
    const char* handles;
  } cases[] = {
      {QOR2DMarkerLine, {0, 0, 4, 2}, "axis 2 1, -0.894427 -0.447214; from 0 0 to 4 2; 3 handles"},
      {QOR2DMarkerPen, {1, 5, 3, 0, -2, 4}, "axis 0.5 2.5, -0.707107 -0.707107; from -2 0 to 3 5; 3 handles"},
      {QOR2DMarkerCircle, {1, 1, 1, 1}, "axis 1 1, 1 0; from 1 1 to 1 1; 3 handles"},
      {QOR2DMarkerText, {7, 8}, "axis 7 8, 1 0; from 0 0 to 0 0; 2 handles"},
  };

  for (auto& [type, positions, handles] : cases) {
    Draw(type, positions, "note");
    QORListValQORI2DMarker_var all = controller->GetListMarkers();
    QORIEditMove2D_var mover = all[all.Size()];
    Input([&] {
      QOR2DManipulatorAgent* agent = mover->Translate();
      double x, y;
      agent->GetAxis().GetFirstDirection().GetCoord(x, y);
      QORMathPoint2D at = agent->GetAxis().GetOrigin(), low = agent->GetMinimum(), high = agent->GetMaximum();
      std::ostringstream text;
      text << "axis " << at.GetX() << ' ' << at.GetY() << ", " << x << ' ' << y << "; from " << low.GetX() << ' '
           << low.GetY() << " to " << high.GetX() << ' ' << high.GetY() << "; " << agent->GetGrips().size()
           << " handles";
      EXPECT_EQ(text.str(), handles);
      agent->RequestDelayedDestruction();
    });
    EXPECT_FALSE(mover->Rotate());
  }
}

// The window may close first, or the controller.
TEST_F(Drawing, NothingIsLeftOfAClosedWindow) {
  QORICamera_var camera = AddCamera("A");
  Draw(QOR2DMarkerLine, {10, 10, 30, 20});
  Drag({{80, 60}});
  Play("new QORProduct Other.QORProduct");
  EXPECT_EQ(Toolbar(), "");
  Play("run TagCore QORMarkerArrowCmd");
  EXPECT_FALSE(Viewer().GetIndicator(QORViewer::Foreground)) << "the camera belongs to the window behind";
  auto other = qor::Take(new QORMarkerController(&Viewer(), QORMarkerController::Over3D));
  EXPECT_EQ(QORMarkerController::GetCurrentController(), (QORMarkerController*)other);
  Play("close");
  EXPECT_EQ(QORMarkerController::GetCurrentController(), (QORMarkerController*)controller);
  EXPECT_EQ(Toolbar(), "Line Pen Circle Arrow Rectangle Text Delete ") << "the camera is looked through again";
  other = nullptr;
  Play("close");
  controller->DetachController();
  EXPECT_FALSE(QORMarkerController::GetCurrentController());
}

TEST_F(Drawing, CommandsDrawByOneDrag) {
  QORICamera_var camera = AddCamera("A");
  std::vector<unsigned char> bare = Picture();

  const struct {
    const char* command;
    const char* stored;
  } cases[] = {
      {"QORMarkerLineCmd", "line 10 10 30 20"},     {"QORMarkerPenCmd", "pen 10 10 20 0 30 20"},
      {"QORMarkerCircleCmd", "circle 10 10 30 20"}, {"QORMarkerRectangleCmd", "rectangle 10 10 30 20"},
      {"QORMarkerArrowCmd", "arrow 10 10 30 20"},
  };

  for (auto& [command, stored] : cases) {
    Play(std::string("run TagCore ") + command);
    Drag({{40, 40}, {80, 0}, {120, 80}});
    EXPECT_EQ(Read(camera), stored) << command;
    EXPECT_NE(Picture(), bare) << command;
    Play("undo");
    controller->UndoRedoCB();
    EXPECT_EQ(Picture(), bare) << command;
    Play(std::string("run TagCore ") + command);
    Drag({{40, 40}});
    EXPECT_EQ(Read(camera), "") << "a click, " << command;
    Play(std::string("run TagCore ") + command + "\nescape");
    EXPECT_FALSE(Viewer().GetIndicator(QORViewer::Foreground)) << command;
  }

  for (const char* command : {"QORMarkerLineCmd", "QORMarkerPenCmd"}) {
    Play(std::string("run TagCore ") + command);
    Drag({{40, 40}, {120, 80}});
  }
  ASSERT_EQ(controller->GetListMarkers().Size(), 2);
  Play("run TagCore QORMarkerDeleteCmd");
  EXPECT_EQ(Read(camera), "");
  EXPECT_EQ(controller->GetCurrentCamera(), (QORICamera*)camera);
  Play("undo");
  EXPECT_EQ(controller->GetListMarkers().Size(), 2);

  // The figure is seen while it is drawn.
  Play("run TagCore QORMarkerLineCmd");
  std::vector<unsigned char> before = Picture();
  float width, height;
  Viewer().GetGraphicSize(&width, &height);
  Viewer().PressButton(width / 2, height / 2);
  Viewer().MovePointer(width / 2 + 40, height / 2 + 40);
  EXPECT_NE(Picture(), before);
  Play("escape");
  Viewer().ReleaseButton(width / 2 + 40, height / 2 + 40);
  EXPECT_EQ(Picture(), before);

  // A long stroke is kept whole.
  std::vector<std::pair<float, float>> stroke;
  for (int i = 0; i < 600; ++i) stroke.emplace_back(float(7 * i % 200), float(i / 4));
  Play("run TagCore QORMarkerPenCmd");
  Drag(stroke);
  EXPECT_EQ(std::unique_ptr<QORRawColldouble>(controller->GetListMarkers()[3]->GetPositions())->Size(), 1200);

  // Nothing to draw on.
  Input([] { Viewer().TurnView(0.1f, 0); });
  for (const char* command : {"QORMarkerLineCmd", "QORMarkerTextCmd", "QORMarkerDeleteCmd"}) {
    Play(std::string("run TagCore ") + command);
    EXPECT_FALSE(Viewer().GetIndicator(QORViewer::Foreground)) << command;
  }
  EXPECT_TRUE(QORFrmEditor::GetCurrentEditor()->GetNoEngine()->IsAvailable());
}

TEST_F(Drawing, TextsAreWrittenAtAClick) {
  QORICamera_var camera = AddCamera("A");
  std::vector<unsigned char> bare = Picture();
  auto write = [&](const std::string& rest) {
    Play("run TagCore QORMarkerTextCmd");
    Drag({{40, 40}});
    EXPECT_TRUE(QORDialog::FindAnywhere("TextDialog")->IsShown());
    Play(rest);
    EXPECT_FALSE(Viewer().GetIndicator(QORViewer::Foreground));
    EXPECT_FALSE(QORDialog::FindAnywhere("TextDialog"));
  };
  write("press TextDialog/OK");
  write("set TextDialog/TextEditor burr\npress TextDialog/Cancel");
  Play("run TagCore QORMarkerTextCmd");
  Drag({{40, 40}});
  Play("set TextDialog/TextEditor burr\npress TextDialog/Apply");
  EXPECT_NE(Picture(), bare);
  EXPECT_EQ(Read(camera), "");
  Play("press TextDialog/Close");
  EXPECT_EQ(Picture(), bare);
  write("set TextDialog/TextEditor burr\npress TextDialog/OK");
  EXPECT_EQ(Read(camera), "text 10 10 burr");
  EXPECT_EQ(controller->GetListMarkers()[1]->GetText(), "burr");
  Play("undo");
  EXPECT_EQ(Read(camera), "");
}
