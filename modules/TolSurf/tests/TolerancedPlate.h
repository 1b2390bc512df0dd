#pragma once
// A plate with two holes, whose faces get classified and grouped.
#include <memory>

#include "PartFacets/interfaces/QORIRGE.h"
#include "PartFacets/interfaces/QORITTRS.h"
#include "PartKernel/interfaces/QORIRGEFactory.h"
#include "PartKernel/interfaces/QORITTRSFactory.h"
#include "TolSurf/association/QORMathRGE.h"
#include "knowledge/outside/sketch_codes.h"
#include "neighbours/testing/References.h"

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
inline std::string Describe(const QORBaseUnknown_var& surface) {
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

inline std::string TolerancedPlate::Inventory() const {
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
