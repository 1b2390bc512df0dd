#include <gtest/gtest.h>

#include <algorithm>
#include <random>

#include "NumKit/sorting/QORMathPackedArray.h"
#include "NumKit/sorting/QORMathSortedArray.h"
#include "NumKit/sorting/QORMathTreeDim.h"
#include "NumKit/sorting/QORZRKCountHashTable.h"

TEST(CountHashTable, CountsAndKeepsTheOrder) {
  for (auto [from, to] : {std::pair(1, 1), {2, 2}, {4, 5}, {22, 23}, {100, 101}})
    EXPECT_EQ(QORZRKCountHashTable::UpToNiceModulo(from), to);
  int things[6];
  QORZRKCountHashTable table(4);
  for (int& thing : things) EXPECT_EQ(table.Insert(&thing, 5), 1);
  EXPECT_EQ(table.GetBucketCount(), 17);
  table.Insert(&things[5], 5);
  table.Insert(&things[5], 5);
  EXPECT_EQ(*table.GetCount(&things[5]), 7);
  void* key = nullptr;
  for (int& thing : things) EXPECT_EQ(key = table.Next(key), &thing);
  EXPECT_FALSE(table.Next(key));
}

TEST(SortedArray, SortsInAllForms) {
  const long columns[] = {0, 1};
  QORMathSortedArray sorted(0, 3, 2, columns, 2);
  int small[] = {30, 0, 1, 10, 0, 2, 20, 0, 3};
  sorted.QORMathIntSort(small, 3, 1);
  EXPECT_EQ(std::vector<int>({small[2], small[5], small[8]}), std::vector<int>({2, 3, 1}));
  EXPECT_EQ(small[0], 30);

  std::mt19937 random(1);
  for (int count : {0, 1, 14, 15, 1000}) {
    std::vector<std::array<int, 3>> records(count);
    for (int i = 0; i < count; ++i) records[i] = {int(random() % 20), int(random() % 20), i};
    auto expected = records;
    std::sort(expected.begin(), expected.end());
    auto direct = records, inside = records;
    sorted.QORMathMultIntDirSort(reinterpret_cast<int*>(direct.data()), count);
    sorted.QORMathMultIntSort(reinterpret_cast<int*>(inside.data()), count, 0);
    for (int i = 0; i < count; ++i) {
      EXPECT_TRUE(std::equal(&expected[i][0], &expected[i][2], &direct[i][0]));
      EXPECT_TRUE(std::equal(&expected[i][0], &expected[i][2], &inside[inside[i][2]][0]));
    }
  }

  // By one column; equal keys end where these steps leave them. The first column is current again after a sort by all.
  sorted.SetCurCrit(1);
  int pair[] = {2, 0, 0, 1, 5, 0};
  sorted.QORMathMultIntDirSort(pair, 2);
  std::array<int, 3> records[20], scratch;
  for (int i = 0; i < 20; ++i) records[i] = {i * 7 % 4, 0, i};
  sorted.QORMathIntDirSort(records[0].data(), 20, scratch.data());
  std::string order;
  for (auto& record : records) order += std::to_string(record[0]) + ":" + std::to_string(record[2]) + " ";
  EXPECT_EQ(order, "0:0 0:8 0:4 0:12 0:16 1:3 1:7 1:19 1:11 1:15 2:6 2:2 2:10 2:18 2:14 3:5 3:1 3:9 3:17 3:13 ");
}

TEST(SortedArray, FindsTheLastRecordNotAbove) {
  const long columns[] = {0, 1};
  QORMathSortedArray one(0, 1, 1, columns, 0), two(0, 2, 2, columns, 0), real(1, 2, 2, columns, 0);
  int keys[] = {1, 3, 3, 3, 7};
  for (auto [target, position] : {std::pair(3, 3), {0, -1}, {9, 4}, {5, 3}})
    EXPECT_EQ(one.QORMathIntDirSearch(keys, 5, &target, 0), position);
  int pairs[] = {1, 1, 1, 3, 2, 2, 2, 5, 3, 1};
  for (auto [a, b, position] : {std::array{2, 4, 2}, {2, 1, 1}, {2, 9, 3}, {0, 0, -1}}) {
    int target[] = {a, b};
    EXPECT_EQ(two.QORMathIntDirSearch(pairs, 5, target, 0), position);
  }
  double rounded[] = {1 - 1e-16, 5, 1, 7}, target[] = {1, 6};  // both keys are 1 but for rounding
  EXPECT_EQ(real.QORMathDoubleDirSearch(rounded, 2, target, 0), 0);
}

TEST(SortedArray, Merges) {
  const long column = 0;
  QORMathSortedArray sorted(0, 1, 1, &column, 0);
  int a[] = {1, 2, 4}, b[] = {2, 3}, out[5];
  EXPECT_EQ(sorted.QORMathIntDirMerge(a, b, out, 3, 2, -1), 5);
  EXPECT_EQ(std::vector<int>(out, out + 5), std::vector<int>({1, 2, 2, 3, 4}));
  EXPECT_EQ(sorted.QORMathIntDirMerge(a, b, out, 3, 2, 0), 4);

  // Key, tie value, index: the runs are 1 2 4 and 2 3, and the second 2 wins.
  QORMathSortedArray inside(0, 3, 1, &column, 2);
  int records[] = {4, 0, 1, 2, 0, 2 - 1, 1, 0, 0, 3, 0, 4, 2, 9, 3};
  records[2] = 2;
  records[5] = 1;
  records[8] = 0;
  ASSERT_EQ(inside.QORMathIntMerge(records, 3, 2, 1, 0, 1), 4);
  for (int i = 0; i < 4; ++i) EXPECT_EQ(records[3 * records[3 * i + 2]], i + 1);
  EXPECT_EQ(records[3 * records[5] + 1], 9);
}

TEST(PackedArray, PutsRecordsIntoCells) {
  const long columns[] = {0, 1}, cells[] = {2, 3};
  const float origins[] = {0, 0}, sizes[] = {1, 0.1f};
  QORMathPackedArray line(0, 1, 1, columns, 0, origins, sizes);
  float keys[] = {2.5f, 0.5f, 3.2f, 0.7f};
  long starts[6], four = 4;
  line.QORMathFloatDirPackSort(keys, 4, &four, starts);
  EXPECT_EQ(std::vector<float>(keys, keys + 4), std::vector<float>({0.5f, 0.7f, 2.5f, 3.2f}));
  EXPECT_EQ(std::vector<long>(starts, starts + 4), std::vector<long>({0, 2, 2, 3}));

  QORMathPackedArray plane(0, 2, 2, columns, 0, origins, sizes);
  float points[] = {1.5f, 0.25f, 0.5f, 0.1f, 0.5f, 0.3f, 99, 99};
  plane.QORMathFloatDirPackSort(points, 4, cells, starts);
  for (int i = 0; i < 4; ++i) {
    long cell = plane.QORMathFloatDirPackSearch(points + 2 * i), end = cell == 5 ? 4 : starts[cell + 1];
    EXPECT_TRUE(starts[cell] <= i && i < end) << i;
  }
  float letters[] = {1, 2, 3};
  const long index[] = {2, 0, 1};
  line.QORMathFloatExtIndApply(letters, 3, index);
  EXPECT_EQ(std::vector<float>(letters, letters + 3), std::vector<float>({3, 1, 2}));
  std::uint32_t bits = 0b100;
  QORMathPackedArray::QORMathBitExtIndApply(&bits, 3, index);
  EXPECT_EQ(bits, 0b001u);
}

TEST(PackedArray, RoundsToNiceNumbers) {
  const struct {
    float value;
    int mode;
    float result, scale;
  } cases[] = {{0.37f, 1, 5, 10},  {7, 1, 1, 0.1f},  {2.6f, 3, 3.2f, 1},
               {2.5f, 3, 2.5f, 1}, {0, 0, 0, 1e10f}, {42, 0, 4, 0.1f}};

  for (auto& [value, mode, result, scale] : cases) {
    float got = 0;
    EXPECT_FLOAT_EQ(QORMathRoundingFloat(&value, &got, &mode), result) << value;
    EXPECT_FLOAT_EQ(got, scale) << value;
  }
}

TEST(TreeDim, FindsOverlapsInEachDimension) {
  std::mt19937 random(2);
  std::uniform_real_distribution<double> place(0, 20), length(0, 3);
  constexpr long count = 200;
  QORMathTreeDim tree(3, count);
  std::vector<std::array<double, 6>> boxes(count);
  for (auto& box : boxes) {
    for (int d = 0; d < 3; ++d) {
      box[2 * d] = place(random);
      box[2 * d + 1] = box[2 * d] + length(random);
    }
    tree.AddBox(box.data());
  }
  tree.BuildTree(0);
  std::vector<long> found(count * count);
  tree.BoolTree(found.data());
  for (long i = 0; i < count; ++i)
    for (long j = 0; j < count; ++j) {
      long mask = 0;
      for (int d = 0; d < 3; ++d)
        mask |= long(boxes[i][2 * d] <= boxes[j][2 * d + 1] && boxes[j][2 * d] <= boxes[i][2 * d + 1]) << d;
      ASSERT_EQ(found[i * count + j], mask);
    }
  double left[] = {-9, -8, -9, -8, -9, -8};
  tree.BoolBox(left, found.data());
  EXPECT_EQ(std::count(found.begin(), found.begin() + count, 0), count);
}
