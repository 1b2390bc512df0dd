#pragma once
// Lets a person move and stretch an object of a plane. The object answers QORIEditMove2D: it makes the agent with its
// handles, and hears of the whole motion since the drag began.
#include "NumKit/plane/QORMathDirection2D.h"
#include "NumKit/plane/QORMathPoint2D.h"
#include "NumKit/plane/QORMathTransformation2D.h"
#include "commands/dialogs/QORCommand.h"

class QOR2DViewpoint;
class QOR2DVisuHandle;

class QOR2DManipulatorAgent : public QORCommand {
  QOR_CLASS(QOR2DManipulatorAgent, QORCommand)
  static constexpr bool CreatedByName = false;

  explicit QOR2DManipulatorAgent(QORBaseUnknown* moved);

  void Set1DAxis(const QORMathPoint2D& origin, const QORMathDirection2D& direction);
  void Set2DBounds(const QORMathPoint2D& maximum, const QORMathPoint2D& minimum);

  // Handles are children of the agent. A manipulator stands at the origin, a handle is what it takes.
  void AddTranslationManipulator(QOR2DVisuHandle* handle) { Add(handle, Translation); }

  void AddTranslationHandle(QOR2DVisuHandle* handle) { Add(handle, Translation); }

  // The first stands at the maximum, the second at the minimum. Each leaves the other one in its place.
  void Add1DScaleHandle(QOR2DVisuHandle* handle);

  void UpdateManipulators();  // places them
  void ShowIn(QOR2DViewpoint* plane);

  const QORMathAxis2D& GetAxis() const { return axis; }

  const QORMathPoint2D& GetMaximum() const { return corners[0]; }

  const QORMathPoint2D& GetMinimum() const { return corners[1]; }

  bool IsDragged() const { return moving; }

  enum Kind { Translation = -1, ScaleFromMaximum = 0, ScaleFromMinimum = 1 };

  struct Grip {
    QOR2DVisuHandle* handle;
    int kind;
  };

  const std::vector<Grip>& GetGrips() const { return grips; }

 private:
  void Add(QOR2DVisuHandle* handle, int kind);
  void Begin(QORCommand* handle, QORNotification*, void* grip);
  void Move(QORCommand* handle, QORNotification*, void* grip);
  void End(QORCommand* handle, QORNotification*, void*);
  QORMathTransformation2D MotionTo(const QORMathPoint2D& place, int kind) const;

  QORBaseUnknown_var moved;
  QORMathAxis2D axis;
  QORMathPoint2D corners[2], start;
  QORMathTransformation2D motion;  // of this drag
  bool moving = false;             // the object knows of it
  std::vector<Grip> grips;
};
