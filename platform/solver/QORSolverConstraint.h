#pragma once
// A condition between two leaves. Made with `new`, owned by the session, active only after QORSolverSet::Activate.
#include <optional>

#include "solver/QORSolverNodes.h"

namespace solver {
struct Wish;
}

enum QORSolverTypeConstraint : int {
  QORSolverDistance = 0,  // counted from surfaces
  QORSolverCoincidence = 1,
  QORSolverAngle = 2,  // in radians
  QORSolverParallel = 3,
  QORSolverPerpendicular = 4,
  QORSolverTangency = 5,
  QORSolverNone = 6,
};

class QORSolverConstraint {
 public:
  QORSolverConstraint(void* key, int type, QORSolverNode* first, QORSolverNode* second,
                      int firstType = QORSolverTypeAny, int secondType = QORSolverTypeAny);
  QORSolverConstraint(const QORSolverConstraint&) = delete;

  void* GetKey() const { return key; }

  int GetType() const { return type; }

  // Without a value a distance or angle only measures.
  void SetValue(double newValue) { value = newValue; }

  void SetHinge(QORSolverNode* line) { hinge = line; }  // the axis about which the angle turns

  void SetPriority(int newPriority) { priority = newPriority; }  // a smaller one holds harder; 2 when never set

  // Wishes: 0 leaves it open. What was never set is asked of the call-backs.
  void SetHalfSpace(int side, int element) { halfSpace[element == 2] = side; }  // of that element, where the other lies

  void SetAlign(int sense) { align = sense; }  // 1 same directions, -1 opposite

  // Which of both it was when the constraint held last. It comes back where the directions stand square by now, as
  // where the bore of a pin was tipped; 0 when nothing is known. What follows the element that was turned since, 1 or
  // 2, goes along with it however far that was.
  void SetLastAlign(int sense, int turned = 0) {
    lastAlign = sense;
    lastTurned = turned;
  }

  // It never held yet: on which side its bodies come to lie follows from no former place.
  void SetNew(bool newOne) { isNew = newOne; }

  void SetOrientation(int sense) { orientation = sense; }  // of the outward normals where both come closest

  enum Validity { Valid = 0, Invalid = 1, OtherSide = 3, OtherValue = 4 };  // 3: it holds but for sense or side

  // Reads the present position, evaluated or not. Invalid: a Validity. Several: other cases than this one fit as well.
  // Extra: 0.
  void GetInformation(int& type, double& specified, double& current, int& orientation, int& halfSpace, int& invalid,
                      int& several, int& extra) const;
  // The cases that fit the present position, at most four, the nearest first. Answers how many.
  int GivePossibleSetOfInformation(double* values, int* orientations, int* halfSpaces) const;

 private:
  friend struct solver::Wish;
  void* const key;
  const int type;
  QORSolverNode *const first, *const second;
  QORSolverNode* hinge = nullptr;
  int priority = 2, lastAlign = 0, lastTurned = 0;
  bool isNew = false;
  std::optional<double> value;
  std::optional<int> halfSpace[2], align, orientation;
};
