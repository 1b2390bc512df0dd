// Whatever people pick while a macro is recorded, it picks in a copy of the part.
#include <set>

#include "PartDesk/navigation/QORPrtGraphNavig.h"
#include "PartKernel/interfaces/QORIBloc.h"
#include "PartKernel/interfaces/QORICst.h"
#include "geometry/QORBodyMesh.h"
#include "geometry/QORCircle.h"
#include "geometry/QORLine.h"
#include "geometry/QORTorus.h"
#include "neighbours/testing/References.h"
#include "neighbours/testing/Scenario.h"

namespace {
struct Macros : Scenario {
  struct Target {
    QORCell_var cell;
    std::string place;
  };

  static Feature CurrentPart() {
    QORPathElement active = QORFrmEditor::GetCurrentEditor()->GetUIActiveObject();
    return qor::Take(active.SearchObject("QORIPrtPart"));
  }

  static std::string Words(const QORMathPoint& point) {
    std::ostringstream text;
    text << point.GetX() << " " << point.GetY() << " " << point.GetZ();
    return text.str();
  }

  // Of all bodies that stand for themselves.
  static std::vector<Target> FindCells() {
    std::vector<Target> cells;
    for (const Feature& body : qor::ChildrenOf(CurrentPart(), "QORIMechanicalTool")) {
      QORIGeometricalElement_var result = body->GetAttribute("ResultOUT")->GetSpecObject();
      QORBody_var solid = result && qor::IsShownInTree(body) ? result->GetBodyResult() : nullptr;
      if (!solid) continue;
      auto mesh = GetBodyMesh(solid, 0.1, 0.3);
      for (auto& [cell, figure] : mesh->faces) {
        auto& [points, normals, triangles] = *figure;
        auto [a, b, c] = triangles[0];
        QORMathPoint middle = points[a] + ((points[b] - points[a]) + (points[c] - points[a])) / 3;
        QORMathVector outside = normals[a];
        cells.push_back({cell, "through " + Words(middle + outside * 0.2) + " " + Words(QORMathPoint() - outside)});
      }
      for (auto& [cell, figure] : mesh->edges) {
        auto& points = figure->points;
        std::size_t half = points.size() / 2;
        cells.push_back({cell, Words(points[half - 1] + (points[half] - points[half - 1]) / 2)});
      }
      for (auto& [cell, point] : mesh->vertices) cells.push_back({cell, Words(point)});
    }
    return cells;
  }

  static std::set<QORBaseUnknown*> Selected() {
    std::set<QORBaseUnknown*> cells;
    QORCSO& selection = *QORFrmEditor::GetCurrentEditor()->GetCSO();
    for (int i = 1; i <= selection.GetSize(); ++i)
      if (QORIBRepAccess_var picked =
              qor::Take(dynamic_cast<QORPathElement&>(*selection[i]).SearchObject("QORIBRepAccess")))
        cells.insert(picked->GetSelectingCell()->GetImpl());
    return cells;
  }

  // Walks around the part until each has been in sight.
  void ClickAll(std::vector<Target> cells) {
    for (const char* view : {"1 2 -3", "-1 -2 -3", "2 -1 3", "-2 1 3", "-2 1 -3", "2 -1 -3", "-1 -2 3", "1 2 3"}) {
      Play(std::string("view ") + view);
      for (auto& [cell, place] : cells) Play("click " + place + " with shift");
      std::erase_if(cells, [picked = Selected()](auto& one) { return picked.count(one.cell->GetImpl()) > 0; });
    }
    for (auto& [cell, place] : cells) ADD_FAILURE() << "not picked: " << place;
  }

  // Where the elements of all constraints lie.
  static std::vector<Places> Tied() {
    std::vector<Places> places;
    for (const QORICst_var constraint : QORIBloc_var(CurrentPart())->ListInternalCsts())
      places.push_back(PlacesOf(constraint->GetElement(1), nullptr));
    return places;
  }
};
}  // namespace

TEST_F(Macros, PickEachCellAgainInACopy) {
  struct Sample {
    Sample(const char* lines, int joined = 0) : lines(lines), joined(joined) {}

    const char* lines;
    int joined;  // faces that are one with another, and are still picked by themselves
  };

  const Sample parts[] = {
      R"(start Sketch "XY rectangle 0 0 100 60 circle 50 30 14"
start Pad "Sketch.1 20"
start Chamfer "Pad.1:r1/r2 5")",
      // Fillets that run into each other.
      R"(start Sketch "XY rectangle 0 0 100 60"
start Pad "Sketch.1 20"
start Fillet "Pad.1:r1/r2 8"
start Fillet "Pad.1:r1/Top 3")",
      // Grooves part faces and edges.
      R"(start Sketch "XY rectangle 0 0 100 60"
start Pad "Sketch.1 20"
start Sketch "XY rectangle -5 20 105 30"
start Pocket "Sketch.2 8"
start Sketch "XY rectangle 40 -5 60 65"
start Pocket "Sketch.3 5")",
      // Walls of several shapes are one.
      {R"(start Sketch "XY rectangle 0 0 100 60"
start Pad "Sketch.1 20"
start Sketch "XY rectangle 80 0 100 20"
start Pad "Sketch.2 40"
start Sketch "XY rectangle 80 20 120 30"
start Pocket "Sketch.3 30")",
       1},
      // Holes along an edge.
      R"(start Sketch "XY rectangle 0 0 100 60"
start Pad "Sketch.1 20"
start Sketch "XY circle 20 0 6 circle 40 0 6 circle 60 0 6 circle 80 0 6"
start Pocket "Sketch.2 30"
start Chamfer "Pad.1:r1/Top 2")",
      R"(start Sketch "XY line 20 0 50 0 line 50 0 50 30 line 50 30 20 10 line 20 10 20 0 axis 0 0 0 10"
start Revolution "Sketch.1 120")",
      // Bodies that are taken away and added, and one beside them.
      R"(start Sketch "XY rectangle 0 0 100 60"
start Pad "Sketch.1 20"
start DefineFeature
start Sketch "XY rectangle 35 15 65 70"
start Pad "Sketch.2 10"
select Picked\PartBody\Pad.1
start SetCurrentFeatureCSO
start BooleanOperation "MechanicalTool.2 Remove")",
      R"(start Sketch "XY rectangle 0 0 100 60"
start Pad "Sketch.1 20"
start DefineFeature
start Sketch "XY circle 100 30 20"
start Pad "Sketch.2 30"
select Picked\PartBody\Pad.1
start SetCurrentFeatureCSO
start BooleanOperation "MechanicalTool.2 Add"
start Fillet "Pad.1:r1/r4 5")",
      R"(start Sketch "XY rectangle 0 0 50 60"
start Pad "Sketch.1 20"
start DefineFeature
start Sketch "XY rectangle 80 0 120 60"
start Pad "Sketch.2 20"
start Chamfer "Pad.2:r1/r2 5")",
      R"(new QORPart Source.QORPart
start Sketch "XY rectangle 0 0 100 60 circle 50 30 14"
start Pad "Sketch.1 10"
select Source\PartBody
start Copy
save Source.QORPart
close
start PasteSpecial
line PasteSpecial/Formats AsResultWithLink
press PasteSpecial/OK)",
  };
  for (auto& [lines, joined] : parts) {
    SCOPED_TRACE(lines);
    ASSERT_EQ(Play(std::string("new QORPart Picked.QORPart\n") + lines + "\nsave Picked.QORPart\nrecord\nselect"), "");
    std::vector<Target> cells = FindCells();
    ClickAll(cells);
    EXPECT_EQ(Play("start ConstraintWithPanel\ncheck 3DConstraintPanel_DialogBox/Reference\n"
                   "press 3DConstraintPanel_DialogBox/OK\nrecord picked.log"),
              "");
    std::vector<Places> tied = Tied();
    // Constraints know no rings, and no edges but lines and circles.
    EXPECT_EQ(tied.size(), joined + std::ranges::count_if(cells, [](auto& one) {
                             QORGeometry_var geometry = one.cell->geometry();
                             return !QORTorus_var(geometry) &&
                                    (one.cell->GetDimension() != 1 || QORLine_var(geometry) || QORCircle_var(geometry));
                           }));
    EXPECT_EQ(Play("close\nopen Picked.QORPart\nreplay picked.log"), "");
    EXPECT_EQ(Tied(), tied);
    Play("close");
  }
}
