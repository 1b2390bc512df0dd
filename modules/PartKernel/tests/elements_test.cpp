// Datums, the names of their faces, and what becomes of both.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <cmath>
#include <map>
#include <memory>

#include "NumKit/QORMathBox.h"
#include "NumKit/QORMathPlane.h"
#include "NumKit/QORMathTransformation.h"
#include "PartKernel/brep/QORMfBRepServices.h"
#include "PartKernel/dumps/QORMfBRepDump.h"
#include "PartKernel/elements/QORMf3DGeometricalElement.h"
#include "PartKernel/errors/QORMfErrors.h"
#include "PartKernel/interfaces/QORIDatumFactory.h"
#include "PartKernel/interfaces/QORIMechanicalActivity.h"
#include "PartKernel/interfaces/QORIMfGeometryAccess.h"
#include "PartKernel/interfaces/QORIMfProcReport.h"
#include "PartKernel/selection/QORMfBRepResolve.h"
#include "PartKernel/selection/face_keywords.h"
#include "PartKernel/testing/Written.h"
#include "PartKernel/testing/models.h"
#include "features/LifeCycleObject.h"
#include "features/QORICompoundContainer.h"
#include "features/QORIFactoryOfContainers.h"
#include "features/QORINamingContext.h"
#include "features/conversion/QORImplementationZALVO.h"
#include "features/journal/Journal.h"
#include "geometry/QORCell.h"
#include "geometry/QORCurve.h"
#include "geometry/QORDomain.h"
#include "geometry/QOREdge.h"
#include "geometry/QORGeometryTmp.h"
#include "geometry/QORINewDuplicate.h"
#include "geometry/QORPrimitives.h"
#include "geometry/QORTopBodyTools.h"
#include "geometry/operators/QORZRKJournalList.h"
#include "naming/QORBrpGraph.h"
#include "naming/QORIJournalingSpec.h"
#include "naming/QORNamingReference.h"
#include "naming/QORReportAppliElt.h"
#include "naming/QORReportSelect.h"

using FaceNames = std::map<std::string, std::string>;  // where a face lies, by its name

static std::string Centre(const QORGeometry_var& cell) {
  double low[3], high[3];
  cell->box().GetExtremities(low[0], high[0], low[1], high[1], low[2], high[2]);
  std::string text;
  for (int i = 0; i < 3; ++i) text += (i ? " " : "") + std::to_string(std::lround((low[i] + high[i]) / 2));
  return text;
}

static QORIGeometricalElement_var Element(const QORISpecObject_var& feature) { return feature; }

static FaceNames NamesOf(const QORISpecObject_var& feature) {
  FaceNames names;
  QORBrpScope* scope = Element(feature)->GetScope();
  if (!scope) return names;
  QORReportAppliElt(scope, 0).Check(scope->GetGraph());
  for (int i = 1; i <= scope->Size(); ++i)
    names[scope->GetNode(i)->GetEtiquette()->Characters()] = Centre(scope->GetNode(i)->GetAssociatedObject(1));
  return names;
}

static std::string Number(const QORISpecObject_var& feature) { return std::to_string(QORMfGetDiezele(feature)); }

// Each name as the one father of another.
static FaceNames Below(const std::string& feature, const FaceNames& names) {
  FaceNames below;
  for (auto& [name, centre] : names) below["F(" + feature + ",," + name + ")"] = centre;
  return below;
}

struct Elements : testing::Test {
  PartModel part;
  QORISpecObject_var block = part.MakeDatum(qor::CreateBox(part.Geometry(), {0, 0, 0}, {20, 40, 60}), "Block");
  const QORMathTransformation up{QORMathVector(0, 0, 100)};
};

TEST_F(Elements, DatumSolidNamesItsFaces) {
  ASSERT_TRUE(block);
  EXPECT_EQ(block->GetType(), "Solid");
  EXPECT_TRUE(block->IsUpToDate(nullptr));
  QORBody_var body = Element(block)->GetBodyResult();
  for (auto [dimension, count] : {std::pair{0, 8}, {1, 12}, {2, 6}}) EXPECT_EQ(body->cells(dimension).Size(), count);

  FaceNames names = NamesOf(block);
  ASSERT_EQ(names.size(), 6u);
  for (int i = 1; i <= 6; ++i) EXPECT_TRUE(names.count("F(" + Number(block) + "," + std::to_string(i) + ")")) << i;

  part.SaveAndLoad();
  block = part.Find("Block");
  EXPECT_EQ(NamesOf(block), names);
  EXPECT_TRUE(QORMfFindFeature(Element(block)->GetScope()) == block);
}

TEST_F(Elements, UndoAndRedoKeepNames) {
  auto& journal = features::Journal::Get();
  FaceNames names = NamesOf(block);
  int moved = journal.Begin();
  QORIMove_var(block)->Move(up);
  int removed = journal.Begin();
  LifeCycleObject_var(block)->remove(0);
  int made = journal.Begin();
  auto other = part.MakeDatum(qor::CreateBox(part.Geometry(), {0, 0, 0}, {2, 2, 2}));
  journal.Commit();
  FaceNames otherNames = NamesOf(other);
  EXPECT_FALSE(block);

  journal.Undo(removed, made);
  EXPECT_FALSE(other);
  FaceNames movedNames = NamesOf(block);
  journal.Undo(moved, moved);
  EXPECT_EQ(NamesOf(block), names);
  journal.Redo(moved, moved);
  EXPECT_EQ(NamesOf(block), movedNames);
  journal.Redo(removed, made);
  EXPECT_FALSE(block);
  EXPECT_EQ(NamesOf(other), otherNames);
}

TEST_F(Elements, MovingKeepsTheVeryNames) {
  std::string top;
  for (auto& [name, centre] : NamesOf(block))
    if (centre == "10 20 60") top = name;
  QORINamingContext_var geometry = part.Geometry();
  int size = geometry->CountConnectors();
  for (int i = 1; i <= 2; ++i) {
    QORIMove_var(block)->Move(up);
    EXPECT_EQ(NamesOf(block)[top], "10 20 " + std::to_string(60 + 100 * i));
  }
  EXPECT_EQ(geometry->CountConnectors(), size);  // the bodies before are gone
  EXPECT_EQ(NamesOf(block).size(), 6u);
  EXPECT_TRUE(NamesOf(block).begin()->first.starts_with("F(" + Number(block) + ",1"));

  auto stored = block->GetAttribute("PositioningMatrix");
  double expected[] = {1, 0, 0, 0, 1, 0, 0, 0, 1, 0, 0, 200};
  ASSERT_EQ(stored->Size(), 12);
  for (int i = 0; i < 12; ++i) EXPECT_EQ(stored->GetDouble(i + 1), expected[i]) << i;
}

TEST_F(Elements, CopiesAreNamedAfterTheirSource) {
  FaceNames names = NamesOf(block);
  for (auto naming : {Standard, NamingWithLocation}) {
    auto copy = part.Make("Solid");
    Element(copy)->CopyBodyResultOf(block, {}, naming);
    EXPECT_EQ(NamesOf(copy), Below(Number(copy), names));

    // Seen through the copy, the faces of the source are those of the copy.
    QORListValQORBaseUnknown_var seen, own;
    EXPECT_EQ(QORIMfGeometryAccess_var(block)->GetCells(Element(copy), seen), 6);
    EXPECT_EQ(QORIMfGeometryAccess_var(copy)->GetCells(own), 6);
    EXPECT_EQ(seen, own);
  }

  // In another part numbers of features mean nothing: they become a part of the names.
  PartModel other;
  other.Make("Solid");
  auto copy = other.Make("Solid");
  Element(copy)->CopyBodyResultOf(block, up, Standard);
  FaceNames copied = NamesOf(copy);
  EXPECT_EQ(copied.size(), 6u);
  for (auto& [name, centre] : names) {
    std::string inner = name.substr(2);
    inner[inner.find(',')] = '.';
    std::string& place = copied["F(" + Number(copy) + "," + inner];
    EXPECT_EQ(place.substr(0, place.rfind(' ')), centre.substr(0, centre.rfind(' '))) << name;
  }
  EXPECT_TRUE(Element(copy)->GetBodyResult()->factory() == other.Geometry());
}

TEST_F(Elements, FailedReportLeavesTheOldResult) {
  FaceNames names = NamesOf(block);
  QORIMfProcReport_var report = block;
  QORBody_var next = qor::CreateBox(part.Geometry(), {0, 0, 0}, {1, 1, 1});
  QORCell_var source = Element(block)->GetBodyResult()->cells(2).Next(), made = next->cells(2).Next();
  auto store = [&](const char* key) {
    report->CreateProcReport({source}, {key}, 0, nullptr);
    report->GetCurrentJournalList()->Report(JournalCreation, {source}, {made});
    report->StoreProcReport(next);
  };
  EXPECT_EQ(TextOfError<QORMfErrInternalError>([&] { store("Lid"); }), "Keyword 'Lid' is unknown ");
  EXPECT_EQ(NamesOf(block), names);
  EXPECT_EQ(TextOfError<QORMfErrInternalError>([&] { report->StoreProcReport(next, 1, 7); }), "invalid BoolOper");
  EXPECT_EQ(NamesOf(block), names);

  store("Top");  // the bloc that was left open is used again
  EXPECT_TRUE(Element(block)->GetBodyResult() == next);
  EXPECT_EQ(report->GetCurrentProcReport(), nullptr);
}

TEST_F(Elements, ReportsNestAsDeepAsAsked) {
  QORIMfProcReport_var report = block;
  auto open = [&] {
    report->CreateProcReport();
    return report->GetCurrentProcReport();
  };
  open();
  open();
  EXPECT_EQ(report->DiscardProcReport(), 0);
  report->SetNbProcReportBloc(3);
  auto* first = open();
  open();
  open();
  EXPECT_EQ(report->DiscardProcReport(), 1);
  EXPECT_EQ(report->GetCurrentProcReport(), first);
  EXPECT_EQ(TextOfError<QORMfErrAssertFailed>([&] { report->SetNbProcReportBloc(1); }), "nbBloc > 1");

  // Its operands hold the feature: one that stays open must end with the document.
  auto other = std::make_unique<PartModel>();
  report = other->MakeDatum(qor::CreateBox(other->Geometry(), {0, 0, 0}, {1, 1, 1}));
  report->CreateReport(report);
  EXPECT_TRUE(report->GetCurrentProcReport());
  other.reset();
  EXPECT_FALSE(report->GetCurrentProcReport());
}

TEST_F(Elements, ReportsTellWhatGoesIntoThem) {
  QORIMfProcReport_var report = block;
  QORBody_var body = Element(block)->GetBodyResult();
  QORCell_var face = body->cells(2).Next();
  Written written;
  QORMfBRepDump::ForceDebug(MFDebug_Report);
  report->CreateProcReport({face}, {MfKeyNone}, 0, nullptr);
  report->StoreProcReport(body, {}, {}, 0, nullptr);
  QORMfBRepDump::RazDebug();
  EXPECT_EQ(
      written.Take(),
      "---> CreateProcReport (BoolOper : 0 )  this : Block (#)  <---\n"
      " DumpProcReport :  feature : Block (#) \n"
      "NbProcReportBloc : 1\n"
      "CurrentProcReportBloc_ : 1\n"
      "------- debut bloc : 0 -----------\n"
      "    bloc             : 0x\n"
      "    CurentProcReport : 0x\n"
      "    nbOperands       : 1\n"
      "    Operand         : NULL cell " +
          std::to_string(QORMfGetTag(face)) +
          "\n"
          "------- fin bloc : 0\n"
          " DumpProcReport : \n"
          "---> StoreProcReport (BoolOper : 0 )  this : Block (#)  [feature Block (#)  , scope  (*,0x) Block (#)  "
          ", body ]  <---\n");
}

// --- What elements present themselves as ---

TEST_F(Elements, AnswerAsWhatTheirBodyIs) {
  auto factory = part.Geometry();
  auto wire = [&](const QORCurve_var& curve) {
    QORDomain_var domain = factory->createDomain(1);
    domain->addCell(factory->createEdge(curve), 1);
    QORBody_var body = factory->createBody();
    body->addDomain(domain);
    body->freeze();
    return body;
  };
  auto sheet = [&](const QORBody_var& solid) {
    QORBody_var body;
    QORTopBodyTools::BuildBody(factory, {solid->cells(2).Next()}, {0}, body);
    return body;
  };
  QORBody_var ball = qor::CreateSphere(factory, QORMathOIJK, 5);

  struct {
    QORBody_var body;
    std::string names, presents;
  } cases[] = {
      {Element(block)->GetBodyResult(), "1 2 3 4 5 6", "3"},
      {sheet(Element(block)->GetBodyResult()), "- 2 3 4 5", "2 plane"},  // a face alone needs no name
      {sheet(ball), "-", "2"},
      {wire(factory->createLine({0, 0, 0}, QORMathPoint(1, 2, 3))), "- 2 3", "1 line"},
      {wire(factory->createSpline({{0, 0, 0}, {1, 0, 0}, {3, 0, 0}})), "- 2 3", "1 line"},
      {wire(factory->createSpline({{0, 0, 0}, {1, 1, 0}, {3, 0, 0}})), "- 2 3", "1"},
  };

  for (auto& c : cases) {
    auto element = part.Make("GeometricalElement3D");
    QORBrpScope* scope = QORIMfScopeAccess_var(element)->CreateScopeAndNodes(c.body);
    EXPECT_EQ(QORIMfScopeAccess_var(element)->CreateScopeAndNodes(c.body), scope);
    std::string names;
    for (int i = 1; i <= scope->Size(); ++i) {
      auto* label = scope->GetNode(i)->GetLabel();
      names += (i > 1 ? " " : "") + (label ? label->Characters() : "-");
    }
    EXPECT_EQ(names, c.names);
    std::string presents = QORIMfTriDimResult_var(element)    ? "3"
                           : QORIMfBiDimResult_var(element)   ? "2"
                           : QORIMfMonoDimResult_var(element) ? "1"
                           : QORIMfZeroDimResult_var(element) ? "0"
                                                              : "";
    if (QORIMfPlane_var(element)) presents += " plane";
    if (QORIMfLine_var(element)) presents += " line";
    if (QORIMfPoint_var(element)) presents += " point";
    EXPECT_EQ(presents, c.presents);
  }
}

TEST_F(Elements, ImportedFacesKeepTheirKeys) {
  QORIMfScopeAccess_var scope = block;
  QORBody_var body = Element(block)->GetBodyResult();
  QORListValQORBaseUnknown_var cells;
  QORListValQORUnicodeString keys{"2", "old"}, tooMany{"1", "2", "3"};
  for (int position : {4, 1}) cells.Append(*(body->cells(2).begin() + position - 1));
  auto rename = [&](QORListValQORUnicodeString& given) { scope->CreateScopeAndNodes(cells, given, body); };
  EXPECT_EQ(TextOfError<QORMfErrAssertFailed>([&] { rename(keys); }), "!oldScope");
  scope->DeleteScope();
  EXPECT_FALSE(Element(block)->GetBodyResult());
  EXPECT_EQ(TextOfError<QORMfErrAssertFailed>([&] { rename(tooMany); }), "nbGNUserCells == nbUserKeys");
  rename(keys);
  std::string labels;
  for (int i = 1; i <= 6; ++i) labels += scope->GetScope()->GetNode(i)->GetLabel()->Characters() + " ";
  EXPECT_EQ(labels, "old 1 3 2 4 5 ");
}

TEST_F(Elements, GeometryIsAnsweredAndMoved) {
  auto factory = part.Geometry();
  auto plane = part.Make("GeometricalElement3D", "Floor");
  QORListValQORBaseUnknown_var geometry{factory->createPlane(QORMathPlane({0, 0, 5}, QORMathDirection(0, 0, 1)))};
  QORIMfScopeAccess_var(plane)->CreateScopeAndNodes(&geometry);
  EXPECT_FALSE(Element(plane)->GetBodyResult());
  EXPECT_TRUE(QORPlane_var(plane) == geometry[1]);

  QORMathTransformation away(QORMathVector(0, 0, -2));
  auto seen = QORIConnector_var(plane)->Evaluate("QORPlane", &away);
  ASSERT_EQ(seen.Size(), 1);
  EXPECT_EQ(QORPlane_var(seen[1])->GetMathPlane().GetOrigin().GetZ(), 3);

  QORBrpScope* scope = Element(plane)->GetScope();
  QORIMove_var(plane)->Move({});  // nothing changes
  EXPECT_EQ(Element(plane)->GetScope(), scope);
  QORIMove_var(plane)->Move(up);
  EXPECT_EQ(QORPlane_var(plane)->GetMathPlane().GetOrigin().GetZ(), 105);

  auto copy = part.Make("GeometricalElement3D");
  Element(copy)->CopyGeometryResultOf(plane, up);
  EXPECT_EQ(QORPlane_var(copy)->GetMathPlane().GetOrigin().GetZ(), 205);
  LifeCycleObject_var(plane)->remove(0);
  EXPECT_TRUE(scope->IsPassive() || scope->IsDeleted());
}

TEST_F(Elements, OutputsAreSlaves) {
  auto shape = part.Make("MechanicalShapeFeature", "Pad"), skin = part.Make("Skin");
  EXPECT_FALSE(QORISlaveGeometry_var(skin));
  At(shape)->SetSpecObject(At(shape)->GetKey("ResultOUT"), skin);
  QORISlaveGeometry_var slave = skin;
  ASSERT_TRUE(slave);
  EXPECT_TRUE(slave->IsSlave());
  EXPECT_TRUE(slave->IsSlaveTo() == shape);
  QORUnicodeString name;
  EXPECT_EQ(QORIJournalingSpec_var(skin)->GetJournalingName(name), S_OK);
  EXPECT_TRUE(name.ToUtf8().starts_with("Pad_")) << name;

  // Scripts name its faces so, with a hint as soon as another feature has the very same name.
  std::string number = std::to_string(QORMfGetDiezele(skin));
  std::unique_ptr<QORReportSelect> face(QORMfBRepResolve::GetSelector(("F(" + number + ",1)").c_str()));
  for (std::string hint : {"", "#"}) {
    if (!hint.empty()) part.Make("Point", name.ConvertToChar());
    QORNamingReference* reference = face->GetNamingReference(part.container);
    EXPECT_EQ(reference->PrintableName().GetPrintable().ToUtf8(),
              "Face(" + name.ToUtf8() + (hint.empty() ? "" : hint + number) + ",1)");
    std::unique_ptr<QORReportSelect> read(QORReportSelect::GetSelect(reference, part.container));
    reference->Release();
    ASSERT_TRUE(read);
    EXPECT_TRUE(read->IsEqual(face.get()));
  }
}

TEST_F(Elements, CannotBeDeactivated) {
  FaceNames names = NamesOf(block);
  QORIMechanicalActivity_var activity = part.Make("GeometricalElement3D");
  EXPECT_EQ(activity->ApplyInactivation(), 0);
  EXPECT_EQ(activity->ApplyActivation(), 0);

  QORMathPoint centre, low, high;
  Element(block)->GetCharacteristicPoints(centre, low, high);
  EXPECT_EQ(centre, QORMathPoint(10, 20, 30));
  EXPECT_EQ(high, QORMathPoint(20, 40, 60));
}

TEST_F(Elements, NamesTakeNoOtherContainers) {
  QORICompoundContainer_var all = part.document->GetCompoundContainer();
  QORIFactoryOfContainers_var names = all->GetContainer("QORMFBRP");
  EXPECT_THAT(TextOfError<QORMfErrImpossibleOperation>([&] { names->CreateContainer("Any", "QORIContainer", ""); }),
              testing::StartsWith("Container Creation is forbidden"));
}

// --- Elements of older models ---

class OldElement : public qor::Answers<QORImplementationZALVO, QORINewDuplicate> {
  QOR_CLASS(OldElement, QORImplementationZALVO)

  QORListValQORBaseUnknown_var* Duplicate(const QORBaseUnknown_var& container,
                                          QORListValQORBaseUnknown_var* copies) override {
    return QORINewDuplicate_var(shape)->Duplicate(container, copies);
  }

  QORBody_var shape;
};
QOR_REGISTER(OldElement, Implementation, "Test")

class QOR_7_1 : public OldElement {
  QOR_CLASS(QOR_7_1, OldElement)
};
QOR_REGISTER(QOR_7_1, Implementation, "Test")
QOR_ANSWERS(QOR_7_1, QORINewDuplicate)

TEST_F(Elements, SolidsOfOlderModelsBecomeDatums) {
  auto* old = new QOR_7_1;
  QORBaseUnknown_var held = qor::Take(qor::Unknown(old));
  old->shape = Element(block)->GetBodyResult();
  QORISpecObject_var datum = QORIDatumFactory_var(part.container)->CreateDatumCopy(held, part.container);
  ASSERT_TRUE(datum && datum->IsSubTypeOf("Solid"));
  EXPECT_EQ(NamesOf(datum).size(), 6u);
  QORBody_var copy = Element(datum)->GetBodyResult();
  EXPECT_TRUE(copy && !(copy == old->shape));
  EXPECT_TRUE(QORBody_var(datum) == copy);
}

TEST(FaceKeywords, BelongToKindsOfShapes) {
  PartModel part;

  struct {
    const char *type, *keyword;
    int number;
  } faces[] = {{"Prism", "Bottom", 1},          {"Prism", "Top", 2}, {"Prism", "ExtrudedFrom", 0},
               {"Revol", "Start", 1},           {"Revol", "End", 2}, {"Revol", "ExtrudedFrom", 0},
               {"Shell", "InsideThickness", 1}, {"Solid", "12", 12}, {"Shell", "OutsideThickness", 2}};

  for (auto& [type, keyword, number] : faces) {
    auto feature = part.Make(type);
    EXPECT_EQ(QORMfSyntaxeFsur(feature, keyword), number);
    EXPECT_EQ(QORMfSyntaxeFsur(feature, number), keyword);
  }

  struct {
    const char *type, *keyword, *refusal;
  } faults[] = {
      {"Revol", "Top", "Keyword 'Top' is valid for prism, sweep or stiffner surface definition only"},
      {"Shell", "ExtrudedFrom", "Invalid keyword for surface definition"},
      {"Prism", "3", "Keyword '3' is unknown for basic primitive"},
      {"Solid", "Lid", "Keyword 'Lid' is unknown "},
  };

  for (auto& [type, keyword, refusal] : faults)
    EXPECT_EQ(TextOfError<QORMfErrInternalError>([&] { QORMfSyntaxeFsur(part.Make(type), keyword); }), refusal);
}
