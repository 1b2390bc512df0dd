// What drawings ask of a part, the switches that hide features, and the measures that formulas can take.
#include <gtest/gtest.h>

#include <memory>

#include "NumKit/QORMathLine.h"
#include "PartFacets/interfaces/QORIBasicTool.h"
#include "PartFacets/interfaces/QORIBodyRequest.h"
#include "PartFacets/interfaces/QORIGenFeatureRequest.h"
#include "PartFacets/interfaces/QORIPrtPart.h"
#include "PartKernel/errors/QORMfErrors.h"
#include "PartKernel/interfaces/QORIMechanicalRootFactory.h"
#include "PartKernel/interfaces/QORIMechanicalTool.h"
#include "PartKernel/interfaces/QORIMechanicalVisu.h"
#include "PartKernel/interfaces/QORIPrtManagement.h"
#include "PartKernel/interfaces/QORIPrtProceduralView.h"
#include "PartKernel/interfaces/QORIShapeFeatureBody.h"
#include "PartKernel/tests/forms.h"
#include "features/QORIGraphicProperties.h"
#include "geometry/QORMassProperties3D.h"
#include "geometry/QORPrimitives.h"
#include "knowledge/QORICkeFeature.h"
#include "knowledge/QORICkeInst.h"
#include "knowledge/QORICkeParmFactory.h"
#include "knowledge/QORICkeRelationExp.h"
#include "knowledge/QORICkeType.h"
#include "knowledge/QORIParmPublisher.h"
#include "knowledge/QORParmDictionary.h"
#include "knowledge/outside/QORIDftGenContext.h"
#include "knowledge/outside/QORIDftGenRequest.h"
#include "knowledge/outside/QORIGenBodyRequest.h"
#include "knowledge/outside/QORIGenPartRequest.h"
#include "knowledge/outside/QORISpecNavigator.h"
#include "system/QORIUnknownList.h"

namespace {
// A shape with an axis, and itself as the one item it generates.
class DrawnForm : public qor::Answers<qor::Object, QORIDftGenRequest, QORIGenFeatureRequest> {
  QOR_CLASS(DrawnForm, QORBaseUnknown)

  HRESULT GetToolRequests(QORIDftGenContext*, QORDftToolRequest*&, int&) override { return E_NOTIMPL; }

  HRESULT GetBodyRecords(QORIDftGenContext*, QORDftBodyRecord*&, int&) override { return E_NOTIMPL; }

  HRESULT Reserved3(void*, void*, void*) override { return E_NOTIMPL; }

  HRESULT Reserved4(void*, void*, void*, void*, void*) override { return E_NOTIMPL; }

  HRESULT Reserved5() override { return E_NOTIMPL; }

  HRESULT ListGeneratedItems(void*, void*, void*, QORIUnknownList** items) override {
    auto* list = new QORIUnknownListImpl;
    list->Add(0, GetImpl());
    *items = list->As<QORIUnknownList>();
    return S_OK;
  }

  int GetLines(int, QORListPtrQORMathLine& lines) override {
    lines.Append(&axis);
    return 0;
  }

  QORMathLine axis;
};
QOR_REGISTER(DrawnForm, DataExtension, "Test", "Mirror")
QOR_ANSWERS(DrawnForm, QORIDftGenRequest)
QOR_ANSWERS(DrawnForm, QORIGenFeatureRequest)

struct Context : qor::Answers<qor::Object, QORIDftGenContext> {
  explicit Context(QORListValQORUnicodeString options) : options(std::move(options)) {}

  HRESULT GetOptions(QORListValQORUnicodeString& all) override {
    all = options;
    return S_OK;
  }

  QORListValQORUnicodeString options;
};

std::string Names(const QORListValQORBaseUnknown_var& objects) {
  QORListValQORISpecObject_var features;
  for (auto& object : objects) features.Append(object);
  return Names(features);
}

void Hide(const QORISpecObject_var& feature, int hidden = 1) {
  QORIGraphicProperties_var(feature)->SetShowAttribut(!hidden);
}

// The body "Main" has taken in "Tool"; "Other" stands alone. "Outer" holds the datum "Wire" and the set "Inner".
struct Drawing : testing::Test {
  using Feature = QORISpecObject_var;

  Feature AddBlock(const Feature& body, const char* name, double size) {
    QORIPrtManagement_var(part)->SetCurrentFeature(body);
    return model.Make(name, {0, 0, 0, size, size, size}, "PrtAdd");
  }

  Feature AddSet(const char* name, const Feature& father) { return Factory()->InsertHSXTool(name, father, 0); }

  QORIMechanicalRootFactory_var Factory() { return model.container; }

  Feature Datum(const char* name, double size, const Feature& father) {
    auto datum = model.MakeDatum(qor::CreateBox(model.Geometry(), {0, 0, 0}, {size, size, size}), name);
    Feature body = datum->GetFather();  // a solid comes in a body of its own
    datum->ChangeFather("_FtrList", father, "_FtrList");
    QORIPrtManagement_var(part)->SetCurrentFeature(main);
    part->Remove(body);
    return datum;
  }

  Feature Skin(const char* name, const Feature& source) {
    auto skin = model.Make("Skin", name);
    if (source) skin->AddAttribute("Source", tk_specobject, sp_IN)->SetSpecObject(source);
    Append(outer, skin);
    return skin;
  }

  BodyModel model;
  Feature part = model.part, main = model.body, tool = Factory()->CreateTool("Tool"),
          other = Factory()->CreateTool("Other");
  Feature a = AddBlock(main, "A", 10), b = AddBlock(main, "B", 20), c = AddBlock(tool, "C", 5);
  Feature outer = AddSet("Outer", part), inner = AddSet("Inner", outer), wire = Datum("Wire", 3, outer);
  Feature taken = [this] {
    auto united = model.Make("BooleanOperation", "Taken");
    united->GetAttribute("SecondOperand")->Refer(tool->GetAttribute("ResultOUT"));
    QORIPrtManagement_var(part)->SetCurrentFeature(main);
    QORIPrtProceduralView_var(united)->InsertInProceduralView(nullptr);
    return united;
  }();
};
}  // namespace

TEST_F(Drawing, ListsBodiesAndSetsThatAreShown) {
  Feature flat = Datum("Flat", 4, outer);
  main->AddAttribute("ResultOUT_FplFP", tk_specobject, sp_NEUTRAL)->SetSpecObject(flat);
  QORIGenPartRequest_var request = part;
  auto list = [&](auto operation, const char* mode) {
    QORListValQORBaseUnknown_var found;
    EXPECT_EQ(((*request.operator->()).*operation)(mode, found), 0);
    return Names(found);
  };
  using Part = QORIGenPartRequest;
  EXPECT_EQ(list(&Part::GetAllBodies, ""), "Body Other Inner Outer");
  EXPECT_EQ(list(&Part::GetSolidBodies, ""), "Body Other");
  EXPECT_EQ(list(&Part::GetAllBodies, "Unfolded"), "Body");

  QORListValQORBaseUnknown_var results;
  QORIBodyRequest_var(main)->GetResults("Unfolded", results);
  QORIBodyRequest_var(outer)->GetResults("Unfolded", results);
  QORIBodyRequest_var(outer)->GetResults("", results);
  EXPECT_EQ(Names(results), "Flat Wire Flat");

  Hide(outer);
  EXPECT_EQ(list(&Part::GetGeometricalSets, ""), "");
  EXPECT_EQ(list(&Part::GetAllBodies, ""), "Body Other");
}

TEST_F(Drawing, GivesTheGeneratorRecordsOfBodies) {
  part->Update(nullptr);
  Context plain({}), unfolded({"Lines", "Unfolded"});
  QORDftToolRequest* requests = nullptr;
  int count = 0;
  EXPECT_EQ(QORIDftGenRequest_var(part)->GetToolRequests(nullptr, requests, count), E_FAIL);
  EXPECT_EQ(QORIDftGenRequest_var(part)->GetToolRequests(&unfolded, requests, count), S_OK);
  EXPECT_EQ(count, 0);
  delete[] requests;
  EXPECT_EQ(QORIDftGenRequest_var(part)->GetToolRequests(&plain, requests, count), S_OK);
  ASSERT_EQ(count, 4);

  auto volumes = [&](const QORIDftGenRequest_var& request) {
    QORDftBodyRecord* records = nullptr;
    int size = 0;
    EXPECT_EQ(request->GetBodyRecords(&plain, records, size), S_OK);
    std::string text;
    for (int i = 0; i < size; ++i) {
      text += std::to_string(int(QORMassProperties3D(records[i].body).volume() + 0.5)) + " ";
      EXPECT_TRUE(records[i].factory == model.Geometry());
    }
    delete[] records;
    return text;
  };
  EXPECT_EQ(volumes(requests[0].request), "8000 ");
  EXPECT_EQ(volumes(requests[3].request), "27 ");
  Hide(wire);
  EXPECT_EQ(volumes(requests[3].request), "");
  delete[] requests;
}

TEST_F(Drawing, GathersLinesAndItemsOfShapes) {
  auto drawn = model.Make("Mirror", "Drawn"), hidden = model.Make("Mirror", "Hidden");
  for (auto& shape : {drawn, hidden}) Append(other, shape);
  QORListPtrQORMathLine lines;
  QORIGenBodyRequest_var(other)->GetLines(0, lines);
  EXPECT_EQ(lines.Size(), 2);
  QORIGenBodyRequest_var(main)->GetLines(0, lines);
  EXPECT_EQ(lines.Size(), 2);

  Hide(hidden);
  QORIUnknownList* items = nullptr;
  int input = 0;
  EXPECT_EQ(QORIDftGenRequest_var(other)->ListGeneratedItems(&input, nullptr, nullptr, &items), E_FAIL);
  ASSERT_EQ(QORIDftGenRequest_var(other)->ListGeneratedItems(&input, &input, nullptr, &items), S_OK);
  QORIUnknownList_var held = qor::Take(items);
  unsigned int count = 0;
  held->Count(&count);
  ASSERT_EQ(count, 1u);
  QORBaseUnknown* item = nullptr;
  held->Item(0, &item);
  EXPECT_TRUE(drawn == qor::Take(item));
}

TEST_F(Drawing, NavigatesToNeighboursAndResults) {
  Feature first = Skin("First", nullptr), second = Skin("Second", first), third = Skin("Third", second);

  const struct {
    Feature from;
    const char *mode, *parents, *children, *node, *result;
  } rows[] = {{a, "", "", "B", "Taken", "main"},
              {b, "", "A", "Taken", "Taken", "main"},
              {c, "", "", "", "Taken", "main"},  // the body that took it in
              {c, "Unfolded", "", "", "Taken", "kept"},
              {first, "", "", "Second", "Third", "third"},
              {second, "Unfolded", "First", "Third", "Third", ""}};

  for (auto& [from, mode, parents, children, node, result] : rows) {
    SCOPED_TRACE(from->GetName().ToUtf8() + mode);
    QORISpecNavigator_var navigator = from;
    ASSERT_TRUE(navigator);
    QORListValQORBaseUnknown_var before, behind;
    navigator->ListNavigationParents(0, before);
    navigator->ListNavigationChildren(0, behind);
    EXPECT_EQ(Names(before), parents);
    EXPECT_EQ(Names(behind), children);
    QORBaseUnknown_var foundNode, found = part;
    navigator->GetNavigationResult(mode, foundNode, found);
    EXPECT_EQ(foundNode ? QORISpecObject_var(foundNode)->GetName().ToUtf8() : "", node);
    Feature expected = result == std::string("main")    ? main->GetAttribute("ResultOUT")->GetSpecObject()
                       : result == std::string("kept")  ? part
                       : result == std::string("third") ? third
                                                        : nullptr;
    EXPECT_TRUE(found == expected);
  }
}

TEST_F(Drawing, SwitchesFeaturesOnAndOff) {
  for (auto& feature : {main, outer}) {
    QORIMechanicalVisu_var visibility = feature;
    EXPECT_EQ(visibility->GetVisuOnOff(), 1);
    visibility->SetVisuOnOff(0);
    EXPECT_EQ(visibility->GetVisuOnOff(), 0);

    int hidden = 1, again = 0;
    EXPECT_EQ(visibility->GetHideOnOff(), 0);
    visibility->SetHideOnOff(&hidden);
    EXPECT_EQ(TextOfError<QORMfErrInternalError>([&] { visibility->SetHideOnOff(&again); }),
              "It is forbidden to hide it");
    EXPECT_EQ(visibility->GetHideOnOff(), 1);
  }
  EXPECT_EQ(QORIMechanicalVisu_var(wire)->GetVisuOnOff(), 1);
  EXPECT_EQ(TextOfError<QORMfErrInternalError>([&] { QORIMechanicalVisu_var(wire)->SetVisuOnOff(0); }),
            "Visualization Status of a Element can not be modified");

  Feature result = QORIShapeFeatureBody_var(a)->GetResultOUT();
  result->AddAttribute("VisuOnOff", tk_integer, sp_NEUTRAL);
  QORIMechanicalVisu_var(a)->SetVisuOnOff(0);
  EXPECT_EQ(QORIMechanicalVisu_var(result)->GetVisuOnOff(), 0);
  EXPECT_EQ(QORIMechanicalVisu_var(a)->GetVisuOnOff(), 0);
}

TEST_F(Drawing, MeasuresBodiesInFormulas) {
  SetForm(b, {0, 0, 0, 1000, 1000, 1000});
  part->Update(nullptr);
  EXPECT_EQ(QORICkeFeature_var(main)->GetType()->Name(), "Solid");
  EXPECT_EQ(QORParmDictionary::FindType("Solid")->SuperType()->UserName(), "Body");

  QORICkeParmFactory_var factory = model.container;

  const struct {
    const char *magnitude, *body;
    double value;
  } formulas[] = {{"VOLUME", "volume(Body)", 1},
                  {"AREA", "wetarea(Body)", 6},
                  {"VOLUME", "volume(Other)", 0},
                  {"VOLUME", "volume(Body, Tool)", 1 + 125e-9}};

  for (auto& [magnitude, body, value] : formulas) {
    SCOPED_TRACE(body);
    QORICkeParm_var output = factory->MakeOfMagnitude(QORParmDictionary::FindMagnitude(magnitude), "Result", 0);
    Append(part, output);
    QORICkeRelationExp_var formula = factory->MakeFormula("Formula", "", output, {}, body, part);
    Append(part, formula);
    output->Value();
    EXPECT_NEAR(output->Value()->AsReal(), value, 1e-9);
  }
}
