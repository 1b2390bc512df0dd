#pragma once
// Turns one constraint into objects of the solver, and reads back whether it holds and what it measures.
//
// Each element becomes a leaf (a point, a line, a plane or another surface) in a set of its own, and the constraint one
// to four conditions between these leaves. A loader belongs to one constraint; derived classes say where its value,
// mode and attributes come from. The calls in their order:
//
//   an update       LoadForUpdate, the solve, Refresh
//   a drag's start  LoadLeafs for each element, LoadInSolver, then the steps
//   a question      LoadAlone, then GetValidity or GiveAnalyse
//
// The solver's session owns all that is made: nothing may be asked of the loader once the session is released.
#include <array>
#include <vector>

#include "PartKernel/interfaces/QORILoadForUpdate.h"
#include "PartKernel/interfaces/QORISolverAccess.h"
#include "system/lists.h"

class QORSolverConstraint;
class QORSolverNode;

// What GetSide writes.
namespace CstSide {
inline constexpr int Positive = 2, FromValue = 1, Free = 0, FromOppositeValue = -1, Negative = -2;
}

// What GetParallelism writes.
namespace CstParallelism {
inline constexpr int Same = 1, Free = 0, Opposite = -1, NoParallel = -2;
}

class QORCppLoadInSolver : public qor::Answers<qor::Object, QORISolverAccess, QORILoadForUpdate> {
  QOR_CLASS(QORCppLoadInSolver, QORBaseUnknown)
  int LoadForUpdate(QORSolverSet* set, int priority) override;
  void LoadInSolver(QORSolverSet* set) override;
  int LoadAlone() override;
  int LoadLeafs(int element, QORSolverSet* elementSet, int* kind, QORSolverSet* set) override;

  int GetRealValue(double*) override { return E_FAIL; }

  int SetRealValue(double) override { return E_FAIL; }

  int GetValue(QORICkeParm_var&) override { return E_FAIL; }

  int SetValue(QORICkeParm_var) override { return E_FAIL; }

  int GetOrientation(int*) override { return E_FAIL; }

  int SetOrientation(int) override { return E_FAIL; }

  int GetParallelism(int*) override { return E_FAIL; }

  int SetParallelism(int) override { return E_FAIL; }

  int GetSide(int*) override { return E_FAIL; }

  int SetSide(int) override { return E_FAIL; }

  int GetRefAxis(int*) override { return E_FAIL; }

  int SetRefAxis(int) override { return E_FAIL; }

  int GetMode(QORUnicodeString&) override { return E_FAIL; }

  int SetMode(QORUnicodeString) override { return E_FAIL; }

  int GetAuxiliary(int*) override { return E_FAIL; }

  int SetAuxiliary(int) override { return E_FAIL; }

  // The direction about which an angle turns from the first element to the second.
  virtual int GetHinge(double*, double*, double*) { return E_FAIL; }

  virtual int SetHinge(double, double, double) { return E_FAIL; }

  // Whether two axes looked the same way (1) or opposite ones (-1) when they were solved last; 0 before that.
  virtual int GetLastSense() { return 0; }

  virtual void SetLastSense(int) {}

  virtual int GetLastTurned() { return 0; }  // which of two axes people turned since then, 1 or 2; 0: none

  virtual void ForgetTurned() {}

  virtual bool HasHeld() { return true; }  // ever, since it was made

  int GiveAnalyse(int* nbPossible, int* status, double* values, int* orientations, int* halfSpaces) override;
  int GetValidity(int* invalidCode, double* distanceOrAngle) override;
  // Keeps the hinge and the sense of axes as they were found. Raises an update error when a distance along a direction
  // does not hold: the solver takes it for a plain one.
  int Refresh() override;
  int InitAll() override;
  double SolverToCstValue(double radians) override;
  int GetElementTypes(int* kind1, int* kind2, int* kind3) override;

 protected:
  int SetElements(const QORListValQORBaseUnknown_var& newElements);
  int SetCstType(int type);
  double CstToSolverValue(double degrees);

 private:
  // An element, or what takes its place: the reference axis as the second one, the hinge as the third.
  struct Part {
    bool attached = false;  // the leaf was in the session before
    QORSolverNode* leaf = nullptr;
    QORSolverNode* secondLeaf = nullptr;  // centre of a sphere, axis of a cylinder
    QORSolverSet* set = nullptr;
    int kind = 0;
  };

  struct Condition {
    int type;
    QORSolverNode *first, *second;
    double value = 0;  // lengths in millimetres, angles in radians
    QORSolverConstraint* constraint = nullptr;
  };

  // What an update solves stands apart, since displays may ask for the status before it is over.
  struct Solved {
    void* bloc = nullptr;
    QORSolverNode* hinge = nullptr;
    std::array<const QORSolverNode*, 2> axes{};  // that lie in each other, or are parallel
    QORSolverConstraint* distance = nullptr;
    std::array<const QORSolverNode*, 3> leaves{};
  };

  Part& At(int index) { return parts[std::size_t(index) - 1]; }

  bool Are(int kindA, int kindB) const;  // the elements, in either order
  bool HasReferenceAxis() const;
  bool IsMode(const QORUnicodeString& mode);
  int Ask(int (QORCppLoadInSolver::*attribute)(int*));  // 0 when there is no answer

  QORListValQORBaseUnknown_var BlocsOf(int index) const;
  void UpdateForSolve();
  void UpdateForDrag();
  int LoadReferenceAxis();
  QORBaseUnknown_var PositionedElement(const QORBaseUnknown_var& element);
  int LoadLeaf(QORSolverSet* set, int index);
  void JoinFamily(int index, QORSolverSet* set, int priority);

  int LoadConstraint();
  bool HaveEqualSizes();
  void CheckKinds();
  void ListConditions();
  void AddParallelism();
  void AddHinge();
  void MakeConstraint(Condition& condition);
  int LoadValueAndInfo();
  bool IsTurnedRound();
  void SetSides(QORSolverConstraint& constraint);

  // A value of QORSolverConstraint::Validity, and the distance or angle as people read it.
  struct Verdict {
    int validity;
    double measured;
  };

  int Judge(const Condition& condition, double& distanceOrAngle);  // which stays as it is when there is none to read
  Verdict JudgeAngle(double current, double wanted);
  Verdict JudgeDistance(QORSolverConstraint& constraint, double wanted);
  void RefuseDistance();

  QORListValQORBaseUnknown_var elements;
  int cstType = 0;
  std::array<Part, 3> parts;
  std::vector<Condition> conditions;
  bool hinged = false;
  Solved solved;
};

int IsARefPlane(const QORBaseUnknown_var& element);  // one of the three of a part
