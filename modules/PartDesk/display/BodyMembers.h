#pragma once
// Which members of a body its picture shows, seen from the current feature of the part. What stands behind it is not
// there yet for people who work at that place.
#include <vector>

#include "features/QORISpecObject.h"
#include "system/lists.h"

struct BodyMembers {
  // The flag is that of QORMuiCurrentChange: whether the operation that takes this body in is behind.
  BodyMembers(const QORISpecObject_var& body, int isOperationBehind);

  struct Operation {
    QORISpecObject_var feature;
    bool isBehind;
  };

  QORListValQORISpecObject_var candidates;  // shapes of which the last that can be drawn stands for the solid
  QORListValQORISpecObject_var beside;      // all that is no part of the solid, with sketches of shapes that fail
  QORISpecObject_var inWork;                // the shape whose sketch is current; it shows that sketch
  std::vector<Operation> operations;        // they show the bodies that they take in

 private:
  void AddSolid(const QORISpecObject_var& member);
  bool EndsSolid(const QORISpecObject_var& member) const;  // the current feature
  bool ShowsSolid(int isOperationBehind) const;

  QORISpecObject_var body, current;
  QORISpecObject_var toCurrent;        // the member that holds the current feature, or is it
  QORListValQORBaseUnknown_var users;  // shapes made from the current sketch

  enum { Before, Behind } place = Before;  // of the walk, as seen from the current feature
};

// The body around a feature, or it itself, that no other body takes in; empty outside of bodies.
QORISpecObject_var FindOutermostBody(const QORISpecObject_var& feature);
