// Classified faces of real parts, and their groups.
#include "TolSurf/tests/TolerancedPlate.h"

#include <filesystem>
#include <fstream>
#include <regex>
#include <set>

#include "NumKit/QORMathTransformation.h"
#include "PartKernel/interfaces/QORIMfScopeAccess.h"
#include "features/LifeCycleObject.h"
#include "features/QORICutAndPastable.h"
#include "features/journal/Journal.h"
#include "geometry/QORCone.h"
#include "geometry/QORPrimitives.h"
#include "geometry/QORSphere.h"
#include "geometry/QORTabulatedCylinder.h"
#include "geometry/QORTorus.h"
#include "geometry/operators/QORGeoToTopOperator.h"
#include "knowledge/outside/QORIHSXFactory.h"
#include "products/QORIConnector.h"
#include "products/QORIMove.h"
#include "products/QORIProduct.h"
#include "system/processes.h"

using Feature = QORISpecObject_var;

TEST_F(TolerancedPlate, GroupsHaveTheReferenceOfTheirFaces) {
  QORIRGE_var top = Top(), bottom = Bottom(), hole1 = Hole(20), hole2 = Hole(80);
  EXPECT_EQ(Describe(top), "planar, plane 0 0 10 / 0 0 1");
  EXPECT_EQ(Describe(hole1), "cylindrical, line 20 30 0 / 0 0 1");
  EXPECT_EQ(Describe(Group({top, bottom})), "planar, plane 0 0 5 / 0 0 1");
  QORITTRS_var holes = Group({hole1, hole2});
  EXPECT_EQ(Describe(holes), "prismatic, line 50 30 0 / 0 0 1, plane 50 30 0 / 0 1 0");
  EXPECT_EQ(Describe(Group({hole1, top})), "revolute, point 20 30 10, line 20 30 0 / 0 0 1");
  EXPECT_EQ(Describe(Group({holes, Group({top})})),
            "complex, point 50 30 0, line 50 30 0 / 0 0 1, plane 50 30 0 / 0 1 0");
  int existed = 0;
  EXPECT_EQ(Group({hole2, hole1, hole2}, &existed), holes);
  EXPECT_EQ(existed, 1);
  EXPECT_EQ(Update(), "");
}

TEST_F(TolerancedPlate, FacesHaveTheClassOfTheirSurface) {
  Feature sketch = NewSketch();
  QORI2DWFFactory_var draw = sketch;
  QORMathPoint2D corners[] = {{0, 0}, {30, 0}, {0, 30}};
  for (int i = 0; i < 3; ++i) draw->CreateLine(corners[i], corners[(i + 1) % 3]);
  EXPECT_EQ(Describe(Classify(FaceOn<QORCone>(Turn(sketch)))), "revolute, point 0 30 0, line 0 30 0 / 0 1 0");

  sketch = NewSketch();
  draw = sketch;
  draw->CreateArc({0, 60}, 8, -QORPI / 2, QORPI / 2);
  draw->CreateLine({0, 68}, {0, 52});
  EXPECT_EQ(Describe(Classify(FaceOn<QORSphere>(Turn(sketch)))), "spherical, point 0 60 0");
  EXPECT_EQ(Describe(Classify(FaceOn<QORTorus>(Turn(Circle(300, 0, 8))))), "revolute, point 0 0 0, line 0 0 0 / 0 1 0");

  Feature wave = model.Make("GeometricalElement3D", "Wave");
  QORGeoFactory_var geometry = model.Geometry();
  QORBody_var wire =
      QORWireOperator(geometry, geometry->createSpline({{5, 0, 0}, {7, 0, 4}, {5, 0, 9}, {6, 0, 12}})).GetResult();
  QORIMfScopeAccess_var(wave)->CreateScopeAndNodes(qor::CreatePrism(geometry, wire, {0, 8, 0}));
  EXPECT_EQ(Describe(Classify(FaceOn<QORTabulatedCylinder>(wave))).substr(0, 30), "prismatic, line 5 0 0 / 0 1 0,");

  Feature top = FaceAt({0, 0, 10, 100, 60, 10});
  EXPECT_EQ(Classify(top), Classify(top));

  // Also when the face is that of a product.
  QORIProduct_var product = Face()->GetRootProduct();
  QORBaseUnknown_var connector = product->MakeConnector(SelectAt(2, {15, 25, 0, 25, 35, 10}), nullptr);
  QORIRGE_var hole;
  EXPECT_EQ(QORIRGEFactory_var(Feature(connector)->GetFeatContainer())->CreateRGE(connector, hole), S_OK);
  EXPECT_EQ(Describe(hole), "cylindrical, line 20 30 0 / 0 0 1");
}

TEST_F(TolerancedPlate, ReferencesFollowTheirFaces) {
  QORIRGE_var top = Top(), bottom = Bottom();
  QORITTRS_var both = Group({Group({top}), Group({bottom})}), faces = Group({top, bottom});
  EXPECT_EQ(Describe(both), "planar, plane 0 0 5 / 0 0 1");
  neighbours::SetParameter(pad, "FirstLength", 30);
  EXPECT_EQ(Update(), "Pad.1 Pocket.1 Pocket.2");
  for (auto& group : {both, faces}) EXPECT_EQ(Describe(group), "planar, plane 0 0 15 / 0 0 1");
  EXPECT_EQ(Update(), "");
}

TEST_F(TolerancedPlate, ReferencesOutliveTheLastShapeOfTheBody) {
  QORITTRS_var faces = Group({Top(), Bottom()});
  Update();
  Delete(model.Find("Pocket.2"));
  Update();
  EXPECT_TRUE(faces->IsValid());
  neighbours::SetParameter(pad, "FirstLength", 30);
  Update();
  EXPECT_EQ(Describe(faces), "planar, plane 0 0 15 / 0 0 1");
}

// A lost face lies nowhere, not at the origin.
TEST_F(TolerancedPlate, ReferencesStayWhenAFaceIsLost) {
  Feature sketch = DrawRectangle(neighbours::MakeSketch(part, Face()->GetReferencePlanes()[2]), 10, 2, 30, 8);
  Shape("Pad", sketch, 150);
  Update();
  QORIRGE_var step = Classify(FaceAt({100, 10, 8, 150, 30, 8}));
  QORITTRS_var alone = Group({step}), both = Group({step, Top()});
  EXPECT_EQ(Describe(both), "planar, plane 0 0 9 / 0 0 1");
  LifeCycleObject_var(model.Find("2DLine.7"))->remove(0);  // a roof in its place
  QORI2DWFFactory_var draw = sketch;
  draw->CreateLine({30, 8}, {20, 9});
  draw->CreateLine({20, 9}, {10, 8});
  EXPECT_EQ(Update().find('!'), std::string::npos);
  EXPECT_EQ(Describe(step), "none");
  EXPECT_FALSE(alone->IsValid() || both->IsValid());
  EXPECT_EQ(Describe(both), "planar, plane 0 0 9 / 0 0 1");
}

// It must stay parallel. The part does not wait for a group that fails.
TEST_F(TolerancedPlate, PlanesMayMoveButNotTilt) {
  QORIHSXFactory_var make = model.container;
  Feature planes[] = {make->CreatePlane(QORMathPlane(QORMathO, QORMathK), ""),
                      make->CreatePlane(QORMathPlane({0, 0, 40}, QORMathK), "")};
  for (auto& plane : planes) Append(part, plane);
  QORITTRS_var both = Group({Classify(planes[0]), Classify(planes[1])});
  EXPECT_EQ(Feature(both)->GetFather(), part);
  Update();
  EXPECT_TRUE(Feature(both)->IsUpToDate(nullptr));
  QORIMove_var(planes[1])->Move(QORMathTransformation(QORMathVector(5, 0, 20)));
  EXPECT_TRUE(both->IsValid());
  EXPECT_EQ(Feature(both)->Update(nullptr), 0);

  QORIMove_var(planes[1])->Move(QORMathTransformation(0.1, QORMathLine(QORMathO, QORMathDirection(1, 0, 0))));
  EXPECT_FALSE(both->IsValid());
  EXPECT_EQ(Feature(both)->Build(), 1);
  EXPECT_EQ(Update(), "");
  EXPECT_TRUE(part->IsUpToDate(nullptr));
  EXPECT_FALSE(Feature(both)->IsUpToDate(nullptr));
}

TEST_F(TolerancedPlate, RefusesWhatMakesNoGroup) {
  QORIRGE_var top = Top(), bottom = Bottom();
  QORITTRS_var group = Group({top, bottom}), node = Group({Group({top}), group});
  std::string before = Inventory();
  QORIRGE_var rge;
  QORITTRS_var ttrs;
  QORBaseUnknown_var side = Classify(FaceAt({0, 0, 0, 0, 60, 10})), solid = Result(), self = node,
                     pick = SelectAt(2, {0, 0, 10, 100, 60, 10});
  std::string withSide = Inventory();
  EXPECT_EQ(group->AddComponent(side), E_FAIL);
  for (auto& unfit : {&solid, &pick}) EXPECT_EQ(QORIRGEFactory_var(model.container)->CreateRGE(*unfit, rge), E_FAIL);
  EXPECT_EQ(node->AddComponent(self), E_FAIL);
  EXPECT_FALSE(Group({}));
  EXPECT_FALSE(Group({top, group}));
  EXPECT_FALSE(Group({group, top}));
  EXPECT_EQ(Inventory(), withSide);
}

TEST_F(TolerancedPlate, IsSavedAndUndone) {
  auto& journal = features::Journal::Get();
  std::string empty = Inventory();
  EXPECT_EQ(empty, "");
  int members = CountMembers();
  int first = journal.Begin();
  QORIRGE_var top = Top(), bottom = Bottom(), hole1 = Hole(20), hole2 = Hole(80);
  QORITTRS_var flat = Group({top}), holes = Group({hole1, hole2}), all = Group({flat, holes});
  holes->SetFeatureOfSize(1);
  std::string made = Inventory();
  int second = journal.Begin();
  QORBaseUnknown_var added = bottom;
  EXPECT_EQ(flat->AddComponent(added), S_OK);
  std::string grown = Inventory();
  int third = journal.Begin();
  LifeCycleObject_var(flat)->remove(0);  // a component of another group stays
  EXPECT_EQ(Inventory(), grown);
  for (const QORITTRS_var& group : {all, holes, flat}) LifeCycleObject_var(group)->remove(0);
  EXPECT_EQ(Inventory(), "");
  EXPECT_EQ(CountMembers(), members);  // no face, point, line or plane of theirs is left
  journal.Commit();

  journal.Undo(third, third);
  EXPECT_EQ(Inventory(), grown);
  journal.Undo(second, second);
  EXPECT_EQ(Inventory(), made);
  journal.Undo(first, first);
  EXPECT_EQ(Inventory(), empty);
  journal.Redo(first, first);
  EXPECT_EQ(Inventory(), made);
  journal.Redo(second, second);
  EXPECT_EQ(Inventory(), grown);

  model.SaveAndLoad();
  EXPECT_EQ(Inventory(), grown);
}

// Another program updates the part. It does not link this library, but loads it for what the part holds.
TEST_F(TolerancedPlate, IsUpdatedByWhoeverOpensTheFile) {
  QORITTRS_var both = Group({Group({Top()}), Group({Bottom()})});
  both->SetFeatureOfSize(1);
  Update();
  std::string before = Inventory(), file = testing::TempDir() + "tolerances" + std::to_string(qor::ProcessNumber());
  std::string opened = file + ".QORPart", saved = file + "Higher.QORPart", script = file + ".scenario";
  model.document->Save(opened.c_str());
  std::ofstream(script) << "open " << opened << "\nstart Change \"Pad.1 FirstLength 30\"\nsave " << saved << "\n";
  const char* arguments[] = {HOST, script.c_str(), nullptr};
  int status = 0;
  QORStartProcess(HOST, const_cast<char**>(arguments), 1, nullptr, &status);
  EXPECT_EQ(status, 0);
  model.Load(saved.c_str());
  for (auto& [low, high] : {std::pair(" 5 /", " 15 /"), std::pair(" 10 /", " 30 /")})
    before = std::regex_replace(before, std::regex(low), high);
  EXPECT_EQ(Inventory(), before);
  for (const std::string& path : {opened, saved, script}) std::filesystem::remove(path);
}

// A group that refuses to go, as another one needs it, goes with what it hangs on.
TEST_F(TolerancedPlate, GoesWithItsShape) {
  QORITTRS_var hole = Group({Hole(20)}), flat = Group({Top()}), both = Group({hole, flat});
  Delete(Feature(hole)->GetFather());
  EXPECT_FALSE(hole);
  EXPECT_FALSE(both->IsValid());
  std::string left = Inventory();
  EXPECT_EQ(left.find("Cylindrical"), std::string::npos);
  model.SaveAndLoad();
  EXPECT_EQ(Inventory(), left);
}

// Each copy refers to copies: what the numbers in names are is all that differs.
TEST_F(TolerancedPlate, IsCopiedWithItsBody) {
  QORITTRS_var both = Group({Group({Hole(20)}), Group({Hole(80), Top()})});
  both->SetFeatureOfSize(1);
  Update();
  auto lines = [this] {
    std::multiset<std::string> found;
    std::istringstream text(std::regex_replace(Inventory(), std::regex("\\.[0-9]+"), ""));
    for (std::string line; std::getline(text, line);) found.insert(line);
    return found;
  };
  auto twice = lines();
  twice.merge(lines());

  QORICutAndPastable_var container = model.container;
  QORListValQORBaseUnknown_var selected{body}, boundary, copies;
  container->BoundaryExtract(boundary, &selected, nullptr);
  QORIContainer_var clipboard = container->Extract(boundary, nullptr);
  for (const Feature member : clipboard->ListMembers(QORISpecObject::ClassName()))
    if (!member->GetFather()) copies.Append(member);
  EXPECT_EQ(container->Paste(copies, nullptr, nullptr).Size(), 1);
  Update();
  EXPECT_EQ(lines(), twice);
}

// The tree lets people delete it alone.
TEST_F(TolerancedPlate, GetsANewReferenceInPlaceOfADeletedOne) {
  QORITTRS_var group = Group({Top(), Bottom()});
  std::string before = Describe(group);
  QORIRGE_var reference;
  ASSERT_EQ(group->GetMRGE(reference), S_OK);
  LifeCycleObject_var(reference)->remove(0);
  Update();
  EXPECT_EQ(Describe(group), before);
}
