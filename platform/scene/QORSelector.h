#pragma once
// Picks in the displays that it was announced to by QORAddManipulator.
#include "scene/manipulators/QORManipulator.h"

class QORSelector : public QORManipulator {
  QOR_CLASS(QORSelector, QORManipulator)
  static constexpr bool CreatedByName = false;
  using QORManipulator::QORManipulator;

  bool TakesDrops() const override { return true; }
};
