#pragma once
// The motion that belongs to a notification of a manipulator; ask the manipulator for its command-specific object.
#include "NumKit/QORMathTransformation.h"
#include "system/events.h"

class QORTransformationNotification : public QORNotification {
  QOR_CLASS(QORTransformationNotification, QORNotification)
  static constexpr bool CreatedByName = false;

  explicit QORTransformationNotification(const QORMathTransformation& motion = {}) : motion(motion) {}

  const QORMathTransformation& GetTransformation() const { return motion; }

 private:
  QORMathTransformation motion;
};
