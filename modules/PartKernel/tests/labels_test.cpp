#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <map>
#include <memory>
#include <set>

#include "NumKit/QORMathBox.h"
#include "NumKit/QORMathVector.h"
#include "PartFacets/interfaces/QORIPrtContainer.h"
#include "PartKernel/brep/QORMfBRepServices.h"
#include "PartKernel/brep/QORMfBRepUtils.h"
#include "PartKernel/brep/QORMfTopoServices.h"
#include "PartKernel/elements/QORMf3DGeometricalElement.h"
#include "PartKernel/errors/QORMfErrors.h"
#include "PartKernel/interfaces/QORIBRepAccess.h"
#include "PartKernel/interfaces/QORIMfProcReport.h"
#include "PartKernel/interfaces/QORIMfScopeAccess.h"
#include "PartKernel/interfaces/QORIPrtProceduralView.h"
#include "PartKernel/interfaces/QORIShapeFeatureBody.h"
#include "PartKernel/selection/QORMfBRepResolve.h"
#include "PartKernel/selection/brep_decoding.h"
#include "PartKernel/selection/brep_labels.h"
#include "PartKernel/shapes/QORMfFormFeatureExt.h"
#include "PartKernel/tests/forms.h"
#include "features/QORIDescendants.h"
#include "features/QORINamingContext.h"
#include "geometry/QORDomain.h"
#include "geometry/QOREdge.h"
#include "geometry/QORLine.h"
#include "geometry/QORPrimitives.h"
#include "geometry/QORTopBodyTools.h"
#include "knowledge/outside/QORI2DAxis.h"
#include "knowledge/outside/QORI2DGeomReport.h"
#include "knowledge/outside/QORI2DLine.h"
#include "knowledge/outside/QORI2DProperties.h"
#include "knowledge/outside/QORI2DWFGeometry.h"
#include "knowledge/outside/QORISketch.h"
#include "naming/QORBrpGraph.h"

using Resolve = QORMfBRepResolve;
using Selector = std::unique_ptr<QORReportSelect>;

// --- A prism on a sketch of four lines ---

class SketchDouble : public qor::Answers<QORMf3DGeometricalElement, QORISketch> {
  QOR_CLASS(SketchDouble, QORMf3DGeometricalElement)

  void SearchByName(const QORUnicodeString& name, QORListValQORISpecObject_var& found) override {
    for (auto& line : qor::ChildrenOf(GetImpl()))
      if (line->GetName() == name) found.Append(line);
  }

  void Open() override {}

  void Close(int) override {}

  int IsOpen() override { return 0; }

  void Refresh() override {}

  HRESULT Reevaluate() override { return S_OK; }

  void RecordEdition() override {}

  int IsEmpty() override { return 0; }

  QORBaseUnknown_var GetSupport() override { return {}; }

  int SetSupport(const QORBaseUnknown_var&) override { return 0; }

  HRESULT AttachToPlane(const QORBaseUnknown_var&) override { return S_OK; }

  QORBaseUnknown_var GetSecondReference() override { return {}; }

  QORI2DAxis_var GetAxis() override { return {}; }

  void GetPosition(QORMathPoint&, QORMathDirection&, QORMathDirection&) override {}

  QORI2DLine_var GetRevolutionAxis() override { return {}; }

  QORIBloc_var GetBloc() override { return {}; }
};
QOR_REGISTER(SketchDouble, DataExtension, "Test", "TestSketch")
QOR_ANSWERS(SketchDouble, QORIMechanicalFeature)
QOR_ANSWERS(SketchDouble, QORISketch)

// People know it as "Line.1", names of faces as "r1".
class LineDouble : public qor::Answers<qor::Object, QORI2DWFGeometry, QORI2DGeomReport, QORI2DProperties> {
  QOR_CLASS(LineDouble, QORBaseUnknown)

  QORISketch_var GetSketch() override { return QORISpecObject_var(GetImpl())->GetFather(); }

  QORString GetReportName() override {
    return "r" + QORISpecObject_var(GetImpl())->GetName().ToUtf8().substr(sizeof "Line");
  }

  int GetElementType() override { return 0; }

  HRESULT GetConstruction(int& construction) override {
    construction = 0;
    return S_OK;
  }
};
QOR_REGISTER(LineDouble, DataExtension, "Test", "TestLine")
QOR_ANSWERS(LineDouble, QORI2DWFGeometry)
QOR_ANSWERS(LineDouble, QORI2DGeomReport)
QOR_ANSWERS(LineDouble, QORI2DProperties)

class PrismDouble : public QORMfFormFeatureExt {
  QOR_CLASS(PrismDouble, QORMfFormFeatureExt)

  QORListValQORISpecObject_var GiveMeYourFavoriteSketches() const override {
    return {GetAttribute("Profile")->GetSpecObject()};
  }

  int Build() override {
    constexpr int FormAlone = 3;
    QORISpecObject_var sketch = GetAttribute("Profile")->GetSpecObject();
    QORIMfProcReport_var report = GetImpl();
    report->CreateProcReport({sketch}, {MfKeyNone}, FormAlone, nullptr);
    report->StoreProcReport(qor::CreatePrism(QORIPrtContainer_var(GetFeatContainer())->GetGeometryContainer(),
                                             QORIGeometricalElement_var(sketch)->GetBodyResult(), {0, 0, 40},
                                             report->GetCurrentJournalList()),
                            1, FormAlone);
    return 0;
  }
};
QOR_REGISTER(PrismDouble, DataExtension, "Test", "TestPrism")
QOR_ANSWERS(PrismDouble, QORIShapeFeatureProperties)

static QORBody_var WireOf(const QORGeoFactory_var& factory, const std::vector<QORMathPoint>& corners, bool isClosed) {
  QORDomain_var domain = factory->createDomain(1);
  std::vector<QOREdge_var> edges;
  for (std::size_t i = 0; i + !isClosed < corners.size(); ++i) {
    bool isLast = i + 1 == corners.size();
    QORCurve_var line = factory->createLine(corners[i], corners[isLast ? 0 : i + 1]);
    edges.push_back(
        factory->createEdge(line, i ? edges.back()->vertex(2) : nullptr, isLast ? edges.front()->vertex(1) : nullptr));
    domain->addCell(edges.back(), 1);
  }
  QORBody_var body = factory->createBody();
  body->addDomain(domain);
  body->freeze();
  return body;
}

struct Labels : testing::Test {
  Labels() {
    NewType("TestSketch", "Geometrical3DWireFrame");
    NewType("TestLine", "MechanicalFeature");
    NewType("TestPrism", "Prism")->AddAttribute("Profile", tk_specobject, sp_IN);

    sketch = part.Make("TestSketch", "Sketch");
    QORBody_var profile = WireOf(part.Geometry(), {{0, 0, 0}, {100, 0, 0}, {100, 60, 0}, {0, 60, 0}}, true);
    QORListValQORBaseUnknown_var edges;
    QORListValQORUnicodeString names;
    for (QORCell_var edge : profile->cells(1)) {
      std::string number = std::to_string(edges.Size() + 1);
      Append(sketch, part.Make("TestLine", ("Line." + number).c_str()));
      edges.Append(edge);
      names.Append("r" + number);
    }
    QORIMfScopeAccess_var(sketch)->CreateScopeAndNodes(edges, names, profile);

    prism = Insert(part.Make("TestPrism", "Pad"));
    prism->GetAttribute("Profile")->SetSpecObject(sketch);
    prism->Update(nullptr);
    last = prism;
  }

  QORISpecObject_var NewType(const char* type, const char* above) {
    auto startUp = FindStartUp("QORISpecObject", "", above, part.container);
    return CreateStartUp(type, type, "QORISpecObject", part.container, above, startUp);
  }

  static QORISpecObject_var Insert(const QORISpecObject_var& shape) {
    QORIPrtProceduralView_var(shape)->InsertInProceduralView(nullptr);
    return shape;
  }

  QORISpecObject_var Line(int position) const { return QORIDescendants_var(sketch)->GetChild(position); }

  QORINamingContext_var Context() const { return part.container; }

  static std::set<std::string> Recorded(const QORISpecObject_var& feature) {
    std::set<std::string> labels;
    QORBrpScope* scope = QORMfBRepUtils::GetScope(feature);
    for (int i = 1; scope && i <= scope->Size(); ++i) labels.insert(scope->GetNode(i)->GetEtiquette()->Characters());
    return labels;
  }

  static QORCell_var Find(const Selector& selector, QORBrpScope* scope) {
    std::unique_ptr<QORListValQORBaseUnknown_var> cells(selector->GetBrep(scope, scope->GetGraph()));
    return cells && cells->Size() == 1 ? (*cells)[1] : NULL_var;
  }

  // What is made of the edge between two sides of the prism becomes the end of the body.
  QORISpecObject_var Dress(const char* type, const QORUnicodeString& edgeLabel) {
    QORCell_var edge = Find(Selector(Resolve::GetSelector(edgeLabel)), QORMfBRepUtils::GetScope(last));
    QORCellTable edges = ResultOf(last)->cells(1);
    auto position = std::find(edges.begin(), edges.end(), edge) - edges.begin();
    auto dressed = part.Make(type, type);
    SetForm(dressed, {double(position + 1), 5});
    Insert(dressed)->Update(nullptr);
    return last = dressed;
  }

  static QORBody_var ResultOf(const QORISpecObject_var& shape) {
    return QORMfBRepUtils::GetBodyOfScope(QORMfBRepUtils::GetScope(shape));
  }

  // A solid, two of its faces as a sheet, an open wire: they have cells of all kinds.
  std::vector<std::pair<QORBody_var, QORBrpScope*>> Results() {
    std::vector<std::pair<QORBody_var, QORBrpScope*>> results{{ResultOf(prism), QORMfBRepUtils::GetScope(prism)}};
    QORBody_var sheet, wire = WireOf(part.Geometry(), {{0, 0, 0}, {1, 0, 0}, {1, 1, 0}}, false);
    QORCellTable faces = ResultOf(prism)->cells(2);
    QORTopBodyTools::BuildBody(part.Geometry(), {faces.begin()[0], faces.begin()[1]}, {0, 0}, sheet);
    for (auto& body : {sheet, wire}) {
      QORIMfScopeAccess_var element = part.Make("GeometricalElement3D");
      results.emplace_back(body, element->CreateScopeAndNodes(body));
    }
    return results;
  }

  BodyModel part;
  QORISpecObject_var sketch, prism, last;
};

TEST_F(Labels, OfCommandsAreThoseOfUpdates) {
  auto side = [&](int line) { return QORMfCreateGNExtendedLabel(prism, MfKeyExtrudedFrom, Line(line)); };
  std::set<std::string> known{QORMfCreateGNExtendedLabel(prism, MfKeyTop).ToUtf8(),
                              QORMfCreateGNExtendedLabel(prism, MfKeyBottom).ToUtf8()};
  for (int i = 1; i <= 4; ++i) known.insert(side(i).ToUtf8());
  EXPECT_EQ(Recorded(prism), known);

  int line = 1;
  for (const char* type : {"Chamfer", "Fillet"}) {
    QORUnicodeString edge, reversed;
    QORBuildREdgeEtiquette(side(line), side(line + 1), edge);
    QORBuildREdgeEtiquette(side(line + 1), side(line), reversed);
    auto dressed = Dress(type, edge);
    QORUnicodeString made;
    for (auto& label : Recorded(dressed))
      if (known.insert(label).second) made = label;
    EXPECT_EQ(Recorded(dressed), known);
    for (auto& label :
         {QORMfCreateGNExtendedLabelContextual(dressed, edge), QORMfCreateGNExtendedLabelContextual(dressed, reversed),
          QORMfCreateGNExtendedLabelContextualFaceFace(dressed, side(line + 1), side(line))})
      EXPECT_TRUE(QORMfSameRSurEtiquette(label, made)) << type << ": " << label << " and " << made;
    EXPECT_TRUE(QORMfIsImpactedBy(made, sketch));
    EXPECT_EQ(QORMfGetNecessaryFeatures(made, Context()),
              (QORListValQORISpecObject_var{QORMfBRepUtils::GetResultFeature(dressed), prism, sketch}));
    line += 2;
  }
}

// "#Pad" stands for the number of a feature.
TEST_F(Labels, AreMadeFromFeaturesAndOtherLabels) {
  auto written = [&](std::string text) {
    for (std::size_t at; (at = text.find('#')) != text.npos;) {
      auto end = text.find(',', at);
      auto name = text.substr(at + 1, end - at - 1);
      text.replace(at, end - at, std::to_string(QORMfGetDiezele(part.Find(name.c_str()))));
    }
    return text;
  };
  for (const char* type : {"Shell", "Mirror", "Split", "Draft"}) {
    std::string name = std::string("My") + type;
    auto shape = Insert(part.Make(type, name.c_str()));
    QORIShapeFeatureBody_var(shape)->GetResultOUT()->SetName((name + "Result").c_str());
  }
  auto shape = [&](const char* name) { return part.Find(name); };
  QORUnicodeString top = written("F(#Pad,2)"), datum, subElement, found, piece, sweep;
  QORBuildDatumEtiquette(sketch, datum);
  QORBuildDatumSubEltEtiquette(sketch, 3, subElement);
  QORBuildSketchEtiquette(prism, "Line.2", found);
  QORBuildRsurEtiquette(top, {datum, subElement}, piece);
  QORBuildSweepEtiquette(prism, 11, datum, {}, sweep);

  struct {
    QORUnicodeString label;
    const char* expected;
  } cases[] = {
      {datum, "F(#Sketch,)"},
      {subElement, "F(#Sketch,3)"},
      {found, "F(#Sketch,r2)"},
      {piece, "P(F(#Pad,2);F(#Sketch,),F(#Sketch,3))"},
      {sweep, "F(#Pad,0,F(#Sketch,))"},
      {QORMfCreateGNExtendedLabel(prism, MfKeyBottom, Line(1), Line(2)), "F(#Pad,1,F(#Sketch,r1),F(#Sketch,r2))"},
      {QORMfCreateGNExtendedLabel({prism, prism, prism, prism}, {MfKeyTop, MfKeyBottom, MfKeyTop, MfKeyExtrudedFrom},
                                  {nullptr, nullptr, nullptr, Line(4)}),
       "V(F(#Pad,2),F(#Pad,1),F(#Pad,0,F(#Sketch,r4)))"},
      {QORMfCreateGNExtendedLabelContextual(shape("MyShell"), top, MfKeyInsideThickness),
       "F(#MyShellResult,1,F(#Pad,2))"},
      {QORMfCreateGNExtendedLabelContextual(shape("MyMirror"), top), "F(#MyMirror,,F(#Pad,2))"},
      {QORMfCreateGNExtendedLabelContextual(shape("MySplit"), top), "F(#MySplitResult,,F(#Pad,2))"},
      {QORMfCreateGNExtendedLabelContextual(shape("MyDraft"), top), "F(#Pad,2)"},
  };

  for (auto& [label, expected] : cases) EXPECT_EQ(label.ToUtf8(), written(expected));

  long number = 1;
  QORSetValQORUnicodeString names;
  QORParseEtiquette(QORMfCreateGNExtendedLabel(prism, MfKeyExtrudedFrom, Line(3)), number, names, Context());
  EXPECT_EQ(names, (QORSetValQORUnicodeString{"0", "Line.3"}));
  EXPECT_EQ(number, 0);
  EXPECT_EQ(QORMfGetKey(prism, QORMfBRepUtils::GetScope(prism)->GetNode(1)), MfKeyExtrudedFrom);

  QORUnicodeString label, letter;
  EXPECT_EQ(QORMfDecodeMechanicalExtendedLabel("X" + top, label, letter), 0);
  EXPECT_EQ(letter + label, "X" + top);
  EXPECT_EQ(QORMfDecodeMechanicalExtendedLabel("P" + top, label, letter), 1);
  EXPECT_EQ(letter + label, "");
}

TEST_F(Labels, RefuseWhatDoesNotFit) {
  QORUnicodeString top = QORMfCreateGNExtendedLabel(prism, MfKeyTop), label, other;
  QORUnicodeString vertex = "V(" + top + "," + top + "," + top + ")";

  struct {
    std::function<void()> work;
    const char* refusal;
  } cases[] = {
      {[&] {
         QORMfCreateGNExtendedLabel({prism, prism}, {MfKeyTop, MfKeyTop}, {nullptr});
       },
       "invalid Size of Lists"},
      {[&] { QORMfCreateGNExtendedLabel(QORListValQORISpecObject_var(), {}, {}); }, "invalid number of features"},
      {[&] { QORReadREdgeEtiquettes(vertex, label, other); }, "invalid REdge etiquette"},
      {[&] { QORReadFVertexEtiquettes("V(", *std::make_unique<QORSetValQORUnicodeString>()); },
       "invalid FVertex etiquette"},
      {[&] { QORBuildSketchEtiquette(prism, "Line.9", label); }, "Sketch not Found"},
      {[&] { QORBuildSketchEtiquette(prism, "", label); }, "Not a Sketch Element"},
      {[&] { QORMfCreateGNExtendedLabelContextual(prism, top, MfKeyInsideThickness); }, "Shell only"},
      {[&] { QORMfCreateGNExtendedLabelContextual(prism, top); }, "Unknown Mechanical Feature"},
      {[&] { QORMfCreateGNExtendedLabelContextual(sketch, top); }, "Feature type does not match"},
      {[&] { QORMfSameRSurEtiquette(top, "F(1"); }, "selector not found"},
  };

  for (auto& [work, refusal] : cases) EXPECT_EQ(TextOfError<QORMfErrInternalError>(work), refusal);
  EXPECT_EQ(TextOfError<QORMfErrNotYetImplemented>([&] { QORBuildREdgeEtiquette(top, top, {top}, {}, label); }),
            "new brep");
  EXPECT_EQ(TextOfError<QORMfErrAssertFailed>([&] { QORBRepDecode(prism, QORIBRepAccess_var()); }), "!!brep");
}

// --- Selectors ---

// What the selector says of a cell is what the cell is in its body.
TEST_F(Labels, SelectorsKnowWhatTheySelect) {
  enum { Element, Piece, Border, Wire };

  for (auto& [body, scope] : Results())
    for (QORCell_var cell : body->cells(-1)) {
      if (cell->GetDimension() > 2) continue;
      int type = QORMfTopoServices::GetBRepAccessElementType(cell, body);
      int expected = type <= 2 ? Element : type <= 4 ? Border : Wire;
      // A whole element is asked for, which the naming layer answers by what the cell is.
      Selector selector(Resolve::GetSelector(scope, cell, Element));
      EXPECT_EQ(Resolve::GetBRepAccessElementType(cell, selector.get()), type);
      EXPECT_EQ(Resolve::GetBRepAccessElementType(selector.get(), scope), type);
      EXPECT_EQ(Resolve::GetBRepType(selector.get(), scope), expected);

      Selector copy(Resolve::GetSelector(selector.get()));
      auto stored = Resolve::GetSpecLabel(Resolve::GetSpecLabel(selector.get(), part.container));
      Selector read(Resolve::GetSelector(stored));
      for (auto* same : {&copy, &read}) {
        EXPECT_TRUE((*same)->IsEqual(selector.get()));
        EXPECT_TRUE(Find(*same, scope) == cell);
      }
    }
  QORCell_var face = ResultOf(prism)->cells(2).Next();
  EXPECT_EQ(
      TextOfError<QORMfErrInternalError>([&] { Resolve::GetSelector(QORMfBRepUtils::GetScope(prism), face, Border); }),
      "invalid Brep Type");
}

// --- Naming references ---

namespace {
struct Tree {  // holds a reference as long as it is looked at

  explicit Tree(QORNamingReference* root) : root(root) {}

  explicit Tree(const std::string& text) : root(QORNamingPrintable(text).BuildReference()) {}

  Tree(const Tree&) = delete;

  ~Tree() { root->Release(); }

  QORNamingReference* root;
};

std::string TextOf(QORNamingReference* reference) {
  return reference ? reference->PrintableName().GetPrintable().ToUtf8() : "-";
}

QORNamingReference* CopyOf(QORNamingReference* reference) { return reference->PrintableName().BuildReference(); }

struct Decoded {  // of a B-Rep feature

  explicit Decoded(const Tree& tree)
      : tree(tree),
        result(Resolve::DecodeMfNamingReference(tree.root, element, kind, isSubElement, extension, buildType,
                                                buildError, superBRep, support)) {}

  std::string Tell() const {
    std::string text = std::to_string(result) + " " + TextOf(element) + " " + kind.ToUtf8() + " " + extension.ToUtf8();
    for (int number : {isSubElement, buildType, buildError, int(superBRep), support})
      text += " " + std::to_string(number);
    return text;
  }

  QORNamingReference* Write(const QORINamingContext_var& context) const {
    QORUnicodeString ratio;
    if (extension == MfLabelPointOnEdgeExtension)
      ratio.BuildFromNum(Resolve::GetRatioFromNamingReference(tree.root), "_%g");
    auto* brep =
        Resolve::GetBRepNamingReference(CopyOf(element), context, kind, buildType, buildError, superBRep, support);
    return Resolve::GetBRepSubElemNamingReference(brep, extension, ratio);
  }

  const Tree& tree;
  QORNamingReference* element = nullptr;
  QORUnicodeString kind, extension;
  int isSubElement, buildType, buildError, support;
  unsigned long superBRep;
  int result;
};
}  // namespace

// What was decoded: result, element, kind and letter; whether it is a sub-element; type and error of the build, bits of
// a selection of several cells, support.
TEST_F(Labels, ReferencesOfFeaturesReadAsWritten) {
  struct {
    std::string text, decoded;
    bool isWritten = true;
  } cases[] = {
      {"FSur(G(),WithTemporaryBody,WithBuildError,WithInitialFeatureSupport)", "1 G() FSur B 0 0 0 1 0"},
      {"RSur(G(),WithPermanentBody,WithoutBuildError,WithLastFeatureSupport)", "1 G() RSur B 0 1 1 1 1"},
      {"FEdge(G(),WithPermanentBody,WithBuildError,WithSelectingFeatureSupport)", "1 G() FEdge B 0 1 0 1 2"},
      {"REdge(G(),WithTemporaryBody,WithoutBuildError,WithDefaultFeatureSupport)", "1 G() REdge B 0 0 1 1 3"},
      {"BorderREdge(G(),WithTemporaryBody,WithoutBuildError,WithoutFeatureSupport)", "1 G() BorderREdge B 0 0 1 1 4"},
      {"WireREdge(G(),WithTemporaryBody,WithBuildError,WithDefaultFeatureSupport,WithMonoBody)",
       "1 G() WireREdge B 0 0 0 17 3"},
      {"FVertex(G(),WithTemporaryBody,WithBuildError,WithDefaultFeatureSupport,WithMultiBody)",
       "1 G() FVertex B 0 0 0 33 3"},
      {"Axis(BorderFVertex(G(),WithTemporaryBody,WithBuildError,WithInitialFeatureSupport))",
       "1 G() BorderFVertex A 1 0 0 1 0"},
      {"Extremity(WireFVertex(G(),WithTemporaryBody,WithBuildError,WithInitialFeatureSupport))",
       "1 G() WireFVertex X 1 0 0 1 0"},
      {"PlanarSubElement(RSur(G(),WithTemporaryBody,WithBuildError,WithInitialFeatureSupport))",
       "1 G() RSur T 1 0 0 1 0"},
      {"PointOnEdge_0.25(REdge(G(),WithTemporaryBody,WithBuildError,WithInitialFeatureSupport))",
       "1 G() REdge P 1 0 0 1 0"},
      // Read from old documents only.
      {"Face(Pad,2)", "2 Face(Pad,2) old-JWR2 B 0 0 1 1 3", false},
      {"Axis(Face(Pad,2))", "2 Face(Pad,2) old-JWR2 A 1 0 1 1 3", false},
      {"RSur(G())", "2 G() RSur B 0 0 1 1 3", false},
      {"RSur(G(),WithoutBody,WithBuildError)", "1 G() RSur B 0 2 0 1 3", false},
      {"RSur(G(),WithoutBody,WithBuildError,WithMultiBody)", "1 G() RSur B 0 2 0 33 3", false},
      {"RSur(G(),WithMonoBody,WithMonoBody,WithoutFeatureSupport,WithMonoBody)", "1 G() RSur B 0 0 1 17 3", false},
      // Of something else, or of nothing.
      {"RSur(G(),WithPermanentBody)", "0 - old-JWR2 B 0 0 1 1 3", false},
      {"Axis(Selection_RSur(G(),Pad))", "0 - old-JWR2  0 0 1 1 3", false},
      {"SuperBRep(A,B,C,D)", "1 - SuperBRep S 1 0 1 1 3", false},
      {"IntersectionBRep(A,B,C)", "1 - IntersectionBRep I 1 0 1 1 3", false},
  };

  for (auto& [text, expected, isWritten] : cases) {
    Tree tree(text);
    Decoded decoded(tree);
    EXPECT_EQ(decoded.Tell(), expected);
    if (!isWritten) continue;
    EXPECT_EQ(TextOf(Tree(decoded.Write(Context())).root), text);
  }
}

TEST_F(Labels, ReferencesOfSelectionsReadAsWritten) {
  const char* kinds[] = {"Selection_RSur",        "Selection_REdge",         "Selection_FVertex",
                         "Selection_BorderREdge", "Selection_BorderFVertex", "Selection_WireREdge",
                         "Selection_WireFVertex"};
  for (int type = 0; type < 7; ++type)
    for (auto& [wrapping, letter] :
         {std::pair{"", "B"}, {"Axis", "A"}, {"Extremity", "X"}, {"PlanarSubElement", "T"}}) {
      std::string text = std::string(kinds[type]) + "(Face(Pad,2),Pad)";
      if (*wrapping) text = std::string(wrapping) + "(" + text + ")";
      Tree tree(text);
      QORNamingReference *element, *scope;
      QORUnicodeString kind, extension;
      int isSubElement;
      EXPECT_EQ(Resolve::DecodeMfNamingReference(tree.root, element, kind, isSubElement, extension, scope), 1) << text;
      EXPECT_EQ(isSubElement, *wrapping != 0);
      EXPECT_EQ(extension, letter);
      EXPECT_EQ(kind, kinds[type]);
      auto* selection =
          Resolve::GetBRepAccessNamingReference(CopyOf(element), type, Resolve::FindFeature(scope, Context()));
      Tree written(Resolve::GetBRepAccessSubElemNamingReference(selection, extension));
      EXPECT_EQ(TextOf(written.root), text);
    }
}

TEST_F(Labels, ReferencesOfSeveralCellsReadAsWritten) {
  auto rewriteIntersection = [&](QORNamingReference* reference) {
    QORNamingReference* initial;
    QORISpecObject_var shape1, shape2;
    EXPECT_EQ(Resolve::DecodeInterBRepNamingReference(reference, Context(), initial, shape1, shape2), 1);
    return Resolve::GetIntersectionNamingReference(CopyOf(initial), shape1, shape2, Context());
  };
  // Elements become features that store labels, and references again.
  auto references = [&](const QORListValQORISpecObject_var& labels) {
    QORListPtrQORNamingReference list;
    for (auto& label : labels)
      list.Append(Resolve::GetNamingReference(Selector(Resolve::GetSelector(label)).get(), Context()));
    return list;
  };
  auto rewriteSeveral = [&](QORNamingReference* reference) {
    QORNamingReference *initial, *propagation, *inits, *secours;
    EXPECT_EQ(Resolve::DecodeSuperBRepNamingReference(reference, initial, propagation, inits, secours), 1);
    QORUnicodeString kind;
    EXPECT_EQ(Resolve::DecodePropagationNamingReference(propagation, kind), 1);
    QORListValQORISpecObject_var initLabels, secoursLabels;
    unsigned long word = 0;
    int hasInits = Resolve::DecodeSuperBRepInitsNamingReference(inits, Context(), initLabels);
    EXPECT_EQ(Resolve::DecodeSuperBRepSecoursNamingReference(secours, Context(), secoursLabels, word), 1);
    auto initList = references(initLabels), secoursList = references(secoursLabels);
    if (!hasInits) initList.Append(Resolve::GetNoneNamingReference());
    return Resolve::GetSuperBRepFeatureNamingReference(CopyOf(initial), Resolve::GetPropagationNamingReference(kind),
                                                       Resolve::GetSuperBRepInitsNamingReference(initList),
                                                       word ? Resolve::GetSuperBRepSecoursNamingReference(word)
                                                            : Resolve::GetSuperBRepSecoursNamingReference(secoursList));
  };
  for (std::string text : {
           "IntersectionBRep(Face(Pad,2),Pad,Sketch)",
           "SuperBRep(G(),MfPropagation(MfPropagationNone),Inits(None),Secours(None))",
           "SuperBRep(G(),MfPropagation(MfTangencyPropagation),Inits(Face(Pad,2)),Secours(Automatic))",
           "SuperBRep(G(),MfPropagation(MfAdjacentPropagation),Inits(Face(Pad,1),Face(Pad,2)),"
           "Secours(Edge(Face(Pad,1),Face(Pad,0,Face(Sketch,r1)))))",
       }) {
    Tree tree(text);
    Tree written(text[0] == 'I' ? rewriteIntersection(tree.root) : rewriteSeveral(tree.root));
    EXPECT_EQ(TextOf(written.root), text);
  }
}

// --- From cells, references and words to selections ---

TEST_F(Labels, EveryCellIsFoundByTheTextOfItsReference) {
  QORUnicodeString edges[2];
  for (int i : {0, 1})
    QORBuildREdgeEtiquette(QORMfCreateGNExtendedLabel(prism, MfKeyExtrudedFrom, Line(2 * i + 1)),
                           QORMfCreateGNExtendedLabel(prism, MfKeyExtrudedFrom, Line(2 * i + 2)), edges[i]);
  Dress("Chamfer", edges[0]);
  Dress("Fillet", edges[1]);
  QORIGeometricalElement_var result = QORMfBRepUtils::GetResultFeature(last);
  int count = 0;
  for (QORCell_var cell : ResultOf(last)->cells(-1)) {
    if (cell->GetDimension() > 2) continue;
    ++count;
    QORIBRepAccess_var selection = QORBRepDecode(cell, result);
    ASSERT_TRUE(selection);
    EXPECT_TRUE(selection->GetSelectingCell() == cell);
    // With the result that it was picked on it is found from the part, without it from that result.
    Tree whole(TextOf(Tree(selection->GetNamingReference(5, 0)).root));
    Tree bare(TextOf(Tree(selection->GetNamingReference()).root));
    for (auto& found : {QORBRepDecode(whole.root, Context()), QORBRepDecode(bare.root, result),
                        QORBRepDecode(selection->GetTypedExtendedLabel(result, 5), result->GetScope())}) {
      ASSERT_EQ(found.Size(), 1) << TextOf(whole.root);
      EXPECT_TRUE(QORIBRepAccess_var(found[1])->GetSelectingCell() == cell) << TextOf(whole.root);
      EXPECT_TRUE(selection->IsSame(found[1])) << TextOf(whole.root);
    }
  }
  EXPECT_EQ(count, 8 + 18 + 12);
}

// The type of the selection for each way of decoding: as what the cell is, of a wire, of a border, as a plain element,
// in no way known. Where it is taken for what it is not, nothing is promised.
TEST_F(Labels, CellsAreDecodedAsAsked) {
  const char* expected[] = {"0-00-", "1-11-", "2*22-", "3*3--", "44---", "55*--", "66**-"};
  for (auto& [body, scope] : Results())
    for (QORCell_var cell : body->cells(-1)) {
      if (cell->GetDimension() > 2) continue;
      std::string types = expected[QORMfTopoServices::GetBRepAccessElementType(cell, body)];
      for (int way = 0; way < 5; ++way) {
        auto selection = QORBRepDecode(cell, scope, QORMfBRepDecodeType(way), QORMfBRepSelectExact);
        char type = selection ? char('0' + selection->GetBRepElementType()) : '-';
        EXPECT_TRUE(types[way] == '*' || types[way] == type) << types << " " << way << " " << type;
      }
    }
}

TEST_F(Labels, WordsAreDecodedIntoSelections) {
  QORIGeometricalElement_var result = QORMfBRepUtils::GetResultFeature(prism);
  auto tell = [](const QORListValQORBaseUnknown_var& found) {
    std::string text;
    for (QORIBRepAccess_var selection : found) {
      double low[3], high[3];
      selection->GetSelectingCell()->box().GetExtremities(low[0], high[0], low[1], high[1], low[2], high[2]);
      for (int i = 0; i < 3; ++i) text += std::to_string(std::lround((low[i] + high[i]) / 2)) + " ";
    }
    return text;
  };
  EXPECT_EQ(tell(QORBRepDecode(prism, MfKeyTop)), "50 30 40 ");
  EXPECT_EQ(tell(QORBRepDecode(prism, MfKeyBottom, result)), "50 30 0 ");
  EXPECT_EQ(tell(QORBRepDecode(prism, MfKeyExtrudedFrom, Line(1), result)), "50 0 20 ");
  EXPECT_EQ(tell(QORBRepDecode(prism, MfKeyTop, nullptr, MfKeyExtrudedFrom, Line(1))), "50 0 40 ");
  EXPECT_EQ(tell(QORBRepDecode({prism, prism, prism}, {MfKeyTop, MfKeyExtrudedFrom, MfKeyExtrudedFrom},
                               {nullptr, Line(1), Line(2)}, result)),
            "100 0 40 ");
  EXPECT_EQ(tell(QORBRepDecode(Line(3))), "50 60 20 ");
}

// Texts come from scripts and old documents: whatever they hold, an error is all that may come of it.
TEST_F(Labels, FaultyReferencesAreErrors) {
  std::string deep;
  for (int i = 0; i < 100000; ++i) deep += "Axis(";
  for (std::string text :
       {std::string(), std::string("RSur"), std::string("RSur("), std::string("RSur)"), std::string("RSur(%G1)"),
        std::string("Axis()"), std::string("Axis(None)"), std::string("PointOnEdge_1()"),
        std::string("RSur(Face(),A,B)"), deep, std::string("RSur(Face(Nobody,2),A,B)"),
        std::string("RSur(Edge(Face(Pad,2)),A,B)"), std::string("RSur(None)"), std::string("Face(Pad,2,@7)"),
        std::string("RSur(Piece(Limits()))")}) {
    QORError* error = qor::Guard([&] {
      Tree tree(text);
      Decoded decoded(tree);
      Selector(Resolve::GetSelector(decoded.element, Context()));
    });
    EXPECT_TRUE(error) << text.substr(0, 60);
    Flush(error);
  }

  struct {
    const char *text, *refusal;
    std::function<void(QORNamingReference*)> read;
  } cases[] = {
      {"PointOnEdge_(G())", "Invalid Naming Syntax", Resolve::GetRatioFromNamingReference},
      {"PointOnEdge(G())", "Invalid Naming Syntax", Resolve::GetRatioFromNamingReference},
      {"Secours(None)", "not a Init of superBRep Feature",
       [&](QORNamingReference* reference) {
         QORListValQORISpecObject_var labels;
         Resolve::DecodeSuperBRepInitsNamingReference(reference, Context(), labels);
       }},
      {"G()", "invalid argument BuildType",
       [&](QORNamingReference* reference) {  // features without body are read, but never written
         Resolve::GetBRepNamingReference(CopyOf(reference), Context(), strMfRsur, BodyMode::WithoutBody,
                                         BuildError::Stored, 0, SupportMode::ByKind);
       }},
      {"MfPropagation(A,B)", "invalid nb of argument for SuperBRep Propagation Journaling Structure",
       [](QORNamingReference* reference) {
         QORUnicodeString kind;
         Resolve::DecodePropagationNamingReference(reference, kind);
       }},
  };

  for (auto& [text, refusal, read] : cases) {
    Tree tree{std::string(text)};
    EXPECT_EQ(TextOfError<QORMfErrInternalError>([&] { read(tree.root); }), refusal);
  }
}
