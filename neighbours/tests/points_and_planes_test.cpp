// Points on edges, planes that bound a shape, faces and edges by what made them: they follow the part, and say when it
// has lost them.
#include "NumKit/QORMathPlane.h"
#include "PartKernel/brep/quick_features.h"
#include "PartKernel/errors/QORMfErrors.h"
#include "PartKernel/interfaces/QORIMfBRepFactory.h"
#include "PartKernel/interfaces/QORIMfBoundingPlane.h"
#include "PartKernel/interfaces/QORIMfFedge.h"
#include "PartKernel/interfaces/QORIMfFsur.h"
#include "PartKernel/interfaces/QORIMfPointOnEdge.h"
#include "PartKernel/interfaces/QORIUpdateError.h"
#include "PartKernel/selection/brep_labels.h"
#include "features/QORIDescendants.h"
#include "geometry/QOREdge.h"
#include "geometry/QORPlane.h"
#include "geometry/QORPoint.h"
#include "geometry/QORPointOnCurve.h"
#include "geometry/QORWire.h"
#include "knowledge/outside/QORI2DProperties.h"
#include "naming/QORReportErrors.h"
#include "neighbours/testing/References.h"
#include "products/QORIMove.h"

namespace {
template <class Place>
std::string Show(const Place& place) {
  double values[3];
  place.GetCoord(values);
  std::string text;
  for (double value : values) text += (text.empty() ? "" : " ") + std::to_string(std::lround(value));
  return text;
}

struct PointsAndPlanes : References {
  std::string Bound(const Feature& shape, const char* side) {
    QORPlane_var plane = factory->CreateBoundingPlane(shape, side, nullptr);
    QORMathPlane found = plane->GetMathPlane();
    return Show(found.GetOrigin()) + " / " + Show(found.GetNormal());
  }

  QORIMfBRepFactory_var factory = model.container;
};
}  // namespace

TEST_F(PointsAndPlanes, PointsStayAtTheirShareOfAnEdge) {
  Feature pad = WidePlate();
  Shape("Pocket", Circle(50, 30, 10), 20);
  Update();
  Feature edge = QORIFeaturize_var(SelectAt(1, {0, 0, 20, 100, 0, 20}))->FeaturizeR();
  QORIMfPointOnEdge_var point = factory->CreatePointOnEdge(edge, 0.25, nullptr);
  QOREdge_var found;
  double local;
  auto update = [&] {
    Update();
    Feature(point)->Update(nullptr);
    return QORIUpdateError_var(point)->TestExistingUpdateError() ? "lost" : Show(QORPoint_var(point)->GetPoint());
  };
  point->GetEdgeAndRatio(found, local);
  bool fromTheRight = Show(found->curve()->point({0.0, found->parameter(1), found->parameter(2)})) == "100 0 20";
  std::string quarter = fromTheRight ? "75 0 20" : "25 0 20", wide = fromTheRight ? "90 0 20" : "30 0 20";
  EXPECT_EQ(update(), quarter);
  EXPECT_NEAR(factory->CreatePointOnEdge(edge, QORPoint_var(point)->GetPoint(), nullptr)->GetRatio(), 0.25, 1e-12);
  SetWidth(120);
  EXPECT_EQ(update(), wide);

  // Its text leads to another one at the same place.
  QORNamingReference* reference = point->GetNamingReference();
  EXPECT_EQ(std::string(reference->PrintableName().GetPrintable().ToUtf8()).find("PointOnEdge_0.25("), 0u);
  QORIMfPointOnEdge_var read =
      factory->CreatePointOnEdgeFromNamingReference(reference, QORIMfBRep_var(edge)->GetSupport());
  reference->Release();
  EXPECT_TRUE(point->IsSamePoint(read));
  EXPECT_EQ(Show(QORPoint_var(read)->GetPoint()), wide);
  read->SetRatio(0.5);
  EXPECT_FALSE(point->IsSamePoint(read));

  // Where it is on the edge.
  QORWire_var wire;
  QORCurve_var curve;
  QORBaseUnknown_var onCurve;
  int inWire = 0, inSupport = 0, onItsCurve = 0;
  point->GetWireOrientation(wire, found, inWire);
  EXPECT_TRUE(wire && wire->orientationOf(found) == inWire);
  point->GetEdgeOrientation(found, inSupport);
  EXPECT_EQ(std::abs(inSupport), 1);
  point->CreatePointOnCurve(onCurve, curve, found, onItsCurve);
  EXPECT_EQ(Show(QORPoint_var(onCurve)->GetPoint()), wide);

  // A slot parts the edge, and goes again.
  Feature slot = PocketAfter(pad, 50, -5, 60, 10, 20);
  EXPECT_EQ(update(), "lost");
  QORMathPoint last;
  EXPECT_EQ(point->GetStoredPoint(last), 1);
  EXPECT_EQ(Show(last), wide);
  EXPECT_EQ(TextOfError<QORReportConnexityError>([&] { QORPoint_var(point)->GetX(); }),
            TextOfError<QORReportConnexityError>([&] { point->ComputeRatio(last); }));
  Delete(slot);
  EXPECT_EQ(update(), wide);
  EXPECT_EQ(point->GetStoredPoint(last), 0);

  Feature(point)->SetName("Point");
  model.SaveAndLoad();
  point = model.Find("Point");
  EXPECT_EQ(Show(QORPoint_var(point)->GetPoint()), wide);

  EXPECT_EQ(QORPoint_var(point)->genericOperation(3), 0);
  EXPECT_EQ(TextOfError<QORMfErrInternalError>([&] { QORPoint_var(point)->genericOperation(27); }),
            "Not available for PointOnEdge feature");
}

// There the ratio runs along one edge, as its orientation says.
TEST_F(PointsAndPlanes, PointsOfOldDocumentsLieOnSingleEdges) {
  constexpr int RelimitedOfOld = 1;
  Feature pad = Shape("Pad", Rectangle(0, 0, 100, 60), 20);
  Shape("Pocket", Circle(50, 30, 10), 20);
  Update();
  for (auto& box : {std::array<long, 6>{0, 0, 20, 100, 0, 20}, {0, 60, 0, 100, 60, 0}, {0, 0, 0, 0, 60, 0}}) {
    Feature edge = QORIFeaturize_var(SelectAt(1, box))->FeaturizeR();
    edge->GetAttribute("BRepType")->SetInteger(RelimitedOfOld);
    QORIMfPointOnEdge_var point = factory->CreatePointOnEdge(edge, 0.25, nullptr);
    EXPECT_LT(point->GetSupportVersion(), 3);
    Feature(point)->Update(nullptr);
    QORMathPoint place = QORPoint_var(point)->GetPoint();
    EXPECT_NEAR(point->ComputeRatio(place), 0.25, 1e-9);
    QOREdge_var found;
    double local;
    point->GetEdgeAndRatio(found, local);
    EXPECT_EQ(Show(found->curve()->point({local, found->parameter(1), found->parameter(2)})), Show(place));
  }

  Feature edge = QORIFeaturize_var(SelectAt(1, {0, 0, 20, 100, 0, 20}))->FeaturizeR();
  edge->GetAttribute("BRepType")->SetInteger(RelimitedOfOld);
  QORIMfPointOnEdge_var point = factory->CreatePointOnEdge(edge, 0.25, nullptr);
  PocketAfter(pad, 50, -5, 60, 10, 20);
  Update();
  EXPECT_EQ(TextOfError<QORMfErrInternalError>([&] { point->ComputeRatio({0, 0, 20}); }), "Too many curves for edge");
}

TEST_F(PointsAndPlanes, PlanesBoundPrismsAndRevolutions) {
  Feature pad = Shape("Pad", Rectangle(0, 0, 100, 60), 20);
  Update();
  QORPlane_var above = factory->CreateBoundingPlane(pad, "Above", nullptr);
  EXPECT_EQ(Show(above->GetMathPlane().GetNormal()), "0 0 1");
  EXPECT_EQ(above->GetMathPlane().GetOrigin().GetZ(), 20);
  neighbours::SetParameter(pad, "FirstLength", 30);
  Update();
  EXPECT_EQ(above->GetMathPlane().GetOrigin().GetZ(), 30);
  QORMathPlane below = QORPlane_var(factory->CreateBoundingPlane(pad, "Below", nullptr))->GetMathPlane();
  EXPECT_EQ(Show(below.GetNormal()), "0 0 -1");
  EXPECT_EQ(below.GetOrigin().GetZ(), 0);

  Feature round = Shape("Pad", Circle(70, 30, 8), 40);
  Feature profile = Rectangle(2, 0, 5, 10), axis = QORI2DWFFactory_var(profile)->CreateLine({0, 0}, {0, 1});
  axis->GetAttribute("ElementType")->SetInteger(EltType_AXIS);
  axis->GetAttribute("Construction")->SetInteger(1);
  Feature ring = neighbours::MakeSwept("Revolution", profile);
  Update();

  struct {
    Feature shape;
    const char *side, *plane;
  } cases[] = {{round, "Left", "62 0 0 / -1 0 0"},  {round, "Right", "78 0 0 / 1 0 0"},
               {round, "Front", "0 22 0 / 0 -1 0"}, {round, "Rear", "0 38 0 / 0 1 0"},
               {ring, "Front", "0 5 5 / 0 0 1"},    {ring, "Rear", "0 5 -5 / 0 0 -1"},
               {ring, "Left", "-5 5 0 / -1 0 0"},   {ring, "Right", "5 5 0 / 1 0 0"},
               {ring, "Above", "0 10 0 / 0 1 0"},   {ring, "Below", "0 0 0 / 0 -1 0"}};

  for (auto& [shape, side, plane] : cases) EXPECT_EQ(Bound(shape, side), plane) << side;
  for (const Feature& shape : {round, ring})
    EXPECT_EQ(TextOfError<QORMfErrInternalError>([&] { Bound(shape, "Up"); }), "Invalid keyword for bounding plane");

  // What moves it moves the shape.
  QORIMove_var move = above;
  ASSERT_EQ(move->GetMovable().Size(), 1);
  EXPECT_TRUE(move->GetMovable()[1] == pad);
  EXPECT_EQ(TextOfError<QORMfErrImpossibleOperation>([&] { above->genericOperation(98); }),
            "Not available on a bounding plane");
}

TEST_F(PointsAndPlanes, FacesAndEdgesComeFromWhatMadeThem) {
  Feature sketch = Rectangle(0, 0, 100, 60), pad = Shape("Pad", sketch, 20);
  Shape("Pocket", Rectangle(50, -5, 60, 10), 20);
  Update();
  QORListValQORISpecObject_var lines = qor::ChildrenOf(sketch, "QORI2DGeomReport");
  QORIMfFsur_var top = QORFCreateEasyFsur(pad, "Top"), front = QORFCreateEasyFsur(pad, "ExtrudedFrom", lines[1]);
  QORIMfFedge_var edge = QORFCreateEasyFedge(top, front);
  for (const Feature& made : {QORISpecObject_var(top), QORISpecObject_var(front), QORISpecObject_var(edge)})
    EXPECT_TRUE(made->GetFather() == part);
  EXPECT_EQ(PlacesOf(edge, pad), Places{PlaceAt(1, {0, 0, 20, 100, 0, 20})});
  QORListValQORBaseUnknown_var pieces = QORFResolveFBRepOnSolid(model.container, edge);
  ASSERT_EQ(pieces.Size(), 2);
  EXPECT_EQ(PlacesOf(pieces[1], Result()).size(), 1u);

  EXPECT_EQ(TextOfError<QORMfErrInternalError>([&] { QORFCreateEasyFsur(pad, "ExtrudedFrom"); }), "Invalid keyword");
  EXPECT_EQ(TextOfError<QORMfErrAssertFailed>([&] { QORFCreateEasyFsur(pad, QORIMfBRep_var()); }), "!!brep");
  EXPECT_EQ(TextOfError<QORMfErrInternalError>([&] { QORFCreateEasyFedge(top, nullptr); }), "Second support not found");
}

// Whoever knows what made a face, an edge or a vertex needs no selection.
TEST_F(PointsAndPlanes, CellsComeFromFeaturesAndKeywords) {
  Feature sketch = Rectangle(0, 0, 100, 60), pad = Shape("Pad", sketch, 20);
  Update();
  QORListValQORISpecObject_var lines = qor::ChildrenOf(sketch, "QORI2DGeomReport");
  Feature front = lines[1], right = lines[2];
  const QORUnicodeString side = "ExtrudedFrom", top = "Top";
  QORUnicodeString frontLabel;
  QORBuildSketchEtiquette(front, {}, frontLabel);
  Feature fillet = Workpiece::DressUp("Fillet", pad, EdgeOf(FaceOf(pad, 0, front), FaceOf(pad, 0, right)), 5);
  Update();
  auto faceOn = [&](const Feature& line) -> QORIMfBRep_var {
    return factory->CreateFsurOnElement(pad, side, line, nullptr);
  };
  QORIMfBRep_var edge = factory->CreateFedgeBetweenFaces(pad, side, front, pad, side, right, nullptr);

  const Place frontPlace = PlaceAt(2, {0, 0, 0, 100, 0, 20}), upperEdge = PlaceAt(1, {0, 0, 20, 100, 0, 20}),
              cutFront = PlaceAt(2, {0, 0, 0, 95, 0, 20}), round = PlaceAt(2, {95, 0, 0, 100, 5, 20});

  const struct {
    const char* what;
    Feature made;
    const char* type;
    Place place;
  } cases[] = {
      {"syntax", factory->CreateFsurFromSyntax(pad, side, frontLabel, nullptr), "FeatureFSUR", frontPlace},
      {"profile", factory->CreateExtrudedFromFsur(front, nullptr), "FeatureFSUR", frontPlace},
      {"relimited profile", factory->CreateExtrudedFromRsur(front, nullptr), "FeatureRSUR", frontPlace},
      {"keyword", factory->CreateRsurOnKeyword(pad, top, nullptr), "FeatureRSUR", PlaceAt(2, {0, 0, 20, 100, 60, 20})},
      {"edge", factory->CreateFedgeBetweenFaces(pad, top, nullptr, pad, side, front, nullptr), "FeatureFEDGE",
       upperEdge},
      {"relimited edge", factory->CreateRedgeBetweenFaces(pad, top, nullptr, pad, side, front, nullptr), "FeatureREDGE",
       upperEdge},
      {"one", factory->CreateFunctionalBRepFromLists({pad}, {side}, {front}, pad, nullptr), "FeatureFSUR", frontPlace},
      {"two", factory->CreateFunctionalBRepFromLists({pad, pad}, {top, side}, {nullptr, front}, pad, nullptr),
       "FeatureFEDGE", upperEdge},
      {"three",
       factory->CreateFunctionalBRepFromLists({pad, pad, pad}, {top, side, side}, {nullptr, front, right}, pad,
                                              nullptr),
       "FeatureFVERTEX", PlaceAt(0, {100, 0, 20, 100, 0, 20})},
      {"one relimited", factory->CreateRelimitedBRepFromLists({pad}, {side}, {front}, fillet, nullptr), "FeatureRSUR",
       cutFront},
      {"two relimited",
       factory->CreateRelimitedBRepFromLists({pad, pad}, {top, side}, {nullptr, front}, fillet, nullptr),
       "FeatureREDGE", PlaceAt(1, {0, 0, 20, 95, 0, 20})},
      {"round", factory->CreateContextualFsur(fillet, edge, nullptr), "FeatureFSUR", round},
      {"round relimited", factory->CreateContextualRsur(fillet, edge, nullptr), "FeatureRSUR", round},
      {"round between", factory->CreateContextualFaceFaceFsur(fillet, faceOn(front), faceOn(right), nullptr),
       "FeatureFSUR", round},
  };

  for (auto& [what, made, type, place] : cases) {
    SCOPED_TRACE(what);
    ASSERT_TRUE(made);
    EXPECT_EQ(made->GetType(), type);
    EXPECT_EQ(ErrorOn(made), "");
    EXPECT_EQ(PlacesOf(made, nullptr), Places{place});
  }
  EXPECT_FALSE(factory->CreateExtrudedFromFsur(pad, nullptr));
  EXPECT_EQ(TextOfError<QORMfErrImpossibleOperation>([&] {
              factory->CreateRelimitedBRepFromLists({pad, pad, pad}, {top, side, side}, {nullptr, front, right}, pad,
                                                    nullptr);
            }),
            "feature RVertex !!");
  QORIMfBRep_var unsupported = factory->CreateRsurFromLabel(FaceOf(pad, 0, front).c_str(), nullptr, nullptr);
  EXPECT_FALSE(unsupported->GetSupport());
}
