#include <gtest/gtest.h>

#include "NumKit/sets/QORMathGrid.h"
#include "NumKit/sets/QORMathSetOfLongs.h"
#include "NumKit/tests/errors.h"

static std::vector<int> Numbers(const QORMathGridOfPoints& grid) {
  std::vector<int> numbers;
  for (long i = 0; i < grid.GetNumberOfPoints(); ++i) numbers.push_back(int(grid.GetPoint(i).GetX()));
  return numbers;
}

static QORMathGridOfPoints Numbered(long rows, long columns) {
  QORMathGridOfPoints grid(rows, columns);
  for (long i = 0; i < rows * columns; ++i) grid.SetPoint(double(i), 0, 0, i);
  return grid;
}

TEST(Grid, IsTurnedAndCopied) {
  QORMathGridOfPoints grid = Numbered(2, 3);
  grid.TransposeGrid();
  EXPECT_EQ(Numbers(grid), std::vector<int>({0, 3, 1, 4, 2, 5}));
  EXPECT_EQ(grid.GetNumberOfRows(), 3);
  grid.ReverseRowsOfGrid();
  EXPECT_EQ(Numbers(grid), std::vector<int>({2, 5, 1, 4, 0, 3}));
  grid.ReverseColumnsOfGrid();
  EXPECT_EQ(Numbers(grid), std::vector<int>({5, 2, 4, 1, 3, 0}));

  QORMathGridOfPoints big = Numbered(3, 3);
  big.CopyIntoGrid(QORMathGridOfPoints(big, 0, 2, 1, 3), 1, 0);
  EXPECT_EQ(Numbers(big), std::vector<int>({0, 1, 2, 1, 2, 5, 4, 5, 8}));
  EXPECT_EQ(ErrorOf([&] { big.CopyIntoGrid(Numbered(2, 2), 2, 2); }).second,
            unsigned(QORMathInputError::InvalidDimension));
  EXPECT_EQ(ErrorOf([&] { big.GetPoint(3, 0); }).second, unsigned(QORMathInputError::InvalidIndex));
  long row = 0, column = 0;
  EXPECT_EQ(big.DistanceTo(QORMathPoint(9, 0, 0), row, column), 1);
  EXPECT_EQ(row * 3 + column, 8);
}

TEST(SetOfPoints, TellsWhatItFills) {
  const QORMathPoint cube[] = {{0, 0, 0}, {1, 0, 0}, {0, 1, 0}, {1, 1, 0}, {0, 0, 1}, {1, 0, 1}, {0, 1, 1}, {1, 1, 1}};

  const struct {
    std::vector<QORMathPoint> points;
    QORMathSetOfPoints::AffineSpace space;
  } cases[] = {{{cube[3], cube[3]}, QORMathSetOfPoints::AffinePoint},
               {{{0, 0, 0}, {1, 2, 3}, {3, 6, 9}}, QORMathSetOfPoints::AffineLine},
               {{cube[0], cube[1], cube[2], cube[3]}, QORMathSetOfPoints::AffinePlane},
               {{cube, cube + 8}, QORMathSetOfPoints::AffineVolume}};

  for (auto& [points, space] : cases) {
    QORMathPoint origin;
    QORMathVector v1, v2, v3;
    QORMathSetOfPoints set(long(points.size()), points.data());
    EXPECT_EQ(set.GetAffineSpace(origin, v1, v2, v3), space);
    EXPECT_TRUE(space != QORMathSetOfPoints::AffinePlane || v3.IsParallel(QORMathVector(0, 0, 1)));
    EXPECT_TRUE(space != QORMathSetOfPoints::AffineLine || v1.IsParallel(QORMathVector(1, 2, 3)));
  }
}

TEST(SetOfLongs, GrowsAndIsWalked) {
  QORMathSetOfLongs roomy(5), set(roomy);
  for (long i = 1; i <= 5; ++i) set.AddElement(i);
  EXPECT_EQ(set.GetMaxNumberOfElements(), 8);
  set.InsertElement(7, 0);
  EXPECT_EQ(ErrorOf([&] { set.InsertElement(7, 9); }).second, unsigned(QORMathInputError::InvalidFunctionCall));
  std::vector<long> walked;
  set.Beginning();
  EXPECT_EQ(ErrorOf([&] { set.GetElement(); }).second, unsigned(QORMathInputError::InvalidGetUse));
  while (set.Next()) walked.push_back(set.GetElement());
  EXPECT_EQ(walked, std::vector<long>({7, 1, 2, 3, 4, 5}));
  set.AddSet(set, 1);
  EXPECT_EQ(set.GetNumberOfElements(), 11);
}
