#pragma once
// Loads a constraint into the solver and reads it back.
#include "system/component.h"
#include "system/text.h"

QOR_DECLARE(QORICkeParm)
class QORSolverSet;

class QORISolverAccess : public QORBaseUnknown {
  QOR_INTERFACE(QORISolverAccess, QORBaseUnknown, "df3289e4-3e9e-11d3-b811-0008c73f25e8", "RidadudovaZavuzaz")
  virtual int LoadLeafs(int element, QORSolverSet* elementSet, int* kind, QORSolverSet* set) = 0;
  virtual int LoadAlone() = 0;
  virtual void LoadInSolver(QORSolverSet* set) = 0;

  virtual int GetRealValue(double* value) = 0;
  virtual int SetRealValue(double value) = 0;
  virtual int GetValue(QORICkeParm_var& value) = 0;
  virtual int SetValue(QORICkeParm_var value) = 0;
  virtual int GetMode(QORUnicodeString& mode) = 0;
  virtual int SetMode(QORUnicodeString mode) = 0;

  virtual int GetOrientation(int* orientation) = 0;
  virtual int SetOrientation(int orientation) = 0;
  virtual int GetParallelism(int* parallelism) = 0;
  virtual int SetParallelism(int parallelism) = 0;
  virtual int GetSide(int* side) = 0;
  virtual int SetSide(int side) = 0;
  virtual int GetRefAxis(int* axis) = 0;
  virtual int SetRefAxis(int axis) = 0;
  virtual int GetAuxiliary(int* priority) = 0;
  virtual int SetAuxiliary(int priority) = 0;

  virtual int GetValidity(int* invalidCode, double* distanceOrAngle) = 0;
  // the last three: room for four each
  virtual int GiveAnalyse(int* nbPossible, int* status, double* values, int* orientations, int* halfSpaces) = 0;
  virtual int Refresh() = 0;  // after the last solve of an update, in its session: keeps and checks what was found
  virtual int InitAll() = 0;
  virtual int GetElementTypes(int* kind1, int* kind2, int* kind3) = 0;
  virtual double SolverToCstValue(double value) = 0;
};
QOR_HANDLE(QORISolverAccess)
