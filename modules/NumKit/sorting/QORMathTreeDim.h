#pragma once
// Tells which boxes of one to three dimensions overlap. Results are masks: bit d is set when two boxes overlap, within
// the tolerance, in dimension d; intervals that touch overlap. Boxes count from 0 in the order added.
#include <vector>

class QORMathTreeDim {
 public:
  QORMathTreeDim(long dimensions, long capacity);

  void AddBox(const double* box);  // lower and upper end of each dimension
  void GetBox(double* box, long index) const;
  void BuildTree(double tolerance);  // after the last box, before the first question

  void BoolTree(long* matrix) const;                    // entry [i * count + j]: how box j overlaps box i
  void BoolBox(const double* box, long* result) const;  // entry j: how box j overlaps the given one

 private:
  struct Interval {
    double lower, upper;
    long box;
    double highest;  // greatest upper end of the subtree, whose root stands in the middle of its range
  };

  static double Arrange(std::vector<Interval>& tree, long first, long last);
  template <class Found>
  static void Find(const std::vector<Interval>& tree, long first, long last, double lower, double upper,
                   const Found& found);

  long count = 0;
  double tolerance = 0;
  std::vector<double> ends;                  // as added
  std::vector<std::vector<Interval>> trees;  // one a dimension, by lower ends
};
