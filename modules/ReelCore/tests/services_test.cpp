// Movies of all kinds through the services: recorded, read back, shown to a player, and all that can go wrong.
#include <dlfcn.h>

#include "ReelCore/QORMMediaMovieServices.h"
#include "ReelCore/tests/Reels.h"
#include "commands/scenarios/driver.h"
#include "movies/offers.h"
#include "movies/vfw.h"
#include "panels/QORDlgDialog.h"
#include "system/files.h"

// These two take the place of the platform's in this program, when a test says so.
static std::optional<int> offered;
static std::optional<std::uint32_t> version;

template <class T>
static T OfPlatform(const char* symbol) {
  return reinterpret_cast<T (*)()>(dlsym(RTLD_NEXT, symbol))();
}

int ZALVODR4() { return offered ? *offered : OfPlatform<int>("_Z8ZALVODR4v"); }

std::uint32_t qor::VideoLibraryVersion() {
  return version ? *version : OfPlatform<std::uint32_t>("_ZN3qor19VideoLibraryVersionEv");
}

enum { Library = 1, Own = 2, Stills = 3, Failure = 1999 };

using Texts = QORListValQORUnicodeString;

struct Services : Reels {
  ~Services() override {
    services.reset();
    offered.reset();
    version.reset();
    unsetenv("MMEDIAAVI");
    EXPECT_EQ(OpenFiles(), filesBefore);
  }

  static std::size_t OpenFiles() { return qor::ListDirectory("/proc/self/fd").size(); }

  void Renew() {
    services.reset();
    services = std::make_unique<QORMMediaMovieServices>();
  }

  std::string Message() { return services->GetLastErrorMsg().ToUtf8(); }

  void Choose(const std::string& answer) {
    ASSERT_TRUE(driver.Do("answer " + answer));
    QORDlgDialog owner(nullptr, "Settings");
    EXPECT_EQ(services->SetOptionsDialog(&owner), S_OK);
    EXPECT_TRUE(driver.AllBoxesAnswered());
  }

  int AddTrack(float rate = 25, int width = Width, int height = Height) {
    FrameGrabParameters parameters;
    parameters.SetSize(width, height);
    parameters.SetRate(rate);
    return services->AddImageTrack(&parameters);
  }

  int Add(const QORPixelImage& image) { return services->AddImageFrame(&image); }

  void Record(const std::string& path, int format, int count, int first = 0) {  // and leaves it open
    ASSERT_EQ(services->CreateMovieFile(path, format), 0);
    ASSERT_EQ(AddTrack(), 0);
    for (int i = first; i < first + count; ++i) ASSERT_EQ(Add(Image(i)), 0);
  }

  // Red, green, blue; nothing when there is no such frame.
  Bytes Frame(int index) {
    QORPixelImage* given;
    int result = services->GetImageFrame(given, services->GetCurrentMovie(), index, 1);
    std::unique_ptr<QORPixelImage> image(given);
    EXPECT_EQ(result, image ? 0 : Failure);
    if (!image) return {};
    image->ChangeFormat(QORPixelImage::RGB);
    return {image->GetPixels(), image->GetPixels() + 3 * image->GetWidth() * image->GetHeight()};
  }

  void ExpectMovie(const std::string& path, int format, int count, int tolerance = 0, int first = 0) {
    services->SetMovieFormat(format == Stills ? Stills : Library);
    ASSERT_EQ(services->OpenMovieFile(path), 0) << path;
    EXPECT_EQ(services->GetMovieWidth(services->GetCurrentMovie()), Width);
    EXPECT_EQ(services->GetMovieHeight(services->GetCurrentMovie()), Height);
    if (format == Stills) tolerance = JpegTolerance;
    for (int i = 0; i < count; ++i) ASSERT_LE(Difference(Frame(i), Scene(first + i)), tolerance) << path << " " << i;
    for (int outside : {-1, count, count + 1}) EXPECT_EQ(Frame(outside), Bytes()) << path;
    EXPECT_EQ(services->CloseMovieFile(services->GetCurrentMovie()), 0);
  }

  std::ostringstream log;
  qor::Driver driver{log};
  std::size_t filesBefore = OpenFiles();
  std::unique_ptr<QORMMediaMovieServices> services = std::make_unique<QORMMediaMovieServices>();
};

// ---- every kind of movie

struct Kind {
  const char* name;
  int format;
  const char *compressor, *file, *codec;
  int tolerance;

  friend void PrintTo(const Kind& kind, std::ostream* out) { *out << kind.name; }
};

const Kind kinds[] = {{"Uncompressed", Library, nullptr, "clip.avi", "rawvideo", 0},
                      {"MotionJpeg", Library, "Motion JPEG", "clip.avi", "mjpeg", Studio::JpegTolerance},
                      {"OwnWriter", Own, nullptr, "clip.avi", "rawvideo", 0},
                      {"Stills", Stills, nullptr, "clip.jpg", "mjpeg", Studio::JpegTolerance}};

struct EachKind : Services, testing::WithParamInterface<Kind> {
  void SetUp() override {
    if (kind.compressor) Choose("1 \"" + std::string(kind.compressor) + "\"");
  }

  void Expect(int count, int first = 0) { ExpectMovie(path, kind.format, count, kind.tolerance, first); }

  const Kind kind = GetParam();
  const std::string path = Path(kind.file);
};

INSTANTIATE_TEST_SUITE_P(Movies, EachKind, testing::ValuesIn(kinds), testing::PrintToStringParamName());

TEST_P(EachKind, FramesComeBackAsTheyWereWritten) {
  Record(folder + "\\clip", kind.format, 200);
  EXPECT_EQ(services->CloseMovieFile(nullptr), 0);
  EXPECT_EQ(services->GetCurrentMovie(), nullptr);
  Expect(200);
  EXPECT_EQ(Message(), " ");
}

TEST_P(EachKind, APlayerShowsItRightSideUp) {
  NEEDS_PLAYER();
  Record(path, kind.format, 200);
  ASSERT_EQ(services->CloseMovieFile(nullptr), 0);
  bool stills = kind.format == Stills;
  std::string file = "'" + (stills ? Path("clip_%d.jpg") : path) + "'";
  std::string facts = stills ? "" : ",r_frame_rate,duration,nb_frames";
  EXPECT_EQ(Output("ffprobe -v error -of csv=p=0 -show_entries stream=codec_name,width,height" + facts + " " + file),
            std::string(kind.codec) + ",45,30" + (stills ? "\n" : ",25/1,8.000000,200\n"));

  std::string shown = Output("ffmpeg -nostdin -v error -xerror -i " + file + " -f rawvideo -pix_fmt rgb24 -");
  constexpr int row = 3 * Width;
  ASSERT_EQ(shown.size(), 200u * row * Height);
  for (int i = 0; i < 200; ++i) {
    Bytes upwards;  // the player begins at the top
    for (int y = Height - 1; y >= 0; --y) {
      auto begin = shown.begin() + (i * Height + y) * row;
      upwards.insert(upwards.end(), begin, begin + row);
    }
    ASSERT_LE(Difference(upwards, Scene(i)), kind.tolerance) << i;
  }
}

TEST_P(EachKind, FramesOfThreeBytesOrAnotherSizeFitIn) {
  Record(path, kind.format, 1);
  EXPECT_EQ(Add(Image(1, Width, Height, QORPixelImage::RGB)), 0);
  EXPECT_EQ(Add(Image(2, 2 * Width, 3 * Height)), 0);
  EXPECT_EQ(services->CloseMovieFile(nullptr), 0);
  Expect(3);
}

TEST_P(EachKind, ASecondMovieEndsTheFirstAndCountsFromZero) {
  std::string second = Path("second_" + std::string(kind.file));
  Record(path, kind.format, 3);
  Record(second, kind.format, 2, 10);
  Renew();
  Expect(3);
  ExpectMovie(second, kind.format, 2, kind.tolerance, 10);
}

TEST_P(EachKind, AnOpenMovieKeepsItsKind) {
  Record(path, kind.format, 0);
  for (int format : {Library, Own, Stills}) {
    services->SetMovieFormat(format);
    EXPECT_EQ(Add(Image(format - 1)), 0);
  }
  services->SetMovieFormat(kind.format % 3 + 1);
  void* movie = services->GetCurrentMovie();
  EXPECT_EQ(services->CloseMovieFile(movie), 0);
  EXPECT_EQ(services->CloseMovieFile(movie), Failure);
  Expect(3);
}

TEST_P(EachKind, AFullDiskIsAFailureThatLosesNoFrameBefore) {
  Record(path, kind.format, 2);
  {
    SmallDisk disk(kind.format == Stills ? 100 : qor::FileSize(path.c_str()) + 100);
    EXPECT_EQ(Add(Image(2)), Failure);
  }
  EXPECT_EQ(Message(), "VFW :1008 (RC:2)");
  EXPECT_EQ(OpenFiles(), filesBefore);
  EXPECT_EQ(QORMMediaMovieCodec::_pOpts, nullptr);
  EXPECT_EQ(Add(Image(2)), Failure);
  EXPECT_EQ(services->CloseMovieFile(nullptr), Failure);
  Renew();
  Expect(2);
}

// ---- formats

TEST_F(Services, TheOwnWriterIsOfferedUnlessSwitchedOff) {
  Texts *formats, *suffixes;
  services->GetAvailableVideoFormats(formats, suffixes);
  EXPECT_EQ(*formats, Texts({"Microsoft AVI", "AVI Motion JPEG", "Still Image Capture"}));
  EXPECT_EQ(*suffixes, Texts({".avi", ".avi", ".jpg"}));
  auto kinds = [] {
    QORMMediaMovieCoreLib core;
    core.CreateListOfAvailableMovieFormats();  // once more
    return std::vector{core.GetMovieFromIndex(1), core.GetMovieFromIndex(2), core.GetMovieFromIndex(3)};
  };
  EXPECT_EQ(kinds(), std::vector({1, 98, 99}));
  offered = 0;
  EXPECT_EQ(kinds(), std::vector({1, 99, 3}));
  offered.reset();
  setenv("MMEDIAAVI", "", 1);
  EXPECT_EQ(kinds(), std::vector({1, 99, 3}));
  Renew();
  EXPECT_EQ(*services->GetAvailableFormats(), Texts({"Microsoft AVI", "Still Image Capture"}));
  EXPECT_EQ(*services->GetAvailableSuffixes(), Texts({".avi", ".jpg"}));
}

TEST_F(Services, TheListsLastAsLongAsAnyServices) {
  Texts* formats = services->GetAvailableFormats();
  std::make_unique<QORMMediaMovieServices>().reset();
  ASSERT_EQ(services->GetAvailableFormats(), formats);
  EXPECT_EQ(formats->Size(), 3);
  services.reset();
  EXPECT_EQ(QORMMediaMovieCodec::_listOfFormats, nullptr);
}

TEST_F(Services, AnOldVideoLibraryOffersNothing) {
  version = 0x01090000;
  Renew();
  EXPECT_EQ(services->GetAvailableFormats(), nullptr);
  services->SetMovieFormat(2);
  EXPECT_EQ(services->SetOptionsDialog(nullptr), E_FAIL);
  EXPECT_EQ(services->CreateMovieFile(Path("clip"), 1), Failure);
  EXPECT_EQ(Message(), "VFW :1001 (RC:265)");
}

TEST_F(Services, NamesGetTheSuffixOfTheirFormat) {
  for (auto [name, format] : {std::pair("a", 1), {"b.mov", 1}, {"c", 2}, {"d", 3}, {"e.png", 3}, {"f", 7}, {"g", 99}})
    Record(Path(name), format, 1);
  EXPECT_EQ(qor::ListDirectory(folder.c_str()),
            (std::vector<std::string>{"a.avi", "b.mov", "c.avi", "d_0.jpg", "e_0.jpg", "f.avi", "g_0.jpg"}));
}

TEST_F(Services, TheCoreLibraryDescribesItsKinds) {
  QORMMediaMovieCoreLib core;

  const struct {
    int format;
    const char *name, *comment;
  } cases[] = {{Library, "Microsoft AVI", nullptr}, {Own, nullptr, " "}, {Stills, "Still Image Format", " "}};

  for (auto one : cases) {
    core.SetMovieFormat(one.format);
    EXPECT_STREQ(core.GetMovieFormat(), one.name);
    EXPECT_STREQ(core.GetMovieComment(), one.comment);
    EXPECT_STREQ(core.GetMovieTitle(), one.comment);
  }
  core.SetError(1008, -5);
  EXPECT_STREQ(core.GetLastErrorMsg(), "VFW :1008 (RC:-5)");
  EXPECT_EQ(core.GetMovieFormat(), nullptr);
}

TEST_F(Services, TheChosenCompressorIsSharedUntilItIsDropped) {
  auto handler = [&] {
    Record(Path("clip"), Library, 1);
    return DwordAt(Load(Path("clip.avi")), 112);
  };
  Choose("1 \"Motion JPEG\"");
  EXPECT_EQ(log.str(), "box \"Choose Compressor\": Compressor: -> 1\n");
  EXPECT_EQ(handler(), qor::FourCC("MJPG"));
  Choose("2 \"Motion JPEG\"");
  EXPECT_EQ(QORMMediaMovieCodec::_pOpts->handler, 0u);
  EXPECT_EQ(handler(), qor::FourCC("DIB "));
  Choose("1 \"Motion JPEG\"");
  Renew();
  EXPECT_EQ(handler(), qor::FourCC("DIB "));

  driver.Do("answer 1 Unknown");
  services->SetOptionsDialog(nullptr);
  EXPECT_FALSE(driver.AllBoxesAnswered());
  for (int format : {Own, Stills}) {
    services->SetMovieFormat(format);
    EXPECT_EQ(services->SetOptionsDialog(nullptr), E_FAIL);
  }
}

// ---- failures

TEST_F(Services, EachFailureHasItsMessage) {
  auto create = [&](const std::string& path, int format) { return services->CreateMovieFile(path, format); };
  auto film = [&](const std::string& path, int format, auto... track) {
    create(path, format);
    return AddTrack(track...);
  };
  auto addTo = [&](const std::string& path, int format) {
    create(path, format);
    return Add(Image(0));
  };
  auto open = [&](const char* name, int format) {
    services->SetMovieFormat(format);
    return services->OpenMovieFile(Path(name));
  };
  std::string full = Link("full.avi", "/dev/full"), clip = Path("clip");
  Link("full_0.jpg", "/dev/full");
  Save(Path("junk.avi"), Bytes(100, 'x'));
  const std::pair<std::function<int()>, const char*> cases[] = {
      {[&] { return create(Path("no/clip"), Library); }, "VFW :1003 (RC:1)"},
      {[&] { return create(Path("no/clip"), Own); }, "VFW :1003 (RC:1)"},
      {[&] { return open("none.avi", Library); }, "VFW :1004 (RC:1)"},
      {[&] { return open("junk.avi", Library); }, "VFW :1004 (RC:4)"},
      {[&] { return open("none.jpg", Stills); }, "VFW :1004 (RC:1)"},
      {[&] { return open("junk.avi", Own); }, " "},
      {[&] { return AddTrack(); }, " "},
      {[&] { return film(clip, Library, 0.5); }, "VFW :1005 (RC:6)"},
      {[&] {
         create(clip, Library);
         AddTrack();
         return AddTrack();
       },
       "VFW :1005 (RC:5)"},
      {[&] {
         QORMMediaMovieCodec::_pOpts = new qor::CompressOptions{.handler = qor::FourCC("ABCD")};
         create(clip, Library);
         return AddTrack();
       },
       "VFW :1006 (RC:5)"},
      {[&] { return film(clip, Library, 25, -1, 100000); }, "VFW :1007 (RC:6)"},
      {[&] { return film(full, Library); }, "VFW :1007 (RC:2)"},
      {[&] { return addTo(full, Own); }, "VFW :1008 (RC:2)"},
      {[&] { return addTo(Path("full"), Stills); }, "VFW :1008 (RC:2)"},
      {[&] { return addTo(Path("no/shot"), Stills); }, "VFW :1008 (RC:2)"},
      {[&] {
         services->SetMovieFormat(Stills);
         return Add(Image(0));
       },
       " "},
      {[&] {
         Record(clip, Library, 1);
         SmallDisk disk(1000);
         return services->CloseMovieFile(nullptr);
       },
       "VFW :1008 (RC:2)"},
      {[&] {  // there is no track to ask
         create(clip, Library);
         services->GetMovieWidth(services->GetCurrentMovie());
         return services->CloseMovieFile(nullptr);
       },
       "VFW :1008 (RC:7)"}};
  for (const auto& one : cases) {
    SCOPED_TRACE(&one - cases);
    Renew();
    EXPECT_EQ(one.first(), Failure);
    EXPECT_EQ(services->GetCurrentMovie(), nullptr);
    EXPECT_EQ(OpenFiles(), filesBefore);
    EXPECT_EQ(create(clip, Library), 0);
    EXPECT_EQ(Message(), one.second);
  }
}

TEST_F(Services, ARefusedFrameCountsButNoImageDoesNot) {
  Record(Path("shot"), Stills, 1);
  EXPECT_EQ(services->AddImageFrame(nullptr), Failure);
  EXPECT_EQ(Add(QORPixelImage(0, 0)), Failure);
  EXPECT_EQ(Add(Image(2)), 0);
  EXPECT_EQ(qor::ListDirectory(folder.c_str()), (std::vector<std::string>{"shot_0.jpg", "shot_2.jpg"}));
}

TEST_F(Services, ATrackWithoutParametersHasTheDefaultOnes) {
  ASSERT_EQ(services->CreateMovieFile(Path("clip"), Library), 0);
  ASSERT_EQ(services->AddImageTrack(nullptr), 0);
  EXPECT_EQ(services->GetMovieWidth(nullptr), 100);
  EXPECT_EQ(services->GetMovieHeight(nullptr), 50);
  EXPECT_EQ(DwordAt(Load(Path("clip.avi")), 132), 15u);
}

// ---- stills

TEST_F(Services, ASeriesIsFoundByItsMovieOrByAnyOfItsFiles) {
  std::filesystem::create_directory(Path("my_films.1"));
  std::string take = Path("my_films.1/take");
  Record(take, Stills, 12);
  Record(take + "_2", Stills, 3, 50);
  std::filesystem::rename(take + "_7.jpg", take + "_07.jpg");
  for (const char* end : {".jpg", "_3.jpg", "_11.jpg"}) ExpectMovie(take + end, Stills, 12);
  for (const char* end : {"_2.jpg", "_2_1.jpg"}) ExpectMovie(take + end, Stills, 3, 0, 50);

  std::filesystem::remove(take + "_0.jpg");
  ASSERT_EQ(services->OpenMovieFile(take + "_3.jpg"), 0);
  EXPECT_EQ(services->GetMovieWidth(nullptr), 0) << "not that of the series before";
  EXPECT_LE(Difference(Frame(7), Scene(7)), JpegTolerance);
}

TEST_F(Services, ASeriesGoesOnWhenItIsCreatedAgainBeforeItIsClosed) {
  std::string shot = Path("shot.jpg");
  Record(shot, Stills, 2);
  Record(shot, Stills, 2, 2);
  ExpectMovie(shot, Stills, 4);
  Record(shot, Stills, 4, 20);
  ExpectMovie(shot, Stills, 4, 0, 20);
}
