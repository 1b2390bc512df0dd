#pragma once
// Tells which constraints a sketch can take; answered by the sketch.
#include "system/component.h"
#include "system/lists.h"

QOR_DECLARE(QORI2DConstraint)

class QORI2DConstraintAnalysis : public QORBaseUnknown {
  QOR_INTERFACE(QORI2DConstraintAnalysis, QORBaseUnknown, "a2dbcdeb-3d23-596c-8477-a6aad9468e29", "SketcherInterfaces")
  virtual void ListPossibleTypes(const QORBaseUnknown_var& element1, const QORBaseUnknown_var& element2,
                                 const QORBaseUnknown_var& element3, QORRawCollint& types) = 0;  // best first
  virtual HRESULT CheckDefinition(const QORBaseUnknown_var& element1, const QORBaseUnknown_var& element2,
                                  const QORBaseUnknown_var& element3, int type, int& allowed,
                                  QORI2DConstraint_var& existing) = 0;  // existing: one of that type, or empty

  // What 3D geometry yields on the support: nothing, geometry that follows it, or geometry that does not.
  enum ImportResult { Nothing = -1, Follows = 0, Stays = 1 };

  virtual int GetImportResult(const QORBaseUnknown_var& element) = 0;
};
QOR_HANDLE(QORI2DConstraintAnalysis)
