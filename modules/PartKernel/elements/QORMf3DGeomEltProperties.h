#pragma once
// What a change of activity does to an element in space: nothing. Solids and shapes derive from this and replace it.
#include "PartKernel/interfaces/QORIMechanicalActivity.h"

class QORMf3DGeomEltProperties : public qor::Answers<qor::Object, QORIMechanicalActivity> {
  QOR_CLASS(QORMf3DGeomEltProperties, QORBaseUnknown)

  int ApplyActivation() override { return 0; }

  int ApplyInactivation() override { return 0; }
};
