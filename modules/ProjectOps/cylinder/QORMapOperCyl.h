#pragma once
#include "geometry/QORBody.h"

// Carries a body between a cylinder and a plane: unfolds what is bent round the cylinder, or wraps what is flat on it.
class QORMapOperCyl {
 public:
  QORMapOperCyl() = default;
  QORMapOperCyl(const QORMapOperCyl&) = default;
  QORMapOperCyl& operator=(const QORMapOperCyl&) = default;
  virtual ~QORMapOperCyl();

  virtual void Run() = 0;
  virtual QORBody* GetResult() = 0;  // null before Run; no reference for the caller
};

void Remove(QORMapOperCyl*& mapping);  // deletes the operator, if there is one, and empties the pointer
