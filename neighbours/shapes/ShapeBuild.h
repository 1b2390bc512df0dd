#pragma once
// What the builds of all shape features have in common: they take the old result away, read the body that comes in, and
// let the report name what an operation makes.
#include <functional>

#include "PartKernel/interfaces/QORIMfProcReport.h"
#include "features/QORISpecObject.h"
#include "geometry/QORBody.h"
#include "geometry/QORGeoFactory.h"

class QORZRKJournalList;

namespace neighbours {
class ShapeBuild {
 public:
  using Operation = std::function<QORBody_var(QORZRKJournalList*)>;

  explicit ShapeBuild(const QORISpecObject_var& shape);

  const QORBody_var& Input() const { return input; }  // empty at the start of a body

  const QORGeoFactory_var& Factory() const { return factory; }

  // The features are sources whose cells the operation uses; the input is one of them for the result.
  QORBody_var MakeForm(const QORListValQORBaseUnknown_var& sources, const Operation& operation);
  void MakeResult(const QORListValQORBaseUnknown_var& sources, const Operation& operation);

 private:
  QORBody_var Make(const QORListValQORBaseUnknown_var& sources, const Operation& operation, int uses, int names);

  QORISpecObject_var shape;
  QORIMfProcReport_var report;
  QORGeoFactory_var factory;
  QORBody_var input;
};
}  // namespace neighbours
