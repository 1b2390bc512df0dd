// How parts look and what their property pages change: colours are inherited until somebody chooses one, faces keep
// theirs, and files of the picture hold the whole part.
#include <array>
#include <cmath>
#include <filesystem>
#include <fstream>
#include <random>

#include "PartDesk/interfaces/QORIFaceForceColor.h"
#include "PartDesk/interfaces/QORIPrtProperties.h"
#include "PartFacets/interfaces/QORIFaceColorFactory.h"
#include "PartKernel/interfaces/QORIFeaturize.h"
#include "PartKernel/interfaces/QORIMechanicalRootFactory.h"
#include "PartKernel/interfaces/QORIPrtManagement.h"
#include "commands/frame/QORApplicationFrame.h"
#include "commands/frame/QORFrmEditor.h"
#include "commands/selection/QORCSO.h"
#include "commands/workshops/QORIConvert.h"
#include "features/QORIMeshGraphicProperties.h"
#include "features/QORIProperty.h"
#include "features/QORStreamArea.h"
#include "neighbours/testing/Scenario.h"

namespace {
struct PartProperties : Scenario {
  using Object = QORBaseUnknown_var;

  PartProperties() {
    EXPECT_EQ(Play("start Sketch \"XY rectangle 0 0 100 60\"\nstart Pad \"Sketch.1 20\"\nview 1 1 -1"), "");
  }

  // The face that a ray meets first; a new object each time.
  Object Face(const char* ray) {
    Play("select");
    Play(std::string("click through ") + ray);
    auto* path = dynamic_cast<QORPathElement*>((*QORFrmEditor::GetCurrentEditor()->GetCSO())[1]->GetImpl());
    Object face = path->GetLeafElement();
    Play("select");
    return face;
  }

  Object Top() { return Face("20 20 500 0 0 -1"); }

  void PaintTop(int red, int green, int blue) {
    Object top = Top();
    Do([&] { Paint(top, red, green, blue); });
  }

  static void Paint(const QORIMeshGraphicProperties_var& look, int red, int green, int blue) {
    look->SetColor(red, green, blue);
  }

  static std::string Look(const QORIMeshGraphicProperties_var& look) {
    int red = -1, green = -1, blue = -1;
    look->GetColor(red, green, blue);
    std::ostringstream text;
    text << red << ' ' << green << ' ' << blue << " / " << look->GetOpacity();
    return text.str();
  }

  int CountFaceColors() {
    int count = 0;
    for (const QORIProperty_var feature : model.container->ListMembers("QORIProperty"))
      count += Feature(feature)->GetFather() && feature->is_property_defined("FeatureForColor");
    return count;
  }
};
}  // namespace

TEST_F(PartProperties, ColoursAreInheritedUntilOneIsChosen) {
  Feature pad = Find("Pad.1");
  EXPECT_EQ(Look(body), "210 210 255 / 255");
  EXPECT_EQ(Look(QORIMechanicalRootFactory_var(model.container)->InsertHSXTool("Set", part, 0)), "243 254 177 / 255");
  Do([&] { QORIMeshGraphicProperties_var(pad)->SetOpacity(100); });
  EXPECT_EQ(Look(pad), "210 210 255 / 100");
  Do([&] { Paint(body, 9, 9, 9); });
  EXPECT_EQ(Look(pad), "9 9 9 / 100") << "another opacity is no choice of a colour";
  Do([&] { Paint(pad, 1, 2, 3); });
  Play("undo");
  EXPECT_EQ(Look(pad), "9 9 9 / 100");
  Play("redo");
  EXPECT_EQ(Look(pad), "1 2 3 / 100");

  PaintTop(0, 255, 0);
  Do([&] { QORIPrtProperties_var(body)->DeleteMeshProperty(1); });
  EXPECT_EQ(Look(pad), "210 210 255 / 255");
  EXPECT_EQ(CountFaceColors(), 0);
}

TEST_F(PartProperties, ABodyThatIsTakenInLooksLikeTheOther) {
  Feature second = QORIMechanicalRootFactory_var(model.container)->CreateTool("Second");
  Do([&] {
    Shape("Pad", Rectangle(10, 10, 30, 30), 50);
    part->Update(nullptr);
    QORIPrtManagement_var(part)->SetCurrentFeature(Find("Pad.1"));
  });
  Do([&] {
    neighbours::MakeCombination(second, "Remove");
    part->Update(nullptr);
  });
  Feature operation = Find("BooleanOperation.1");
  ASSERT_TRUE(operation);
  Do([&] { Paint(body, 9, 9, 9); });
  EXPECT_EQ(Look(second), "9 9 9 / 255");
  Do([&] { Paint(operation, 1, 2, 3); });
  EXPECT_EQ(Look(second), "1 2 3 / 255");
  EXPECT_EQ(Look(body), "9 9 9 / 255");
}

TEST_F(PartProperties, AFaceKeepsOneColour) {
  const char* place = "colour 20 20 20";
  std::string plain = Read(place);
  PaintTop(0, 255, 0);
  PaintTop(0, 0, 255);
  EXPECT_EQ(CountFaceColors(), 1);
  EXPECT_EQ(Look(Top()), "0 0 255 / 255");

  // Another colour for a while, even twice.
  QORIFaceForceColor_var face = Top();
  Do([&] {
    face->ForceColor(255, 0, 0);
    face->ForceColor(255, 255, 0);
  });
  EXPECT_EQ(Read(place), "227 227 0");
  Do([&] { face->RestoreColor(); });
  EXPECT_EQ(Look(Top()), "0 0 255 / 255");
  EXPECT_EQ(Read(place), "0 0 227");
  Play("start Change \"Pad.1 FirstLength 30\"\nstart Change \"Pad.1 FirstLength 20\"");
  face = Top();  // another selection than before the updates
  Do([&] { face->RestoreColor(); });
  EXPECT_EQ(CountFaceColors(), 0) << "who did not force it gives the face the colour of its shape";
  EXPECT_EQ(Read(place), plain);

  // A face without a colour of its own has none afterwards.
  face = Top();
  Do([&] { face->RestoreColor(); });
  Do([&] { face->ForceColor(255, 0, 0); });
  EXPECT_EQ(Read(place), "227 0 0");
  Do([&] { face->RestoreColor(); });
  EXPECT_EQ(CountFaceColors(), 0);
  EXPECT_EQ(Read(place), plain);
}

TEST_F(PartProperties, AFeatureForAFaceColoursIt) {
  QORIFeaturize_var top = Top();
  Do([&] {
    QORIFaceColorFactory_var face = top->FeaturizeR();
    ASSERT_TRUE(face);
    EXPECT_EQ(face->SetColor(0, 255, 0), S_OK);
    EXPECT_EQ(face->SetColor(0, 0, 255), S_OK);
  });
  EXPECT_EQ(CountFaceColors(), 1);
  EXPECT_EQ(Look(Top()), "0 0 255 / 255");
}

// People paint the body, its shapes and single faces in any order, and undo. A face shows its own colour, else that of
// its shape, else that of the body.
TEST_F(PartProperties, TheNearestColourShows) {
  ASSERT_EQ(Play("start Sketch \"XY circle 50 30 10\"\nstart Pocket \"Sketch.2 40\""), "");

  enum { Body, Pad, Pocket, Top, Wall, All };

  const char* const selections[All] = {"select Part\\PartBody", "select Part\\PartBody\\Pad.1",
                                       "select Part\\PartBody\\Pocket.1", "click 10 10 20", "click 57.07 37.07 19"};
  const std::pair<const char*, std::string> colours[] = {{"Red", "100"},    {"Green", "010"}, {"Blue", "001"},
                                                         {"Yellow", "110"}, {"Cyan", "011"},  {"Magenta", "101"}};
  using State = std::array<std::string, All>;
  std::vector<State> steps{{"111"}};  // at first the body alone has a colour, a pale one
  std::size_t now = 0;
  auto shown = [&](const char* place) {
    std::istringstream colour(Read(std::string("colour ") + place));
    std::string lit;
    for (int part; colour >> part;) lit += part ? '1' : '0';
    return lit;
  };
  auto seen = [&](int what) {
    const State& state = steps[now];
    if (what == Top || what == Wall) what = state[what].empty() ? what == Top ? Pad : Pocket : what;
    return state[state[what].empty() ? Body : what];
  };
  std::mt19937 random(16);
  std::string story;
  for (int i = 0; i < 40; ++i) {
    int action = int(random() % 8);
    if (action == 0 && now > 0) {
      --now;
      story += " undo";
      Play("undo");
    } else if (action == 1 && now + 1 < steps.size()) {
      ++now;
      story += " redo";
      Play("redo");
    } else {
      int what = int(random() % All);
      auto& [name, lit] = colours[random() % std::size(colours)];
      if (seen(what) == lit) continue;  // the page writes what was changed
      story += std::string(" ") + std::to_string(what) + name;
      EXPECT_EQ(Play(std::string(selections[what]) + "\nstart OpenProperty\nline Properties/Pages Graphic\n" +
                     "line Properties/Color " + name + "\npress Properties/OK\nselect"),
                "");
      steps.resize(now + 1);
      steps.push_back(steps[now++]);
      steps[now][what] = lit;
    }
    ASSERT_EQ(shown("10 10 20"), seen(Top)) << story;
    ASSERT_EQ(shown("57.07 37.07 19"), seen(Wall)) << story;
  }
}

TEST_F(PartProperties, SuppressingAFeatureTakesAlongWhatItImpacts) {
  ASSERT_EQ(Play("start Sketch \"XY rectangle 20 20 40 40\"\nstart Pad \"Sketch.2 30\"\n"
                 "start Chamfer \"Pad.2:r1/r2 5\"\nselect Part\\PartBody\\Pad.2\nstart OpenProperty\n"
                 "check Properties/SuppressedButton 1"),
            "");
  EXPECT_EQ(Read("lines Properties/ImpactedList"), "Chamfer.1");
  EXPECT_EQ(Read("panel Properties/AllFeatures"), "1");
  EXPECT_EQ(Play("press Properties/OK\nexpect volume 120000\nexpect message\nundo"), "");
  EXPECT_NEAR(Volume(), 120000 + 20 * 20 * 10 - 12.5 * 10, 1e-3);
  Play(
      "start OpenProperty\ncheck Properties/SuppressedButton 1\ncheck Properties/SuppressedButton 0\n"
      "press Properties/OK");
  EXPECT_EQ(Read("headers Redo"), "available") << "nothing was changed";
  Play("select Part\\PartBody\\Pad.2 Part\\PartBody\\Chamfer.1\nstart OpenProperty");
  EXPECT_EQ(Read("sensitive Properties/SuppressedButton"), "0");
  Play("press Properties/Cancel");
}

// Sums up the tetrahedra between the origin and the triangles of the file.
static double VolumeInFile(const std::string& path) {
  std::ifstream file(path);
  std::string word;
  double volume = 0;
  bool isSurface = false;
  std::vector<double> points;
  auto readNumbers = [&](auto take) {
    while (file >> word && word.find(']') == std::string::npos) take(std::stod(word.substr(word.find('[') + 1)));
  };
  while (file >> word) {
    if (word == "IndexedFaceSet" || word == "IndexedLineSet") isSurface = word == "IndexedFaceSet";
    if (word == "point") {
      points.clear();
      readNumbers([&](double number) { points.push_back(number); });
    }
    if (word != "coordIndex" && word != "}coordIndex") continue;
    std::vector<int> corners;
    readNumbers([&](double index) {
      if (index >= 0) return corners.push_back(int(index));
      if (isSurface && corners.size() == 3) {
        const double *a = &points[3 * corners[0]], *b = &points[3 * corners[1]], *c = &points[3 * corners[2]];
        volume += (a[0] * (b[1] * c[2] - b[2] * c[1]) - a[1] * (b[0] * c[2] - b[2] * c[0]) +
                   a[2] * (b[0] * c[1] - b[1] * c[0])) /
                  6;
      }
      corners.clear();
    });
  }
  return std::abs(volume);
}

TEST_F(PartProperties, ThePictureIsExported) {
  ASSERT_EQ(Play("start Sketch \"XY circle 50 30 10\"\nstart Pocket \"Sketch.2 40\"\n"
                 "start Chamfer \"Pad.1:r1/r2 5\""),
            "");
  std::string path = testing::TempDir() + "plate.wrl";
  std::filesystem::remove(path);
  QORIConvert_var converter = qor::ObjectOfType("wrl");
  ASSERT_TRUE(converter);
  auto write = [&](const std::string& target) {
    QORError* error = qor::Guard([&] { converter->Convert(model.document, QORStreamArea(target)); });
    bool written = !error;
    Flush(error);
    return written;
  };
  EXPECT_TRUE(write(path));
  EXPECT_NEAR(VolumeInFile(path) / 113466.8, 1, 0.002);
  EXPECT_FALSE(write("/no/such/folder/plate.wrl"));
}
