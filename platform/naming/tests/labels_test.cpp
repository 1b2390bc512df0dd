#include <gtest/gtest.h>

#include <memory>

#include "naming/QORReportErrors.h"
#include "naming/QORReportLabels.h"
#include "naming/QORReportSelect.h"

using Text = std::unique_ptr<QORString>;

// Every text is read and written again as it was, or refused.
TEST(Labels, TextsAreReadAndWritten) {
  struct {
    const char* text;
    bool isLabel;
  } const cases[] = {{"F(57,2)", true},
                     {"F(7,)", true},
                     {"F(91,,F(57,0,F(12,r1)),F(57,0,F(12,r2)))", true},
                     {"F(91,,,F(57,2))", true},  // an empty father
                     {"F(92,,F(91,,F(57,1),F(57,2)),@2)", true},
                     {"F(70,,E(F(57,1),F(57,2)))", true},
                     {"F(12,l%C3%A9ger%20%28a%29)", true},
                     {"P(F(57,2);F(57,0,F(12,r4)),F(95,0,F(94,s4)))", true},
                     {"P(F(57,2);#1/2)", true},
                     {"E(F(57,2),F(57,1);F(1,a);@3;#2/2)", true},
                     {"B(F(57,1))", true},
                     {"V(F(57,1),F(57,2),B(F(57,0)))", true},
                     {"C(F(57,1),F(57,2),F(57,0,F(12,r1)))", true},
                     {"P(F(57,2);C(@1,F(57,1),F(57,0,F(12,r4))),E(@1,F(95,0)))", true},
                     {"E(F(57,2),F(57,1);S(C(F(1,a),@1,@2)),T(V(@1,@2;#1/2));S(V(@1,@2)))", true},
                     {"E(F(57,2),F(57,1);L(@2);L(@2);#1/2)", true},
                     {"E(F(57,2),F(57,1);L(@2;#1/2);L(@2;#1/2))", true},
                     {"S(V(F(57,2),F(57,1)))", false},  // no selection, only a limit
                     {"", false},
                     {"F(57)", false},
                     {"F(57,2", false},
                     {"F(57,2)x", false},
                     {"F(57,a b)", false},
                     {"F(57,%4)", false},
                     {"F(92,,@1)", false},  // a face cannot be its own father
                     {"F(92,,@3)", false},
                     {"P(F(57,2))", false},
                     {"E(F(57,2),F(57,1);F(1,a))", false},  // limits on one side only
                     {"E(F(57,2),P(F(57,1);F(1,a)))", false},
                     {"V(F(57,1))", false},
                     {"C(F(57,1))", false},
                     {"P(F(57,2);#3/2)", false},
                     {"Q(F(57,2))", false}};

  for (auto& [text, isLabel] : cases) {
    QORString label(text);
    std::unique_ptr<QORReportSelect> selector(QORReportSelect::GetSelect(&label));
    ASSERT_EQ(selector != nullptr, isLabel) << text;
    if (selector) {
      EXPECT_EQ(*Text(selector->GetExtendedLabel()), label);
    }
  }
  std::string deep;
  for (int i = 0; i < 1000000; ++i) deep += "F(1,,";
  QORString label(deep);
  EXPECT_EQ(QORReportSelect::GetSelect(&label), nullptr);
}

TEST(Labels, BuildersWriteWhatSelectorsRead) {
  Text top(BuildFsurLabel(57, "2")), line(BuildFsurLabel(12, "r1")), front(BuildFsurLabel(57, "0", {*line}));
  Text fillet(BuildFsurLabel(91, "", {*top, *front}));
  EXPECT_STREQ(*fillet, "F(91,,F(57,2),F(57,0,F(12,r1)))");
  EXPECT_STREQ(*Text(BuildRsurLabel(*top)), "F(57,2)");
  EXPECT_STREQ(*Text(BuildRsurLabel(*top, {*front}, QORReportPartition::PieceOfFace)), "P(F(57,2);F(57,0,F(12,r1)))");
  Text edge(BuildIRedgeLabel(*top, *front, {*fillet}, {*fillet}, QORReportPartition::PieceOfEdge));
  EXPECT_STREQ(*edge, "E(F(57,2),F(57,0,F(12,r1));F(91,,@1,@2);@4)");
  EXPECT_STREQ(*Text(BuildVertexLabel({*top, *front, *fillet})), "V(F(57,2),F(57,0,F(12,r1)),F(91,,@1,@2))");
  auto* error = qor::Guard([&] { BuildFsurLabel(91, "", {"no label"}); });
  ASSERT_TRUE(error && error->IsAKindOf(QORReportInternalError::ClassName()));
  Flush(error);

  QORReportRsur face(fillet.get());
  EXPECT_EQ(face.GetIDScope(), 91);
  EXPECT_TRUE(Text(face.GetName())->IsNull());
  std::unique_ptr<QORListPtrQORString> fathers(face.GetFathers());
  ASSERT_EQ(fathers->Size(), 2);
  EXPECT_EQ(*(*fathers)[2], *front);
  for (auto* father : *fathers) delete father;
  std::unique_ptr<QORRawCollint> features(face.GetNecessarySpec());
  EXPECT_EQ(*features, (QORRawCollint{91, 57, 12}));
  EXPECT_EQ(face.IsImpactedBy(12), 1);
  EXPECT_EQ(face.IsImpactedBy(13), 0);
}

// The order of fathers, of an edge's sides and of limits means nothing.
TEST(Labels, OrderDoesNotMatter) {
  struct {
    const char *one, *other;
    bool areEqual;
  } const cases[] = {
      {"F(91,,F(57,1),F(57,2))", "F(91,,F(57,2),F(57,1))", true},
      {"F(92,,F(91,,F(57,1),F(57,2)),F(57,2))", "F(92,,F(57,2),F(91,,@2,F(57,1)))", true},
      {"E(F(57,1),F(57,2);F(1,a),F(1,b);F(1,a))", "E(F(57,2),F(57,1);F(1,a);F(1,b),F(1,a))", true},
      {"E(F(57,1),F(57,2);F(1,a),F(1,b);F(1,a))", "E(F(57,1),F(57,2);F(1,a);F(1,b),F(1,a))", false},
      // From the other side the edge runs the other way.
      {"E(F(57,1),F(57,2);S(V(@1,@2));S(V(@1,@2)))", "E(F(57,2),F(57,1);T(V(@1,@2));T(V(@1,@2)))", true},
      {"E(F(57,1),F(57,2);S(V(@1,@2));S(V(@1,@2)))", "E(F(57,1),F(57,2);T(V(@1,@2));T(V(@1,@2)))", false},
      {"E(F(57,1),F(57,2);L(@1);L(@1))", "E(F(57,2),F(57,1);L(@2);L(@2))", true},
      {"V(F(57,1),F(57,2),F(57,3))", "V(F(57,3),F(57,1),F(57,2))", true},
      {"C(F(57,1),F(57,2),F(57,3))", "C(F(57,3),F(57,1),F(57,2))", true},
      {"C(F(57,1),F(57,2),F(57,3))", "C(F(57,2),F(57,1),F(57,3))", false},
      {"C(F(57,1),F(57,1),F(57,2))", "C(F(57,1),F(57,2),F(57,1))", true},
      {"F(57,1)", "F(57,2)", false},
      {"B(F(57,1))", "F(57,1)", false},
      // Of many limits earlier labels have another last one.
      {"P(F(57,1);F(1,a),F(1,b),F(1,c),F(1,d),F(1,e),F(1,f),F(1,g),F(1,h))",
       "P(F(57,1);F(1,a),F(1,b),F(1,c),F(1,d),F(1,e),F(1,f),F(1,g),F(9,z))", true},
      {"P(F(57,1);F(1,a),F(1,b),F(1,c),F(1,d),F(1,e),F(1,f),F(1,g),F(1,h))",
       "P(F(57,1);F(1,a),F(1,b),F(1,c),F(1,d),F(1,e),F(1,f),F(1,x),F(1,h))", false},
      {"P(F(57,1);F(1,a),F(1,b))", "P(F(57,1);F(1,a),F(9,z))", false}};

  for (auto& [one, other, areEqual] : cases) {
    QORString texts[] = {one, other};
    std::unique_ptr<QORReportSelect> a(QORReportSelect::GetSelect(&texts[0])), b(QORReportSelect::GetSelect(&texts[1]));
    EXPECT_EQ(a->IsEqual(b.get()), areEqual) << one << ' ' << other;
  }
}
