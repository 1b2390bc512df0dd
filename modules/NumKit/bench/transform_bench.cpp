// Moving a million points, against the same with Eigen.
#include <benchmark/benchmark.h>

#include <eigen3/Eigen/Geometry>

#include "NumKit/QORMathLine.h"
#include "NumKit/QORMathTransformation.h"

static constexpr int count = 1000000;

static void Transform(benchmark::State& state) {
  QORMathTransformation t(0.3, QORMathLine({1, 2, 3}, QORMathVector(1, 1, 0)));
  std::vector<QORMathPoint> points(count, QORMathPoint(1, 2, 3)), images(count);
  for (auto _ : state) {
    for (int i = 0; i < count; ++i) images[i] = t * points[i];
    benchmark::DoNotOptimize(images.data());
    benchmark::ClobberMemory();
  }
}

BENCHMARK(Transform);

static void TransformWithEigen(benchmark::State& state) {
  Eigen::Affine3d t = Eigen::Translation3d(1, 2, 3) * Eigen::AngleAxisd(0.3, Eigen::Vector3d(1, 1, 0).normalized());
  std::vector<Eigen::Vector3d> points(count, Eigen::Vector3d(1, 2, 3)), images(points);  // no pages to fetch later
  for (auto _ : state) {
    for (int i = 0; i < count; ++i) images[i] = t * points[i];
    benchmark::DoNotOptimize(images.data());
    benchmark::ClobberMemory();
  }
}

BENCHMARK(TransformWithEigen);

// All points as one matrix, the fastest way that Eigen offers.
static void TransformWithEigenAtOnce(benchmark::State& state) {
  Eigen::Affine3d t = Eigen::Translation3d(1, 2, 3) * Eigen::AngleAxisd(0.3, Eigen::Vector3d(1, 1, 0).normalized());
  Eigen::Matrix3Xd points = Eigen::Matrix3Xd::Constant(3, count, 2), images = points;
  for (auto _ : state) {
    images.noalias() = t.linear() * points;
    images.colwise() += t.translation();
    benchmark::DoNotOptimize(images.data());
    benchmark::ClobberMemory();
  }
}

BENCHMARK(TransformWithEigenAtOnce);
