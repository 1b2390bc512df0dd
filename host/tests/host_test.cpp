// The program as a user runs it: what it says of good and bad scripts and files.
#include <gtest/gtest.h>
#include <sys/wait.h>

#include <cstdio>
#include <filesystem>
#include <fstream>
#include <sstream>

namespace {
struct Result {
  int code;
  std::string output;
};

Result RunHost(const std::string& arguments, const char* libraries = TEST_LIBRARIES) {
  Result result{-1, ""};
  FILE* program =
      popen(("QORLibraryPath='" + std::string(libraries) + "' '" HOST "' " + arguments + " 2>&1").c_str(), "r");
  for (int c; (c = std::fgetc(program)) != EOF;) result.output += char(c);
  int status = pclose(program);
  if (WIFEXITED(status)) result.code = WEXITSTATUS(status);
  return result;
}

struct File {
  File(const char* name, const std::string& text) : path(testing::TempDir() + name) { std::ofstream(path) << text; }

  ~File() { std::remove(path.c_str()); }

  std::string path;
};
}  // namespace

TEST(HostTest, PlaysScenariosWithLibrariesFoundOnDemand) {
  File picture("crate.png", "");
  Result played = RunHost("--tree --image " + picture.path + " '" CRATE "'");
  EXPECT_EQ(played.output, "I_Document Crate / 80 mm (marked)\n");
  EXPECT_EQ(played.code, 0);
  std::string head(8, 0);
  std::ifstream(picture.path).read(head.data(), 8);
  EXPECT_EQ(head, "\x89PNG\r\n\x1a\n");
  EXPECT_EQ(RunHost("'" CRATE "'", "").code, 1) << "users are not offered the documents of tests";
}

// What is wrong is told with its line, and the rest goes on.
TEST(HostTest, TellsWhatIsWrongAndGoesOn) {
  File script("wrong.scenario",
              "new TestCrate\n"
              "start PaintCrate\n"
              "jump\n"
              "expect tree \"\nCrate\n of 1 mm\"\n"
              "open nowhere.QORPart\n"
              "show tree\n");
  Result played = RunHost(script.path);
  EXPECT_EQ(played.code, 1);
  size_t at = 0;
  for (const std::string& expected : {
           "start PaintCrate: the header is not available\n  at " + script.path + ":2\n",
           std::string("there is no word \"jump\"; there are activate, "),
           "  at " + script.path + ":3\n",
           "found \"I_Document Crate / 60 mm\"\n  at " + script.path + ":4\n",
           "\"nowhere.QORPart\" cannot be read.\n  at " + script.path + ":7\n" + "I_Document Crate / 60 mm\n",
       }) {
    at = played.output.find(expected, at);
    ASSERT_NE(at, std::string::npos) << expected << "is not in\n" << played.output;
  }

  for (const char* missing : {"nowhere.scenario", "nowhere.QORPart"}) {
    Result refused = RunHost(missing);
    EXPECT_EQ(refused.code, 1);
    EXPECT_NE(refused.output.find("cannot be read"), std::string::npos) << refused.output;
  }
  unsetenv("DISPLAY");
  unsetenv("WAYLAND_DISPLAY");
  unsetenv("QT_QPA_PLATFORM");
  Result unseen = RunHost("--screen '" CRATE "'");
  EXPECT_EQ(unseen.code, 1);
  EXPECT_NE(unseen.output.find("screen"), std::string::npos) << unseen.output;
  EXPECT_EQ(RunHost("").code, 2);
  EXPECT_EQ(RunHost("--nonsense x").code, 2);
}

// Nor does it read them.
TEST(HostTest, LeavesTheOptionsOfAPersonAlone) {
  File script("options.scenario", "new QORPart Plain\nstart FilterConstraint\npress QORCstFilterWindow/OK\n");
  EXPECT_EQ(RunHost(script.path).code, 0);
  EXPECT_FALSE(std::filesystem::exists(getenv("QORUserPath") + std::string("/settings")));
}

namespace {
std::string Bytes(const std::filesystem::path& path) {
  std::ostringstream bytes;
  bytes << std::ifstream(path, std::ios::binary).rdbuf();
  return bytes.str();
}
}  // namespace

// What was saved is the same for another process, although its folder has moved: trees, places, volumes, pictures.
TEST(HostTest, OpensADaysWorkElsewhere) {
  if (std::system("command -v ffprobe >/dev/null")) GTEST_SKIP() << "nobody here looks at movies";
  namespace fs = std::filesystem;
  fs::path home = fs::current_path(), top = fs::path(testing::TempDir()) / ("day" + std::to_string(getpid()));
  File look("look.scenario", R"(view corner
image corner.bmp
doubleclick Lamp\Cameras\Camera.1
image remark.bmp
show tree
show markers Camera.1
show links Lamp\shade.1
show freedoms Lamp\Mechanism.1
show place Lamp\Cover.1
show place Lamp\shade.1
show mass Lamp\Foot.1\Foot
show volume Lamp\Foot.1\Foot
show volume Lamp\Cover.1\Cover\Foot_MechanicalTool.1
)");
  auto see = [&](const char* folder, const std::string& document) {
    fs::current_path(top / folder);
    Result played = RunHost(document + " " + look.path);
    EXPECT_EQ(played.code, 0) << played.output;
    return played.output.substr(std::min(played.output.find("I_ASMPRODUCT Lamp"), played.output.size()));
  };
  fs::create_directories(top / "today");
  std::string saved = see("today", "'" DAY "'");
  fs::copy(top / "today", top / "archive", fs::copy_options::recursive);
  for (const char* gone : {"Foot.QORPart", "Cover.QORPart", "shade.stl"}) fs::remove(top / "today" / gone);
  EXPECT_EQ(see("archive", "Lamp.QORProduct"), saved);

  for (const char* name : {"corner.bmp", "remark.bmp"}) {
    std::string before = Bytes(top / "today" / name), after = Bytes(top / "archive" / name);
    EXPECT_GT(before.size(), 100'000u);
    EXPECT_TRUE(before == after) << name;
  }
  fs::current_path(home);
  fs::remove_all(top);
}

// A part with a rounded rib, as it was saved while such roundings left faces without a surface of their own.
TEST(HostTest, OpensPartsThatOlderVersionsSaved) {
  const std::string copy = testing::TempDir() + "rib.QORPart", again = testing::TempDir() + "again.QORPart";
  File script("rib.scenario", "duplicate \"" RIB "\" " + copy + "\nopen " + copy + R"(
expect volume 64438.755501
select P\PartBody
start Copy
new QORPart Copy.QORPart
start PasteSpecial
line PasteSpecial/Formats AsResultWithLink
press PasteSpecial/OK
expect volume Copy\P_MechanicalTool.1 64438.755501
close
start Change "Pad.1 FirstLength 12"
expect volume 76038.628331
start Change "Fillet.1 Radius 2"
expect volume 76068.672588
save )" + again + "\nclose\nopen " +
                                  again + "\nexpect volume 76068.672588\n");
  Result played = RunHost(script.path);
  EXPECT_EQ(played.code, 0) << played.output;
  for (const std::string& file : {copy, again}) std::filesystem::remove(file);
}
