#pragma once
// Takes the mouse over empty space, or everywhere in front, in the coordinates of a plane.
#include "scene/manipulators/QORManipulator.h"

class QOR2DIndicator : public QORManipulator {
  QOR_CLASS(QOR2DIndicator, QORManipulator)
  static constexpr bool CreatedByName = false;
  QOR2DIndicator(QORCommand* father, const QORString& name, QOR2DViewpoint* viewpoint, int = 1, int = 1);
  ~QOR2DIndicator() override;

  QOR2DViewpoint* GetViewpoint() const override { return viewpoint; }

  bool TakesDrops() const override { return true; }

  // True: the mouse goes to the editor, as without the indicator; only what it does over empty space is about the
  // object that the indicator answers for that.
  virtual bool OnlyNamesSpace() const { return false; }

 private:
  QOR2DViewpoint* viewpoint;
};
