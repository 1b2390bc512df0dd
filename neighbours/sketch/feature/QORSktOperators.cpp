// Measures between the elements of a sketch, in the way in which its constraints understand distances.
#include <limits>

#include "knowledge/outside/QORI2DOperators.h"
#include "neighbours/sketch/feature/elements.h"

using neighbours::Drawn;

class QORSktOperators : public qor::Answers<qor::Object, QORI2DOperators> {
  QOR_CLASS(QORSktOperators, QORBaseUnknown)
  HRESULT FindDistance(End& first, End& second) override;
  HRESULT FindContact(End& first, End& second) override;
};
QOR_REGISTER(QORSktOperators, DataExtension, "SketcherInterfaces", "Sketch")
QOR_ANSWERS(QORSktOperators, QORI2DOperators)

static QORMathVector2D AlongLine(const Drawn& line) {
  QORMathVector2D along = line.Along();
  along.Normalize();
  return along;
}

// Distances to round curves count from their centres, as in constraints.
static QORMathPoint2D PlaceOf(const Drawn& drawn) {
  return drawn.shape == Drawn::Line ? (drawn.At(0) + drawn.At(1)) / 2 : drawn.At(0);
}

static QORMathPoint2D FootOn(const Drawn& line, const QORMathPoint2D& point) {
  QORMathVector2D along = AlongLine(line);
  return line.At(0) + ((point - line.At(0)) * along) * along;
}

HRESULT QORSktOperators::FindDistance(End& first, End& second) {
  Drawn a = neighbours::ReadDrawn(first.element), b = neighbours::ReadDrawn(second.element);
  if (!a || !b) return E_FAIL;
  auto place = [](End& end, const Drawn& drawn, const QORMathPoint2D& nearest) {
    end.point = end.parameter ? drawn.Evaluate(*end.parameter) : nearest;
    end.tangent = drawn.shape == Drawn::Line ? AlongLine(drawn) : QORMathVector2D();
  };
  place(first, a, PlaceOf(a));
  place(second, b, b.shape == Drawn::Line ? FootOn(b, first.point) : PlaceOf(b));
  if (a.shape == Drawn::Line && b.shape != Drawn::Line && !first.parameter) first.point = FootOn(a, second.point);
  return S_OK;
}

// The places lie on the line through the centres, or from the centre across the other line.
HRESULT QORSktOperators::FindContact(End& first, End& second) {
  if (HRESULT failed = FindDistance(first, second); failed != S_OK) return failed;
  QORMathVector2D across = second.point - first.point;
  across.Normalize();
  auto places = [&](const End& end) -> std::vector<QORMathPoint2D> {
    Drawn drawn = neighbours::ReadDrawn(end.element);
    if (!drawn.IsRound() || end.parameter) return {end.point};
    return {end.point + drawn.Radius() * across, end.point - drawn.Radius() * across};
  };
  double least = std::numeric_limits<double>::infinity();
  const std::vector<QORMathPoint2D> ofFirst = places(first), ofSecond = places(second);
  for (const QORMathPoint2D& a : ofFirst)
    for (const QORMathPoint2D& b : ofSecond) {
      if (a.DistanceTo(b) >= least) continue;
      least = a.DistanceTo(b);
      first.point = a;
      second.point = b;
    }
  for (End* end : {&first, &second})
    if (end->tangent.SquareNorm() == 0) end->tangent = QORMathVector2D(-across.GetY(), across.GetX());
  return S_OK;
}
