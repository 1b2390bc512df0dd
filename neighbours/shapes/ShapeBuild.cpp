#include "neighbours/shapes/ShapeBuild.h"

#include "PartFacets/interfaces/QORIPrtContainer.h"
#include "PartKernel/interfaces/QORIShapeInOutAccess.h"
#include "PartKernel/interfaces/QORIUpdateError.h"
#include "PartKernel/selection/face_keywords.h"
#include "PartKernel/shapes/result_solid.h"

namespace neighbours {
ShapeBuild::ShapeBuild(const QORISpecObject_var& shape)
    : report(shape), factory(QORIPrtContainer_var(shape->GetFeatContainer())->GetGeometryContainer()) {
  QORIUpdateError_var errors = shape;
  errors->UnsetUpdateError();
  errors->UnsetFormUpdateError();
  QORIShapeInOutAccess_var plugs = shape;
  QORBaseUnknown_var result;
  plugs->GetResultOUTFeature(result);
  plugs->GetBodyIN(input);
  ClearResult(result);
}

// What the report works with, and after which feature it names faces.
enum { ItselfWithInput = 0, ItsResult = 1, ItselfAlone = 3 };

QORBody_var ShapeBuild::MakeForm(const QORListValQORBaseUnknown_var& sources, const Operation& operation) {
  return Make(sources, operation, ItselfAlone, ItselfAlone);
}

void ShapeBuild::MakeResult(const QORListValQORBaseUnknown_var& sources, const Operation& operation) {
  Make(sources, operation, ItselfWithInput, ItsResult);
}

QORBody_var ShapeBuild::Make(const QORListValQORBaseUnknown_var& sources, const Operation& operation, int uses,
                             int names) {
  QORListValQORUnicodeString roles;
  for (int i = 0; i < sources.Size(); ++i) roles.Append(MfKeyNone);
  report->CreateProcReport(sources, roles, uses, nullptr);
  QORBody_var made = operation(report->GetCurrentJournalList());
  constexpr int NoCopy = 1;
  report->StoreProcReport(made, NoCopy, names);
  return made;
}
}  // namespace neighbours
