// Parts on the screen: what is drawn, what is picked, and that every change shows, undone or not.
#include <random>

#include "NumKit/QORMathDirection.h"
#include "PartDesk/document/QORMMUIEditMode.h"
#include "PartDesk/interfaces/QORIMmuShowManage.h"
#include "PartDesk/navigation/QORMechPartActivate.h"
#include "PartDesk/services/change_notices.h"
#include "PartKernel/interfaces/QORIMMNotifier.h"
#include "PartKernel/interfaces/QORIMechanicalProperties.h"
#include "PartKernel/interfaces/QORIMechanicalRootFactory.h"
#include "PartKernel/interfaces/QORIPrtManagement.h"
#include "PartKernel/interfaces/QORIShapeFeatureBody.h"
#include "commands/clipboard/QORCCP_Actor.h"
#include "commands/scenarios/spots.h"
#include "commands/selection/QORCSO.h"
#include "commands/selection/QORHSO.h"
#include "commands/selection/QORISelectShow.h"
#include "features/LifeCycleObject.h"
#include "features/QORIDescendants.h"
#include "features/QORIGraphicProperties.h"
#include "features/QORIMeshGraphicProperties.h"
#include "features/QORIModelEvents.h"
#include "features/QORIProperty.h"
#include "features/notices/QORExtIModelEvents.h"
#include "geometry/QORBodyMesh.h"
#include "geometry/QORLine.h"
#include "neighbours/testing/Scenario.h"
#include "scene/QORI3DGeoVisu.h"
#include "scene/representations/QORRep.h"
#include "scene/viewers/QORViewer.h"

namespace {
struct PartDisplay : Scenario {
  void MakePlate() {
    EXPECT_EQ(Play(R"(
start Sketch "XY rectangle 0 0 100 60"
start Pad "Sketch.1 20"
start Sketch "XY circle 50 30 10"
start Pocket "Sketch.2 40"
start Chamfer "Pad.1:r1/r2 5"
view 1 1 -1
)"),
              "");
  }

  void MakeCurrent(const Feature& feature) {
    Do([&] { QORIPrtManagement_var(part)->SetCurrentFeature(feature); });
  }

  std::string Picture(QORViewer* viewer = QORViewer::GetCurrentViewer()) {
    const QORPixelImage& image = viewer->GetImage();
    return {reinterpret_cast<const char*>(image.GetPixels()),
            std::size_t(image.GetWidth()) * image.GetHeight() * image.GetBytesPerPixel()};
  }

  // What a ray from above meets first.
  std::string Below(double x, double y) {
    std::ostringstream line;
    line << "click through " << x << " " << y << " 500 0 0 -1";
    return Play(line.str()).empty() ? Read("selection") : "nothing";
  }
};
}  // namespace

TEST_F(PartDisplay, ShowsOneSolidUpToTheCurrentFeature) {
  MakePlate();
  EXPECT_EQ(Below(30, 20), "Part\\PartBody\\Pad.1\\Face");
  EXPECT_EQ(Below(50, 30), "nothing");
  MakeCurrent(Find("Pad.1"));
  EXPECT_EQ(Below(50, 30), "Part\\PartBody\\Pad.1\\Face");
  MakeCurrent(Find("Chamfer.1"));
  EXPECT_EQ(Below(50, 30), "nothing");
  EXPECT_EQ(Below(99, 1), "nothing");
  // A point in the body is no shape that could stand for its solid.
  EXPECT_EQ(Play("start Point \"10 10 50\"\nstart DefineFeature"), "");
  EXPECT_EQ(Below(30, 20), "Part\\PartBody\\Pad.1\\Face");
  Play("click 10 10 50");
  EXPECT_EQ(Read("selection"), "Part\\PartBody\\Point.1\\Vertex");
}

TEST_F(PartDisplay, PicksTheShapeThatMadeAFace) {
  MakePlate();
  const std::pair<const char*, const char*> picks[] = {
      {"50 30 10 1 0 0", "Part\\PartBody\\Pocket.1\\Face"},
      {"96 1 -100 0 0 1", "Part\\PartBody\\Pad.1\\Face"},
      {"200 -98 10 -1 1 0", "Part\\PartBody\\Chamfer.1\\Face"},
  };
  for (auto& [ray, path] : picks) {
    EXPECT_EQ(Play(std::string("click through ") + ray), "") << ray;
    EXPECT_EQ(Read("selection"), path) << ray;
  }
  // With a round face comes its axis.
  Play("click through 50 30 10 1 0 0");
  auto* path = dynamic_cast<QORPathElement*>((*QORFrmEditor::GetCurrentEditor()->GetCSO())[1]->GetImpl());
  ASSERT_TRUE(path);
  QORLine_var axis = qor::Take(path->SearchObject("QORLine"));
  ASSERT_TRUE(axis);
  EXPECT_TRUE(axis->GetDirection().IsParallel(QORMathDirection(0, 0, 1)));
}

// Lit is what the path means, not the solid that stands for it.
TEST_F(PartDisplay, LightsWhatIsSelected) {
  MakePlate();
  const std::string plain = Picture();
  auto lit = [&](const char* path, const char* place) {
    Play(std::string("select ") + path);
    std::string colour = Read(std::string("colour ") + place);
    return colour.substr(colour.find_last_of(' ')) == " 0";  // orange has no blue
  };
  const char *top = "20 20 20", *wall = "57.07 37.07 19";
  EXPECT_TRUE(lit("Part\\PartBody\\Pad.1", top));
  EXPECT_FALSE(lit("Part\\PartBody\\Pad.1", wall));
  EXPECT_FALSE(lit("Part\\PartBody\\Pocket.1", top));
  EXPECT_TRUE(lit("Part\\PartBody\\Pocket.1", wall));
  EXPECT_FALSE(lit("Part\\PartBody\\Chamfer.1", top));
  EXPECT_TRUE(lit("Part\\PartBody", top));
  Play("select");
  EXPECT_TRUE(Picture() == plain);
}

TEST_F(PartDisplay, WarnsOfWhatIsNotUpToDateOrCannotBeBuilt) {
  MakePlate();
  const char *top = "20 20 20", *cornerOfTop = "99 1 20";
  std::string fine = Read(std::string("colour ") + top);
  Do([&] { neighbours::SetParameter(Find("Pad.1"), "FirstLength", 30); });
  std::string red = Read(std::string("colour ") + top);
  EXPECT_EQ(red.substr(red.find(' ')), " 0 0");
  Do([&] { part->Update(nullptr); });
  EXPECT_EQ(Read("colour 20 20 30"), fine);
  EXPECT_EQ(Below(99, 1), "nothing");
  Do([&] {
    neighbours::SetParameter(Find("Chamfer.1"), "Length", 200);
    part->Update(nullptr);
  });
  EXPECT_EQ(Below(99, 1), "Part\\PartBody\\Pad.1\\Face") << cornerOfTop;
  EXPECT_EQ(Below(50, 30), "nothing");
}

TEST_F(PartDisplay, ShowsABodyThatIsTakenInAsTheCut) {
  MakePlate();
  Feature second = QORIMechanicalRootFactory_var(model.container)->CreateTool("Second");
  Do([&] {
    Shape("Pad", Rectangle(10, 10, 30, 30), 50);
    part->Update(nullptr);
  });
  EXPECT_EQ(Below(20, 20), "Part\\Second\\Pad.2\\Face");
  Do([&] {
    QORIPrtManagement_var(part)->SetCurrentFeature(Find("Chamfer.1"));
    neighbours::MakeCombination(second, "Remove");
    part->Update(nullptr);
  });
  EXPECT_EQ(Below(20, 20), "nothing");
  Play("click through 20 20 10 1 0 0");
  EXPECT_EQ(Read("selection"), "Part\\PartBody\\BooleanOperation.1\\Second\\Pad.2\\Face");
  // The walls of the cut have the colour of the body, also after an undo.
  Play("select");
  std::string plain = Picture();
  Do([&] {
    QORIMeshGraphicProperties_var(second)->SetColor(0, 0, 255);
    QORModifyAttribut change(second, second, QORIMeshGraphicProperties::ClassId());
    QORIModelEvents_var(second)->Dispatch(change);
  });
  EXPECT_FALSE(Picture() == plain);
  Play("undo");
  EXPECT_TRUE(Picture() == plain);
  Play("undo");
  EXPECT_EQ(Below(20, 20), "Part\\Second\\Pad.2\\Face");
}

TEST_F(PartDisplay, NeitherDrawsNorPicksWhatIsHidden) {
  MakePlate();
  auto show = [&](int shown) {
    Do([&] {
      QORIGraphicProperties_var(body)->SetShowAttribut(shown);
      int hidden = !shown;
      QORIMMNotifier_var(body)->NotifyShow(&hidden);
    });
  };
  show(0);
  EXPECT_EQ(Below(20, 20), "nothing");
  Do([&] {
    neighbours::SetParameter(Find("Pad.1"), "FirstLength", 30);
    part->Update(nullptr);
  });
  EXPECT_EQ(Below(20, 20), "nothing");
  show(1);
  EXPECT_EQ(Below(20, 20), "Part\\PartBody\\Pad.1\\Face");
  Play("undo");
  EXPECT_EQ(Below(20, 20), "nothing");
}

TEST_F(PartDisplay, HidesForAWhile) {
  MakePlate();
  QORIMmuShowManage_var plane = Find("xy-plane");
  QORIGraphicProperties_var look = plane;
  EXPECT_EQ(plane->RestoreShow(), E_FAIL);
  EXPECT_EQ(plane->ForceShow(0, 1), S_OK);
  EXPECT_EQ(look->GetShowAttribut(), 0);
  EXPECT_EQ(plane->ForceShow(1, 1), E_FAIL) << "one at a time";
  EXPECT_EQ(plane->RestoreShow(), S_OK);
  EXPECT_EQ(look->GetShowAttribut(), 1);
}

// Who selects a face and hides it hides the body.
TEST_F(PartDisplay, NamesWhatIsHidden) {
  MakePlate();
  Feature pad = Find("Pad.1"), plane = Find("xy-plane");

  struct {
    QORBaseUnknown* asked;
    std::vector<QORBaseUnknown*> path;
    QORBaseUnknown* hidden;
  } cases[] = {{part, {part, body, pad}, body},
               {part, {part, plane}, plane},
               {part, {part}, part},
               {body, {part, body, pad}, body},
               {body, {part, body}, body}};

  for (auto& [asked, steps, hidden] : cases) {
    QORPathElement path;
    for (QORBaseUnknown* step : steps) path.AddChildElement(step);
    EXPECT_TRUE(QORISelectShow_var(asked)->GetSelectedObject(&path) == hidden) << steps.size();
  }
}

// The faces of the solid belong to several shapes.
TEST_F(PartDisplay, ColoursTheFacesOfOneShape) {
  MakePlate();
  const char *top = "20 20 20", *wall = "57.07 37.07 19";
  auto colour = [&](const char* place) { return Read(std::string("colour ") + place); };
  std::string plain = colour(top);
  Do([&] {
    Feature pocket = Find("Pocket.1");
    QORIMeshGraphicProperties_var(pocket)->SetColor(0, 0, 255);
    QORModifyAttribut change(pocket, pocket, QORIMeshGraphicProperties::ClassId());
    QORIModelEvents_var(pocket)->Dispatch(change);
  });
  EXPECT_EQ(colour(top), plain);
  EXPECT_EQ(colour(wall).substr(0, 4), "0 0 ");
  std::string blue = Picture();
  Do([&] { neighbours::SetParameter(Find("Pad.1"), "FirstLength", 30); });
  Do([&] { part->Update(nullptr); });
  EXPECT_EQ(colour("57.07 37.07 29").substr(0, 4), "0 0 ");
  EXPECT_EQ(colour("20 20 30"), plain);
  EXPECT_EQ(Play("undo\nundo"), "");
  EXPECT_TRUE(Picture() == blue);
  EXPECT_EQ(Play("undo"), "");
  EXPECT_NE(colour(wall).substr(0, 4), "0 0 ");
}

// A sketch comes to light while people are in it, and all is as before when they leave it.
TEST_F(PartDisplay, ShowsTheSketchThatIsEdited) {
  MakePlate();
  const std::string before = Picture();
  Feature current = Face()->GetCurrentFeature();
  EXPECT_EQ(Play("doubleclick Part\\PartBody\\Pocket.1\\Sketch.2"), "");
  EXPECT_TRUE(Face()->GetCurrentFeature() == Find("Sketch.2"));
  EXPECT_EQ(Play("view bottom\nclick 50 20 0"), "");
  EXPECT_EQ(Read("selection"), "Part\\PartBody\\Pocket.1\\Sketch.2\\2DCircle.1");
  EXPECT_EQ(Play("doubleclick Part"), "");
  EXPECT_TRUE(Face()->GetCurrentFeature() == current);
  Play("select\nview 1 1 -1");
  EXPECT_TRUE(Picture() == before);
}

// One command can change a body many times: displays hear the last of equal notices, once no input waits.
TEST_F(PartDisplay, HearsOfChangesOnce) {
  MakePlate();
  std::string told;
  auto listen = [&](const char*, void*, QORNotification* notice, void*, long) {
    told += std::string(notice->IsA()) + " ";
  };
  QORIModelEvents_var events = part, ofBody = body;
  qor::Subscribe(part->GetImpl(), events->GetDispatcher(), QORNotificationDispatcher::GetConnexion(), listen, nullptr);
  auto tell = [&](QORNotification&& notice) { ofBody->Dispatch(notice); };
  for (int i = 0; i < 3; ++i) tell(QORMuiModifySolid(body));
  tell(QORMuiModifyAttribute(body));
  EXPECT_EQ(told, "");
  tell(QORMuiModifyNow(body));
  EXPECT_EQ(told, "QORMuiModifyNow ");
  Play("idle");
  EXPECT_EQ(told, "QORMuiModifyNow QORMuiModifySolid QORMuiModifyAttribute ");

  told.clear();
  QORMMUIEditMode::Get()->SetMode(QORMMUIEditMode::Defining);  // colours wait until the shape is defined
  tell(QORMuiModifyAttribute(body));
  tell(QORMuiModifySolid(body));
  Play("idle");
  EXPECT_EQ(told, "QORMuiModifySolid ");
  tell(QORMuiModifySolid(body));
  tell(QORDelete(body));  // nobody needs to hear of it any more
  QORMMUIEditMode::Get()->SetMode(QORMMUIEditMode::Normal);
  Play("idle");
  EXPECT_EQ(told, "QORMuiModifySolid QORDelete ");
  RemoveSubscriberCallbacks(part->GetImpl(), events->GetDispatcher());
  tell(QORMuiModifySolid(body));  // the part closes before anybody hears of it
}

// Triangles cost most of the time of a picture.
TEST_F(PartDisplay, MakesTrianglesOfWhatIsShownAlone) {
  MakePlate();
  auto meshOf = [&](const char* shape) {
    std::unique_ptr<QORListValQORBaseUnknown_var> bodies(
        QORIShapeFeatureBody_var(Find(shape))->GetBodyOUT(QORBody::ClassName()));
    QORIVisu* display = qor::FindDisplay((*bodies)[1], QORI3DGeoVisu::ClassId());
    std::weak_ptr<const QORBodyMesh> mesh;
    if (display->GiveRep()) mesh = GetBodyMesh((*bodies)[1], 0.2, M_PI / 12);
    return mesh;
  };
  Picture();
  auto shown = meshOf("Chamfer.1");
  EXPECT_FALSE(shown.expired());
  EXPECT_TRUE(meshOf("Pad.1").expired());
  MakeCurrent(Find("Pad.1"));
  Picture();
  EXPECT_TRUE(meshOf("Pocket.1").expired());
  MakeCurrent(Find("Chamfer.1"));
  Picture();
  ASSERT_FALSE(shown.expired());
  EXPECT_EQ(meshOf("Chamfer.1").lock(), shown.lock());
}

// Every action shows at once, in the tree and in all windows. Whatever is undone and redone, each state looks as it
// did, and as when all is drawn anew.
TEST_F(PartDisplay, LooksTheSameWheneverTheModelIsTheSame) {
  MakePlate();
  QORViewer* first = QORViewer::GetCurrentViewer();
  ASSERT_EQ(Play("start NewWindow\nview top"), "");
  ASSERT_NE(first, QORViewer::GetCurrentViewer());
  auto look = [&] { return Picture() + Picture(first) + Read("tree"); };
  std::mt19937 random(16);
  auto below = [&](int count) { return int(random() % unsigned(count)); };
  auto anyShape = [&] {
    QORListValQORISpecObject_var shapes = qor::ChildrenOf(body, "QORIShapeFeatureBody");
    return shapes.Size() ? shapes[1 + below(shapes.Size())] : body;
  };
  auto change = [](const Feature& shape, const char* parameter, double value) {
    if (shape) neighbours::SetParameter(shape, parameter, value);
  };
  const std::pair<const char*, std::function<void()>> actions[] = {
      {"length", [&] { change(Find("Pad.1"), "FirstLength", 10 + below(30)); }},
      {"chamfer", [&] { change(Find("Chamfer.1"), "Length", below(2) ? 5 + below(5) : 200); }},
      {"sketch", [&] { DrawRectangle(NewSketch(), 0, 0, -20, -10 - below(30)); }},
      {"current", [&] { QORIPrtManagement_var(part)->SetCurrentFeature(anyShape()); }},
      {"deletion",
       [&] {
         if (Feature shape = anyShape(); !(shape == body)) LifeCycleObject_var(shape)->remove(0);
       }},
      {"activity",
       [&] {
         QORIMechanicalProperties_var activity = anyShape();
         if (activity) activity->IsInactive() ? activity->Activate() : activity->InActivate();
       }},
  };
  QORIProperty_var marked = Face()->GetPartProperties();  // each action is a step, whatever else it does
  std::vector<std::string> pictures{look()}, done{"start"};
  std::size_t now = 0;
  for (int step = 0; step < 100; ++step) {
    int choice = below(10);
    std::string what;
    if (choice < 3 && now) {
      what = "undo " + done[now--];
      ASSERT_EQ(Play("undo"), "") << step;
    } else if (choice < 5 && now + 1 < pictures.size()) {
      what = "redo " + done[++now];
      ASSERT_EQ(Play("redo"), "") << step;
    } else {
      auto& [name, work] = actions[below(std::size(actions))];
      what = name;
      Do([&] {
        marked->define_property("Step", long(step));
        work();
        part->Update(nullptr);
      });
      pictures.resize(++now);
      done.resize(now);
      pictures.push_back(look());
      done.push_back(what);
    }
    EXPECT_TRUE(look() == pictures[now]) << step << ": after " << what;
    QORDelete all(part);
    QORIModelEvents_var(part)->Dispatch(all);
    EXPECT_TRUE(look() == pictures[now]) << step << ": drawn anew after " << what;
    if (HasFailure()) return;
  }
}

// What is shown while something is dragged there.
static QORMathBox PreviewAt(qor::Driver& driver, const qor::Driver::Words& place) {
  qor::MoveHand(qor::ReadSpot(driver, place), qor::Gesture::Drag);
  QORHSO& highlighted = *QORFrmEditor::GetCurrentEditor()->GetHSO();
  auto* path = highlighted.GetSize() == 1 ? dynamic_cast<QORPathElement*>(highlighted[1]->GetImpl()) : nullptr;
  QORIVisu* shown = path ? qor::FindDisplay(path->GetLeafElement(), QORI3DGeoVisu::ClassId()) : nullptr;
  return shown ? shown->GetRep()->GetBox() : QORMathBox();
}

// The hole is dragged over the top and a side of the plate, then let go by Escape.
TEST_F(PartDisplay, PreviewsAShapeThatIsDragged) {
  MakePlate();
  auto* activation = dynamic_cast<QORMechPartActivate*>(QORIUIActivate_var(part).Get());
  QORHSO& highlighted = *QORFrmEditor::GetCurrentEditor()->GetHSO();
  int before = model.container->ListMembers("QORISpecObject").Size();
  qor::MoveHand(qor::ReadSpot(driver, {"PartBody\\Pocket.1"}), qor::Gesture::Press);
  qor::MoveHand(qor::ReadSpot(driver, {"PartBody\\Pocket.1"}), qor::Gesture::Drag);
  EXPECT_EQ(activation->GetCCPStatus(), 1);
  QORMathBox side = PreviewAt(driver, {"60", "0", "10"}), top = PreviewAt(driver, {"20", "20", "20"});
  EXPECT_LT(side.GetStartPoint().DistanceTo(QORMathPoint(50, 0, 0)), 0.1) << "turned into the material";
  EXPECT_LT(side.GetEndPoint().DistanceTo(QORMathPoint(70, 40, 20)), 0.1);
  EXPECT_LT(top.GetStartPoint().DistanceTo(QORMathPoint(10, 10, -20)), 0.1);
  EXPECT_LT(top.GetEndPoint().DistanceTo(QORMathPoint(30, 30, 20)), 0.1);
  QORCCP_Actor clipboard(QORCCP_Actor::DragClipboard);
  QORIContainer_var dragged = qor::Take(clipboard.GetClipboard(QORFormat::GetRegisteredFormat("QORPrtCont")));
  int stored = 0;
  for (const Feature feature : dragged->ListMembers("QORISpecObject"))
    if (QORISpecAttribute_var place = feature->GetAttribute("_TmpTransfo")) {
      ++stored;
      EXPECT_EQ(place->Size(), 2);
      EXPECT_NEAR(place->GetDouble(1), 50, 1e-4);
      EXPECT_NEAR(place->GetDouble(2), 30, 1e-4);
    }
  EXPECT_EQ(stored, 1);
  qor::EndDrag(nullptr);
  ASSERT_EQ(highlighted.GetSize(), 1) << "what is selected, and no preview";
  EXPECT_EQ(QORISpecObject_var(highlighted.Search(1, QORISpecObject::ClassName()))->GetDisplayName(), "Pocket.1");
  EXPECT_EQ(activation->GetCCPStatus(), 0);
  EXPECT_EQ(model.container->ListMembers("QORISpecObject").Size(), before);
}

// A bar would lie across the end that it is dragged onto, as the scenario of dragging tells.
TEST_F(PartDisplay, PreviewsAShapeAsItLands) {
  Play(
      "start Sketch \"XY rectangle 0 0 120 80\"\nstart Pad \"Sketch.1 60\"\n"
      "start Sketch \"Pad.1:Top rectangle -20 -4 20 4\"\nstart Pad \"Sketch.2 5\"\nview corner");
  qor::Spot bar = qor::ReadSpot(driver, {"PartBody\\Pad.2"});
  qor::MoveHand(bar, qor::Gesture::Press);
  qor::MoveHand(bar, qor::Gesture::Drag);
  QORMathBox shown = PreviewAt(driver, {"120", "40", "30"});
  EXPECT_LT(shown.GetStartPoint().DistanceTo(QORMathPoint(120, 20, 26)), 0.1);
  EXPECT_LT(shown.GetEndPoint().DistanceTo(QORMathPoint(125, 60, 34)), 0.1);
  qor::EndDrag(nullptr);
}

// On its way to the tree a shape passes the picture, which leaves no trace.
TEST_F(PartDisplay, DropsAShapeInTheTreeAsItWas) {
  Play(
      "start Sketch \"XY rectangle 0 0 100 60\"\nstart Pad \"Sketch.1 20\"\n"
      "start Sketch \"XY circle 70 90 5\"\nstart Pad \"Sketch.2 40\"\nview top");
  std::string before = Read("box");
  const QORISpecObject_var dropped = Find("Pad.2");
  qor::Spot pad = qor::ReadSpot(driver, {"PartBody\\Pad.2"}), body = qor::ReadSpot(driver, {"PartBody"});
  qor::MoveHand(pad, qor::Gesture::Press);
  qor::MoveHand(pad, qor::Gesture::Drag);
  qor::MoveHand(qor::ReadSpot(driver, {"20", "20", "20"}), qor::Gesture::Drag);
  qor::MoveHand(body, qor::Gesture::Drag);
  qor::MoveHand(body, qor::Gesture::Release);
  EXPECT_TRUE(dropped->IsNull() && Find("Pad.2"));
  EXPECT_EQ(Read("box"), before);
}

// The mouse takes things from one window to another, where people work in the assembly itself.
TEST_F(PartDisplay, DragsIntoTheWindowOfAnAssembly) {
  Play(R"(
start Sketch "XY rectangle 0 0 200 120"
start Pad "Sketch.1 10"
start Sketch "Pad.1:Top circle 0 0 4"
start Pad "Sketch.2 30"
save Board.QORPart
new QORProduct Rack.QORProduct
start InsertComponent "Board.QORPart 0 0 0"
view top
open Board.QORPart
)");
  auto drag = [&](const char* what, const char* there, const qor::Driver::Words& place) {
    qor::Spot from = qor::ReadSpot(driver, {what});
    qor::MoveHand(from, qor::Gesture::Press);
    qor::MoveHand(from, qor::Gesture::Drag);
    Play(there);
    qor::Spot to = qor::ReadSpot(driver, place);
    qor::MoveHand(to, qor::Gesture::Drag);
    qor::MoveHand(to, qor::Gesture::Release);
  };
  drag("Board\\PartBody\\Pad.2", "open Rack.QORProduct", {"30", "30", "10"});
  EXPECT_EQ(Read("box Rack\\Board.1\\Board\\PartBody\\Pad.2\\Sketch.2"), "26 26 10 34 34 10");
  drag("Rack\\Board.1", "new QORProduct Empty.QORProduct", {"middle", "0", "0"});
  EXPECT_EQ(Read("message"), "Drop components in the tree, on the assembly that they are to belong to.");
}
