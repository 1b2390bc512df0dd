#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <fstream>
#include <sstream>

#include "NumKit/QORMathAxis.h"
#include "NumKit/QORMathPlane.h"
#include "NumKit/QORMathTransformation1D.h"
#include "NumKit/services/QORZRKOutput.h"
#include "ProjectOps/cylinder/QORMapOperCyl.h"
#include "ProjectOps/traces/QORMapTracesTool.h"
#include "geometry/QORMathNonLinearTransformation.h"
#include "geometry/QORPLine.h"
#include "geometry/QORPrimitives.h"
#include "geometry/operators/QORZRKJournalList.h"
#include "system/files.h"
#include "system/traces.h"

using testing::ElementsAre;
using testing::HasSubstr;
using testing::StartsWith;

namespace {
struct MappingTraces : testing::Test {
  MappingTraces() {
    qor::SetTraceSink([this](const char*, const char* text) { written << text; });
  }

  ~MappingTraces() override {
    qor::SetTraceSink(nullptr);
    for (const char* channel : channels) QORTrace(channel).Unactivate();
  }

  static void Open(const char* channel) { QORTrace(channel).Activate(); }

  std::vector<std::string> Lines() {
    std::vector<std::string> lines;
    std::istringstream text(written.str());
    for (std::string line; std::getline(text, line);) lines.push_back(line);
    written.str("");
    return lines;
  }

  void Unfold(QORZRKJournalList* journal = nullptr) {
    QORBody_var plate = qor::CreateBox(factory, {10, 0, 0}, {12, 5, 20});
    QORMapOperCyl* mapping =
        CreateQORMapOperCyl(factory, plate, QORMapOperCyl::Unfold, QORMathAxis(), QORMathAxis(), 1, 10, journal);
    mapping->Run();
    Remove(mapping);
  }

  static constexpr const char* channels[] = {"MapInOutTrace",   "MapStepTrace",    "MapTopoTrace",
                                             "MapTransfoTrace", "MapJournalTrace", "MapJournalCheckTrace",
                                             "MapDumpTopo",     "MapCheckTopo",    "MapSaveBody"};
  QORGeoFactory_var factory = qor::CreateGeoFactory();
  std::ostringstream written;
};

std::string SavedBody() {
  QORString directory, path;
  QORGetTempDirectory(directory);
  QORMakePath(directory, "QORMapOperCyl.NZRK", path);
  return path.Characters();
}
}  // namespace

TEST_F(MappingTraces, EveryMethodEndsWhereItBegan) {
  Open("MapInOutTrace");
  Unfold();
  std::vector<std::string> open, lines = Lines();
  EXPECT_THAT(lines, testing::Contains("  IN  : => QORMapOperCylCx2::Run"));
  EXPECT_THAT(lines, testing::Contains("    IN  : => QORMapOperCylCx2::removeSomePoints"));
  for (auto& line : lines) {
    auto arrow = line.find(" : => ");
    ASSERT_NE(arrow, line.npos);
    if (line.substr(arrow - 3, 3) == "IN ") {
      open.push_back(line);
      continue;
    }
    ASSERT_FALSE(open.empty());
    EXPECT_EQ(line.replace(arrow - 3, 3, "IN "), open.back());
    open.pop_back();
  }
  EXPECT_TRUE(open.empty());
}

TEST_F(MappingTraces, ClosedChannelsWriteNothing) {
  QORDeleteFile(SavedBody().c_str());
  QORZRKJournalList journal;
  testing::internal::CaptureStdout();
  Unfold(&journal);
  EXPECT_EQ(testing::internal::GetCapturedStdout() + written.str(), "");
  EXPECT_FALSE(std::ifstream(SavedBody()));

  // Each tells something once it is open; journals do where the kernel may speak.
  QORZRKOutput::SetTraceMode(1);
  testing::internal::CaptureStdout();
  for (const char* channel : channels) {
    if (std::string(channel) == "MapSaveBody") continue;  // into a file
    Open(channel);
    Unfold(&journal);
    EXPECT_NE(written.str(), "") << channel;
    written.str("");
    QORTrace(channel).Unactivate();
  }
  QORZRKOutput::SetTraceMode(0);
  EXPECT_THAT(testing::internal::GetCapturedStdout(), HasSubstr("23 modification (0) :"));
  Open("MapSaveBody");
  Unfold();
  std::string content = qor::ReadFile(SavedBody().c_str());
  EXPECT_THAT(content, StartsWith("ZRKGeom"));
  EXPECT_THAT(content, HasSubstr(" 0 5 0"));
  QORDeleteFile(SavedBody().c_str());
}

TEST_F(MappingTraces, LinesStandAsDeepAsTheirStep) {
  for (const char* channel : {"MapInOutTrace", "MapStepTrace", "MapTopoTrace"}) Open(channel);
  QORMapTracesTool::QORMapIn("outer");
  QORMapTracesTool::QORMapStep(3, "step");
  QORMapTracesTool::QORMapTopoTrace("count", 7);
  QORMapTracesTool::QORMapIn("inner");
  QORMapTracesTool::QORMapOut("inner");
  QORMapTracesTool::QORMapOut("outer");
  EXPECT_THAT(Lines(), ElementsAre("  IN  : => outer", std::string(8, ' ') + "step", std::string(10, ' ') + "count 7",
                                   std::string(10, ' ') + "IN  : => inner", std::string(10, ' ') + "OUT : => inner",
                                   "  OUT : => outer"));
  QORMapTracesTool::QORMapOut("without a beginning");
  EXPECT_EQ(Lines()[0], "OUT : => without a beginning");
}

TEST_F(MappingTraces, ObjectsAreDescribed) {
  Open("MapTopoTrace");
  Open("MapDumpTopo");
  QORPlane_var plane = factory->createPlane(QORMathPlane()), gone = factory->createPlane(QORMathPlane());
  std::string name = " (tag : " + std::to_string(plane->tag()) + ") est un(e) QORZRKPlane";
  QORListPtrQORGeometry list{plane, nullptr, gone};
  gone->remove();
  QORMapTracesTool::QORMapTopoTrace("three", list);
  EXPECT_THAT(Lines(), ElementsAre("  three", "    Element n* 1/3 : " + name + ".", "    Element n* 2/3 :  est NULL.",
                                   "    Element n* 3/3 :  n'a pas d'implementation."));
  for (auto [orientation, word] : {std::pair(1, "Positive"), {-1, "Negative"}, {2, "Unknown"}, {0, ""}}) {
    QORMapTracesTool::QORMapDumpTopoHandler("a", plane, short(orientation));
    EXPECT_EQ(Lines()[0], "a" + name + ". whith orientation " + word);
  }

  QORBody_var box = qor::CreateBox(factory, {-0.5, 0, 0}, {2.7, 4, 6});
  QORMapTracesTool::QORMapDumpTopology("box", box);
  auto lines = Lines();
  EXPECT_EQ(lines[0], "Dump de : box");
  EXPECT_THAT(lines[1], StartsWith("Body (tag : "));
  EXPECT_THAT(lines[2], StartsWith("  Domain"));
  // The body, its domain, the solid, its shell; each face with a wire; each edge with two ends, each in a domain.
  EXPECT_EQ(lines.size(), 1u + 4 + 6 * (2 + 4 * (1 + 2 * 2)));
  EXPECT_THAT(lines, testing::Contains(HasSubstr(" : X(0->2) Y(0->0) Z(0->0). whith orientation ")));
  EXPECT_EQ(QORMapTracesTool::dumpLevelMoinsMoins(), 0);
}

TEST_F(MappingTraces, DistancesAreTold) {
  Open("MapTransfoTrace");
  QORPlane_var plane = factory->createPlane(QORMathPlane());
  QORPCurve_var first = factory->createPLine(plane, {10, 0}, {20, 0});
  QORMathCylindricDeformationFolded straighten(10);
  for (auto [off, text] : {std::pair(0., "Dist perfect 0 0"),
                           {1e-11, "Dist is small *e-19 0.001"},
                           {1e-5, "Dist is quite a problem *e-7 0.001"},
                           {5., "Dist BIG PROBLEME 25"}}) {
    QORPCurve_var second = factory->createPLine(plane, {10, off}, {20, off});
    QORMapTracesTool::QORMapTransfoVerifyAssociationTrace("", first, second, &straighten, QORMathTransformation1D());
    auto lines = Lines();
    EXPECT_EQ(std::count_if(lines.begin(), lines.end(), [](auto& line) { return line.find("xParam") != line.npos; }),
              11);
    EXPECT_THAT(lines.back(), HasSubstr(text));
  }
}
