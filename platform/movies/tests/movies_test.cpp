// AVI files: what is written comes back, also from other writers, and no file or disk can do harm.
#include <random>

#include "movies/AviMovie.h"
#include "movies/jpeg.h"
#include "movies/testing/Studio.h"
#include "movies/vfw.h"
#include "system/text.h"

using namespace qor;

struct Movies : Studio {
  static Bytes Rows(int number) {
    Bytes scene = Scene(number), rows(PaddedRowSize(Width) * Height);
    for (int y = 0; y < Height; ++y)
      for (int x = 0; x < Width; ++x) {
        auto pixel = scene.begin() + 3 * (y * Width + x);
        std::reverse_copy(pixel, pixel + 3, &rows[PaddedRowSize(Width) * y + 3 * x]);
      }
    return rows;
  }

  static void Begin(AviMovie& movie, const std::string& path, std::uint32_t compressor, int w = Width, int h = Height) {
    ASSERT_EQ(movie.Create(path.c_str()), 0);
    ASSERT_EQ(movie.AddStream({.type = VideoStream, .scale = 1, .rate = 25}), 0);
    ASSERT_EQ(movie.SetFormat(w, h, compressor), 0);
  }

  Bytes Film(std::uint32_t compressor, int count) {
    AviMovie movie;
    Begin(movie, path, compressor);
    for (int i = 0; i < count; ++i) EXPECT_EQ(movie.WriteFrame(i, Rows(i), 0), 0);
    EXPECT_EQ(movie.Close(), 0);
    return Load(path);
  }

  void ExpectFrames(const std::vector<int>& numbers, int tolerance = 0) {
    AviMovie movie;
    ASSERT_EQ(movie.Open(path.c_str()), 0);
    ASSERT_EQ(movie.GetInfo().length, numbers.size());
    Bytes rows;
    for (int i = 0; i < int(numbers.size()); ++i) {
      ASSERT_EQ(movie.ReadFrame(i, rows), 0) << i;
      EXPECT_LE(Difference(rows, Rows(numbers[i])), tolerance) << i;
    }
    for (int outside : {-1, int(numbers.size())}) EXPECT_EQ(movie.ReadFrame(outside, rows), MovieNoData);
  }

  // The first result that is not 0, of opening and of reading all frames.
  int Read(const Bytes& file) {
    Save(path, file);
    AviMovie movie;
    int result = movie.Open(path.c_str());
    Bytes rows;
    for (int i = 0; !result && i < int(movie.GetInfo().length); ++i) result = movie.ReadFrame(i, rows);
    return result;
  }

  std::string path = Path("movie.avi");
};

TEST_F(Movies, TheIndexLeadsToEveryFrame) {
  for (auto compressor : {Uncompressed, MotionJpeg}) {
    Bytes file = Film(compressor, 20);
    EXPECT_EQ(DwordAt(file, 4), file.size() - 8);
    EXPECT_EQ(DwordAt(file, 44), 0x10u) << "it has an index";
    for (int count : {48, 140}) EXPECT_EQ(DwordAt(file, count), 20u);
    std::size_t index = 220 + DwordAt(file, 216), next = 224;
    ASSERT_EQ(DwordAt(file, index), FourCC("idx1"));
    ASSERT_EQ(index + 8 + 20 * 16, file.size());
    for (std::size_t entry = index + 8; entry < file.size(); entry += 16) {
      std::size_t size = DwordAt(file, entry + 12);
      ASSERT_EQ(220 + DwordAt(file, entry + 8), next);
      EXPECT_EQ(DwordAt(file, next), DwordAt(file, entry));
      EXPECT_EQ(DwordAt(file, next + 4), size);
      next += 8 + size + size % 2;
    }
    EXPECT_EQ(next, index);
  }
}

TEST_F(Movies, FramesLeftOutRepeatTheLastAndWrongOnesAreRefused) {
  AviMovie movie;
  Begin(movie, path, Uncompressed);
  EXPECT_EQ(movie.WriteFrame(0, Rows(0), 0), 0);
  EXPECT_EQ(movie.WriteFrame(3, Rows(3), 0), 0);
  EXPECT_EQ(movie.WriteFrame(3, Rows(9), 0), MovieBadCall);
  EXPECT_EQ(movie.WriteFrame(4, Bytes(10), 0), MovieBadCall);
  EXPECT_EQ(movie.WriteFrame(AviMovie::MostFrames, Rows(9), 0), MovieFull);
  EXPECT_EQ(movie.Close(), 0);
  ExpectFrames({0, 0, 0, 3});
}

TEST_F(Movies, AFullDiskIsToldAndLeavesTheWholeFrames) {
  std::size_t twoFrames = 224 + 2 * (8 + Rows(0).size());
  for (auto [room, closed] : {std::pair(1000, MovieDone), {20, MovieNotWritten}}) {  // for the index
    AviMovie movie;
    Begin(movie, path, Uncompressed);
    std::vector<int> results;
    {
      SmallDisk disk(twoFrames + room);
      for (int i = 0; i < 3; ++i) results.push_back(movie.WriteFrame(i, Rows(i), 0));
      results.push_back(movie.Close());
    }
    EXPECT_EQ(results, (std::vector<int>{0, 0, MovieNotWritten, closed}));
    EXPECT_EQ(DwordAt(Load(path), 44), closed ? 0u : 0x10u);
    ExpectFrames({0, 1});
  }
}

TEST_F(Movies, NoFilePassesFourGigabytes) {
  AviMovie movie;
  Begin(movie, "/dev/null", Uncompressed, 4096, 1024);
  Bytes rows(3 * 4096 * 1024);
  for (int i = 0; i < 341; ++i) ASSERT_EQ(movie.WriteFrame(i, rows, 0), 0);
  EXPECT_EQ(movie.WriteFrame(341, rows, 0), MovieFull);
  EXPECT_EQ(movie.Close(), 0);

  RiffFile file;
  ASSERT_EQ(file.Create("/dev/null"), 0);
  EXPECT_EQ(file.Write(0xFFFFFFFE, "x", 1), 0);
  EXPECT_EQ(file.Append("x", 1), MovieFull);
}

// It writes sound before the pictures, chunks of junk, and uncompressed rows from the top down.
TEST_F(Movies, FilesOfAnotherWriterAreRead) {
  NEEDS_PLAYER();
  Film(Uncompressed, 4);
  std::filesystem::rename(path, Path("source.avi"));
  auto convert = [&](const std::string& options) {
    Output("ffmpeg -nostdin -v error -y -f lavfi -i sine=d=0.1 -i '" + Path("source.avi") +
           "' -map 0 -map 1 -c:a pcm_s16le " + options + " '" + path + "'");
  };
  convert("-c:v rawvideo -pix_fmt bgr24");
  ExpectFrames({0, 1, 2, 3});
  convert("-c:v mjpeg -q:v 1");
  ExpectFrames({0, 1, 2, 3}, JpegTolerance);
  convert("-c:v ffv1");
  EXPECT_EQ(AviMovie().Open(path.c_str()), MovieUnsupported);
}

TEST_F(Movies, BrokenFilesAreRefused) {
  EXPECT_EQ(AviMovie().Open(path.c_str()), MovieNotOpened);
  EXPECT_EQ(AviMovie().Open(folder.c_str()), MovieNotOpened);

  const struct {
    const char* what;
    std::size_t at;
    std::uint32_t value;
    int result;
  } cases[] = {{"another form", 8, FourCC("WAVE"), MovieBroken},
               {"never closed", 4, 0, MovieBroken},
               {"a list without a type", 16, 0, MovieBroken},
               {"a short stream header", 104, 8, MovieBroken},
               {"no pictures", 108, FourCC("auds"), MovieNoData},
               {"no width", 176, 0, MovieBroken},
               {"a huge width", 176, 0x7FFFFFFF, MovieBroken},
               {"the least height", 180, 0x80000000, MovieBroken},
               {"frames smaller than told", 180, 30000, MovieBroken},
               {"another compressor", 188, FourCC("ABCD"), MovieUnsupported},
               {"no frame list", 220, FourCC("none"), MovieBroken},
               {"a frame beyond its list", 228, 0xFFFFFFFF, MovieBroken},
               {"a count that nobody needs", 140, 0xFFFFFFFF, MovieDone}};

  for (auto compressor : {Uncompressed, MotionJpeg}) {
    const Bytes good = Film(compressor, 3);
    for (const auto& one : cases) {
      Bytes file = good;
      std::memcpy(&file[one.at], &one.value, 4);
      EXPECT_EQ(Read(file), one.result) << one.what;
    }
    for (std::size_t size = 0; size < good.size(); size += size < 240 ? 1 : 97)
      EXPECT_EQ(Read({good.begin(), good.begin() + size}), MovieBroken) << size;
  }
}

// Most of its worth is under the sanitizers.
TEST_F(Movies, DamageAtRandomGivesAResultOrAWholeFrame) {
  std::mt19937 random(1);
  int refused = 0;
  for (auto compressor : {Uncompressed, MotionJpeg}) {
    const Bytes good = Film(compressor, 2);
    for (int round = 0; round < 1000; ++round) {
      Bytes file = good, rows;
      for (int i = 0; i < 3; ++i) file[random() % (round % 2 ? 240 : file.size())] = random();
      Save(path, file);
      AviMovie movie;
      if (movie.Open(path.c_str()) || movie.ReadFrame(0, rows)) {
        ++refused;
        continue;
      }
      auto frame = movie.GetInfo().frame;
      ASSERT_EQ(rows.size(), PaddedRowSize(frame.right) * frame.bottom);
    }
  }
  EXPECT_GT(refused, 500);
}

TEST_F(Movies, JpegPicturesAreWholeOrRefused) {
  Bytes scene = Scene(1), jpeg = EncodeJpeg(scene.data(), Width, Height, PixelLayout::RGB, 0);
  EXPECT_LE(Difference(DecodeJpeg(jpeg, PixelLayout::PaddedBGR).value().pixels, Rows(1)), JpegTolerance);
  EXPECT_LT(EncodeJpeg(scene.data(), Width, Height, PixelLayout::RGB, 10).size(), jpeg.size());
  for (std::size_t size = 0; size < jpeg.size(); ++size)
    EXPECT_FALSE(DecodeJpeg(std::span(jpeg).first(size), PixelLayout::RGB)) << size;

  const Bytes frameMarker = {0xFF, 0xC0};
  std::fill_n(std::ranges::search(jpeg, frameMarker).begin() + 5, 4, 0x2A);  // 10,794 pixels each way
  rusage before, after;
  getrusage(RUSAGE_SELF, &before);
  EXPECT_FALSE(DecodeJpeg(jpeg, PixelLayout::RGB));
  getrusage(RUSAGE_SELF, &after);
  EXPECT_LT(after.ru_maxrss - before.ru_maxrss, 50'000) << "kilobytes";
}

TEST_F(Movies, TheLastReleaseFinishesTheFile) {
  QORUnicodeString name = folder + "\\movie.avi";
  AviFile* file;
  EXPECT_EQ(AVIFileOpenW(&file, name.Characters().c_str(), AviCreate | AviWrite), MovieBadCall) << "before AVIFileInit";
  AVIFileInit();
  ASSERT_EQ(AVIFileOpenW(&file, name.Characters().c_str(), AviCreate | AviWrite), 0);
  StreamInfo info{.type = VideoStream, .scale = 1, .rate = 25};
  AviStream *stream, *other;
  ASSERT_EQ(AVIFileCreateStreamW(file, &stream, &info), 0);
  EXPECT_EQ(AVIFileCreateStreamW(file, &other, &info), MovieUnsupported);
  EXPECT_EQ(AVIFileGetStream(file, &other, 0, 1), MovieNoData);
  EXPECT_EQ(AVIFileRelease(file), 0);
  BitmapHeader format{.width = Width, .height = Height};
  EXPECT_EQ(AVIStreamSetFormat(stream, 0, &format), 0);
  EXPECT_EQ(AVIStreamWrite(stream, 0, 1, Rows(5).data(), Rows(5).size(), 0), 0);
  EXPECT_EQ(AVIStreamRelease(stream), 0);
  AVIFileExit();
  ExpectFrames({5});
}

TEST_F(Movies, WithoutAChooserTheChoiceIsCancelled) {
  CompressorVariables variables;
  EXPECT_EQ(ICCompressorChoose(nullptr, 3, nullptr, nullptr, &variables, "Title"), MovieCancelled);
  EXPECT_EQ(variables.handler, 0u);
}
