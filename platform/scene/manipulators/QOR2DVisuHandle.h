#pragma once
// A handle in a plane: takes drags of something that is shown there, or of a small square of its own.
#include "NumKit/plane/QORMathAxis2D.h"
#include "scene/QOR2DRep.h"
#include "scene/QOR2DViewpoint.h"
#include "scene/manipulators/QORManipulator.h"

class QOR2DVisuHandle : public QORManipulator {
  QOR_CLASS(QOR2DVisuHandle, QORManipulator)
  static constexpr bool CreatedByName = false;

  QOR2DVisuHandle(QORCommand* father, const QORString& name, int = 2, int style = 2, QORRep* taken = nullptr, int = 0,
                  QORCommand* = nullptr);
  ~QOR2DVisuHandle() override;

  void SetPosition(const QORMathAxis2D& given);

  const QORMathAxis2D& GetPosition() const { return position; }

  void ShowIn(QOR2DViewpoint* given);  // null: nowhere

  QOR2DViewpoint* GetViewpoint() const override { return viewpoint; }

  // What it belongs to is selected and edited as without it.
  bool TakesOnlyDrags() const override { return true; }

 private:
  QORMathAxis2D position;
  qor::Var<QOR2DViewpoint> viewpoint;
  QOR2DRep_var square;  // empty when it takes something else
};
