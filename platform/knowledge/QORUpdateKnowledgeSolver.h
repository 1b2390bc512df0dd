#pragma once
#include "system/component.h"

QOR_DECLARE(QORISpecObject)

class QORUpdateKnowledgeSolver {
 public:
  // Updates the relations of the part that are out of date, so that its constraints are solved with the right values.
  // Those that wait for geometry run when a feature or the part asks for them. The first error leaves when all ran.
  static void Send(const QORISpecObject_var& part);
};
