#pragma once
// How features move: with all that carries them. A pad moves by the axis system of its sketch, and is built anew there.
#include "PartKernel/elements/QORMfGeometricalElement.h"

// Moves what carries the feature, each object once in a solve. False for a datum, which itself is to move.
bool MoveCarriers(const QORBaseUnknown_var& feature, const QORMathTransformation& motion);

// It answers for features only how they move.
class QORMfMFMove : public QORMfGeometricalElement {
  QOR_CLASS(QORMfMFMove, QORBaseUnknown)
  void Move(const QORMathTransformation& motion) override;
  QORListValQORBaseUnknown_var GetMovable() override;  // the feature alone
};
