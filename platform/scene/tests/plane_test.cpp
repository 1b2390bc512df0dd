// A plane with icons, as pages of libraries have it: the mouse on them, between them, and in front of all.
#include <gtest/gtest.h>

#include "features/QORIContainer.h"
#include "features/QORIFactoryOfContainers.h"
#include "features/QORIModelEvents.h"
#include "features/documents/QORDocument.h"
#include "features/notices/notices.h"
#include "features/paths/QORPathElement.h"
#include "scene/QOR2DBagRep.h"
#include "scene/QOR2DCustomRep.h"
#include "scene/QOR2DImagePixelRep.h"
#include "scene/QOR2DIndication.h"
#include "scene/QOR2DIndicator.h"
#include "scene/QOR2DLineGP.h"
#include "scene/QOR2DViewpoint.h"
#include "scene/QORIDialogIconView.h"
#include "scene/QORNavigation2DViewer.h"
#include "scene/QORSelector.h"
#include "scene/displays/QORVisManager.h"
#include "scene/tests/Nodes.h"

namespace {
// A red square of 70 pixels at (50, -110), with a blue upper half.
class IconVisu : public QORExtIVisu {
  QOR_CLASS(IconVisu, QORExtIVisu)

  QORRep* BuildRep() override {
    QORPixelImage image(70, 70, QORPixelImage::RGB);
    for (int y = 0; y < 70; ++y)
      for (int x = 0; x < 70; ++x) image.GetPixel(x, y)[y < 35 ? 0 : 2] = 255;
    auto* bag = new QOR2DBagRep;
    bag->SetMatrix(QOR4x4Matrix(QORMathVectorf(50, -110, 0)));
    bag->AddChild(qor::Take(new QOR2DImagePixelRep(image, {0, 0})));
    return bag;
  }
};
QOR_REGISTER(IconVisu, DataExtension, "Test", "SceneNode")
QOR_DISPLAYS(IconVisu, QORIDialogIconView)

struct Page : QORCommand {
  void Note(QORCommand* from, QORNotification* notification, void*) {
    QORPathElement_var path = qor::Take(from->SendCommandSpecificObject(QORPathElement::ClassName(), notification));
    auto* place = static_cast<QOR2DIndication*>(from->SendCommandSpecificObject("QOR2DIndication", notification));
    told.push_back(std::string(notification->IsA()) + (path ? " icon" : ""));
    last = place->GetPosition();
    place->Release();
  }

  std::vector<std::string> Read() { return std::exchange(told, {}); }

  std::vector<std::string> told;
  QORMathPoint2Df last;
};

struct PlaneTest : testing::Test {
  PlaneTest() {
    document = QORDocument::Create("Plane.SceneTest", "SceneTest");
    QORIContainer_var container = QORIFactoryOfContainers_var(document->GetCompoundContainer())
                                      ->CreateContainer("Nodes", "QORIContainer", "QORFeatCont");
    node = MakeNode(container);
    QORPathElement path(node);
    QORVisManager::GetVisManager()->AttachTo(&path, plane, {QORIDialogIconView::ClassId()});
    plane->Reframe(QOR2DBoundingBox(0, 600, -400, 0), 600, 400);
  }

  ~PlaneTest() override {
    node = nullptr;
    document->Close();
  }

  void Hear(QORManipulator& from) {
    for (auto* kind :
         {QORManipulator::GetQORBeginPreDrop(), QORManipulator::GetQORPreDrop(), QORManipulator::GetQOREndPreDrop(),
          QORManipulator::GetQORDrop(), QORManipulator::GetQORPreactivate(), QORManipulator::GetQOREndPreactivate(),
          QORManipulator::GetQORActivate(), QORManipulator::GetQORBeginManipulate(), QORManipulator::GetQORManipulate(),
          QORManipulator::GetQOREndManipulate()})
      page.AddAnalyseNotificationCB(&from, kind, &Page::Note);
  }

  // Model coordinates: one unit is a pixel, the upper left corner is (0, 0).
  void Drag(float x1, float y1, float x2, float y2) {
    viewer.MovePointer(x1, 400 + y1);
    viewer.PressButton(x1, 400 + y1);
    if (x1 != x2 || y1 != y2) viewer.MovePointer(x2, 400 + y2);
    viewer.ReleaseButton(x2, 400 + y2);
  }

  QORDocument_var document;
  QORISpecObject_var node;
  Page page;
  QORNavigation2DViewer viewer{nullptr, "viewer", 0, 600, 400};
  QOR2DViewpoint* plane = viewer.GetMain2DViewpoint();
};

using Told = std::vector<std::string>;
}  // namespace

TEST_F(PlaneTest, ImagesStandUpright) {
  const QORPixelImage& image = viewer.GetImage();
  EXPECT_EQ(image.GetPixel(85, 400 - 100)[0], 255);
  EXPECT_EQ(image.GetPixel(85, 400 - 50)[2], 255);
  EXPECT_EQ(image.GetPixel(50, 400 - 110)[0], 255);
  EXPECT_EQ(image.GetPixel(49, 400 - 110)[0], 128);
  EXPECT_EQ(image.GetPixel(119, 400 - 41)[2], 255);
  EXPECT_EQ(image.GetPixel(120, 400 - 41)[2], 128);
}

TEST_F(PlaneTest, SelectorTakesTheIconsAndIndicatorTheRest) {
  QORSelector selector(&page, "selector");
  QOR2DIndicator indicator(&page, "background", plane);
  viewer.SetIndicator(&indicator);
  Hear(selector);
  Hear(indicator);
  QORIModelEvents_var events(node);
  QORAddManipulator add(node, &selector, QORIDialogIconView::ClassId());
  events->Dispatch(add);

  Drag(80, -80, 80, -80);
  EXPECT_EQ(page.Read(),
            (Told{"QORPreactivate icon", "QORBeginManipulate icon", "QORActivate icon", "QOREndManipulate icon"}));
  Drag(200, -300, 230, -280);
  EXPECT_EQ(page.Read(), (Told{"QOREndPreactivate icon", "QORPreactivate", "QORBeginManipulate", "QORManipulate",
                               "QOREndManipulate"}));
  EXPECT_NEAR(page.last.x, 230, 0.01);
  EXPECT_NEAR(page.last.y, -280, 0.01);

  viewer.DragOver(200, 100, 0, 1);
  viewer.DragOver(80, 320, 0, 1);
  viewer.Drop(80, 320, 0, 1);
  EXPECT_EQ(page.Read(), (Told{"QORBeginPreDrop", "QORPreDrop", "QOREndPreDrop", "QORBeginPreDrop icon",
                               "QORPreDrop icon", "QORDrop icon"}));

  QORRemoveManipulator remove(node, &selector, QORIDialogIconView::ClassId());
  events->Dispatch(remove);
  Drag(80, -80, 80, -80);
  EXPECT_EQ(page.Read(), Told{"QOREndPreactivate"}) << "the icon covers the indicator, and nobody else listens";
}

// Rubber bands are drawn in a viewpoint in front, whose unit is a millimetre of screen.
TEST_F(PlaneTest, ForegroundTakesEverythingAndShowsFurtiveFigures) {
  QOR2DViewpoint front(QOR2DViewpoint::Fixed);
  viewer.AddViewpoint(&front, QORViewer::Foreground);
  QOR2DIndicator indicator(&page, "front", &front);
  EXPECT_EQ(viewer.SetIndicator(&indicator, QORViewer::Foreground), nullptr);
  Hear(indicator);
  Drag(80, -80, 340, -160);
  EXPECT_EQ(page.Read().back(), "QOREndManipulate");
  EXPECT_NEAR(page.last.x, 10, 0.01);
  EXPECT_NEAR(page.last.y, 10, 0.01);

  auto* band = new QOR2DCustomRep;
  auto path = qor::Take(new QORRepPath(&front));
  path->SetFurtive(1);
  path->AddRep(band);
  QORGraphicAttributeSet green;
  green.SetColor(254);
  band->AddGP(qor::Take<QORGraphicPrimitive>(new QOR2DLineGP({-20, 10}, {20, 10})), green);
  band->Release();
  viewer.DrawFurtive(path);
  EXPECT_EQ(viewer.GetImage().GetPixel(300, 240)[1], 255);
  viewer.DrawFurtive(nullptr);
  EXPECT_EQ(viewer.GetImage().GetPixel(300, 240)[1], 128);
}
