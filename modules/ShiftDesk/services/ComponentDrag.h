#pragma once
// The component that a person moves, and the drag in which the solver keeps its constraints.
#include <optional>

#include "NumKit/QORMathPoint.h"
#include "NumKit/QORMathTransformation.h"
#include "PartKernel/interfaces/QORIBloc.h"
#include "products/QORIMovable.h"
#include "products/QORIProduct.h"

class ComponentDrag {
 public:
  ComponentDrag() = default;
  // The links that are missing stay empty. They are told in the trace of the command that moves.
  ComponentDrag(const QORIProduct_var& product, const char* trace);

  const QORIProduct_var& Product() const { return product; }

  // The product as its father's reference holds it: what moves wherever that reference is shown.
  const QORIMovable_var& Movable() const { return movable; }

  const QORIProduct_var& Father() const { return father; }

  // Tells everybody. Between them the constraints hold, if that is asked for.
  void Begin() const;
  void End() const;
  void BeginWithConstraints();
  void EndWithConstraints();

  bool HasConstraints() const { return !!root; }

  // One step, in the frame of the father. A component that is held at a spot, given as it is now, may turn about that.
  // False when the constraints allow none: people hear once in a drag why.
  bool Solve(const QORMathTransformation& step, const std::optional<QORMathPoint>& spot);
  // A turn, asked for since the drag began, and in the frame of the father. Constraints may hold the component to
  // another axis: however far that lies, it turns as far about that.
  bool Turn(const QORMathTransformation& asked);

  bool TurnsElsewhere() const { return turnsElsewhere; }

  void Move(const QORMathTransformation& motion) const;

  QORMathTransformation Place() const;

  // How far the component came while constraints held, in the same frame.
  QORMathTransformation Done() const { return Place() * start.Inverse(); }

 private:
  QORMathTransformation TurnLeft(const QORMathTransformation& asked) const;

  QORIProduct_var product, father;
  QORIMovable_var movable;
  QORIBloc_var root;
  QORMathTransformation start;
  bool hasFailed = false, turnsElsewhere = false;
  const char* traceName = "";
};
