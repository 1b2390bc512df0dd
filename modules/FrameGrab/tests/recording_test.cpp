// Recordings of viewers by managers: one movie at a time, which nothing that happens around it may lose.
#include "FrameGrab/recording/FrameGrabManager.h"
#include "ReelCore/QORMMediaMovieServices.h"
#include "movies/testing/Studio.h"

struct Recording : Studio {
  QORPixelImage Frame(int number) {
    QORPixelImage image(Width, Height, QORPixelImage::RGB);
    std::ranges::copy(Scene(number), image.GetPixels());
    return image;
  }

  HRESULT Start(FrameGrabManager& by, const char* name) {
    return by.StartRecording(Path(name).c_str(), 1, 10, Width, Height);
  }

  HRESULT Add(FrameGrabManager& by, int number) {
    QORPixelImage image = Frame(number);
    return by.AddImageFrame(&image);
  }

  // How many frames a movie has whose frames come in order.
  int Count(const char* name) {
    QORMMediaMovieServices services;
    EXPECT_EQ(services.OpenMovieFile(Path(name)), QORMovieSuccess);
    for (int i = 0;; ++i) {
      QORPixelImage* given = nullptr;
      services.GetImageFrame(given, services.GetCurrentMovie(), i, 1);
      std::unique_ptr<QORPixelImage> image(given);
      if (!image) return i;
      image->ChangeFormat(QORPixelImage::RGB);
      EXPECT_EQ(Difference({image->GetPixels(), 3 * Width * Height}, Scene(i)), 0) << i;
    }
  }

  std::unique_ptr<QORViewer> viewer = std::make_unique<QORViewer>(nullptr, "viewer");
  FrameGrabManager manager{viewer.get()};
};

TEST_F(Recording, SizeAndRateAreFoundWhenNobodyTellsThem) {
  viewer->SetGraphicSize(800.5f, 600.9f);
  QORM_PARAMS none{640, 480, 0, {}, {}, {}, 0}, some{640, 480, 0, {}, {}, {}, 1};

  const struct {
    QORM_PARAMS* defaults;
    int setWidth, setHeight;
    float setRate;
    int rate, width, height;
    int gotRate, gotWidth, gotHeight;
  } cases[] = {{nullptr, 0, 0, 0, 0, -1, -1, 15, 800, 600},      {nullptr, 0, 0, 0, 1, 10001, 10000, 15, 100, 10000},
               {nullptr, 0, 0, 0, 100, 7, 9, 100, 7, 9},         {nullptr, 0, 0, 0, 101, 7, 9, 15, 7, 9},
               {nullptr, 320, 240, 25, 0, -1, -1, 25, 320, 240}, {&none, 0, 0, 0, 0, -1, -1, 15, 100, 50},
               {&some, 0, 0, 0, 0, -1, -1, 15, 640, 480}};

  for (const auto& one : cases) {
    QORIMMediaVideoCompressor_var compressor = QORBaseUnknown_var(viewer.get());
    if (one.defaults) compressor->SetDefaultVideoParameters(one.defaults);
    FrameGrabParameters parameters;
    parameters.SetSize(one.setWidth, one.setHeight);
    parameters.SetRate(one.setRate);
    if (one.setWidth) manager.SetVideoParameters(parameters);
    ASSERT_EQ(manager.StartRecording(Path("clip.avi").c_str(), 2, one.rate, one.width, one.height), S_OK);
    int width, height;
    manager.GetVideoParameters(parameters);
    parameters.GetSize(width, height);
    EXPECT_EQ(std::tuple(int(parameters.GetRate()), width, height),
              std::tuple(one.gotRate, one.gotWidth, one.gotHeight));
    EXPECT_EQ(manager.StopRecording(), S_OK);
  }
}

TEST_F(Recording, OneMovieAtATimeWhateverHappensAround) {
  QORViewer other(nullptr, "other");
  auto second = std::make_unique<FrameGrabManager>(&other);
  ASSERT_EQ(Start(manager, "first.avi"), S_OK);
  EXPECT_EQ(Add(manager, 0), S_OK);

  EXPECT_EQ(Start(manager, "again.avi"), E_FAIL);
  EXPECT_EQ(Start(*second, "second.avi"), E_FAIL);
  EXPECT_FALSE(second->OnError("Error: ") == "Error: ") << "the user learns why";
  EXPECT_EQ(Add(*second, 7), E_FAIL);
  EXPECT_EQ(second->StopRecording(), S_OK);
  FrameGrabRecorder().Stop();
  second.reset();
  {
    QORViewer gone(nullptr, "gone");
    EXPECT_TRUE(QORIMMediaVideoCompressor_var(QORBaseUnknown_var(&gone)));
  }
  EXPECT_EQ(FrameGrabManager::GetInstance(), &manager);

  EXPECT_EQ(Add(manager, 1), S_OK);
  EXPECT_EQ(manager.StopRecording(), S_OK);
  EXPECT_EQ(manager.StopRecording(), E_FAIL);
  EXPECT_EQ(Count("first.avi"), 2);
  EXPECT_FALSE(std::filesystem::exists(Path("second.avi")));
  EXPECT_EQ(Start(manager, "next.avi"), S_OK);
}

TEST_F(Recording, AMovieOutlivesItsViewerAndItsManager) {
  {
    FrameGrabManager short_lived(viewer.get());
    ASSERT_EQ(Start(short_lived, "manager.avi"), S_OK);
    EXPECT_EQ(Add(short_lived, 0), S_OK);
  }
  EXPECT_EQ(Count("manager.avi"), 1);
  ASSERT_EQ(Start(manager, "viewer.avi"), S_OK);
  EXPECT_EQ(Add(manager, 0), S_OK);
  viewer.reset();
  EXPECT_EQ(Add(manager, 1), E_FAIL);
  EXPECT_EQ(manager.StopRecording(), S_OK);
  EXPECT_EQ(Count("viewer.avi"), 1);
  EXPECT_EQ(Start(manager, "viewer.avi"), E_FAIL);
  EXPECT_EQ(manager.GetNbFormats(), 3) << "it remembers them";
}

TEST_F(Recording, FailuresAreTold) {
  EXPECT_EQ(Start(manager, "missing/clip.avi"), E_FAIL);
  EXPECT_EQ(manager.OnError("Error :"), "Error :VFW :1003 (RC:1)");
  ASSERT_EQ(Start(manager, "clip.avi"), S_OK);
  EXPECT_EQ(Add(manager, 0), S_OK);
  {
    SmallDisk disk(3 * Width * Height);
    EXPECT_EQ(manager.StopRecording(), E_FAIL) << "the index did not fit";
  }
  EXPECT_EQ(manager.OnError("Error :"), "Error :VFW :1008 (RC:2)");
}

TEST_F(Recording, EachManagerHasTheOptionsOfItsFormat) {
  FrameGrabManager second(viewer.get());
  manager.SetMovieFormat(3);
  EXPECT_EQ(second.SetOptionsDialog(nullptr), S_OK);
  EXPECT_EQ(manager.SetOptionsDialog(nullptr), E_FAIL) << "stills have none";
  EXPECT_EQ(Start(second, "clip.avi"), S_OK);
  EXPECT_EQ(second.StopRecording(), S_OK);
  EXPECT_EQ(manager.SetOptionsDialog(nullptr), E_FAIL) << "also after a movie of the other";
}

struct Listener : QOREventSubscriber {
  void Hear(const char*, void*, QORNotification*, void*, long) { heard += FrameGrabManager::GetMessageW().ToUtf8(); }

  std::string heard;
};

TEST_F(Recording, TheFirstManagerSpeaksForAll) {
  Listener listener;
  AddCallback(&listener, &manager, FrameGrabManager::SendMessageW(), &Listener::Hear);
  FrameGrabManager second(viewer.get());
  second.SetMessage("Recording...1");
  EXPECT_EQ(listener.heard, "Recording...1");
  FrameGrabParameters parameters;
  EXPECT_EQ(second.GetVideoParameters(parameters), E_FAIL);

  QORListValQORUnicodeString labels, suffixes;
  EXPECT_EQ(second.GetVideoFormats(labels, suffixes), S_OK);
  EXPECT_EQ(labels, QORListValQORUnicodeString({"Microsoft AVI", "AVI Motion JPEG", "Still Image Capture"}));
  EXPECT_EQ(suffixes, QORListValQORUnicodeString({".avi", ".avi", ".jpg"}));
  EXPECT_EQ(FrameGrabManager().GetVideoFormats(labels, suffixes), E_FAIL) << "without a viewer";
}
