#pragma once
// What goes into an operation or comes out of it, as its report names it.
#include "naming/QORBrpScope.h"
class QORBrpGraph;

class QORReportAppliElt {
 public:
  // A feature by its number, with the cell, body or geometry that takes part; either may be missing.
  QORReportAppliElt(long number, const QORBaseUnknown_var& object, int);
  QORReportAppliElt(QORBrpScope* scope, int);
  virtual ~QORReportAppliElt() = default;

  int GetNumber() const { return number; }

  QORBaseUnknown_var GetObject() const { return object; }

  QORBrpScope* GetScope() const { return scope; }

  // New name for a cell of the result that comes from nothing the graph knows: its position in the body.
  virtual QORString* GetExternalName(const QORBaseUnknown_var& object);
  virtual void CreateNodes(QORBrpGraph* graph);  // a scope with these names, for a body that no operation made
  virtual void Check(QORBrpGraph* graph);        // throws when the scope does not name its body well

 private:
  int number;
  QORBaseUnknown_var object;
  QORBrpScope* scope;
};
