#pragma once
// A folder for movies, frames that tell their number and which way is up, and an independent player.
#include <gtest/gtest.h>
#include <sys/resource.h>

#include <algorithm>
#include <csignal>
#include <cstring>
#include <filesystem>
#include <fstream>
#include <span>

#include "movies/records.h"

struct Studio : testing::Test {
  using Bytes = qor::Bytes;
  static constexpr int Width = 45, Height = 30;  // rows need padding
  static constexpr int JpegTolerance = 12;       // less than one frame differs from the next

  Studio() { EXPECT_TRUE(mkdtemp(folder.data())); }

  ~Studio() override { std::filesystem::remove_all(folder); }

  std::string Path(const std::string& name) const { return folder + "/" + name; }

  std::string Link(const std::string& name, const char* device) const {
    std::filesystem::create_symlink(device, Path(name));
    return Path(name);
  }

  static Bytes Load(const std::string& path) {
    std::ifstream file(path, std::ios::binary);
    return Bytes(std::istreambuf_iterator<char>(file), {});
  }

  static void Save(const std::string& path, const Bytes& bytes) {
    std::ofstream(path, std::ios::binary).write(reinterpret_cast<const char*>(bytes.data()), long(bytes.size()));
  }

  static std::uint32_t DwordAt(const Bytes& bytes, std::size_t at) {
    return bytes.at(at) | bytes.at(at + 1) << 8 | bytes.at(at + 2) << 16 | std::uint32_t(bytes.at(at + 3)) << 24;
  }

  // Red, green, blue, from the bottom up: red grows to the right, green upwards, and blue goes with the number.
  static Bytes Scene(int number, int width = Width, int height = Height) {
    Bytes pixels;
    for (int y = 0; y < height; ++y)
      for (int x = 0; x < width; ++x)
        for (int value : {40 + 120 * x / width, 60 + 90 * y / height, 20 + number * 37 % 211}) pixels.push_back(value);
    return pixels;
  }

  // The largest of any byte.
  static int Difference(std::span<const unsigned char> a, std::span<const unsigned char> b) {
    if (a.size() != b.size()) return 256;
    int most = 0;
    for (std::size_t i = 0; i < a.size(); ++i) most = std::max(most, std::abs(a[i] - b[i]));
    return most;
  }

  // While it lives, the disk is full for every file of this size.
  struct SmallDisk {
    explicit SmallDisk(rlim_t size) {
      getrlimit(RLIMIT_FSIZE, &before);
      rlimit limit{size, before.rlim_max};
      setrlimit(RLIMIT_FSIZE, &limit);
    }

    ~SmallDisk() {
      setrlimit(RLIMIT_FSIZE, &before);
      std::signal(SIGXFSZ, handler);
    }

    rlimit before;
    void (*handler)(int) = std::signal(SIGXFSZ, SIG_IGN);
  };

  // What the command prints; it must succeed.
  static std::string Output(const std::string& command) {
    std::string output;
    FILE* pipe = popen(command.c_str(), "r");
    for (int letter; (letter = std::fgetc(pipe)) != EOF;) output += char(letter);
    EXPECT_EQ(pclose(pipe), 0) << command;
    return output;
  }

  static bool HasPlayer() { return std::system("ffmpeg -version >/dev/null 2>&1") == 0; }

  std::string folder = testing::TempDir() + "movies-XXXXXX";
};

#define NEEDS_PLAYER() \
  if (!HasPlayer()) GTEST_SKIP() << "ffmpeg is not installed"
