// Texts at points of the model: how they are written, and where they are seen.
#include "TagCore/space/QORMarker3DTextRep.h"
#include "TagCore/tests/Drawing.h"
#include "features/QORILineicGraphicProperties.h"
#include "panels/QORDialog.h"
#include "scene/QORI3DGeoVisu.h"
#include "scene/QORIVMKGeoVisu.h"
#include "scene/displays/QORExtIVisu.h"
#include "tree/QORINavigateObject.h"

namespace {
struct Notes : Drawing {
  Notes() {
    Play(
        "new QORPart Plate.QORPart\nstart Sketch \"XY rectangle 0 0 100 60\"\nstart Pad \"Sketch.1 10\"\n"
        "save Plate.QORPart\nclose\nstart InsertComponent Plate.QORPart\nview");
  }

  static QORIPersistent3DMarker_var Storage() { return Document(); }

  static QORI3DMarker_var First() { return Storage()->GetMarkers()[1]; }

  static std::string Place(const QORI3DMarker_var& marker) {
    std::unique_ptr<QORRawColldouble> position(marker->GetPosition());
    std::string text;
    for (double x : *position) text += (text.empty() ? "" : " ") + std::to_string(std::lround(x));
    return text;
  }

  static QORMarker3DTextRep* ShownBy(QORIVisu* display) {
    QORRep* bag = display->GetRep();
    return bag->GetChildren().empty() ? nullptr : dynamic_cast<QORMarker3DTextRep*>(bag->GetChildren()[0]);
  }
};
}  // namespace

TEST_F(Notes, AreWrittenAtAPick) {
  std::vector<unsigned char> bare = Picture();
  Play("run TagCore QORMarker3DTextCmd\nclick Frame\\Plate.1");
  EXPECT_FALSE(QORDialog::FindAnywhere("TextDialog")->IsShown()) << "a node of the tree has no place";
  Play("click 30 20 10\nset TextDialog/TextEditor burr\npress TextDialog/Apply");
  EXPECT_NE(Picture(), bare);
  Play("press TextDialog/Cancel");
  EXPECT_EQ(Picture(), bare);
  EXPECT_EQ(Storage()->GetMarkers().Size(), 0);

  Play(
      "run TagCore QORMarker3DTextCmd\nclick 50 20 10\nset TextDialog/TextEditor burr\nclick 30 20 10\n"
      "press TextDialog/OK");
  ASSERT_EQ(Storage()->GetMarkers().Size(), 1);
  EXPECT_EQ(Place(First()), "30 20 10");
  EXPECT_EQ(First()->GetText(), "burr");
  EXPECT_GT(First()->GetBSphere(), 50);
  EXPECT_LT(First()->GetBSphere(), 100);
  Play("undo");
  EXPECT_EQ(Storage()->GetMarkers().Size(), 0) << "one step";
}

TEST_F(Notes, AreSeenInWindowsOfTheirKind) {
  Play("run TagCore QORMarker3DTextCmd\nclick 30 20 10\nset TextDialog/TextEditor burr\npress TextDialog/OK");
  QORI3DMarker_var note = First();
  QORI3DGeoVisu_var ordinary = note;
  QORIVMKGeoVisu_var navigator = note;
  QORMarker3DTextRep* shown = ShownBy(ordinary);
  ASSERT_TRUE(shown);
  EXPECT_EQ(shown->GetText(), "burr");
  EXPECT_FALSE(ShownBy(navigator));

  QORILineicGraphicProperties_var look = note;
  look->SetColor(255, 0, 0);
  shown = ShownBy(ordinary);
  EXPECT_EQ(shown->GetGraphicAttributeSet().second, 0xFF00'00FFu);
  EXPECT_EQ(shown->GetInheritanceMode(), QORRep::InheritColor);
  look->SetColor(255, 255, 255);
  shown = ShownBy(ordinary);
  EXPECT_EQ(shown->GetGraphicAttributeSet().GetColor(), unsigned(QORGraphicAttributeSet::White));
  EXPECT_EQ(shown->GetInheritanceMode(), 0);

  auto* container = Storage()->GetMarkerContainer()->GetImpl();
  QORINavigateObject_var node(container);
  EXPECT_EQ(std::unique_ptr<QORListValQORBaseUnknown_var>(node->GetChildren())->Size(), 1);
  note->SetPosition({30, 20});
  EXPECT_FALSE(ShownBy(ordinary)) << "a place of two numbers is none";
  note->SetPosition({30, 20, 10});
  note->SetMarkerType(2);
  EXPECT_FALSE(ShownBy(ordinary));
  EXPECT_EQ(std::unique_ptr<QORListValQORBaseUnknown_var>(node->GetChildren())->Size(), 0);
  note->SetMarkerType(0);
  note->SetRoot(QORBaseUnknown_var(AddCamera("A")));
  EXPECT_FALSE(ShownBy(ordinary));
  EXPECT_TRUE(ShownBy(navigator));
}

TEST(TextRep, KeepsItsTextWhereverItGoes) {
  auto rep = qor::Take(new QOR3DTextRep({1, 2, 3}, "abc", 3));
  rep->Modify({4, 5, 6}, nullptr);
  EXPECT_STREQ(rep->GetText(), "abc");
  EXPECT_EQ(rep->GetPosition().x, 4);
  EXPECT_TRUE(rep->GetBoundingElement().IsInfinite());
}
