// Foreign assemblies become products, and programs of others convert what we cannot read.
#include <gtest/gtest.h>

#include <array>
#include <cstdlib>
#include <filesystem>
#include <fstream>

#include "CellImport/assemblies/building.h"
#include "CellImport/assemblies/import.h"
#include "CellImport/documents/QORxxxDocument.h"
#include "CellImport/documents/converters.h"
#include "CellImport/facets/building.h"
#include "CellImport/facets/readers.h"
#include "ForeignPrefs/foreign_settings.h"
#include "NumKit/QORMathTransformation.h"
#include "features/QORISpecObject.h"
#include "features/QORInit.h"
#include "features/documents/QORDocument.h"
#include "knowledge/QORICkeParm.h"
#include "knowledge/QORIParmPublisher.h"
#include "products/QORIAProduct.h"
#include "products/QORIPrdProperties.h"
#include "products/services.h"
#include "scene/QORI3DGeoVisu.h"
#include "scene/rep_files.h"
#include "system/errors.h"
#include "system/files.h"
#include "system/settings.h"

namespace fs = std::filesystem;

namespace {
constexpr char triangle[] =
    "solid a\nfacet normal 0 0 1\nouter loop\nvertex 0 0 0\nvertex 1 0 0\nvertex 0 1 0\nendloop\nendfacet\nendsolid\n";

std::string Header(const std::string& name, const std::string& place) {
  return "**Name\n" + name + "\n**Parent\n\n**Filename\n\n**XforMatrix\n1 0 0 0 1 0 0 0 1 " + place +
         "\n**attribs\n**endattribs\n";
}

std::string Part(const std::string& file, const std::string& place) {
  return "Part\n**Name\na\n**Parent\nb\n**Filename\n" + file + "\n**XforMatrix\n1 0 0 0 1 0 0 0 1\n" + place +
         "\n**endpart\n";
}

struct ForeignAssemblies : testing::Test {
  ForeignAssemblies() {
    fs::create_directories(folder / "bin");
    std::string path = (folder / "bin").string() + ":" + std::getenv("PATH");
    setenv("PATH", path.c_str(), 1);
    setenv("QORTemp", folder.c_str(), 1);
    document = QORDocument::Create((folder / "Root.QORProduct").c_str(), "QORProduct");
    QORInit_var(QORBaseUnknown_var(document))->Init(0);
    root = VMKGiveDocRootProduct(QORBaseUnknown_var(document));
  }

  ~ForeignAssemblies() override {
    document->Close();
    fs::remove_all(folder);
  }

  std::string Write(const std::string& name, const std::string& text) {
    std::ofstream(folder / name) << text;
    return folder / name;
  }

  std::string Read(const std::string& name) { return qor::ReadFile((folder / name).c_str()); }

  // A converter of a few lines; its arguments are noted in "arguments".
  void Install(const std::string& name, const std::string& lines) {
    Write("bin/" + name, "#!/bin/sh\nprintf '%s\\n' \"$@\" >" + (folder / "arguments").string() + "\n" + lines + "\n");
    fs::permissions(folder / "bin" / name, fs::perms::owner_all);
  }

  QORIProduct_var Import(const std::string& file, const char* suffix) {
    QORIProduct* made = nullptr;
    QORImportForeignAssembly(QORISpecObject_var(root)->GetFeatContainer(), root, file, made, suffix, nullptr, 0);
    return qor::Take(made);
  }

  // "Axle.1 0 0 0 (wheel.1 50 0 0)" and so on.
  std::string Tree(const QORIProduct_var& product) {
    std::string text = product->GetInstanceName().ToUtf8();
    QORMathVector place = QORIMovable_var(product)->WorldPlace().GetVector();
    for (double number : {place.GetX(), place.GetY(), place.GetZ()}) text += " " + std::to_string(std::lround(number));
    for (const QORIProduct_var below : QORIAProduct_var(product)->ListProducts()) text += " (" + Tree(below) + ")";
    return text;
  }

  bool Shows(const std::string& file, const char* type) {
    QORDocument* shown = QORDocument::Create(file.c_str(), type);
    Flush(qor::Guard([&] { QORIPersistent_var(QORBaseUnknown_var(shown))->Load(file.c_str(), 0); }));
    bool shows = !QORI3DGeoVisu_var(QORBaseUnknown_var(shown))->GetRep()->GetChildren().empty();
    shown->Close();
    return shows;
  }

  fs::path folder = fs::temp_directory_path() / ("foreign" + std::to_string(getpid()));
  QORDocument* document;
  QORIProduct_var root;
};
}  // namespace

TEST_F(ForeignAssemblies, AreBuiltFromTheirLayout) {
  std::string wheel = Write("wheel.stl", triangle);
  QORUnicodeString name = "wheel";
  std::string car = "Version 1\r\nBeginProductStructure\nAssembly\n" + Header("Car", "0 0 0") + "Assembly\n" +
                    Header("Axle", "0 0 0") + "**endassembly\n" + Part("wheel.stl", "50 0 0") + Part(wheel, "-50 0 0") +
                    "**ENDASM\nAxle\nAssembly\n" + Header("Axle", "0 200 0") +
                    "**endassembly\nPart\npassed over\n**ENDASM\nAxle\nAssembly\n" + Header("Car", "1 1 1") +
                    "**endassembly\n**ENDASM\nCar\n**ENDASM\nCar\nEndOfProductStructure\n";
  std::string file = Write("car.QORPSLayout", car);
  EXPECT_EQ(Tree(Import(file, "QORPSLayout")),
            "Car.1 0 0 0 (Axle.1 0 0 0 (wheel.1 50 0 0) (wheel.2 -50 0 0)) "
            "(Axle.2 0 200 0 (wheel.1 50 200 0) (wheel.2 -50 200 0))");
  QORIProduct_var found = PrdFindImported(name, QORISpecObject_var(root)->GetFeatContainer(), root);
  EXPECT_EQ(found->ListShapes()[1].ToUtf8(), wheel) << "it lies beside the layout";
  // Its y is above, its z in front.
  for (const char* variable : {"VMKNAVORIENTATIONSETTINGS"}) setenv(variable, "1", 1);
  auto* settings = QORSettingRepository::GetRepository("ZederIVA");
  QORString vertical("y"), front("z");
  settings->WriteSetting("OrientVertical", &vertical, 1);
  settings->WriteSetting("OrientFront", &front, 1);
  EXPECT_EQ(Tree(Import(file, "QORPSLayout")).substr(0, 62),
            "Car.2 0 0 0 (Axle.1 0 0 0 (wheel.1 0 50 0) (wheel.2 0 -50 0)) ");
  unsetenv("VMKNAVORIENTATIONSETTINGS");
  // A file may hold more than one.
  int before = QORIAProduct_var(root)->ListProducts().Size();
  Import(Write("two.QORPSLayout", "BeginProductStructure\nAssembly\n" + Header("One", "1 0 0") + "**ENDASM\nOne\n" +
                                      "Assembly\n" + Header("Two", "2 0 0") + "**ENDASM\nTwo\nEndOfProductStructure\n"),
         "QORPSLayout");
  EXPECT_EQ(QORIAProduct_var(root)->ListProducts().Size(), before + 2);
  // One that breaks off somewhere is told, and does no harm.
  for (std::size_t size = 0; size < car.size(); size += 11)
    Import(Write("cut.QORPSLayout", car.substr(0, size)), "QORPSLayout");
}

// A file beside the shape tells more of the part. The user may have other words for it.
TEST_F(ForeignAssemblies, BringTheirAttributes) {
  Write("wheel.fgr", "shape");
  Write("wheel.cmis",
        "PartNumber\tignored\n**attributes\nNummer\tW-12\n`Revision`=B\nMaterial\tsteel\n**endattributes\n");
  setenv("VMKNAVATTRIBUTECORRESPONDENCE", Write("words", "\tRevision\tNomenclature\nNummer \t PartNumber\n").c_str(),
         1);
  QORIProduct_var car = Import(
      Write("car.QORPSLayout", "BeginProductStructure\nAssembly\n" + Header("Car", "0 0 0") +
                                   Part(folder / "wheel.fgr", "1 0 0") + "**ENDASM\nCar\nEndOfProductStructure\n"),
      "QORPSLayout");
  QORIProduct_var wheel = QORIAProduct_var(car)->ListProducts()[1];
  EXPECT_EQ(wheel->GetIdentifierText(), "W-12");
  EXPECT_EQ(wheel->GetRevision(), "B");
  EXPECT_EQ(wheel->GetNomenclature(), "");
}

// A converter that knows what its files are builds the tree itself.
TEST_F(ForeignAssemblies, TellWhatStandsInARobotCell) {
  const double origin[12] = {1, 0, 0, 0, 1, 0, 0, 0, 1}, beside[12] = {1, 0, 0, 0, 1, 0, 0, 0, 1, 0, 700, 0};
  SetRootContainer(QORISpecObject_var(root)->GetFeatContainer(), root);
  EXPECT_EQ(PushAssemblyFileLevel("/cell.wc", origin, 0, 0, nullptr, "MrlWorkcell", "Cell"), foreign::Created);
  QORIMovable_var arm;
  for (auto& place : {origin, beside}) EXPECT_EQ(AddPart("/arm.pdb", place, &arm, "pdb", "Arm", 1), foreign::Created);
  EXPECT_EQ(PushAssemblyLevel("Cell", origin, nullptr), foreign::Cyclic);
  PopAssemblyLevel();
  QORIProduct* made = nullptr;
  FinishImport(made);
  QORIProduct_var cell = qor::Take(made);
  EXPECT_EQ(Tree(cell), "Cell.1 0 0 0 (Arm.1 0 0 0) (Arm.2 0 700 0)");

  auto texts = [](const QORIProduct_var& product) {
    QORListValQORISpecObject_var parameters;
    QORIPrdProperties_var(product)->GetParameterSet()->GetDirectChildren(QORICkeParm::ClassName(), parameters);
    std::string all;
    for (const QORICkeParm_var parameter : parameters) all += parameter->AsShown().ToUtf8() + " ";
    return all;
  };
  EXPECT_EQ(texts(cell), "MrlWorkcell /cell.wc ");
  EXPECT_EQ(texts(QORIProduct_var(QORBaseUnknown_var(arm))), "MrlPart /arm.pdb ");
}

TEST_F(ForeignAssemblies, TellAxisSystems) {
  const std::string axis = "**axis\n1 0 0 0 1 0\n0 0 1 2.5 0 0\nname a\n**endaxis\n";
  const std::tuple<std::string, int, int> files[] = {
      {"other\n" + axis + axis, 0, 2}, {axis + "**axis\n1 0", 3, 0}, {axis + "**endaxis\n", 3, 0}, {"", 0, 0}};
  for (auto& [text, status, expected] : files) {
    int count = -1;
    QORRawCollPV axes;
    EXPECT_EQ(QORMisc::GetAxis(Write("axes", text).c_str(), count, axes), status) << text;
    EXPECT_EQ(count, expected) << text;
    EXPECT_EQ(axes.Size(), expected) << text;
    for (void* numbers : axes) {
      EXPECT_EQ(static_cast<float*>(numbers)[9], 2.5f);
      delete[] static_cast<float*>(numbers);
    }
  }
}

TEST_F(ForeignAssemblies, AreConvertedByPrograms) {
  std::string part = Write("part.prt.3", "#UGC:2 PART"), shape = Write("shape.stl", triangle);
  EXPECT_FALSE(Shows(part, "prt")) << "no program";
  Install("DezODuZaz", "kill -9 $$");
  EXPECT_FALSE(Shows(part, "")) << "the suffix tells the type, whatever the version";
  EXPECT_EQ(Read("arguments"), "-c\n" + (folder / "DezODuZazConfigs.txt").string() + "\n-i\n" + part + "\n-o\n" +
                                   (folder / "part.fgr").string() + "\n");
  EXPECT_EQ(Tree(Import(part, "prt")), "part.1 0 0 0") << "its file is its shape";

  // Each writes its assembly where it is told to, and the last one where it always does.
  std::string in = folder.string() + "/", layout = in + "Layout.QORPSLayout";
  std::string made = Write(
      "made", "BeginProductStructure\nAssembly\n" + Header("Car", "7 0 0") + "**ENDASM\nCar\nEndOfProductStructure\n");
  const std::array<std::string, 4> programs[] = {
      {"DezODuZaz", "all.asm", "asm", "-c\n" + in + "DezODuZazConfigs.txt\n-i\n" + in + "all.asm\n-o\n" + layout},
      {"ZUZeZuz", "part.prt", "prt",
       "-i\n" + in + "part.prt\n-c\n" + in + "ZUZeZuzConfigs.txt\n-ops\n" + layout + "\n-d\n" + in + "out"},
      {"ZUVERIzIdu", "part.mf1", "mf1", "-i\n" + in + "part.mf1\n-o\n" + in + "part.fgr"}};
  int isAssociative = 0;
  QORString out((in + "out").c_str());
  foreign::Repository()->WriteSetting("UGAssociativeMode", &isAssociative, 1);
  foreign::Repository()->WriteSetting("UGOutputPath", &out, 1);
  for (auto& [program, file, suffix, arguments] : programs) {
    Install(program, "cp '" + made + "' '" + layout + "'");
    QORIProduct_var car = Import(Write(file, "no part of Pro/ENGINEER"), suffix.c_str());
    ASSERT_TRUE(car) << program;
    EXPECT_EQ(Tree(car).substr(5), " 7 0 0") << program;
    EXPECT_EQ(Read("arguments"), arguments + "\n");
    Install(program, "");
    EXPECT_FALSE(Import(in + file, suffix.c_str())) << program << " wrote nothing, and the one before is gone";
  }
}

// What was converted once is found again, until its file changes.
TEST_F(ForeignAssemblies, ShowTheirShapesFromTheCache) {
  auto runs = [&](const std::string& file, const char* type) {
    fs::remove(folder / "arguments");
    EXPECT_TRUE(Shows(file, type)) << file;
    return std::ranges::count(Read("arguments"), '\n');
  };
  std::string cell = Write("cell.rob", "cell"), mesh = Write("mesh.stl", triangle);
  Install("convert", "cp '" + mesh + "' \"$5\"");
  setenv("VMKNAV_CONVCOMMAND", "convert", 1);
  EXPECT_EQ(runs(cell, "xxx"), 5) << "the file, and one for each format";
  EXPECT_EQ(runs(cell, "xxx"), 0);
  Write("cell.rob", "changed");
  EXPECT_EQ(runs(cell, "xxx"), 5);
  unsetenv("VMKNAV_CONVCOMMAND");

  QOR3DBagRep_var bag = qor::Take(new QOR3DBagRep);
  bag->AddChild(QORRep_var(qor::Take(QORNavReadSTL(mesh.c_str(), 0, 1))));
  std::string shape = folder / "shape.fgr", part = Write("part.prt", "?UGII");
  ASSERT_EQ(QORWriteFgr(bag, shape.c_str()), 0);
  EXPECT_TRUE(IsUGFile(part.c_str()));
  EXPECT_FALSE(IsProEFile(part.c_str()));
  Install("ZUZeZuz", "cp '" + shape + "' \"$6\"");
  Install("ZUVERIzIdu", "cp '" + shape + "' \"$4\"");
  for (int isActive : {0, 1}) {
    QORSettingRepository::GetRepository("ZALVOGen8Cache")->WriteSetting("CacheActivation", &isActive, 1);
    EXPECT_EQ(runs(part, "prt"), 6);
    EXPECT_EQ(runs(part, "prt"), isActive ? 0 : 6);
    EXPECT_FALSE(fs::exists(folder / "part.fgr"));
    std::string ideas = Write("part.mf1", std::to_string(isActive));
    EXPECT_EQ(runs(ideas, "mf1"), 4);
    EXPECT_EQ(runs(ideas, "mf1"), isActive ? 0 : 4);
  }
}

// The library of robot cells builds the shape by our functions.
TEST_F(ForeignAssemblies, ShowRobotCells) {
  std::string cell = Write("cell.pdb", "cell");
  EXPECT_FALSE(Shows(cell, "xxx")) << "no library";
  QORxxxDocument::MirelFgrMain = [](char*, char*) { return CreateBagRep() + CreateWireframeCustomRep(); };
  EXPECT_TRUE(Shows(cell, "xxx"));
  QORxxxDocument::MirelFgrMain = [](char*, char*) { return 1; };
  EXPECT_FALSE(Shows(cell, "xxx")) << "not the one before";
  QORxxxDocument::MirelFgrMain = nullptr;
}

// Names are names, whatever stands in them.
TEST_F(ForeignAssemblies, InArchivesRunNothing) {
  Install("ZUVERIzIdu", "");
  fs::path odd = folder / "-x; touch pwned $(id):b.mf";
  Write("part.mf1", "part");
  Write("evil", "evil");
  std::string pack = "cd '" + folder.string() + "' && tar --force-local -P -cf './" + odd.filename().string() +
                     "' --transform 's,^evil,../../evil2,' part.mf1 evil";
  ASSERT_EQ(std::system(pack.c_str()), 0);
  Shows(odd, "mf");
  EXPECT_NE(Read("arguments").find("part.mf1\n-afgr\n"), std::string::npos);
  EXPECT_FALSE(fs::exists(folder / "pwned"));
  EXPECT_FALSE(fs::exists(folder / "evil2"));
  EXPECT_FALSE(fs::exists("pwned"));
}
