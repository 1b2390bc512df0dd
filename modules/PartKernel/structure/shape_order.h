#pragma once
// Where a shape can go in its part: behind all that it is built on, and before all that is built on it. That leads
// through other bodies, too: an operation is built on the body that it takes in.
#include <unordered_map>
#include <unordered_set>

#include "features/QORISpecObject.h"

class ShapeOrder {
 public:
  explicit ShapeOrder(const QORISpecObject_var& shape);

  bool Allows(const QORISpecObject_var& place) const;
  // The last shape behind the place that this one is built on; empty where there is none.
  QORISpecObject_var FindParentBehind(const QORISpecObject_var& place) const;
  // A shape that is built on this one, and has to be built for the place.
  QORISpecObject_var FindUserUpTo(const QORISpecObject_var& place) const;

 private:
  QORListValQORISpecObject_var ListNeeds(const QORISpecObject_var& other) const;
  bool LacksEdges(const QORISpecObject_var& place) const;

  QORISpecObject_var shape;
  QORListValQORISpecObject_var edges;                             // or faces that the shape changes
  std::unordered_set<QORBaseUnknown*> needed;                     // to build the shape
  std::unordered_set<QORBaseUnknown*> followers;                  // the shape, and all that take its result in
  std::unordered_map<QORBaseUnknown*, QORISpecObject_var> users;  // all that need the shape, and by which one
};

// Whether it is built on a body that an operation behind the place took in.
bool IsBuiltOnTakenIn(const QORISpecObject_var& shape, const QORISpecObject_var& place);

// Whether the place has to be built before the feature, with all that follows it up to there.
bool IsBuiltBehind(const QORISpecObject_var& feature, const QORISpecObject_var& place);
