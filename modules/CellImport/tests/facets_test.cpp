// Files of facets become what they show, and those that are damaged are refused.
#include <dlfcn.h>
#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <cstring>
#include <filesystem>
#include <fstream>
#include <random>

#include "CellImport/facets/QORNavInput.h"
#include "CellImport/facets/QORNavMapping.h"
#include "CellImport/facets/readers.h"
#include "features/QORISpecObject.h"
#include "scene/rep_files.h"

namespace {
struct Shown {
  int triangles = 0;
  double area = 0, volume = 0;  // negative when the triangles look inwards
};

Shown Measure(QORRep* bag) {
  Shown all;
  for (QORRep* child : bag->GetChildren()) {
    auto* faces = dynamic_cast<QORSurfacicRep*>(child);
    if (!faces) continue;
    QORLodGeometry geometry = faces->GroupFaces();
    auto at = [&](std::size_t i) { return QORMathPointf(&geometry.vertices[std::size_t(geometry.triangles[i])]); };
    all.triangles += geometry.triangleCount;
    for (std::size_t i = 0; i + 2 < geometry.triangles.size(); i += 3) {
      QORMathVectorf cross = (at(i + 1) - at(i)) ^ (at(i + 2) - at(i));
      all.area += cross.Norm() / 2;
      all.volume += (at(i) - QORMathOf) * cross / 6;
    }
  }
  return all;
}

// The corners of a unit cube, and its sides counterclockwise from outside.
constexpr int corners[8][3] = {{0, 0, 0}, {1, 0, 0}, {1, 1, 0}, {0, 1, 0}, {0, 0, 1}, {1, 0, 1}, {1, 1, 1}, {0, 1, 1}};
constexpr int sides[6][4] = {{0, 3, 2, 1}, {4, 5, 6, 7}, {0, 1, 5, 4}, {2, 3, 7, 6}, {1, 2, 6, 5}, {0, 4, 7, 3}};

std::string Corner(int number) {
  const int* at = corners[number];
  return std::to_string(at[0]) + " " + std::to_string(at[1]) + " " + std::to_string(at[2]) + "\n";
}

std::string Normal(int side) {
  static const char* const normals[] = {"0 0 -1\n", "0 0 1\n", "0 -1 0\n", "0 1 0\n", "1 0 0\n", "-1 0 0\n"};
  return normals[side];
}

// Both triangles of each side, with what stands around their corners.
std::string Facets(const std::string& start, bool cornerNormals) {
  std::string text;
  for (int side = 0; side < 6; ++side)
    for (int half = 0; half < 2; ++half) {
      text += start;
      for (int i = 0; i < (cornerNormals ? 3 : 1); ++i) text += "normal " + Normal(side);
      text += "outer loop\n";
      for (int corner : {0, 1 + half, 2 + half}) text += "vertex " + Corner(sides[side][corner]);
      text += "endloop\nendfacet\n";
    }
  return text;
}

std::string Bytes() {
  std::string bytes = "solid in its header";
  bytes.resize(80);
  std::uint32_t count = 12;
  bytes.append(reinterpret_cast<char*>(&count), 4);
  for (auto& side : sides)
    for (int half = 0; half < 2; ++half) {
      float numbers[12] = {};  // no normal, as often
      for (int i = 0; i < 3; ++i)
        for (int axis = 0; axis < 3; ++axis) numbers[3 * (i + 1) + axis] = float(corners[side[i ? i + half : 0]][axis]);
      bytes.append(reinterpret_cast<char*>(numbers), 48).append(2, '\0');
    }
  return bytes;
}

std::string Obj() {
  std::string text = "# cube\r\nmtllib a.mtl\r\nvn 0 0 1\r\nvt 0 0\r\n";
  for (int i = 0; i < 8; ++i) text += "v " + Corner(i);
  for (auto& side : sides) {
    text += "f";
    for (int corner : side) text += " " + std::to_string(corner + 1) + "/1/1";
    text += "\r\n";
  }
  return text;
}

std::string Byu() {
  std::string text = "title\ntitle\n1 8 6 24 0\n1 6\n";
  for (int i = 0; i < 8; ++i) text += Corner(i).substr(0, 5) + (i % 2 ? "\n" : " ");
  for (auto& side : sides)
    for (int i = 0; i < 4; ++i) text += std::to_string((i == 3 ? -1 : 1) * (side[i] + 1)) + " ";
  return text;
}

using Reader = QORRep* (*)(const char*, int, double);

struct Format {
  const char* name;
  Reader read;
  std::string text;
};

const Format formats[] = {
    {"STL", [](auto... file) -> QORRep* { return QORNavReadSTL(file...); },
     "SOLID cube\n" + Facets("facet ", false) + "endsolid\n"},
    {"binary STL", [](auto... file) -> QORRep* { return QORNavReadSTL(file...); }, Bytes()},
    {"OBJ", [](auto... file) -> QORRep* { return QORNavReadOBJ(file...); }, Obj()},
    {"BYU", [](auto... file) -> QORRep* { return QORNavReadBYU(file...); }, Byu()},
    {"SLP", [](auto... file) -> QORRep* { return QORNavReadSLP(file...); },
     "solid\n" + Facets("facet\n", true) + "endsolid\n"},
    {"IFF", [](auto... file) -> QORRep* { return QORNavReadIFF(file...); },
     "solid cube\nuface 1\nface 1 color 3\n" + Facets("facet ", false) + "endface\nenduface\nendsolid\n"}};

struct FacetFiles : testing::Test {
  FacetFiles() { std::filesystem::create_directories(folder); }

  ~FacetFiles() override { std::filesystem::remove_all(folder); }

  QORRep_var Read(const Format& format, const std::string& text, int flags = 0, double unit = 1) {
    auto path = folder / "cube";
    std::ofstream(path, std::ios::binary) << text;
    return qor::Take(format.read(path.c_str(), flags, unit));
  }

  std::filesystem::path folder = std::filesystem::temp_directory_path() / ("facets" + std::to_string(getpid()));
};
}  // namespace

TEST_F(FacetFiles, OfEachFormatShowACube) {
  for (auto& format : foreign::meshFormats)
    EXPECT_TRUE(std::ranges::any_of(formats, [&](auto& known) { return !strcmp(known.name, format.name); }))
        << "the table above has no cube in a file of " << format.name;
  for (const Format& format : formats)
    for (int flags : {0, int(MergePoints), MergePoints | MakeLevels}) {
      SCOPED_TRACE(std::string(format.name) + " " + std::to_string(flags));
      QORRep_var bag = Read(format, format.text, flags, 2);
      ASSERT_TRUE(bag);
      Shown cube = Measure(bag);
      EXPECT_EQ(cube.triangles, 12);
      EXPECT_NEAR(cube.area, 24, 1e-4);
      EXPECT_NEAR(cube.volume, 8, 1e-4);
    }
}

TEST_F(FacetFiles, OfIffMayHaveSeveralBlocksOfFaces) {
  std::string text = formats[5].text;
  std::size_t start = text.find("uface"), end = text.find("endsolid");
  text.insert(end, text.substr(start, end - start));
  EXPECT_EQ(Measure(Read(formats[5], text)).triangles, 24);
}

TEST_F(FacetFiles, OfObjTellWhichFacesAreLeftOut) {
  testing::internal::CaptureStderr();
  EXPECT_EQ(Measure(Read(formats[2], formats[2].text + "f -3 -2 -1\nf 1 2 9\n")).triangles, 12);
  EXPECT_NE(testing::internal::GetCapturedStderr().find("2 faces left out"), std::string::npos);
}

// Cut short, or with other bytes: the file is read as far as it goes or refused, and nothing worse happens.
TEST_F(FacetFiles, ThatAreDamagedDoNoHarm) {
  std::mt19937 random(11);
  for (const Format& format : formats) {
    for (std::size_t size = 0; size < format.text.size(); size += 7) Read(format, format.text.substr(0, size), 0x1080);
    for (int i = 0; i < 200; ++i) {
      std::string text = format.text;
      for (int changes = 0; changes < 4; ++changes) text[random() % text.size()] = char(random());
      Read(format, text, 0x1080);
    }
  }
  EXPECT_FALSE(Read(formats[3], "a\nb\n1 2000000000 1 2000000000 0\n1 1\n0 0 0 0 0 0\n"));
  std::string longNumber = formats[0].text;
  EXPECT_FALSE(Read(formats[0], longNumber.replace(longNumber.find("vertex ") + 7, 1, std::string(100, '9'))));
}

TEST_F(FacetFiles, PolygonsArePartedWithinTheirOutline) {
  const struct {
    const char* corners;
    int count, triangles;
    double area;
  } polygons[] = {{"0 0 0 2 0 0 2 1 0 1 1 0 1 2 0 0 2 0", 6, 4, 3},
                  {"0 2 0 1 2 0 1 1 0 2 1 0 2 0 0 0 0 0", 6, 4, 3},
                  {"-1 0 0 0 1 0 1 0 0 0 10 0", 4, 2, 9},
                  {"0 0 0 1 0 0 1 1 0 0 1 0", 4, 2, 1},
                  {"0 0 0 1 0 0 2 0 0 1 9 0", 4, 2, 9},
                  {"0 0 0 1 0 0 2 0 0 3 0 0 4 0 0", 5, 0, 0},
                  {"0 0 0 .02 0 0 .02 .02 0 .01 .03 0 0 .02 0", 5, 3, 5e-4}};

  for (auto& polygon : polygons) {
    QORNavMapping mapping;
    QORNavStringInput numbers(polygon.corners);
    std::vector<int> outline;
    for (double at[3]; numbers.Read(at[0]) && numbers.Read(at[1]) && numbers.Read(at[2]);)
      outline.push_back(mapping.AddPoint(at, 0));
    EXPECT_EQ(mapping.AddPolygon({}, polygon.count, outline.data(), nullptr, 1), polygon.triangles) << polygon.corners;
    int count;
    const QORNavMapping::Triangle* triangles = mapping.GetFacetList(count);
    for (int i = 0; i < count; ++i) EXPECT_NEAR(std::abs(triangles[i].normal.z), 1, 1e-6) << polygon.corners;
    auto bag = qor::Take(new QOR3DBagRep);
    if (auto faces = qor::Take(mapping.EndFacetList(2))) bag->AddChild(faces);
    EXPECT_NEAR(Measure(bag).area, polygon.area, 1e-5 * polygon.area) << polygon.corners;
  }
}

TEST(FacetWords, AreReadOrLeft) {
  QORNavStringInput words("endsolid 017 0x1f -12 .5 -2.5e+3 \"a b\" last");
  EXPECT_FALSE(words.ReadTokenUpCase("ENDFACET"));
  EXPECT_TRUE(words.ReadTokenUpCase("ENDSOLID"));
  for (int expected : {15, 31, -12}) {
    int number = 0;
    EXPECT_TRUE(words.Read(number));
    EXPECT_EQ(number, expected);
  }
  for (double expected : {0.5, -2500.0}) {
    double number = 0;
    EXPECT_TRUE(words.Read(number));
    EXPECT_EQ(number, expected);
  }
  for (const char* expected : {"a b", "last"}) {
    const char* text = nullptr;
    EXPECT_TRUE(words.Read(text));
    EXPECT_STREQ(text, expected);
  }
  double number;
  EXPECT_FALSE(QORNavStringInput("1e").Read(number));

  std::unique_ptr<FILE, int (*)(FILE*)> stream(std::tmpfile(), std::fclose);
  std::fputs("  last", stream.get());
  std::rewind(stream.get());
  QORNavFileInput file;
  file.SetFileDescriptor(stream.get());
  file.SkipWhiteSpace();
  file.PutBack("first ");
  for (const char* expected : {"first", "last"}) {
    const char* text = nullptr;
    EXPECT_TRUE(file.Read(text));
    EXPECT_STREQ(text, expected);
  }
}

// A converter knows the functions only by their names.
TEST_F(FacetFiles, AreBuiltByConverters) {
  void* library = dlopen("libCellImport.so", RTLD_NOW);
  ASSERT_TRUE(library);
  auto call = [&]<class... Arguments>(const char* name, Arguments... arguments) {
    return reinterpret_cast<int (*)(Arguments...)>(dlsym(library, name))(arguments...);
  };
  const float corners[] = {0, 0, 0, 1, 0, 0, 0, 1, 0}, normal[] = {0, 0, 1, 0, 0, 1, 0, 0, 1},
              line[] = {0, 0, 0, 2, 0, 0};
  const int triangle[] = {0, 3, 6}, red[] = {255, 0, 0};
  const float size = 1, *coordinates = corners, *normals = normal, *ends = line;
  const int *offsets = triangle, *color = red;
  auto path = (folder / "built.fgr").string();
  call("BeginFGR");
  call("CreateBagRep");
  call("CreateSurfacicRep", 0);
  EXPECT_EQ(call("Create3DFaceGPWithStripsAndFansGeneration", coordinates, 9, normals, 9, offsets, 1, color, 0), 1);
  EXPECT_EQ(call("Create3DLineGP", ends, 2, 1, color), -1);
  call("CreateWireframeCustomRep");
  EXPECT_EQ(call("Create3DLineGP", ends, 2, 1, color), 0);
  call("Create3DCustomRep");
  const char* text = "here";
  call("Create3DAnnotationTextGP", coordinates, text, 0u, &size, 0, color);
  call("Create3DAxisRep", coordinates + 3, coordinates + 6, normals, coordinates, color);
  EXPECT_EQ(call("WriteFGR", const_cast<char*>(path.c_str())), 0);
  call("EndFGR");
  QORRep_var read = qor::Take(QORReadFgr(path.c_str()));
  ASSERT_TRUE(read);
  EXPECT_EQ(read->GetChildren().size(), 4u);
  EXPECT_EQ(Measure(read).triangles, 1);

  QORString cached;
  EXPECT_EQ(call("OpenToWriteInCacheWrapper", path.c_str(), "pdb", &cached), 0);
  EXPECT_EQ(call("QORRenameFileWrapper", path.c_str(), cached.Characters().c_str()), 0);
  EXPECT_EQ(call("QORFileAccessWrapper", path.c_str(), 0), -1);
  EXPECT_EQ(call("QORDeleteFileWrapper", cached.Characters().c_str()), 0);
  dlclose(library);
}

// Files of another program show what that program tells of them.
TEST_F(FacetFiles, OfOthersShowTheSame) {
  if (std::system("assimp version >/dev/null 2>&1")) GTEST_SKIP() << "assimp is not installed";
  std::string text;
  constexpr int steps = 24;  // of a torus
  for (int i = 0; i < steps; ++i)
    for (int j = 0; j < steps; ++j) {
      double u = 2 * M_PI * i / steps, v = 2 * M_PI * j / steps, r = 3 + std::cos(v);
      text += "v " + std::to_string(r * std::cos(u)) + " " + std::to_string(r * std::sin(u)) + " " +
              std::to_string(std::sin(v)) + "\n";
    }
  for (int i = 0; i < steps; ++i)
    for (int j = 0; j < steps; ++j) {
      auto corner = [&](int a, int b) { return " " + std::to_string((i + a) % steps * steps + (j + b) % steps + 1); };
      text += "f" + corner(0, 0) + corner(1, 0) + corner(1, 1) + corner(0, 1) + "\n";
    }
  std::ofstream(folder / "torus.obj") << text;
  Shown own = Measure(Read(formats[2], text));
  const std::tuple<const char*, const char*, int> exports[] = {
      {"stl", "a.stl", 0}, {"stlb", "b.stl", 0}, {"obj", "c.obj", 2}};
  for (auto& [format, name, reader] : exports) {
    std::string command =
        "cd '" + folder.string() + "' && assimp export torus.obj " + name + " -f" + format + " >/dev/null";
    ASSERT_EQ(std::system(command.c_str()), 0);
    QORRep_var bag = qor::Take(formats[reader].read((folder / name).c_str(), 0x1000, 1));
    ASSERT_TRUE(bag) << name;
    Shown shown = Measure(bag);
    EXPECT_EQ(shown.triangles, 2 * steps * steps) << name;
    EXPECT_NEAR(shown.area / own.area, 1, 1e-5) << name;
    EXPECT_NEAR(shown.volume / own.volume, 1, 1e-5) << name;
  }
}
