// Faces that are cut in pieces, and faces that merge.
#include "geometry/operators/QORZRKJournalList.h"
#include "naming/QORReportNamingStructure.h"
#include "part.h"

namespace {
const std::string T = "F(57,2)", FR = "F(57,0,F(12,r1))", R = "F(57,0,F(12,r2))", L = "F(57,0,F(12,r4))",
                  T6 = "F(60,2)", S = "F(60,0,F(59,b1))";

struct Pieces : testing::Test, Part {
  Pieces() {
    Sketch(12, "abcd");
    Prism(57, 12, "abcdefgh");
  }

  std::string Select(int feature, const char* cell, int code) {
    std::unique_ptr<QORReportSelect> selector(QORReportSelect::GetSelect(graph->FindScope(feature), space(cell), code));
    std::unique_ptr<QORString> label(selector->GetExtendedLabel());
    return label->Characters();
  }
};
}  // namespace

// A slot from front to back cuts the top in two: its left wall is mosq, its right one nptr.
TEST_F(Pieces, AreToldApartByTheirNeighbours) {
  Sketch(94, "ABCD", "s");
  Prism(95, 94, "ABCDEFGH");
  Store(96, {57, 95}, {"abcd", "emoh", "nfgp", "abfnrqme", "bcgf", "cdhostpg", "daeh", "mosq", "nptr", "qstr"},
        {{23, {"efgh"}, {"emoh", "nfgp"}},
         {23, {"abfe"}, {"abfnrqme"}},
         {23, {"cdhg"}, {"cdhostpg"}},
         {23, {"ef"}, {"em", "fn"}},
         {23, {"gh"}, {"gp", "ho"}},
         {23, {"DAEH"}, {"mosq"}},
         {23, {"BCGF"}, {"nptr"}},
         {23, {"ABCD"}, {"qstr"}}});
  ExpectRoundTrips(96);
  EXPECT_EQ(Find(96, T), "emoh nfgp");
  auto face = Select(96, "emoh", 1), edge = Select(96, "em", 2);
  EXPECT_EQ(edge, "E(" + FR + "," + T + ";V(@1," + L + ",@3),V(@1,@3,F(95,0,F(94,s4)));V(@1,@4,@3),V(@1,@3,@6))");
  EXPECT_EQ(Select(96, "emoh", 8), T);

  struct {
    std::string label;
    int connexity;
    QORRawCollint orientations;
  } const whole[] = {{T, 0, {0, 0}},
                     {FR, 1, {0}},
                     {"E(" + T + "," + FR + ")", 0, {1, -1}},
                     {"E(" + FR + "," + T + ")", 0, {-1, 1}},
                     {"F(57,0)", 1, {0, 0, 0, 0}}};

  for (auto& [label, connexity, orientations] : whole) {
    QORString text(label);
    std::unique_ptr<QORReportSelect> selector(QORReportSelect::GetSelect(&text));
    delete selector->GetBrep(graph->FindScope(96), graph.get());
    EXPECT_EQ(selector->GetConnexity(), connexity) << label;
    EXPECT_EQ(*std::unique_ptr<QORRawCollint>(selector->GetOrientations()), orientations) << label;
  }

  // The edge to the left wall is rounded: the fillet touches both pieces in place of the wall.
  Store(98, {96}, {"abcd", "umov", "nfgp", "abfnrqmuw", "bcgf", "cdxvostpg", "dawx", "mosq", "nptr", "qstr", "uvxw"},
        {{21, {"eh"}, {"uvxw"}},
         {23, {"emoh"}, {"umov"}},
         {23, {"abfnrqme"}, {"abfnrqmuw"}},
         {23, {"cdhostpg"}, {"cdxvostpg"}},
         {23, {"daeh"}, {"dawx"}},
         {23, {"em"}, {"mu"}}});
  EXPECT_EQ(Find(98, face), "umov");
  EXPECT_EQ(Find(98, edge), "mu");
  ExpectRoundTrips(98);

  // The slot moves out over the left side: the piece is gone, and its neighbour must not take its place.
  Store(96, {57, 95}, {"abcd", "nfgp", "abfnrq", "bcgf", "cdstpg", "daqs", "nptr", "qrts"},
        {{23, {"efgh"}, {"nfgp"}},
         {23, {"abfe"}, {"abfnrq"}},
         {23, {"cdhg"}, {"cdstpg"}},
         {23, {"daeh"}, {"daqs"}},
         {23, {"ef"}, {"fn"}},
         {23, {"gh"}, {"gp"}},
         {23, {"BCGF"}, {"nptr"}},
         {23, {"ABCD"}, {"qrts"}}});
  EXPECT_EQ(Find(96, T), "nfgp");
  EXPECT_EQ(Find(96, face), "lost");
  EXPECT_EQ(Find(96, edge), "lost");
}

// A block beside the right wall, as high as the box: tops and bottoms merge, the edge between them is gone.
TEST_F(Pieces, OfMergedFacesKeepTheirOwnEdges) {
  Sketch(59, "mopn", "b");
  Prism(60, 59, "mopniklj");
  Store(61, {57, 60}, {"abmopncd", "efikljgh", "abfe", "daeh", "cdhg", "bmif", "ncgj", "moki", "oplk", "pnjl"},
        {{23, {"bcgf"}, {"bmif", "ncgj"}},
         {23, {"efgh"}, {"efijgh"}},
         {23, {"abcd"}, {"abmncd"}},
         {23, {"fg"}, {"fi", "ij", "gj"}},
         {23, {"bc"}, {"bm", "mn", "cn"}},
         {23, {"efijgh", "iklj"}, {"efikljgh"}},
         {23, {"abmncd", "mopn"}, {"abmopncd"}}});

  struct {
    std::string label, cells;
  } const references[] = {{T, "efikljgh"},
                          {T6, "efikljgh"},
                          {"E(" + R + "," + T + ")", "fi gj"},
                          {"E(" + R + "," + T6 + ")", "lost"},
                          {"E(" + T6 + "," + S + ")", "ik"},
                          {"E(" + T + "," + S + ")", "lost"},
                          {"V(" + T + "," + FR + "," + R + ")", "f"},
                          {"V(" + T6 + "," + FR + "," + R + ")", "lost"}};

  auto expect = [&](Part& part, int feature, bool isCopy, const std::function<std::string(std::string)>& rename) {
    for (auto& [label, cells] : references) {
      bool isThere = cells != "lost";
      EXPECT_EQ(part.Find(feature, rename(label)), isCopy && isThere ? Capitals(cells) : cells) << rename(label);
    }
    part.ExpectRoundTrips(feature);
  };
  expect(*this, 61, false, [](auto label) { return label; });
  Read(Write());
  expect(*this, 61, false, [](auto label) { return label; });

  // In copies each face of the label has a name of its own.
  auto renamed = [](const std::string& wrap) {
    return [wrap](std::string label) {
      for (const std::string& face : {T6, S, T, FR, R})
        for (auto at = label.find(face); at != label.npos; at = label.find(face, at + wrap.size() + face.size() + 1))
          label.replace(at, face.size(), wrap + face + ")");
      return label;
    };
  };
  Copy(61, 70, -1);
  expect(*this, 70, true, renamed("F(70,,"));
  Copy(61, 200, 0);
  expect(*this, 200, true, renamed("F(200,,"));

  Part other;
  Copy(61, 200, 0, &other);
  EXPECT_EQ(other.Find(200, "E(F(200,57.0,F(200,12.r2)),F(200,57.2))"), "FI GJ");
  EXPECT_EQ(other.Find(200, "E(F(200,57.0,F(200,12.r2)),F(200,60.2))"), "lost");
  other.ExpectRoundTrips(200);

  Copy(61, 61, 1);  // moved: stored again over itself
  expect(*this, 61, true, [](auto label) { return label; });
  expect(*this, 61, true, [](auto label) { return label; });
}

// What no feature made is numbered; an operation that forgets where a face comes from must not look like a sweep.
TEST_F(Pieces, OfUnknownOriginAreNumbered) {
  const std::vector<std::string> faces{"ABCD", "EFGH", "ABFE", "BCGF", "CDHG", "DAEH"};
  QORReportAppliElt import(70, space.Body(faces), 0);
  import.CreateNodes(graph.get());
  import.Check(graph.get());
  EXPECT_EQ(Find(70, "F(70,1)"), "ABCD");
  EXPECT_EQ(Find(70, "F(70,6)"), "DAEH");
  Store(71, {57}, faces, {});
  EXPECT_EQ(Find(71, "F(71,1)"), "lost");
  EXPECT_EQ(Find(71, "F(71,x1)"), "ABCD");
}

// A prism up to a plane names its top as one of a given length does: the plane gives the role, but is no father.
TEST_F(Pieces, MadeByRolesTakeTheirNames) {
  struct Result : QORReportNamingStructure {
    using QORReportNamingStructure::QORReportNamingStructure;

    QORString GetReportName(QORUnicodeString key) override { return key == "Top" ? "2" : "0"; }
  };

  QORReportNamingStructure sketch(12, NULL_var, 0), plane(57, NULL_var, 0);
  sketch.SetAssociatedObject("ExtrudedFrom", space("ab"));
  plane.SetAssociatedObject("Top", space("efgh"));
  QORReportAppliElt* operands[] = {&sketch, &plane};
  QORProcReport report(graph.get(), operands, 2);
  report.GetZRKJournal()->Report(JournalCreation, {space("ab")}, {space("ABFE")});
  report.GetZRKJournal()->Report(JournalCreation, {space("efgh")}, {space("EFGH")});
  Result result(80, space.Body({"ABFE", "EFGH"}), 0);
  report.Store(&result);
  EXPECT_EQ(Find(80, "F(80,2)"), "EFGH");
  EXPECT_EQ(Find(80, "F(80,0,F(12,r1))"), "ABFE");
}
