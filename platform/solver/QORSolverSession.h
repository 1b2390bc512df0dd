#pragma once
// The session of the constraint solver. It owns everything made with `new` while it is the newest one: sets, leaves and
// constraints live until it is released. Sessions nest, and every look-up sees the newest only. Keys are the objects of
// the caller (QORBaseUnknown*); the solver compares them and hands them back, nothing more.
#include <cstdio>

class QORSolverCircle;
class QORSolverCone;
class QORSolverConstraint;
class QORSolverCylinder;
class QORSolverLine;
class QORSolverNode;
class QORSolverPlane;
class QORSolverPoint;
class QORSolverSet;
class QORSolverSphere;

class QORSolverSession {
 public:
  // The tolerance tells whether a length holds. The call-backs of callbacks.h return to what they were at Reserve.
  static void Reserve(double tolerance, double size, int mode);
  static void Release();  // without a session: nothing

  // What was made for the key, or null. One key may have a sphere and a point, a cylinder and a line.
  static QORSolverPoint* AlreadyKnowsAsAPoint(const void* key);
  static QORSolverLine* AlreadyKnowsAsALine(const void* key);
  static QORSolverPlane* AlreadyKnowsAsAPlane(const void* key);
  static QORSolverCircle* AlreadyKnowsAsACircle(const void* key);
  static QORSolverSphere* AlreadyKnowsAsASphere(const void* key);
  static QORSolverCylinder* AlreadyKnowsAsACylinder(const void* key);
  static QORSolverCone* AlreadyKnowsAsACone(const void* key);
  static QORSolverSet* AlreadyKnowsAsASet(const void* key);
  static QORSolverNode* AlreadyKnowsAsANode(const void* key);  // the set before any leaf
  // All constraints made for the key, in an array of the session; null and 0 when there are none.
  static QORSolverConstraint** AlreadyKnowsAsAConstraint(const void* key, int& count);

  // Dragging: each DragStep of the set first moves the nodes by the matrix, 4 x 4 numbers row by row.
  static void SetDragOn(QORSolverSet* set, QORSolverNode* const* nodes, int count);
  static void SetDragMatrix(const double* matrix);
  // Where people hold the nodes before the next step. That spot goes as far as it can, and the nodes may turn about it.
  // Null: they hold all of it.
  static void SetDragGrip(const double* place);
  static int DragIsActivated();
  static void SetDragOff();

  // Marks of what was moved in the running evaluation; outside of one, nothing is marked.
  static int IsAlreadyCurrentlyTransformed(const void* key);
  static void IsCurrentlyTransformed(const void* key);

  // What is solved, moves and cannot hold, a line each.
  static void trace_indent(int by);  // of the lines that follow
  static FILE* trace_file;           // null: off
};
