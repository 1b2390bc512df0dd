#pragma once

// What the parametrised curves of space have in common.

class QORMathCurve {
 public:
  virtual const char* IsA() const = 0;  // the name of the class
  virtual ~QORMathCurve() = default;
};
