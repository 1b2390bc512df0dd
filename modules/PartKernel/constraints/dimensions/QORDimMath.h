#pragma once
// Where a dimension is drawn: what it spans, its lines and its text, and which elements it is about.
#include <vector>

#include "NumKit/QORMathDirection.h"
#include "NumKit/QORMathPoint.h"
#include "PartFacets/interfaces/QORIDimCst.h"

class QORMathTransformation;

// A dimension with the elements that it constrains.
class QORDimMathElement {
 public:
  void SetElements(const QORIDimCst_var& newDimension, const QORBaseUnknown_var& newElement1,
                   const QORBaseUnknown_var& newElement2, const QORBaseUnknown_var& newElement3);
  void GetElements(QORIDimCst_var& outDimension, QORBaseUnknown_var& outElement1, QORBaseUnknown_var& outElement2,
                   QORBaseUnknown_var& outElement3) const;

 private:
  QORIDimCst_var dimension;
  QORBaseUnknown_var element1, element2, element3;
};

class QORDimMath {
 public:
  void Allocate(int count);  // elements, all empty
  // The record is about these alone from now on.
  void SetElements(const QORIDimCst_var& dimension, const QORBaseUnknown_var& element1,
                   const QORBaseUnknown_var& element2, const QORBaseUnknown_var& element3);
  // Answers the elements of the first dimension; without any, nothing changes.
  void GetElements(QORIDimCst_var& dimension, QORBaseUnknown_var& element1, QORBaseUnknown_var& element2,
                   QORBaseUnknown_var& element3) const;
  void GetElements(QORDimMathElement*& all, int& count);  // they stay the record's

  double GetDefaultOffset() const { return defaultOffset; }

  void SetDefaultOffset(double offset) { defaultOffset = offset; }

  void Transform(const QORMathTransformation& motion, int alsoDrawnPoints);

  QORMathPoint firstPoint, secondPoint, centre;
  QORMathDirection firstWitness;
  QORMathDirection axis;  // normal of the plane through the centre in which the dimension lies

  struct Layout {
    unsigned reserved : 1 = 1;
    unsigned sector : 3 = 0;  // one of eight
    unsigned side : 2 = 3;    // 1 or 2; 3: none was chosen yet
    unsigned keepsBisector : 1 = 0;
  } layout;

  QORMathPoint firstLineEnd, secondLineEnd, callout;  // as it was drawn last
  QORMathDirection secondWitness;

 private:
  std::vector<QORDimMathElement> elements;
  double defaultOffset = 0;
};
