// What is seen of a solid, and what is picked there.
#include <cmath>
#include <map>

#include "commands/selection/QORHSO.h"
#include "features/notices/graphic_properties.h"
#include "features/notices/notices.h"
#include "geometry/QORBodyMesh.h"
#include "scene/Picked.h"
#include "scene/QOR3DAnnotationTextGP.h"
#include "scene/QOR3DCustomRep.h"
#include "scene/QOR3DFaceGP.h"
#include "scene/QOR3DFixedArrowGP.h"
#include "scene/QOR3DMarkerGP.h"
#include "scene/QOR3DPolylineGP.h"
#include "scene/QOR3DViewpoint.h"
#include "scene/QORI3DGeoVisu.h"
#include "scene/displays/QORVisManager.h"
#include "scene/tests/Solid.h"

namespace {
using Pixel = std::pair<float, float>;

struct PictureTest : SolidTest, testing::WithParamInterface<int> {
  PictureTest() {
    viewer.GetMain3DViewpoint()->SetProjectionType(GetParam());
    viewer.Reframe();
    mesh = GetBodyMesh(solid, 0.2, M_PI / 12);
    view = viewer.GetMain3DViewpoint()->GetView(640, 480);
  }

  Pixel Project(const QORMathPoint& p) const {
    QORMathPointf there = view.ToPicture(view.ToEye(QORMathPointf(p)));
    return {there.x, there.y};
  }

  // The nearest of the six sides, unless the ray passes through the hole there, and the wall of the hole.
  QORMathPoint Meet(float x, float y, bool& met) const {
    QORMathPointf from;
    QORMathVectorf along;
    view.GetRay(x, y, from, along);
    const double o[] = {from.x, from.y, from.z}, d[] = {along.x, along.y, along.z}, size[] = {60, 40, 20};
    double nearest = 1e9;
    auto at = [&](double t, int axis) { return o[axis] + t * d[axis]; };
    for (int axis = 0; axis < 3; ++axis)
      for (double side : {0., size[axis]}) {
        double t = (side - o[axis]) / d[axis];
        bool inside = std::hypot(at(t, 0) - 30, at(t, 1) - 20) > 10 || axis < 2;
        for (int other = 0; other < 3; ++other)
          inside &= other == axis || (at(t, other) > 0 && at(t, other) < size[other]);
        if (inside && t < nearest) nearest = t;
      }
    double a = d[0] * d[0] + d[1] * d[1], b = (o[0] - 30) * d[0] + (o[1] - 20) * d[1];
    double c = (o[0] - 30) * (o[0] - 30) + (o[1] - 20) * (o[1] - 20) - 100, root = b * b - a * c;
    for (double sign : {-1., 1.})
      if (double t = (-b + sign * std::sqrt(root)) / a; root > 0 && t < nearest && at(t, 2) > 0 && at(t, 2) < 20)
        nearest = t;
    met = nearest < 1e9;
    return {at(nearest, 0), at(nearest, 1), at(nearest, 2)};
  }

  std::shared_ptr<const QORBodyMesh> mesh;
  qor::View view;
};

double Distance(Pixel p, Pixel a, Pixel b) {
  double dx = b.first - a.first, dy = b.second - a.second, length = dx * dx + dy * dy;
  double share = length ? ((p.first - a.first) * dx + (p.second - a.second) * dy) / length : 0;
  share = std::clamp(share, 0., 1.);
  return std::hypot(a.first + share * dx - p.first, a.second + share * dy - p.second);
}
}  // namespace

// What a pick gives is where the ray meets the solid, and its cell lies there.
TEST_P(PictureTest, PicksMeetTheGeometry) {
  int found[3] = {}, empty = 0;
  for (int row = 5; row < 480; row += 7)
    for (int column = 5; column < 640; column += 7) {
      Pixel pixel(column + 0.5f, row + 0.5f);
      qor::Picked picked = viewer.Pick(pixel.first, pixel.second);
      bool met;
      QORMathPoint expected = Meet(pixel.first, pixel.second, met);
      SCOPED_TRACE(testing::Message() << "pixel " << column << ", " << row);
      double toEdge = 1e9;
      for (auto& [edge, drawn] : mesh->edges)
        for (std::size_t i = 1; i < drawn->points.size(); ++i)
          toEdge = std::min(toEdge, Distance(pixel, Project(drawn->points[i - 1]), Project(drawn->points[i])));
      if (!picked.path) {
        ++empty;
        EXPECT_TRUE(!met || toEdge < 2);
        continue;
      }
      QORCell_var cell(picked.path->GetLeafElement());
      ASSERT_TRUE(cell);
      ++found[cell->GetDimension()];
      if (cell->GetDimension() == 2) {
        EXPECT_TRUE(met);
        EXPECT_LT(picked.point.DistanceTo(expected), 0.3);  // the wall of the hole is drawn with flat faces
        continue;
      }
      double nearest = 1e9;  // in pixels
      for (auto& [edge, drawn] : mesh->edges)
        for (std::size_t i = 1; edge == cell && i < drawn->points.size(); ++i)
          nearest = std::min(nearest, Distance(pixel, Project(drawn->points[i - 1]), Project(drawn->points[i])));
      for (auto& vertex : mesh->vertices)
        if (vertex.cell == cell)
          nearest = std::min(nearest, Distance(pixel, Project(vertex.point), Project(vertex.point)));
      EXPECT_LT(nearest, 4.5);
    }
  EXPECT_GT(found[2], 1500);
  EXPECT_GT(found[1], 50);
  EXPECT_GT(empty, 500);
  for (auto& vertex : mesh->vertices)
    if (vertex.point.GetX() == 60 && vertex.point.GetZ() == 20) {
      Pixel there = Project(vertex.point);
      EXPECT_EQ(QORCell_var(viewer.Pick(there.first + 1, there.second).path->GetLeafElement()), vertex.cell);
    }
}

INSTANTIATE_TEST_SUITE_P(Projections, PictureTest, testing::Values(0, 1));

TEST_F(SolidTest, SolidIsShadedWithBlackEdgesAndHiddenOnesHidden) {
  viewer.GetImage().WriteToFile((testing::TempDir() + "solid.png").c_str());
  qor::View view = viewer.GetMain3DViewpoint()->GetView(640, 480);
  auto at = [&](float x, float y, float z) {
    QORMathPointf there = view.ToPicture(view.ToEye({x, y, z}));
    return ColorAt(there.x, there.y);
  };
  const std::array<int, 3> black{0, 0, 0}, behind{128, 128, 128};
  EXPECT_EQ(at(60, 40, 10), black) << "a vertical edge in front";
  EXPECT_EQ(at(30, 40, 20), black);
  EXPECT_NE(at(30, 0, 0), black) << "an edge on the back";
  EXPECT_GT(at(50, 10, 20)[0], at(60, 20, 10)[0]) << "light comes from above";
  EXPECT_GT(at(60, 20, 10)[0], 60);
  EXPECT_EQ(ColorAt(2, 2), behind);
  // Rows run from the bottom: the corner that is highest in space lies in the upper half.
  QORMathPointf top = view.ToPicture(view.ToEye({0, 0, 20})), bottom = view.ToPicture(view.ToEye({60, 40, 0}));
  EXPECT_GT(top.y, 240);
  EXPECT_LT(bottom.y, 240);
}

// A red and a green sheet cross over the solid, each with a white line on it.
TEST_F(SolidTest, TransparentFacesCoverWhatLiesBehindThemInAnyOrder) {
  viewer.GetMain3DViewpoint()->SetSightDirection({0, 0, -1});
  viewer.GetMain3DViewpoint()->SetUpDirection({0, 1, 0});
  viewer.Reframe();
  qor::View view = viewer.GetMain3DViewpoint()->GetView(640, 480);
  auto at = [&](float x, float y) {
    QORMathPointf there = view.ToPicture(view.ToEye({x, y, 40}));
    return ColorAt(there.x, there.y);
  };
  auto draw = [&](int opacity, std::initializer_list<bool> order) {
    auto sheets = qor::Take(new QOR3DCustomRep);
    for (bool isRed : order) {
      float left = isRed ? 30 : 50, right = 80 - left;
      QORGraphicAttributeSet set;
      set.SetColorRGBA(isRed ? 255 : 0, isRed ? 0 : 255, 0);
      set.SetOpacity(opacity);
      std::vector<QORMathPointf> corners{{0, 0, left}, {60, 0, right}, {60, 40, right}, {0, 40, left}};
      sheets->AddGP(qor::Take(new QOR3DFaceGP(corners, {{0, 0, 1}}, {0, 1, 2, 0, 2, 3})), set);
      sheets->AddGP(qor::Take(new QOR3DPolylineGP({{0, 10, left}, {60, 10, right}})), {});
    }
    viewer.AddRep(sheets);
    auto colors = std::array{at(10, 30), at(50, 30), at(10, 10), at(50, 10)};
    viewer.RemoveRep(sheets);
    return colors;
  };
  for (int opacity : {254, 100}) {
    auto [left, right, leftLine, rightLine] = draw(opacity, {true, false});
    EXPECT_EQ(draw(opacity, {false, true}), (std::array{left, right, leftLine, rightLine})) << opacity;
    EXPECT_GT(left[1], left[0]) << "the green one is nearer";
    EXPECT_GT(right[0], right[1]);
    EXPECT_EQ(leftLine, (std::array{255, 255, 255}));
    EXPECT_EQ(rightLine, leftLine);
  }
}

// As where two bodies touch: a red and a green sheet in one place, each made of other triangles.
TEST_F(SolidTest, TransparentFacesInOnePlaceLookEven) {
  auto sheets = qor::Take(new QOR3DCustomRep);
  for (bool isRed : {true, false}) {
    QORGraphicAttributeSet set;
    set.SetColorRGBA(isRed ? 255 : 0, isRed ? 0 : 255, 0);
    set.SetOpacity(200);
    std::vector<QORMathPointf> corners;
    const float size = isRed ? 70.f : 90.f;
    for (auto [x, y] : {std::pair(-10.f, -10.f), {size, -10.f}, {size, size}, {-10.f, size}})
      corners.push_back({x, y, 40 + 0.3f * x + 0.7f * y});
    sheets->AddGP(qor::Take(new QOR3DFaceGP(corners, {{0, 0, 1}}, {0, 1, 2, 0, 2, 3})), set);
  }
  viewer.AddRep(sheets);
  viewer.Reframe();
  qor::View view = viewer.GetMain3DViewpoint()->GetView(640, 480);
  int reddish = 0;
  for (float x = 1; x < 60; ++x)
    for (float y = 1; y < 40; ++y) {
      QORMathPointf there = view.ToPicture(view.ToEye({x, y, 40 + 0.3f * x + 0.7f * y}));
      auto color = ColorAt(there.x, there.y);
      reddish += color[0] > color[1];
    }
  EXPECT_EQ(reddish, 0);
}

TEST_F(SolidTest, PickedFaceTakesItsOwnColorAndTheHighlight) {
  qor::View view = viewer.GetMain3DViewpoint()->GetView(640, 480);
  QORMathPointf top = view.ToPicture(view.ToEye({50, 10, 20})), side = view.ToPicture(view.ToEye({60, 20, 10}));
  qor::Picked picked = viewer.Pick(top.x, top.y);
  ASSERT_TRUE(picked.path);
  QORFace_var face(picked.path->GetLeafElement());
  ASSERT_TRUE(face);
  EXPECT_NEAR(picked.normal.GetZ(), 1, 1e-6);
  EXPECT_NEAR(picked.point.GetZ(), 20, 1e-3);
  QORGraphicElementIntersection_var place = qor::Take(picked.path->Search(QORGraphicElementIntersection::ClassId()));
  ASSERT_TRUE(place);
  EXPECT_EQ(place->GetIntersection(), picked.point);

  auto sideBefore = ColorAt(side.x, side.y);
  QORIMeshGraphicProperties_var look = qor::Take(qor::Unknown(new QORMeshGraphicAttribut));
  look->SetColor(0, 255, 0);
  QORModifyAttribut notice(solid, look, IID_QORIMeshGraphicProperties, 0, QORPathElement(face));
  EXPECT_EQ(QORI3DGeoVisu_var(solid)->ModifyRep(notice), 1);
  auto colored = ColorAt(top.x, top.y);
  EXPECT_EQ(colored[0], 0);
  EXPECT_GT(colored[1], 100);
  EXPECT_EQ(ColorAt(side.x, side.y), sideBefore);

  auto highlighted = qor::Take(new QORHSO);
  QORVisManager::GetVisManager()->AttachHSOTo(highlighted, viewer.GetMain3DViewpoint());
  highlighted->AddElement(picked.path);
  auto orange = ColorAt(top.x, top.y);
  EXPECT_GT(orange[0], 2 * orange[1]);
  EXPECT_EQ(orange[2], 0);
  EXPECT_EQ(ColorAt(side.x, side.y), sideBefore);
  highlighted->Empty();
  EXPECT_EQ(ColorAt(top.x, top.y), colored);
}

TEST_F(SolidTest, ReframeFillsTheViewerAndTellsOnlyOfChanges) {
  struct Listener : QOREventSubscriber {
    void Count(const char*, void*, QORNotification*, void*, long) { ++count; }

    int count = 0;
  } listener;

  QOR3DViewpoint* space = viewer.GetMain3DViewpoint();
  listener.AddCallback(qor::Unknown(space), QORViewpoint::VIEWPOINT_MODIFIED, &Listener::Count);
  viewer.Reframe();
  EXPECT_EQ(listener.count, 0) << "it was framed already";
  for (int projection : {QOR3DViewpoint::Perspective, QOR3DViewpoint::Parallel}) {
    space->SetProjectionType(projection);
    viewer.ShiftView(300, -200);
    viewer.ZoomView(0.2f);
    listener.count = 0;
    viewer.Reframe();
    EXPECT_EQ(listener.count, 1);
    qor::View view = space->GetView(640, 480);
    float widest = 0;
    for (int corner = 0; corner < 8; ++corner) {
      QORMathPointf p(corner & 1 ? 60 : 0, corner & 2 ? 40 : 0, corner & 4 ? 20 : 0),
          there = view.ToPicture(view.ToEye(p));
      EXPECT_TRUE(there.x > 0 && there.x < 640 && there.y > 0 && there.y < 480);
      widest = std::max({widest, std::abs(there.x - 320) / 320, std::abs(there.y - 240) / 240});
    }
    EXPECT_GT(widest, 0.8);
  }
}

// A pixel is a quarter of a millimetre, so three of them take twelve pixels whatever the zoom.
TEST_F(SolidTest, WhatIsMeasuredOnTheScreenKeepsItsSize) {
  struct Arrow : QORDynamicGP {
    void ImmediateDraw(QORRender& render, const QORViewpoint& viewpoint) override {
      float length = 3 * render.GetMMFromModelRatio({30, 20, 40});
      QORMathPointf from(30, 20, 40), to = from + length * viewpoint.GetHorizontalDirection();
      qor::View view = viewpoint.GetView(render.GetWidth(), render.GetHeight());
      pixels = view.ToPicture(view.ToEye(to)).x - view.ToPicture(view.ToEye(from)).x;
    }

    float pixels = 0;
  };

  auto* arrow = new Arrow;
  viewer.AddRep(qor::Take(new QOR3DCustomRep(arrow)));
  for (int projection : {QOR3DViewpoint::Perspective, QOR3DViewpoint::Parallel})
    for (float zoom : {1.f, 3.f, 0.1f}) {
      viewer.GetMain3DViewpoint()->SetProjectionType(projection);
      viewer.ZoomView(zoom);
      viewer.GetImage();
      EXPECT_NEAR(arrow->pixels, 12, 0.01) << projection << ' ' << zoom;
    }
  arrow->Release();
}

// What has no place is not drawn, and the rest of the picture stays as it is.
TEST_F(SolidTest, CoordinatesThatAreNoNumbersDoNoHarm) {
  auto pixels = [this] {
    const QORPixelImage& image = viewer.GetImage();
    return std::vector(image.GetPixels(), image.GetPixel(0, image.GetHeight()));
  };
  for (int projection : {QOR3DViewpoint::Perspective, QOR3DViewpoint::Parallel}) {
    viewer.GetMain3DViewpoint()->SetProjectionType(projection);
    viewer.Reframe();
    auto before = pixels();
    for (float wrong : {std::nanf(""), std::numeric_limits<float>::infinity()})
      for (int axis : {0, 1, 2}) {
        std::vector<QORMathPointf> points{{0, 0, 50}, {60, 0, 50}, {60, 40, 50}};
        (&points[0].x)[axis] = wrong;
        auto rep = qor::Take(new QOR3DCustomRep);
        for (QORGraphicPrimitive* primitive : std::initializer_list<QORGraphicPrimitive*>{
                 new QOR3DPolylineGP({points[0], points[1]}), new QOR3DFaceGP(points, {{0, 0, 1}}, {0, 1, 2}),
                 new QOR3DMarkerGP(points[0], QOR3DMarkerGP::Disc), new QOR3DAnnotationTextGP(points[0], "text")})
          rep->AddGP(qor::Take(primitive), {});
        viewer.AddRep(rep);
        EXPECT_TRUE(pixels() == before) << projection << ' ' << axis << ' ' << wrong;
        viewer.Reframe();
        EXPECT_NE(ColorAt(320, 240), ColorAt(1, 1)) << "out of sight: " << projection << ' ' << axis << ' ' << wrong;
        viewer.RemoveRep(rep);
        viewer.Reframe();
        ASSERT_TRUE(pixels() == before) << "lost: " << projection << ' ' << axis << ' ' << wrong;
      }
  }
}

// Names of materials and values of dimensions have more than the letters of English.
TEST_F(SolidTest, TextsShowEachLetterAsItIs) {
  std::map<std::vector<unsigned char>, std::string> seen;
  for (std::string letter : {"", "\uE000", "?", "o", "ø", "≥", "Ω", "Ж", "é"}) {
    auto rep = qor::Take(new QOR3DCustomRep);
    rep->AddGP(qor::Take(new QOR3DAnnotationTextGP({30, 20, 20}, letter.c_str())), {});
    viewer.AddRep(rep);
    const QORPixelImage& image = viewer.GetImage();
    std::vector pixels(image.GetPixels(), image.GetPixel(0, image.GetHeight()));
    auto [same, isNew] = seen.try_emplace(std::move(pixels), letter);
    EXPECT_TRUE(isNew) << letter << " looks like " << same->second;
    viewer.RemoveRep(rep);
  }
}
