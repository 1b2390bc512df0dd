// Classified faces of real parts, and their groups.
#include <filesystem>
#include <fstream>
#include <memory>
#include <regex>
#include <set>

#include "NumKit/QORMathTransformation.h"
#include "PartFacets/interfaces/QORIRGE.h"
#include "PartFacets/interfaces/QORITTRS.h"
#include "PartKernel/interfaces/QORIMfScopeAccess.h"
#include "PartKernel/interfaces/QORIRGEFactory.h"
#include "PartKernel/interfaces/QORITTRSFactory.h"
#include "TolSurf/association/QORMathRGE.h"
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
#include "knowledge/outside/sketch_codes.h"
#include "neighbours/testing/References.h"
#include "products/QORIMove.h"
#include "system/processes.h"

namespace {
using Feature = QORISpecObject_var;

// 100 × 60 × 10 with two holes.
struct TolerancedPlate : References {
  TolerancedPlate() {
    pad = Shape("Pad", Rectangle(0, 0, 100, 60), 10);
    Shape("Pocket", Circle(20, 30, 5), 10);
    Shape("Pocket", Circle(80, 30, 5), 10);
    EXPECT_EQ(Update().find('!'), std::string::npos);
  }

  Feature FaceAt(const std::array<long, 6>& box) { return QORIFeaturize_var(SelectAt(2, box))->FeaturizeR(); }

  QORIRGE_var Classify(const QORBaseUnknown_var& geometry) {
    QORBaseUnknown_var given = geometry;
    QORIRGE_var rge;
    QORIRGEFactory_var(model.container)->CreateRGE(given, rge);
    return rge;
  }

  QORITTRS_var Group(QORListValQORBaseUnknown_var components, int* existed = nullptr) {
    QORITTRS_var group;
    QORITTRSFactory_var(model.container)->CreateTTRS(components, group, existed);
    return group;
  }

  QORIRGE_var Top() { return Classify(FaceAt({0, 0, 10, 100, 60, 10})); }

  QORIRGE_var Bottom() { return Classify(FaceAt({0, 0, 0, 100, 60, 0})); }

  QORIRGE_var Hole(long x) { return Classify(FaceAt({x - 5, 25, 0, x + 5, 35, 10})); }

  // All that stands in the part: names, fathers, references, components.
  std::string Inventory() const;

  int CountMembers() const { return model.container->ListMembers(QORISpecObject::ClassName()).Size(); }

  template <class Surface>
  Feature FaceOn(const Feature& element) {
    QORBrpScope* scope = QORMfBRepUtils::GetScope(element);
    for (const QORCell_var& cell : QORMfBRepUtils::GetBodyOfScope(scope)->cells(2))
      if (QORIBRepAccess_var face = QORMfBRepUtils::GetBRepAccess(cell, scope, 0); qor::Var<Surface>(face))
        return QORIFeaturize_var(face)->FeaturizeR();
    return nullptr;
  }

  // The sketch with the axis x = 0, turned once around.
  Feature Turn(const Feature& sketch) {
    Feature axis = QORI2DWFFactory_var(sketch)->CreateLine({0, -10}, {0, 90});
    axis->GetAttribute("ElementType")->SetInteger(EltType_AXIS);
    axis->GetAttribute("Construction")->SetInteger(1);
    Feature shape = neighbours::MakeSwept("Revolution", sketch);
    neighbours::SetParameter(shape, "FirstAngle", 2 * QORPI);
    EXPECT_EQ(Update().find('!'), std::string::npos);
    return Result();
  }

  Feature pad;
};

// "planar, plane 50 30 5 / 0 0 1"
std::string Describe(const QORBaseUnknown_var& surface) {
  static const char* const names[] = {"spherical", "cylindrical", "planar", "prismatic", "revolute", "complex"};
  QORIRGE_var rge = surface;
  if (QORITTRS_var group = surface) group->GetMRGE(rge);
  QORMathRGE* made = nullptr;
  if (!rge || rge->GetMathRGE(made) != S_OK) return "none";
  std::unique_ptr<QORMathRGE> math(made);
  std::ostringstream out;
  out << names[math->GetTTRSclass()];
  auto put = [&](double x, double y, double z) {
    for (double value : {x, y, z}) out << " " << std::round(value * 1000) / 1000 + 0.0;
  };
  auto putDirection = [&](QORMathVector d) {  // of either sense
    out << " /";
    if (d.GetX() + 2 * d.GetY() + 4 * d.GetZ() < 0) d = -d;
    put(d.GetX(), d.GetY(), d.GetZ());
  };
  QORMathPoint point;
  QORMathLine line;
  QORMathPlane plane;
  if (math->GetMathPoint(point) == S_OK) {
    out << ", point";
    put(point.GetX(), point.GetY(), point.GetZ());
  }
  if (math->GetMathLine(line) == S_OK) {
    out << ", line";
    put(line.GetOrigin().GetX(), line.GetOrigin().GetY(), line.GetOrigin().GetZ());
    putDirection(line.GetDirection());
  }
  if (math->GetMathPlane(plane) == S_OK) {
    out << ", plane";
    put(plane.GetOrigin().GetX(), plane.GetOrigin().GetY(), plane.GetOrigin().GetZ());
    putDirection(plane.GetNormal());
  }
  return out.str();
}
}  // namespace

std::string TolerancedPlate::Inventory() const {
  std::ostringstream out;
  for (const char* kind : {QORIRGE::ClassName(), QORITTRS::ClassName()})
    for (const Feature surface : model.container->ListMembers(kind)) {
      out << surface->GetName().ToUtf8() << " below "
          << (surface->GetFather() ? surface->GetFather()->GetName().ToUtf8() : "") << ": " << Describe(surface);
      QORListValQORBaseUnknown_var components;
      if (QORITTRS_var group = surface) {
        out << ", size " << group->GetFeatureOfSize() << ", of";
        group->GetComponents(components);
      }
      for (const Feature component : components) out << " " << component->GetName().ToUtf8();
      out << "\n";
    }
  return out.str();
}

TEST_F(TolerancedPlate, GroupsHaveTheReferenceOfTheirFaces) {
  QORIRGE_var top = Top(), bottom = Bottom(), hole1 = Hole(20), hole2 = Hole(80);
  EXPECT_EQ(Describe(top), "planar, plane 50 30 10 / 0 0 1");
  EXPECT_EQ(Describe(hole1), "cylindrical, line 20 30 0 / 0 0 1");
  EXPECT_EQ(Describe(Group({top, bottom})), "planar, plane 50 30 5 / 0 0 1");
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
}

TEST_F(TolerancedPlate, ReferencesFollowTheirFaces) {
  QORITTRS_var both = Group({Group({Top()}), Group({Bottom()})});
  EXPECT_EQ(Describe(both), "planar, plane 50 30 5 / 0 0 1");
  neighbours::SetParameter(pad, "FirstLength", 30);
  EXPECT_EQ(Update(), "Pad.1 Pocket.1 Pocket.2");
  EXPECT_EQ(Describe(both), "planar, plane 50 30 15 / 0 0 1");
  EXPECT_EQ(Update(), "");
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
  QORBaseUnknown_var side = Classify(FaceAt({0, 0, 0, 0, 60, 10})), solid = Result(), self = node;
  std::string withSide = Inventory();
  EXPECT_EQ(group->AddComponent(side), E_FAIL);
  EXPECT_EQ(QORIRGEFactory_var(model.container)->CreateRGE(solid, rge), E_FAIL);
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
