// Editors of values with units and of parameters, and the dialogs for formulas.
#include "NumKit/QORMathConstants.h"
#include "commands/headers/QORCommandHeader.h"
#include "features/QORIAlias.h"
#include "knowledge/QORICkeDesignTable.h"
#include "knowledge/QORICkeInst.h"
#include "knowledge/QORICkeSheet.h"
#include "knowledge/QORIEnumere.h"
#include "knowledge/QORIParmAsStored.h"
#include "knowledge/QORIParmEvents.h"
#include "knowledge/QORParmDictionary.h"
#include "panels/QORCkeParamFrame.h"
#include "panels/QORCkeUnitFrame.h"
#include "panels/QORDlgMultiList.h"
#include "panels/formulas.h"
#include "panels/testing/Office.h"

struct Editors : Office {
  Editors() : panel(new QORDlgDialog(window, "Panel")) { panel->SetVisibility(QORDialog::Shown); }

  QORCkeParamFrame* Edit(const QORICkeParm_var& parameter, int options = 0, const char* label = "Value") {
    QORICkeParamFrame_var maker = parameter;
    QORIParmPublisher_var publisher;
    if (QORFrmEditor::GetCurrentEditor()) publisher = Part();
    return maker->BuildEditor(panel, publisher, options, label);
  }

  static double Value(const QORICkeParm_var& parameter) { return parameter->Value()->AsReal(); }

  static QORICkeParm_var Volatile(double value) {
    return QORParmDictionary::GetVolatileFactory()->MakeLength("L", value);
  }

  QORDlgDialog* panel;
  Ear ear;
};

TEST_F(Editors, QuantitiesAreReadWithTheirUnits) {
  struct {
    const char *magnitude, *entry;
    double value;  // in metres, radians, kilograms; -1: it stays to be mended
    const char* shown;
  } cases[] = {
      {"Length", "12", 0.012, "12mm"},
      {"Length", " 12 mm ", 0.012, "12mm"},
      {"Length", "0.5in", 0.0127, "12.7mm"},
      {"LENGTH", "0.1m", 0.1, "100mm"},
      {"Length", "abc", -1, ""},
      {"Length", "12kg", -1, ""},
      {"Length", "12,5", -1, ""},
      {"Length", "", -1, ""},
      {"Length", "501", -1, ""},  // out of bounds
      {"Length", "-1mm", -1, ""},
      {"Angle", "180", QORPI, "180deg"},
      {"Angle", "1rad", 1, "57.2957795deg"},
      {"Angle", "1mm", -1, ""},
      {"InertiaMatrix", "3kgxm2", 3, "3kgxm2"},
      {"Real", "0.25", 0.25, "0.25"},
      {"Real", "1deg", -1, ""},
  };

  for (auto& [magnitude, entry, value, shown] : cases) {
    QORCkeUnitFrame frame(panel, "Size", QORParmDictionary::FindMagnitude(magnitude), 0.2);
    frame.GetEditor()->SetRange(0, std::string(magnitude) == "Length" ? 0.5 : 100);
    ear.To(&frame);
    EXPECT_TRUE(frame.UserType(entry));
    EXPECT_EQ(frame.GetEditor()->GetFault().IsEmpty(), value >= 0) << magnitude << " " << entry;
    EXPECT_NEAR(frame.GetValue(), value < 0 ? 0.2 : value, 1e-12) << magnitude << " " << entry;
    EXPECT_EQ(frame.GetShownValue(), value < 0 ? entry : shown);
    EXPECT_EQ(ear.Read(), value < 0 ? "" : "Value:Modify") << magnitude << " " << entry;
  }
  QORCkeUnitFrame frame(panel, "Size", nullptr);
  frame.SetPrecision(3);
  frame.Set(QORParmDictionary::LengthType(), 1 / 30.);
  EXPECT_EQ(frame.GetShownValue(), "33.3mm");
  EXPECT_TRUE(frame.UserType("33.3mm"));
  EXPECT_EQ(frame.GetValue(), 1 / 30.) << "the text is a rounded picture of the number";
}

TEST_F(Editors, ParameterAndEditorFollowEachOther) {
  QORICkeParm_var length = Volatile(0.01);
  auto* editor = Edit(length, QORCkeWithSpinner);
  auto* twin = Edit(length, QORCkeNoLabel, "Twin");
  EXPECT_EQ(editor->GetWidgets()[0], editor->GetValueControl());
  EXPECT_EQ(editor->GetShownValue(), "10mm");
  QORIParmAsStored_var(length)->Set(12.5);
  EXPECT_EQ(editor->GetShownValue(), "12.5mm");
  ear.To(editor);
  Play("set Panel/Value 1in");
  EXPECT_EQ(Value(length), 0.0254);
  EXPECT_EQ(twin->GetShownValue(), "25.4mm");
  EXPECT_EQ(ear.Read(), "Value:Modify");

  length->SetManipulator({.step = 5, .lower = 0, .upper = 40, .lowerOn = true, .upperOn = true});  // after it was built
  Play("set Panel/Value 41");
  EXPECT_EQ(Value(length), 0.0254) << "out of bounds";
  EXPECT_TRUE(static_cast<QORDlgSpinner*>(editor->GetValueControl())->UserStep(2));
  EXPECT_EQ(editor->GetShownValue(), "35.4mm");
  QORIParmAsStored_var(length)->Set(80);  // bounds are for people
  EXPECT_EQ(editor->GetShownValue(), "80mm");

  length->SetUserAccess(QORCke::ReadAccess);
  EXPECT_FALSE(Try("set Panel/Value 3"));
  length->SetUserAccess(QORCke::ValueAccess);
  editor->GetValueControl()->SetSensitivity(QORDialog::Insensitive);  // the panel's own reason
  EXPECT_FALSE(Try("set Panel/Value 3"));
  delete editor;
  length->PutReal(0.003);
  EXPECT_EQ(twin->GetShownValue(), "3mm");
}

TEST_F(Editors, EachKindOfParameterHasItsControl) {
  Open();
  QORIEnumere_var fit = Factory()->MakeEnumType("Fit", {"Loose", "Tight"});

  struct {
    QORICkeParm_var parameter;
    const char *line, *written;
  } cases[] = {{Factory()->MakeBoolean("B", QORCke::False), "check Panel/Value 1", "true"},
               {Factory()->MakeText("T", "steel"), "set Panel/Value brass", "brass"},
               {Factory()->MakeInteger("I", 2), "set Panel/Value 2.6", "3"},
               {Factory()->MakeEnum(fit, "F"), "line Panel/Value Tight", "Tight"},
               {Factory()->MakeReal("R", 2), "set Panel/Value 0.5", "0.5"}};

  for (auto& [parameter, line, written] : cases) {
    auto* editor = Edit(Publish(parameter));
    Play(line);
    EXPECT_EQ(parameter->AsShown(), written);
    delete editor;
  }
  auto* editor = Edit(cases[2].parameter);
  EXPECT_TRUE(editor->UserType("3.2"));  // rounds to what it is already: no event, yet the text comes back
  EXPECT_EQ(editor->GetShownValue(), "3");
}

TEST_F(Editors, EntriesAreLoggedAndUndone) {
  Open();
  QORICkeParm_var length = Publish(Factory()->MakeLength("L", 0.01));
  Edit(length);
  Edit(length, QORCkeNoJournaling, "Quiet");
  std::string file = testing::TempDir() + "panels_log.txt";
  Play("record\nset Panel/Value 20\nset Panel/Quiet 30\nundo\nrecord " + file);
  EXPECT_EQ(length->AsShown(), "20mm") << "each entry is a step";
  Play("undo");
  EXPECT_EQ(length->AsShown(), "10mm");
  QORIParmEvents_var(length)->SendDisplayEvent();  // undo itself tells nothing; the document does
  Play("expect panel Panel/Value 10mm");
  Play("replay " + file);
  EXPECT_EQ(length->AsShown(), "20mm");
}

TEST_F(Editors, FormulasAreTypedBesideTheRunningCommand) {
  Open();
  QORICkeParm_var a = Publish(Factory()->MakeLength("a", 0.01)), b = Publish(Factory()->MakeLength("b", 0.05));
  auto* editor = Edit(b);
  EXPECT_FALSE(Edit(b, QORCkeNoFormula, "Plain")->Find("Formula"));
  EXPECT_FALSE(Edit(Volatile(1), 0, "Volatile")->Find("Formula"));
  Play(
      "press Panel/Value/Formula\nset EditFormula/Entry 2*a\npress EditFormula/OK\nexpect panel Panel\n"
      "expect panel Panel/Value 20mm");
  EXPECT_FALSE(Try("set Panel/Value 3")) << "the formula computes it";
  Play(
      "press Panel/Value/Formula\nexpect panel EditFormula/Entry 2*a\nset EditFormula/Entry 2*c\nanswer 1\n"
      "press EditFormula/OK\nexpect panel \"Panel EditFormula\"");  // the error is told, the dialog stays
  EXPECT_NE(Read("boxes").find("\"c\" is unknown"), std::string::npos);
  Play("set EditFormula/Entry \"\"\npress EditFormula/OK\nset Panel/Value 3");
  EXPECT_EQ(editor->GetShownValue(), "3mm");
  EXPECT_EQ(b->Relations(QORICkeParm::Writers).Size(), 0);
}

static QORCommandHeader* Declare(const char* identifier, const char* commandClass) {
  auto* known = QORCommandHeader::GetHeaderFromList(identifier);
  return known ? known : new QORCommandHeader(identifier, "panels", commandClass);
}

TEST_F(Editors, ParametersAreListedAndRenamed) {
  Declare("EditFormula", "QOREquEditorCmd");
  Declare("RenameParm", "QORCkeRenameCmd");
  Declare("CalculatorHeader", "QORParamEditorCmd");
  Open();
  Publish(Factory()->MakeLength("a", 0.01));
  QORICkeParm_var b = Publish(Factory()->MakeLength("b", 0.05)), c = Publish(Factory()->MakeLength("c", 0.05));
  QORICkeSheet_var sheet = Factory()->MakeSheet();
  sheet->SetCell(1, 1, "Long");
  sheet->SetCell(2, 1, "120mm");
  QORICkeDesignTable_var table = Factory()->MakeDesignTable("Sizes", "");
  table->SetSheet(sheet);
  table->Associate("Long", c);
  table->SetCurrent(1);
  Play(
      "start RenameParm\nexpect panel Panel\nescape\nselect b\nstart RenameParm\nset RenameParm/Entry width\n"
      "press RenameParm/OK\nselect width\nstart EditFormula\nset EditFormula/Entry \"a + 1mm\"\npress EditFormula/OK\n"
      "start CalculatorHeader\nline Parameters/List a\nset Parameters/Editor 7");
  EXPECT_EQ(QORIAlias_var(b)->GetAlias(), "width");
  auto* list = dynamic_cast<QORDlgMultiList*>(QORDialog::FindAnywhere("Parameters/List"));
  ASSERT_TRUE(list);
  std::string text;
  for (int line = 0; line < list->GetLineCount(); ++line)
    for (int column = 0; column < 3; ++column) text += list->GetColumnItem(column, line).ToUtf8() + ";";
  EXPECT_EQ(text, "a;7mm;;width;11mm;a + 1mm;c;120mm;Sizes;");
  Play("press Parameters/OK\nexpect panel Panel");
}
