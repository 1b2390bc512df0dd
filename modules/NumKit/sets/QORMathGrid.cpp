#include "NumKit/sets/QORMathGrid.h"

#include "NumKit/QORMathErrors.h"
#include "NumKit/dump.h"

void QORMathGrid::RaiseIndex(const char* operation) {
  auto* error = new QORMathInputError(QORMathInputError::InvalidIndex);
  error->SetParameters(2, "Wrong Index", operation);
  qor::Raise(error);
}

QORMathGrid::QORMathGrid(const QORMathGrid& other, long row0, long row1, long column0, long column1)
    : QORMathGrid(row1 - row0, column1 - column0) {
  for (long row = 0; row < rows; ++row)
    std::copy_n(other.Elements<QORMathPoint>() + (row0 + row) * other.columns + column0, columns,
                Elements<QORMathPoint>() + row * columns);
}

QORMathGrid::QORMathGrid(const QORMathSetOf3DObjects& set, long rows, long columns) : QORMathGrid(rows, columns) {
  std::copy_n(set.data.begin(), std::min(set.inUse, inUse), data.begin());
}

void QORMathGrid::SetNumberOfElements(long newRows, long newColumns) {
  SetSize(3 * newRows * newColumns);
  rows = newRows;
  columns = newColumns;
}

void QORMathGrid::ResizeGrid(long newRows, long newColumns) {
  SetNumberOfElements(newRows, newColumns);
  Compress();
}

void QORMathGrid::CopyIntoGrid(const QORMathGrid& other, long row, long column) {
  if (row < 0 || column < 0 || rows < row + other.rows || columns < column + other.columns) {
    auto* error = new QORMathInputError(QORMathInputError::InvalidDimension);
    error->SetParameters(3, "the grid", "bigger than the copied one", "CopyIntoGrid()");
    qor::Raise(error);
  }
  for (long i = 0; i < other.rows; ++i)
    std::copy_n(other.Elements<QORMathPoint>() + i * other.columns, other.columns,
                Elements<QORMathPoint>() + (row + i) * columns + column);
}

// Large grids are turned without a copy: each element takes the place of the next one on its way round, until the way
// is back where it began. The first and the last element stay.
void QORMathGrid::TransposeGrid() {
  auto* elements = Elements<QORMathPoint>();
  const long last = rows * columns - 1;
  std::vector<char> isMoved(std::max(last, 0L));
  for (long start = 1; start < last; ++start) {
    if (isMoved[start]) continue;
    QORMathPoint held = elements[start];
    long place = start;
    do {
      place = place * rows % last;
      std::swap(held, elements[place]);
      isMoved[place] = 1;
    } while (place != start);
  }
  std::swap(rows, columns);
}

void QORMathGrid::ReverseColumnsOfGrid() {
  for (auto *row = Elements<QORMathPoint>(), *end = row + rows * columns; row != end; row += columns)
    std::reverse(row, row + columns);
}

void QORMathGrid::ReverseRowsOfGrid() {
  std::reverse(Elements<QORMathPoint>(), Elements<QORMathPoint>() + rows * columns);
  ReverseColumnsOfGrid();
}

void QORMathGrid::Dump(int detail, std::ostream* stream) const {
  std::ostream& out = qor::StreamOrOutput(stream);
  out << " Number of rows : " << rows << ", \t of columns : " << columns << std::endl;
  for (long i = 0; detail > 0 && i < rows * columns; ++i) {
    out << "Object (" << i / columns << ", " << i % columns << ") \t : ";
    Elements<QORMathPoint>()[i].Dump(&out);
  }
}

// ---- distances

static void Place(long index, long columns, long& row, long& column) {
  row = index / columns;
  column = index % columns;
}

double QORMathGridOfPoints::SquareDistanceTo(const QORMathPoint& point, long& row, long& column) const {
  long index = -1;
  double distance = numkit::SquareDistanceToNearest(GetPoints(), GetNumberOfPoints(), point, index);
  if (index >= 0) Place(index, GetNumberOfColumns(), row, column);
  return distance;
}

double QORMathGridOfPoints::SquareDistanceTo(const QORMathSetOfPoints& set, long& row, long& column,
                                             long& setIndex) const {
  long index = -1;
  double distance = numkit::SquareDistanceToNearest(GetPoints(), GetNumberOfPoints(), set.GetPoints(),
                                                    set.GetNumberOfPoints(), index, setIndex);
  if (index >= 0) Place(index, GetNumberOfColumns(), row, column);
  return distance;
}

double QORMathGridOfPoints::SquareDistanceTo(const QORMathGridOfPoints& other, long& row, long& column, long& otherRow,
                                             long& otherColumn) const {
  long index = -1, otherIndex = -1;
  double distance = numkit::SquareDistanceToNearest(GetPoints(), GetNumberOfPoints(), other.GetPoints(),
                                                    other.GetNumberOfPoints(), index, otherIndex);
  if (index < 0) return distance;
  Place(index, GetNumberOfColumns(), row, column);
  Place(otherIndex, other.GetNumberOfColumns(), otherRow, otherColumn);
  return distance;
}
