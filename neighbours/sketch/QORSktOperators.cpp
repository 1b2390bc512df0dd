// Measures between the elements of a sketch, in the way in which its constraints understand distances.
#include "knowledge/outside/QORI2DOperators.h"
#include "neighbours/sketch/Drawn.h"

using neighbours::Drawn;

class QORSktOperators : public qor::Answers<qor::Object, QORI2DOperators> {
  QOR_CLASS(QORSktOperators, QORBaseUnknown)
  HRESULT FindDistance(End& first, End& second) override;
};
QOR_REGISTER(QORSktOperators, DataExtension, "SketcherInterfaces", "Sketch")
QOR_ANSWERS(QORSktOperators, QORI2DOperators)

static QORMathVector2D AlongLine(const Drawn& line) {
  QORMathVector2D along = line.At(1) - line.At(0);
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
