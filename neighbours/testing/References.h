#pragma once
// Parts on which cells are selected. Cells are compared by where they lie.
#include <algorithm>
#include <array>
#include <cmath>

#include "NumKit/QORMathBox.h"
#include "PartKernel/brep/QORMfBRepUtils.h"
#include "PartKernel/brep/QORMfTopoServices.h"
#include "PartKernel/interfaces/QORIBRepAccess.h"
#include "PartKernel/interfaces/QORIFeaturize.h"
#include "PartKernel/interfaces/QORIMfBRepFeature.h"
#include "PartKernel/interfaces/QORIPrtManagement.h"
#include "PartKernel/interfaces/QORIPrtProceduralView.h"
#include "features/QORIDescendants.h"
#include "geometry/QORCell.h"
#include "knowledge/QORIParmAsStored.h"
#include "knowledge/outside/QORI2DConstraint.h"
#include "naming/QORNamingReference.h"
#include "neighbours/testing/Workpiece.h"

// Its dimension and the corners of its box, in hundredths: no two cells of the parts here have the same.
using Place = std::array<long, 7>;

inline Place PlaceOf(const QORCell_var& cell) {
  double x1, x2, y1, y2, z1, z2;
  cell->box().GetExtremities(x1, x2, y1, y2, z1, z2);
  Place place{cell->GetDimension()};
  int i = 0;
  for (double value : {x1, y1, z1, x2, y2, z2}) place[++i] = std::lround(value * 100);
  return place;
}

inline Place PlaceAt(short dimension, const std::array<long, 6>& box) {  // in millimetres
  Place place{dimension};
  std::ranges::transform(box, place.begin() + 1, [](long value) { return value * 100; });
  return place;
}

using Places = std::vector<Place>;

inline Places PlacesOf(const QORIMfBRep_var& feature, const QORIGeometricalElement_var& result) {
  Places places;
  for (QORCell* owned : feature->ListCells(result)) places.push_back(PlaceOf(qor::Take(owned)));
  std::ranges::sort(places);
  return places;
}

struct References : Workpiece {
  Feature Result() const { return Face()->GetMainToolResult(); }

  QORIBRepAccess_var Select(const QORCell_var& cell) const {
    QORBody_var solid = Face()->GetMainToolBody();
    return QORMfBRepUtils::GetBRepAccess(cell, QORMfBRepUtils::GetScope(Result()),
                                         QORMfTopoServices::GetBRepAccessElementType(cell, solid));
  }

  QORIBRepAccess_var SelectAt(short dimension, const std::array<long, 6>& box) const {
    Place place = PlaceAt(dimension, box);
    for (const QORCell_var& cell : Face()->GetMainToolBody()->cells(dimension))
      if (PlaceOf(cell) == place) return Select(cell);
    ADD_FAILURE() << "no such cell";
    return nullptr;
  }

  Feature DressUp(const char* startUp, const QORIBRepAccess_var& edge, double size) {
    Feature shape = neighbours::MakeDressUp(part, startUp, {QORIFeaturize_var(edge)->FeaturizeR()});
    neighbours::SetParameter(shape, startUp == std::string("Fillet") ? "Radius" : "Length", size);
    return shape;
  }

  Feature PocketAfter(const Feature& shape, double x1, double y1, double x2, double y2, double depth) {
    QORIPrtManagement_var(part)->SetCurrentFeature(shape);
    Feature pocket = Shape("Pocket", Rectangle(x1, y1, x2, y2), depth);
    QORIPrtManagement_var(part)->SetCurrentFeature(body);
    return pocket;
  }

  void Delete(const Feature& shape) {
    QORIPrtProceduralView_var(shape)->ExtractFromProceduralView();
    QORIDescendants_var(body)->RemoveChild(shape);
  }

  // 100 × 60 × 20, until its width is set.
  Feature WidePlate() {
    Feature sketch = Rectangle(0, 0, 100, 60);
    QORListValQORISpecObject_var lines = qor::ChildrenOf(sketch, "QORI2DGeomReport");
    QORI2DWFFactory_var draw = sketch;
    auto tie = [&](int type, const QORBaseUnknown_var& element) -> Feature {
      return draw->CreateConstraint(element, nullptr, nullptr, type, 0, 0);
    };
    tie(QOR2DCstType_Reference, draw->CreatePoint({0, 0}));
    for (int i : {1, 3}) tie(QOR2DCstType_Horizontal, lines[i]);
    for (int i : {2, 4}) tie(QOR2DCstType_Vertical, lines[i]);
    tie(QOR2DCstType_Length, lines[4]);
    tie(QOR2DCstType_Length, lines[1])->SetName("Width");

    return Shape("Pad", sketch, 20);
  }

  void SetWidth(double width) {
    QORIParmAsStored_var(model.Find("Width")->GetAttribute("values")->GetSpecObject(1))->Set(width);
  }

  static std::string TextOf(QORNamingReference* reference) {  // which ends here
    std::string text = reference->PrintableName().GetPrintable().ToUtf8();
    reference->Release();
    return text;
  }
};
