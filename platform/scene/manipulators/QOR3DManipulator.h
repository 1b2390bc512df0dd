#pragma once
// Moves in space: along a direction, in a plane, or about a line. Each step gives the motion since the last one, as its
// command-specific object "QORTransformationNotification".
#include <optional>

#include "NumKit/QORMathAxis.h"
#include "NumKit/QORMathLine.h"
#include "NumKit/QORMathPlane.h"
#include "NumKit/QORMathTransformation.h"
#include "scene/manipulators/QORManipulator.h"

class QOR3DManipulator : public QORManipulator {
  QOR_CLASS(QOR3DManipulator, QORManipulator)
  static constexpr bool CreatedByName = false;

  enum Kind { Translation = 1, PlaneTranslation = 2, Rotation = 4 };

  QOR3DManipulator(QORCommand* father, const QORString& name, int kind = PlaneTranslation, int style = 0);

  void SetTranslationDirection(const QORMathDirection& d);
  void SetTranslationPlane(const QORMathPlane& p);
  void SetRotationLine(const QORMathLine& l);

  void SetPosition(const QORMathAxis& given) { position = given; }

  const QORMathAxis& GetPosition() const { return position; }

  // Where the mouse has drawn the spot that people hold; nothing while a matrix drives the drag.
  std::optional<QORMathPoint> GetDrawnTo() const;

  QORBaseUnknown* SendCommandSpecificObject(const char* className, QORNotification*) override;
  void Begin(const qor::Picked& at) override;
  void MoveTo(const qor::Picked& at) override;
  virtual void Move(const QORMathTransformation& step);  // tells the step
  void Drag(const QORMathTransformation& motion);        // a whole drag in one step

 private:
  QORMathPoint PlaceUnder(const qor::Picked&) const;
  int kind;
  QORMathAxis position;
  QORMathDirection direction{1, 0, 0};
  QORMathPlane plane;
  QORMathLine line;
  QORMathPoint held, last;  // where the drag began, and where it is
  QORMathTransformation step;
};
