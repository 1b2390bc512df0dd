#pragma once
// Moves an axis system, which is given by coordinates from then on.
#include "products/QORIMove.h"

class QORMf3DAxisSystemMove : public qor::Answers<qor::Object, QORIMove> {
  QOR_CLASS(QORMf3DAxisSystemMove, QORBaseUnknown)
  void Move(const QORMathTransformation& motion) override;  // what is no isometry changes nothing
  QORListValQORBaseUnknown_var GetMovable() override;
};
