#include <cmath>
#include <filesystem>
#include <random>

#include "features/LifeCycleObject.h"
#include "features/QORSpecRoot.h"
#include "features/journal/Journal.h"
#include "features/update/QORSpecCycleError.h"
#include "knowledge/QORCkeImportServices.h"
#include "knowledge/QORCkeNaming.h"
#include "knowledge/QORIAddLibrary.h"
#include "knowledge/QORICkeDesignTable.h"
#include "knowledge/QORICkeSheet.h"
#include "knowledge/tests/Model.h"
#include "system/events.h"
#include "system/files.h"

#include <fstream>

namespace {

TEST_F(Model, FormulasComputeAndCheckDimensions) {
  QORICkeParm_var a = Length("a", 0.02), b = Length("Second length", 0.03),
                  angle = Published(factory->MakeAngle("w", M_PI / 6)),
                  mass = Published(factory->MakeOfMagnitude(QORParmDictionary::FindMagnitude("MASS"), "m1", 3)),
                  flag = Published(factory->MakeBoolean("on", QORCke::True)),
                  text = Published(factory->MakeText("word", "x"));

  struct {
    const char* magnitude;
    const char* body;
    double result;
  } good[] = {
      {"Length", "a + `Second length`*2", 0.08},
      {"Length", "a + 0.01", 0.03},  // a bare number counts as metres
      {"Length", "-a + 5mm * 4 + 1 in", 0.0254},
      {"Length", "a * w", 0.02 * M_PI / 6},  // an arc
      {"Length", "sqrt(a**2 + 9e-4)", std::sqrt(13e-4)},
      {"Length", "if (a > `Second length` or not on) a else max(a, 25 mm, 1cm)", 0.025},
      {"Length", "if(not`on`or`a`<1mm)`a`else`Second length`", 0.03},
      {"Area", "a * `Second length`", 6e-4},
      {"Density", "m1 / a**3", 3 / 8e-6},
      {"Angle", "asin(a / 40mm)", M_PI / 6},
      {"Angle", "90deg", M_PI / 2},
      {"Angle", "w + 0.1 - w", 0.1},
      {"Length", "w / 1deg * 1mm + sin(w) * a", 0.04},
      {"Real", "2 ** 3 ** 2 - 10 / 4 / 5", 511.5},
      {"Real", "sin(w) + cos(PI)", -0.5},
      {"Real", "if (word == \"x\" and a <> `Second length`) 1 else 2", 1},
      {"Integer", "7 / 2", 4},
      {"Real", "floor(36mm / 12mm) + 10 * ceil(35mm / 5mm) + 100 * round(12.5mm / 5mm)", 373},
      {"Real", "if (9mm >= 3 * 3mm and not 9mm > 1mm + 8mm and 0.3mm - 3 * 0.1mm == 0mm) 1 else 2", 1},
  };

  for (auto& [magnitude, body, result] : good) {
    QORICkeParm_var output = factory->MakeOfMagnitude(QORParmDictionary::FindMagnitude(magnitude), "out", 0);
    ASSERT_FALSE(qor::Guard([&] { Formula(output, body); })) << body;
    EXPECT_NEAR(Value(output), result, 1e-12 * (1 + std::fabs(result))) << body;
  }

  const char* const bad[] = {"a + m1", "a * a",        "sin(a)", "a ** w",          "a +",        "(a",     "a)", "b",
                             "a > 1",  "\"x\"",        "on + 1", "if (a) a else a", "unknown(a)", "\"x",    "a1", "3 a",
                             "min()",  "word < \"y\"", "1e999",  "30deg",           "2 * w + 1",  "atan(1)"};
  QORICkeParm_var output = Length("out", 7);
  for (const char* body : bad) {
    QORError* error = qor::Guard([&] { Formula(output, body); });
    ASSERT_TRUE(error) << body;
    EXPECT_TRUE(error->IsAKindOf("QORCkeError"));
    Flush(error);
  }
  EXPECT_EQ(Value(output), 7);
  EXPECT_FALSE(output->Driver()) << "a refused formula leaves nothing behind";

  const std::pair<const char*, const char*> told[] = {{"10mm 5 mm", "5 mm"}, {"5mm`Second length`", "Second length"}};
  for (auto [body, unexpected] : told) {
    QORError* error = qor::Guard([&] { Formula(output, body); });
    ASSERT_TRUE(error) << body;
    EXPECT_EQ(error->GetNLSMessage().ToUtf8(), "Formula: \"" + std::string(unexpected) + "\" is not expected here.");
    Flush(error);
  }
}

TEST_F(Model, FormulasCanBeLongAndNotTooDeep) {
  Published(factory->MakeOfMagnitude(QORParmDictionary::FindMagnitude("Real"), "a", 1));
  auto repeated = [](const std::string& text, int times) {
    std::string all;
    while (times--) all += text;
    return all;
  };

  struct {
    std::string body;
    double result;  // 0: refused
  } cases[] = {
      {repeated("a + ", 20000) + "a", 20001},
      {"a" + repeated(" * 1", 20000), 1},
      {"if (" + repeated("a > 2 or ", 20000) + "a < 2) 3 else 4", 3},
      {repeated("(", 200) + "a" + repeated(")", 200), 1},
      {repeated("(", 20000) + "a" + repeated(")", 20000), 0},
      {repeated("-", 40) + "a", 1},
      {repeated("-", 20000) + "a", 0},
      {"if (" + repeated("not ", 20000) + "a > 1) 3 else 4", 0},
      {"a" + repeated(" ** 1", 20000), 0},
      {repeated("if (a > 2) 1 else ", 20000) + "1", 0},
  };

  for (auto& [body, result] : cases) {
    SCOPED_TRACE(body.substr(0, 40));
    QORICkeParm_var output = factory->MakeOfMagnitude(QORParmDictionary::FindMagnitude("Real"), "out", 0);
    QORError* error = qor::Guard([&] { Formula(output, body.c_str()); });
    EXPECT_EQ(!error, result != 0);
    Flush(error);
    EXPECT_EQ(Value(output), result);
  }
}

TEST_F(Model, RelationsFollowTheirInputs) {
  QORICkeParm_var a = Length("a", 0.04), b = Length("b", 0), c = Length("c", 0), d = Length("d", 0);
  // Made backwards, so that the order must come from the inputs.
  Formula(d, "c + 1mm");
  Formula(c, "b * 2");
  QORICkeRelationExp_var half = factory->MakeFormula("", "", b, {a}, "a1/2", nullptr);
  QORKweServices::AddToCurrentRelationSet(half, publisher);
  EXPECT_EQ(Value(b), 0.02) << "computed at once";
  Send();
  EXPECT_NEAR(Value(d), 0.041, 1e-15);

  QORISpecObject_var shape = Shape("S", d);
  part->Update(nullptr);
  a->PutReal(0.1);
  EXPECT_FALSE(shape->IsUpToDate(nullptr));
  EXPECT_EQ(Value(b), 0.02);
  Send();
  EXPECT_EQ(Value(b), 0.05);
  EXPECT_NEAR(Value(d), 0.101, 1e-15);
  part->Update(nullptr);
  EXPECT_EQ(Builds(shape), 2);
  EXPECT_TRUE(part->IsUpToDate(nullptr));

  EXPECT_EQ(b->Driver(), half);
  EXPECT_TRUE(b->IsReadOnly());
  half->Deactivate();
  a->PutReal(0.2);
  Send();
  EXPECT_EQ(Value(b), 0.05) << "an inactive formula leaves the value";
  EXPECT_FALSE(b->Driver());
  EXPECT_EQ(b->Relations(QORICkeParm::Writers).Locate(half), 1);
  EXPECT_EQ(a->Relations(QORICkeParm::Readers).Locate(half), 1);
  half->Activity()->PutBoolean(QORCke::True);
  EXPECT_EQ(Value(b), 0.1) << "the activity parameter switches it, too";

  Formula(half->Activity(), "a < 0.5");  // made after the formula that it switches
  a->PutReal(1);
  Send();
  EXPECT_EQ(Value(b), 0.1);
  EXPECT_FALSE(b->IsReadOnly());
  a->PutReal(0.4);
  Send();
  EXPECT_EQ(Value(b), 0.2);
}

TEST_F(Model, ALoopLeavesTheSolverAfterTheOthers) {
  QORICkeParm_var a = Length("a", 0.01), b = Length("b", 0.02), c = Length("c", 0), d = Length("d", 0);
  Formula(a, "b");
  Formula(b, "a");
  Formula(c, "d*2");
  d->PutReal(0.005);
  QORError* error = qor::Guard([&] { Send(); });
  ASSERT_TRUE(error);
  auto* cycle = dynamic_cast<QORSpecCycleError*>(error);
  ASSERT_TRUE(cycle);
  EXPECT_TRUE(cycle->IsLooped());
  EXPECT_TRUE(cycle->GetCycle().Locate(a));
  Flush(error);
  EXPECT_EQ(Value(c), 0.01) << "the others ran";
}

TEST_F(Model, RelationsOfMeasuresWaitForGeometry) {
  QORICkeParm_var length = Length("L", 0.01), measure = factory->MakeLength("M", 0), twice = Length("Twice", 0),
                  plain = Length("Plain", 0);
  QORISpecObject_var shape = Shape("S", length);
  publisher->Append(measure);
  Set(shape, "Measure", measure);
  measure->SetNaming(shape, QORCke::True);
  Formula(twice, "M * 2");
  Formula(plain, "L * 2");
  part->Update(nullptr);
  EXPECT_EQ(Value(twice), 0.2);
  length->PutReal(0.02);
  Send();
  EXPECT_EQ(Value(plain), 0.04);
  EXPECT_EQ(Builds(shape), 1) << "the solver builds no geometry";
  EXPECT_EQ(Value(twice), 0.2);
  part->Update(nullptr);
  EXPECT_EQ(Value(twice), 0.4);
  EXPECT_EQ(Builds(shape), 2);
}

TEST_F(Model, FormulasSurviveNewNamesAndDeletedParameters) {
  QORICkeParm_var a = Length("a2", 0.01), b = Length("b", 0), c = Length("c", 0.07);
  QORICkeRelationExp_var formula = Formula(b, "a2 + a2*3");
  EXPECT_EQ(formula->Inputs().Size(), 1);
  QORISpecObject_var(a)->SetName("First length");
  EXPECT_EQ(formula->Body(), "`First length` + `First length`*3");
  QORISpecObject_var(a)->SetName("PI");
  EXPECT_EQ(formula->Body(), "`PI` + `PI`*3") << "the number has no quotes";
  a->PutReal(0.02);
  Send();
  EXPECT_EQ(Value(b), 0.08);
  formula->ReplaceInput(a, c);
  EXPECT_EQ(formula->Body(), "c + c*3");
  EXPECT_NEAR(Value(b), 0.28, 1e-15);
  formula->SetBody("c / 7", {}, publisher);
  EXPECT_NEAR(Value(b), 0.01, 1e-15);

  auto& journal = features::Journal::Get();
  int removal = journal.Begin();
  publisher->RemoveChild(c);
  EXPECT_FALSE(formula->IsActive()) << "without its input";
  EXPECT_NEAR(Value(b), 0.01, 1e-15);
  EXPECT_FALSE(b->IsReadOnly());
  journal.Undo(removal, removal);
  EXPECT_EQ(b->Driver(), formula);
  EXPECT_EQ(formula->Body(), "c / 7");

  publisher->RemoveChild(b);
  EXPECT_TRUE(formula->IsNull()) << "it goes with its last output";
}

TEST_F(Model, TheLastActiveRelationDrives) {
  QORICkeParm_var a = Length("a", 0.01), b = Length("b", 0);
  QORICkeRelationExp_var first = Formula(b, "a"), second = Formula(b, "a*2");
  EXPECT_EQ(b->Driver(), second);
  a->PutReal(0.02);
  Send();
  EXPECT_EQ(Value(b), 0.04);
  second->Deactivate();
  EXPECT_EQ(b->Driver(), first);
  a->PutReal(0.03);
  Send();
  EXPECT_EQ(Value(b), 0.03);
  second->Activate();
  LifeCycleObject_var(second)->remove(0);
  EXPECT_EQ(b->Driver(), first);
}

// Trees and windows look whether a part is up to date while something changes in it.
TEST_F(Model, UndoBringsBackWhatRelationsComputeWhoeverLooksOn) {
  struct Onlooker : QOREventSubscriber {
    void Look(const char*, void*, QORNotification*, void* part, long) {
      static_cast<QORISpecObject_var*>(part)->operator->()->IsUpToDate(nullptr);
    }
  } onlooker;

  std::vector<QORICkeParm_var> lengths;
  for (const char* name : {"a", "b", "c", "d"}) lengths.push_back(Length(name, 0.01));
  part->Update(nullptr);
  onlooker.AddCallback(part, QORSpecRoot::UpdateStampEvent, &Onlooker::Look, &part);
  std::mt19937 random(1);
  auto& journal = features::Journal::Get();
  std::vector<int> done, undone;  // steps
  for (int i = 0; i < 1000; ++i) {
    const unsigned what = random() % 8, output = random() % 3 + 1;
    QORListValQORBaseUnknown_var writers = lengths[output]->Relations(QORICkeParm::Writers);
    QORICkeRelation_var relation = writers.Size() ? writers[int(random() % writers.Size()) + 1] : nullptr;
    if (what < 2) {
      auto &from = what ? undone : done, &to = what ? done : undone;
      if (from.empty()) continue;
      to.push_back(from.back());
      what ? journal.Redo(from.back(), from.back()) : journal.Undo(from.back(), from.back());
      from.pop_back();
    } else {
      done.push_back(journal.Begin());
      undone.clear();
      if (what == 2 || !relation)
        Formula(lengths[output], lengths[random() % output]->Name() + " * 2");
      else if (what == 3 && random() % 2)
        relation->ReleaseOutput(lengths[output]);
      else if (what == 3)
        LifeCycleObject_var(relation)->remove(0);
      else if (what == 4)
        lengths[0]->PutReal(double(random() % 100) / 1000);
      else
        relation->IsActive() ? relation->Deactivate() : relation->Activate();
      Send();
      journal.Commit();
    }
    part->Update(nullptr);
    for (const QORICkeParm_var& length : lengths) {
      QORICkeRelation_var last;
      for (const QORICkeRelation_var writer : length->Relations(QORICkeParm::Writers))
        if (writer->IsActive()) last = writer;
      ASSERT_EQ(length->Driver(), last) << i;
      ASSERT_TRUE(!last || Value(length) == 2 * Value(last->Inputs().First())) << i;
    }
  }
}

TEST_F(Model, ACopyIsNotDrivenByTheRelationOfItsModel) {
  QORICkeParm_var a = Length("a", 0.01), b = Length("b", 0);
  Formula(b, "a");
  QORICkeParm_var copy = qor::Take(QORISpecObject_var(b)->Instanciate("copy", container, 0));
  publisher->Append(copy);
  EXPECT_FALSE(copy->Driver());
  part->Update(nullptr);
  QORISpecObject_var shape = Shape("S", copy);
  part->Update(nullptr);
  a->PutReal(0.05);
  EXPECT_TRUE(shape->IsUpToDate(nullptr));
  Send();
  EXPECT_EQ(Value(copy), 0.01);
}

TEST_F(Model, ADesignTableWritesItsCurrentRow) {
  QORICkeParm_var length = Length("L", 0.01), flag = Published(factory->MakeBoolean("On", QORCke::True));
  QORICkeSheet_var sheet = factory->MakeSheet();
  std::string path = testing::TempDir() + "knowledge_table.txt";
  sheet->SetFile(path.c_str());
  sheet->SetCell(1, 1, length->RelativeName(publisher));
  sheet->SetCell(1, 2, flag->RelativeName(publisher));
  QORICkeDesignTable_var table = factory->MakeDesignTable("Table", "kept values");
  QORKweServices::AddToCurrentRelationSet(table, publisher);
  table->SetSheet(sheet);
  table->ResetColumns();
  EXPECT_EQ(table->Associate("L", length), S_OK);
  EXPECT_EQ(table->Associate("On", flag), S_OK);
  EXPECT_EQ(table->Associate("Off", flag), E_INVALIDARG);

  EXPECT_EQ(table->AddConfiguration(), 1);
  length->PutReal(0.03);
  flag->PutBoolean(QORCke::False);
  EXPECT_EQ(table->AddConfiguration(), 2);
  EXPECT_EQ(qor::ReadFile(path.c_str()), "L\tOn\n0.01\ttrue\n0.03\tfalse\n");

  EXPECT_EQ(table->SetCurrent(1), S_OK);
  EXPECT_EQ(length->AsShown(), "10mm");
  EXPECT_EQ(flag->AsShown(), "true");
  EXPECT_EQ(length->Driver(), table);
  EXPECT_EQ(table->Value(length, 2)->AsReal(), 0.03);
  EXPECT_EQ(table->SetCurrent(3), E_INVALIDARG);
  table->Deactivate();
  EXPECT_EQ(table->SetCurrent(2), S_OK);
  EXPECT_EQ(length->AsShown(), "10mm");
  table->Activate();
  EXPECT_EQ(length->AsShown(), "30mm");

  publisher->RemoveChild(length);
  EXPECT_EQ(table->Parameters().Size(), 1);
  table->SetCurrent(1);
  EXPECT_EQ(flag->AsShown(), "true") << "the other column stays where it is";

  sheet->SetCell(1, 2, "Renamed");
  table->SetCurrent(2);
  QORError* error = qor::Guard([&] { part->Update(nullptr); });
  EXPECT_TRUE(error) << "nobody can tell what the parameter should be";
  Flush(error);
}

// The sheet may get its file after the table got the sheet, and lies beside the document, wherever programs start.
TEST_F(Model, ADesignTableFindsTheFileOfItsSheet) {
  const std::string folder = testing::TempDir() + "knowledge_sheets";
  std::filesystem::create_directory(folder);
  QORICkeSheet_var sheet = factory->MakeSheet();
  sheet->SetCell(1, 1, "L");
  sheet->SetCell(2, 1, "10mm");
  QORICkeDesignTable_var table = factory->MakeDesignTable("Table", "");
  publisher->Append(table);
  table->SetSheet(sheet);
  sheet->SetFile((folder + "/sizes.txt").c_str());
  ASSERT_EQ(sheet->Save(), S_OK);
  EXPECT_EQ(table->ConfigurationCount(), 1);
  sheet->SetFile("sizes.txt");
  const std::string path = folder + "/Part.QORPart";
  document->Save(path.c_str());
  document->Close();

  document = QORDocument::Create(path.c_str(), "QORPart");
  document->Load(path.c_str());
  QORIContainer_var loaded = qor::Take(document->GetRootContainer("QORIContainer"));
  table = loaded->ListMembers(QORICkeDesignTable::ClassName())[1];
  EXPECT_EQ(table->ConfigurationCount(), 1);
  table = QORICkeParmFactory_var(loaded)->MakeDesignTable("Without a file", "");
  EXPECT_FALSE(table->Sheet()) << "the folder of the document is no sheet";
}

TEST_F(Model, ImportsParametersFromAFile) {
  std::string path = testing::TempDir() + "knowledge_import.txt";
  std::ofstream(path) << "Width = 12.5mm\r\n"
                         "Twice\t0mm\tWidth*2 + Later\n"
                         "`PartNumber`=0815-10\n"
                         "`a=b`\t1.10\n"
                         "Later\t1in\n"
                         "Count=12\nOn=true\nno parameter\n\nName=\"12mm\"\n";
  QORISpecObject_var set = QORICkeRelationFactory_var(container)->MakeParameterSet("");
  publisher->Append(set);
  EXPECT_EQ(QORCkeImportServices::CreateParmAndFormulasFromFile(path.c_str(), set, 2), S_OK);
  std::string read;
  for (auto& parameter : QORParmDictionary::VisibleParms(set, false))
    read += parameter->Name().ToUtf8() + ":" + parameter->AsShown().ToUtf8() + ":" +
            parameter->Type()->Name().ToUtf8() + " ";
  EXPECT_EQ(read,
            "Width:12.5mm:Length Twice:50.4mm:Length `PartNumber`:0815-10:String `a=b`:1.10:String Later:25.4mm:Length "
            "Count:12:Real On:true:Boolean Name:12mm:String ");
  EXPECT_EQ(QORParmDictionary::VisibleParms(set, false)[1]->UserAccess(), QORCke::ValueAccess);
  QORParmDictionary::VisibleParms(set, false)[1]->PutReal(0.01);
  Send();
  EXPECT_EQ(QORParmDictionary::VisibleParms(set, false)[2]->AsShown(), "45.4mm");
  EXPECT_EQ(QORCkeImportServices::CreateParmAndFormulasFromFile("/nowhere", set, 2), E_FAIL);
}

// A library that adds a type and a function, as the modeler does.
class TestLibrary : public qor::Answers<qor::Object, QORIAddLibrary> {
  QOR_CLASS(TestLibrary, QORBaseUnknown)

  void AddLibrary() override {
    QORICkeType_var shape = QORParmDictionary::CreateType("Shape", nullptr, "Shape");
    QORCkeFunction& volume = QORParmDictionary::CreateFunction("volume", QORParmDictionary::FindMagnitude("VOLUME"),
                                                               Sum, QORCkeStandardCheckMagnitude, 1);
    volume.arguments.Append(QORParmDictionary::CreateArg("elem", shape, 1));
    volume.category = QORCKE_SF_MEASURES;
    volume.repeats = QORCke::True;
  }

  static void Sum(const QORListValQORICkeParm_var& arguments, const QORICkeParm_var& result) {
    double total = 0;
    for (auto& argument : arguments)
      total += Model::Value(QORISpecObject_var(argument->Value()->AsObject())->GetAttribute("Length")->GetSpecObject());
    result->PutReal(total);
  }
};

class ShapeFeature : public QORCkeFeature {
  QOR_CLASS(ShapeFeature, QORCkeFeature)

  QORICkeType_var GetType() override { return QORParmDictionary::FindType("Shape"); }
};
QOR_REGISTER(TestLibrary, Implementation, "Test", "QORNull")
QOR_ANSWERS(TestLibrary, QORIAddLibrary)
QOR_REGISTER(ShapeFeature, DataExtension, "Test", "TestShape")
QOR_ANSWERS(ShapeFeature, QORICkeFeature)

TEST_F(Model, FormulasCallFunctionsOfLibraries) {
  QORISpecObject_var pad = Shape("Pad.1", Length("a", 0.01));
  Shape("Pad.2", Length("b", 0.02));
  QORICkeParm_var volume = factory->MakeOfMagnitude(QORParmDictionary::FindMagnitude("Volume"), "V", 0);
  QORICkeRelationExp_var formula = Formula(volume, "2 * volume(`Pad.1`, `Pad.2`)");
  EXPECT_NEAR(Value(volume), 0.06, 1e-15);
  EXPECT_EQ(formula->Body(), "2 * volume(`Pad.1`, `Pad.2`)");
  pad->SetDisplayName("Base");
  QORICkeParm_var base = factory->MakeOfMagnitude(QORParmDictionary::FindMagnitude("Volume"), "W", 0);
  Formula(base, "volume(Base)");
  EXPECT_NEAR(Value(base), 0.01, 1e-15);
  QORError* error = qor::Guard([&] { Formula(volume, "volume(a)"); });
  ASSERT_TRUE(error);
  Flush(error);
}
}  // namespace
