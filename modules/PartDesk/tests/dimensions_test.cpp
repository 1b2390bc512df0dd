// Dimensions of constraints: where they stand, what they say, and that a drag leaves them under the mouse.
#include <gmock/gmock.h>

#include <array>
#include <cmath>
#include <random>

#include "NumKit/QORMathAxis.h"
#include "NumKit/QORMathLine.h"
#include "NumKit/QORMathPlane.h"
#include "PartDesk/dimensions/drawing/DimTextLine.h"
#include "PartDesk/dimensions/drawing/QOR3DDimRep.h"
#include "PartDesk/dimensions/drawing/QORGPIconAttributes.h"
#include "PartDesk/dimensions/placing/QORCstDimType.h"
#include "PartDesk/dimensions/placing/dimension_geometry.h"
#include "PartDesk/dimensions/providing/QORNotifySectorChangedOnDrag.h"
#include "PartFacets/constraint_vocabulary.h"
#include "PartFacets/interfaces/QORIDimElementExtension.h"
#include "PartKernel/errors/QORMfErrors.h"
#include "PartKernel/interfaces/QORICst.h"
#include "PartKernel/interfaces/QORICstFactory.h"
#include "neighbours/testing/Scenario.h"
#include "products/QORPrdDragNotification.h"
#include "scene/QOR3DViewpoint.h"
#include "scene/QORI3DGeoVisu.h"
#include "scene/displays/QORVisManager.h"
#include "scene/viewers/QORViewer.h"
#include "system/environment.h"

namespace {
// Writes down what is drawn, as a person sees it: in pixels.
class SeenLines : public QORRender {
 public:
  explicit SeenLines(const QORViewpoint& viewpoint) : QORRender(viewpoint, 800, 600) {}

  struct Line {
    double x1, y1, x2, y2;

    double Length() const { return std::hypot(x2 - x1, y2 - y1); }
  };

  std::vector<Line> lines;
  int texts = 0;

 protected:
  void PutSegments(std::span<const QORMathPointf> ends) override {
    for (std::size_t i = 0; i + 1 < ends.size(); i += 2) {
      QORMathPointf a = GetView().ToPicture(GetView().ToEye(ends[i])),
                    b = GetView().ToPicture(GetView().ToEye(ends[i + 1]));
      lines.push_back({a.x, a.y, b.x, b.y});
    }
  }

  void PutTriangles(std::span<const QORMathPointf>, std::span<const QORMathVectorf>, std::span<const int>) override {}

  void PutText(const QORMathPointf&, const std::u16string&, int, int) override { ++texts; }
};

struct Dimensions : Scenario {
  void Draw(const std::string& text) {
    EXPECT_EQ(Play("start Sketch \"XY " + text + "\"\ndoubleclick Part\\PartBody\\Sketch.1\nselect\nview top"), "");
  }

  static QOR3DDimRep& Rep(const Feature& constraint) {
    return dynamic_cast<QOR3DDimRep&>(*QORI3DGeoVisu_var(constraint)->GetRep());
  }

  static const QORDimMath& Geometry(const Feature& constraint) { return Rep(constraint).GetCache().GetGeometry(); }

  void DragTo(const Feature& constraint, const QORMathPoint& point, int part) {
    qor::Turn::Get().Input([&] {
      QOR3DDimRep& dimension = Rep(constraint);
      dimension.SetDraggedPart(part);
      dimension.Drag(QORMathAxis(point, QORMathI, QORMathJ, QORMathK));
    });
    Play("idle");
  }
};

TEST_F(Dimensions, KeepTheirSizeOnTheScreen) {
  Draw("line 0 0 100 0");
  Feature length = Tie("Length", "2DLine.1");
  for (float zoom : {1.f, 4.f}) {
    QOR3DViewpoint above;
    above.SetZoom(zoom);
    SeenLines seen(above);
    Rep(length).DrawShading(seen);
    std::vector<int> extensions, wings;
    double pixels = seen.GetPixelFromModelRatio(QORMathOf);
    for (auto& line : seen.lines) {
      if (std::abs(line.x1 - line.x2) < 0.1)
        extensions.push_back(int(std::lround(line.Length())));
      else if (std::abs(line.y1 - line.y2) > 0.5)
        wings.push_back(int(std::lround(std::abs(line.x1 - line.x2))));
    }
    // From 8 pixels beside the line to 8 pixels beyond the dimension line.
    int reach = int(std::lround(10.935 / pixels));
    EXPECT_EQ(extensions, std::vector({reach, reach})) << zoom;
    EXPECT_EQ(wings, std::vector({20, 20, 20, 20})) << zoom;
  }
}

TEST_F(Dimensions, AreNotDrawnFromTheSide) {
  Draw("line 0 0 100 0");
  Feature length = Tie("Length", "2DLine.1");
  for (auto [height, shown] : {std::pair(0.f, false), {0.1f, true}}) {
    QOR3DViewpoint aside(QORMathOf, QORMathDirectionf(0, 1, -height), QORMathDirectionf(0, 0, 1));
    SeenLines seen(aside);
    Rep(length).DrawShading(seen);
    EXPECT_EQ(seen.texts > 0, shown);
  }
}

// The pieces of an arc about the middle of the picture, all together, in degrees.
double SpanOfArc(const SeenLines& seen) {
  double span = 0;
  for (auto& [x1, y1, x2, y2] : seen.lines) {
    QORMathVector from(x1 - 400, y1 - 300, 0), to(x2 - 400, y2 - 300, 0);
    if (from.Norm() > 1 && std::abs(from.Norm() - to.Norm()) < 0.05) span += from.AngleTo(to);
  }
  return span;
}

// Whichever of the four angles it is, and for lines drawn either way round.
TEST_F(Dimensions, OfAnglesSpanWhatTheyRead) {
  Draw("line 0 0 50 0 line 0 0 43.30127018922193 25");
  for (auto [first, second] : {std::pair("2DLine.1", "2DLine.2"), {"2DLine.2", "2DLine.1"}}) {
    Feature angle = Tie("Angle", first, second);
    DragTo(angle, QORMathPoint(200, 0, 0), QORDim_LineGP::TextPart);
    for (auto [code, read] : {std::pair(0, 30), {5, 210}, {1, 150}, {4, 330}}) {
      qor::Turn::Get().Input([&] { QORIDimCst_var(angle)->SetSector(code); });
      Play("idle");
      EXPECT_EQ(dynamic_cast<const DimTextLine&>(*Rep(angle).GetLine()).GetText(),
                (std::to_string(read) + "deg").c_str());
      QOR3DViewpoint above;
      SeenLines seen(above);
      Rep(angle).DrawShading(seen);
      EXPECT_NEAR(SpanOfArc(seen), read, 0.5) << first << " " << code;
    }
  }
}

// Who listens while an angle is dragged may let it read the angle beside.
struct SectorListener : QOREventSubscriber {
  int told = 0;

  void OnSector(const char*, void*, QORNotification* notification, void*, long) {
    ++told;
    dynamic_cast<QORNotifySectorChangedOnDrag&>(*notification).ChangeSector();
  }
};

TEST_F(Dimensions, OfAnglesAreDraggedIntoTheAngleBeside) {
  Draw("line 0 0 50 0 line 0 0 43.30127018922193 25");
  Feature angle = Tie("Angle", "2DLine.1", "2DLine.2");
  SectorListener listener;
  AddCallback(&listener, angle, QORNotifySectorChangedOnDrag::ClassName(), &SectorListener::OnSector);
  auto dragAround = [&](double from, double to) {
    for (int i = 0; i <= 20; ++i) {
      double at = (from + (to - from) * i / 20) * QORDegreeToRadian;
      DragTo(angle, QORMathPoint(30 * std::cos(at), 30 * std::sin(at), 0), 0);
    }
    return std::exchange(listener.told, 0);
  };
  EXPECT_EQ(dragAround(5, 25), 0);
  EXPECT_EQ(dragAround(25, 100), 1);
  EXPECT_EQ(dragAround(100, 170), 0);
  EXPECT_EQ(Rep(angle).GetCache().GetType()->ToString(Rep(angle).GetCache()), "150deg");
  EXPECT_EQ(QORICst_var(angle)->ReadStatus(), CstStatus_True);  // the lines lie as they did
}

// Whoever drags a dimension line or its text finds it under the mouse, and what he dragged before stays where it was.
TEST_F(Dimensions, StayUnderTheMouse) {
  Draw("line 0 0 100 0 line 0 30 80 50 circle 150 0 20 arc 150 80 30 0 120 point 40 -50");
  const std::vector<Feature> constraints = {Tie("Length", "2DLine.1"), Tie("Distance", "2DPoint.1", "2DLine.1"),
                                            Tie("Angle", "2DLine.1", "2DLine.2"), Tie("Radius", "2DCircle.1"),
                                            Tie("Radius", "2DCircle.2")};
  std::mt19937 random(7);
  std::uniform_real_distribution<double> place(-90, 90);
  for (int i = 0; i < 100; ++i) {
    std::size_t which = random() % constraints.size();
    const Feature& constraint = constraints[which];
    bool isText = random() % 2;
    QORMathPoint to(place(random), place(random), 0);
    if (which > 2) to = to + QORMathVector(150, 0, 0);
    QORDimMath before = Geometry(constraint);
    DragTo(constraint, to, isText ? QORDim_LineGP::TextPart : 0);
    const QORDimMath& after = Geometry(constraint);
    SCOPED_TRACE(testing::Message() << "drag " << i << " of constraint " << which << (isText ? ", text" : ", line"));
    if (which < 2) {
      QORMathLine line(after.firstLineEnd, after.secondLineEnd);
      if (isText) {
        EXPECT_LT(after.callout.DistanceTo(to), 1e-6);
        EXPECT_LT(line.DistanceTo(before.firstLineEnd), 1e-6);
      } else {
        EXPECT_LT(line.DistanceTo(to), 1e-6);
      }
    } else if (which == 2) {
      double radius = after.centre.DistanceTo(after.firstLineEnd);
      if (isText)
        EXPECT_LT(after.callout.DistanceTo(to), 1e-6);
      else
        EXPECT_NEAR(radius, after.centre.DistanceTo(to), 1e-6);
    } else if (which == 3 && !isText) {
      EXPECT_LT(QORMathLine(after.centre, after.firstLineEnd).DistanceTo(to), 1e-6);
    }
  }
}

TEST_F(Dimensions, InSpaceStayUnderTheMouseToo) {
  EXPECT_EQ(Play("view corner\nstart Sketch \"XY rectangle 0 0 100 60\"\nstart Pad \"Sketch.1 20\"\n"
                 "start Line \"0 0 60 100 0 100\"\nstart Line \"10 20 60 100 80 60\""),
            "");
  for (const Feature& constraint : {Tie("Distance", "Pad.1:Bottom", "Pad.1:Top"), Tie("Distance", "Line.1", "Line.2"),
                                    Tie("Distance", "Line.2", "Pad.1:Top"), Tie("Length", "Line.1")}) {
    QORMathPoint to = QORMathPlane(Geometry(constraint).centre, Geometry(constraint).axis).EvalPoint(40, -25);
    DragTo(constraint, to, 0);
    const QORDimMath& geometry = Geometry(constraint);
    EXPECT_LT(QORMathLine(geometry.firstLineEnd, geometry.secondLineEnd).DistanceTo(to), 1e-6) << constraint->GetName();
    DragTo(constraint, geometry.centre, QORDim_LineGP::TextPart);
    EXPECT_LT(Geometry(constraint).callout.DistanceTo(Geometry(constraint).centre), 1e-6) << constraint->GetName();

    // Scripts move it without a mouse.
    qor::Turn::Get().Input([&] { QORIDimCst_var(constraint)->MoveTo(&to, QORDim_LineGP::TextPart); });
    Play("idle");
    EXPECT_LT(Geometry(constraint).callout.DistanceTo(to), 1e-6) << constraint->GetName();
  }
}

// The radius of a cylinder counts from its axis, whichever line was picked first.
TEST_F(Dimensions, OfCylindersBeginAtTheAxis) {
  Draw("line 0 20 100 20 axis 0 0 100 0");
  Feature type =
      FindStartUp("QORICstData", QORCstVal_Type_CylinderRadius, QORCstVal_Type_CylinderRadius, model.container);
  QORListValQORISpecObject_var lines = qor::DescendantsOf(model.Find("Sketch.1"), "QORI2DGeomReport");
  for (auto [first, second] : {std::pair(1, 2), {2, 1}}) {
    QORICst_var radius;
    qor::Turn::Get().Input([&] {
      radius = QORICstFactory_var(model.container)
                   ->CreateUserConstraint(type, lines[first], lines[second], 20, QORCstVal_Mode_Measured);
    });
    ASSERT_TRUE(radius);
    QORDimMath geometry = QORIDimCst_var(radius)->GetDimMath();
    EXPECT_NEAR(geometry.firstPoint.GetY(), 0, 1e-9);
    EXPECT_NEAR(geometry.secondPoint.GetY(), 20, 1e-9);
  }
}

TEST_F(Dimensions, AreShownAnewAfterADragOfTheirProduct) {
  auto tell = [](auto notice) { QORPrdGetRootEventDispatcher()->DispatchCallbacks(notice.ClassName(), &notice); };
  tell(QORPrdBeginDragNotification(nullptr));
  EXPECT_TRUE(QORCstDimRep::IsBatch());
  tell(QORPrdEndDragNotification(nullptr));
  EXPECT_FALSE(QORCstDimRep::IsBatch());
}

// Whatever happens to a sketch, undone or not, its dimensions show how it is now, and only while somebody works in it.
TEST_F(Dimensions, ShowTheSketchAsItIs) {
  Draw("rectangle 0 0 100 60 circle 50 30 10 point 20 20");
  const std::array<const char*, 3> kinds[] = {{"Length", "2DLine.1", ""},
                                              {"Length", "2DLine.2", ""},
                                              {"Radius", "2DCircle.1", ""},
                                              {"Angle", "2DLine.1", "2DLine.2"},
                                              {"Distance", "2DPoint.1", "2DLine.1"},
                                              {"Horizontal", "2DLine.1", ""}};
  std::mt19937 random(11);
  std::uniform_real_distribution<double> place(-50, 150);
  auto constraints = [&] { return model.container->ListMembers("QORIDimCst"); };
  bool isInside = true;
  int compared = 0;
  for (int i = 0; i < 120; ++i) {
    auto all = constraints();
    Feature one = all.Size() ? Feature(all[1 + int(random() % unsigned(all.Size()))]) : nullptr;
    int action = int(random() % 8);
    std::string done = std::to_string(action);
    if (action < 2) {
      auto& [type, first, second] = kinds[random() % std::size(kinds)];
      done = std::string("constrain ") + type + " " + first;
      Tie(type, first, second);
    } else if (action == 2 && one && isInside && QORIDimCst_var(one)->GetDimensionStyle()) {
      DragTo(one, QORMathPoint(place(random), place(random), 0), random() % 2 ? QORDim_LineGP::TextPart : 0);
    } else if (action == 3 && one) {
      if (QORICkeParm_var value = QORIDimCst_var(one)->GetValue())
        qor::Turn::Get().Input([&] { QORICst_var(one)->SetRealValue(QORICst_var(one)->GetRealValue() * 1.1); });
    } else if (action == 4) {
      Play("undo");
    } else if (action == 5) {
      Play("redo");
    } else if (action == 6 && one) {
      qor::Turn::Get().Input([&] { one->GetFather()->Remove(one); });
    } else if (action == 7) {
      isInside = !isInside;
      Play(isInside ? "doubleclick Part\\PartBody\\Sketch.1" : "doubleclick Part");
    }
    Play("idle");
    QORVisManager::GetVisManager()->Commit();
    SCOPED_TRACE("step " + std::to_string(i) + ": " + done);
    for (const Feature constraint : constraints()) {
      QORIDimCst_var dimension = constraint;
      auto* rep = dynamic_cast<QOR3DDimRep*>(QORI3DGeoVisu_var(constraint)->GiveRep());
      bool isShown = rep && std::ranges::any_of(rep->GetParents(), [](QORRep* one) { return !one->IsDestroyed(); });
      EXPECT_EQ(isShown, isInside) << constraint->GetName();
      if (!isShown || !rep->GetLine()) continue;
      ++compared;
      QORCstDimCache fresh(dimension);
      fresh.GetType()->EvaluatePosition(fresh);
      EXPECT_LT(fresh.GetGeometry().callout.DistanceTo(rep->GetCache().GetGeometry().callout), 1e-6);
      auto* line = dynamic_cast<const DimTextLine*>(rep->GetLine());
      EXPECT_TRUE(!line || line->GetText() == fresh.GetType()->ToString(fresh));
    }
    if (HasFailure()) return;
  }
  EXPECT_GT(compared, 100);
}

// Developers are told why a dimension stays empty, unless they have enough of it.
TEST_F(Dimensions, TellWhyTheyFail) {
  Draw("line 0 0 100 0");
  Feature length = Tie("Length", "2DLine.1");
  length->GetAttribute("elts")->SetSpecObject(nullptr, 1);
  auto build = [&] { qor::Take(QORCstDimRep::Build(length, QORCstDimRep::Draggable)); };
  build();
  EXPECT_EQ(Read("panel"), "");
  QORPutEnv("QORDevelopment=1");
  QORPutEnv("CstNotif=1");
  build();
  EXPECT_EQ(Read("panel"), "QOR3DDimError");
  EXPECT_THAT(Read("lines QOR3DDimError/The_error_description"),
              testing::StartsWith("step | positionning\nexception | Assertion Failed.\nconstraint type | Length\n"));
  EXPECT_EQ(Play("check Dont_show_this_popup_next_time 1\npress QOR3DDimError/Cancel"), "");
  build();
  EXPECT_EQ(Read("panel"), "");
  QORPutEnv("CstNotif=");
  QORPutEnv("QORDevelopment=");
}

TEST(DimensionGeometry, DefaultOffsetsGrowInSteps) {
  for (auto [size, offset] : {std::pair(0., 0.),
                              {0.02, -0.005},
                              {-0.02, 0.005},
                              {0.005, -0.0025},
                              {0.01, -0.005},
                              {50., -10.935},
                              {60., -10.935},
                              {70., -32.805}})
    EXPECT_NEAR(qor::GetDefaultOffset(size), offset, 1e-12) << size;
}

// Of a line from (0, 0) to (100, 0).
TEST_F(Dimensions, EndOnTheElement) {
  Draw("line 0 0 100 0 circle 0 40 10 point 5 5");
  auto element = [&](const char* name) -> QORIDimElementExtension_var {
    for (const Feature feature : model.container->ListMembers("QORI2DGeomReport"))
      if (feature->GetAttribute("ReportName")->GetString() == name) return feature;
    return nullptr;
  };
  const QORMathPoint beyond(130, 20, 0), elsewhere(1, 2, 3);
  EXPECT_EQ(element("r1")->AdjustPoint(beyond, elsewhere), QORMathPoint(100, 0, 0));
  EXPECT_EQ(element("r2")->AdjustPoint(beyond, elsewhere), beyond);
  EXPECT_EQ(element("r3")->AdjustPoint(beyond, elsewhere), beyond);
  QORDimMath geometry;
  geometry.firstPoint = beyond;
  geometry.secondPoint = QORMathPoint(50, 20, 0);
  for (auto [name, index, expected] : {std::tuple("r1", 0, 1), {"r1", 1, 0}, {"r2", 0, 0}, {"r3", 0, 0}}) {
    int count = -1;
    std::unique_ptr<QORGraphicPrimitive*[]> made(element(name)->GetExtensionPrimitives(geometry, index, count));
    EXPECT_EQ(count, expected) << name << index;
    for (int i = 0; i < count; ++i) {
      double x1, x2, y1, y2, z1, z2;
      made[std::size_t(i)]->GetBox().GetExtremities(x1, x2, y1, y2, z1, z2);
      EXPECT_EQ((std::vector{x1, x2, y1, y2, z1, z2}), (std::vector<double>{100, 130, 0, 0, 0, 0}));
      made[std::size_t(i)]->Release();
    }
  }
}

// Icons are dark on light. They are drawn light with a dark edge, or in the colour of their constraint.
TEST(DimensionIcons, AreWorkedOverOnce) {
  QORGPIconAttributes plain, green;
  green.SetColor(0, 217, 0);
  const QORPixelImage *image = plain.Get("Collapse"), *coloured = green.Get("Collapse");
  ASSERT_TRUE(image && coloured);
  EXPECT_EQ(plain.Get("Collapse"), image);
  EXPECT_EQ(image->GetPixel(0, 0)[3], 0);
  int drawn = 0;
  for (int y = 0; y < image->GetHeight(); ++y)
    for (int x = 0; x < image->GetWidth(); ++x) {
      const unsigned char *light = image->GetPixel(x, y), *tinted = coloured->GetPixel(x, y);
      if (!light[3] || !light[0]) continue;
      ++drawn;
      EXPECT_EQ(light[0], 255);
      EXPECT_NEAR(tinted[1], 217, 2);
      EXPECT_EQ(tinted[0], 0);
    }
  EXPECT_GT(drawn, 20);
  EXPECT_EQ(TextOfError<QORMfErrAssertFailed>([&] { plain.Get("no such icon"); }), "iconPathName != NULL");
}
}  // namespace
