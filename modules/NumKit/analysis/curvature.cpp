#include "NumKit/analysis/curvature.h"

#include <algorithm>

#include "NumKit/QORMathErrors.h"

static double NotNull(double length) {
  if (!(length > 0)) qor::Raise(new QORMathInputError(QORMathInputError::SingularPoint));
  return length;
}

static QORMathVector Unit(const QORMathVector& v) { return 1 / NotNull(v.Norm()) * v; }

// ---- curves

QORMathVector Binormal(const QORMathVector& V1, const QORMathVector& V2) { return Unit(V1 ^ V2); }

QORMathVector MainNormal(const QORMathVector& V1, const QORMathVector& V2) { return Binormal(V1, V2) ^ Unit(V1); }

double Curvature(const QORMathVector& V1, const QORMathVector& V2) {
  double speed = NotNull(V1.Norm());
  return (V1 ^ V2).Norm() / (speed * speed * speed);
}

double Curvature(const QORMathVector2D& V1, const QORMathVector2D& V2) {
  double square = NotNull(V1.SquareNorm());
  return (V1 ^ V2) / (square * std::sqrt(square));
}

double Torsion(const QORMathVector& V1, const QORMathVector& V2, const QORMathVector& V3) {
  QORMathVector binormal = V1 ^ V2;
  return binormal * V3 / NotNull(binormal.SquareNorm());
}

// ---- surfaces

namespace {
// A quadratic form of directions in the plane of the parameters.
struct Form {
  double uu, uv, vv;

  double operator()(double u, double v) const { return uu * u * u + 2 * uv * u * v + vv * v * v; }
};

struct Forms {
  Form first, second;

  Forms(const QORMathVector& Su, const QORMathVector& Sv, const QORMathVector& Suu, const QORMathVector& Suv,
        const QORMathVector& Svv) {
    FirstFundamentalForm(Su, Sv, first.uu, first.uv, first.vv);
    SecondFundamentalForm(Su, Sv, Suu, Suv, Svv, second.uu, second.uv, second.vv);
  }
};

struct Candidate {
  QORMathDirection2D direction;
  double curvature;
};
}  // namespace

QORMathVector SurfaceNormal(const QORMathVector& Su, const QORMathVector& Sv) { return Unit(Su ^ Sv); }

long IsARegularParam(const QORMathVector& Su, const QORMathVector& Sv) { return (Su ^ Sv).SquareNorm() != 0; }

void FirstFundamentalForm(const QORMathVector& Su, const QORMathVector& Sv, double& E, double& F, double& G) {
  E = Su * Su;
  F = Su * Sv;
  G = Sv * Sv;
}

void SecondFundamentalForm(const QORMathVector& Su, const QORMathVector& Sv, const QORMathVector& Suu,
                           const QORMathVector& Suv, const QORMathVector& Svv, double& L, double& M, double& N) {
  QORMathVector normal = SurfaceNormal(Su, Sv);
  L = normal * Suu;
  M = normal * Suv;
  N = normal * Svv;
}

double GaussianCurvature(const QORMathVector& Su, const QORMathVector& Sv, const QORMathVector& Suu,
                         const QORMathVector& Suv, const QORMathVector& Svv) {
  Form second = Forms(Su, Sv, Suu, Suv, Svv).second;
  return (second.uu * second.vv - second.uv * second.uv) / (Su ^ Sv).SquareNorm();
}

double MeanCurvature(const QORMathVector& Su, const QORMathVector& Sv, const QORMathVector& Suu,
                     const QORMathVector& Suv, const QORMathVector& Svv) {
  auto [first, second] = Forms(Su, Sv, Suu, Suv, Svv);
  return (first.uu * second.vv - 2 * first.uv * second.uv + first.vv * second.uu) / (2 * (Su ^ Sv).SquareNorm());
}

unsigned char NormalCurvature(const QORMathVector& Su, const QORMathVector& Sv, const QORMathVector& Suu,
                              const QORMathVector& Suv, const QORMathVector& Svv, const QORMathVector2D& d,
                              double& curvature) {
  Forms forms(Su, Sv, Suu, Suv, Svv);
  double length = forms.first(d.GetX(), d.GetY());
  if (!(std::abs(length) > QOREpsilon)) return 0;
  curvature = forms.second(d.GetX(), d.GetY()) / length;
  return 1;
}

// The directions solve A du² + B du dv + K dv² = 0.
static std::pair<QORMathDirection2D, QORMathDirection2D> PrincipalDirections(const Form& first, const Form& second) {
  if (std::abs(first.uv) < (first.uu + first.vv) * QOREpsg &&
      std::abs(second.uv) <= (std::abs(second.uu) + std::abs(second.vv)) * QOREpsg)
    return {{1, 0}, {0, 1}};
  double A = second.uu * first.uv - second.uv * first.uu, B = second.uu * first.vv - second.vv * first.uu,
         K = second.uv * first.vv - second.vv * first.uv, product = A * K;
  if (QOREpsilon * B * B > std::abs(product)) {  // one factor is as good as null: it leaves one axis exact
    if (std::abs(A) < std::abs(K)) return {{1, 0}, {-K, B}};
    return {{-B, A}, {0, 1}};
  }
  double root = std::sqrt(std::max(0., B * B - 4 * product));
  double stable = B > 0 ? -B - root : root - B;
  return {{stable, 2 * A}, {4 * product, 2 * stable * A}};
}

void PrincipalCurvatures(const QORMathVector& Su, const QORMathVector& Sv, const QORMathVector& Suu,
                         const QORMathVector& Suv, const QORMathVector& Svv, double& curvature1,
                         QORMathDirection2D& direction1, double& curvature2, QORMathDirection2D& direction2) {
  Forms forms(Su, Sv, Suu, Suv, Svv);
  auto measured = [&](const QORMathDirection2D& direction) {
    double u, v;
    direction.GetCoord(u, v);
    double length = std::abs(forms.first(u, v));
    return Candidate{direction, length > QORSquareEpsg ? forms.second(u, v) / length : 1 / QOREpsilon};
  };
  auto [one, two] = PrincipalDirections(forms.first, forms.second);
  Candidate greater = measured(one), smaller = measured(two);
  if (!(greater.curvature > smaller.curvature)) std::swap(greater, smaller);
  curvature1 = greater.curvature;
  direction1 = greater.direction;
  curvature2 = smaller.curvature;
  direction2 = smaller.direction;
}
