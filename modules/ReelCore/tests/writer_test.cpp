// The files of our own AVI writer, byte by byte.
#include <pthread.h>

#include "ReelCore/QORMMediaAVIGenerator.h"
#include "ReelCore/tests/Reels.h"

using qor::FourCC;

struct Writer : Reels {
  int Add(const QORPixelImage& image) {
    return writer.AddFrame(image.GetPixels(), image.GetWidth(), image.GetHeight(), image.GetBytesPerPixel());
  }

  std::string path = Path("own.avi");
  QORMMediaAVIGenerator writer;
};

TEST_F(Writer, EveryByteHasItsPlace) {
  ASSERT_TRUE(writer.CreateMovie(path, 0));
  EXPECT_EQ(told.str(), "Create AVI Movie: " + path + "\n");
  Bytes rgba(5 * 2 * 4), rgb(5 * 2 * 3);
  for (Bytes* pixels : {&rgba, &rgb})
    for (std::size_t i = 0; i < pixels->size(); ++i) (*pixels)[i] = i + 1;
  EXPECT_EQ(writer.AddFrame(rgba.data(), 5, 2, 4), 1999);
  EXPECT_EQ(writer.AddFrame(rgba.data(), 5, 2, 2), 0);
  EXPECT_EQ(writer.AddFrame(rgb.data(), 5, 2, 3), 1999);
  EXPECT_EQ(writer.GetNBFrames(), 2);
  EXPECT_EQ(DwordAt(Load(path), 4), 0u) << "until it is closed";
  EXPECT_EQ(writer.CloseMovie(), 1);
  EXPECT_EQ(writer.CloseMovie(), 0);

  // clang-format off
  const std::uint32_t headers[] = {
      FourCC("RIFF"), 208 + 2 * 40, FourCC("AVI "), FourCC("LIST"), 184, FourCC("hdrl"),
      FourCC("avih"), 56, 66666, 0, 0, 0, 2, 0, 1, 0, 5, 2, 1, 15, 0, 2,
      FourCC("LIST"), 108, FourCC("strl"),
      FourCC("strh"), 48, FourCC("vids"), FourCC("rgb "), 0, 0, 0, 1, 15, 0, 2, 0, 0xFFFFFFFF, 0,
      FourCC("strf"), 40, 40, 5, 2, 1 | 24 << 16, 0, 32, 0, 0, 0, 0,
      FourCC("LIST"), 4 + 2 * 40, FourCC("movi")};
  const Bytes frames = {
      '0', '0', 'd', 'b', 32, 0, 0, 0,
      3, 2, 1, 7, 6, 5, 11, 10, 9, 15, 14, 13, 19, 18, 17, 0,
      23, 22, 21, 27, 26, 25, 31, 30, 29, 35, 34, 33, 39, 38, 37, 0,
      '0', '0', 'd', 'b', 32, 0, 0, 0,
      3, 2, 1, 6, 5, 4, 9, 8, 7, 12, 11, 10, 15, 14, 13, 0,
      18, 17, 16, 21, 20, 19, 24, 23, 22, 27, 26, 25, 30, 29, 28, 0};
  // clang-format on
  Bytes file = Load(path);
  for (std::size_t at = 0; at < 216; at += 4) ASSERT_EQ(DwordAt(file, at), headers[at / 4]) << at;
  EXPECT_EQ(Bytes(file.begin() + 216, file.end()), frames);
}

TEST_F(Writer, HeadersKeepTheSizeAndTheWholeRateOfTheFirstFrame) {
  const struct {
    double rate;
    unsigned whole, microseconds;
  } cases[] = {{0.5, 15, 66666}, {25, 25, 40000}, {12.5, 12, 83333}};

  for (auto one : cases) {
    writer.CreateMovie(path, 0);
    writer.SetRate(one.rate);
    Add(Image(0, 4, 2));
    writer.SetRate(50);
    Add(Image(1, 5, 1));
    writer.CloseMovie();
    Bytes file = Load(path);
    EXPECT_EQ(file.size(), 248u + 8 + 16);
    for (auto [at, value] :
         {std::pair(32, one.microseconds), {76, one.whole}, {132, one.whole}, {64, 4}, {68, 2}, {220, 24}, {252, 16}})
      EXPECT_EQ(DwordAt(file, at), value) << one.rate << " at " << at;
  }
}

TEST_F(Writer, NothingIsWrittenWithoutAFileOrAFrame) {
  EXPECT_FALSE(writer.CreateMovie(Path("no/own.avi"), 0));
  EXPECT_EQ(Add(Image(0)), 0);
  EXPECT_EQ(writer.CloseMovie(), 0);
  Save(path, {1, 2, 3});
  ASSERT_TRUE(writer.CreateMovie(path, 0));
  EXPECT_EQ(writer.CloseMovie(), 1);
  EXPECT_EQ(Load(path), Bytes());
}

// In the headers, in the first frame, in a later one.
TEST_F(Writer, AFrameThatFailsLeavesNoTrace) {
  auto film = [&](int failing, rlim_t room) {
    writer.CreateMovie(path, 0);
    for (int i = 0; i < 3; ++i) {
      if (i == failing) {
        SmallDisk disk(room);
        EXPECT_EQ(Add(Image(99)), 0);
        EXPECT_EQ(writer.GetResult(), qor::MovieNotWritten);
      }
      EXPECT_EQ(Add(Image(i)), 1999);
    }
    EXPECT_EQ(writer.CloseMovie(), 1);
    return Load(path);
  };
  Bytes whole = film(-1, 0);
  for (auto [failing, room] : {std::pair(0, 100), {0, 300}, {2, 9000}}) EXPECT_EQ(film(failing, room), whole) << room;
}

TEST_F(Writer, ClosingALongMovieNeedsNoDeepStack) {
  writer.CreateMovie(path, 0);
  const unsigned char pixel[4] = {};
  for (int i = 0; i < 20000; ++i) writer.AddFrame(pixel, 1, 1, 4);
  pthread_attr_t small;
  pthread_attr_init(&small);
  ASSERT_EQ(pthread_attr_setstacksize(&small, 256 * 1024), 0);
  pthread_t closer;
  auto close = [](void* writer) -> void* {
    static_cast<QORMMediaAVIGenerator*>(writer)->CloseMovie();
    return nullptr;
  };
  ASSERT_EQ(pthread_create(&closer, &small, close, &writer), 0);
  pthread_join(closer, nullptr);
  pthread_attr_destroy(&small);
  Bytes file = Load(path);
  EXPECT_EQ(DwordAt(file, 4), 208u + 20000 * 12);
  EXPECT_EQ(DwordAt(file, 140), 20000u);
}
