#pragma once
// Moves the toleranced parameters of a part into their tolerances and back. In between a design table of the part keeps
// the nominal values, with a text file in the folder that the variable "QORTemp" names.
#include "features/QORISpecObject.h"
#include "knowledge/QORICkeDesignTable.h"
#include "knowledge/QORICkeParm.h"
#include "knowledge/QORIParmTolerance.h"

using QORListValQORICkeParm_var = QORListVal<QORICkeParm_var>;

class QORMeanDimension {
 public:
  HRESULT SetPart(const QORISpecObject_var& given);
  HRESULT ExistDesignTable(int& exists);

  // The ratio tells the place in the tolerance: 0 is the lower limit, 1 the upper one. Nothing changes when relations
  // that cannot be deactivated compute some of the parameters: those are answered. The count is that of the others.
  HRESULT ResizeAtMean(int& count, QORListValQORICkeParm_var& blocking, double ratio);
  HRESULT ResizeAtNominal();

  HRESULT GetRelationSet(QORISpecObject_var& set);
  void DumpDesignTable(const QORUnicodeString& text);

 private:
  using Parameters = QORListValQORICkeParm_var;

  void CollectObjects(Parameters& free, Parameters& computed);
  HRESULT ReleaseParameters(Parameters& free, Parameters& computed);
  HRESULT BuildValuesTable(const Parameters& free);
  HRESULT MakeColumns(const QORICkeDesignTable_var& table, const QORICkeSheet_var& sheet, const Parameters& free);
  QORICkeDesignTable_var GetDesignTable();
  HRESULT DeleteDesignTable(const QORICkeDesignTable_var& table);
  QORISpecObject_var SearchRelationSet();
  QORISpecObject_var CreateRelationSet();
  static HRESULT BFTIER(const char* method, int code);  // traces the failing step

  QORISpecObject_var part, relationSet;
  double ratio = 0.5;
};
