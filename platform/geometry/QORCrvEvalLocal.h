#pragma once
// What is asked of a curve at one parameter, and where the answers are read.
#include "NumKit/QORMathPoint.h"
#include "NumKit/QORMathVector.h"

struct QORCrvEvalLocal {
  QORMathPoint point;
  QORMathVector firstDerivative, secondDerivative;
};
