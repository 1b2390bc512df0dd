#include <gtest/gtest.h>

#include <memory>

#include "NumKit/services/QORSoftwareConfiguration.h"

static std::string Stored(const QORSoftwareConfiguration& configuration) {
  char* data = nullptr;
  int length = -1;
  configuration.Stream(data, length, 0);
  std::unique_ptr<char[]> owned(data);
  return std::string(data ? data : "", length);
}

static QORSoftwareConfiguration Restored(const std::string& data) { return {data.data(), int(data.size()), 0}; }

TEST(SoftwareConfiguration, IsStoredByteForByteAndReadInBothOrders) {
  QORSoftwareConfiguration current;
  EXPECT_EQ(Stored(current), "");
  QORZRKUpdateConfiguration(&current);
  QORZRKUpdateConfiguration(&current);
  std::string little("N\x0b\x26\xe6\xdd\x5d\xe5\xd3\x11\xa7\x87\x00\x04\xac\x5b\xfa\x4c\x01\x00\x00\x00", 21),
      big("X\xdd\xe6\x26\x0b\xe5\x5d\x11\xd3\xa7\x87\x00\x04\xac\x5b\xfa\x4c\x00\x01\x00\x00", 21);
  EXPECT_EQ(Stored(current), little);
  for (auto& data : {little, big, little + "rest"}) {
    auto stored = Restored(data);
    EXPECT_EQ(GetZRKLevel(&stored), 1);
    EXPECT_EQ(Stored(stored), little);
  }
  EXPECT_EQ(Restored(little.substr(0, 20)).GetModificationNb(), 0);
}

TEST(SoftwareConfiguration, IsSupportedUpToTheLevelsOfThisSoftware) {
  static const QORSoftwareModification modification("00000000-0000-0000-0000-00000000abcd"_id, 3);
  QORSoftwareConfiguration current;
  current.AddModification(modification);
  std::string data = Stored(current);

  struct {
    char lastByte, level;
    int supported;
  } cases[] = {{'\xcd', 3, 1}, {'\xcd', 4, 0}, {'\xcd', 1, 1}, {'\x01', 0, 1}, {'\x01', 1, 0}};

  for (auto& [lastByte, level, supported] : cases) {
    data[16] = lastByte;
    data[17] = level;
    auto stored = Restored(data);
    EXPECT_EQ(stored.IsSupported(), supported) << int(level);
    stored.AddModification(*GetZRKSoftwareModification());
    EXPECT_EQ(stored.GetModificationNb(), 1);
  }
}
