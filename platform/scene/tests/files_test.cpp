// Pictures and representations come back from their files as they were.
#include <sys/resource.h>

#include <fstream>

#include "scene/QOR3DBagRep.h"
#include "scene/QOR3DViewpoint.h"
#include "scene/QORI3DGeoVisu.h"
#include "scene/QORSurfacicRep.h"
#include "scene/View.h"
#include "scene/rep_files.h"
#include "scene/tests/Solid.h"
#include "scene/viewers/QORPrint3DRepImage.h"
#include "system/files.h"

static bool SamePixels(const QORPixelImage& a, const QORPixelImage& b) {
  if (a.GetWidth() != b.GetWidth() || a.GetHeight() != b.GetHeight()) return false;
  for (int y = 0; y < a.GetHeight(); ++y)
    for (int x = 0; x < a.GetWidth(); ++x)
      if (!std::equal(a.GetPixel(x, y), a.GetPixel(x, y) + 3, b.GetPixel(x, y))) return false;
  return true;
}

TEST_F(SolidTest, PicturesAreReadAsTheyWereWritten) {
  std::unique_ptr<QORPixelImage> part(viewer.GetSupport()->GrabPixelImage(100, 50, 333, 200));  // rows need padding
  ASSERT_TRUE(SamePixels(*part, *std::unique_ptr<QORPixelImage>(viewer.GetImage().Extract(100, 50, 333, 200))));
  for (std::string name : {"picture.bmp", "picture.png"}) {
    std::string file = testing::TempDir() + name;
    ASSERT_TRUE(part->WriteToFile(file.c_str()));
    std::unique_ptr<QORPixelImage> read(QORPixelImage::CreateFromFile(file.c_str()));
    ASSERT_TRUE(read) << name;
    EXPECT_TRUE(SamePixels(*part, *read)) << name;

    std::string bytes = qor::ReadFile(file.c_str());
    std::ofstream(file, std::ios::binary) << bytes.substr(0, bytes.size() / 2);
    EXPECT_FALSE(std::unique_ptr<QORPixelImage>(QORPixelImage::CreateFromFile(file.c_str()))) << name;
  }
  EXPECT_FALSE(QORPixelImage::CreateFromFile("/no/such/picture.bmp"));
}

// A header that claims 11000 pixels by 11000, and nothing behind it.
TEST(Pictures, GetNoMoreMemoryThanTheirFileCanFill) {
  const unsigned char bytes[] = {137, 80, 78,  71, 13,  10, 26, 10, 0,   0,  0,  13, 73,  72, 68,
                                 82,  0,  0,   42, 248, 0,  0,  42, 248, 8,  2,  0,  0,   0,  65,
                                 77,  13, 221, 0,  0,   0,  0,  73, 68,  65, 84, 53, 175, 6,  30};
  std::string file = testing::TempDir() + "huge.png";
  std::ofstream(file, std::ios::binary).write(reinterpret_cast<const char*>(bytes), sizeof bytes);
  auto mostUsed = [] {
    rusage usage;
    getrusage(RUSAGE_SELF, &usage);
    return usage.ru_maxrss / 1024;
  };
  long before = mostUsed();
  EXPECT_FALSE(QORPixelImage::CreateFromFile(file.c_str()));
  EXPECT_LT(mostUsed(), before + 100);
}

TEST_F(SolidTest, RepresentationsAreReadAsTheyWereWritten) {
  auto render = [&](QORRep* rep) {
    QORPrint3DRepImage print(rep, 320, 240);
    *print.GetViewpoint() = *viewer.GetMain3DViewpoint();
    print.GetViewpoint()->SetZoom(print.GetViewpoint()->GetZoom() / 2);
    return std::unique_ptr<QORPixelImage>(print.RenderFormat(QORPixelImage::RGB));
  };
  auto bag = qor::Take(new QOR3DBagRep), inner = qor::Take(new QOR3DBagRep);
  QORRep* rep = QORI3DGeoVisu_var(solid)->GetRep();
  inner->SetMatrix(QOR4x4Matrix(QORMathVectorf(0, 0, 0.7f), QORMathPointf(30, 20, 10)));
  inner->AddChild(rep);
  bag->AddChild(inner);
  auto before = render(bag);

  std::string file = testing::TempDir() + "solid";
  ASSERT_EQ(QORWriteFgr(bag, (file + ".fgr").c_str()), 0);
  QORRep_var read = qor::Take(QORReadFgr((file + ".fgr").c_str()));
  ASSERT_TRUE(read);
  EXPECT_EQ(read->GetChildren().size(), 1u);
  EXPECT_TRUE(SamePixels(*before, *render(read)));

  QORRep* all[] = {bag};
  ASSERT_EQ(QORWriteVrml(all, 1, &viewer, (file + ".wrl").c_str()), 0);
  read = qor::Take(QORReadVrml((file + ".wrl").c_str()));
  ASSERT_TRUE(read);
  auto after = render(read);
  int different = 0;  // numbers are rounded
  for (int y = 0; y < 240; ++y)
    for (int x = 0; x < 320; ++x) different += std::abs(before->GetPixel(x, y)[0] - after->GetPixel(x, y)[0]) > 8;
  EXPECT_LT(different, 200);

  std::ofstream(file + ".wrl") << R"(#VRML V2.0 utf8
    WorldInfo { title "} \"Transform\" # 2" } Shape { geometry IndexedFaceSet {
    coord Coordinate { point [ 0 0 0, 1 0 0, 0 1 0 ] } coordIndex [ 0 1 2 -1 ] } })";
  read = qor::Take(QORReadVrml((file + ".wrl").c_str()));
  ASSERT_TRUE(read);
  EXPECT_FALSE(read->GetBox().IsEmpty()) << "texts hold any signs";

  std::string bytes = qor::ReadFile((file + ".fgr").c_str());
  for (std::size_t length : {std::size_t(0), std::size_t(5), bytes.size() / 2, bytes.size() - 1}) {
    std::ofstream(file + ".fgr", std::ios::binary) << bytes.substr(0, length);
    EXPECT_FALSE(QORReadFgr((file + ".fgr").c_str())) << length;
  }
}

// They write fields in any order, some that mean nothing here, and faces with corners that point inwards or without
// normals.
TEST(Vrml, OfOtherProgramsIsSeenAsMeant) {
  std::string file = testing::TempDir() + "other.wrl", header = "#VRML V2.0 utf8\n";
  const std::string square = " coord Coordinate { point [ 0 0 0, 30 0 0, 30 20 0, 0 20 0 ] } ";
  const std::string step = " coord Coordinate { point [ 0 0 -9, 30 0 -9, 30 0 0, 0 0 0, 30 20 0, 0 20 0 ] } ";
  const std::string roof = " coord Coordinate { point [ 0 0 0, 10 0 2, 10 20 2, 0 20 0, 20 0 0, 20 20 0 ] } ";
  constexpr int lit = 223, fromTheSide = 157, aslant = 208, nothing = 255;

  const struct {
    std::string geometry, behind;
    float x, y;
    int red;
  } cases[] = {
      {square + "texCoord TextureCoordinate { point [ 0 0, 1 0, 1 1, 0 1 ] } coordIndex [ 0 1 2 3 -1 ]", "", 15, 10,
       lit},
      {"coordIndex [ 0 1 2 3 ]" + square,
       "appearance DEF Sky Appearance { material Material { diffuseColor 0 0 1 emissiveColor 1 1 1 } }", 15, 10, 0},
      {"convex FALSE coord Coordinate { point [ 30 0 0, 30 10 0, 10 10 0, 10 30 0, 0 30 0, 0 0 0 ] } "
       "coordIndex [ 0 1 2 3 4 5 -1 ]",
       "", 13, 13, nothing},
      {step + "coordIndex [ 0 1 2 3 -1 3 2 4 5 -1 ]", "", 15, 10, lit},
      {square +
           "normalPerVertex FALSE normal Normal { vector [ 0 0 1, 0 1 0 ] } normalIndex [ 1 ] coordIndex [ 0 1 2 3 ]",
       "", 15, 10, fromTheSide},
      {roof + "coordIndex [ 0 1 2 3 -1 1 4 5 2 -1 ]", "", 10.5f, 10, aslant},
      {roof + "coordIndex [ 0 1 2 3 -1 1 4 5 2 -1 ] creaseAngle 0.5", "", 10.5f, 10, lit},
  };

  for (auto& [geometry, behind, x, y, red] : cases) {
    std::ofstream(file) << header << "Shape { geometry IndexedFaceSet { " << geometry << " } " << behind << " }";
    QORRep_var read = qor::Take(QORReadVrml(file.c_str()));
    ASSERT_TRUE(read) << geometry;
    QORPrint3DRepImage print(read, 640, 480);  // from above
    const qor::View view = print.GetViewpoint()->GetView(640, 480);
    const QORMathPointf pixel = view.ToPicture(view.ToEye({x, y, 0}));
    std::unique_ptr<QORPixelImage> image(print.RenderFormat(QORPixelImage::RGB));
    EXPECT_NEAR(image->GetPixel(int(pixel.x), int(pixel.y))[0], red, 2) << geometry;
  }

  std::ofstream out(file);
  out << header;
  for (int i = 0; i < 100000; ++i) out << "Group { children [ ";
  out.close();
  EXPECT_FALSE(QORReadVrml(file.c_str())) << "nobody nests that deep";
}

TEST_F(SolidTest, LevelsHaveFewerTrianglesWithinTheSag) {
  auto* rep = dynamic_cast<QORSurfacicRep*>(QORI3DGeoVisu_var(solid)->GetRep());
  QORLodGeometry all = rep->GroupFaces();
  const float ratios[] = {0.001f, 0.5f, 0.75f};
  int count = 3;
  float* sags;
  QORLodGeometry* levels;
  ASSERT_EQ(MakeLods(all, &count, ratios, 0.2f, 1, sags, levels), 1);
  ASSERT_GE(count, 2);
  EXPECT_EQ(levels[0].triangles, all.triangles) << "a plain list comes back";
  EXPECT_LE(levels[1].triangleCount, all.triangleCount / 2 + 1);
  EXPECT_GT(sags[1], sags[0]);
  EXPECT_LT(sags[1], 12);
  ClearLods(count, sags, levels);
  count = 1;
  EXPECT_EQ(MakeLods({}, &count, ratios, 0, 0, sags, levels), 0);
  EXPECT_EQ(count, 0);
}
