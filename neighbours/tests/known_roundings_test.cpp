// Plays the situations of known_roundings.txt. CONTRIBUTING.md tells how, and who needs them all.
#include <fstream>

#include "neighbours/testing/Scenario.h"

namespace {
struct Situation {
  struct Attempt {
    std::string line;
    double change;  // of the volume
    bool isRefused;
  };

  std::string name, shapes;
  std::vector<Attempt> attempts;

  friend void PrintTo(const Situation& one, std::ostream* out) { *out << one.name; }
};

std::vector<Situation> ReadSituations() {
  std::vector<Situation> all;
  std::ifstream file(KNOWN_ROUNDINGS);
  for (std::string line; std::getline(file, line);) {
    const std::size_t end = line.rfind("\": ") + 1;
    if (line.starts_with("## "))
      all.push_back({line.substr(3), "", {}});
    else if (line.empty() || line.starts_with("#"))
      continue;
    else if (end == 0)
      all.back().shapes += line + "\n";
    else
      all.back().attempts.push_back(
          {line.substr(0, end), std::stod(line.substr(end + 1)), line.ends_with(", refused")});
  }
  if (all.empty()) throw std::runtime_error(KNOWN_ROUNDINGS " tells nothing");
  return all;
}

std::string NameOf(const testing::TestParamInfo<Situation>& info) {
  std::string name;
  for (const char one : info.param.name)
    if (std::isalnum(static_cast<unsigned char>(one)))
      name += one;
    else if (!name.ends_with('_'))
      name += '_';
  return name;
}

struct KnownVolumes : Scenario, testing::WithParamInterface<Situation> {};
}  // namespace

TEST_P(KnownVolumes, ComeOut) {
  ASSERT_EQ(Play(GetParam().shapes), "");
  const double before = Volume();
  for (auto& [line, change, isRefused] : GetParam().attempts) {
    SCOPED_TRACE(line);
    EXPECT_EQ(Play(line), "");
    if (Read("panel") != "")
      EXPECT_TRUE(isRefused) << Read("lines QORPrtUpdatePanErr/UpdateList");
    else {
      EXPECT_FALSE(isRefused) << "is made now";
      EXPECT_NEAR(Volume() - before, change, std::max(1e-3 * std::abs(change), 2e-3));
    }
    EXPECT_EQ(Play("undo"), "");
  }
}

INSTANTIATE_TEST_SUITE_P(Roundings, KnownVolumes, testing::ValuesIn(ReadSituations()), NameOf);
