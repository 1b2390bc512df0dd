#pragma once
// What the solver moves: leaves of geometry in sets. When a set is evaluated, each of its direct children is one rigid
// body. Make nodes with `new` and never delete them; the session does.
#include <algorithm>
#include <vector>

class QORSolverConstraint;
class QORSolverSet;

enum QORSolverTypeNode : int {
  QORSolverTypePoint = 0,
  QORSolverTypeLine = 1,
  QORSolverTypePlane = 2,
  QORSolverTypeSet = 3,
  QORSolverTypeSphere = 4,
  QORSolverTypeCylinder = 5,
  QORSolverTypeCone = 6,
  QORSolverTypeCircle = 7,
  QORSolverTypeAny = 8,
};

class QORSolverNode {
 public:
  QORSolverNode(const QORSolverNode&) = delete;
  virtual ~QORSolverNode();

  int GetType() const { return type; }

  void* GetKey() const { return key; }

  QORSolverSet* GetFather() const { return father; }  // null at the top

  // Seven numbers, present values: point and direction, then radius or half-angle.
  const double* GetMath() const { return math; }

  void SetMath(const double* numbers);  // in the order of the constructors; a cone keeps its half-angle

  // The last call wins.
  void SetFix(int fixed) { held = fixed ? Fixed : Free; }

  void SetAbsolutlyFix(int fixed = 1) { SetFix(fixed); }

  void SetFixIfPossible(int priority) { held = IfPossible + priority; }  // a smaller one holds harder

  int IsFixed() const { return held; }  // 0 free, 1 fixed, 2 + priority

  // People laid it aside since all constraints held. Where it is enough that such come back, all others stay. Twelve
  // numbers lead back to where it was then: the columns of a rotation and a translation.
  void SetLaidAside(const double* motion) {
    laidAside = true;
    std::copy_n(motion, 12, wayBack);
  }

  const double* GetWayBack() const { return laidAside ? wayBack : nullptr; }

 protected:
  enum { Free = 0, Fixed = 1, IfPossible = 2 };

  QORSolverNode(void* key, QORSolverTypeNode type, const double* numbers);

 private:
  friend QORSolverSet;
  const QORSolverTypeNode type;
  void* const key;
  QORSolverSet* father = nullptr;
  int held = Free;
  bool laidAside = false;
  double wayBack[12] = {};
  double math[7] = {};
};

class QORSolverSet : public QORSolverNode {
 public:
  explicit QORSolverSet(void* key, int kind = 2);

  void AddNode(QORSolverNode* node);  // from where it is; one that stands somewhere below stays there
  void Absorb(QORSolverSet* set);     // takes over its children and earlier place; the set leaves its father

  const std::vector<QORSolverNode*>& GetChildren() const { return children; }

  void Activate(QORSolverConstraint* constraint, int active);  // new constraints are not active

  const std::vector<QORSolverConstraint*>& GetActive() const { return active; }

  enum Mode { DragStep = 1, Solution = 2, AllOrNothing = 3 };

  // Where its object lies, as far as it reaches from its middle: elements may stand far outside. Without it the body's
  // elements tell.
  void SetExtent(const double* middle, double reach);

  // Four numbers: the middle and the reach; null when nobody told.
  const double* GetExtent() const { return hasExtent ? extent : nullptr; }

  // Nine numbers: the directions of the object's own axes, at first those of the world. Where a body can turn over in
  // several ways, it does so about one of them.
  void SetAxes(const double* directions);

  const double* GetAxes() const { return axes; }

  // Moves the bodies until all active constraints below the set hold, or by one step of the drag. Answers 0.
  // Call-backs tell what moves and what cannot hold; what they throw passes through. With AllOrNothing, 1 says that not
  // all can hold: then nothing moves, and nobody is told.
  int Evaluate(int mode);

 private:
  std::vector<QORSolverNode*> children;
  std::vector<QORSolverConstraint*> active;
  bool hasExtent = false;
  double extent[4] = {};
  double axes[9] = {1, 0, 0, 0, 1, 0, 0, 0, 1};
};

// Numbers of the leaves: points, then directions (of any length), then the radius in millimetres or the half-angle in
// radians.
struct QORSolverPoint : QORSolverNode {
  QORSolverPoint(void* key, const double* point) : QORSolverNode(key, QORSolverTypePoint, point) {}
};

struct QORSolverLine : QORSolverNode {
  QORSolverLine(void* key, const double* pointDirection) : QORSolverNode(key, QORSolverTypeLine, pointDirection) {}
};

struct QORSolverPlane : QORSolverNode {
  QORSolverPlane(void* key, const double* pointNormal) : QORSolverNode(key, QORSolverTypePlane, pointNormal) {}
};

struct QORSolverCircle : QORSolverNode {
  QORSolverCircle(void* key, const double* centreNormalRadius)
      : QORSolverNode(key, QORSolverTypeCircle, centreNormalRadius) {}
};

struct QORSolverSphere : QORSolverNode {
  QORSolverSphere(void* key, const double* centreRadius) : QORSolverNode(key, QORSolverTypeSphere, centreRadius) {}
};

struct QORSolverCylinder : QORSolverNode {
  QORSolverCylinder(void* key, const double* pointAxisRadius)
      : QORSolverNode(key, QORSolverTypeCylinder, pointAxisRadius) {}
};

struct QORSolverCone : QORSolverNode {
  QORSolverCone(void* key, const double* apexAxisAngle) : QORSolverNode(key, QORSolverTypeCone, apexAxisAngle) {}
};
