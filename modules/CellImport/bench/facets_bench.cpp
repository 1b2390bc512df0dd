// How long it takes to read a binary STL of so many facets in random order.
#include <benchmark/benchmark.h>

#include <algorithm>
#include <cmath>
#include <filesystem>
#include <fstream>
#include <random>
#include <vector>

#include "CellImport/facets/readers.h"
#include "features/QORISpecObject.h"

// A wavy sheet of squares, each of two facets.
static std::string WriteSheet(int facets) {
  auto path = std::filesystem::temp_directory_path() / ("sheet" + std::to_string(facets));
  int side = int(std::sqrt(facets / 2.0));
  std::vector<int> order(std::size_t(2 * side * side));
  for (std::size_t i = 0; i < order.size(); ++i) order[i] = int(i);
  std::ranges::shuffle(order, std::mt19937(3));
  std::ofstream file(path, std::ios::binary);
  file.write(std::string(84, ' ').data(), 84);
  for (int facet : order) {
    float numbers[12] = {};
    int x = facet / 2 % side, y = facet / 2 / side;
    const int steps[2][3][2] = {{{0, 0}, {1, 0}, {1, 1}}, {{0, 0}, {1, 1}, {0, 1}}};
    for (int i = 0; i < 3; ++i) {
      float u = float(x + steps[facet % 2][i][0]), v = float(y + steps[facet % 2][i][1]);
      float corner[] = {u, v, 10 * std::sin(u / 20) * std::cos(v / 30)};
      std::copy_n(corner, 3, numbers + 3 * (i + 1));
    }
    file.write(reinterpret_cast<char*>(numbers), 48).write("\0", 2);
  }
  return path;
}

static void ReadStl(benchmark::State& state) {
  std::string path = WriteSheet(int(state.range(0)));
  for (auto _ : state) qor::Take(QORNavReadSTL(path.c_str(), MergePoints | MakeLevels, 1));
  std::filesystem::remove(path);
}

BENCHMARK(ReadStl)->ArgName("facets")->Arg(100'000)->Arg(1'000'000)->Unit(benchmark::kMillisecond);
