#pragma once
// What tests of operations share: profiles, and a journal that must tell where everything comes from.
#include "NumKit/QORMathPlane.h"
#include "geometry/QORBodyOperations.h"
#include "geometry/QORFace.h"
#include "geometry/operators/QORGeoToTopOperator.h"
#include "geometry/operators/QORTopCheckJournal.h"
#include "geometry/operators/QORZRKJournalList.h"
#include "shapes.h"

struct Operations : Geometry {
  QORBody_var Polygon(const std::vector<QORMathPoint>& corners, bool isClosed = true) {
    QORListValQORCurve_var lines;
    for (std::size_t i = 0; i + !isClosed < corners.size(); ++i)
      lines.Append(QORCurve_var(Segment(corners[i], corners[(i + 1) % corners.size()])));
    return QORWireOperator(factory, lines).GetResult();
  }

  // The edges whose middles lie at these places.
  static QORListValQORCell_var EdgesAt(const QORBody_var& body, const std::vector<QORMathPoint>& middles) {
    QORListValQORCell_var found;
    for (auto& middle : middles)
      for (QOREdge_var edge : body->cells(1))
        if (edge->curve()->point({0.5, edge->parameter(1), edge->parameter(2)}).DistanceTo(middle) < 1e-6)
          found.Append(edge);
    EXPECT_EQ(found.Size(), int(middles.size()));
    return found;
  }

  void ExpectTold(const QORBody_var& result, const std::vector<QORBody_var>& inputs) {
    QORTopCheckJournal check(&journal, result);
    for (auto& input : inputs) check.AddInputBody(input);
    EXPECT_EQ(check.Check(), 0) << check.faults();
    EXPECT_EQ(result->check(), 0);
  }

  // Infos and kinds of what was made from an object, such as "21(0) face".
  std::string MadeFrom(const QORGeometry_var& source) const {
    std::string made;
    for (auto& item : journal.items)
      if (source ? item.before.Locate(source) != 0 : item.before.Size() == 0)
        for (QORCell_var cell : item.after) {
          static const char* const kinds[] = {"vertex", "edge", "face"};
          qor::AddToList(made, std::to_string(item.type));
          if (item.info) made += "(" + std::to_string(item.info->number) + ")";
          made += std::string(" ") + kinds[cell->GetDimension()];
        }
    return made;
  }

  QORZRKJournalList journal;
};
