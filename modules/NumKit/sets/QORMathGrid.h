#pragma once
// Points or vectors in rows and columns, both counted from 0, stored row after row. A wrong place raises InvalidIndex.
#include "NumKit/sets/QORMathSetOf3DObjects.h"

class QORMathGrid : public QORMathExtendableSet {
 public:
  virtual void SetNumberOfElements(long rows, long columns);  // what is stored is not arranged anew

  long GetNumberOfRows() const { return rows; }

  long GetNumberOfColumns() const { return columns; }

  long GetNumberOfRow() const { return rows; }

  long GetNumberOfColumn() const { return columns; }

  void CopyIntoGrid(const QORMathGrid& other, long row, long column);
  void ResizeGrid(long newRows, long newColumns);
  void TransposeGrid();
  void ReverseColumnsOfGrid();
  void ReverseRowsOfGrid();
  virtual void Dump(int detail, std::ostream* stream = nullptr) const;

 protected:
  QORMathGrid() = default;

  QORMathGrid(long rows, long columns) { QORMathGrid::SetNumberOfElements(rows, columns); }

  // The rows and columns from the first bound up to, without, the second.
  QORMathGrid(const QORMathGrid& other, long row0, long row1, long column0, long column1);
  QORMathGrid(const QORMathSetOf3DObjects& set, long rows, long columns);

  template <class Element>
  Element* Elements() const {
    return reinterpret_cast<Element*>(const_cast<double*>(data.data()));
  }

  template <class Element>
  Element& At(long index, const char* operation) const {
    if (index < 0 || index >= rows * columns) RaiseIndex(operation);
    return Elements<Element>()[index];
  }

  template <class Element>
  Element& At(long row, long column, const char* operation) const {
    if (row < 0 || row >= rows || column < 0 || column >= columns) RaiseIndex(operation);
    return Elements<Element>()[row * columns + column];
  }

 private:
  [[noreturn]] static void RaiseIndex(const char* operation);

  long rows = 0, columns = 0;
};

class QORMathGridOfPoints : public QORMathGrid {
 public:
  QORMathGridOfPoints() = default;

  QORMathGridOfPoints(long rows, long columns) : QORMathGrid(rows, columns) {}

  QORMathGridOfPoints(long rows, long columns, const QORMathPoint* points) : QORMathGrid(rows, columns) {
    std::copy_n(points, rows * columns, GetPoints());
  }

  QORMathGridOfPoints(const QORMathGridOfPoints& other, long row0, long row1, long column0, long column1)
      : QORMathGrid(other, row0, row1, column0, column1) {}

  QORMathGridOfPoints(const QORMathSetOfPoints& set, long rows, long columns) : QORMathGrid(set, rows, columns) {}

  long GetNumberOfPoints() const { return GetNumberOfRows() * GetNumberOfColumns(); }

  QORMathPoint* GetPoints() const { return Elements<QORMathPoint>(); }

  QORMathPoint GetPoint(long index) const { return At<QORMathPoint>(index, "GetPoint"); }

  QORMathPoint GetPoint(long row, long column) const { return At<QORMathPoint>(row, column, "GetPoint"); }

  void GetPoint(long row, long column, QORMathPoint& out) const { out = GetPoint(row, column); }

  void SetPoint(const QORMathPoint& point, long index) { At<QORMathPoint>(index, "SetPoint") = point; }

  void SetPoint(const QORMathPoint& point, long row, long column) { At<QORMathPoint>(row, column, "SetPoint") = point; }

  void SetPoint(double x, double y, double z, long index) { SetPoint(QORMathPoint(x, y, z), index); }

  void SetPoint(double x, double y, double z, long row, long column) { SetPoint(QORMathPoint(x, y, z), row, column); }

  double SquareDistanceTo(const QORMathPoint& point, long& row, long& column) const;
  double SquareDistanceTo(const QORMathSetOfPoints& set, long& row, long& column, long& index) const;
  double SquareDistanceTo(const QORMathGridOfPoints& other, long& row, long& column, long& otherRow,
                          long& otherColumn) const;

  template <class Other, class... Index>
  double DistanceTo(const Other& other, Index&... indices) const {
    return std::sqrt(SquareDistanceTo(other, indices...));
  }

  virtual void ApplyTransformation(const QORMathTransformation& t) { ApplyTransfoToPoints(t, GetNumberOfPoints()); }
};

class QORMathGridOfVectors : public QORMathGrid {
 public:
  QORMathGridOfVectors() = default;

  QORMathGridOfVectors(long rows, long columns) : QORMathGrid(rows, columns) {}

  QORMathGridOfVectors(long rows, long columns, const QORMathVector* vectors) : QORMathGrid(rows, columns) {
    std::copy_n(vectors, rows * columns, GetVectors());
  }

  long GetNumberOfVectors() const { return GetNumberOfRows() * GetNumberOfColumns(); }

  void SetNumberOfVectors(long rows, long columns) { SetNumberOfElements(rows, columns); }

  QORMathVector* GetVectors() const { return Elements<QORMathVector>(); }

  QORMathVector GetVector(long index) const { return At<QORMathVector>(index, "GetVector"); }

  QORMathVector GetVector(long row, long column) const { return At<QORMathVector>(row, column, "GetVector"); }

  void GetVector(long row, long column, QORMathVector& out) const { out = GetVector(row, column); }

  void SetVector(const QORMathVector& vector, long index) { At<QORMathVector>(index, "SetVector") = vector; }

  void SetVector(const QORMathVector& vector, long row, long column) {
    At<QORMathVector>(row, column, "SetVector") = vector;
  }

  void SetVector(double x, double y, double z, long index) { SetVector(QORMathVector(x, y, z), index); }

  void SetVector(double x, double y, double z, long row, long column) {
    SetVector(QORMathVector(x, y, z), row, column);
  }

  virtual void ApplyTransformation(const QORMathTransformation& t) { ApplyTransfoToVectors(t, GetNumberOfVectors()); }
};
