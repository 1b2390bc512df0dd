// Converters of pixels, and names of files.
#include <chrono>

#include "ReelCore/paths.h"
#include "ReelCore/pixels.h"
#include "commands/frame/QORApplication.h"
#include "movies/testing/Studio.h"

using Helpers = Studio;

// One pixel in each of two rows, so that padding lies between them.
TEST_F(Helpers, ConvertersIntoNewBuffers) {
  const Bytes rgba = {10, 20, 30, 40, 50, 60, 70, 80}, bgr = {30, 20, 10, 9, 70, 60, 50, 9};

  const struct {
    decltype(&RGBA2BGR) convert;
    Bytes from, to;
  } cases[] = {{RGBA2BGR, rgba, {30, 20, 10, 0, 70, 60, 50, 0}},
               {BGR2RGBA, bgr, {10, 20, 30, 0, 50, 60, 70, 0}},
               {BGR2RGB, bgr, {10, 20, 30, 50, 60, 70}},
               {RGBA2ABGR, rgba, {255, 30, 20, 10, 255, 70, 60, 50}}};

  for (const auto& one : cases) {
    std::unique_ptr<unsigned char[]> to(one.convert(one.from.data(), 1, 2));
    EXPECT_EQ(Bytes(to.get(), to.get() + one.to.size()), one.to);
  }
}

TEST_F(Helpers, ConvertersInPlace) {
  const Bytes abgr = {40, 30, 20, 10, 80, 70, 60, 50};

  const struct {
    decltype(&ABGR2RGB) convert;
    int width, height;
    Bytes from, to;
  } cases[] = {{RGBA2ABGRbis, 1, 2, {10, 20, 30, 40, 50, 60, 70, 80}, {0, 30, 20, 10, 0, 70, 60, 50}},
               {ABGR2RGBA, 1, 2, abgr, {10, 20, 30, 40, 50, 60, 70, 80}},
               {ABGR2RGB, 1, 2, abgr, {10, 20, 30, 0, 50, 60, 70, 0}},
               {ABGR2RGB, 2, 1, abgr, {10, 20, 30, 50, 60, 70, 0, 0}},
               {ABGR2RGB, -1, -2, abgr, abgr}};

  for (auto one : cases) {
    EXPECT_EQ(one.convert(one.from.data(), one.width, one.height), one.from.data());
    EXPECT_EQ(one.from, one.to);
  }

  Bytes wide, rows, scene = Scene(0, 5, 3);  // its rows shrink from 20 to 16 bytes
  for (std::size_t i = 0; i < scene.size(); i += 3) {
    wide.insert(wide.end(), {7, scene[i + 2], scene[i + 1], scene[i]});
    rows.insert(rows.end(), &scene[i], &scene[i] + 3);
    if (i % 15 == 12) rows.push_back(0);
  }
  ABGR2RGB(wide.data(), 5, 3);
  EXPECT_EQ(Bytes(wide.begin(), wide.begin() + 48), rows);
}

TEST_F(Helpers, Extensions) {
  const struct {
    const char *path, *extension, *without;
  } cases[] = {{R"(D:\clips\a.b.avi)", ".avi", R"(D:\clips\a.b)"},
               {R"(D:\clips\take.1\shot)", ".", R"(D:\clips\take)"},
               {"/clips/.hidden", ".", "/clips/"},
               {".hidden", ".", ".hidden"},
               {"shot", ".", "shot"}};

  for (auto one : cases) {
    EXPECT_STREQ(GetExtensionFromFile(one.path), one.extension);
    EXPECT_EQ(GetFileWithoutExtension(one.path, '.').ToUtf8(), one.without);
  }
}

TEST_F(Helpers, DirectoriesEndWithABackslash) {
  EXPECT_EQ(QORGetValidDirectory(nullptr), nullptr);
  EXPECT_STREQ(QORGetValidDirectory("D:"), R"(D:\)");
  EXPECT_STREQ(QORGetValidDirectory(R"(D:\temp\)"), R"(D:\temp\)");
  EXPECT_STREQ(QORGetValidDirectory("/"), "/");
  EXPECT_STREQ(QORGetValidDirectory("/tmp/"), "/tmp/");
  EXPECT_EQ(QORGetValidDirectory(std::string(999, 'a').c_str()), std::string(260, 'a') + '\\');
  EXPECT_EQ(QORGetCurrentDirectory(), std::filesystem::current_path().string() + '\\');
}

TEST_F(Helpers, PathsAreShortenedForDisplay) {
  const char* deep = R"(D:\users\projects\assembly\mechanisms\videos\turntable_0001.avi)";

  const struct {
    std::string path;
    int most;
    std::string shown;
  } cases[] = {{deep, 40, R"(D:\users\projects\...\turntable_0001.avi)"},
               {deep, 0, R"(D:\users\projects\...\turntable_0001.avi)"},
               {deep, 261, R"(D:\users\projects\...\turntable_0001.avi)"},
               {R"(D:\movies\clip.avi)", 40, R"(D:\movies\clip.avi)"},
               {"/home/users/projects/videos/turntable_0001.avi", 40, "/home/users/../videos/turntable_0001.avi"},
               {std::string(57, 'a'), 40, std::string(35, 'a') + "....."},
               {R"(a\bc\d\efghi\jk)", 15, R"(a\bc\.\efghi\jk)"},
               {R"(D:\abcdefghijklm)", 15, R"(D:\ab....hijklm)"},  // no backslash to cut at
               {R"(D:\ab\a_name_that_is_far_too_long.avi)", 18, R"(D:\ab\..._long.avi)"},
               {"ééééééééé", 8, "ééé....."}};

  for (const auto& one : cases) EXPECT_EQ(resizePath(one.path.c_str(), one.most), one.shown);
  EXPECT_EQ(resizePath(nullptr, 40), nullptr);
  EXPECT_EQ(resizePath("", 40), nullptr);

  for (int most = 1; most <= 260; ++most)
    for (int step : {1, 7, 100, 259, 2000}) {
      std::string path(1000, 'a');
      for (int at = step / 2; at < 1000; at += step) path[at] = '\\';
      ASSERT_EQ(int(std::strlen(resizePath(path.c_str(), most))), most) << step;
    }
}

TEST_F(Helpers, TheClockCountsMilliseconds) {
  auto now = [] {
    return unsigned(std::chrono::system_clock::now().time_since_epoch() / std::chrono::milliseconds(1));
  };
  unsigned before = now(), read = GetTimeInMilliSeconds(), after = now();
  EXPECT_LE(read - before, after - before);

  QORInteractiveApplication application;
  int start = GetTimeInMilliSeconds();
  EXPECT_NE(start, 0);
  application.Advance(1234);
  EXPECT_EQ(GetTimeInMilliSeconds() - start, 1234);
}
