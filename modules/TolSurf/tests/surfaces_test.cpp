// Classified faces of real parts, and their groups.
#include <memory>

#include "PartFacets/interfaces/QORIRGE.h"
#include "PartFacets/interfaces/QORITTRS.h"
#include "PartKernel/interfaces/QORIRGEFactory.h"
#include "PartKernel/interfaces/QORITTRSFactory.h"
#include "TolSurf/association/QORMathRGE.h"
#include "features/LifeCycleObject.h"
#include "neighbours/testing/References.h"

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
