// An assembly in a window: two wheels of one part, picked, moved and brought into view.
#include <gtest/gtest.h>

#include <sstream>

#include "NumKit/QORMathAxis.h"
#include "commands/dialogs/notifications.h"
#include "commands/frame/QORFrmEditor.h"
#include "commands/frame/QORFrmLayout.h"
#include "commands/history/turn.h"
#include "commands/scenarios/driver.h"
#include "features/LifeCycleObject.h"
#include "features/QORIContainer.h"
#include "features/QORIFactoryOfContainers.h"
#include "features/QORILinkableObject.h"
#include "features/documents/QORDocument.h"
#include "geometry/QORPrimitives.h"
#include "products/QORIAProduct.h"
#include "products/QORIMovable.h"
#include "products/services.h"
#include "scene/Picked.h"
#include "scene/QOR3DViewpoint.h"
#include "scene/QORFrm3DCamera.h"
#include "scene/QORFrmCameraEvents.h"
#include "scene/QORI3DCompass.h"
#include "scene/QORI3DCompassPilot.h"
#include "scene/QORIPersistentCamera.h"
#include "scene/tests/Nodes.h"
#include "scene/viewers/QORViewer.h"
#include "system/errors.h"

namespace {
struct AssemblyTest : testing::Test {
  AssemblyTest() {
    Play("new QORProduct Car.QORProduct");
    QORDocument* document = QORFrmEditor::GetCurrentEditor()->GetDocument();
    qor::Turn::Get().Follow([&] {
      root = VMKGiveDocRootProduct(document);
      container = QORIFactoryOfContainers_var(document->GetCompoundContainer())
                      ->CreateContainer("Wheels", "QORIContainer", "QORFeatCont");
      wheel = MakeNode(container);
      Visu(wheel).body = qor::CreateBox(factory, {0, 0, 0}, {10, 10, 10});
      first = QORIAProduct_var(root)->AddNewProduct("Wheel");
      QORBaseUnknown_var out;
      first->AttachContent(wheel, "", out, 1);
      second = QORIAProduct_var(root)->AddComponent(first);
      Put(second, 50);
    });
    Play("idle");
    viewer = QORViewer::GetCurrentViewer();
  }

  ~AssemblyTest() override {
    QORDocument_var document = QORFrmEditor::GetCurrentEditor()->GetDocument();
    wheel = nullptr;
    container = nullptr;
    root = nullptr;
    first = nullptr;
    second = nullptr;
    driver.reset();
    document->Close();
  }

  void Play(const std::string& script) {
    std::istringstream lines(script);
    EXPECT_TRUE(driver->Play(lines, "test")) << std::exchange(log, std::ostringstream()).str();
  }

  static void Put(const QORIProduct_var& product, double x) {
    QORIMovable_var(product)->PutAt(QORMathTransformation(QORMathVector(x, 0, 0)), nullptr, 1);
  }

  static double PlaceOf(const QORIProduct_var& product) {
    return QORIMovable_var(product)->WorldPlace().GetVector().GetX();
  }

  // The product at that place in space, seen from above.
  QORBaseUnknown_var At(double x) {
    driver->Do("view top");
    bool inPicture = driver->Do("click " + std::to_string(x) + " 5 0");
    auto* cso = QORFrmEditor::GetCurrentEditor()->GetCSO();
    if (!inPicture || !cso->GetSize()) return nullptr;
    auto* path = dynamic_cast<QORPathElement*>((*cso)[1]->GetImpl());
    EXPECT_EQ(path->Size(), 5) << "car, wheel, its part, body and face";
    path->InitToTopElement();
    path->NextChildElement();
    return path->NextChildElement();
  }

  std::ostringstream log;
  std::unique_ptr<qor::Driver> driver = std::make_unique<qor::Driver>(log);
  QORGeoFactory_var factory = qor::CreateGeoFactory();
  QORIContainer_var container;
  QORISpecObject_var wheel;
  QORIProduct_var root, first, second;
  QORViewer* viewer;
};
}  // namespace

TEST_F(AssemblyTest, OnePartIsShownAtEachOfItsPlaces) {
  EXPECT_EQ(At(5), first);
  EXPECT_EQ(At(55), second);
  EXPECT_FALSE(At(30));
  EXPECT_EQ(Visu(wheel).built, 1);

  qor::Turn::Get().Input([&] { Put(second, 25); });
  EXPECT_EQ(At(30), second);
  EXPECT_FALSE(At(55));
  Play("undo");
  EXPECT_FALSE(At(30));
  EXPECT_EQ(At(55), second);

  QORIProduct_var third;
  qor::Turn::Get().Input([&] {
    third = QORIAProduct_var(root)->AddComponent(first);
    Put(third, -50);
  });
  EXPECT_EQ(At(-45), third);
  Play("undo");
  EXPECT_FALSE(At(-45));
  Play("redo");
  EXPECT_TRUE(At(-45));
}

TEST_F(AssemblyTest, WhatCannotBeDrawnLeavesTheOthersInThePicture) {
  qor::Turn::Get().Input([&] {
    QORISpecObject_var faulty = MakeNode(container);
    Visu(faulty).whileBuilt = [] { qor::Raise(new QORInternalError(1)); };
    QORBaseUnknown_var out;
    QORIAProduct_var(root)->AddNewProduct("Faulty")->AttachContent(faulty, "", out, 1);
  });
  QORI3DGeoVisu_var(root)->GiveRep()->Destroy();
  EXPECT_EQ(At(5), first);
}

TEST_F(AssemblyTest, CompassMovesTheSelectedProduct) {
  QORI3DCompass* compass = QORFrmEditor::GetCurrentEditor()->GetCompass();
  EXPECT_TRUE(compass->IsInDefaultState());
  ASSERT_EQ(At(55), second);
  Play("start EditTranslation\nmanipulate Compass -20 0 0");
  EXPECT_FALSE(compass->IsInDefaultState());
  EXPECT_EQ(PlaceOf(second), 30);
  EXPECT_EQ(compass->GetPosition().GetOrigin().GetX(), 30);
  Play("undo");
  EXPECT_EQ(PlaceOf(second), 50);
  qor::Turn::Get().Input([&] { Put(second, 25); });
  EXPECT_EQ(compass->GetPosition().GetOrigin().GetX(), 25) << "another command moved it";
  qor::Turn::Get().Input([&] { LifeCycleObject_var(second)->remove(0); });
  EXPECT_TRUE(compass->IsInDefaultState()) << "it is gone";
}

// A person drags an arrow of the compass in the picture.
TEST_F(AssemblyTest, MouseClicksSelectAndDragsMove) {
  viewer->GetMain3DViewpoint()->SetSightDirection({0, 0, -1});
  viewer->GetMain3DViewpoint()->SetUpDirection({0, 1, 0});
  viewer->Reframe();
  qor::View view = viewer->GetMain3DViewpoint()->GetView(640, 480);
  auto pixel = [&](float x, float y) { return view.ToPicture(view.ToEye({x, y, 10})); };
  QORMathPointf on = pixel(55, 5);
  viewer->MovePointer(on.x, on.y);
  EXPECT_EQ(QORFrmEditor::GetCurrentEditor()->GetPSO()->GetSize(), 1);
  viewer->PressButton(on.x, on.y);
  viewer->ReleaseButton(on.x, on.y);
  EXPECT_EQ(QORFrmEditor::GetCurrentEditor()->GetCSO()->GetSize(), 1);
  viewer->LeavePointer();
  EXPECT_EQ(QORFrmEditor::GetCurrentEditor()->GetPSO()->GetSize(), 0);
  Play("start EditTranslation");

  float millimetre = view.scale;
  QORMathPointf arrow = pixel(50, 0);
  viewer->PressButton(arrow.x + 20, arrow.y, QORInteractiveNotification::Add);
  EXPECT_TRUE(QORI3DCompassPilot_var(QORFrmEditor::GetCurrentEditor())->GetShiftState());
  viewer->MovePointer(arrow.x + 20 + 4 * millimetre, arrow.y + 7);
  viewer->MovePointer(arrow.x + 20 + 10 * millimetre, arrow.y);
  viewer->ReleaseButton(arrow.x + 20 + 10 * millimetre, arrow.y);
  EXPECT_NEAR(PlaceOf(second), 60, 0.01);
  Play("undo");
  EXPECT_EQ(PlaceOf(second), 50) << "one drag is one step";
  EXPECT_EQ(QORFrmEditor::GetCurrentEditor()->GetCompass()->GetPosition().GetOrigin().GetX(), 50);
}

TEST_F(AssemblyTest, ATrapTakesWhatLiesWhollyInside) {
  Play("view top");
  qor::View view = viewer->GetMain3DViewpoint()->GetView(640, 480);
  auto trap = [&](float left, float right, int modifier) {
    QORMathPointf from = view.ToPicture(view.ToEye({left, -5, 10})), to = view.ToPicture(view.ToEye({right, 15, 10}));
    viewer->PressButton(from.x, from.y);
    viewer->MovePointer(to.x, to.y);
    EXPECT_EQ(viewer->GetTrap()[2], to.x);
    viewer->ReleaseButton(to.x, to.y, modifier);
    EXPECT_EQ(viewer->GetTrap()[2], 0);
    QORCSO& cso = *QORFrmEditor::GetCurrentEditor()->GetCSO();
    std::vector<QORBaseUnknown_var> found;
    for (int i = 1; i <= cso.GetSize(); ++i) found.push_back(cso.Search(i, "QORIProduct"));
    return found;
  };
  EXPECT_EQ(trap(-5, 30, 0), std::vector{QORBaseUnknown_var(first)}) << "not the one that it only touches";
  EXPECT_EQ(trap(30, 65, 0), std::vector{QORBaseUnknown_var(second)});
  EXPECT_EQ(trap(-5, 30, QORInteractiveNotification::Add).size(), 2u);
  EXPECT_EQ(trap(20, 30, 0).size(), 0u);
}

TEST_F(AssemblyTest, ReframesOnWhatIsHighlighted) {
  ASSERT_EQ(At(5), first);
  Play("start ReframeOnHSO");
  EXPECT_NEAR(viewer->GetMain3DViewpoint()->GetTarget().x, 5, 0.01);
  QORFrmEditor::GetCurrentEditor()->GetCSO()->Empty();
  Play("start ReframeOnHSO");
  EXPECT_NEAR(viewer->GetMain3DViewpoint()->GetTarget().x, 30, 0.01);
}

TEST_F(AssemblyTest, WhatStandsUprightStaysSoAndWhatIsNearGoesWithTheMouse) {
  Play("view corner");
  QOR3DViewpoint& space = *viewer->GetMain3DViewpoint();
  for (float up : {0.3f, -1.f, 2.8f, 0.9f}) {  // the third leads upside down, the last one back
    viewer->TurnView(0.7f, up);
    EXPECT_NEAR(space.GetHorizontalDirection().z, 0, 1e-5);
    const qor::View before = space.GetView(640, 480);
    const QORMathPointf front = space.GetTarget() - 10 * before.sight;
    viewer->TurnView(0.1f, 0);
    const qor::View after = space.GetView(640, 480);
    EXPECT_GT(after.ToPicture(after.ToEye(front)).x, before.ToPicture(before.ToEye(front)).x + 1) << up;
  }
}

TEST_F(AssemblyTest, TheWheelComesNearerToWhatLiesUnderTheMouse) {
  QOR3DViewpoint& space = *viewer->GetMain3DViewpoint();
  for (int projection : {QOR3DViewpoint::Perspective, QOR3DViewpoint::Parallel}) {
    space.SetProjectionType(projection);
    Play("view 1 2 -3");
    const QORMathPointf top(57, 4, 10);
    auto pixel = [&] {
      const qor::View view = space.GetView(640, 480);
      return view.ToPicture(view.ToEye(top));
    };
    const QORMathPointf start = pixel();
    viewer->MovePointer(start.x, start.y);
    for (int i = 0; i < 30; ++i) viewer->ZoomView(1.2f);
    EXPECT_NEAR(pixel().x, start.x, 2);
    EXPECT_NEAR(pixel().y, start.y, 2);
    QORMathPoint eye;
    space.GetOrigin().GetValue(eye);
    EXPECT_GT(eye.GetZ(), 10) << "it went through the surface";
    viewer->ZoomView(0.01f);
    EXPECT_NEAR(pixel().x, start.x, 2);
  }
  // Over nothing it comes nearer to the middle. What comes under the mouse then lights up.
  Play("view top");
  auto& lit = *QORFrmEditor::GetCurrentEditor()->GetPSO();
  viewer->MovePointer(620, 260);
  EXPECT_EQ(lit.GetSize(), 0);
  viewer->ZoomView(1.5f);
  EXPECT_EQ(lit.GetSize(), 1);
}

// A camera that the document keeps shows the same view again.
TEST_F(AssemblyTest, DocumentsKeepCameras) {
  struct Listener : QOREventSubscriber {
    void OnCamera(const char*, void* camera, QORNotification*, void*, long) {
      created = static_cast<QORBaseUnknown*>(camera);
    }

    QORBaseUnknown_var created;
  } listener;

  listener.AddCallback(QORFrmLayout::GetCurrentLayout()->GetCallbackManager(), QORFrmCameraEvents::CAMERA_CREATED,
                       &Listener::OnCamera);
  QORDocument_var document = QORFrmEditor::GetCurrentEditor()->GetDocument();
  QORIPersistentCamera_var cameras(document);
  viewer->Reframe();
  viewer->TurnView(0.5f, 0.2f);
  auto before = *std::unique_ptr<QORPixelImage>(viewer->GetImage().Duplicate());
  auto record = qor::Take(qor::Unknown(new QORFrm3DCamera("Side", {}, {}, {})));
  QORICamera_var(record)->TakeFrom(viewer);
  QORICamera_var camera;
  qor::Turn::Get().Input([&] { camera = cameras->AddCamera(record); });
  EXPECT_EQ(listener.created, camera);
  EXPECT_EQ(camera->GetCameraName(), "Side");
  EXPECT_EQ(cameras->GetCameras().Size(), 1);
  viewer->ZoomView(3);
  viewer->TurnView(1, 1);
  camera->ApplyTo(viewer);
  int size = before.GetWidth() * before.GetHeight() * before.GetBytesPerPixel();
  EXPECT_TRUE(std::equal(before.GetPixels(), before.GetPixels() + size, viewer->GetImage().GetPixels()));
  Play("undo");
  EXPECT_EQ(cameras->GetCameras().Size(), 0);
  listener.created = nullptr;
}
