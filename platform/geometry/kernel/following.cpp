#include "geometry/kernel/following.h"

#include <BSplCLib.hxx>
#include <TColStd_Array1OfInteger.hxx>
#include <TColgp_Array1OfPnt.hxx>
#include <TColgp_Array1OfPnt2d.hxx>
#include <TColgp_Array2OfPnt.hxx>
#include <vector>

#include "geometry/errors.h"

// The functions are smooth, so a spline of degree 5 through evenly spread points comes near them fast: with twice as
// many points it lies some fifty times nearer.
namespace qor::kernel {
namespace {
constexpr int Degree = 5, MostPoints = 768, MostRows = 96;
constexpr double ParameterGap = 1e-9;  // an angle of it is a length further out

// Evenly spread parameters, and the knots that suit them.
class Spread {
 public:
  Spread(double low, double high, int count) : parameters(1, count), knots(1, count + Degree + 1) {
    for (int i = 1; i <= count; ++i) parameters(i) = low + (high - low) * (i - 1) / (count - 1);
    parameters(count) = high;
    for (int i = 1; i <= Degree + 1; ++i) {
      knots(i) = low;
      knots(count + i) = high;
    }
    for (int i = 1; i < count - Degree; ++i) {
      double sum = 0;
      for (int j = i + 1; j <= i + Degree; ++j) sum += parameters(j);
      knots(i + Degree + 1) = sum / Degree;
    }
  }

  int Size() const { return parameters.Length(); }

  double operator[](int i) const { return parameters(i); }

  double Between(int i) const { return (parameters(i) + parameters(i + 1)) / 2; }

  // Points, one row of numbers for each parameter, become the poles of the splines through them.
  void Interpolate(double* rows, int width) const {
    TColStd_Array1OfInteger values(1, Size());
    values.Init(0);
    int problem = 0;
    BSplCLib::Interpolate(Degree, knots, parameters, values, width, *rows, problem);
    if (problem) RaiseOperator("No spline through the points");
  }

  TColStd_Array1OfReal Knots() const {
    TColStd_Array1OfReal distinct(1, Size() - Degree + 1);
    for (int i = 1; i <= distinct.Length(); ++i) distinct(i) = knots(i + Degree);
    return distinct;
  }

  TColStd_Array1OfInteger Multiplicities() const {
    TColStd_Array1OfInteger all(1, Size() - Degree + 1);
    all.Init(1);
    all(1) = all(all.Length()) = Degree + 1;
    return all;
  }

 private:
  TColStd_Array1OfReal parameters, knots;
};

int More(int count, int most) {
  if (count >= most) RaiseOperator("The map has no smooth image here");
  return 2 * count;
}

// Splines of the kernel have bends of their own, which no other one follows as closely. The last try may miss them a
// little.
double Allowed(double gap, int count, int most) { return count < most ? gap : 100 * gap; }

template <class Spline, class Poles, class Function>
Handle(Spline) Follow(const Function& function, const QORCrvLimits& range, int width, double gap) {
  for (int count = Degree + 1;; count = More(count, MostPoints)) {
    Spread spread(range.low, range.high, count);
    std::vector<double> rows;
    for (int i = 1; i <= count; ++i) {
      auto point = function(spread[i]);
      for (int k = 1; k <= width; ++k) rows.push_back(point.Coord(k));
    }
    spread.Interpolate(rows.data(), width);
    Poles poles(1, count);
    for (int i = 1; i <= count; ++i)
      for (int k = 1; k <= width; ++k) poles(i).SetCoord(k, rows[std::size_t((i - 1) * width + k - 1)]);
    Handle(Spline) spline = new Spline(poles, spread.Knots(), spread.Multiplicities(), Degree);
    const double allowed = Allowed(gap, count, MostPoints);
    bool isNear = true;
    for (int i = 1; i < count && isNear; ++i)
      isNear = spline->Value(spread.Between(i)).Distance(function(spread.Between(i))) < allowed;
    if (isNear) return spline;
  }
}
}  // namespace

Handle(Geom_BSplineCurve) FollowCurve(const std::function<gp_Pnt(double)>& function, const QORCrvLimits& range) {
  return Follow<Geom_BSplineCurve, TColgp_Array1OfPnt>(function, range, 3, FollowingGap);
}

Handle(Geom2d_BSplineCurve) FollowCurve2d(const std::function<gp_Pnt2d(double)>& function, const QORCrvLimits& range) {
  return Follow<Geom2d_BSplineCurve, TColgp_Array1OfPnt2d>(function, range, 2, ParameterGap);
}

static Handle(Geom_BSplineSurface)
    Through(const std::function<gp_Pnt(double, double)>& function, const Spread& along, const Spread& across) {
  const int rows = along.Size(), columns = across.Size();
  // First the splines that run along u, one for each v; then their poles are points of splines along v.
  std::vector<double> points(std::size_t(rows * columns * 3)), turned(points.size());
  for (int i = 0; i < rows; ++i)
    for (int j = 0; j < columns; ++j) {
      gp_Pnt point = function(along[i + 1], across[j + 1]);
      for (int k = 0; k < 3; ++k) points[std::size_t((i * columns + j) * 3 + k)] = point.Coord(k + 1);
    }
  along.Interpolate(points.data(), columns * 3);
  for (int i = 0; i < rows; ++i)
    for (int j = 0; j < columns; ++j)
      for (int k = 0; k < 3; ++k)
        turned[std::size_t((j * rows + i) * 3 + k)] = points[std::size_t((i * columns + j) * 3 + k)];
  across.Interpolate(turned.data(), rows * 3);

  TColgp_Array2OfPnt poles(1, rows, 1, columns);
  for (int i = 0; i < rows; ++i)
    for (int j = 0; j < columns; ++j) {
      const double* pole = &turned[std::size_t((j * rows + i) * 3)];
      poles(i + 1, j + 1).SetCoord(pole[0], pole[1], pole[2]);
    }
  return new Geom_BSplineSurface(poles, along.Knots(), across.Knots(), along.Multiplicities(), across.Multiplicities(),
                                 Degree, Degree);
}

Handle(Geom_BSplineSurface)
    FollowSurface(const std::function<gp_Pnt(double, double)>& function, const QORSurLimits& limits) {
  int rows = Degree + 1, columns = Degree + 1;
  while (true) {
    Spread along(limits.low.u, limits.high.u, rows), across(limits.low.v, limits.high.v, columns);
    Handle(Geom_BSplineSurface) spline = Through(function, along, across);
    const double allowed = Allowed(FollowingGap, std::max(rows, columns), MostRows);
    auto isNear = [&](double u, double v) { return spline->Value(u, v).Distance(function(u, v)) < allowed; };
    bool isNearAlong = true, isNearAcross = true;
    for (int i = 1; i <= rows; ++i)
      for (int j = 1; j <= columns; ++j) {
        if (i < rows && isNearAlong) isNearAlong = isNear(along.Between(i), across[j]);
        if (j < columns && isNearAcross) isNearAcross = isNear(along[i], across.Between(j));
      }
    if (isNearAlong && isNearAcross) return spline;
    if (!isNearAlong) rows = More(rows, MostRows);
    if (!isNearAcross) columns = More(columns, MostRows);
  }
}
}  // namespace qor::kernel
