// What programs read when they misspell a name, forget an object, or go on with one that is gone.
#include <cmath>

#include "features/LifeCycleObject.h"
#include "features/QORInit.h"
#include "features/documents/QORDocument.h"
#include "knowledge/QORICkeParmFactory.h"
#include "neighbours/testing/Workpiece.h"

namespace {
struct Making : Workpiece {
  template <class Work>
  static std::string ErrorOf(Work work) {
    QORError* error = qor::Guard(work);
    std::string text = error ? error->GetNLSMessage().ToUtf8() : "none";
    Flush(error);
    return text;
  }
};
}  // namespace

TEST_F(Making, TellsWhatIsWrong) {
  Feature sketch = Rectangle(0, 0, 10, 10), pad = Shape("Pad", sketch, 5),
          gone = Shape("Pad", Rectangle(0, 0, 5, 5), 5);
  LifeCycleObject_var(gone)->remove(0);
  QORICkeParmFactory_var(model.container)
      ->MakeFormula("", "", pad->GetAttribute("SecondLength")->GetSpecObject(), {}, "5mm", nullptr);
  const std::pair<std::string, std::string> cases[] = {
      {ErrorOf([&] { neighbours::MakeSwept("Nonsense", sketch); }), "There is no \"Nonsense\" to make."},
      {ErrorOf([&] { neighbours::MakeSwept("Sketch", sketch); }), "A \"Sketch\" is not made like this."},
      {ErrorOf([&] { neighbours::SetParameter(pad, "Lenght", 1); }), "\"Pad.1\" has no parameter \"Lenght\"."},
      {ErrorOf([&] { neighbours::GetParameter(sketch, "Length"); }), "\"Sketch.1\" has no parameter \"Length\"."},
      {ErrorOf([&] { neighbours::SetParameter(pad, "FirstLength", std::nan("")); }), "\"FirstLength\" needs a number."},
      {ErrorOf([&] {
         QORI2DWFFactory_var(sketch)->CreateLine({0, std::nan("")}, {5, 0});
       }),
       "What is drawn in a sketch needs numbers."},
      {ErrorOf([&] {
         QORI2DWFFactory_var(sketch)->CreateCircle({0, 0}, 0);
       }),
       "A radius must be positive."},
      {ErrorOf([&] { neighbours::SetParameter(pad, "SecondLength", 1); }),
       "\"SecondLength\" is computed: change what it is computed from, or its formula."},
      {ErrorOf([&] { neighbours::SetParameter(gone, "FirstLength", 1); }),
       "There is no shape: it was not given, or it is gone."},
      {ErrorOf([] { QORInit_var(QORDocument::Create("Plate.QORPrat"))->Init(0); }),
       "Nobody makes documents of the type \"QORPrat\"."},
      {ErrorOf([&] { model.document->Save("Pin.QORProduct"); }),
       "A \"QORPart\" cannot be saved as \"Pin.QORProduct\": that is the ending of other documents, and nobody could "
       "open "
       "it."},
      {ErrorOf([&] { neighbours::MakeSketch(nullptr); }), "There is no part: it was not given, or it is gone."},
      {ErrorOf([&] { neighbours::MakeSwept("Pad", nullptr); }), "There is no sketch: it was not given, or it is gone."},
      {ErrorOf([&] { gone->Update(nullptr); }), "\"Pad.2\" is gone: it was deleted, or its document is closed."}};
  for (auto& [told, expected] : cases) EXPECT_EQ(told, expected);
}

TEST_F(Making, AFailedUpdateTellsItsReason) {
  Feature sketch = NewSketch();
  QORI2DWFFactory_var(sketch)->CreateLine({0, 0}, {0, 10});
  neighbours::MakeSwept("Pad", sketch);
  QORError* error = qor::Guard([&] { part->Update(nullptr); });
  ASSERT_TRUE(error);
  QORUnicodeString told = error->GetNLSMessage();
  EXPECT_NE(told.ToUtf8().find("The profile is not closed at 0 0 and 0 10."), std::string::npos);
  model.document->Close();
  model.document = QORDocument::Create("", "TestModel");  // for the fixture to close
  EXPECT_EQ(error->GetNLSMessage(), told) << "also when its document is closed";
  Flush(error);
}
