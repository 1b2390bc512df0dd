// The workshop of parts: what it offers, and when.
#include <gmock/gmock.h>

#include <sstream>

#include "PartDesk/services/QORMMUIServices.h"
#include "PartDesk/workshop/QORMMUIModelHeader.h"
#include "PartDesk/workshop/QORMMUpdateHeader.h"
#include "PartKernel/interfaces/QORIMechanicalRootFactory.h"
#include "PartKernel/interfaces/QORIPrtManagement.h"
#include "PartVerbs/interfaces/QORICCPable.h"
#include "commands/frame/QORApplication.h"
#include "commands/frame/QORApplicationFrame.h"
#include "commands/frame/QORFrmEditor.h"
#include "commands/frame/QORFrmLayout.h"
#include "commands/frame/QORIDocumentEdit.h"
#include "commands/headers/QORCmdAccess.h"
#include "commands/headers/QORCmdWorkshop.h"
#include "commands/history/turn.h"
#include "commands/scenarios/driver.h"
#include "commands/workshops/QORIContextualSubMenu.h"
#include "neighbours/testing/Workpiece.h"
#include "scene/QORI3DCamera.h"
#include "scene/QORIPersistentCamera.h"
#include "scene/images/QORPixelImage.h"

namespace {
struct PartWorkshop : Workpiece {
  PartWorkshop() {
    qor::Turn::Get().Follow([&] { editor = QORFrmEditor::Open(model.document); });
  }

  ~PartWorkshop() override { Close(editor); }

  static void Close(QORFrmEditor* which) {
    qor::Turn::Get().Input([&] { which->Close(); });
  }

  static QORFrmEditor* OpenToo(const Model& model) {
    QORFrmEditor* opened = nullptr;
    qor::Turn::Get().Input([&] { opened = QORFrmEditor::Open(model.document); });
    return opened;
  }

  void Select(const QORListValQORISpecObject_var& objects) const {
    editor->GetCSO()->Empty(0);
    for (const Feature& object : objects) QORMMUIServices::PutIntoCSO(object);
  }

  std::string Play(const std::string& lines) {
    log.str("");
    std::istringstream script(lines);
    return driver.Play(script, "test") ? "" : log.str();
  }

  Feature AddBody(const char* name) const {
    Feature made = QORIMechanicalRootFactory_var(model.container)->CreateTool(name);
    QORIPrtManagement_var(part)->SetCurrentFeature(made);
    return made;
  }

  std::ostringstream log;
  qor::Driver driver{log};
  QORFrmEditor* editor = nullptr;
};

std::string SubMenuOf(const QORBaseUnknown_var& object) {
  std::string names;
  QORIContextualSubMenu_var menu = object;
  for (QORCmdAccess* entry = menu ? menu->GetContextualSubMenu() : nullptr; entry; entry = entry->GetNext())
    names += (names.empty() ? "" : " ") + entry->GetName().Characters();
  return names;
}
}  // namespace

TEST_F(PartWorkshop, DeclaresItsHeadersOnce) {
  std::string declared;
  for (auto* header : QORCommandHeader::GetHeaderList()) {
    const std::string& name = header->GetIdentifier().Characters();
    if (declared.empty() && name != "UpdateHeader") continue;
    declared += name + " ";
    EXPECT_FALSE(header->GetDialogShortHelp().IsEmpty()) << name;
    if (name == "ApplyMaterial") break;
  }
  EXPECT_EQ(declared,
            "UpdateHeader UpdateCSOHeader UpdateLink UpdateAllLink Force SetCurrentFeatureCSO SetCurrentFeature "
            "SetMainTool PrtInactive PrtActive PrtSwapActive PrtResetProp Replace Delete EditFormula RenameParm "
            "CalculatorHeader MMUIIsolate ReorderFeature EditParmFeature EditParmFeature EditComponent "
            "NormalViewHeader EditParm ParentChildren DefineFeature QORCreateHSXBody CreateConstraint "
            "ConstraintWithPanel FilterConstraint SketchHeader ChangeSketchSupport MeasureBetween MeasureItem "
            "ApplyMaterial ");
  size_t count = QORCommandHeader::GetHeaderList().size();
  PartModel other;
  other.MakePart("Other");
  Close(OpenToo(other));
  EXPECT_EQ(QORCommandHeader::GetHeaderList().size(), count);
}

TEST_F(PartWorkshop, OffersWhatSuitsTheObject) {
  Feature pad = Shape("Pad", Rectangle(0, 0, 100, 60), 10), pocket = Shape("Pocket", Circle(50, 30, 5), 0, 10);
  Feature free = NewSketch(), second = AddBody("Second");
  EXPECT_EQ(SubMenuOf(second), "PrtResetProp") << "it is empty";
  Feature inSecond = Shape("Pad", Rectangle(0, 0, 10, 10), 20);
  EXPECT_EQ(SubMenuOf(pad), "EditParmFeature Separator1 ReorderFeature Separator2 PrtResetProp")
      << "it begins the part";
  EXPECT_EQ(SubMenuOf(pocket), "EditParmFeature Separator1 ReorderFeature PrtInactive Separator2 PrtResetProp");
  EXPECT_EQ(SubMenuOf(free), "Separator1 ChangeSketchSupport");
  EXPECT_EQ(SubMenuOf(body), "BoolRemoveLump Separator2 PrtResetProp");
  EXPECT_EQ(SubMenuOf(second),
            "BoolAssemble BoolAdd BoolRemove BoolIntersect BoolTrim BoolRemoveLump Separator2 PrtResetProp");
  EXPECT_EQ(SubMenuOf(part), "UpdateAllLink");
  PartModel other;
  Feature elsewhere = other.MakePart("Other");
  EXPECT_EQ(SubMenuOf(elsewhere), "") << "nobody edits that part";
}

// The switch is read once in a process, so it takes one of its own.
TEST(EnteredBodiesDeathTest, AreWorkedInWithTheirWorkbench) {
  testing::GTEST_FLAG(death_test_style) = "threadsafe";
  EXPECT_EXIT(
      {
        setenv("OPENFEATURE_JWR3", "", 1);
        struct Entered : PartWorkshop {
          void TestBody() override {}
        } work;
        auto* workshop = QORApplicationFrame::GetFrame()->GetWorkshop("PrtWks");
        workshop->AddWorkbench(new QORCmdWorkbench("QORHSXUIWorkbench"));
        std::cerr << work.Play(
            "start Sketch \"XY rectangle 0 0 100 60\"\nstart Pad \"Sketch.1 20\"\nexpect workbench \"PrtWks PrtCfg\"\n"
            "start QORCreateHSXBody\nexpect workbench \"PrtWks QORHSXUIWorkbench\"\n"
            "select Part\\PartBody\\Pad.1\nstart SetCurrentFeatureCSO\nexpect workbench \"PrtWks PrtCfg\"\n"
            "doubleclick Part\\PartBody\\Open_body.1\nexpect workbench \"PrtWks QORHSXUIWorkbench\"\n"
            "start QORExitWorkbench\nexpect workbench \"PrtWks PrtCfg\"\n");
        std::cerr << "goes on at " << work.Face()->GetCurrentFeature()->GetName().ToUtf8();
        std::_Exit(0);
      },
      testing::ExitedWithCode(0), testing::StrEq("goes on at Pad.1"));
}

// Whichever body is the main one now.
TEST_F(PartWorkshop, GuardsWhatThePartNeeds) {
  Feature second = AddBody("Second"), plane = Face()->GetReferencePlanes()[1];
  auto isAvailable = [&](const char* header, const QORListValQORISpecObject_var& selected) {
    Select(selected);
    return QORCommandHeader::GetHeaderFromList(header)->IsAvailable() != 0;
  };
  for (const Feature& needed : {body, plane, part}) EXPECT_FALSE(isAvailable("Cut", {needed})) << needed->GetName();
  EXPECT_TRUE(isAvailable("Cut", {second}));
  EXPECT_FALSE(isAvailable("SetMainTool", {body, second}));
  EXPECT_FALSE(isAvailable("SetMainTool", {plane}));
  EXPECT_TRUE(isAvailable("SetMainTool", {second}));
  EXPECT_EQ(Play("start SetMainTool"), "");
  EXPECT_TRUE(Face()->GetMainTool() == second);
  EXPECT_TRUE(isAvailable("Cut", {body}));
  EXPECT_FALSE(isAvailable("Cut", {second}));
}

TEST_F(PartWorkshop, KeepsWhatTheShapesStandOn) {
  Feature base = Rectangle(0, 0, 100, 60), pad = Shape("Pad", base, 10);
  auto deletable = [](const Feature& feature) {
    int ok = 0;
    QORUnicodeString message;
    QORICCPable_var(feature)->CanBeDeleted({}, ok, message);
    return ok != 0;
  };
  EXPECT_TRUE(deletable(pad) && deletable(base)) << "nothing stands on them";
  Feature hole = Circle(50, 30, 5), pocket = Shape("Pocket", hole, 0, 10);
  EXPECT_FALSE(deletable(pad) || deletable(base));
  EXPECT_TRUE(deletable(pocket) && deletable(hole));
  EXPECT_FALSE(deletable(pocket->GetAttribute("FirstLength")->GetSpecObject())) << "it belongs to the pocket";
  EXPECT_FALSE(deletable(body) || deletable(Face()->GetReferencePlanes()[1]));
}

// Modes 0 to 10, 40 and 41, as an available header of each tells.
TEST_F(PartWorkshop, HeadersFollowTheStateOfThePart) {
  std::vector<std::pair<int, std::unique_ptr<QORMMUIModelHeader>>> headers;
  for (int mode : {0, 1, 2, 3, 4, 6, 7, 10, 40, 41})
    headers.emplace_back(mode, new QORMMUIModelHeader(("Mode" + std::to_string(mode)).c_str(), "", "", nullptr, mode));
  auto available = [&] {
    QORApplication::MainApplication()->Idle();
    std::string modes;
    for (auto& [mode, header] : headers)
      if (header->IsAvailable()) modes += std::to_string(mode) + " ";
    return modes;
  };
  EXPECT_EQ(available(), "0 7 41 ");
  EXPECT_EQ(Play("start Sketch \"XY rectangle 0 0 100 60\"\ndoubleclick PartBody\\Sketch.1\ndoubleclick Part"), "");
  EXPECT_EQ(available(), "0 1 7 41 ");
  EXPECT_EQ(Play("start Pad \"Sketch.1 10\""), "");
  EXPECT_EQ(available(), "0 1 2 3 4 6 7 10 41 ");
  AddBody("Second");
  EXPECT_EQ(available(), "0 1 3 4 6 7 ");

  PartModel other;
  other.MakePart("Other");
  QORFrmEditor* inFront = OpenToo(other);
  headers.clear();  // their own editor forgets them
  Close(inFront);
  AddBody("Third");
  QORApplication::MainApplication()->Idle();
}

TEST_F(PartWorkshop, UpdateFollowsThePartInFront) {
  QORMMUpdateHeader* header = QORMMUpdateHeader::GetUpdateHeader();
  ASSERT_TRUE(header);
  EXPECT_TRUE(header->GetFeature() == part);
  PartModel other;
  Feature behind = other.MakePart("Other");
  QORFrmEditor* second = OpenToo(other);
  EXPECT_TRUE(header->GetFeature() == behind);
  auto* layout = QORFrmLayout::GetCurrentLayout();
  qor::Turn::Get().Input([&] { layout->SetCurrentWindow(editor->GetWindows()[0]); });
  EXPECT_TRUE(header->GetFeature() == part);
  Close(second);
  EXPECT_TRUE(header->GetFeature() == part) << "the one that closed was behind";

  QORMMUpdateHeader own("Own", "", "", nullptr, 1);  // its command exists
  own.SetFeature(part);
  EXPECT_FALSE(own.IsAvailable());
  Shape("Pad", Rectangle(0, 0, 100, 60), 10);
  EXPECT_TRUE(own.IsAvailable());
  Update();
  EXPECT_FALSE(own.IsAvailable());
}

TEST_F(PartWorkshop, ForgetsSketchesThatWereLeftEmpty) {
  Rectangle(0, 0, 100, 60);
  NewSketch();
  EXPECT_EQ(Children(body), "Sketch.1 Sketch.2");
  EXPECT_EQ(Play("doubleclick PartBody\\Sketch.1\nexpect active Part\\PartBody\\Sketch.1\ndoubleclick Part\n"
                 "doubleclick PartBody\\Sketch.2\ndoubleclick Part\nexpect active Part"),
            "");
  EXPECT_EQ(Children(body), "Sketch.1");
  EXPECT_EQ(Play("undo"), "");
  EXPECT_EQ(Children(body), "Sketch.1 Sketch.2");
}

TEST_F(PartWorkshop, GoesOnInWhatHeldASketchThatIsGone) {
  const std::string sketch = "Part\\PartBody\\Sketch.1\n",
                    inSketch = "doubleclick " + sketch + "expect active " + sketch,
                    inBody = "expect active Part\\PartBody\n";
  EXPECT_EQ(Play("start Sketch \"XY rectangle 0 0 100 60\"\n" + inSketch + "select " + sketch + "start Delete\n" +
                 inBody + "undo\n" + inSketch + "repeat undo\n" + inBody),
            "");
}

TEST_F(PartWorkshop, WindowsBeginAtAFixedPlace) {
  QORI3DCamera_var camera = QORIPersistentCamera_var(QORBaseUnknown_var(model.document))->GetCamera();
  QORMathPoint eye = camera->GetOrigin();
  EXPECT_NEAR(eye.GetX(), 411.502, 1e-3);
  EXPECT_NEAR(eye.GetY(), 183.9455, 1e-3);
  EXPECT_NEAR(eye.GetZ(), 216.4035, 1e-3);

  Shape("Pad", Rectangle(0, 0, 100, 60), 10);
  Update();
  QORIDocumentEdit_var edit = QORBaseUnknown_var(model.document);
  std::unique_ptr<QORPixelImage> image(static_cast<QORPixelImage*>(edit->MemoryDraw("RGB", 90, 60)));
  ASSERT_TRUE(image && image->GetWidth() == 90 && image->GetHeight() == 60);

  EXPECT_FALSE(std::equal(image->GetPixel(0, 0), image->GetPixel(1, 0), image->GetPixel(45, 30)))
      << "the plate is in the middle";
}
